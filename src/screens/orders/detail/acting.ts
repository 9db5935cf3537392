import { computed, inject, provide, ref, type InjectionKey } from 'vue'
import { useAction } from '@/core/action'
import { notifySuccess } from '@/core/notice'
import { orderStatus, type OrderCodes } from '../shared/status'

/** What may be done to an order, and the one way to do it: only one change runs at a time, and no other begins before the order shows what it did. */
export function createActing(order: () => OrderCodes | undefined, load: () => Promise<unknown>, isHub = ref(false)) {
  const view = computed(() => orderStatus(order() ?? {}, isHub.value))
  const running = ref('')
  const { busy, act } = useAction(async (name: string, send: () => Promise<unknown>, done: string | (() => void)) => {
    running.value = name
    try {
      await send()
      if (typeof done === 'string') notifySuccess(done)
      else done()
      await load()
    } finally {
      running.value = ''
    }
  })
  return { view, busy, running, act }
}

/** What was typed stays for the next use while the screen is open. */
export const refundForm = () => ({ reason: '', refund_source: 3 })

type Acting = ReturnType<typeof createActing> & { forms: { refund: ReturnType<typeof refundForm> } }
const nearest: InjectionKey<Acting> = Symbol('acting on an order')

/** Dialogs that cancel an order or refuse a refund work wherever this was provided. */
export const provideActing = (acting: Acting) => provide(nearest, acting)
export function useActing() {
  const acting = inject(nearest)
  if (!acting) throw new Error('Nothing around this component acts on an order')
  return acting
}
