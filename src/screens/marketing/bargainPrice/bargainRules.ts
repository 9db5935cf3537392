/*
 * Holds the rules of a bargain offer: its kinds, the limits on its values, its wording, and the
 * arithmetic of price and subsidy. offerPrice is the base of the arithmetic: the predicted subsidy
 * is a share of it, and offerProblem and fixedProblem compare it with the original price. The
 * checks return a problem to show or a falsy value, and change nothing. Presets at the end are
 * ready-made sets of fields for the form.
 */
import type { BargainPriceRule } from '@/api/MarketingApi'
import type { MerchantAccountConfig } from '@/api/MerchantApi'
import { ActivityStatus, GoodsActivityKind, LimitPeriod, PortionRule, SubsidyBase } from '@/api/codes/marketing'
import { RakeBase, ShopRakeMethod } from '@/api/codes/money'
import { codeEntry, type CodeEntry, type CodeTable } from '@/core/codeTable'
import { multiply, round, subtract, yuan, type Amount } from '@/core/money'
import type { ActivityCheck } from '../form/activityTerms'
import { customLimit, noLimit } from '../form/goodsLimit'
import type { ActivityPreset } from '../form/presets'
import { activityStatuses } from '../shared/activityTables'
import { subsidyProblem } from '../subsidies/shares'
import type { SubsidyPayer } from './payers'

/** The rules as both editors hold them. `limit_types` stands for `max_number` unless it is the custom kind. */
export type RulesForm = Partial<BargainPriceRule> & { types: number; limit_types: number }

interface Kind extends CodeEntry {
  valueTitle: string
  batchHint: string
  unit: string
}
export const bargainKinds: CodeTable<Kind> = {
  [GoodsActivityKind.discount]: {
    title: '折扣',
    type: 'danger',
    valueTitle: '折扣',
    batchHint: '批量设置折扣',
    unit: '折',
  },
  [GoodsActivityKind.specialPrice]: {
    title: '特价',
    type: 'success',
    valueTitle: '特价金额',
    batchHint: '批量设置特价',
    unit: '元',
  },
  [GoodsActivityKind.reduction]: {
    title: '立减',
    type: 'success',
    valueTitle: '立减金额',
    batchHint: '批量设置立减',
    unit: '元',
  },
}
/**
 * Stands in when the kind is unset or not in the table, so callers of kindOf can read the titles
 * without a check.
 */
const unknownKind: Kind = { title: '默认', valueTitle: '默认', batchHint: '默认', unit: '' }
export const kindOf = (types?: number) => codeEntry(bargainKinds, types) ?? unknownKind

/** As the detail and the editor of an entry colour them. */
export const entryStatuses: CodeTable = {
  ...activityStatuses,
  [ActivityStatus.revoked]: { title: '已撤销', type: 'danger' },
}

export const portionRules: CodeTable = {
  [PortionRule.always]: { title: '每份都享' },
  [PortionRule.fromNth]: { title: '满N份生效' },
  [PortionRule.everyNth]: { title: '每满N份生效' },
}

export const purchaseLimits: CodeTable<CodeEntry & { countLabel: string }> = {
  [LimitPeriod.none]: { title: '不限', countLabel: '用户限购' },
  [LimitPeriod.ever]: { title: '限购', countLabel: '用户限购' },
  [LimitPeriod.day]: { title: '每日限购', countLabel: '用户每日限购' },
  [LimitPeriod.week]: { title: '每周限购', countLabel: '用户每周限购' },
  [LimitPeriod.month]: { title: '每月限购', countLabel: '用户每月限购' },
}

export const fixedSubsidy = SubsidyBase.fixedAmount
export const subsidyBases: CodeTable = {
  [SubsidyBase.offerPrice]: { title: '活动价格' },
  [SubsidyBase.originalPrice]: { title: '原价' },
  [SubsidyBase.difference]: { title: '差价' },
  [SubsidyBase.fixedAmount]: { title: '固定金额' },
}

export const maxSort = 127
const maxDiscount = 9.99
const maxStock = 100000

/**
 * Kinds other than the custom one encode the number itself, one higher: kind 1 gives 0, which
 * means no limit, and kind 3 gives 2.
 */
export const maxNumberOf = ({ limit_types, max_number }: RulesForm) =>
  limit_types === customLimit ? max_number : limit_types - 1

const valueProblems: Record<number, string> = {
  [GoodsActivityKind.discount]: '请输入正确的折扣（0~9.99）',
  [GoodsActivityKind.specialPrice]: '请输入正确的特价金额',
  [GoodsActivityKind.reduction]: '请输入正确的立减金额',
}
/**
 * Returns false when all is well. A kind without a message in valueProblems passes unchecked,
 * whatever its value.
 */
export const checkValue: ActivityCheck<RulesForm> = ({ types, discount = 0 }) => {
  const message = valueProblems[types]
  const isValid = discount > 0 && (types !== GoodsActivityKind.discount || discount <= maxDiscount)
  return !!message && !isValid && { title: '提示', message, field: 'discount' }
}
/**
 * A missing stock becomes NaN, which fails the comparison and so counts as a problem. Both ends, 0
 * and 100000, are allowed.
 */
export const checkStock: ActivityCheck<RulesForm> = ({ inventory }) =>
  !((inventory ?? NaN) >= 0 && inventory! <= maxStock) && {
    title: '提示',
    message: '请输入正确的库存（0~100000）',
    field: 'inventory',
  }

type Offer = Partial<Pick<BargainPriceRule, 'types' | 'discount' | 'limit_type' | 'limit_num'>>

export const valueText = ({ types, discount }: Offer) =>
  `${discount ?? 0}${types === GoodsActivityKind.discount ? '折' : '元'}`

/**
 * For kind 1, value 5 and one of every 2 portions it gives 每满2份，其中1份享5折. Only a reduction needs
 * the extra 立减, as its bare amount would read like a price.
 */
export function ruleSentence(offer: Offer) {
  const { limit_type, limit_num, types } = offer
  const portions =
    limit_type === PortionRule.fromNth
      ? `满${limit_num}份，${limit_num}份及以上份数享每份`
      : limit_type === PortionRule.everyNth
        ? `每满${limit_num}份，其中1份享`
        : '每份'
  return `${portions}${types === GoodsActivityKind.reduction ? '立减' : ''}${valueText(offer)}`
}

/** What the customer pays for a portion. */
function offerPrice(price: Amount, { types, discount }: Offer) {
  // The discount is in tenths of the price, hence the 0.1: 20 at 8.5 is 17 to pay.
  if (types === GoodsActivityKind.discount) return multiply(price, discount, 0.1)
  // Anything that is neither a discount nor a special price is taken as a reduction. The result
  // may fall below 0, which offerProblem relies on to find reductions that are too large.
  return types === GoodsActivityKind.specialPrice ? Number(discount ?? 0) : subtract(price, discount)
}

/** The subsidy for a portion: a share of what the customer pays for it. */
export const predictedSubsidy = (price: Amount, offer: Offer, percent: Amount) =>
  round(multiply(offerPrice(price, offer), percent, 0.01))

/** What one payer bears of a portion. */
export const subsidyOf = (
  price: Amount,
  offer: Offer & { subsidy_type?: number } & Partial<Record<SubsidyPayer['percent' | 'most'], Amount>>,
  { percent, most }: SubsidyPayer,
) => (offer.subsidy_type === fixedSubsidy ? Number(offer[most] ?? 0) : predictedSubsidy(price, offer, offer[percent]))

type SubsidisedOffer = Offer & { subsidy_type?: number } & Partial<Record<SubsidyPayer['most'], Amount>>

/**
 * A goods that would be given away, cost more than before, or get a fixed subsidy above what the customer gets off. One of
 * several portions may be free.
 */
export function offerProblem(price: Amount, offer: SubsidisedOffer): string | undefined {
  // Without a price, or with a price of 0, there is nothing to compare with, so no problem is
  // reported, not even for fixed subsidies.
  if (!Number(price)) return undefined
  const { valueTitle } = kindOf(offer.types)
  const paid = offerPrice(price, offer)
  // Below 0 means a reduction larger than the price, above the price a special price that is no
  // bargain. Paying exactly the price is allowed.
  if (paid < 0 || paid > Number(price)) return `${valueTitle}不能大于原价${yuan(price)}元`
  // Needs both a rule for portions and a number above 1. With "from the first portion on" every
  // portion would be free, so that doesn't count.
  const isNthFree = !!offer.limit_type && Number(offer.limit_num) > 1
  if (!paid && !isNthFree) return `${valueTitle}必须小于原价${yuan(price)}元`
  return offer.subsidy_type === fixedSubsidy ? fixedProblem(price, offer) : undefined
}
/** Fixed subsidies above what the customer gets off. */
export function fixedProblem(price: Amount, offer: SubsidisedOffer): string | undefined {
  // The amounts are passed under the names of the percentage fields, the keys that subsidyProblem
  // is given for each payer.
  const { platform_subsidy_max, agent_subsidy_max } = offer
  const amounts = { platform_subsidy: platform_subsidy_max, agent_subsidy: agent_subsidy_max }
  // The ceiling is what the customer saves: 20 at 8折 is 16 to pay, so 4. A special price above the
  // original would make it negative, hence the 0 when this is called without offerProblem's
  // checks.
  return subsidyProblem(amounts, '元', Math.max(0, subtract(price, offerPrice(price, offer))))
}

/**
 * Two portions of 20 come to 30: one at the full price, one at 5折.
 */
export const secondAtHalfPrice: ActivityPreset<RulesForm> = {
  presetsTitle: '第二份半价',
  types: GoodsActivityKind.discount,
  discount: 5,
  limit_type: PortionRule.everyNth,
  limit_num: 2,
  limit_types: noLimit,
}

export type Commission = Partial<
  Pick<MerchantAccountConfig, 'rake_type' | 'rake_percent_types' | 'rake_percent' | 'rake_goods_percent'>
>

/** The subsidy that makes up for the shop's commission on the goods. In an agent's area the agent bears it. */
export function noCommissionPreset(account: Commission, isInArea: boolean): ActivityPreset<RulesForm> | undefined {
  // Fills the field of one payer only and leaves the other's out of the preset.
  const preset = (subsidy_type: number, percent: number) => ({
    presetsTitle: '0抽成',
    subsidy_type,
    [isInArea ? 'agent_subsidy' : 'platform_subsidy']: percent,
  })
  // The shop's percentage matters only if goods are among the things it is taken on. It is then
  // carried over unchanged, as a share of the offer price: 8 stays 8.
  if (account.rake_type === ShopRakeMethod.percentage && account.rake_percent_types?.includes(RakeBase.goods))
    return preset(SubsidyBase.offerPrice, Number(account.rake_percent ?? 0))
  // Here the share is of the difference in price and has its sign turned: a commission of 5 gives
  // -5.
  if (account.rake_type === ShopRakeMethod.percentageByPart)
    return preset(SubsidyBase.difference, subtract(0, account.rake_goods_percent))
  return undefined
}
