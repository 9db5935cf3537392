import { inject, provide, reactive, ref, type InjectionKey } from 'vue'
import { RefundSource } from '@/api/codes/order'
import { notifySuccess } from '@/core/notice'

const blankRefundForm = () => reactive({ reason: '', refund_source: RefundSource.merchant })

function createOrderChanges(reload: () => Promise<unknown>, isHub = ref(false)) {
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

  return { change, refundFormOf, isHub }
}

const nearest: InjectionKey<ReturnType<typeof createOrderChanges>> = Symbol('order changes')

/** The dialogs that cancel an order or refuse a refund work wherever this was provided: in the detail, on the board. */
export function provideOrderChanges(...given: Parameters<typeof createOrderChanges>) {
  const changes = createOrderChanges(...given)
  provide(nearest, changes)
  return changes
}
export const useOrderChanges = () => inject(nearest)!
