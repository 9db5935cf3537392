/*
 * Checks how raw answers of the back end become the orders that lists and the detail show.
 * `readListedOrder` is tried with broken forms, `createOrderReader` with repeated pages, and
 * `readOrder` with vouchers, orders of the aggregated delivery, pick-up codes and subsidies.
 */
import { expect, it } from 'vitest'
import type { HubOrder, Order, OrderGoodsLine, OrderSettlement } from '@/api/OrderApi'
import { createOrderReader, readListedOrder, readOrder } from './record'

const line = (fields: Partial<OrderGoodsLine>): OrderGoodsLine => ({
  id: 1,
  title: '招牌米粉',
  price: 12,
  goods_count: 2,
  status: 1,
  ...fields,
})
const order = (fields: Partial<HubOrder> = {}) => ({ id: 7, status: 3, types: 1, goods: [], ...fields }) as Order

it('shows the other orders although one has a broken form', () => {
  // All four have a `scene_id`, since without one the form is not looked at. Cut-off JSON, a
  // missing form and the text `null` each end as an empty object, so a view can read fields from
  // it without a check.
  const read = [
    order({ scene_id: 3, scene_form: '{"when":' }),
    order({ scene_id: 3, scene_form: '{"when":5}' }),
    order({ scene_id: 3 }),
    order({ scene_id: 3, scene_form: 'null' }),
  ].map(readListedOrder)
  expect(read.map((one) => one.scene_form)).toEqual([{}, { when: 5 }, {}, {}])
})

// Objects are matched by id and by their JSON text, not by position. Order 1 moves from first to
// last and stays the same object; order 2 has a new status and is built anew.
it('keeps the objects of orders that have not changed', () => {
  const read = createOrderReader()
  const first = read([order({ id: 1 }), order({ id: 2 })])
  const second = read([order({ id: 3 }), order({ id: 2, status: 4 }), order({ id: 1 })])
  expect(second.map((one) => first.includes(one))).toEqual([false, false, true])
})

it('keeps vouchers apart and forgets those refunded', () => {
  const shown = readOrder(
    order({ goods: [line({}), line({ id: 2, types: 2 }), line({ id: 3, types: 2, refund_num: 2 })] }),
  )
  expect([shown.goods.map(({ id }) => id), shown.vouchers.map(({ id }) => id)]).toEqual([[1], [2]])
})

// `shop_type` 2 is what sends the order through the renaming. Its `types` of 9 is overwritten, and
// the delivery method and price come from `order_detail`.
it('names an order of the delivery service as any other', () => {
  const hub = { shop_type: 2, order_remark: '少辣', is_reserve: 1, remark: '', delivery_method: 1, pay_price: 1 }
  expect(
    readOrder(
      order({
        ...hub,
        types: 9,
        deliverer: { names: '王强', mobile: '138' },
        order_detail: {
          order_id: 7,
          delivery_method: 4,
          merchant_delivery_method: 4,
          merchant_fee: 0,
          user_money: 0,
          total_price: '20.54',
        },
      }),
    ),
  ).toMatchObject({
    types: 1,
    loc_type: 1,
    remark: '少辣',
    is_scheduled: 1,
    deliverer_name: '王强',
    deliverer_mobile: '138',
    delivery_method: 4,
    pay_price: '20.54',
  })
  // Without `deliverer` and `order_detail` the order's own fields must survive.
  expect(readOrder(order({ ...hub, deliverer_name: '李四' }))).toMatchObject({
    delivery_method: 1,
    pay_price: 1,
    deliverer_name: '李四',
  })
})

it('gives each pick number its code', () => {
  const item = { is_purchase: 4 } as OrderSettlement
  expect(
    readOrder(order({ item, pick_up_code: '11,22', pick_up_info: '一号柜,二号柜', type_number: '#A1,#A2' }))
      .pickUpCodes,
  ).toEqual([
    { no: 'A1', code: '11', info: '一号柜' },
    { no: 'A2', code: '22', info: '二号柜' },
  ])
  // Numbers are split only if `type_number` has a comma, so a single code comes without one.
  expect(readOrder(order({ item, pick_up_code: '11', type_number: '#A1' })).pickUpCodes).toEqual([
    { no: '', code: '11', info: '' },
  ])
  // With status 2 the codes are held back.
  expect(readOrder(order({ item, status: 2, pick_up_code: '11' })).pickUpCodes).toEqual([])
})

// 10.1 - 3 = 7.1, with the subsidy given as text and no part of an agent. A gift of type 4 isn't
// balance, so it counts 0.
it('leaves the shop what platform and agent do not bear', () => {
  expect(
    readOrder(order({ full_send_value: { full_type: 3, balance: 10.1, platform_subsidy: '3' } })).merchant_subsidy,
  ).toBe(7.1)
  expect(readOrder(order({ full_send_value: { full_type: 4, balance: 10 } })).merchant_subsidy).toBe(0)
})
