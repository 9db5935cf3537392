import { deepClone } from '@/core/tools'

export type PresetList = 'bargainPrice' | 'redPacket' | 'luckyDraw' | 'combo'
export type ActivityPreset<Form = object> = Partial<Form> & { presetsTitle: string; types?: number }

/** The dates, identity and state of the activity that a preset was made from. A new activity must not inherit them. */
const ownFields = ['start_at', 'end_at', 'use_start_at', 'use_end_at', 'id', 'status', 'merchant_id', 'merchant']
const ownComboFields = ['tt_id', 'ks_id', 'red_id', 'set_meal']

export function toPreset(form: object, presetsTitle: string, list: PresetList): ActivityPreset {
  const preset: ActivityPreset & { prizes?: { id?: number }[] } = { ...deepClone(form), presetsTitle }
  for (const field of [...ownFields, ...(list === 'combo' ? ownComboFields : [])]) Reflect.deleteProperty(preset, field)
  for (const prize of preset.prizes ?? []) delete prize.id
  return preset
}

/** The form with the preset's fields laid over it. */
export const withPreset = <Form extends object>(form: Form, { presetsTitle: _, ...fields }: ActivityPreset): Form => ({
  ...form,
  ...fields,
})
