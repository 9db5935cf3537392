import type { MerchantAppraise } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { OrderStatus, RefundStatus } from '@/api/codes/order'
import { change, many, now, number, page, Refusal, Table, text, type Call, type Domain } from '../../kit'
import { briefMerchant } from './merchantRecords'
import { visible } from '../orders/orderRecords'
import { refundList } from '../orders/orders'
import { reviewRefund } from '../orders/orderStates'

declare module '../../platform' {
  interface Records {
    appraises: Table<MerchantAppraise>
  }
}

const comments = [
  '味道很好，送到的时候还是热的。',
  '分量足，下次还会点。',
  '包装严实，一点没洒。',
  '',
  '比上次咸了一点，总体不错。',
  '骑手很有礼貌，准时送达。',
  '等得有点久，味道可以弥补。',
  '家里老人也爱吃。',
  '性价比高，工作日午餐首选。',
  '少送了一双筷子，希望注意。',
  '店家还送了小菜，感谢！',
]

function pendingRefund(call: Call, orderId: unknown) {
  const request = call.records.refunds.rows.find(
    (one) => one.order_id === number(orderId) && one.status === RefundStatus.pending,
  )
  if (!request) throw new Refusal('没有待审核的退款申请')
  return request
}

/** What customers say of shops, and what they want back. */
export const ratings: Domain = {
  seed(records, dice) {
    records.appraises = new Table()
    for (const order of records.orders.rows) {
      if (order.status !== OrderStatus.completed || !dice.chance(0.12)) continue
      const member = records.members.find(order.uid)
      const score = dice.of([5, 5, 5, 5, 4, 4, 3])
      const comment = score < 4 ? comments[dice.of([6, 9])]! : comments[dice.of([0, 1, 2, 3, 4, 5, 7, 8, 10])]!
      records.appraises.add({
        created_at: Math.min(now(), order.delivery_time + dice.whole(600, 40000)),
        order_id: order.id,
        order_number: order.order_number,
        is_anonymous: dice.chance(0.15) ? 1 : 0,
        member_info: member && {
          id: member.id,
          real_name: member.real_name,
          avatar: member.avatar,
          is_vip: member.is_vip,
          user_name: member.user_name,
          mobile: member.mobile,
        },
        merchant_id: order.merchant_id,
        goods: order.goods.map(({ title }) => ({ title })),
        merchant_score: score === 3 ? 1 + (order.id % 3) : score,
        goods_score: Math.min(5, score + dice.whole(0, 1)),
        deliverer_score: dice.whole(4, 5),
        comment,
        img_list: comment && dice.chance(0.25) ? [order.goods[0]!.thumb ?? ''] : [],
        merchant_reply: comment && dice.chance(0.3) ? '感谢您的支持，期待再次光临！' : '',
        status: order.id % 23 ? Flag.on : Flag.off,
      })
    }
  },
  forEverybody: {
    'GET merchant/fetchMerchantAppraiseList': (call) => {
      const { score, pic, back, no_sys, ...query } = call.input
      const customers = new Map<number, number>()
      for (const { uid } of call.records.orders.rows) customers.set(uid, (customers.get(uid) ?? 0) + 1)
      const rows = call.records.appraises.rows.filter(
        (row) =>
          visible(call, {
            merchant_id: row.merchant_id,
            area_id: call.records.merchants.find(row.merchant_id)?.area_id,
          }) &&
          (!number(score) || row.merchant_score === number(score)) &&
          (text(pic) !== 'true' || row.img_list.length) &&
          (text(back) !== 'true' || (customers.get(row.member_info?.id ?? 0) ?? 0) > 1) &&
          (text(no_sys) !== 'true' || row.comment),
      )
      return page(
        rows
          .sort((a, b) => b.created_at - a.created_at)
          .map((row) => ({ ...row, merchant: briefMerchant(call.records, row.merchant_id) })),
        query,
      )
    },
    'PUT merchant/updateMerchantAppraiseStatus': change('appraises', 'status'),

    'GET merchant/fetchRefundOrderList': refundList,
    'POST merchant/checkRefundOrder': (call) =>
      reviewRefund(call, pendingRefund(call, call.input.id).id, number(call.input.status), text(call.input.reason)),
    'POST merchant/checkRefundOrderList': (call) => {
      for (const id of many(call.input.ids)) reviewRefund(call, number(id), number(call.input.status))
    },
  },
}
