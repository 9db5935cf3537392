import { shallowReactive } from 'vue'
import { fetchDeliveryOrderDetail, type DeliveryOrder } from '@/api/DeliveryApi'
import { ignoreEarlyClicks } from '@/core/clickGuard'
import { rowsIn } from '@/core/list'
import { untilPointerRests } from '@/core/pointerRest'
import type { ItemResult, ListResult, Reply } from '@/core/request'

/** Where orders stand one below the other. */
const pointedAt = ':is(.order-panel-list, .dispatch-carried):hover'

/** How each order stands, from whichever answer: list, tray, drawer and map show it from here. */
export function useKnownOrders() {
  const known = shallowReactive(new Map<number, { order: DeliveryOrder; question: number }>())
  let questions = 0

  /** Every answer with orders passes through here. Of two about the same order, the one asked for later counts. */
  async function learn(reply: Reply<ListResult<DeliveryOrder> & ItemResult<DeliveryOrder>>) {
    const question = ++questions
    const answer = await reply
    for (const order of answer?.item ? [answer.item] : rowsIn(answer))
      if (question > (known.get(order.id)?.question ?? 0)) known.set(order.id, { order, question })
    return answer
  }
  const readAgain = async ({ id }: DeliveryOrder) => (await learn(fetchDeliveryOrderDetail({ id })))?.item
  const asNow = (order: DeliveryOrder) => known.get(order.id)?.order ?? order

  return { learn, readAgain, asNow }
}
export type KnownOrders = ReturnType<typeof useKnownOrders>

/**
 * Before orders change their places by themselves: they wait only for a pointer that is busy with them. A click that comes
 * at once was meant for the order before.
 */
export async function untilCalm(isWanted: () => boolean) {
  await untilPointerRests(() => isWanted() && !!document.querySelector(pointedAt))
  if (isWanted()) ignoreEarlyClicks()
}
