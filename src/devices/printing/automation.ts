import { store } from '@/store'
import { isAppShell } from '../appShell'

/** The people of the shop that this window shows. Operators and agents only look into it. */
export const isShopStaff = () => store.state.app.source === 'MERCHANT' && !!store.state.merchant.merchantId

/**
 * Whether this computer prints the shop's new orders by itself, and may accept them. Its printers are for all shops, but an
 * owner may only look into another one here. The Android application has a printer of its own.
 */
export const isAutomatic = () =>
  isShopStaff() && (isAppShell() || store.state.merchant.automaticShops.includes(store.state.merchant.merchantId))
export const acceptsByItself = () => isAutomatic() && store.state.merchant.automaticOrder

const keep = (shops: number[]) =>
  void store.dispatch('merchant/setPrinterSetting', { key: 'automaticShops', value: [...new Set(shops)] })

/** For people who say so in their shop, or set up a printer or automatic acceptance there. */
export function beginAutomatic() {
  const { automaticShops, merchantId } = store.state.merchant
  if (isShopStaff()) keep([...automaticShops, merchantId])
}
export function endAutomatic() {
  const { automaticShops, merchantId } = store.state.merchant
  keep(automaticShops.filter((shop) => shop !== merchantId))
}

/**
 * What was set up before shops were told apart goes on in each that was opened here until then: no kitchen may stop printing
 * by itself.
 */
export function continueAutomatic(opened: number[]) {
  const { automaticShops, automaticOrder, merchantId, printerList } = store.state.merchant
  const isOld = !automaticShops.length && (automaticOrder || printerList.length > 0)
  if (isOld && isShopStaff()) keep([merchantId, ...opened])
}
