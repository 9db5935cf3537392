import { computed, shallowRef, watch, type Ref } from 'vue'
import { createBillingOrderDeliverer, transferDeliveryOrder, type DeliveryOrder } from '@/api/DeliveryApi'
import { useAction } from '@/core/action'
import { add } from '@/core/money'
import { notifyWarning } from '@/core/notice'
import { RequestError } from '@/core/request'
import { store } from '@/store'
import { mayPayRiders } from '../send/sendJob'
import { refuseEmptied } from '../shared/orderSteps'
import { isOver, nextStep, riderOf } from './assignment'
import { dispatchStatus } from './deliveryStates'
import type { ListedRider } from '../send/riders'

interface Given {
  /** The chosen orders, as they were when somebody decided on them. */
  chosen: Ref<DeliveryOrder[]>
  isSelected: (order: DeliveryOrder) => boolean
  unselect: (order: DeliveryOrder) => void
  readAgain: (order: DeliveryOrder) => Promise<DeliveryOrder | undefined>
  /** Shows what is left to do, and what the riders have to do now. */
  reload: () => void
}

/** Whether it succeeded. A refusal has been told, and the other orders go on. */
export async function succeeds(request: Promise<unknown>) {
  try {
    await request
    return true
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    return false
  }
}
const notifyOver = (order: DeliveryOrder) =>
  notifyWarning(`#${order.platform_number || order.order_number} ${dispatchStatus(order)}，未指派`, '提示')
const noShares = { before_price: 0, price: 0, remark: '' }

/**
 * Gives the chosen orders to a rider. One that changed since it was chosen stays, to be looked at once more, and so does one
 * that was refused: another rider may take it.
 */
export function useAssignment({ chosen, isSelected, unselect, readAgain, reload }: Given) {
  /** What the two riders of a transfer get, with the orders that it was typed for: it holds while any of them is chosen. */
  const typed = shallowRef({ shares: noShares, orders: chosen.value })
  const delivererForm = computed(() => typed.value.shares)
  function typeShares(changed: Partial<typeof noShares>) {
    typed.value = { shares: { ...delivererForm.value, ...changed }, orders: chosen.value }
  }
  watch(chosen, () => {
    if (!typed.value.orders.some(isSelected)) typed.value = { shares: noShares, orders: [] }
  })

  /** It stays chosen, and from now on as it stands now. */
  function decideOn(now: DeliveryOrder) {
    chosen.value = chosen.value.map((order) => (order.id === now.id ? now : order))
  }

  async function send(
    order: DeliveryOrder,
    { id: deliverer_id }: ListedRider,
    isNew: boolean,
    agreed: typeof noShares,
  ) {
    const { id, order_number } = order
    const given = { id, order_number, deliverer_id, could_refuse: store.state.dispatch.couldRefuse }
    // Where nobody has carried it, there is no first rider to share with.
    const { before_price, price } = riderOf(order) ? agreed : noShares
    const { remark } = agreed
    const shares = { before_price: add(before_price), price: add(price), remark }
    await refuseEmptied({ order_number })
    return isNew ? createBillingOrderDeliverer(given) : transferDeliveryOrder({ ...given, ...shares })
  }

  const { busy: assigning, act: assignOrder } = useAction(async (rider: ListedRider) => {
    const orders = chosen.value
    // Those for the next orders may be typed while these are on their way.
    const agreed = delivererForm.value
    const fees = orders.filter((order) => riderOf(order) && riderOf(order) !== rider.id).map(({ fee }) => add(fee))
    if (fees.length && !(await mayPayRiders(agreed, Math.min(...fees)))) return

    async function give(order: DeliveryOrder, isNew: boolean) {
      const isGiven = await succeeds(send(order, rider, isNew, agreed))
      await succeeds(readAgain(order).then((now) => now && takeUp(now)))
      // Not before the list can tell that it has a rider.
      if (isGiven) unselect(order)
    }
    /** Of a refused order. After a lost answer the rider may have it all the same. */
    function takeUp(now: DeliveryOrder) {
      if (nextStep(now, now, rider.id) === 'drop') unselect(now)
      else decideOn(now)
    }
    const given: Promise<void>[] = []
    try {
      for (const order of orders) {
        const now = await readAgain(order)
        // The order may have been unselected during the request.
        if (!now || !isSelected(order)) continue
        const step = nextStep(order, now, rider.id)
        if (step === 'drop') {
          unselect(order)
          if (isOver(now)) notifyOver(now)
        } else if (step === 'ask again') {
          decideOn(now)
          notifyWarning('订单状态发生变化 请再次确认', '提示')
        } else given.push(give(now, step === 'assign'))
      }
    } finally {
      await Promise.all(given)
      reload()
    }
  })

  return { delivererForm, typeShares, assigning, assignOrder }
}
