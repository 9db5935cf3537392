import type { Order } from '@/api/OrderApi'
import { ClientChannel } from '@/api/codes/channel'
import { Flag } from '@/api/codes/flag'
import { cancelledStatuses, OrderStatus, OrderType } from '@/api/codes/order'
import { toServerTime } from '@/core/serverTime'

/** In seconds. */
const stalePayment = 300
/** In seconds. A scheduled order comes so long before it is due, at most, whenever it was placed. */
export const longestNotice = 7200
/** In milliseconds. What is eaten in the shop is told to the kitchen when its ticket is late. */
const latestTableTicket = 10 * 60_000

const isToGo = ({ types }: Order) => types === OrderType.takeout || types === OrderType.pickup

/** Such an order has been handled long ago, or its payment. */
export const isStale = ({ types, is_scheduled, pay_at }: Order) =>
  [OrderType.takeout, OrderType.pickup, OrderType.facePay].includes(types) &&
  is_scheduled !== Flag.on &&
  pay_at + stalePayment < toServerTime(Date.now()) / 1000

/** Besides none at all. */
const announcedSource = 4
/** The cashier's own orders, and those that other platforms announce, come quietly. */
export const isAnnounced = ({ channel, source }: Order) =>
  channel !== ClientChannel.cashier && (!Number(source) || Number(source) === announcedSource)

/** The shop's staff has to accept it; operators only look. */
export const ringsUntilTaken = (order: Order, isShopStaff: boolean) =>
  isShopStaff && isAnnounced(order) && isToGo(order)

/**
 * When (ms, by the server's clock) an order came that nobody has heard: its times are whole seconds. What is paid after the
 * meal has no time of payment.
 */
export const comingTime = ({ order_time, pay_at, is_scheduled, scheduled_time }: Order) =>
  Math.max(order_time, pay_at || 0, is_scheduled === Flag.on ? (scheduled_time ?? 0) - longestNotice : 0) * 1000 + 999

/** The type of an event that holds only the goods that guests have added to their order. */
const addedGoods = 100
export const isAddition = ({ types }: Order) => types === addedGoods
/** Guests at a table order more on the same order, whose new lines have higher ids. Other orders stay as they came: 1. */
export const lastLineOf = (order: Order) =>
  order.types === OrderType.inStore || isAddition(order)
    ? Math.max(1, ...(order.goods ?? []).map(({ id }) => id || 1))
    : 1
/** What a table has ordered after this line: nobody cooks the rest again. */
export const orderedAfter = (line: number, order: Order): Order =>
  line && order.types === OrderType.inStore
    ? { ...order, types: addedGoods, goods: (order.goods ?? []).filter(({ id }) => id > line) }
    : order

/** What was cancelled, or cooked without a ticket, needs none any more. Nobody cooks for a table what wasn't accepted. */
export function needsTicket(order: Order, lateness: number): boolean {
  const { status, types } = order
  if (cancelledStatuses.includes(status)) return false
  if (isToGo(order)) return status <= OrderStatus.preparing
  return lateness < latestTableTicket || (types === OrderType.inStore && status === OrderStatus.toAccept)
}
