import { computed } from 'vue'
import { fetchPayType } from '@/api/MerchantApi'
import { PaymentMode } from '@/api/codes/money'
import { useRead } from '@/core/read'

const modesWithOnboarding = [PaymentMode.serviceProvider, PaymentMode.profitSharing, PaymentMode.suixing]

/** What the platform's payment mode allows. Nothing, until it is known or when it isn't `wanted`. */
export function usePayMode(wanted = true) {
  const { data } = useRead(() => fetchPayType(), { of: () => wanted })
  const payType = computed(() => data.value?.pay_type ?? 0)
  return {
    hasOnboarding: computed(() => modesWithOnboarding.includes(payType.value)),
    /** The platform can withdraw a shop's balance at WeChat Pay. */
    hasWechatBalances: computed(() => payType.value === PaymentMode.serviceProvider),
  }
}
