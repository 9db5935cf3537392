import type { Deliverer, DelivererBinding } from '@/api/DeliveryApi'
import { isSame } from '@/core/merge'
import { incomeAmounts, incomeInputs, withIncomeRule, type RiderSettings } from '../settings/riderSettings'

export interface BindingForm extends RiderSettings, Partial<DelivererBinding> {
  /** Whose settings are shown: those of this rider, or while nobody is chosen the usual ones. */
  settingsOf?: number
  /** His own settings couldn't be read: what is shown in their place isn't known to be his. */
  isUnread?: boolean
}

const settingFields = [
  ...(['match_limit', 'now_limit', 'transfer_times', 'weights_limit'] as const),
  ...(['withdraw_min', 'withdraw_percent', 'withdraw_fee_min', 'withdraw_fee_max', 'withdraw_max'] as const),
  ...(['delivery_type', 'subsidy', 'is_tip', 'tip_percent', 'withdraw_types'] as const),
  ...(['cancel_order', 'is_cancel', 'is_auto_insurance', 'device_mode'] as const),
  ...incomeAmounts,
]

const pick = (from: RiderSettings, fields: readonly (keyof RiderSettings)[]): RiderSettings =>
  Object.fromEntries(fields.filter((field) => field in from).map((field) => [field, from[field]]))

/** The amounts of his income rule. */
const payOf = (rider: Deliverer) =>
  (incomeInputs[withIncomeRule(rider).delivery_type] ?? []).flatMap(({ field }) => rider[field] ?? [])

/** A new account, or one that was only put into an area, names a rule but no pay. An agreed pay may be 0. */
function hasSettings(rider: Deliverer) {
  const isEmployed = !!rider.area_list?.length || !!rider.team_list?.length
  return isEmployed ? payOf(rider).length > 0 : payOf(rider).some(Number)
}

/** The form for the chosen rider, if any: his own settings, or the platform's usual ones. */
export function bindingForm(usual: RiderSettings, id?: number, rider?: Deliverer): BindingForm {
  const settings = rider && hasSettings(rider) ? rider : usual
  return { ...pick(settings, settingFields), settingsOf: id, isUnread: !!id && !rider }
}

/** A rider is bound with all settings, also those that the form doesn't show. Unread ones stay, but for what was changed. */
export const sentSettings = (form: BindingForm, stored: BindingForm): RiderSettings =>
  pick(
    form,
    settingFields.filter((field) => !form.isUnread || !isSame(form[field], stored[field])),
  )
