/*
 * Fetches the commission of the shop whose merchantId is in the store and words it for display,
 * with an empty object standing in for a response without an item.
 */
import { fetchMerchantAccountConfig } from '@/api/MerchantApi'
import { ShopRakeMethod } from '@/api/codes/money'
import { rakeBases, rakeMethods } from '@/components/rakes/rakeSchemes'
import { codeTitle } from '@/core/codeTable'
import { useRead } from '@/core/read'
import { store } from '@/store'
import { elPermission } from '@/store/access'
import type { Commission } from './bargainRules'

/** The current shop's commission, for accounts that may read it. */
export const useCommission = () =>
  useRead<Commission>(async () => (await fetchMerchantAccountConfig({ id: store.getters.merchantId }))?.item ?? {}, {
    of: () => elPermission(['GetAccountDetail']),
  })

/**
 * With rake_percent 5 and no bases this gives the method's title, a space and 5%: the empty join
 * is falsy, so the brackets go too. Missing percentages read as 0.
 */
export function commissionText({ rake_type, rake_percent, rake_percent_types, rake_goods_percent }: Commission) {
  const method = codeTitle(rakeMethods, rake_type)
  if (rake_type === ShopRakeMethod.percentageByPart) return `${method} ${rake_goods_percent ?? 0}%（商品）`
  if (rake_type !== ShopRakeMethod.percentage) return method
  const bases = (rake_percent_types ?? []).map((base) => codeTitle(rakeBases, base)).join('、')
  return `${method} ${rake_percent ?? 0}%${bases && `（${bases}）`}`
}
