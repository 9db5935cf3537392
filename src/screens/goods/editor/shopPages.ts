import { openOwnPage } from '@/core/browser'

/** Opens a page of the shop's own console in a new window, so that the edits in this one stay. */
export const openShopPage = (path: string, merchantId: number) =>
  openOwnPage(`/#${path}${merchantId ? `?mid=${merchantId}` : ''}`)
