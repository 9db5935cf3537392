/** Text formatters for templates. */

const plural = (count: number, unit: string) => `${count} ${unit}${count === 1 ? '' : 's'}`

export function timeAgo(seconds: number): string {
  // A time ahead of this computer's clock counts as age 0 and reads "0 minutes".
  const age = Math.max(0, Math.floor(Date.now() / 1000) - seconds)
  if (age < 3600) return plural(Math.floor(age / 60), 'minute')
  if (age < 86400) return plural(Math.floor(age / 3600), 'hour')
  return plural(Math.floor(age / 86400), 'day')
}

const units = [
  [1e18, 'E'],
  [1e15, 'P'],
  [1e12, 'T'],
  [1e9, 'G'],
  [1e6, 'M'],
  [1e3, 'k'],
] as const

export function numberFormatter(value: number, digits: number): string {
  const unit = units.find(([size]) => value >= size)
  // With 2 digits, 1500 becomes "1.50" and then "1.5k", and 2000 becomes "2k". Values below 1000,
  // negative ones included, ignore `digits`.
  return unit ? (value / unit[0]).toFixed(digits).replace(/\.0+$|(\.\d*[1-9])0+$/, '$1') + unit[1] : String(value)
}

/**
 * Only the integer part is grouped: -1234567.891 gives "-1,234,567.891". Text that is no number
 * gives "0".
 */
export const toThousandFilter = (value: unknown) =>
  String(Number(value) || 0).replace(/^-?\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','))
export const uppercaseFirst = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)
export const privacy = <Text extends string | null | undefined>(text: Text) =>
  text ? text.charAt(0) + '*'.repeat(text.length - 1) : text
