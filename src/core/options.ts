type Key = string | number | undefined | null

/**
 * The label of the entry with this key (compared strictly), or else the fallback or "-".
 * Runs for every row of every list: keep it cheap.
 */
export function optionsComputed<Entry extends object>(
  value: Key,
  list: readonly Entry[] | null | undefined,
  keyField = 'id',
  labelField = 'title',
  fallback?: string,
): string {
  const entry = list?.find((one) => one[keyField as keyof Entry] === value)
  return entry ? String(entry[labelField as keyof Entry] || '') : fallback || '-'
}
