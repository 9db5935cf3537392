/*
 * Takes a set meal from a blank or stored record to a form, checks the form and makes the body to
 * save. newCombo or comboToForm supplies the form, and withComboPreset can lay a preset over it.
 * comboProblems lists what stands against saving, and comboBody then derives the fields that
 * depend on the limit and the dates. comboBody checks nothing itself, so the problems have to be
 * asked for first. The functions leave the form they are given as it is and return a copy where
 * values change.
 */
import type { Combo } from '@/api/MerchantApi'
import { GoodsActivityKind, StockKind } from '@/api/codes/marketing'
import { ComboType, OrderType } from '@/api/codes/order'
import { Flag } from '@/api/codes/flag'
import { wholeDay } from '@/components/periods/periods'
import type { CodeEntry, CodeTable } from '@/core/codeTable'
import { isSame } from '@/core/merge'
import { customLimit, limitKindOf, onePortion } from '../form/goodsLimit'
import { offerProblem } from '../bargainPrice/bargainRules'
import { groupProblems, highestPrice, newGroup } from './groups/comboGroups'

/**
 * A form may lack most fields while it is being filled in, but these lists and the type are read
 * without a check, so they must be there from the start.
 */
export type ComboForm = Partial<Combo> &
  Required<Pick<Combo, 'set_meal_type' | 'set_meal' | 'scene' | 'period_at' | 'set_meal_images' | 'channel'>>

export const comboTypes: CodeTable = {
  [ComboType.groupBuy]: { title: '团购' },
  [ComboType.voucher]: { title: '代金券' },
  [ComboType.timesCard]: { title: '次卡' },
}

const discountOffer = 1
export const offerKinds: CodeTable<CodeEntry & { prefix: string; unit: string; problem: string }> = {
  [discountOffer]: { title: '折扣', prefix: '每份', unit: '折', problem: '请输入正确的折扣（0~9.99）' },
  2: { title: '特价', prefix: '每份', unit: '元', problem: '请输入正确的特价金额' },
  3: { title: '立减', prefix: '每份立减', unit: '元', problem: '请输入正确的立减金额' },
}

export const comboScenes: CodeTable = { [OrderType.takeout]: { title: '配送' }, [OrderType.inStore]: { title: '到店' } }

const refundable = 2
const maxStock = 100000
const onSale = 1

/**
 * A function, so that every form gets arrays of its own. The discount and the number of people are
 * left out on purpose of the checks: comboProblems refuses a group buy until both are entered.
 */
export const newCombo = (): ComboForm => ({
  set_meal_type: ComboType.groupBuy,
  set_meal_title: '',
  types: discountOffer,
  set_meal_thumb: '',
  scene: [OrderType.takeout, OrderType.inStore],
  set_meal: [{ ...newGroup(), sort: 0 }],
  is_week: Flag.off,
  week_list: [],
  week: [],
  period_at: [wholeDay()],
  is_cashier: Flag.off,
  limit_types: onePortion,
  crowd: 1,
  channel: [],
  inventory: 10000,
  inventory_types: StockKind.daily,
  is_refund: refundable,
  set_meal_images: [],
  set_meal_video: '',
  sort: 0,
  set_meal_remark: '',
})

/** Repairs what a stored set meal may lack. */
export const comboToForm = (stored: Partial<Combo>): ComboForm => ({
  ...stored,
  set_meal_type: stored.set_meal_type || ComboType.groupBuy,
  set_meal: (stored.set_meal ?? []).map((group) => ({ ...group, goods_list: group.goods_list ?? [] })),
  week_list: stored.week_list ?? [],
  channel: stored.channel ?? [],
  set_meal_images: stored.set_meal_images ?? [],
  set_meal_video: stored.set_meal_video ?? '',
  scene: stored.scene ?? [OrderType.takeout, OrderType.inStore],
  is_refund: stored.is_refund || refundable,
  limit_types: limitKindOf(stored.max_number),
  period_at: stored.period_at?.length ? stored.period_at : [wholeDay()],
})

/**
 * Only a custom limit keeps the number typed in. One portion is sent as 1 and the remaining kind
 * as 0, so a number left over from an earlier choice doesn't get saved.
 */
export function withPerOrderLimit(form: ComboForm): ComboForm {
  if (form.limit_types === customLimit) return form
  return { ...form, max_number: form.limit_types === onePortion ? 1 : 0 }
}

/**
 * Only vouchers that can be used for takeout are tied to a red packet. One with in-store use alone
 * passes without red_id.
 */
export const needsRedPacket = ({ set_meal_type, scene }: ComboForm) =>
  set_meal_type === ComboType.voucher && scene.includes(OrderType.takeout)

/**
 * An undefined kind finds nothing in the table either, so it counts as missing just like an
 * unknown number.
 */
export const hasNoOfferKind = ({ set_meal_type, types }: ComboForm) =>
  set_meal_type === ComboType.groupBuy && !offerKinds[types!]

/** `field` is the `prop` of the form item at fault. Without a message the item itself says what is wrong. */
export interface ComboProblem {
  /**
   * Not necessarily the field that was read: a wrong discount is reported under types, and a
   * missing start under end_at.
   */
  field: keyof Combo
  message?: string
  title?: string
}

/**
 * Returns at the first bad value, in the order offer, stock, limit. An unknown offer kind skips
 * the first check here and is left to hasNoOfferKind.
 */
function firstValueProblem(form: ComboForm): ComboProblem | undefined {
  const discount = Number(form.discount)
  const offer = form.set_meal_type === ComboType.groupBuy && offerKinds[form.types!]
  // Written as a negation so that NaN, which a missing discount turns into, is refused as well.
  // The upper end counts for the discount kind alone: 9.99 passes and 10 doesn't, while a price of
  // 10 is fine.
  if (offer && (!(discount > 0) || (form.types === discountOffer && discount > 9.99)))
    return { field: 'types', message: offer.problem, title: '提示' }
  // An emptied box would be stored as no stock, or as no limit.
  if (!((form.inventory ?? NaN) >= 0 && form.inventory! <= maxStock))
    return { field: 'inventory', message: `请输入正确的库存（0~${maxStock}）`, title: '提示' }
  // 0 is refused along with an empty box, because a stored 0 means no limit and would contradict
  // the custom kind.
  if (form.limit_types === customLimit && !form.max_number)
    return { field: 'max_number', message: '请输入限购份数', title: '提示' }
  return undefined
}

/** A reduction above what the goods cost would give the set meal away. What was stored so doesn't hold up other changes. */
function reductionProblems(form: ComboForm, stored: Partial<ComboForm>): ComboProblem[] {
  const { set_meal_type, types, discount, set_meal } = form
  const isReduced = set_meal_type === ComboType.groupBuy && types === GoodsActivityKind.reduction
  // Any of the three can push the reduction above the goods: another kind, a larger amount or
  // cheaper goods. Without a stored set meal the form counts as changed, so a new one is checked.
  const isChanged = (['types', 'discount', 'set_meal'] as const).some((field) => !isSame(form[field], stored[field]))
  const message =
    isReduced && isChanged ? offerProblem(highestPrice(set_meal), { types, discount: Number(discount) }) : undefined
  return message ? [{ field: 'types', message }] : []
}

/**
 * Tells what the type of set meal still needs. A missing number of people or of uses returns at
 * once, so the groups are looked at only after it is filled in. Vouchers skip the groups
 * altogether and are checked for their red packet.
 */
function contentProblems(form: ComboForm, stored: Partial<ComboForm>): ComboProblem[] {
  const { set_meal_type } = form
  if (set_meal_type === ComboType.groupBuy && !form.tableware_num)
    return [{ field: 'tableware_num', message: '请填写最大人数' }]
  if (set_meal_type === ComboType.timesCard && !form.times_count)
    return [{ field: 'times_count', message: '请填写次卡使用次数' }]
  if (set_meal_type !== ComboType.voucher) {
    const problems = groupProblems(form.set_meal).map((message) => ({ field: 'set_meal' as const, message }))
    // The price is compared only once the groups are in order, because highestPrice takes the
    // first price of an optional group, and an empty group has none.
    return problems.length ? problems : reductionProblems(form, stored)
  }
  return needsRedPacket(form) && !form.red_id ? [{ field: 'red_id', message: '请选择红包' }] : []
}

/** Everything to tell at one attempt to save, in order. A missing time or offer kind doesn't end the checks. */
export function comboProblems(form: ComboForm, stored: Partial<ComboForm> = {}): ComboProblem[] {
  // A bad value is told alone. The problems found after this point are collected and returned
  // together.
  const first = firstValueProblem(form)
  if (first) return [first]
  const problems: ComboProblem[] = []
  if (!form.start_at || !form.end_at) problems.push({ field: 'end_at', message: '请输入活动时间', title: '提示' })
  if (hasNoOfferKind(form)) problems.push({ field: 'types' })
  return [...problems, ...contentProblems(form, stored)]
}

/** Without one it would be on sale elsewhere for nothing. */
export const hasPrice = ({ set_meal_type, discount, set_meal_price }: ComboForm) =>
  Number(discount) > 0 && (set_meal_type !== ComboType.voucher || Number(set_meal_price) > 0)

interface SaveContext {
  /** Undefined for a new set meal. */
  storedEnd?: number
  /** The shop's whole-order limit when the editor opened. */
  orderLimit?: number
  /**
   * In the same unit as storedEnd and the form's end_at, since the three are compared directly.
   */
  now: number
}

export function comboBody(form: ComboForm, { storedEnd, orderLimit, now }: SaveContext): ComboForm {
  // True only when the stored end has passed and the new one is still ahead. With a stored end of
  // 50 and a new end of 200, that holds at 150 but not at 40 or 250. A new set meal has no stored
  // end and keeps its status.
  const isProlonged = storedEnd !== undefined && storedEnd < now && form.end_at! > now
  // The later spreads win over the form, so the status of a prolonged set meal replaces the one
  // the form still carries. Without orderLimit, order_limit_types stays as the form has it.
  return {
    ...withPerOrderLimit(form),
    ...(orderLimit !== undefined && { order_limit_types: limitKindOf(orderLimit) }),
    ...(isProlonged && { status: onSale }),
  }
}

/** A preset may come from a stored set meal, even another shop's. What belongs to that one stays behind. */
export function withComboPreset(form: ComboForm, preset: object): ComboForm {
  // All other fields of the preset replace those of the form, even where the preset holds
  // undefined.
  const foreign = ['period_at', 'sales', 'pay_price', 'merchant_ids']
  return { ...form, ...Object.fromEntries(Object.entries(preset).filter(([field]) => !foreign.includes(field))) }
}
