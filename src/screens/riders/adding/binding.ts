import type { Deliverer, DelivererBinding } from '@/api/DeliveryApi'
import { isSame } from '@/core/merge'
import { incomeAmounts, ruleAmounts, type RiderSettings } from '../settings/riderSettings'

/** What the form asks for beside the limits. */
export interface BindingSections {
  income: boolean
  withdrawals: boolean
}
export interface BindingForm extends RiderSettings, Partial<DelivererBinding> {
  /** Whose settings are shown: those of this rider, or while nobody is chosen the usual ones. */
  settingsOf?: number
  /** He has no settings yet, and starts with the usual ones. */
  isNew?: boolean
}
type Field = keyof RiderSettings

const limits: Field[] = ['match_limit', 'now_limit', 'transfer_times', 'weights_limit']
const withdrawals: Field[] = [
  'withdraw_min',
  'withdraw_percent',
  'withdraw_fee_min',
  'withdraw_fee_max',
  'withdraw_max',
]
const income: Field[] = [
  ...(['delivery_type', 'subsidy', 'is_tip', 'tip_percent'] as const),
  ...(['cancel_order', 'is_cancel', 'is_auto_insurance', 'withdraw_types'] as const),
]
const settingFields = [...limits, ...withdrawals, ...income, ...incomeAmounts]

const pick = (from: RiderSettings, fields: readonly Field[]): RiderSettings =>
  Object.fromEntries(fields.filter((field) => field in from).map((field) => [field, from[field]]))

/** A rider with an area or a team has settings of his own. One of the platform has neither, but a `delivery_type`. */
const hasSettings = ({ area_list, team_list, delivery_type }: Deliverer) =>
  !!area_list?.length || !!team_list?.length || !!delivery_type

/** The form for a rider, given the platform's usual settings. */
export function bindingForm(usual: RiderSettings, rider?: Deliverer): BindingForm {
  const isNew = !rider || !hasSettings(rider)
  return { ...pick(isNew ? usual : rider, settingFields), settingsOf: rider?.id, isNew }
}

/** A new rider gets all that the form shows. Another one keeps his settings, but for what was changed here. */
export function sentSettings(form: BindingForm, stored: BindingForm, sections: BindingSections): RiderSettings {
  const shown = [
    ...limits,
    ...(sections.withdrawals ? withdrawals : []),
    ...(sections.income ? [...income, ...(ruleAmounts[form.delivery_type ?? 0] ?? [])] : []),
  ]
  return pick(
    form,
    shown.filter((field) => form.isNew || !isSame(form[field], stored[field])),
  )
}
