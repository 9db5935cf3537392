import { describe, expect, it } from 'vitest'
import { OrderStatus } from '@/api/codes/order'
import type { Order, OrderGoodsLine } from '@/api/OrderApi'
import type { GoodsSkuInfo } from '@/api/StoreApi'
import { orderedAmount } from '../shared/orderedAmount'
import { cartTotal, goodsInRequest, linesLeft, mergeLine, type CartLine } from './cart/cartLines'
import { customTitle, listCombo, missingGoods, tickGoods, usesOf, type ListedCombo } from './coupons/combos'
import { curGoodsPrice, firstChoice, handleAttachChange, lineOfChoice } from './goods/goodsChoice'
import { activityGoods } from './goods/goodsTexts'
import { cartLineOf, filterOldGoodsList, isOwed, needsNoPayment, returnedAmount } from './order/orderedLines'
import { deliveryText, emptyReceiver } from './order/receiver'
import { expectedPrice, handleRoundOffPrice } from './pay/amounts'
import { isVoucherCode, readRedPacketId, scanMeaning } from './scans'
import type { Dialogs } from './session'

const line = (fields: Partial<CartLine>): CartLine => ({
  cart_key: 'a',
  id: 1,
  title: '',
  is_type: 1,
  price: 1,
  goods_count: 1,
  ...fields,
})
const weighed = (goods_weight: number, fields: Partial<CartLine> = {}) =>
  line({ pay_by_weight: 1, goods_weight, ...fields })

describe('the cart', () => {
  it.each<[string, CartLine[], number]>([
    ['add-ons once on a weighed line', [weighed(250, { price: 12, weight: 500, attach_price: 1 })], 7],
    ['add-ons for each unit', [line({ price: '12.50', attach_price: 1.5, goods_count: 3 })], 42],
    ['each line rounded first', Array.from({ length: 3 }, () => weighed(1005, { weight: 1000 })), 3.03],
    ['no reference weight', [weighed(3, { price: 2, weight: 0 })], 6],
  ])('totals %s', (_, lines, total) => expect(cartTotal(lines)).toBe(total))

  it('merges the same SKU without add-ons only', () => {
    expect(mergeLine([line({})], line({ price: 2 }), 2)).toMatchObject([{ goods_count: 3, price: 2 }])
    expect(mergeLine([weighed(100)], weighed(50), 1)).toMatchObject([{ goods_weight: 150, goods_count: 1 }])
    expect(mergeLine([line({ sku_id: 1 })], line({ sku_id: 2 }), 1)).toHaveLength(2)
    expect(mergeLine([line({ attach: '[蛋]' })], line({}), 1)).toHaveLength(2)
  })

  it('keeps what was scanned while the order was under way', () => {
    const sent = [line({}), line({ cart_key: 'b' })]
    const now = [line({ cart_key: 'c' }), line({ goods_count: 3 }), sent[1]!]
    expect(linesLeft(now, sent)).toMatchObject([{ cart_key: 'c' }, { cart_key: 'a', goods_count: 2 }])
  })
})

describe('choosing a goods', () => {
  const values = (...ids: number[]) => ids.map((id) => ({ id, title: `料${id}`, price: 0.1, limit: 2 }))
  const goods: GoodsSkuInfo = {
    item: { id: 7, title: '面', thumb: '', price: 10, is_type: 2, inventory: 0, limit: 2 },
    attr_list: [1, 2].map((id) => ({ id, title: '', values: [{ id, title: '' }] })),
    sku_list: [{ id: 70, ids: [2, 1], standard: '大', price: 12, inventory: 0, limit: 2 }],
    attach_list: [
      { title: '加料', min: 0, max: 2, values: values(1, 2, 3) },
      { title: '辣度', min: 1, max: 1, values: values(4, 5) },
    ],
  }

  it('drops the oldest add-on above the maximum and refills to the minimum', () => {
    const choice = firstChoice(goods)
    for (const id of [1, 2, 3, 5, 5]) handleAttachChange(goods, choice, values(id)[0]!, id > 3 ? 1 : 0)
    expect(curGoodsPrice(goods, choice)).toBe(12.3)
    expect(goodsInRequest([lineOfChoice(goods, choice)])).toMatchObject({
      sku_list: [70],
      attach_list: ['2,3,4'],
      quantity_list: [1],
    })
  })

  it('counts goods whose steps are told as texts', () => {
    const item = { ...goods.item, is_type: 1, start_num: '2', unit_num: '1' } as unknown as GoodsSkuInfo['item']
    const first = lineOfChoice({ item }, firstChoice({ item }))
    expect(mergeLine([first], first, item.unit_num!)).toMatchObject([{ goods_count: 3 }])
  })

  it.each([undefined, 99999])('asks for the weight instead of %s g', (goods_weight) => {
    const byWeight = { item: { ...goods.item, is_type: 1, pay_by_weight: 1 } }
    expect(curGoodsPrice(byWeight, { ...firstChoice(byWeight), goods_weight })).toBe('请称重或输入重量')
  })

  it.each([
    [{ goods_activity_types: 1, goods_activity_discount: 5, limit_type: 2, limit_num: 2 }, '第 2 份半价', '半价'],
    [
      { goods_activity_types: 3, goods_activity_discount: 2, order_limit: 1, unit: '杯' },
      '立减￥2 限 1 杯',
      '立减￥2 限 1 杯',
    ],
    [{ is_type: 2, types: 1, start_num: 3 }, '大牌尊享折扣 3 份起购', '大牌尊享折扣'],
    [{}, '特价折扣', '特价折扣'],
  ])('words the offer %o', (offer, inList, onCard) => {
    expect([activityGoods(offer, true), activityGoods(offer, false)]).toEqual([inList, onCard])
  })
})

describe('an order', () => {
  const orderOf = (...lines: Partial<OrderGoodsLine>[]) =>
    ({ is_auto_orders: 1, goods: lines.map((one, id) => ({ id, goods_count: 1, status: 0, ...one })) }) as Order

  it('keeps a pocket whose first line went back, and sums what is left to pay of it', () => {
    const order = orderOf(
      { pocket: '甲', status: 5, refund_num: 1 },
      { goods_count: 3, refund_num: 1, total_price: 9, refund_price: 3 },
      { pocket: '乙', status: 1, total_price: 5 },
      { types: 2, status: 1, set_meal_source: 1 },
    )
    const all = filterOldGoodsList(order, false)
    expect(all.pockets.map(({ label, pocket_price }) => [label, pocket_price])).toEqual([
      ['甲', 6],
      ['乙', 0],
    ])
    expect([all.refundedGoodsList.length, all.oldDouYinVoucherList.length]).toEqual([2, 1])
    expect(filterOldGoodsList(order, true).oldGoodsList).toMatchObject([{ id: 2 }])
    const cancelled = filterOldGoodsList({ ...order, status: OrderStatus.paymentTimedOut }, false)
    expect([cancelled.notPaymentGoodsList, cancelled.pockets[0]!.unpaid]).toEqual([[], []])
  })

  it.each([
    [{ goods_count: 1, total_price: 20, refund_price: 5 }, 15],
    [{ goods_count: 1, refund_num: 1, total_price: 25.6, refund_price: 11.52 }, 12.8],
    [{ goods_count: 2, refund_num: 1, price: '4.50', refund_price: 4.5 }, 9],
    [{ goods_count: 1, price: 68, pay_by_weight: 1, weight: 250 }, undefined],
  ])('shows what is left of %o at its price', (line, amount) =>
    expect(orderedAmount(line as OrderGoodsLine)).toBe(amount),
  )

  it.each([
    ['the money for a paid dish', { status: 3, refund_num: 1, refund_price: 11.52 }, 11.52],
    ['the price of one that was not paid', { status: 5, refund_num: 1, refund_price: 0 }, 12.8],
    ['the price of the part that was not paid', { status: 1, goods_count: 2, refund_num: 1 }, 6.4],
  ])('shows as returned %s', (_, line, amount) =>
    expect(returnedAmount({ goods_count: 1, total_price: 12.8, ...line } as OrderGoodsLine)).toBe(amount),
  )

  it('puts every portion of a weighed dish back into the cart', () => {
    const back = cartLineOf({ pay_by_weight: 1, weight: 500, goods_count: 2, total_price: 136 } as OrderGoodsLine)
    expect([goodsInRequest([back]).weight_list, cartTotal([back])]).toEqual([[1000], 136])
  })

  it('needs no payment only when coupons paid every line', () => {
    const coupon = { types: 1, status: 1 }
    expect(needsNoPayment(orderOf(coupon, { refund_num: 1, status: 5 }))).toBe(true)
    expect(needsNoPayment(orderOf(coupon, {}, coupon))).toBe(false)
  })

  it('is owed until it is paid or every dish went back, also where its goods are not told', () => {
    const orders = [
      orderOf({}),
      { ...orderOf(), goods: null },
      orderOf({ refund_num: 1 }),
      { ...orderOf({}), pay_at: 1 },
    ]
    expect(orders.map((one) => isOwed(one as Order))).toEqual([true, true, false, false])
  })

  it('names the building in a delivery address', () => {
    const inBuilding = {
      ...emptyReceiver(),
      floor_id: 3,
      floor: 5,
      storey_title: '东区',
      building_title: '1栋',
      address: '502',
    }
    expect(deliveryText(inBuilding)).toBe('东区 1栋 5层 502')
    expect(deliveryText({ ...inBuilding, poi_address: '东苑' })).toBe('东苑 502')
  })
})

it('previews round-offs and discounts', () => {
  expect([1, 2, 3, 4, 0].map((kind) => handleRoundOffPrice(127.64, kind))).toEqual([
    -0.04,
    0.36,
    -7.64,
    -27.64,
    undefined,
  ])
  expect(handleRoundOffPrice(9.6, 3)).toBe(0.4)
  expect([expectedPrice(100, [1], 8.5), expectedPrice(100, [0], 0), expectedPrice(10.1, [0, 3], 0.2)]).toEqual([
    85, 100, 9.9,
  ])
})

describe('scanned codes', () => {
  const paying = { showPayOrderDialog: true }
  it.each<[Partial<Dialogs>, number[], string, string?]>([
    [{}, [], 'barcode'],
    [{ ...paying, showScanRedDialog: true }, [3], 'redPacket'],
    [{ ...paying, showScanRedDialog: true }, [], 'payment'],
    [{ ...paying, showScanDouYinCouponDialog: true }, [4, 5], 'voucher'],
    [{ ...paying, showScanDouYinCouponDialog: true }, [5], 'douyin'],
    [{ ...paying, showMemberRecharge: true, showFPayDialog: true }, [], 'payment'],
    [paying, [4], 'voucher', '000003500001'],
    [paying, [3], 'redPacket', 'red_log_id=7'],
    [paying, [3, 5], 'douyin', 'https://v.douyin.example/7'],
    [paying, [], 'payment', '000003500001'],
    [paying, [4], 'payment', '134567890123456789'],
    [{ showScanMemberCodeDialog: true }, [], 'member'],
    [{ ...paying, showMemberLoginMethodDialog: true }, [], 'member', '020000000000015838'],
    [{ showScanMemberCodeDialog: true, showMemberRecharge: true }, [], 'member'],
    [{ showFPayDialog: true, showMealComboDialog: true }, [], 'faceToFace'],
    [{ ...paying, showMealComboDialog: true }, [5], 'combo', '134567890123456789'],
  ])('with %o and discounts %o mean %s', (open, kinds, meaning, code = '') =>
    expect(scanMeaning(open, kinds, code)).toBe(meaning),
  )

  it('are told by their form', () => {
    expect(['red-log-id=7&x', 'RED_LOG_ID=7', 'red—log—id=7', 'id=7'].map(readRedPacketId)).toEqual([
      7,
      7,
      7,
      undefined,
    ])
    expect(['123456789012', '12345678901', '1234567890123', 'v.DouYin.com'].map(isVoucherCode)).toEqual([
      true,
      false,
      false,
      true,
    ])
  })
})

describe('a set meal', () => {
  const comboOf = (select_num: number, use_num?: number) => {
    const set_meal = [{ title: '主食', is_select: 1, select_num, goods_list: [{}, {}, {}] }]
    return listCombo({ id: 1, set_meal_number: 'A', set_meal, use_num } as unknown as ListedCombo, true)
  }

  it('takes exactly as many goods as a group asks for', () => {
    const combo = comboOf(2)
    const group = combo.set_meal[0]!
    tickGoods(group, 0)
    expect(missingGoods(combo)).toBe('主食为3选2，请选择商品')
    tickGoods(group, 1)
    expect(tickGoods(group, 2)).toBe('主食最多选择2样商品')
    expect(usesOf(combo, new Map())).toMatchObject([
      { set_meal_number: 'A', times_used: null, set_meal: { set_meal: [{ goods_list: [{}, {}] }] } },
    ])
  })

  it('draws uses card by card', () => {
    const cards = new Map(Object.entries({ A: 1, B: 0, C: 5, D: 5 }))
    expect(usesOf(comboOf(1, 3), cards).map((use) => [use.set_meal_number, use.times_used])).toEqual([
      ['A', 1],
      ['C', 2],
    ])
  })

  it.each([
    ['美团券', '88', '美团券 88'],
    ['美团券', '', '美团券'],
    ['', '88', '套餐88'],
  ])('is renamed by "%s" and "%s"', (diy_title, diy_code, title) =>
    expect(customTitle('套餐', { diy_title, diy_code })).toBe(title),
  )
})
