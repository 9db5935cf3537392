import { computed, reactive } from 'vue'
import { fetchGoodsActivity, removeBargainPrice } from '@/api/MarketingApi'
import { notifySuccess } from '@/core/notice'
import { useRead } from '@/core/read'
import { elPermission } from '@/store/access'
import { useGoodsLimits } from '../goodsLimits'
import { useSupplier } from '../supplier'
import type { PriceMode } from './specs/skuList'

/** What decides which controls of the goods editor can be used. A read that failed restricts nothing. */
export function useGoodsGates(merchantId: () => number, goodsId: () => number) {
  const { account, isSupplier: purchase } = useSupplier(merchantId)
  const { limits, forbidItems, isForbidden, isBoxFeeForbidden } = useGoodsLimits()
  // The answer leaves `disable` out for a goods that is in an activity, so it may be empty.
  const activity = useRead(async () => (await fetchGoodsActivity({ id: goodsId() })) ?? {}, { of: goodsId })
  const reads = [account, limits, activity]

  const isLocked = computed(() => !!activity.data.value && !activity.data.value.disable)

  async function leaveActivity() {
    const id = goodsId()
    await removeBargainPrice({ goods_id: id })
    notifySuccess('撤销成功')
    if (id !== goodsId()) return
    activity.data.value = { disable: true }
    void activity.load()
  }

  return reactive({
    /** The shop is a supply merchant. */
    purchase,
    priceMode: computed((): PriceMode => {
      if (!purchase.value) return 'own'
      return elPermission(['PlatformCheckPurchasePrice']) ? 'reviewer' : 'request'
    }),
    /** The goods takes part in an activity. */
    isLocked,
    /** The platform forbids merchants to change goods. */
    isForbidden,
    /** Prices and the set of combinations can't be changed. The stock can: promoted goods run out first. */
    isFrozen: computed(() => isLocked.value || isForbidden.value),
    forbidItems,
    isBoxFeeForbidden,
    /** A first answer is still out. */
    pending: computed(() => reads.some(({ loading, data }) => loading.value && !data.value)),
    failed: computed(() => reads.some(({ mayRetry }) => mayRetry.value)),
    readAgain: () => Promise.all(reads.filter(({ mayRetry }) => mayRetry.value).map(({ load }) => load())),
    leaveActivity,
  })
}

export type GoodsGates = ReturnType<typeof useGoodsGates>
