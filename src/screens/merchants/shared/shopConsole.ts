import type { Router } from 'vue-router'
import { openOwnPage } from '@/core/browser'
import { canOpen } from '@/core/canOpen'

/** Opens a page of a shop's own console in a new window. */
export const openShopConsole = (merchantId: number, path = '/business/index') =>
  openOwnPage(`/#${path}?mid=${merchantId}`)

/** A shop's base settings in its own console. Offer a link to it only where `canOpen` permits it. */
export const baseConfigPath = '/business/config/index/baseConfig'

/** The second serves a platform without the takeout module. */
const ledgerPaths = ['/takeout/merchant/base/logList', '/store/merchant/base/logList']
/** The shops' account ledger, if the account may open it. */
export const findLedgerPath = (router: Router) => ledgerPaths.find((path) => canOpen(router, path))
