import { computed } from 'vue'
import { fetchMerchantPermissionConfig } from '@/api/ConfigApi'
import { Flag } from '@/api/codes/flag'
import { useRead } from '@/core/read'
import { elSource } from '@/store/access'

/** What the platform forbids shops to change about their goods. A failed read restricts nothing. */
export function useGoodsLimits() {
  const isMerchant = elSource(['MERCHANT'])
  const limits = useRead(fetchMerchantPermissionConfig)
  const forbidItems = computed(() => limits.data.value?.item?.is_forbid_alter_goods_items ?? [])
  const isForbidden = computed(() => isMerchant && limits.data.value?.item?.is_forbid_alter_goods === Flag.on)
  const isBoxFeeForbidden = computed(() => isForbidden.value || (isMerchant && forbidItems.value.includes('box_fee')))
  return { limits, forbidItems, isForbidden, isBoxFeeForbidden }
}
