import { fetchOrder, fetchOrderFilter, type Order, type OrderFilter } from '@/api/OrderApi'
import { checkMerchantStoreConfig } from '@/api/StoreApi'
import { ClientChannel } from '@/api/codes/channel'
import { Flag } from '@/api/codes/flag'
import { SettleMode } from '@/api/codes/merchant'
import { cancelledStatuses, OrderStatus, OrderType } from '@/api/codes/order'
import { quietIf, RequestError } from '@/core/request'
import { fromServerTime, toServerTime } from '@/core/serverTime'
import { store } from '@/store'
import { acceptIfWaiting } from '../printing/acceptance'
import type { OrderSource } from './orderDesk'
import { comingTime, longestNotice } from './orderRules'

/** In milliseconds. An order comes when it is paid, which may be so long after it was placed. */
const longestPayment = 3_600_000
/** In milliseconds. The server's clock may be ahead. */
const clockDifference = 300_000
/** In milliseconds. After a longer absence only what waits or is being prepared is worth a ticket. */
const shortAbsence = 600_000
/** In milliseconds. So long after the first dishes guests may order more. */
const longestMeal = 6 * 3_600_000
const ordersPerRead = 100
/** While guests sit there, also after their first dishes were served. */
const atTable = [OrderStatus.toPay, OrderStatus.preparing, OrderStatus.delivered]

/** Guests who pay after the meal are served before. What the counter takes down comes when it is paid. */
const isPlaced = ({ types, status, channel }: Order, settleMode?: number) =>
  ![OrderStatus.toPay, OrderStatus.paying].includes(status) ||
  (types === OrderType.inStore && channel !== ClientChannel.cashier && settleMode === SettleMode.afterMeal)

const cameAt = (order: Order) => fromServerTime(comingTime(order))

/** From this code on the back end tells of an ended session or of trouble of its own. */
const firstTrouble = 50_000
/** After trouble the desk asks again. A refusal is an answer, too, and gives nothing. */
async function throwOnlyTrouble<Answer>(asking: Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await asking
  } catch (error) {
    if (!(error instanceof RequestError && error.code && error.code < firstTrouble)) throw error
  }
}

async function readAll(filter: OrderFilter): Promise<Order[]> {
  const orders: Order[] = []
  for (let page = 1; ; page++) {
    const answer = await quietIf(true, fetchOrderFilter({ ...filter, page, limit: ordersPerRead }))
    const items = answer?.items ?? []
    orders.push(...items)
    if (!items.length || orders.length >= (answer?.total ?? 0)) return orders
  }
}

/** Right after a shop was chosen its settings may still be on their way. */
async function readSettleMode() {
  const { settle_mode } = store.state.merchant.merchantStoreConfig
  return settle_mode ?? (await throwOnlyTrouble(checkMerchantStoreConfig()))?.item?.settle_mode
}

async function readShop(since: number): Promise<Order[]> {
  const time = toServerTime(since)
  const latest = toServerTime(Date.now()) + clockDifference
  const status = Date.now() - since > shortAbsence + clockDifference ? [OrderStatus.preparing] : undefined
  // First, so that an order that is accepted during these reads is found by one of the others.
  const waiting = await readAll({ status: [OrderStatus.toAccept] })
  const [settleMode, placed, due, seated] = await Promise.all([
    readSettleMode(),
    // The back end knows a range only by both of its ends.
    readAll({ status, start: time - longestPayment, end: latest }),
    readAll({
      status: [OrderStatus.preparing],
      is_scheduled: Flag.on,
      scheduled_start: time,
      scheduled_end: latest + longestNotice * 1000,
    }),
    readAll({ types: OrderType.inStore, status: atTable, start: time - longestMeal, end: latest }),
  ])
  const recent = placed.filter((order) => comingTime(order) >= time)
  const found = new Map([...waiting, ...recent, ...due, ...seated].map((order) => [order.id, order]))
  return [...found.values()]
    .filter(
      (order) =>
        !cancelledStatuses.includes(order.status) && isPlaced(order, settleMode) && comingTime(order) <= latest,
    )
    .sort((one, other) => comingTime(one) - comingTime(other))
}

/** The orders of the chosen shop. */
export const shopOrders: OrderSource = {
  cameAt,
  read: async (id) => (await throwOnlyTrouble(quietIf(true, fetchOrder({ id }))))?.item,
  readSince: (time) => throwOnlyTrouble(readShop(time)),

  async accept(id) {
    const found = await throwOnlyTrouble(acceptIfWaiting(id))
    if (!found) return 'refused'
    return cancelledStatuses.includes(found) ? 'cancelled' : 'accepted'
  },
}

/** For operators who look into a shop: they hear of new orders, and read none that came before. */
export const heardOrders: OrderSource = { ...shopOrders, readSince: async () => [] }
