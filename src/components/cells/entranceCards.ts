import { computed } from 'vue'
import { fullUrl } from '@/components/globals/globals'
import { useRead } from '@/core/read'
import type { ItemResult, Reply } from '@/core/request'
import { elModApp } from '@/store/access'
import { loadAppURL } from '@/store/appLinks'
import type { EntranceCard } from './EntranceCards.vue'

/** Reads what the cards need: the apps' base address, and the code picture of the mini-program `app`, if enabled. */
export function useEntranceCards(app: string, fetchMiniProgram: () => Reply<ItemResult<{ code?: string }>>) {
  const base = useRead(async () => (await loadAppURL()) || undefined)
  const miniProgram = useRead(fetchMiniProgram, { of: () => elModApp([app]) })

  return {
    failed: computed(() => base.failed.value || miniProgram.failed.value),
    load: () => Promise.all([base.load(), miniProgram.load()]),
    miniProgramCard(name: string): EntranceCard {
      const picture = fullUrl(miniProgram.data.value?.item?.code, true, 500, 500)
      return { name, text: picture, picture }
    },
  }
}
