import { computed } from 'vue'
import type { DeliveryFeeRule } from '@/api/DeliveryApi'
import { useChosenHere } from '@/components/forms/storedPart'

export type FeeStrategy = DeliveryFeeRule & { id?: number }

/** Without its figures or zones a strategy delivers for nothing. Only a stored one may stay so. */
export function useNeedsFigures(rule: () => FeeStrategy) {
  const isChosenHere = useChosenHere(rule, 'delivery_type')
  return computed(() => isChosenHere.value || !rule().id)
}
