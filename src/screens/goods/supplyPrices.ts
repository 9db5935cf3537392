import type { GoodsSku } from '@/api/MerchantApi'

/** A supplier's goods costs nothing until the platform has approved its price, and must not be sold at that. */
export const isApproved = ({ price }: Partial<Pick<GoodsSku, 'price'>>) => Number(price) > 0
export const approvalNotice = '价格审核通过后才能上架'
