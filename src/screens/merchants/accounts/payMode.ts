import { computed } from 'vue'
import { fetchPayType } from '@/api/MerchantApi'
import { useRead } from '@/core/read'

/** In this mode the platform can withdraw a shop's balance at WeChat Pay. */
const wechatSubMerchants = 2
const modesWithOnboarding = [wechatSubMerchants, 4, 5]

/** What the platform's payment mode allows. Nothing, until it is known or when it isn't `wanted`. */
export function usePayMode(wanted = true) {
  const { data } = useRead(() => fetchPayType(), { of: () => wanted })
  const payType = computed(() => data.value?.pay_type ?? 0)
  return {
    hasOnboarding: computed(() => modesWithOnboarding.includes(payType.value)),
    hasWechatBalances: computed(() => payType.value === wechatSubMerchants),
  }
}
