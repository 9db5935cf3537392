type Moment = Date | number | string

const pad = (value: number) => String(value).padStart(2, '0')

const partsOf = (date: Date): Record<string, string> => ({
  y: String(date.getFullYear()),
  m: pad(date.getMonth() + 1),
  d: pad(date.getDate()),
  h: pad(date.getHours()),
  i: pad(date.getMinutes()),
  s: pad(date.getSeconds()),
  a: '日一二三四五六'[date.getDay()]!,
})

function dateOf(moment: Moment): Date {
  if (typeof moment === 'object') return moment
  const seconds = typeof moment === 'string' && /^\d+$/.test(moment) ? Number(moment) : moment
  return new Date(typeof seconds === 'number' ? seconds * 1000 : seconds)
}

/**
 * Formats Unix seconds, a string of digits or a date by a pattern such as "{y}-{m}-{d} {h}:{i}:{s}". Invalid input
 * gives "".
 */
export function parseTime(): null
export function parseTime(time: Moment | null | undefined, format?: string, legacy?: boolean): string
export function parseTime(...given: [time?: Moment | null, format?: string, legacy?: boolean]): string | null {
  if (!given.length) return null
  const [time, format, legacy] = given
  if (time === null || time === undefined || time === '') return ''
  const date = dateOf(time)
  if (Number.isNaN(date.getTime())) return ''
  let pattern = format || '{y}-{m}-{d} {h}:{i}:{s}'
  if (format && legacy) {
    for (const [old, token] of [
      ['yyyy', '{y}'],
      ['mm', '{m}'],
      ['dd', '{d}'],
      ['hh', '{h}'],
      ['MM', '{i}'],
      ['ss', '{s}'],
    ] as const)
      pattern = pattern.replace(old, token)
  }
  const parts = partsOf(date)
  return pattern.replace(/\{[ymdhisa]+\}/g, (token) => parts[token.at(-2)!]!)
}

const minute = 60
const hour = 60 * minute
const day = 24 * hour

/**
 * Relative time in words, or the date after two days. Ten digits are read as Unix seconds, anything else as
 * milliseconds.
 */
export function formatTime(time: Date | number | string, format?: string): string {
  const date = new Date(String(time).length === 10 ? Number(time) * 1000 : Number(time))
  const age = (Date.now() - date.getTime()) / 1000
  if (age < 30) return '刚刚'
  if (age < hour) return `${Math.ceil(age / minute)}分钟前`
  if (age < day) return `${Math.ceil(age / hour)}小时前`
  if (age < 2 * day) return '1天前'
  if (format) return parseTime(date, format)
  return `${date.getMonth() + 1}月${date.getDate()}日${date.getHours()}时${date.getMinutes()}分`
}
