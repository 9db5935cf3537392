import { openOwnPage } from '@/core/browser'

/** Opens a page of a shop's own console in a new window. */
export const openShopConsole = (merchantId: number, path = '/business/index') =>
  openOwnPage(`/#${path}?mid=${merchantId}`)

/** A shop's base settings in its own console. Offer a link to it only where `canOpen` permits it. */
export const baseConfigPath = '/business/config/index/baseConfig'
