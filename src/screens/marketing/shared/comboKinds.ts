import type { Combo } from '@/api/MerchantApi'
import type { CodeTable } from '@/core/codeTable'

export const comboKind = { groupBuy: 1, voucher: 2, timesCard: 3 }
export const comboKinds: CodeTable = { 1: { title: '团购' }, 2: { title: '代金券' }, 3: { title: '次卡' } }

/** What the picker asks for with a voucher: a name of one's own, its code, and how many. */
export const blankEntry = () => ({ diy_title: '', diy_code: '', set_meal_num: 1 })
export type VoucherFields = ReturnType<typeof blankEntry>
export type PickedCombo = Combo & VoucherFields
export type ComboSummary = Pick<
  Combo,
  'id' | 'set_meal_title' | 'set_meal_thumb' | 'pay_price' | 'types' | 'merchant_id'
>
