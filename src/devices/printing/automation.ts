import { store } from '@/store'
import { isAppShell } from '../appShell'

/** The people of the shop that this window shows. Operators and agents only look into it. */
export const isShopStaff = () => store.state.app.source === 'MERCHANT' && !!store.state.merchant.merchantId

/** The shop that is shown, as `automaticShops` names it. Whoever only looks into it decides for his own account. */
function shownShop() {
  const { admin, app, merchant } = store.state
  return isShopStaff() ? merchant.merchantId : `${app.source} ${admin.id} ${merchant.merchantId}`
}

/**
 * Whether this computer prints the shop's new orders by itself, and may accept them. Its printers are for all shops, but an
 * owner may only look into another one here. The Android application has a printer of its own.
 */
export const isAutomatic = () =>
  (isShopStaff() && isAppShell()) || store.state.merchant.automaticShops.includes(shownShop())
export const acceptsByItself = () => isAutomatic() && store.state.merchant.automaticOrder

/** Printers are enabled here, and nobody has said yet whether they are for this shop, too. */
export function isUndecided() {
  const { manualShops, merchantId, printerList } = store.state.merchant
  const hasPrinters = printerList.some(({ status }) => status)
  return hasPrinters && isShopStaff() && !isAutomatic() && !manualShops.includes(merchantId)
}

type ShopList = 'automaticShops' | 'manualShops'
const keep = (key: ShopList, shops: (number | string)[]) =>
  void store.dispatch('merchant/setPrinterSetting', { key, value: [...new Set(shops)] })
function moveShownShop(from: ShopList, to: ShopList) {
  const { merchant } = store.state
  const shown = shownShop()
  keep(to, [...merchant[to], shown])
  keep(
    from,
    merchant[from].filter((shop) => shop !== shown),
  )
}

/** For people who say so at the shop that is shown. */
export const beginAutomatic = () => moveShownShop('manualShops', 'automaticShops')
export const endAutomatic = () => moveShownShop('automaticShops', 'manualShops')
/** Whoever sets up a printer or automatic acceptance in his own shop wants it there. */
export const beginInOwnShop = () => isShopStaff() && beginAutomatic()

/**
 * What was set up before shops were told apart goes on in each that was opened here until then: no kitchen may stop printing
 * by itself.
 */
export function continueAutomatic(opened: number[]) {
  const { automaticShops, manualShops, automaticOrder, merchantId, printerList } = store.state.merchant
  const isToldApart = [...automaticShops, ...manualShops].some((shop) => typeof shop === 'number')
  const isOld = !isToldApart && (automaticOrder || printerList.length > 0)
  if (isOld && isShopStaff()) keep('automaticShops', [...automaticShops, merchantId, ...opened])
}
