import type { Order } from '@/api/OrderApi'
import type { MerchantStyles } from '@/api/MerchantApi'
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
  /** Whoever cancels or refunds must say who bears it. */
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
    { status: 1, types: 3 },
    { status: '待支付', option: '去收银', cancel: true },
  ],
  [{ status: 1 }, { status: '待支付', option: '确认支付', param: 2, cancel: true }],
  [{ status: 2 }, { status: '待接单', option: '确认接单', param: 3, cancel: true }],
  [{ status: 3 }, { status: '待{dining}', option: '{dining}', param: 4, cancel: true, refund: true }],
  [
    { status: 4, delivery: [0, 1], method: 2 },
    { status: '待配送', ...underWay, arrive: true },
  ],
  [
    { status: 4, delivery: [0, 1] },
    { status: '待配送', ...underWay },
  ],
  [
    { status: 4, delivery: 2, method: 2 },
    { status: '配送员已接单', ...underWay, arrive: true },
  ],
  [
    { status: 4, delivery: 2 },
    { status: '配送员已接单', ...underWay },
  ],
  [
    { status: 4, delivery: 3, method: 2 },
    { status: '待配送{pick}', ...underWay, arrive: true },
  ],
  [
    { status: 4, delivery: 3 },
    { status: '待配送{pick}', ...underWay },
  ],
  [
    { status: 4, delivery: 4 },
    { status: '配送中', ...underWay, refundSource: true },
  ],
  [
    { status: 4, delivery: [7, 8] },
    { status: '配送取消', color: red, url, cancel: true, refund: true },
  ],
  [
    { status: 4, delivery: 9 },
    { status: '第三方配送待接单', ...underWay },
  ],
  [
    { status: 4, delivery: [5, 6] },
    { status: '已送达', color: green, ...underWay, refundSource: true },
  ],
  [
    { status: 5, types: 4 },
    { status: '待结算', url, cancel: true, refund: true },
  ],
  [
    { status: 5, types: 5 },
    { status: '待使用', url, cancel: true, refund: true },
  ],
  [
    { status: 5, delivery: [0, 1], method: 3 },
    { status: '待{pick}', ...underWay, pickUp: true },
  ],
  [
    { status: 5, delivery: 5 },
    { status: '已送达', color: green, url, refund: true, receive: true, refundSource: true },
  ],
  [
    { status: 5, delivery: 6 },
    { status: '待确认收货', color: green, url, refund: true, receive: true, refundSource: true, afterRefund: true },
  ],
  [
    { status: 8, types: 5, hub: true },
    { status: '已使用', color: green },
  ],
  [
    { status: 8, types: 5 },
    { status: '已使用', color: green, refund: true },
  ],
  [
    { status: 8, hub: true },
    { status: '已完成', option: '订单已完成', color: green, afterRefund: true },
  ],
  [{ status: [8, 9] }, { status: '已完成', option: '订单已完成', color: green, refund: true, afterRefund: true }],
  [
    { status: 10, types: 5 },
    { status: '已退款', option: '订单已取消', color: red },
  ],
  [{ status: 10 }, { status: '已取消(用户取消)', option: '订单已取消', color: red }],
  [
    { status: 11, delivery: 13 },
    { status: '超时未发单取消', option: '订单已取消', color: red },
  ],
  [{ status: 11 }, { status: '已取消(商家取消)', option: '订单已取消', color: red }],
  [{ status: 12 }, { status: '已取消(支付超时)', option: '订单已取消', color: red }],
  [{ status: 13 }, { status: '支付中', option: '用户支付中' }],
  [{ status: 98 }, { status: '未发单已完成' }],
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
  1: { title: '退款待审核', description: '用户已提交退款申请，请审核', showButton: true, showOrderStatus: false },
  2: { title: '退款审核通过', description: '退款完成，支付款项已原路返回', showButton: false, showOrderStatus: true },
  3: { title: '退款失败', description: '退款失败', showButton: false, showOrderStatus: true },
  4: { title: '退款已驳回', description: '退款已驳回', showButton: false, showOrderStatus: true },
}
/** What the detail tells of an order of the aggregated delivery service, where the carrier has its say first. */
const hubRefundStates: Record<number, Partial<RefundStatusView>> = {
  1: { title: '退款审核通过', showButton: false, showOrderStatus: true },
  2: { title: '退款待配送确认', showButton: true },
  3: { title: '', showButton: true },
}

type Refunded = Partial<Pick<Order, 'refund_status'>>
/** A refund in the words of lists, boards and member pages. */
export const listRefundStatus = ({ refund_status = 0 }: Refunded): RefundStatusView => ({
  ...(refundStates[refund_status] ?? noRefund),
})
/** A refund in the words of the order detail, which has no title for a failed one. */
export const refundStatus = (order: Refunded, hub = false): RefundStatusView => ({
  ...listRefundStatus(order),
  ...(order.refund_status === 3 ? { title: '' } : {}),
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
  status >= 5 && status <= 9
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

const arrived = 5
const pickedUpBy = 3
const takeoutOrPickup = 2
const unpaid = 1
/** When the order is due (Unix seconds), while somebody waits for it; 0 for what is neither carried nor picked up. */
export function dueAt({
  types,
  status,
  delivery_status,
  delivery_method,
  scheduled_time,
  pick_up_time,
}: Order): number {
  if (types > takeoutOrPickup || status === unpaid) return 0
  if (delivery_method === pickedUpBy) return status <= 5 ? pick_up_time || scheduled_time : 0
  return status <= 4 && delivery_status !== arrived ? scheduled_time : 0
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
