import type { ChainRake, RakeRecord } from '@/api/MerchantApi'
import { PurchaseMode } from '@/api/codes/merchant'
import { RakeBase, ShopRakeMethod } from '@/api/codes/money'
import { OrderType } from '@/api/codes/order'
import { number, yuan } from '../../kit'
import type { Records } from '../../platform'

/** An order's amounts on which a commission can be taken, and what the customer paid. */
export interface RakedAmounts {
  goods: number
  box: number
  packing: number
  ownDelivery: number
  paid: number
}

function rakeFor(types: number, { takeout_rake, store_rake, pick_up_rake, fpay_rake }: ChainRake): RakeRecord {
  const rakes: Record<number, RakeRecord | undefined> = {
    [OrderType.takeout]: takeout_rake,
    [OrderType.inStore]: store_rake,
    [OrderType.facePay]: fpay_rake,
  }
  return { ...(types in rakes ? rakes[types] : pick_up_rake) }
}

/** What a shop pays the platform for this kind of order, as it was set when the order came. The platform earns by a supplier's prices. */
export function commissionOf(records: Records, shop: number, types: number): RakeRecord {
  const account = records.merchantConfigs.find(shop)
  if (!account || account.is_purchase === PurchaseMode.supplier) return {}
  return rakeFor(types, { ...account, takeout_rake: { ...account, rake_method: account.rake_type } })
}

/** The same that a branch pays its main store. */
export function chainOf(records: Records, shop: number, types: number) {
  const { pid, chain_rake } = records.merchants.get(shop)
  return pid && chain_rake ? { head: pid, rake: rakeFor(types, chain_rake) } : undefined
}

/** The commission in per cent of goods, boxes, packing and the shop's own delivery. */
function percentsOf(terms: RakeRecord, total: number): number[] {
  const bases = Object.values(RakeBase)
  if (terms.rake_method === ShopRakeMethod.percentage)
    return bases.map((base) => (terms.rake_percent_types?.includes(base) ? number(terms.rake_percent) : 0))
  if (terms.rake_method === ShopRakeMethod.percentageByPart)
    return [
      terms.rake_goods_percent,
      terms.rake_box_percent,
      terms.rake_package_percent,
      terms.rake_delivery_percent,
    ].map(number)
  if (terms.rake_method !== ShopRakeMethod.ladder) return [0, 0, 0, 0]
  const reached = (terms.rake_balance ?? []).filter(({ price }) => total >= number(price)).at(-1)
  const percent = number(reached?.percent)
  return [percent, percent, percent, 0]
}

/** The commission on goods, boxes, packing and own delivery. What isn't taken on one of them counts as taken on the goods. */
export function rakesOf(terms: RakeRecord, { goods, box, packing, ownDelivery, paid }: RakedAmounts) {
  const percents = percentsOf(terms, goods + box + packing)
  const parts = [goods, box, packing, ownDelivery].map((amount, index) => yuan((amount * percents[index]!) / 100))
  if (terms.rake_method === ShopRakeMethod.fixed) parts[0] = number(terms.rake_fix)
  if (terms.rake_method === ShopRakeMethod.ofPayment) parts[0] = yuan((paid * number(terms.rake_pay_percent)) / 100)
  const taken = parts.reduce((sum, part) => sum + part, 0)
  const bounded = Math.min(Math.max(taken, number(terms.rake_min)), number(terms.rake_max) || Infinity)
  parts[0] = yuan(parts[0]! + bounded - taken)
  return parts as [number, number, number, number]
}
