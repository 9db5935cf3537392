/*
 * Tells which promotion products have prices, finds their picture and completes the values of
 * bidding ones.
 */
import type { Promotion } from '@/api/ConfigApi'
import { PromotionProduct } from '@/api/codes/promotion'

/** Later kinds have no prices, share or introduction. */
export const isPriced = ({ types }: Promotion) => types <= PromotionProduct.bidding

export const promotionIcon = ({ types }: Promotion) => `assets/activity/promotion-${types}.png`

export function withBiddingDefaults(product: Promotion): Promotion {
  if (product.types !== PromotionProduct.bidding) return product
  // Stored values come last and win, so a stored `end_time` of 20 replaces the 22; missing
  // `values` leave the defaults.
  return { ...product, values: { merchant_num: 1, end_time: 22, interval: 0, top_num: 2, ...product.values } }
}
