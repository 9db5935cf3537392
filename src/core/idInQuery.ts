/** A positive id from an address, or nothing. */
export const idInQuery = (value: unknown) => (typeof value === 'string' && /^\d+$/.test(value) && +value) || undefined
