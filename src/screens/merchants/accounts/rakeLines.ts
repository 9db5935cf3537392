/*
 * Puts an account's commission into lines of alternating words and amounts, so that whoever shows
 * them can set the amounts apart. rakeLines begins with the method's title, adds what methodLines
 * knows of that method, and ends with the lower and upper limits. An account with a premium leaves
 * before all this.
 */
import type { MerchantAccount } from '@/api/MerchantApi'
import { ShopRakeMethod } from '@/api/codes/money'
import { rakeBases, rakeMethods } from '@/components/rakes/rakeSchemes'
import { codeTitle } from '@/core/codeTable'
import type { Amount } from '@/core/money'

/** Words and amounts in turn, beginning with words. */
export type RakeLine = (string | number)[]

/**
 * Number() makes "0.00" and null 0 and undefined NaN, so none of them gives a line.
 */
const unlessZero = (words: string, amount: Amount, unit: string): RakeLine[] =>
  Number(amount) ? [[words, amount!, unit]] : []

function methodLines(account: Partial<MerchantAccount>): RakeLine[] {
  switch (account.rake_type) {
    case ShopRakeMethod.fixed:
      return [['固定金额 ', account.rake_fix || 0, '元']]
    case ShopRakeMethod.ladder:
      return (account.ladder_list ?? []).map(({ price, percent }) => ['满', price || 0, '元 抽成', percent || 0, '%'])
    // One percentage holds for all chosen bases: bases 1 and 3 at 8 give two lines of 8%.
    case ShopRakeMethod.percentage:
      return (account.rake_percent_types ?? []).map((base) => [
        `${codeTitle(rakeBases, base)}抽成 `,
        account.rake_percent || 0,
        '%',
      ])
    case ShopRakeMethod.percentageByPart:
      return [
        ...unlessZero('商品抽成 ', account.rake_goods_percent, '%'),
        ...unlessZero('餐盒费抽成 ', account.rake_box_percent, '%'),
        ...unlessZero('包装费抽成 ', account.rake_package_percent, '%'),
        ...unlessZero('配送费(商户自配送)抽成 ', account.rake_delivery_percent, '%'),
      ]
    case ShopRakeMethod.ofPayment:
      return unlessZero('百分比 ', account.rake_pay_percent, '%')
    // An unknown or missing type adds no lines, but rakeLines still shows its title and limits.
    default:
      return []
  }
}

/** A shop's commission on takeout orders in words; a brand's store has a premium in its place. */
export function rakeLines(account: Partial<MerchantAccount>): RakeLine[] {
  if (account.cps_mch_id) return [['溢价 ', account.premium_percent || 0, '%']]
  return [
    [codeTitle(rakeMethods, account.rake_type)],
    ...methodLines(account),
    ...unlessZero('至低 ', account.rake_min, '元'),
    ...unlessZero('至高 ', account.rake_max, '元'),
  ]
}
