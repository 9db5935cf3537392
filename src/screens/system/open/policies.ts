/*
 * Names the state of an insurance policy from its status number and lays out the policy export,
 * which shows that same state as text.
 */
import type { InsurancePolicy } from '@/api/OpenApi'
import type { CodeEntry } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'

export const insured = 9
const lastRefusal = 12

/**
 * A missing status counts as 0 and is pending like 1 to 8. 9 is insured, 10 to 12 are refused, and
 * a higher number has no entry, which the export shows as '-'.
 */
export function policyState({ status }: InsurancePolicy): CodeEntry | undefined {
  if ((status || 0) < insured) return { title: '待生效', type: 'info' }
  if (status === insured) return { title: '承保成功', type: 'success' }
  return status <= lastRefusal ? { title: '承保失败', type: 'danger' } : undefined
}

/** A policy that isn't in force may have no times yet. */
const coverOf = ({ insuranceStartAt: start, insuranceEndAt: end }: InsurancePolicy) =>
  start ? `${parseTime(start)} 至 ${parseTime(end)}` : '-'

/**
 * Empty text becomes '-' too, because `||` is used rather than `??`.
 */
export const exportColumns: Column<InsurancePolicy>[] = [
  ['关联订单号', (row) => row.orderNumber || '-'],
  ['平台订单号', (row) => row.transactionId || '-'],
  ['保险单号', (row) => row.insuranceId || '-'],
  ['保险服务费', (row) => amountToCell(row.price) || '-'],
  ['承保状态', (row) => policyState(row)?.title ?? '-'],
  ['保单下载链接', (row) => row.insuranceRemark || '-'],
  ['真实姓名', (row) => row.realName || '-'],
  ['身份证号', (row) => row.idCard || '-'],
  ['下单时间', (row) => parseTime(row.createdAt)],
  ['保单时间', coverOf],
]
