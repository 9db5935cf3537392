import type { RedPacket } from '@/api/MarketingApi'
import { ActivityType } from '@/api/codes/marketing'
import {
  loadedLimitSwitch,
  loadedPacket,
  newPacket,
  unlimited,
  withLimitSwitch,
  withThreshold,
  type PacketForm,
} from './editor/packetForm'
import { memberStyle } from './editor/packetStyles'

// The red packets of super members: the platform's two, and a shop's upgrade of the first.

const defaultDays = 30
export const validityTip = `领取后多少天内可用，不填默认${defaultDays}天。`

const newMemberPacket = (types: number): PacketForm => ({ ...newPacket(types, memberStyle), limit_types: unlimited })

export const newOrderPacket = (types = ActivityType.memberPacket): PacketForm => ({
  ...newMemberPacket(types),
  is_vip: 1,
  tag: '超级会员',
})

export function newDeliveryPacket(types = ActivityType.memberDeliveryPacket): PacketForm {
  const { scene: _, values, ...packet } = newMemberPacket(types)
  return { ...packet, is_vip: 1, values: { ...values, fixed_money: 0 } }
}

export function newUpgradePacket(types = ActivityType.memberUpgradePacket): PacketForm {
  const { is_join: _, is_merchant: __, goods_share: ___, ...packet } = newMemberPacket(types)
  return { ...packet, status: 1, tag: '会员商户红包' }
}

export const loadedMemberPacket = (stored: PacketForm) => loadedLimitSwitch(loadedPacket(stored))

export const deliveryPacketBody = (form: PacketForm) => withThreshold(withLimitSwitch(form))

export const orderPacketBody = (form: PacketForm) =>
  deliveryPacketBody({ ...form, values: { ...form.values, use_num: form.values.use_num || defaultDays } })

export const allScenes = [1, 2, 3, 4, 5]

/** A shop can upgrade the platform's packet only where that one applies. */
export const lockedScenes = (platformPacket: Pick<RedPacket, 'scene'> | null | undefined) =>
  platformPacket ? allScenes.filter((scene) => !platformPacket.scene?.includes(scene)) : []

/** A new upgrade starts without what the platform's packet doesn't cover. */
export const startingScenes = (platformPacket: Pick<RedPacket, 'scene'> | null | undefined) =>
  newUpgradePacket().scene!.filter((scene) => !lockedScenes(platformPacket).includes(scene))
