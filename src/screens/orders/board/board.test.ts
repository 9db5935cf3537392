/*
 * Checks the pure functions that word an order on the board: its status and next step, the line
 * above its goods, its fees and discounts, and the time it is due. Each test builds bare orders
 * that carry just the fields in question and compares the finished texts, so a change of wording,
 * rounding or row order shows up here. Nothing is fetched or rendered, and the tests share no
 * changing state.
 */
import { expect, it } from 'vitest'
import type { Order, OrderGoodsLine, OrderSettlement } from '@/api/OrderApi'
import type { OrderCodes } from '../shared/status'
import { dueAt } from '../shared/status'
import { orderStatus } from './boardForms'
import { discountRows, goodsTitle, otherRows, paidByCustomer } from './cardRows'

const order = (fields: Partial<Order>) =>
  ({ types: 1, status: 3, goods: [], goods_num: 0, tableware_num: 0, ...fields }) as Order
const told = (rows: { title: string; value: string }[]) => rows.map(({ title, value }) => `${title} ${value}`)

/**
 * Just one label is filled in. The empty ones fall back to the usual words, which is why 待配送员取货
 * mixes the default 配送员 with the shop's own 取货.
 */
const ownWords = { styles: { pick_label: '取货', dining_label: '', delivery_label: '', deliverer_label: '' } }
// The two cases with codes 4 and 5 differ only in the delivery method: for pickup the specific
// empty entry wins over the general 已送达.
it.each<[OrderCodes, string, string]>([
  [{ status: 2 }, '待接单', '确认接单'],
  [{ status: 3, merchant: ownWords }, '待出餐', '出餐'],
  [{ status: 4, delivery_status: 2, merchant: ownWords }, '待配送员取货', ''],
  [{ status: 4, delivery_status: 5 }, '已送达', ''],
  [{ status: 4, delivery_status: 5, delivery_method: 3 }, '', ''],
  [{ status: 4, delivery_status: 7 }, '配送取消', ''],
  [{ status: 4, delivery_status: 9 }, '第三方配送待接单', ''],
  [{ status: 5, delivery_method: 3 }, '待取餐', ''],
  [{ status: 5, delivery_method: 3, types: 5 }, '待使用', ''],
  [{ status: 5, delivery_method: 1 }, '已送达', ''],
  [{ status: 11, delivery_status: 13 }, '超时未发单取消', ''],
])('words %j as %s', (codes, status, option) => expect(orderStatus(codes)).toMatchObject({ status, option }))

it('sums up the goods', () => {
  // The highest group number gives the count, so groups 1, 2 and 2, 1 both make 2; a first group
  // of 0 means no bags.
  const lines = (...groups: number[]) => groups.map((group_id) => ({ group_id })) as OrderGoodsLine[]
  expect(
    [
      order({ goods: lines(0, 0), goods_num: 3 }),
      order({ goods: lines(1, 2), goods_num: 5 }),
      order({ goods: lines(2, 1), goods_num: 5, types: 3 }),
      order({}),
      order({ scene_id: 7 }),
      order({ scene_id: 7, scene_info: { title: '跑腿' } }),
    ].map(goodsTitle),
  ).toEqual(['3 件商品', '2个袋子, 5 件商品', '2次加购, 5 件商品', '', '场景信息', '跑腿'])
})

it('lists fees and discounts in decimals', () => {
  // A price of '0.00' gives no row, while a tableware number of -1 does, since only 0 or nothing
  // leaves that row out.
  expect(told(otherRows(order({ tableware_num: -1, box_price: 1, delivery_price: '0.00' })))).toEqual([
    '餐具数量 无需餐具',
    '餐盒费 ￥1.00',
  ])
  expect(told(otherRows(order({ tableware_num: -1, types: 3 })))).toEqual(['用餐人数 未选择人数'])
  expect(
    told(otherRows(order({ scene_id: 7, goods_price: 12, scene_fee: 3, scene_info: { sceneLabel: '跑腿费' } }))),
  ).toEqual(['商品费用 ￥12.00', '跑腿费 ￥3.00'])
  // The delivery row is the price less what was paid for it: 2.15 - 0 = 2.15.
  expect(
    told(
      discountRows(
        order({
          is_free_delivery: 2,
          delivery_price: 2.15,
          delivery_pay_price: 0,
          item: { full_reduction_activity: 4 } as OrderSettlement,
        }),
      ),
    ),
  ).toEqual(['满减 - ￥4.00', '配送费减免 - ￥2.15'])
  const item = { full_reduction_activity: 2.8, discount_balance: 1 } as OrderSettlement
  // The order's own reduction of 4 goes before the settlement's 2.8. With 2 for the new customer
  // that explains 6 of the 9, and the other 3 become 其他优惠.
  expect(told(discountRows(order({ item, full_reduction_price: 4, new_user_price: 2, discounted_price: 9 })))).toEqual([
    '满减 - ￥4.00',
    '门店新客活动 - ￥2.00',
    '其他优惠 - ￥3.00',
    '优惠余额抵扣 - ￥1.00',
  ])
  expect(paidByCustomer(order({ pay_price: 20.54, item: { discount_balance: 0.3 } as OrderSettlement }))).toBe('20.24')
})

it('counts down only while somebody waits', () => {
  const times = { scheduled_time: 9, pick_up_time: 7 }
  // A result of 0 means that no time is due. Of these orders, the one in delivery takes
  // `scheduled_time` and the one awaiting pickup takes `pick_up_time`.
  expect(
    [
      order({ ...times, status: 4 }),
      order({ ...times, status: 4, delivery_status: 5 }),
      order({ ...times, status: 8 }),
      order({ ...times, status: 5, delivery_method: 3 }),
      order({ ...times, status: 8, delivery_method: 3 }),
    ].map(dueAt),
  ).toEqual([9, 0, 0, 7, 0])
})
