import type { Combo } from '@/api/MerchantApi'
import { ComboType } from '@/api/codes/order'
import type { CodeTable } from '@/core/codeTable'

export const comboKinds: CodeTable = {
  [ComboType.groupBuy]: { title: '团购' },
  [ComboType.voucher]: { title: '代金券' },
  [ComboType.timesCard]: { title: '次卡' },
}

/** What the picker asks for with a voucher: a name of one's own, its code, and how many. */
export const blankEntry = () => ({ diy_title: '', diy_code: '', set_meal_num: 1 })
export type VoucherFields = ReturnType<typeof blankEntry>
export type PickedCombo = Combo & VoucherFields
export type ComboSummary = Pick<
  Combo,
  'id' | 'set_meal_title' | 'set_meal_thumb' | 'pay_price' | 'types' | 'merchant_id'
>
