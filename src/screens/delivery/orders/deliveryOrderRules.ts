/*
 * Decides what a delivery order allows and how it is shown: whether it can be sent or handed on,
 * whether it is late, which channel tags it bears and what income it states. The functions keep no
 * state between calls and work from the order or filter passed in. The keyword check answers with
 * a problem, or with undefined when it finds none.
 */
import type { DeliveryOrder, DeliveryOrderFilter } from '@/api/DeliveryApi'
import { firstOutsideChannel } from '@/api/codes/channel'
import { DeliveryPayKind, DeliveryTeamType } from '@/api/codes/delivery'
import { DeliveryMethod, DeliveryStatus, aggregatedShop } from '@/api/codes/order'
import { codeEntry } from '@/core/codeTable'
import { decimal, divide, yuan, type Amount } from '@/core/money'
import type { RecordProblem } from '@/core/record'
import { type OutsidePlatform } from '@/screens/orders/shared/codes'
import { externalOrderPlatforms } from './deliveryOrderCodes'

const minutesThatHurry = 15
const longestOrderNumber = 23

export const isAggregated = ({ shop_type }: DeliveryOrder) => shop_type === aggregatedShop
export const maySend = ({ status }: DeliveryOrder) => status === DeliveryStatus.toAccept
/**
 * The status must lie above toAccept and at most at onTheWay, and any nonzero refund status rules
 * the order out.
 */
export const mayTransfer = ({ status, refund_status }: DeliveryOrder) =>
  status > DeliveryStatus.toAccept && status <= DeliveryStatus.onTheWay && !refund_status
export const maySendBySorvina = ({ team_order_id, status, team }: DeliveryOrder) =>
  !!team_order_id?.startsWith('Q') &&
  status === DeliveryStatus.toAcceptByCarrier &&
  team?.types === DeliveryTeamType.sorvina

export const kilometres = (metres: number | undefined) => `${decimal(divide(metres, 1000)).toFixed(1)}km`

/** The row class of an open order that is late or nearly so. */
export function lateMark({ status, scheduled_time }: DeliveryOrder, now = Date.now()) {
  // A closed order, or one without a due time, has nothing to be late for.
  if (status > DeliveryStatus.onTheWay || !(scheduled_time > 0)) return ''
  const secondsLeft = scheduled_time - Math.floor(now / 1000)
  if (secondsLeft < 0) return 'is-late'
  // Minutes are rounded up, so the mark starts at 840 seconds left: 839 gives 14 and is marked,
  // 850 gives 15 and isn't.
  return Math.ceil(secondsLeft / 60) < minutesThatHurry ? 'is-nearly-late' : ''
}

export type NumericField = 'merchant_id' | 'deliverer_id' | 'merchant_number'

function numberProblem(query: DeliveryOrderFilter, fields: NumericField[]): RecordProblem | undefined {
  // parseInt reads leading digits, so 12a passes and abc doesn't. An empty field is skipped, not
  // refused.
  const isWrong = fields.some((field) => query[field] && Number.isNaN(parseInt(String(query[field]))))
  return isWrong ? { message: '请输入数字', type: 'error' } : undefined
}

export function keywordProblem(query: DeliveryOrderFilter, numericFields: NumericField[]) {
  if ((query.order_number?.length ?? 0) > longestOrderNumber) return '请输入正确的订单号'
  return numberProblem(query, numericFields)
}

/** The colours of the tags that name an order's channel: by its name, by its code, and once where both agree. */
export function channelTags(order: DeliveryOrder): (OutsidePlatform | undefined)[] {
  if (!order.channel_desc) return []
  // The set compares by identity. When name and code lead to the same table entry, one tag is
  // left; a name that no entry bears adds undefined.
  const tags = new Set<OutsidePlatform | undefined>()
  if (isAggregated(order))
    tags.add(Object.values(externalOrderPlatforms).find(({ title }) => title === order.channel_desc))
  if (order.channel >= firstOutsideChannel) tags.add(codeEntry(externalOrderPlatforms, order.channel))
  return [...tags]
}

/** What the rider earns, or for a shop what it pays, and the amounts that come with it. */
export function incomeOf(order: DeliveryOrder, { forShop = false, inBox = false } = {}) {
  const { tip, attach, order_detail: carried } = order
  const isZero = (amount: Amount) => decimal(amount).eq(0)
  const line = (name: string, amount: Amount) => `(${name}￥${yuan(amount)})`
  const extras: string[] = []
  if (!isZero(tip?.attach_tip)) extras.push(line('订单打赏', tip?.attach_tip))
  if (!isZero(tip?.tip_member_deliverer)) extras.push(line('用户打赏', tip?.tip_member_deliverer))
  if (!forShop && !isZero(attach?.attach_fee)) extras.push(line('附加服务', attach?.attach_fee))
  // An aggregated delivery states the shop's expense to every viewer. The pay kind byShop states
  // it only in a rider's view outside a box.
  if (
    carried?.merchant_delivery_method === DeliveryMethod.aggregated ||
    (!forShop && !inBox && order.pay_type === DeliveryPayKind.byShop)
  )
    extras.push(line('商户支出', carried?.merchant_fee))

  if (!forShop) return { amount: `￥${yuan(order.fee)}`, extras }
  return { amount: isZero(carried?.merchant_fee) ? '' : `￥${yuan(order.merchant?.merchant_fee)}`, extras }
}
