import { computed } from 'vue'
import { fetchDistributeConfig, type DistributeConfig } from '@/api/DistributionApi'
import { onShownAgain } from '@/core/keptScreen'
import { useRead } from '@/core/read'
import { elMod, elPermission } from '@/store/access'

export const feeWordOf = (config?: Partial<DistributeConfig>) => config?.fee_title || '推广金'

/** What the platform calls a promoter and the commission; the usual words until the settings are read. */
export function useDistributeWords() {
  const { data, load } = useRead(fetchDistributeConfig, {
    of: () => elMod(['scrm']) && elPermission(['GetDistributeConfig']),
  })
  onShownAgain(load)
  return {
    promoterWord: computed(() => data.value?.item?.distributor_title || '推广员'),
    feeWord: computed(() => feeWordOf(data.value?.item)),
  }
}
