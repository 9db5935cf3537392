/*
 * Words the log of handed-out red packets for the table, its filters and the export. The code
 * tables serve as filter choices and as labels, and `exportColumns` reuses `dispatchText` and
 * `logStatus`, so a change of wording there reaches the exported sheet too.
 */
import type { RedPacketLog } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { HeldPacketStatus, PacketOrigin } from '@/api/codes/marketing'
import { codeEntry, codeTitle, type CodeEntry, type CodeTable } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'

export const logStatuses: CodeTable = {
  0: { title: '不限' },
  [HeldPacketStatus.unused]: { title: '待使用', type: 'success' },
  [HeldPacketStatus.used]: { title: '已使用', type: 'danger' },
  [HeldPacketStatus.expired]: { title: '已过期', type: 'danger' },
  [HeldPacketStatus.paying]: { title: '支付中', type: 'warning' },
  [HeldPacketStatus.revoked]: { title: '已撤销', type: 'warning' },
}
/**
 * Expired packets and those being paid with still count as revocable.
 */
export const isRevocable = ({ status }: RedPacketLog) =>
  status !== HeldPacketStatus.used && status !== HeldPacketStatus.revoked

/** `now` is in Unix seconds. */
export function logStatus({ status, end_at }: Pick<RedPacketLog, 'status' | 'end_at'>, now: number): CodeEntry {
  // Status 0 skips the table, since entry 0 there is the filter's "不限" and not a state.
  const known = status ? codeEntry(logStatuses, status) : undefined
  // With `now` at 100, an `end_at` of 99 reads 已结束, while 100 still reads 进行中.
  return known ?? (end_at < now ? { title: '已结束', type: 'warning' } : { title: '进行中', type: 'info' })
}

/** Not a `PacketOrigin`: such a packet has none. */
const claimed = 2
export const dispatchKinds: CodeTable = {
  0: { title: '系统发放' },
  [PacketOrigin.byHand]: { title: '系统发放' },
  [claimed]: { title: '用户领取' },
  [PacketOrigin.recharge]: { title: '充值返红包 ' },
  [PacketOrigin.order]: { title: '订单返红包' },
  [PacketOrigin.douyin]: { title: '抖音兑换' },
  [PacketOrigin.package]: { title: '券包' },
}
/**
 * `sys_type` is read only when `is_sys` is on; otherwise the packet counts as claimed, whatever
 * `sys_type` holds.
 */
export const dispatchText = ({ is_sys, sys_type }: RedPacketLog) =>
  codeTitle(dispatchKinds, is_sys === Flag.on ? sys_type : claimed)

export function dispatchQuery(kind: number | undefined) {
  // Packages are asked for by a flag of their own, not by `sys_type`.
  if (kind === PacketOrigin.package) return { is_combo: 1 }
  return kind && kind !== claimed ? { is_sys: 1, sys_type: kind } : {}
}

/**
 * A time of 0 means it hasn't happened; the cell stays empty instead of showing a date in 1970.
 */
const timeCell = (time: number) => (time > 0 ? parseTime(time) : '')
/**
 * Taking `now` once judges all rows of an export at the same moment.
 */
export const exportColumns = (now: number): Column<RedPacketLog>[] => [
  ['用户ID', ({ member }) => (member ? member.id : '-')],
  ['用户昵称', ({ member }) => (member ? member.user_name : '-')],
  ['手机号', ({ member }) => (member ? member.mobile : '-')],
  ['红包ID', 'id'],
  ['红包名称', 'title'],
  ['红包金额', ({ money }) => amountToCell(money)],
  ['领取方式', dispatchText],
  ['使用状态', (log) => logStatus(log, now).title],
  ['订单号', 'order_number'],
  ['领取时间', ({ created_at }) => timeCell(created_at)],
  ['过期时间', ({ use_end_at }) => timeCell(use_end_at)],
  ['使用时间', ({ use_at }) => timeCell(use_at)],
  ['邀请人ID', ({ inviter }) => (inviter ? inviter.id : '-')],
  ['邀请人昵称', ({ inviter }) => (inviter ? inviter.user_name : '-')],
  ['邀请人电话', ({ inviter }) => (inviter ? inviter.mobile : '-')],
]
