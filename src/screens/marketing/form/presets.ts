import { deepClone } from '@/core/tools'

export type PresetList = 'bargainPrice' | 'redPacket' | 'luckyDraw' | 'combo'
export type ActivityPreset<Form = object> = Partial<Form> & {
  presetsTitle: string
  types?: number
  /** The shop or area in which it was saved. */
  presetsOwner?: string
}

/** The dates, identity and state of the activity that a preset was made from. A new activity must not inherit them. */
const ownFields = ['start_at', 'end_at', 'use_start_at', 'use_end_at', 'id', 'status', 'merchant_id', 'merchant']
const ownComboFields = ['tt_id', 'ks_id', 'red_id', 'set_meal']

export function toPreset(form: object, presetsTitle: string, list: PresetList): ActivityPreset {
  const preset: ActivityPreset & { prizes?: { id?: number }[] } = { ...deepClone(form), presetsTitle }
  for (const field of [...ownFields, ...(list === 'combo' ? ownComboFields : [])]) Reflect.deleteProperty(preset, field)
  for (const prize of preset.prizes ?? []) delete prize.id
  return preset
}

interface Linked {
  red_id?: number
  values?: string | { boost_red_id?: number }
  prizes?: { prize_id?: number; red_id?: number; red?: object }[]
}

/** A preset for this shop or area. From another one it leaves the red packets behind: that one would pay for them. */
export function ownPreset<Preset extends object>(
  preset: ActivityPreset<Preset>,
  owner: string,
): ActivityPreset<Preset> {
  const { presetsOwner = owner, ...own } = preset
  if (presetsOwner === owner) return own as ActivityPreset<Preset>
  const { red_id, values, prizes } = own as Linked
  return {
    ...(own as ActivityPreset<Preset>),
    ...(red_id && { red_id: 0 }),
    ...(typeof values === 'object' && { values: { ...values, boost_red_id: 0 } }),
    ...(prizes && { prizes: prizes.map((prize) => ({ ...prize, prize_id: 0, red_id: 0, red: {} })) }),
  }
}

/** The form with the preset's fields laid over it. */
export const withPreset = <Form extends object>(form: Form, { presetsTitle: _, ...fields }: ActivityPreset): Form => ({
  ...form,
  ...fields,
})
