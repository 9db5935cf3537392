import { inject, provide, reactive, ref, type InjectionKey } from 'vue'
import { RefundSource } from '@/api/codes/order'
import { fetchOrder } from '@/api/OrderApi'
import { yuan } from '@/core/money'
import { notifySuccess } from '@/core/notice'
import { refuseOutdated, unlessForbidden } from '@/core/request'
import { refundable } from '../shared/offers'
import { readListedOrder, type ListedOrder } from '../shared/record'
import { orderStatus } from '../shared/status'

const blankRefundForm = () => reactive({ reason: '', refund_source: RefundSource.merchant })

async function readStored(shown: ListedOrder): Promise<ListedOrder> {
  const stored = (await unlessForbidden(fetchOrder({ id: shown.id })))?.item
  return stored ? readListedOrder(stored) : shown
}

/** `latest` reads an order as it is stored now; who may not read it keeps to what is shown. */
function createOrderChanges(reload: () => Promise<unknown>, isHub = ref(false), latest = readStored) {
  /** For a button's handler: it stays busy until the order shows what was done. */
  async function change(request: Promise<unknown>, done: string) {
    await request
    notifySuccess(done)
    await reload()
  }

  /** What was typed stays while the screen is open, and belongs to one order. */
  const refundForms = new Map<number, ReturnType<typeof blankRefundForm>>()
  function refundFormOf({ id }: { id: number }) {
    if (!refundForms.has(id)) refundForms.set(id, blankRefundForm())
    return refundForms.get(id)!
  }

  /** The meal may have been handed over since, or a rider have come: no money goes back before the user has seen that. */
  function refuseOtherState(shown: ListedOrder, now: ListedOrder) {
    const { status } = orderStatus(now, isHub.value)
    if (status !== orderStatus(shown, isHub.value).status)
      throw refuseOutdated(`订单状态已变为“${status}”，请核对后再操作`)
  }

  /** A colleague may have given some of it back already. */
  function refuseOtherAmount(shown: ListedOrder, now: ListedOrder) {
    const left = refundable(now, isHub.value)
    if (left !== refundable(shown, isHub.value)) throw refuseOutdated(`可退金额已变为￥${yuan(left)}，请核对后再操作`)
  }

  return { change, refundFormOf, isHub, latest, refuseOtherState, refuseOtherAmount }
}

const nearest: InjectionKey<ReturnType<typeof createOrderChanges>> = Symbol('order changes')

/** The dialogs that cancel an order or refuse a refund work wherever this was provided: in the detail, on the board. */
export function provideOrderChanges(...given: Parameters<typeof createOrderChanges>) {
  const changes = createOrderChanges(...given)
  provide(nearest, changes)
  return changes
}
export const useOrderChanges = () => inject(nearest)!
