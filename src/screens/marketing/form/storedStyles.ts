const isRecord = (value: unknown): value is Record<string, unknown> =>
  !!value && typeof value === 'object' && !Array.isArray(value)

/** Fills in, at every depth, what the stored value lacks. A list of records gets at least the default entries. */
function withDefaults(stored: unknown, defaults: unknown): unknown {
  if (Array.isArray(defaults)) {
    if (!Array.isArray(stored) || !stored.length) return defaults
    return isRecord(defaults[0]) ? stored.map((one, index) => withDefaults(one, defaults[index])) : stored
  }
  if (!isRecord(defaults)) return stored ?? defaults
  const given = isRecord(stored) ? stored : {}
  const filled = Object.entries(defaults).map(([field, value]) => [field, withDefaults(given[field], value)])
  return { ...given, ...Object.fromEntries(filled) }
}

/** A game's looks from their JSON text, complete enough for every control. An unreadable text gives the defaults. */
export function parseStyles<Styles extends object>(text: string | null | undefined, defaults: Styles): Styles {
  try {
    return withDefaults(JSON.parse(text || '{}'), defaults) as Styles
  } catch {
    return defaults
  }
}
