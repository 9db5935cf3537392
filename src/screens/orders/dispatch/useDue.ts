import { computed } from 'vue'
import type { DeliveryOrder } from '@/api/DeliveryApi'
import { timeHandler, type CountdownView } from '../shared/status'
import { parseTime } from '@/core/time'
import { useDispatch } from './useDispatch'

/** How much time an order has left. It changes only with its words, so that hundreds of cards can follow one clock. */
export function useDue(order: () => DeliveryOrder) {
  const { now } = useDispatch()
  const due = computed<CountdownView>((before) => {
    const next = timeHandler(order().scheduled_time, 0, { now: now.value, ample: 'success' })
    return before?.time === next.time && before.color === next.color ? before : next
  })
  return { due, by: computed(() => `${parseTime(order().scheduled_time, '{m}-{d} {h}:{i}')} 前送达`) }
}
