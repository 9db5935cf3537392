import { ref, watch, type Ref } from 'vue'
import {
  createBillingOrderDeliverer,
  fetchDeliveryOrderDetail,
  transferDeliveryOrder,
  type DeliveryOrder,
} from '@/api/DeliveryApi'
import { useAction } from '@/core/action'
import { add } from '@/core/money'
import { notifyWarning } from '@/core/notice'
import { RequestError } from '@/core/request'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { mayPayRiders } from '../send/sendJob'
import { nextStep, riderOf } from './assignment'
import type { ListedRider } from '../send/riders'

interface Given {
  selectOrders: Ref<DeliveryOrder[]>
  isSelected: (order: DeliveryOrder) => boolean
  unselect: (order: DeliveryOrder) => void
  curDeliverer: Readonly<Ref<ListedRider | undefined>>
  /** Reads both lists again. */
  reload: () => void
}

const pauseBeforeReload = 200
const noShares = { before_price: 0, price: 0, remark: '' }

/** Gives the chosen orders to a rider. One that changed since it was chosen stays, to be looked at once more. */
export function useAssignment({ selectOrders, isSelected, unselect, curDeliverer, reload }: Given) {
  /** What the two riders of a transfer get. It holds while the orders that it was typed for are chosen, and for no others. */
  const delivererForm = ref({ ...noShares })
  function dropSharesOf(orders: DeliveryOrder[]) {
    if (!orders.some(isSelected)) delivererForm.value = { ...noShares }
  }
  watch(selectOrders, (_, before) => dropSharesOf(before))

  function send(order: DeliveryOrder, { id: deliverer_id }: ListedRider, isNew: boolean) {
    const { id, order_number } = order
    const given = { id, order_number, deliverer_id, could_refuse: store.state.dispatch.couldRefuse }
    if (isNew) return createBillingOrderDeliverer(given)
    // Where nobody has carried it, there is no first rider to share with.
    const { before_price, price } = riderOf(order) ? delivererForm.value : noShares
    const { remark } = delivererForm.value
    return transferDeliveryOrder({ ...given, before_price: add(before_price), price: add(price), remark })
  }

  /** Who gets the orders when "指派" is pressed on a rider's card: while one is looked at, always he. */
  const targetOf = (rider: ListedRider) => curDeliverer.value ?? rider

  const { busy: assigning, act: assignOrder } = useAction(async (rider: ListedRider) => {
    const target = targetOf(rider)
    const orders = [...selectOrders.value]
    const fees = orders.filter((order) => riderOf(order) && riderOf(order) !== target.id).map(({ fee }) => add(fee))
    if (fees.length && !(await mayPayRiders(delivererForm.value, Math.min(...fees)))) return
    const answers: Promise<void>[] = []
    /** Lists that were read before an answer still show its order as waiting. */
    let isOutdated = false
    async function wait(order: DeliveryOrder, answer: Promise<unknown>) {
      try {
        await answer
      } catch (error) {
        if (!(error instanceof RequestError)) throw error
      } finally {
        isOutdated = true
        unselect(order)
      }
    }

    try {
      for (const chosen of orders) {
        if (riderOf(chosen) === target.id) {
          unselect(chosen)
          continue
        }
        const { item: now } = (await fetchDeliveryOrderDetail({ id: chosen.id })) ?? {}
        // Somebody may have taken it out meanwhile.
        if (!now || !isSelected(chosen)) continue
        const step = nextStep(chosen, now, target.id)
        if (step === 'drop') unselect(chosen)
        else if (step === 'ask again') {
          selectOrders.value = selectOrders.value.map((order) => (order.id === now.id ? now : order))
          notifyWarning('订单状态发生变化 请再次确认', '提示')
        } else answers.push(wait(now, send(now, target, step === 'assign')))
      }
      await sleep(pauseBeforeReload)
      isOutdated = false
      reload()
    } finally {
      await Promise.all(answers)
      if (isOutdated) reload()
      dropSharesOf(orders)
    }
  })

  return { delivererForm, targetOf, assigning, assignOrder }
}
