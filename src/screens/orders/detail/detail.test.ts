/*
 * Pins down the money and the chats shown with an order. Orders for the fee tests pass through
 * `readOrder` first, as the fee functions take the record it makes rather than the raw answer;
 * `orderChats` is given plain fields. Amounts come as numbers and as strings on purpose, since
 * both must add up alike.
 */
import { describe, expect, it } from 'vitest'
import type { ImConversation } from '@/api/ImApi'
import type { Order, OrderMerchant, OrderSettlement } from '@/api/OrderApi'
import { readOrder } from '../shared/record'
import { orderChats, type ChatViewer } from './orderChats'
import { isSplit, paidAmount, paidRows, settlementRows, splitSentence } from './orderFees'

const settlement = (fields: Partial<OrderSettlement> = {}) => ({ balance: 0, ...fields }) as OrderSettlement
const order = (fields: Partial<Order>) =>
  readOrder({ id: 7, status: 8, types: 1, goods: [], pay_price: 20.54, item: settlement(), ...fields } as Order)

// In the second case 2.15 + 0.3 = 2.45 goes to the delivery, which leaves 20.54 - 2.45 = 18.09 for
// the shop, and 1.1 + 0.2 = 1.3 is owed to the platform. In the third, -0.3 + 0.1 = -0.2 turns the
// debt round, and the sentence names it without the minus.
describe('the split in words', () => {
  it.each<[Partial<Order>, string]>([
    [{}, '收付通支付1笔，其中商户订单金额 ￥20.54'],
    [
      {
        delivery_pay_price: 2.15,
        item: settlement({ merchant_delivery_price: '0.3', platform_price: 1.1, platform_agent_price: 0.2 }),
      },
      '收付通合单支付2笔，其中商户订单金额 ￥18.09，配送订单金额￥2.45，商户方应分账给平台金额￥1.3，当前实际分账共2笔。',
    ],
    [
      { item: settlement({ platform_price: -0.3, platform_agent_price: 0.1 }) },
      '收付通支付1笔，其中商户订单金额 ￥20.54，平台需补差￥0.2。',
    ],
  ])('%j', (fields, sentence) => {
    const receiver = { amount: 1, receiver_mchid: '1', result: 2 }
    expect(splitSentence(order(fields), [receiver, receiver])).toBe(sentence)
  })

  // Method 1 is split from status 8 on, method 5 from status 2 on. Status 10 lies beyond `closed`,
  // so nothing is split there.
  it('is asked for when the money has been divided', () => {
    expect(
      [
        [1, 8],
        [1, 5],
        [5, 2],
        [5, 10],
        [0, 8],
      ].map(([pay_method, status]) => isSplit({ pay_method: pay_method!, status: status! })),
    ).toEqual([true, false, true, false, false])
  })
})

it('shows only fees that there are, without floating noise', () => {
  const shown = order({
    goods_price: '18.10',
    box_price: 0,
    delivery_price: 4.5,
    delivery_pay_price: 0,
    order_price: 22.6,
    discounted_price: 2.06,
    full_reduction_price: 2.06,
    item: settlement({ discount_balance: 0.3, delivery: 4.5, platform_price: 1 }),
    delivery_method: 1,
  })
  // The box price of 0 is gone, yet the delivery fee of 0 stays: the full fee of 4.5 is higher and
  // is shown struck through beside it.
  expect(paidRows(shown).map(({ label, amount, struck }) => [label, amount, struck].join(' ').trim())).toEqual([
    '商品价格 ￥18.1',
    '用户支付配送费 ￥0 ￥4.5',
    '订单总额 ￥22.6',
    '活动总优惠 -￥2.06',
    '满减活动 -￥2.06',
    '优惠余额抵扣 -￥0.3',
  ])
  // 20.54 less the 0.3 paid from the discount balance.
  expect(paidAmount(shown)).toBe(20.24)
  // The shop's income is a sum and stays even at 0. The platform's share of 1 appears only with
  // the second argument true, as the next check shows.
  expect(settlementRows(shown, false).map(({ label, amount }) => `${label} ${amount}`)).toEqual([
    '商户收入 ￥0',
    '订单配送费 -￥4.5',
  ])
  expect(settlementRows(shown, true).at(-1)).toMatchObject({ label: '平台收入', amount: '￥1' })
})

describe('the chats of an order', () => {
  const given = {
    order_number: '2024',
    merchant_id: 3,
    merchant: { user_id: 8 } as OrderMerchant,
    uid: 9,
    deliverer_id: 0,
    area_id: 0,
  }
  const viewer = (source: ChatViewer['source']): ChatViewer => ({ source, areaId: 2, accountId: 5 })
  const titles = (...args: Parameters<typeof orderChats>) =>
    orderChats(...args)
      .map(({ title }) => title)
      .join(' ')

  // Without a `deliverer_id` each chat with a rider is left out, and the group with it. Only
  // platform and agent get the records between other parties.
  it('offers what the viewer may see', () => {
    expect(titles(given, viewer('MERCHANT'))).toBe('联系用户')
    expect(titles({ ...given, deliverer_id: 4 }, viewer('MERCHANT'))).toBe('联系用户 联系骑手 订单群聊')
    expect(titles(given, viewer('SYS'))).toBe('联系用户 商户-用户')
    expect(titles({ ...given, deliverer_id: 4 }, viewer('AGENT'))).toBe(
      '联系用户 联系骑手 商户-用户 商户-骑手 骑手-用户 订单群聊',
    )
  })

  it('names the parties, the lower kind first, and counts what is unread', () => {
    const loaded = [{ conversation_id: 'si_3:3:8_4:0:9', unread_count: 2 }] as ImConversation[]
    expect(orderChats(given, viewer('MERCHANT'), loaded)[0]).toEqual({
      title: '联系用户',
      conversationId: 'si_3:3:8_4:0:9',
      unreadCount: 2,
    })
    // The order now gives account 0 for the shop, but the loaded conversation of account 8 is
    // still the one that goes on.
    expect(
      orderChats({ ...given, merchant: { user_id: 0 } as OrderMerchant }, viewer('MERCHANT'), loaded)[0]!
        .conversationId,
    ).toBe('si_3:3:8_4:0:9')
    // The same conversation has 2 unread messages above; read as a record it counts none.
    expect(orderChats(given, viewer('SYS'), loaded)[1]).toEqual({
      title: '商户-用户',
      conversationId: 'si_3:3:8_4:0:9',
      unreadCount: 0,
      userId: '3:3:8',
    })
    // The order has no area, so the agent speaks for area 2 of the viewer, with account 5.
    expect(orderChats(given, viewer('AGENT'))[0]!.conversationId).toBe('si_2:2:5_4:0:9')
    expect(orderChats(given, viewer('SYS'))[0]!.conversationId).toBe('si_1:0:0_4:0:9')
  })
})
