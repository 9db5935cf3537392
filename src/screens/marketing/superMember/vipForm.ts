/*
 * Holds a VIP activity and its packs as one form. It starts from newVip or loadedVip; packs come
 * from blankPack or packOf and can be turned by upgrade; vipProblem judges them and vipBody makes
 * the request. `packs` and `hasPacks` exist only in the form and leave it as `add_items`, or not
 * at all while no packs are bound.
 */
import type { RedPacket, VipActivity, VipAddItem } from '@/api/MarketingApi'
import { deepClone } from '@/core/tools'
import { emptyWhereUsual, filledWithUsual } from '../packages/ownPrices'
import { memberStyle } from '../redPackets/editor/packetStyles'

export type VipForm = Omit<Partial<VipActivity>, 'add_items'> & {
  limit_types: number
  packs: VipAddItem[]
  /** False while "不绑定" hides the packs, which are then not sent. */
  hasPacks: boolean
}

export const maxPacks = 10

/** The back end expects these in a new record, although no control changes them. */
const fixedFields = {
  add_price: 0,
  values: { money: 0, requirement_money: 0 },
  types: 4,
  requirement: 1,
  select: 2,
  is_show: 1,
}

export const newVip = (): VipForm => ({
  ...fixedFields,
  order_activity_id: 0,
  delivery_activity_id: 0,
  limit_types: 0,
  status: 1,
  packs: [],
  hasPacks: false,
})

/**
 * An id of 0 or undefined names no packet, so two missing ones don't match: 8 and 8 do, 0 and 0
 * don't.
 */
const isPacket = (id: number | undefined, boundId: number | undefined) => !!id && id === boundId

/**
 * loadedVip empties these and vipBody fills them again, so both have to work from the same list.
 */
const ownPrices: ('new_user_price' | 'first_price' | 'old_price')[] = ['new_user_price', 'first_price', 'old_price']

/** A list's rows have their amounts under `vip_order`, a read record under `values`. */
function withValues<Packet extends Partial<RedPacket>>(packet: Packet): Packet {
  // A packet that has `values` comes back as the same object; otherwise a new one is made, without
  // `vip_order`.
  if (packet.values) return packet
  const { vip_order, ...others } = packet
  return { ...others, values: vip_order } as Packet
}

/**
 * `limit_types` isn't taken from the record but derived: a `limit_times` of 3 gives 2, while 0 or
 * a missing one gives 1. An empty `add_items` still counts as bound packs, null doesn't.
 */
export const loadedVip = ({ add_items, ...stored }: VipActivity): VipForm => ({
  ...emptyWhereUsual(stored, ownPrices),
  limit_types: (stored.limit_times ?? 0) > 0 ? 2 : 1,
  packs: (add_items ?? []).map((pack) => ({
    ...pack,
    ...(pack.add_activity && { add_activity: withValues(pack.add_activity) }),
    update: isPacket(pack.add_activity_id, stored.order_activity_id),
  })),
  hasPacks: !!add_items,
})

const packTerms = { pay_price: 0, add_price: 0, add_activity_num: 0, add_num_limit: 1 }

export const blankPack = (byAgent: boolean): VipAddItem => ({
  ...packTerms,
  title: '',
  fixed_money: 0,
  platform_subsidy: 0,
  agent_subsidy: byAgent ? 100 : 0,
  add_activity: { values: { ...memberStyle, requirement_money: 0, show_desc: true } },
})

/**
 * The packet is cloned, so that editing the pack doesn't change the row it was picked from. Its
 * amount is repeated on the pack itself, where vipProblem looks for it; a missing one becomes 0.
 */
const handsOut = (packet: Partial<RedPacket>) => {
  const add_activity = withValues(deepClone(packet))
  return { add_activity_id: packet.id, add_activity, fixed_money: add_activity.values?.fixed_money ?? 0 }
}

export const packOf = (packet: Partial<RedPacket>, boundId: number | undefined): VipAddItem => ({
  ...packTerms,
  ...handsOut(packet),
  title: packet.title ?? '',
  update: isPacket(packet.id, boundId),
  platform_subsidy: packet.platform_subsidy,
  agent_subsidy: packet.agent_subsidy,
})

/** Makes the pack an upgrade of the member red packet. */
export const upgrade = (pack: VipAddItem, memberPacket: Partial<RedPacket>) =>
  Object.assign(pack, handsOut(memberPacket), { update: true })

/**
 * Each of the three must be a number other than 0, so a pack straight from `packTerms` fails until
 * its price and number are filled in. Packs that are hidden aren't judged, since they aren't sent.
 */
export function vipProblem({ hasPacks, packs }: VipForm) {
  const isIncomplete = (pack: VipAddItem) => ![pack.add_price, pack.add_activity_num, pack.fixed_money].every(Number)
  return hasPacks && packs.some(isIncomplete) ? '请检查加量包数据是否填写正确' : undefined
}

/**
 * The 100 is spread after the form and so replaces what was typed. The packs are passed on as the
 * same objects, not as copies.
 */
export const vipBody = ({ packs, hasPacks, ...form }: VipForm, isPlatformScope: boolean) =>
  ({
    ...filledWithUsual(form, ownPrices),
    ...(isPlatformScope && { platform_percent: 100 }),
    ...(hasPacks && { add_items: packs }),
  }) as VipActivity
