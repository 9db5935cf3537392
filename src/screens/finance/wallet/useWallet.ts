import { computed, onScopeDispose } from 'vue'
import { fetchPromotionMerchant } from '@/api/ConfigApi'
import { fetchDeliveryAccountBalance, fetchMerchantWallet } from '@/api/MerchantApi'
import { fetchCheckWithdrawConfig } from '@/api/TakeoutConfigApi'
import { AppSide } from '@/api/codes/settings'
import { Flag } from '@/api/codes/flag'
import { openOwnPage } from '@/core/browser'
import { keepFresh, useRead } from '@/core/read'
import { store } from '@/store'
import { readShopLimits } from '@/store/shopLimits'

const merchantMethods = { types: AppSide.merchant }
export const fetchOwnDeliveryBalance = () => fetchDeliveryAccountBalance({ is_platform: Flag.off })

/** The current shop's accounts, and what the platform lets it do with them. */
export function useWallet() {
  const limits = useRead(readShopLimits)
  const wallet = useRead(() => fetchMerchantWallet(), { main: true })
  const delivery = useRead(fetchOwnDeliveryBalance)
  const operating = useRead(fetchPromotionMerchant)
  const methods = useRead(() => fetchCheckWithdrawConfig(merchantMethods))
  /** For when somebody has paid: the provider tells the back end a moment later. */
  const awaitPayment = keepFresh(wallet)
  for (const account of [delivery, operating]) keepFresh(account)
  const reloadBalances = () => Promise.all([wallet, delivery, operating].map(({ reload }) => reload()))

  function readPayoutAccounts() {
    void wallet.load()
    store.dispatch('admin/getInfo').catch(() => {})
  }
  /** Payout accounts are bound in another window, so they are read again whenever the user comes back to this one. */
  function openBindingPage(page: string) {
    window.addEventListener('focus', readPayoutAccounts)
    openOwnPage(`/#${page}`)
  }
  onScopeDispose(() => window.removeEventListener('focus', readPayoutAccounts))

  /** Nothing is allowed before the limits are known. */
  const allowedUnless = (field: 'hide_pending_amount' | 'is_transfer_balance', forbidding: number) =>
    computed(() => !!limits.data.value && limits.data.value[field] !== forbidding)

  return {
    wallet,
    delivery,
    operating,
    methods,
    openBindingPage,
    awaitPayment,
    reloadBalances,
    deliveryBalance: computed(() => delivery.data.value?.item?.balance),
    operatingBalance: computed(() => operating.data.value?.item?.balance),
    payType: computed(() => methods.data.value?.pay_type ?? 0),
    showsWechatBalance: allowedUnless('hide_pending_amount', 1),
    mayTransferOut: allowedUnless('is_transfer_balance', 2),
  }
}

export type WalletState = ReturnType<typeof useWallet>
