/*
 * Turns a log row of who did what into readable text. Three code tables name the operator's
 * source, the type and the level. A row can carry a member, an admin or a clerk, from which the
 * cell for the screen and the columns for the export each pick one person.
 */
import type { OperateLog } from '@/api/AdminApi'
import { OperationLevel, OperationType, OperatorType } from '@/api/codes/system'
import { codeTitle, type CodeTable } from '@/core/codeTable'
import type { Column } from '@/core/export'
import { parseTime } from '@/core/time'

export const operatorTypes: CodeTable = {
  [OperatorType.merchant]: { title: '商户' },
  [OperatorType.system]: { title: '系统' },
  [OperatorType.agent]: { title: '代理' },
}
export const operationTypes: CodeTable = {
  [OperationType.system]: { title: '系统管理', type: 'primary' },
  [OperationType.merchant]: { title: '商户管理', type: 'primary' },
  [OperationType.member]: { title: '用户记录', type: 'primary' },
}
export const operationLevels: CodeTable = {
  [OperationLevel.ordinary]: { title: '普通', type: 'info' },
  [OperationLevel.warning]: { title: '警告', type: 'warning' },
  [OperationLevel.urgent]: { title: '紧急', type: 'danger' },
}

export const keywordKinds = [
  { name: '商户名称', keyword: 'merchant_title' },
  { name: '商户ID', keyword: 'merchant_id' },
  { name: '店员ID', keyword: 'clerk_id' },
  { name: 'IP地址', keyword: 'ip' },
  { name: '操作详细', keyword: 'keyword' },
] as const

/** The properties of the PersonCell that shows who acted. */
export function operatorCell({ member, admin, clerk }: OperateLog) {
  // The order of these tests decides who is shown when a row carries several people: member, then
  // admin, then clerk.
  if (member) {
    const facts = [
      ['ID', member.id],
      ['昵称', member.user_name],
      ['真实姓名', member.real_name],
    ] as const
    return { person: member, name: member.user_name, card: '用户信息', facts }
  }
  if (admin) return { person: admin, name: admin.names, card: '管理员信息' }
  // With nobody on the row the cell gets no properties at all.
  if (!clerk) return {}
  const facts = [
    ['ID', clerk.id],
    ['真实姓名', clerk.names],
  ] as const
  return { person: clerk, name: clerk.nick_name, card: '店员信息', facts }
}

/**
 * The empty object at the end lets the columns read `id`, `names` and `mobile` without a check;
 * the values are then undefined and become '-'.
 */
const operatorOf = ({ admin, member, clerk }: OperateLog): { id?: number; names?: string; mobile?: string } =>
  admin ?? member ?? clerk ?? {}

/**
 * A column takes its value from a function of the row or, like the last one, from the field it
 * names.
 */
export const exportColumns: Column<OperateLog>[] = [
  ['操作时间', (row) => parseTime(row.created_at)],
  ['操作人来源', (row) => codeTitle(operatorTypes, row.operator_type)],
  ['操作人ID', (row) => operatorOf(row).id || '-'],
  ['操作人姓名', (row) => operatorOf(row).names || '-'],
  ['手机号', (row) => operatorOf(row).mobile || '-'],
  ['操作类型', (row) => codeTitle(operationTypes, row.operate_type)],
  ['操作等级', (row) => codeTitle(operationLevels, row.level)],
  ['备注', 'remark'],
]
