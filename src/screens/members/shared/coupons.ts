import type { Member } from '@/api/MemberApi'
import { elPermission } from '@/store/access'

export const mayGiveCoupons = () => elPermission(['AddRedPacketLogByAdmin'])

/** Who gets a coupon, and how the drawer calls them. */
export interface CouponReceivers {
  uid: number | number[] | undefined
  name: string
}
/** Several members may have one name. */
export const receiverOf = (uid: number | undefined, { user_name, mobile }: Member): CouponReceivers => ({
  uid,
  name: [user_name, mobile].filter(Boolean).join(' '),
})
