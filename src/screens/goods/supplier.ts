import { computed } from 'vue'
import { fetchMerchantAccount } from '@/api/MerchantApi'
import { PurchaseMode } from '@/api/codes/merchant'
import { useRead } from '@/core/read'
import { store } from '@/store'

/** Whether a shop is a supplier. Its own record, which the store holds, tells it too: its account may be late or unread. */
export function useSupplier(merchantId = () => 0) {
  const account = useRead(() => fetchMerchantAccount(merchantId() ? { merchant_id: merchantId() } : {}), {
    of: () => merchantId() || 'own',
  })
  const isSupplier = computed(() => {
    const { merchantInfo } = store.state.merchant
    const shop = merchantInfo && (!merchantId() || merchantInfo.id === merchantId()) ? merchantInfo : undefined
    return (account.data.value?.item?.is_purchase ?? shop?.is_purchase) === PurchaseMode.supplier
  })
  return { account, isSupplier }
}
