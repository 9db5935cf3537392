/*
 * Checks against the demo platform that each compared row of the shop and platform statistics
 * agrees with the orders its detail lists. One `Platform`, filled once before the cases, answers
 * them all. A case asks for rows; `expectSums` turns a row into an order filter, and `detailOf`
 * fetches those orders and adds them up with the settlement columns. Order count, paid amount and
 * delivery income then have to match.
 */
import { beforeAll, expect, it, vi } from 'vitest'
import type { Order } from '@/api/OrderApi'
import { RefundStatus } from '@/api/codes/order'
import { deriveDay } from '@/components/statistics/dayFigures'
import { add } from '@/core/money'
import { store } from '@/store'
import { Platform } from '../../../../demo/platform'
import { withDeliveryResult, type FigureRow } from '../statistics/figures'
import { useShopScope } from '../statistics/useShopScope'
import { ordersIn, type RowOrders } from '../statistics/rowOrders'
import { isCounted, settlementColumns } from './settlementColumns'

vi.mock('@/api/MerchantApi', () => ({ fetchMerchantChain: async () => ({ merchant_list: [] }) }))

/** The head of a chain with two branches. */
const head = 1
const branch = 5
let platform: Platform
beforeAll(() => {
  platform = new Platform()
  platform.sessions.set('test', { accountId: 1 })
  // All its money went back after the meal.
  const refunded = platform.records.orders.rows.filter((order) => order.merchant_id === head && order.status === 8)
  // Without such an order the setup throws, so the cases can't pass with no refund among the data.
  // `isCounted` leaves this order out.
  refunded.at(-1)!.refund_status = RefundStatus.approved
  store.state.merchant.merchantId = head
})

async function ask<Row>(path: string, query: object, merchantId: number): Promise<Row[]> {
  const headers = { 'x-token': 'test', 'x-source': 'SYS', 'merchant-id': merchantId ? String(merchantId) : '' }
  const { body } = await platform.answer({ method: 'GET', path, query: { ...query }, body: {}, headers })
  return (body as { data: { items: Row[] } }).data.items
}

async function detailOf(orders: RowOrders) {
  const given = Object.entries(orders).filter(([, value]) => value !== undefined)
  // Values that are undefined must be gone by now, or `String` would turn them into the text
  // "undefined".
  const address = Object.fromEntries(given.map(([key, value]) => [key, String(value)]))
  // Sums over a first page would fall short, hence the large limit.
  const all = await ask<Order>('order/orderFilter', { ...ordersIn(address, orders.mid), limit: 1e5 }, orders.mid ?? 0)
  const valid = all.filter(isCounted)
  const sumOf = (key: string) => add(...valid.map(settlementColumns.find((column) => column.key === key)!.amount!))
  return { orders: valid.length, paid: sumOf('pay_price'), delivery: sumOf('delivery_income') }
}
async function expectSums(rows: FigureRow[], ordersOf: (row: FigureRow) => RowOrders) {
  const busy = rows.filter((row) => row.order_num)
  // With no busy row the loop below would compare nothing and still pass.
  expect(busy.length).toBeGreaterThan(0)
  for (const row of busy.slice(0, 12)) {
    const detail = await detailOf(ordersOf(row))
    expect(detail.orders).toBe(row.order_num)
    expect(detail.paid).toBe(row.pay_price)
    expect([withDeliveryResult(row).delivery_platform_fee, deriveDay(row, 'platform_price').delivery_fee]).toEqual([
      detail.delivery,
      detail.delivery,
    ])
  }
  return busy
}

// The number is how many different shops must appear among the busy rows: the head and its two
// branches make 3.
it.each<[string, Partial<ReturnType<typeof useShopScope>['chain']>, shops: number]>([
  ['own shop', { chainType: 'own' }, 1],
  ['branches by day', { chainType: 'branches', isGroup: 0 }, 3],
  ['branches over the period', { chainType: 'branches', isGroup: 1 }, 3],
  ['one branch', { chainType: 'branch', curMerchant: { id: branch, title: '分店' } }, 1],
  ['the whole chain', { chainType: 'total' }, 1],
])("a shop's row equals its detail: %s", async (_, chosen, shops) => {
  const scope = useShopScope()
  Object.assign(scope.chain, chosen)
  const rows = await ask<FigureRow>('admin/merchantOrderStatistic', { ...scope.query(), limit: 100 }, head)
  const busy = await expectSums(rows, scope.ordersOf)
  expect(new Set(busy.map(({ merchant }) => merchant?.id)).size).toBe(shops)
})

it.each([
  ['each area', {}],
  ['all areas', { is_sum: 1 }],
  ['one area summed', { is_sum: 1, area_id: 1 }],
])("a platform's row equals its detail: %s", async (_, query: { is_sum?: number; area_id?: number }) => {
  const { period } = useShopScope()
  const rows = await ask<FigureRow>('admin/platformStatistic', { ...period.query(), ...query, limit: 100 }, 0)
  // A summed row may come without an area, so the one asked for stands in. With neither,
  // `detailOf` drops the field and asks about all areas.
  await expectSums(rows, ({ time, area }) => ({ time, area: area?.id || query.area_id }))
})
