import { fetchMerchantPermissionConfig, type MerchantPermissionConfig } from '@/api/ConfigApi'
import type { Reply } from '@/core/request'
import { elSource } from './access'

/** What the platform forbids a shop's own people. It binds nobody else, and not everybody else may read it. */
export async function readShopLimits(): Reply<MerchantPermissionConfig> {
  if (!elSource(['MERCHANT'])) return {}
  const answer = await fetchMerchantPermissionConfig()
  return answer && (answer.item ?? {})
}
