/*
 * Holds the rules for a merchant's settlement records: the period to query, the order of the rows
 * and the columns of the export. `settlePeriod` turns a chosen range, or none, into seconds, and
 * `periodProblem` judges such a period against today's midnight. The columns take their titles for
 * the status from `settleStates`.
 */
import type { SuixingSettlement } from '@/api/MerchantApi'
import { codeTitle, type CodeTable } from '@/core/codeTable'
import { startOfDay, type DateRange } from '@/core/dateRange'
import { amountToCell, type Column } from '@/core/export'

export const settleStates: CodeTable = {
  '00': { title: '初始化', type: 'info' },
  '01': { title: '结算失败', type: 'danger' },
  '02': { title: '代付款', type: 'warning' },
  '03': { title: '已撤销', type: 'info' },
  '04': { title: '延迟付款', type: 'warning' },
  '05': { title: '扣款失败', type: 'danger' },
  '06': { title: '付款中', type: 'primary' },
  '07': { title: '付款失败', type: 'danger' },
  '08': { title: '付款成功', type: 'success' },
  '09': { title: '审批撤销失败', type: 'danger' },
  '10': { title: '银行退票成功', type: 'warning' },
}

const day = 86400
const longestSpan = 30 * day
const furthestBack = 180 * day
const seconds = (milliseconds: number) => Math.floor(Number(milliseconds) / 1000)

/** In Unix seconds. Without a range: the thirty days before today. */
export function settlePeriod(range: DateRange | null | undefined) {
  // Both ends are midnights: the start lies 30 days back and the end one day back. That is a span
  // of 29 days, within `longestSpan`.
  const midnight = seconds(startOfDay())
  return range
    ? { start: seconds(range[0]), end: seconds(range[1]) }
    : { start: midnight - longestSpan, end: midnight - day }
}

/**
 * The span is tested before the age, so a period that breaks both rules gets the message about the
 * span. Exactly 30 days and exactly 180 days still pass.
 */
export function periodProblem({ start, end }: { start: number; end: number }) {
  if (end - start > longestSpan) return '时间跨度不可超过30天'
  if (seconds(startOfDay()) - start > furthestBack) return '不可查询180天以前的结算记录'
}

/**
 * Sorts a copy, because `sort` would reorder the caller's array in place.
 */
export const newestFirst = (rows: SuixingSettlement[]) =>
  [...rows].sort((one, other) => Number.parseInt(other.time) - Number.parseInt(one.time))

/** `time` begins with the date as eight digits. */
export const settleDate = ({ time }: SuixingSettlement) => String(time ?? '').slice(0, 8)

export const settlementColumns: Column<SuixingSettlement>[] = [
  ['结算日期', settleDate],
  ['结算状态', ({ status }) => codeTitle(settleStates, status)],
  ['流水号', 'serial_no'],
  ['结算金额', ({ amount }) => amountToCell(amount)],
  ['结算银行', 'bank_name'],
  ['结算户名', 'account'],
  ['结算户号', 'bank_no'],
  ['附言信息', 'purpose'],
  ['交易手续费', ({ rec_fee }) => amountToCell(rec_fee)],
  ['备注说明', 'reason'],
]
