import { openOwnPage } from '@/core/browser'
import { store } from '@/store'

/** The surcharges of the chosen shop, or without one those of all shops, in a new window. */
export function openSurcharges() {
  const { merchantId } = store.getters
  openOwnPage(
    `/#${merchantId ? `/takeout/config/merchant/surchargeList?mid=${merchantId}` : '/takeout/config/surchargeList'}`,
  )
}
