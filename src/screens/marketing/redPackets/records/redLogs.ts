import type { RedPacketLog } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { codeEntry, codeTitle, type CodeEntry, type CodeTable } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'

const used = 2
const revoked = 6
export const logStatuses: CodeTable = {
  0: { title: '不限' },
  1: { title: '待使用', type: 'success' },
  [used]: { title: '已使用', type: 'danger' },
  3: { title: '已过期', type: 'danger' },
  5: { title: '支付中', type: 'warning' },
  [revoked]: { title: '已撤销', type: 'warning' },
}
export const isRevocable = ({ status }: RedPacketLog) => status !== used && status !== revoked

/** `openedAt` is when the list opened, in Unix seconds. */
export function logStatus({ status, end_at }: Pick<RedPacketLog, 'status' | 'end_at'>, openedAt: number): CodeEntry {
  const known = status ? codeEntry(logStatuses, status) : undefined
  return known ?? (end_at < openedAt ? { title: '已结束', type: 'warning' } : { title: '进行中', type: 'info' })
}

const claimed = 2
const fromPackage = 14
export const dispatchKinds: CodeTable = {
  0: { title: '系统发放' },
  1: { title: '系统发放' },
  [claimed]: { title: '用户领取' },
  9: { title: '充值返红包 ' },
  10: { title: '订单返红包' },
  13: { title: '抖音兑换' },
  [fromPackage]: { title: '券包' },
}
export const dispatchText = ({ is_sys, sys_type }: RedPacketLog) =>
  codeTitle(dispatchKinds, is_sys === Flag.on ? sys_type : claimed)

export function dispatchQuery(kind: number | undefined) {
  if (kind === fromPackage) return { is_combo: 1 }
  return kind && kind !== claimed ? { is_sys: 1, sys_type: kind } : {}
}

const timeCell = (time: number) => (time > 0 ? parseTime(time) : '')
export const exportColumns = (openedAt: number): Column<RedPacketLog>[] => [
  ['用户ID', ({ member }) => (member ? member.id : '-')],
  ['用户昵称', ({ member }) => (member ? member.user_name : '-')],
  ['手机号', ({ member }) => (member ? member.mobile : '-')],
  ['红包ID', 'id'],
  ['红包名称', 'title'],
  ['红包金额', ({ money }) => amountToCell(money)],
  ['领取方式', dispatchText],
  ['使用状态', (log) => logStatus(log, openedAt).title],
  ['订单号', 'order_number'],
  ['领取时间', ({ created_at }) => timeCell(created_at)],
  ['过期时间', ({ use_end_at }) => timeCell(use_end_at)],
  ['使用时间', ({ use_at }) => timeCell(use_at)],
  ['邀请人ID', ({ inviter }) => (inviter ? inviter.id : '-')],
  ['邀请人昵称', ({ inviter }) => (inviter ? inviter.user_name : '-')],
  ['邀请人电话', ({ inviter }) => (inviter ? inviter.mobile : '-')],
]
