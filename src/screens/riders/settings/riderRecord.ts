import type { Deliverer } from '@/api/DeliveryApi'
import { RiderNotifyMode } from '@/api/codes/rider'
import { readJson } from '@/core/storedJson'

/** The back end masks the number; sending the mask back would overwrite it. */
export function withoutMaskedIdCard<Rider extends Pick<Deliverer, 'id_card'>>(rider: Rider): Rider {
  const copy = { ...rider }
  if (copy.id_card?.includes('*')) delete copy.id_card
  return copy
}

/** A `device_info` up to this length is a bare serial number, not JSON. */
const serialLength = 32

/** What the bound device says of itself, as pairs of name and value. */
export function deviceDetails({ device, device_info }: Pick<Deliverer, 'device' | 'device_info'>): [string, string][] {
  if (!device || !device_info || device_info.length <= serialLength) return []
  const details = Object.entries(readJson<Record<string, unknown>>(() => device_info, {}))
  return details.flatMap(([name, value]) => (typeof value === 'object' ? [] : [[name, `${value}`]]))
}

const allAccounts = '*'

/** The mode isn't stored: it follows from `notify_app_id`. */
export const notifyModeOf = (appId: string | undefined) =>
  appId === allAccounts ? RiderNotifyMode.all : RiderNotifyMode.named

export function notifyAppIdFor(mode: number | undefined, appId: string | undefined) {
  if (mode === RiderNotifyMode.all) return allAccounts
  return appId === allAccounts ? '' : appId
}
