/** A failure or any other value as text. */
export function describe(value: unknown): string {
  if (value instanceof Error) return value.message
  return typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? '')
}

export function logEvent(event: string, record: object, level: 'info' | 'warn' = 'info') {
  // `JSON.stringify` writes an Error as `{}`, since its message isn't enumerable; the replacer
  // puts the message in, at any depth.
  const text = JSON.stringify(record, (_, value: unknown) => (value instanceof Error ? value.message : value))
  console[level](`[RarezU] ${event}`, text)
}
