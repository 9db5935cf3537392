import { computed } from 'vue'
import { Flag } from '@/api/codes/flag'
import { useRead } from '@/core/read'
import { readShopLimits } from '@/store/shopLimits'

/** What the platform forbids shops to change about their goods. A failed read restricts nothing. */
export function useGoodsLimits() {
  const limits = useRead(readShopLimits)
  const forbidItems = computed(() => limits.data.value?.is_forbid_alter_goods_items ?? [])
  const isForbidden = computed(() => limits.data.value?.is_forbid_alter_goods === Flag.on)
  const isBoxFeeForbidden = computed(() => isForbidden.value || forbidItems.value.includes('box_fee'))
  return { limits, forbidItems, isForbidden, isBoxFeeForbidden }
}
