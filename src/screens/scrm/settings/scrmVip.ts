import type { FormRules } from 'element-plus'
import { fetchScrmRakeConfig, type ScrmRakeConfig } from '@/api/DistributionApi'
import type { MergeRules } from '@/core/merge'

export const usualCycle = 30

/** The form is the whole answer, which goes back with whatever else it holds. */
export interface ScrmVipForm {
  item: Partial<ScrmRakeConfig>
}
export async function readScrmVip(): Promise<{ item: ScrmVipForm }> {
  const answer = await fetchScrmRakeConfig()
  return { item: { ...answer, item: answer?.item ?? { cycle: usualCycle } } }
}

/** A price is that of one cycle. */
export const tied: MergeRules['tied'] = ['rake_fix', 'distributor_fix', 'merchant_fix'].map((price) => ['cycle', price])

export const rules: FormRules = {
  'item.merchant_fix': [
    { required: true, message: '请输入价格', trigger: 'blur' },
    { validator: (_rule, price) => !(Number(price) < 0), message: '价格不得小于0', trigger: 'blur' },
  ],
}
