import type { Activity } from '@/api/MarketingApi'
import { ActivityType } from '@/api/codes/marketing'
import { divide, multiply, round } from '@/core/money'
import { detailPath, type Side } from '../shared/activityRoutes'

export interface Opening {
  path: string
  /** The shop to open it in. */
  mid?: number
  newWindow?: boolean
}
interface Viewer {
  isOperator: boolean
  /** The chosen shop; 0 for none. */
  merchantId: number
}

/** Where "详情" leads; nowhere for a kind without a screen, or for a shop's activity that lacks its shop. */
export function openingOf(
  activity: Pick<Activity, 'id' | 'types' | 'merchant'>,
  { isOperator, merchantId }: Viewer,
): Opening | undefined {
  const side: Side = isOperator && !merchantId ? 'platform' : 'shop'
  const rowShop = activity.merchant?.id
  const on = (wanted: Side) => detailPath(wanted, activity)!
  const inShopWindow = (mid: number) => ({ path: on('shop'), mid, newWindow: true })

  switch (activity.types) {
    case ActivityType.shopNewUser:
      return merchantId ? inShopWindow(rowShop || merchantId) : { path: on('platform') }
    case ActivityType.memberUpgradePacket: {
      const mid = rowShop || merchantId
      return mid ? inShopWindow(mid) : undefined
    }
    case ActivityType.deliveryReduction: {
      if (!isOperator) return { path: on('shop') }
      const mid = merchantId || rowShop
      return mid ? inShopWindow(mid) : { path: on('platform'), newWindow: true }
    }
    case ActivityType.fullPresent:
      return { path: on(side), newWindow: side === 'platform' }
    default: {
      const path = detailPath(side, activity) ?? detailPath('platform', activity)
      return path ? { path } : undefined
    }
  }
}

/** How many of the claimed red packets were used. */
export function usedShareText({ limit_num_now, use_num }: Pick<Activity, 'limit_num_now' | 'use_num'>) {
  if (!limit_num_now) return '-'
  return `${round(divide(multiply(use_num, 100), limit_num_now)) || '-'}%`
}
