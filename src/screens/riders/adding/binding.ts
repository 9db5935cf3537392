import type { Deliverer, DelivererBinding } from '@/api/DeliveryApi'
import { isSame } from '@/core/merge'
import { incomeAmounts, type RiderSettings } from '../settings/riderSettings'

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

/** A rider with an area or a team has settings of his own. One of the platform has neither, but a `delivery_type`. */
const hasSettings = ({ area_list, team_list, delivery_type }: Deliverer) =>
  !!area_list?.length || !!team_list?.length || !!delivery_type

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
