/*
 * Holds the rules for a rider's pay and withdrawal settings, shared by the single form and the
 * batch form. The table `incomeInputs` links an income rule to its amounts, and both the wording
 * and the list of amounts derive from it. The problem functions return a message, or undefined if
 * all is well, and `checkedBy` turns them into form rules. The checks that need other fields take
 * a function returning the form, so they see its values at the time of checking.
 */
import type { FormItemRule } from 'element-plus'
import type { Deliverer, DelivererSettings } from '@/api/DeliveryApi'
import { DelivererIncomeRule } from '@/api/codes/rider'
import { isTicked, type BatchChoice } from '@/components/batch/batch'
import { codeTitle } from '@/core/codeTable'
import { decimal, isMissing, type Amount } from '@/core/money'
import { DistanceRounding } from '@/screens/delivery/shared/teamCodes'
import { incomeRules } from '../shared/codes'

/** The settings as a form holds them: any of them may be empty. */
export type RiderSettings = Partial<DelivererSettings & Pick<Deliverer, 'notify_app_id' | 'notify_app_secret'>>

interface IncomeInput {
  /**
   * Limits the table to settings whose name starts with `type_`, so a misspelt field fails to
   * compile.
   */
  field: Extract<keyof DelivererSettings, `type_${string}`>
  before: string
  /**
   * `incomeTerms` falls back to 元 where this is left out.
   */
  unit?: string
  max?: number
}
/**
 * Keyed by `delivery_type`. The type promises an entry for every number, but an unknown code
 * yields undefined, hence the `?? []` where it is read. The rounding of distances has no input
 * here and is added to `incomeAmounts` separately.
 */
export const incomeInputs: Record<number, readonly IncomeInput[]> = {
  [DelivererIncomeRule.fixed]: [{ field: 'type_fix_money', before: '每单固定' }],
  [DelivererIncomeRule.distance]: [
    { field: 'type_distance_min', before: '每单基本配送费' },
    { field: 'type_distance_km', before: '超过', unit: '公里' },
    { field: 'type_distance_km_money', before: '每公里增加' },
    { field: 'type_distance_max', before: '封顶' },
  ],
  [DelivererIncomeRule.deliveryFee]: [{ field: 'type_delivery_percent', before: '订单配送费的', unit: '%' }],
  [DelivererIncomeRule.orderAmount]: [{ field: 'type_order_percent', before: '订单金额的', unit: '%', max: 100 }],
}
/** The amounts of all income rules. */
export const incomeAmounts: IncomeInput['field'][] = [
  ...Object.values(incomeInputs).flatMap((inputs) => inputs.map(({ field }) => field)),
  'type_distance_math',
]

/** What a rider earns for an order, in words. */
export const incomeTerms = (rule: RiderSettings) => [
  codeTitle(incomeRules, rule.delivery_type),
  ...(incomeInputs[rule.delivery_type ?? 0] ?? []).map(
    ({ field, before, unit = '元' }) => `${before} ${decimal(rule[field])}${unit}`,
  ),
  ...(rule.delivery_type === DelivererIncomeRule.distance
    ? [codeTitle(DistanceRounding, rule.type_distance_math)]
    : []),
]

const incompleteRule = '请填写配送规则'
const emptyField = '请输入对应值'

/**
 * The order matters: `Number('')` is 0, so without the first check an empty cap would be reported
 * as lower than the base pay.
 */
function distanceProblem(rule: RiderSettings) {
  const { type_distance_min: base, type_distance_km, type_distance_km_money: perKm, type_distance_max: cap } = rule
  if ([base, type_distance_km, perKm, cap].some(isMissing)) return incompleteRule
  // Form inputs may hold text, so both are converted first. A base of 6 with a cap of 5 is
  // refused, 5 with 5 is not.
  if (Number(base) > Number(cap)) return '基础配送费大于最高配送金额'
  if (Number(perKm) <= 0) return '每公里配送金额不能为0'
}

/**
 * Only the amounts of the chosen rule are checked; leftovers of another rule don't matter. For the
 * rules with a single amount, 0 is a valid entry.
 */
export function incomeRuleProblem(rule: RiderSettings): string | undefined {
  switch (rule.delivery_type) {
    case DelivererIncomeRule.fixed:
      return isMissing(rule.type_fix_money) ? '请填写每单固定金额' : undefined
    case DelivererIncomeRule.distance:
      return distanceProblem(rule)
    case DelivererIncomeRule.deliveryFee:
      return isMissing(rule.type_delivery_percent) ? '请填写订单配送费抽成金额' : undefined
    case DelivererIncomeRule.orderAmount:
      return isMissing(rule.type_order_percent) ? '请填写订单金额抽成' : undefined
    default:
      // Reached if no rule is chosen and also for a code without a rule, such as 3.
      return incompleteRule
  }
}

export function withdrawMinProblem(amount: Amount) {
  if (isMissing(amount)) return emptyField
  // 1 itself is accepted, 0.99 is not.
  if (Number(amount) < 1) return '最低提现金额大于1'
}

/**
 * Serves the percentage as well as both fee bounds. Each is judged alone, so this doesn't compare
 * the lower bound with the upper one.
 */
export function withdrawFeeProblem(amount: Amount) {
  if (isMissing(amount)) return emptyField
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

/**
 * The whole income rule is judged under `delivery_type`, so a missing amount is reported there
 * too. The value passed by the form is ignored.
 */
export const incomeChecks = (form: () => RiderSettings) => ({
  delivery_type: checkedBy(() => incomeRuleProblem(form())),
})
/**
 * Shared by `withdrawChecks` and `tickedChecks`, so a field added here is checked in both.
 */
const withdrawProblems = {
  withdraw_min: withdrawMinProblem,
  withdraw_percent: withdrawFeeProblem,
  withdraw_fee_min: withdrawFeeProblem,
  withdraw_fee_max: withdrawFeeProblem,
}
export const withdrawChecks = Object.fromEntries(
  Object.entries(withdrawProblems).map(([field, problemOf]) => [field, checkedBy(problemOf)]),
)
/**
 * For a batch, of ticked settings only. Each rule looks for the tick itself: if the rules changed with it, the form would
 * check all its fields at once.
 */
export const tickedChecks = (form: () => RiderSettings & BatchChoice) =>
  Object.fromEntries(
    Object.entries({ delivery_type: () => incomeRuleProblem(form()), ...withdrawProblems }).map(
      ([field, problemOf]) => [field, checkedBy((value) => (isTicked(form(), field) ? problemOf(value) : undefined))],
    ),
  )
/**
 * A limit of 0 passes; only an empty field is refused.
 */
export const limitChecks = { match_limit: checkedBy((limit) => (isMissing(limit) ? emptyField : undefined)) }

/**
 * `||` also replaces a stored 0, which `??` would keep. The binding form relies on this too: a
 * rider with rule 0 is judged by his fixed amount.
 */
export const withIncomeRule = <Form extends RiderSettings>(form: Form): Form => ({
  ...form,
  delivery_type: form.delivery_type || DelivererIncomeRule.fixed,
})
