import { divide } from '@/core/money'

/** Other platforms send numbers as numbers or as text. */
export type Numeric = number | string | null

const finite = (value: number) => (Number.isFinite(value) ? value : undefined)

/** The decimal number that a value begins with. */
export const numberOf = (value: unknown) => finite(Number.parseFloat(String(value)))
/** The whole number that a value begins with. */
export const integerOf = (value: unknown) => finite(Number.parseInt(String(value), 10))
export const fenToYuan = (value: unknown) => divide(numberOf(value), 100)
export const textOf = (value: unknown) => String(value ?? '')

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A list, or the values of a record that stands in for one. */
export const listOf = <Entry>(value: Entry[] | Record<string, Entry> | null | undefined): Entry[] =>
  value && typeof value === 'object' ? Object.values(value) : []

export const commaParts = (value: unknown) => textOf(value).split(',').filter(Boolean)

export const unlimitedStock = -1
export const stockCount = (stock: unknown) => Math.max(integerOf(stock) ?? 0, 0)
export const stockOf = (stock: unknown) => ({ inventory: stockCount(stock), limit: stock === unlimitedStock ? 2 : 1 })

/** Fails the parse when the source lacks a member that its format requires. */
export function needed<Value>(value: Value | null | undefined, name: string): Value {
  if (!value) throw new Error(`数据中缺少 ${name}`)
  return value
}

/** The value of a parameter in a shop link, up to the link's last "&". Any other text is taken whole. */
export const linkParameter = (link: string, name: string) =>
  new RegExp(`^.*${name}=(.*)&`, 's').exec(link)?.[1] ?? link.trim()

/** The value of a pasted JSON text; nothing for any other text. */
export function readJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** The entries by their key, in the order of first appearance. */
export function groupedBy<Entry, Key>(entries: Entry[], keyOf: (entry: Entry) => Key): Map<Key, Entry[]> {
  const groups = new Map<Key, Entry[]>()
  for (const entry of entries) {
    const key = keyOf(entry)
    if (!groups.get(key)?.push(entry)) groups.set(key, [entry])
  }
  return groups
}
