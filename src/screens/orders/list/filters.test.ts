/*
 * Checks how the filters of the two order lists become a query, and how a link becomes filters
 * again. Tabs, keyword kinds and time kinds are chosen by their place in `orderFilters`, so the
 * expected numbers here depend on the order of those lists. Moving an entry there changes what
 * these tests, and links already resolved to a place, refer to.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { filtersFromAddress } from './filtersFromAddress'
import { choiceInQuery, keywordFault, orderFilters, statesOf, type OrderChoice } from './orderFilters'

const choice = (given: Partial<OrderChoice> = {}): OrderChoice => ({
  keyword: '',
  keywordType: 0,
  timeType: 0,
  time: null,
  ...given,
})
/**
 * Looks the place up by name, so the keyword cases survive a reordering of the kinds.
 */
const kind = (form: 'list' | 'query', name: string) => orderFilters[form].keywords.findIndex((one) => one.name === name)
afterEach(() => vi.useRealTimers())

it('asks for the states of the tab, or for all that are on their way to the money', () => {
  const place = (form: 'list' | 'query') => orderFilters[form].tabs.findIndex(({ name }) => name === '待接单')
  expect([place('list'), place('query')]).toEqual([2, 6])
  expect(statesOf(orderFilters.list.tabs[2]!, 0)).toEqual({
    status: [2],
    delivery_status: [0, 5],
    delivery_method: undefined,
    refund_status: undefined,
  })
  // Asks with a settlement filter set, which narrows the statuses to those that can be settled. 不限
  // and 退款中 name no status themselves and therefore get the whole set.
  const settling = (name: string) =>
    statesOf(
      orderFilters.query.tabs.find((tab) => tab.name === name)!,
      1,
    )
  expect(settling('不限').status).toEqual([3, 4, 5, 8, 9])
  expect(settling('已完成').status).toEqual([8, 9])
  expect(settling('退款中')).toMatchObject({ status: [3, 4, 5, 8, 9], refund_status: [1] })
  expect(Object.values(statesOf({}, undefined))).toEqual([undefined, undefined, undefined, undefined])
})

it('puts keyword and time under the names of their kinds', () => {
  // No keyword is typed, yet the list form still sends `merchant_number` as an empty string; the
  // search form below leaves it out.
  expect(choiceInQuery('list', choice({ time: [1, 2], timeType: 1 }))).toEqual({
    merchant_number: '',
    scheduled_start: 1,
    scheduled_end: 2,
  })
  expect(choiceInQuery('query', choice({ time: [1, 2], timeType: 2 }))).toEqual({ finish_start: 1, finish_end: 2 })
  expect(choiceInQuery('query', choice({ keyword: '王', keywordType: kind('query', '收货人') }))).toEqual({
    name: '王',
  })
})

// 22 digits pass and 23 don't, unless the number begins with q. The limit holds for order numbers
// alone, and the digits rule for user IDs holds in the search form alone.
it.each([
  ['list', '订单号', `q${'1'.repeat(30)}`, ''],
  ['list', '订单号', '1'.repeat(22), ''],
  ['list', '订单号', '1'.repeat(23), '请输入正确的订单号'],
  ['list', '收货人', '1'.repeat(23), ''],
  ['list', '用户ID', '12a', ''],
  ['query', '用户ID', '12a', '用户ID必须为数字'],
  ['query', '用户ID', '', ''],
] as const)('%s, %s "%s": %s', (form, name, keyword, fault) => {
  expect(keywordFault(form, choice({ keyword, keywordType: kind(form, name) }))).toBe(fault)
})

describe('a link to the list', () => {
  // `toEqual` ignores properties that are undefined, so `pay_types: 'x'` and a tab that wasn't
  // found need no mention. Status 2 occurs in one tab, status 4 in several, and 8 with 9 match 已完成
  // exactly.
  it.each<[string, Record<string, string | string[]>, object, object]>([
    [
      'leaves what belongs to the entry',
      { safeToken: 'secret', mid: '1', source: 'MERCHANT', noGoBack: 'true' },
      {},
      {},
    ],
    ['gives the selects numbers', { types: '2', pay_types: 'x' }, { types: 2, page: 1 }, {}],
    [
      'shows the tab that it means',
      { status: '2', start: '100', end: '200' },
      { status: [2], page: 1 },
      { tab: 2, time: [100, 200], timeType: 0 },
    ],
    ['shows no tab where several fit', { status: '4' }, { status: [4], page: 1 }, {}],
    ['fills in the keyword', { order_number: '2026', page: '3' }, { page: 3 }, { keyword: '2026', keywordType: 1 }],
    ['takes lists', { status: ['8', '9'] }, { status: [8, 9], page: 1 }, { tab: 9 }],
  ])('%s', (_, query, fields, chosen) => expect(filtersFromAddress(query)).toEqual({ fields, choice: chosen }))
})
