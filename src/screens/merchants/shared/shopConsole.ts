import { openOwnPage } from '@/core/browser'

/** Opens a page of a shop's own console in a new window. */
export const openShopConsole = (merchantId: number, path = '/business/index') =>
  openOwnPage(`/#${path}?mid=${merchantId}`)
