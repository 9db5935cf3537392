import type { Order } from '@/api/OrderApi'
import type { MerchantStyles } from '@/api/MerchantApi'
import {
  DeliveryMethod,
  DeliveryStatus,
  HubRefundStatus,
  OrderStatus,
  OrderType,
  RefundStatus,
} from '@/api/codes/order'
import { codeEntry, codeTitle, type TagType } from '@/core/codeTable'
import { deliveryMethodTags, splitSettleStatuses } from './codes'

type WithStyles = { styles?: MerchantStyles } | null | undefined
/** The shop's own words for the steps of an order. */
export const orderWords = (merchant: WithStyles) => ({
  dining: merchant?.styles?.dining_label || '出餐',
  delivery: merchant?.styles?.delivery_label || '配送',
  deliverer: merchant?.styles?.deliverer_label || '配送员',
  pick: merchant?.styles?.pick_label || '取餐',
})
type Words = ReturnType<typeof orderWords>

/** What the state of an order is told by. */
export type OrderCodes = Partial<Pick<Order, 'status' | 'types' | 'delivery_status' | 'delivery_method'>> & {
  merchant?: WithStyles
}

/** Codes that an order must have for a row to hold; a list is "one of these". */
interface StateCondition {
  status?: number | readonly number[]
  delivery?: number | readonly number[]
  method?: number
  types?: number
  /** An order of the aggregated delivery service. */
  hub?: boolean
}
/** The first row that holds gives what is shown; "{dining}", "{delivery}", "{deliverer}" and "{pick}" stand for the shop's words. */
export type StateTable<View> = readonly (readonly [when: StateCondition, shows: Partial<View>])[]

const isOneOf = (wanted: number | readonly number[] | undefined, code: number | undefined) =>
  wanted === undefined || [wanted].flat().includes(code ?? 0)
const inWords = (value: unknown, words: Words) =>
  typeof value === 'string'
    ? value.replace(/\{(\w+)\}/g, (all, name: string) => words[name as keyof Words] ?? all)
    : value

/** Screens word the state of an order differently: each brings its table. */
export const stateReader =
  <View extends object>(usual: View, table: StateTable<View>) =>
  (order: OrderCodes, hub = false): View => {
    const row = table.find(
      ([when]) =>
        isOneOf(when.status, order.status) &&
        isOneOf(when.delivery, order.delivery_status) &&
        isOneOf(when.method, order.delivery_method) &&
        isOneOf(when.types, order.types) &&
        (when.hub === undefined || when.hub === hub),
    )
    const words = orderWords(order.merchant)
    return {
      ...usual,
      ...Object.fromEntries(Object.entries(row?.[1] ?? {}).map(([key, value]) => [key, inWords(value, words)])),
    }
  }

export interface OrderStatusView {
  status: string
  /** Caption of the next step, or a closing word. */
  option: string
  /** The status that the next step sets. */
  param: number | ''
  color: string
  url: string
  cancel: boolean
  refund: boolean
  pickUp: boolean
  forceArrive: boolean
  arrive: boolean
  receive: boolean
  afterRefund: boolean
  /** A cancellation or refund must say who bears the cost. */
  refundSource: boolean
}

const [blue, red, green] = ['#40a0ff', '#ff4040', '#13ce66'] as const
const nothingOffered: OrderStatusView = {
  status: '',
  option: '',
  param: '',
  color: blue,
  url: '',
  cancel: false,
  refund: false,
  pickUp: false,
  forceArrive: false,
  arrive: false,
  receive: false,
  afterRefund: false,
  refundSource: false,
}
const url = 'orderDetail'
const underWay = { url, cancel: true, refund: true, forceArrive: true }

/** The order detail's words, and what each state offers anywhere: see `offersOf`. */
export const orderStatus = stateReader(nothingOffered, [
  [
    { status: OrderStatus.toPay, types: OrderType.inStore },
    { status: '待支付', option: '去收银', cancel: true },
  ],
  [{ status: OrderStatus.toPay }, { status: '待支付', option: '确认支付', param: OrderStatus.toAccept, cancel: true }],
  [
    { status: OrderStatus.toAccept },
    { status: '待接单', option: '确认接单', param: OrderStatus.preparing, cancel: true },
  ],
  [
    { status: OrderStatus.preparing },
    { status: '待{dining}', option: '{dining}', param: OrderStatus.inDelivery, cancel: true, refund: true },
  ],
  [
    {
      status: OrderStatus.inDelivery,
      delivery: [DeliveryStatus.none, DeliveryStatus.toAccept],
      method: DeliveryMethod.shop,
    },
    { status: '待配送', ...underWay, arrive: true },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.none, DeliveryStatus.toAccept] },
    { status: '待配送', ...underWay },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: DeliveryStatus.toCollect, method: DeliveryMethod.shop },
    { status: '配送员已接单', ...underWay, arrive: true },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: DeliveryStatus.toCollect },
    { status: '配送员已接单', ...underWay },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: DeliveryStatus.atShop, method: DeliveryMethod.shop },
    { status: '待配送{pick}', ...underWay, arrive: true },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: DeliveryStatus.atShop },
    { status: '待配送{pick}', ...underWay },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: DeliveryStatus.onTheWay },
    { status: '配送中', ...underWay, refundSource: true },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.failed, DeliveryStatus.cancelled] },
    { status: '配送取消', color: red, url, cancel: true, refund: true },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: DeliveryStatus.toAcceptByCarrier },
    { status: '第三方配送待接单', ...underWay },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.arrived, DeliveryStatus.completed] },
    { status: '已送达', color: green, ...underWay, refundSource: true },
  ],
  [
    { status: OrderStatus.delivered, types: OrderType.facePay },
    { status: '待结算', url, cancel: true, refund: true },
  ],
  [
    { status: OrderStatus.delivered, types: OrderType.combo },
    { status: '待使用', url, cancel: true, refund: true },
  ],
  [
    {
      status: OrderStatus.delivered,
      delivery: [DeliveryStatus.none, DeliveryStatus.toAccept],
      method: DeliveryMethod.pickup,
    },
    { status: '待{pick}', ...underWay, pickUp: true },
  ],
  [
    { status: OrderStatus.delivered, delivery: DeliveryStatus.arrived },
    { status: '已送达', color: green, url, refund: true, receive: true, refundSource: true },
  ],
  [
    { status: OrderStatus.delivered, delivery: DeliveryStatus.completed },
    { status: '待确认收货', color: green, url, refund: true, receive: true, refundSource: true, afterRefund: true },
  ],
  [
    { status: OrderStatus.completed, types: OrderType.combo, hub: true },
    { status: '已使用', color: green },
  ],
  [
    { status: OrderStatus.completed, types: OrderType.combo },
    { status: '已使用', color: green, refund: true },
  ],
  [
    { status: OrderStatus.completed, hub: true },
    { status: '已完成', option: '订单已完成', color: green, afterRefund: true },
  ],
  [
    { status: [OrderStatus.completed, OrderStatus.closed] },
    { status: '已完成', option: '订单已完成', color: green, refund: true, afterRefund: true },
  ],
  [
    { status: OrderStatus.cancelledByCustomer, types: OrderType.combo },
    { status: '已退款', option: '订单已取消', color: red },
  ],
  [{ status: OrderStatus.cancelledByCustomer }, { status: '已取消(用户取消)', option: '订单已取消', color: red }],
  [
    { status: OrderStatus.cancelledByShop, delivery: DeliveryStatus.neverSent },
    { status: '超时未发单取消', option: '订单已取消', color: red },
  ],
  [{ status: OrderStatus.cancelledByShop }, { status: '已取消(商家取消)', option: '订单已取消', color: red }],
  [{ status: OrderStatus.paymentTimedOut }, { status: '已取消(支付超时)', option: '订单已取消', color: red }],
  [{ status: OrderStatus.paying }, { status: '支付中', option: '用户支付中' }],
  [{ status: OrderStatus.completedUnsent }, { status: '未发单已完成' }],
  [{}, { url }],
])

export interface RefundStatusView {
  title: string
  description: string
  /** Whether the refund can be reviewed. */
  showButton: boolean
  /** When not, the refund title stands in the place of the order's status. */
  showOrderStatus: boolean
}

const noRefund: RefundStatusView = { title: '', description: '', showButton: false, showOrderStatus: true }
const refundStates: Record<number, RefundStatusView> = {
  [RefundStatus.pending]: {
    title: '退款待审核',
    description: '用户已提交退款申请，请审核',
    showButton: true,
    showOrderStatus: false,
  },
  [RefundStatus.approved]: {
    title: '退款审核通过',
    description: '退款完成，支付款项已原路返回',
    showButton: false,
    showOrderStatus: true,
  },
  [RefundStatus.failed]: { title: '退款失败', description: '退款失败', showButton: false, showOrderStatus: true },
  [RefundStatus.rejected]: { title: '退款已驳回', description: '退款已驳回', showButton: false, showOrderStatus: true },
}
/** What the detail tells of an order of the aggregated delivery service, where the carrier has its say first. */
const hubRefundStates: Record<number, Partial<RefundStatusView>> = {
  [HubRefundStatus.approved]: { title: '退款审核通过', showButton: false, showOrderStatus: true },
  [HubRefundStatus.toConfirm]: { title: '退款待配送确认', showButton: true },
  [HubRefundStatus.pending]: { title: '', showButton: true },
}

type Refunded = Partial<Pick<Order, 'refund_status'>>
/** A refund in the words of lists, boards and member pages. */
export const listRefundStatus = ({ refund_status = 0 }: Refunded): RefundStatusView => ({
  ...(refundStates[refund_status] ?? noRefund),
})
/** A refund in the words of the order detail, which has no title for a failed one. */
export const refundStatus = (order: Refunded, hub = false): RefundStatusView => ({
  ...listRefundStatus(order),
  ...(order.refund_status === RefundStatus.failed ? { title: '' } : {}),
  ...(hub ? hubRefundStates[order.refund_status ?? 0] : {}),
})

export interface DeliveryMethodTag {
  tagText: string
  tagType: TagType
}
export function deliveryMethod(code: number | string | null | undefined): DeliveryMethodTag {
  const entry = codeEntry(deliveryMethodTags, parseInt(String(code)))
  return { tagText: entry?.title ?? '', tagType: entry?.type ?? 'primary' }
}

export const isSettled = (code: number | string | null | undefined) => Boolean(codeEntry(splitSettleStatuses, code))
export const splitSuccessTitle = (code: number | string | null | undefined) =>
  isSettled(code) ? codeTitle(splitSettleStatuses, code) : '已结算'
/** Whether the money of an order has reached its owners; nothing before the order was delivered. */
export const settlementOf = ({ status = 0, is_split_success }: Partial<Pick<Order, 'status' | 'is_split_success'>>) =>
  status >= OrderStatus.delivered && status <= OrderStatus.closed
    ? {
        title: isSettled(is_split_success) ? splitSuccessTitle(is_split_success) : '待结算',
        settled: isSettled(is_split_success),
      }
    : undefined

export interface CountdownView {
  time: string
  color: string
  light: string
}
const countdownColors = {
  neutral: { color: 'var(--el-text-color-primary)', light: 'var(--el-fill-color-light)' },
  success: { color: 'var(--el-color-success)', light: 'var(--el-color-success-light-9)' },
  warning: { color: 'var(--el-color-warning)', light: 'var(--el-color-warning-light-9)' },
  danger: { color: 'var(--el-color-danger)', light: 'var(--el-color-danger-light-9)' },
}
const minutesThatHurry = 15

/** Takeout and self-pickup: made ready for somebody who isn't in the shop. */
export const isToGo = ({ types }: Pick<Order, 'types'>) => types <= OrderType.pickup

/** When the order is due (Unix seconds), while somebody waits for it; 0 for what is neither carried nor picked up. */
export function dueAt(order: Order): number {
  const { status, delivery_status, delivery_method, scheduled_time, pick_up_time } = order
  if (!isToGo(order) || status === OrderStatus.toPay) return 0
  if (delivery_method === DeliveryMethod.pickup)
    return status <= OrderStatus.delivered ? pick_up_time || scheduled_time : 0
  return status <= OrderStatus.inDelivery && delivery_status !== DeliveryStatus.arrived ? scheduled_time : 0
}

/** How an order stands against its expected time (Unix seconds): until it has arrived by the clock, in milliseconds. `ample` colours an order with time to spare. */
export function timeHandler(
  expected: number | undefined,
  arrived?: number,
  { now = Date.now(), ample = 'neutral' }: { now?: number; ample?: 'neutral' | 'success' } = {},
): CountdownView {
  if (!expected || expected <= 0) return { time: '', ...countdownColors.neutral }
  const isThere = arrived !== undefined && arrived > 0
  const left = expected - (isThere ? arrived : Math.floor(now / 1000))
  const minutes = Math.ceil(left / 60)
  const ending = isThere ? '送达' : ''
  if (left < 0) return { time: `超时${Math.abs(minutes)}分钟${ending}`, ...countdownColors.danger }
  return {
    time: `${isThere ? '提前' : '剩余'}${minutes}分钟${ending}`,
    ...countdownColors[minutes < minutesThatHurry ? 'warning' : ample],
  }
}
