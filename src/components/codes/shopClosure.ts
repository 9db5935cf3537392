import type { Merchant } from '@/api/MerchantApi'
import { BanStatus, MerchantStatus, OpenStatus } from '@/api/codes/merchant'

type Shop = Pick<Merchant, 'ban_status' | 'status' | 'open_status'>

/** What the platform has done to a shop. Its customers don't find it then, however its own switch stands. */
export function platformClosure({ ban_status, status }: Shop) {
  if (ban_status === BanStatus.forcedOff) return '下架'
  return status === MerchantStatus.disabled ? '禁用' : ''
}

/** Why nobody can order from a shop. Empty while it is open. */
export function shopClosure(shop: Shop) {
  const done = platformClosure(shop)
  if (done) return `已${done}`
  return shop.open_status === OpenStatus.open ? '' : '暂停营业'
}
