import { NotifyKind } from '@/api/codes/settings'
import type { NotifyChannelConfig, NotifySetting } from '@/api/records/takeoutSettings'
import type { RecordProblem } from '@/core/record'
import { templateProblem } from '@/screens/marketing/shared/notice'
import { storedObject } from '../general/storedObject'

const SettingType = { reminders: 1, orderEvents: 2, deliveryKinds: 5, withoutAreas: 8 } as const

/** The NotifyScene codes of order events; those of delivery kinds are `deliveryScenes`. */
export const orderScenes = {
  StatusDef: '报备动态',
  MemberPay: '支付成功',
  MerchantAccept: '商户接单',
  MerchantFinish: '准备就绪/配送中',
  DeliveryFinish: '配送完成',
  MemberPayIng: '支付超时',
  OrderCancel: '超时取消',
  MemberCancel: '用户取消',
  MerchantCancel: '商户取消',
}

export interface ChannelValues {
  /** None means every scene. */
  action_type: string[]
  /** Replaces the template, by area id. An empty text means that the area is not notified. */
  area?: Record<string, string>
  to_mp?: boolean
  appid?: string
  path?: string
}
export type EditedChannel = Omit<NotifyChannelConfig, 'values'> & { values: ChannelValues }
export type EditedSetting = Omit<NotifySetting, 'config_list'> & { config_list: EditedChannel[] }

/** Which fields a channel of this kind has in a setting of this type. */
export function channelFields(settingType: number, kind: number) {
  const isTemplate = kind === NotifyKind.template
  const followsTemplate = kind === NotifyKind.sms || kind === NotifyKind.voice || kind === NotifyKind.other
  const isWebhook = kind === NotifyKind.webhook
  return {
    plays: kind === NotifyKind.voice,
    repeats: isTemplate && settingType === SettingType.reminders,
    condition: followsTemplate && settingType === SettingType.reminders,
    miniProgram: isTemplate,
    orderScenes: isTemplate && settingType === SettingType.orderEvents,
    webhook: isWebhook,
    deliveryScenes: (followsTemplate || isWebhook) && settingType === SettingType.deliveryKinds,
    areas: (followsTemplate || isWebhook) && settingType !== SettingType.withoutAreas,
  }
}

export const settingForm = (stored: NotifySetting): EditedSetting => ({
  ...stored,
  config_list: (stored.config_list ?? []).map((channel) => {
    const values = storedObject<Partial<ChannelValues>>(channel.values)
    return { ...channel, values: { ...values, action_type: values.action_type ?? [] } }
  }),
})

export const settingBody = (form: EditedSetting): NotifySetting => ({
  ...form,
  config_list: form.config_list.map((channel) => ({ ...channel, values: JSON.stringify(channel.values) })),
})

/** Channels that are switched off count too. */
export const settingProblem = ({ config_list }: EditedSetting): RecordProblem | undefined =>
  templateProblem(
    ...config_list.flatMap(({ template_id, values }) => [template_id, ...Object.values(values.area ?? {})]),
  )
