import { ClientChannel } from '@/api/codes/channel'
import { Flag } from '@/api/codes/flag'
import { MemberRechargeStatus } from '@/api/codes/member'
import { TableOrderStatus } from '@/api/codes/merchant'
import { CounterDiscount, PayType } from '@/api/codes/money'
import { OrderGoodsStatus, OrderStatus, OrderType } from '@/api/codes/order'
import { now, number, Refusal, text, yuan, type Call, type Domain } from '../../kit'
import { bookMember, membershipOf } from '../members/memberRecords'
import { orderByNumber, orderOf, type OrderRow } from '../orders/orderRecords'
import { addOrder, change, paidFields, refuseOver, tell } from '../orders/orderStates'
import { bill, clear, isUnpaid, owing, owingForPocket, reprice, seat } from './bills'

/** How long a customer takes to show the code to a cloud box (ms). */
const boxTime = 1500

export function memberOf({ records }: Call, { uid, code }: { uid?: unknown; code?: unknown }) {
  const member = records.members.rows.find((one) => (number(uid) ? one.id === number(uid) : one.code === text(code)))
  if (!member) throw new Refusal('未找到会员')
  return member
}

/** What the request's pay number stands for: one pocket, or all that is open. */
function dueOf({ records, input }: Call, order: OrderRow) {
  refuseOver(order)
  const pocket = records.cashierPayments.rows.find(
    (one) => one.order_id === order.id && one.pay_number === input.pay_number,
  )
  return { payId: pocket?.id, amount: (pocket ? owingForPocket(records, pocket.id) : owing(records, order)).amount }
}

/** The order goes on once nothing is left to pay; then the shop's windows hear of it. */
function pay(
  call: Call,
  order: OrderRow,
  payTypes: number,
  { payer = order.uid, till = 0, isByBox = false }: { payer?: number; till?: number; isByBox?: boolean } = {},
) {
  const { records, input } = call
  const { payId, amount } = dueOf(call, order)
  const left = yuan(owing(records, order).amount - amount)
  const table = records.diningTables.rows.find((one) => one.order_id === order.id)
  const clears = number(input.clear_table) === Flag.on && !left
  const settled = order.goods.filter((line) => isUnpaid(line) && (!payId || line.pay_id === payId))
  const goods = order.goods.map((line) => (settled.includes(line) ? { ...line, status: OrderGoodsStatus.paid } : line))
  const waited = order.status === OrderStatus.toPay || order.status === OrderStatus.paying
  const status =
    table && clears
      ? OrderStatus.completed
      : !waited
        ? order.status
        : order.types === OrderType.facePay
          ? OrderStatus.delivered
          : OrderStatus.preparing
  const paid =
    amount || !order.transaction_id
      ? paidFields(order, payTypes, amount, { payer, till, goods: payId ? settled : undefined })
      : {}
  const { roundOff, paidRoundOff } = order.counter ?? {}
  const rounded = !left && { roundOff: 0, paidRoundOff: yuan(number(roundOff) + number(paidRoundOff)) }
  const counter = { ...order.counter, ...rounded }
  change(call, order, { ...paid, goods, behind_pay_price: left, status, counter }, `收银台收款 ${amount} 元`)
  if (table && clears) clear(table)
  else if (table && !left) {
    // A shared table is paid with its last guest.
    const debtor = records.orders.rows.find(
      (one) =>
        one.merchant_id === order.merchant_id &&
        one.table?.id === table.id &&
        one.status < OrderStatus.completed &&
        owing(records, one).amount,
    )
    if (debtor) seat(records, debtor, table.id)
    else table.order_status = TableOrderStatus.paid
  }
  if (!left || isByBox) tell(call.platform, 'order', order)
}

/** `PayType.balance` is the member's balance at the platform, the others mean the one at the shop. */
function payFromBalance(call: Call, member: ReturnType<typeof memberOf>, types: number) {
  const order = orderByNumber(call)
  const { amount } = dueOf(call, order)
  const wallet = types === PayType.balance ? member : membershipOf(call.records, member.id, order.merchant_id)
  if (!amount) throw new Refusal('订单已支付')
  if (!wallet || wallet.balance < amount) throw new Refusal('会员余额不足')
  const { order_number } = order
  const till = Math.min(number(wallet.cash), amount)
  if (till) wallet.cash = yuan(number(wallet.cash) - till)
  bookMember(call.records, wallet, -amount, { types: 3, pay_types: types, remark: '收银台支付', order_number })
  order.uid ||= member.id
  pay(call, order, types, { payer: member.id, till })
}

function payRecharge({ records, input }: Call) {
  const recharge = records.memberRecharges.rows.find(
    (one) => one.pay_number === input.pay_number && one.status === MemberRechargeStatus.paying,
  )
  if (!recharge) throw new Refusal('支付单不存在或已支付')
  if (number(input.amount) !== number(recharge.pay_price)) throw new Refusal('支付金额不一致')
  const wallet = membershipOf(records, recharge.uid, recharge.merchant_id) ?? records.members.get(recharge.uid)
  recharge.status = MemberRechargeStatus.done
  const entry = { types: 2, pay_types: PayType.wechat, order_number: recharge.pay_number, remark: '用户充值' }
  bookMember(records, wallet, number(recharge.balance), entry)
}

/** A scanned code is settled with the answer. A box is answered at once, and paid when the customer has shown the code. */
function charge(call: Call) {
  const { records, input } = call
  const code = text(input.acc_code)
  const isBox = records.cloudPrinters.rows.some((one) => one.print_data.sn === input.device)
  if (!isBox && !/^\d{16,24}$/.test(code)) throw new Refusal('付款码无效，请重新扫描')
  if (!input.order_number) return payRecharge(call)

  const order = orderByNumber(call)
  const { amount } = dueOf(call, order)
  if (!amount) throw new Refusal('订单已支付')
  if (number(input.amount) !== amount) throw new Refusal('支付金额不一致')
  if (code.startsWith('02')) return payFromBalance(call, memberOf(call, { code }), PayType.merchantWallet)
  if (!isBox) return pay(call, order, /^(2[5-9]|30)/.test(code) ? PayType.alipay : PayType.wechat)
  const isStillOwed = () => order.status < OrderStatus.cancelledByCustomer && dueOf(call, order).amount === amount
  setTimeout(() => isStillOwed() && pay(call, order, PayType.wechat, { isByBox: true }), boxTime).unref()
}

const toJiao = 1
/** The amount in fen after a round-off: to the nearest jiao or yuan, then down to tens or hundreds. */
function rounded(fen: number, kind: number) {
  if (kind === toJiao) return Math.round(fen / 10) * 10
  const step = 10 ** kind
  return Math.floor((Math.round(fen / 100) * 100) / step) * step
}

/** A reduction or a rate replaces the one before; a round-off works on what is owed now. */
function discount(call: Call) {
  const { records, input } = call
  const order = orderOf(call)
  refuseOver(order)
  const [types, price] = [number(input.types), number(input.price)]
  const { amount, count_price } = owing(records, order)
  const changes = (order.counter ??= {})
  if (order.transaction_id && !amount && !order.goods.some(isUnpaid)) throw new Refusal('订单已支付')
  if (types === CounterDiscount.reduction && price > number(order.order_price) && price > number(count_price))
    throw new Refusal('立减金额不能大于订单金额')
  if (types === CounterDiscount.roundOff)
    changes.roundOff = yuan(number(changes.roundOff) + amount - rounded(Math.round(amount * 100), price) / 100)
  else Object.assign(changes, { discount: price ? { types, price } : undefined, roundOff: 0 })
  reprice(records, order)
  return owing(records, order)
}

/** An order that a discount has made free is ended once, too. */
function payInCash(call: Call) {
  const order = orderByNumber(call)
  if (order.transaction_id && !dueOf(call, order).amount && !order.goods.some(isUnpaid)) throw new Refusal('订单已支付')
  pay(call, order, PayType.cash)
}

function faceToFace({ records, input, merchantId }: Call) {
  const amount = yuan(number(input.fpay_amount))
  if (amount <= 0) throw new Refusal('请输入金额')
  const order = addOrder(records, {
    merchant_id: number(input.merchant_id) || merchantId,
    uid: 0,
    lines: [
      { id: 1, title: '当面付', price: amount, goods_count: 1, total_price: amount, status: OrderGoodsStatus.toPay },
    ],
    types: OrderType.facePay,
    delivery_method: 0,
    channel: ClientChannel.cashier,
    remark: text(input.remark),
  })
  bill(records, order, amount)
  return { ...owing(records, order), time: now() }
}

export const payments: Domain = {
  forEverybody: {
    'GET order/addOrder': ({ readable, records, input }) =>
      owingForPocket(records, readable('cashierPayments', input.id).id),
    'GET order/orderPayPrice': (call) => owing(call.records, orderOf(call)),
    'POST order/orderPayPrice': discount,
    'POST order/bTocOrder': charge,
    'POST order/fpayOrder': faceToFace,
    'POST order/offlinePayOrder': payInCash,
    'POST order/payOrder': (call) => {
      const { uid, member_code: code, types } = call.input
      payFromBalance(call, memberOf(call, { uid, code }), number(types) || PayType.balance)
    },
  },
}
