/*
 * Fills the demo's chat table from orders and shops that are already in `records`, so those have
 * to be seeded first. It starts with an empty table, gives recent takeout orders short scripted
 * threads with their shops, then adds support threads with the platform, an agent and a shop.
 * `openChat` gives the thread that `say` then writes into, and the recent orders picked at the
 * start are handed on to the service chats. Times are in seconds, either from the order's own time
 * or back from `now()`.
 */
import type { DiyCard } from '@/api/ImApi'
import { OrderStatus, OrderType } from '@/api/codes/order'
import { now, Table } from '../../kit'
import type { Records } from '../../platform'
import type { OrderRow } from '../orders/orderRecords'
import { openChat, orderGroup, party, say, shop, singleChat } from './chats'

/**
 * The first speaker of a script decides who the shop talks with, so a script can't be empty or
 * begin with the shop.
 */
const opening: [from: 'member' | 'shop' | 'rider', text: string][][] = [
  [
    ['member', '老板，面可以做软一点吗？'],
    ['shop', '可以的，已经备注厨房了'],
    ['member', '谢谢！'],
  ],
  [
    ['member', '请问大概几点能送到？'],
    ['shop', '骑手已经取餐，十分钟左右到您那里'],
    ['member', '好的'],
    ['shop', '祝您用餐愉快'],
  ],
  [
    ['rider', '到店了，麻烦出下餐'],
    ['shop', '马上好，还差一份小菜'],
    ['rider', '收到'],
  ],
  [
    ['member', '少送了一双筷子'],
    ['shop', '非常抱歉，下次给您补一份小菜'],
  ],
  [['member', '今天还有外送吗？']],
]

export function seedChats(records: Records) {
  records.chats = new Table()
  // The last 60 rows are cut off before the filter, so fewer may remain. They go by their place in
  // the table, not by date.
  const today = records.orders.rows
    .slice(-60)
    .filter((order) => order.status > OrderStatus.toPay && order.types === OrderType.takeout)
  for (const [index, order] of today.entries()) {
    const lines = opening[index % opening.length]!
    const voices = {
      member: party('member', order.uid),
      shop: shop(order.merchant_id),
      rider: party('rider', order.deliverer_id),
    }
    const other = lines[0]![0]
    // A rider's script needs a rider. No group chat is lost by skipping, as that needs a rider
    // too.
    if (other === 'rider' && !order.deliverer_id) continue
    const chat = openChat(records, singleChat(voices[other], voices.shop))
    // The third message of a script comes 120 + 2 * 70 = 260 seconds after the order.
    for (const [at, [who, words]] of lines.entries())
      say(records, chat, voices[who], words, 101, order.order_time + 120 + at * 70)
    if (order.deliverer_id && index % 3 === 0) orderGroup(records, order)
  }
  const help = openChat(records, singleChat(party('platform', 0), party('member', 9)))
  say(records, help, party('member', 9), '会员红包没有到账，麻烦看一下', 101, now() - 5400)
  say(records, help, party('platform', 0), '已为您补发，请在“我的红包”查看', 101, now() - 5100)
  say(records, help, party('member', 9), '收到了，谢谢客服', 101, now() - 900)
  seedLongChat(records)
  seedServiceChats(records, today)
}

const platformSide = party('platform', 0)
const day = 86_400
const questions = [
  ['请问今天有什么优惠活动？', '今天满 30 减 5，结算时自动扣减'],
  ['可以修改收货地址吗？', '商家接单前可以在订单详情里修改'],
  ['积分怎么使用？', '下单时勾选“积分抵扣”即可'],
  ['发票在哪里开？', '订单完成后在订单详情申请发票'],
  ['晚上几点停止配送？', '大部分商家配送到 22:00'],
]

/** Three pages of history, with a picture and an order at their end. */
function seedLongChat(records: Records) {
  const uid = 3
  const member = party('member', uid)
  const chat = openChat(records, singleChat(platformSide, member))
  for (let round = 0; round < 25; round++) {
    const [question = '', answer = ''] = questions[round % questions.length]!
    // Round 0 lies 25 days back and round 24 one day, so this history stays older than the closing
    // messages.
    const time = now() - (25 - round) * day
    say(records, chat, member, round ? question : '你好，我刚注册，新人红包在哪里领？', 101, time)
    say(records, chat, platformSide, round ? answer : '在首页弹窗里领取，七天内有效', 101, time + 90)
  }
  const order = records.orders.rows.filter((one) => one.uid === uid && one.status === OrderStatus.completed).at(-1)
  if (order) {
    say(records, chat, member, order.order_number, 105, now() - 700)
    say(records, chat, member, order.goods[0]!.thumb ?? '', 102, now() - 680)
  }
  say(records, chat, member, '这一单的分量和图片差得有点多，麻烦帮忙看看', 101, now() - 660)
}

function reminderCard(records: Records, order: OrderRow): DiyCard {
  const { title, thumb } = records.merchants.get(order.merchant_id)
  return {
    thumb,
    title: '顾客催单',
    subTitle: title,
    list: [
      {
        span: 6,
        textAlign: 'center',
        fontSize: 16,
        title: `¥${Number(order.order_price).toFixed(2)}`,
        subTitle: '订单金额',
      },
      { span: 6, textAlign: 'center', fontSize: 16, title: '35 分钟', subTitle: '已等待', color: '#e6533c' },
      { borderRadius: 6, bgColor: '#8881', title: '麻烦快一点，孩子等着吃饭', subTitle: '顾客留言' },
    ],
    showFoot: true,
    footContent: '进入订单群聊',
    order_number: order.order_number,
  }
}

/** What shops, riders and customers have to say to the platform, to the first agent and to the first shop. */
function seedServiceChats(records: Records, today: OrderRow[]) {
  // Members 3 and 9 already have their own threads with the platform, which these complaints would
  // run into.
  const delivered = today.filter(({ deliverer_id, uid }) => deliverer_id && ![3, 9].includes(uid))
  const agent = party('agent', 1, 1)
  // Looked up in all orders, so it doesn't depend on shop 1 being among the recent ones.
  const ofFirstShop = records.orders.rows
    .filter(({ merchant_id, deliverer_id }) => merchant_id === 1 && deliverer_id)
    .at(-1)
  for (const [side, order] of [
    [platformSide, delivered.at(-1)],
    [agent, delivered.filter(({ area_id }) => area_id === 1).at(-1)],
    [shop(1), ofFirstShop],
  ] as const) {
    // A side without a fitting order gets neither the reminder nor the rider's message.
    if (!order) continue
    const rider = party('rider', order.deliverer_id)
    const member = party('member', order.uid)
    say(records, openChat(records, singleChat(side, member)), member, reminderCard(records, order), 10701)
    say(records, openChat(records, singleChat(side, rider)), rider, '小区不让进，顾客电话打不通', 101, now() - 2400)
  }
  for (const side of [platformSide, agent]) {
    const chat = openChat(records, singleChat(side, shop(2)))
    say(records, chat, shop(2), '昨天申请的提现什么时候到账？', 101, now() - 3 * day)
    say(records, chat, side, '已审核通过，预计今天 18:00 前到账', 101, now() - 3 * day + 200)
  }
}
