import { shallowReactive } from 'vue'
import { fetchDeliveryOrderDetail, type DeliveryOrder } from '@/api/DeliveryApi'
import { ignoreEarlyClicks } from '@/core/clickGuard'
import { rowsIn } from '@/core/list'
import { untilPointerRests } from '@/core/pointerRest'
import type { ItemResult, ListResult, Reply } from '@/core/request'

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

interface Placed {
  id: number
}
/** Whether any of the listed orders or riders gets another place. */
export const movesAny = (listed: readonly Placed[], next: readonly Placed[]) =>
  listed.some(({ id }, place) => next[place]?.id !== id)

/**
 * Before the cards of a list change their places by themselves: as long as they would, they wait for a pointer that is busy
 * with them. A click there that comes at once was meant for the card before.
 */
export async function untilCalm(
  list: '.order-panel-list' | '.dispatch-carried' | '.rider-panel-list',
  isMoving: () => boolean,
) {
  await untilPointerRests(() => isMoving() && !!document.querySelector(`${list}:hover`))
  if (isMoving()) ignoreEarlyClicks(list)
}
