/*
 * Pins down the helpers for times, texts, copies, ids, money and date ranges with tables of inputs
 * and expected results. Tests whose result depends on the present moment freeze the clock first,
 * and a hook brings back the real one after each test. Dates are built and read in local time, so
 * the expected texts don't hinge on the machine's time zone.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { codeOptions, codeTitle } from './codeTable'
import { dateRangeShortcuts, daysInSeconds, secondsOf } from './dateRange'
import { add, divide, multiply, round, subtract, yuan } from './money'
import { numberFormatter, privacy, timeAgo, toThousandFilter } from './filters'
import { optionsComputed } from './options'
import { urlParsing } from './pageLink'
import { formatTime, parseTime } from './time'
import { deepClone, randomId, removeNulls, rgbToHex, validMobile } from './tools'

/**
 * Months count from 0, so this is noon on 20 January.
 */
const now = new Date(2026, 0, 20, 12, 0, 0)
const secondsAgo = (seconds: number) => Math.floor(now.getTime() / 1000) - seconds

afterEach(() => vi.useRealTimers())

describe('times', () => {
  const wednesday = new Date(2023, 10, 15, 6, 13, 20).getTime() / 1000
  it.each([
    [[wednesday], '2023-11-15 06:13:20'],
    [[String(wednesday)], '2023-11-15 06:13:20'],
    [[wednesday, '{y}/{m}/{d} 星期{a}'], '2023/11/15 星期三'],
    [[wednesday, 'yyyy-mm-dd hh:MM', true], '2023-11-15 06:13'],
    [[null], ''],
    [['no time'], ''],
  ] as const)('parseTime(%j) is %j', (given, written) =>
    expect(parseTime(...(given as unknown as Parameters<typeof parseTime>))).toBe(written),
  )

  // Minutes and hours round up: 45 seconds are one minute, 3601 seconds two hours. Days round
  // down, as 100000 seconds are about 1.16 days and read as one. From two full days on the date
  // itself is shown, and a time in the future reads like the present.
  it.each([
    [0, '刚刚'],
    [-100, '刚刚'],
    [45, '1分钟前'],
    [3600, '1小时前'],
    [3601, '2小时前'],
    [100000, '1天前'],
    [172800, '1月18日12时0分'],
  ])('%i seconds ago reads %s', (age, text) => {
    vi.useFakeTimers({ now })
    expect(formatTime(secondsAgo(age))).toBe(text)
    // The same moment in milliseconds has to read the same as in seconds.
    expect(formatTime(secondsAgo(age) * 1000)).toBe(text)
  })

  it.each([
    [90, '1 minute'],
    [7200, '2 hours'],
    [259200, '3 days'],
  ])('%i seconds are %s', (age, text) => {
    vi.useFakeTimers({ now })
    expect(timeAgo(secondsAgo(age))).toBe(text)
  })
})

describe('texts of values', () => {
  it.each([
    [1234, 1, '1.2k'],
    [1000, 2, '1k'],
    [1.5e6, 2, '1.5M'],
    [1.05e6, 2, '1.05M'],
    [999, 0, '999'],
    [100000, 0, '100k'],
  ])('%d with %d digits is %s', (value, digits, text) => expect(numberFormatter(value, digits)).toBe(text))
  // Text that is no number reads "0", and the decimals get no separators.
  it.each([
    [1234567.891, '1,234,567.891'],
    [-1234, '-1,234'],
    ['abc', '0'],
    [123, '123'],
  ])('%s is %s', (value, text) => expect(toThousandFilter(value)).toBe(text))
  it('hides all but the first character', () => expect(privacy('王小明')).toBe('王**'))

  // The empty title tells two cases apart: an option that is found keeps its empty text, while "-"
  // stands for none found. The text "2" doesn't match the number 2.
  const types = [
    { id: 2, title: '外卖' },
    { id: 3, title: '' },
  ]
  it.each([
    [2, '外卖'],
    ['2', '-'],
    [3, ''],
    [undefined, '-'],
  ])('the option %j reads %j', (key, label) => expect(optionsComputed(key, types)).toBe(label))

  // Links arrive as JSON text, so objects are stringified before the call. Broken JSON comes back
  // unchanged, a list repeats its key for each item, and a path that already has a query is
  // continued with "&".
  it.each([
    ['', '-'],
    ['""', '-'],
    ['null', '{}'],
    ['{broken', '{broken'],
    [{ title: '首页', path: 'pages/index', data: { id: 3, tags: [1, 2] } }, '首页 pages/index?id=3&tags=1&tags=2'],
    [{ title: '店', path: 'pages/a?b=1', data: { id: 3 } }, '店 pages/a?b=1&id=3'],
    [{ type: 'mpwx', title: '小程序' }, '小程序'],
    [{ type: 'tel', title: '电话' }, '{"type":"tel","title":"电话"}'],
  ])('the link %j reads %s', (link, text) =>
    expect(urlParsing(typeof link === 'string' ? link : JSON.stringify(link))).toBe(text),
  )
})

describe('copies and ids', () => {
  it('copies deeply, dates as dates', () => {
    const record = { list: [{ at: new Date(5) }], empty: null }
    const copy = deepClone(record)
    // Changing the copy's date would show in the record if both shared one Date object.
    copy.list[0]!.at.setTime(6)
    expect(record).toEqual({ list: [{ at: new Date(5) }], empty: null })
    expect(copy.list[0]!.at).toBeInstanceOf(Date)
    expect(() => deepClone('' as never)).toThrow('error arguments')
  })
  // Only null is dropped: the 0 stays, and the nested object loses its empty field.
  it('leaves out nulls', () => expect(removeNulls([1, null, { a: null, b: 0 }])).toEqual([1, { b: 0 }]))
  it('writes colours in hexadecimal', () => expect(rgbToHex('rgba(255, 0, 16, 0.5)')).toBe('#ff0010'))
  it.each([
    ['13812345678', true],
    ['12812345678', false],
    ['1381234567', false],
  ])('%s is a mobile number: %s', (text, valid) => expect(validMobile(text)).toBe(valid))
  it('draws ids', () => {
    // The "u" replaces the first drawn character, so 31 of the 32 remain random.
    expect(randomId()).toMatch(/^u[0-9A-Za-z]{31}$/)
    // A radix of 10 leaves only the first ten characters of the alphabet, the digits.
    expect(randomId(16, false, 10)).toMatch(/^\d{16}$/)
    expect(randomId(0, false)).toMatch(/^[0-9A-F]{8}-[0-9A-F]{4}-4[0-9A-F]{3}-[89AB][0-9A-F]{3}-[0-9A-F]{12}$/)
  })
})

describe('money', () => {
  // In binary floating point 0.1 + 0.2 gives 0.30000000000000004, so exact equality holds only if
  // the helpers correct for it. Numeric text counts as a number, null as 0, dividing by zero gives
  // 0, and -1.005 rounds away from zero.
  it('is decimal', () => {
    expect([
      add(0.1, 0.2, '0.3'),
      subtract(1, 0.9, null),
      multiply(1.1, 3),
      divide(1, 0),
      round(divide(10, 3)),
      round(-1.005),
      yuan('12.5'),
      yuan('x'),
    ]).toEqual([0.6, 0.1, 3.3, 0, 3.33, -1.01, '12.50', '0.00'])
  })
})

describe('date ranges', () => {
  it('offers calendar days and months', () => {
    // 31 March, since a month earlier has no such day.
    vi.useFakeTimers({ now: new Date(2026, 2, 31, 15) })
    const at = (text: string) =>
      dateRangeShortcuts
        .find((one) => one.text === text)!
        .value()
        .map((time) => parseTime(new Date(time)))
    expect(at('昨天')).toEqual(['2026-03-30 00:00:00', '2026-03-30 23:59:59'])
    // The week includes today: 25 to 31 March are seven days.
    expect(at('最近一周')).toEqual(['2026-03-25 00:00:00', '2026-03-31 23:59:59'])
    // February has no 31st: its last day stands in.
    expect(at('最近一个月')[0]).toBe('2026-02-28 00:00:00')
  })
  it('one whole day is 24 hours, picked by hand or by its shortcut', () => {
    const [start, end] = dateRangeShortcuts.find(({ text }) => text === '昨天')!.value()
    // A day picked by hand has the same midnight at both ends, so its end must be stretched to the
    // last second, 86,399 after the start. The shortcut's end already lies there and must not gain
    // another day.
    const yesterday = { start_at: start / 1000, end_at: start / 1000 + 86_399 }
    expect([daysInSeconds([start, start]), daysInSeconds([start, end])]).toEqual([yesterday, yesterday])
  })

  it('travels in whole seconds', () => {
    expect([secondsOf([1999, 2999]), secondsOf(null)]).toEqual([{ start_at: 1, end_at: 2 }, {}])
  })
})

it('words codes, and "-" for those it does not know', () => {
  // The keys are numbers here but strings at run time, so 2 and "1" are both found. "constructor"
  // is inherited by every plain object and must still count as unknown.
  const table = { 1: { title: '开' }, 2: { title: '关' } }
  expect([
    codeTitle(table, 2),
    codeTitle(table, '1'),
    codeTitle(table, 3),
    codeTitle(table, 'constructor'),
    codeTitle(table, null),
  ]).toEqual(['关', '开', '-', '-', '-'])
  // The ids come back as numbers, although object keys are strings.
  expect(codeOptions(table)).toEqual([
    { id: 1, title: '开' },
    { id: 2, title: '关' },
  ])
})
