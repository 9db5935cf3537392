import type { FormRules } from 'element-plus'
import { fetchScrmRakeConfig, type ScrmRakeConfig } from '@/api/DistributionApi'
import type { Terms } from '@/components/batch/batch'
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

/** What an area's members pay and get, in words. */
export const scrmVipTerms = (config: Partial<ScrmRakeConfig>, promoterWord: string): Terms => ({
  代理开通价格: [`${config.rake_fix || 0}元`],
  [`${promoterWord}开通价格`]: [`${config.distributor_fix || 0}元`],
  商户开通价格: [`${config.merchant_fix || 0}元`],
  平台抽成: [`${config.rake_merchant || 0}%`],
  周期: [`${config.cycle || usualCycle}天`],
  权益说明: ['本页所选的文章'],
})

/** A price is that of one cycle. */
export const tied: MergeRules['tied'] = ['rake_fix', 'distributor_fix', 'merchant_fix'].map((price) => ['cycle', price])

export const rules: FormRules = {
  'item.merchant_fix': [
    { required: true, message: '请输入价格', trigger: 'blur' },
    { validator: (_rule, price) => !(Number(price) < 0), message: '价格不得小于0', trigger: 'blur' },
  ],
}
