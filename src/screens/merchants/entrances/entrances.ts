import { computed } from 'vue'
import { fetchTakeoutMpWxMerchantBase } from '@/api/TakeoutConfigApi'
import type { EntranceCard } from '@/components/cells/EntranceCards.vue'
import { fullUrl } from '@/components/globals/globals'
import { useRead } from '@/core/read'
import { elModApp } from '@/store/access'
import { appLink, appURL, loadAppURL } from '@/store/appLinks'

// Each address is empty while the client apps' base address is unknown.

export const merchantAppLink = () => appURL() && `${appURL()}/merchant/`

export const joinClerkLink = (areaId: number, merchantId?: number) =>
  appLink(`pages/auth/joinClerk?area_id=${areaId}${merchantId === undefined ? '' : `&merchant_id=${merchantId}`}`)

export const bindShopLink = (merchantId: number) =>
  appLink(`pages/auth/bindMerchant?merchant_id=${merchantId}`, 'merchant')

/** Reads what the cards need: the apps' base address, and the merchant mini-program's code picture. */
export function useEntrances() {
  const base = useRead(async () => (await loadAppURL()) || undefined)
  const miniProgram = useRead(fetchTakeoutMpWxMerchantBase, { of: () => elModApp(['takeout_mp_wx_merchant']) })

  return {
    failed: computed(() => base.failed.value || miniProgram.failed.value),
    load: () => Promise.all([base.load(), miniProgram.load()]),
    miniProgramCard(name: string): EntranceCard {
      const picture = fullUrl(miniProgram.data.value?.item?.code, true, 500, 500)
      return { name, text: picture, picture }
    },
  }
}
