/*
 * Builds the addresses by which shops and clerks enter the client apps, and the entrance cards for
 * the shop's mini program.
 */
import { fetchTakeoutMpWxMerchantBase } from '@/api/TakeoutConfigApi'
import { useEntranceCards } from '@/components/cells/entranceCards'
import { appLink, appURL } from '@/store/appLinks'

// Each address is empty while the client apps' base address is unknown.

export const merchantAppLink = () => appURL() && `${appURL()}/merchant/`

/**
 * Only undefined leaves out the shop; an id of 0 would stay in the address.
 */
export const joinClerkLink = (areaId: number, merchantId?: number) =>
  appLink(`pages/auth/joinClerk?area_id=${areaId}${merchantId === undefined ? '' : `&merchant_id=${merchantId}`}`)

/**
 * Unlike joinClerkLink, this names the merchant app to appLink.
 */
export const bindShopLink = (merchantId: number) =>
  appLink(`pages/auth/bindMerchant?merchant_id=${merchantId}`, 'merchant')

export const useEntrances = () => useEntranceCards('takeout_mp_wx_merchant', fetchTakeoutMpWxMerchantBase)
