import type { FormItemRule } from 'element-plus'
import type { Deliverer, DelivererSettings } from '@/api/DeliveryApi'
import { DelivererIncomeRule } from '@/api/codes/rider'

/** The settings as a form holds them: any of them may be empty. */
export type RiderSettings = Partial<DelivererSettings & Pick<Deliverer, 'notify_app_id' | 'notify_app_secret'>>

/** Which amounts each income rule has. */
export const ruleAmounts: Record<number, readonly (keyof RiderSettings)[]> = {
  [DelivererIncomeRule.fixed]: ['type_fix_money'],
  [DelivererIncomeRule.distance]: [
    'type_distance_min',
    'type_distance_km',
    'type_distance_km_money',
    'type_distance_max',
    'type_distance_math',
  ],
  [DelivererIncomeRule.deliveryFee]: ['type_delivery_percent'],
  [DelivererIncomeRule.orderAmount]: ['type_order_percent'],
}
export const incomeAmounts = Object.values(ruleAmounts).flat()

/** 0 is a value. */
const isEmpty = (value: unknown) => value === undefined || value === null || value === ''

const incompleteRule = '请填写配送规则'
const emptyField = '请输入对应值'

function distanceProblem(rule: RiderSettings) {
  const { type_distance_min: base, type_distance_km, type_distance_km_money: perKm, type_distance_max: cap } = rule
  if ([base, type_distance_km, perKm, cap].some(isEmpty)) return incompleteRule
  if (Number(base) > Number(cap)) return '基础配送费大于最高配送金额'
  if (Number(perKm) <= 0) return '每公里配送金额不能为0'
}

export function incomeRuleProblem(rule: RiderSettings): string | undefined {
  switch (rule.delivery_type) {
    case DelivererIncomeRule.fixed:
      return isEmpty(rule.type_fix_money) ? '请每单固定金额' : undefined
    case DelivererIncomeRule.distance:
      return distanceProblem(rule)
    case DelivererIncomeRule.deliveryFee:
      return isEmpty(rule.type_delivery_percent) ? '请填写订单配送费抽成金额' : undefined
    case DelivererIncomeRule.orderAmount:
      return isEmpty(rule.type_order_percent) ? '请填写订单金额抽成' : undefined
    default:
      return incompleteRule
  }
}

export function withdrawMinProblem(amount: unknown) {
  if (isEmpty(amount)) return emptyField
  if (Number(amount) < 1) return '最低提现金额大于1'
}

export function withdrawFeeProblem(amount: unknown) {
  if (isEmpty(amount)) return emptyField
  if (Number(amount) < 0) return '参数不得小于0'
}

/** A form rule that runs on leaving the field and on saving. Its message goes as soon as the field is edited. */
export const checkedBy = (problemOf: (value: string) => string | undefined): FormItemRule[] => [
  { trigger: 'blur', validator: (_rule, value, done) => done(problemOf(value)) },
  { trigger: 'change', validator: () => true },
]

/** The same for a field that is marked as required. */
export const requiredBy = (problemOf: (value: string) => string | undefined) =>
  checkedBy(problemOf).map((rule) => ({ ...rule, required: true }))

export const incomeChecks = (form: () => RiderSettings) => ({
  delivery_type: checkedBy(() => incomeRuleProblem(form())),
})
export const withdrawChecks = {
  withdraw_min: checkedBy(withdrawMinProblem),
  withdraw_percent: checkedBy(withdrawFeeProblem),
  withdraw_fee_min: checkedBy(withdrawFeeProblem),
  withdraw_fee_max: checkedBy(withdrawFeeProblem),
}
export const limitChecks = { match_limit: checkedBy((limit) => (isEmpty(limit) ? emptyField : undefined)) }

export const withIncomeRule = <Form extends RiderSettings>(form: Form): Form => ({
  ...form,
  delivery_type: form.delivery_type || DelivererIncomeRule.fixed,
})
