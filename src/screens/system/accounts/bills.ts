/*
 * Loads the bills of abilities one page at a time and describes how they are shown and exported.
 * `isSum` runs through the helpers: it tells rows that sum up a period from single bills, and
 * decides the time format, the title of the first amount and which columns exist. The code tables
 * turn the numbers in a row into titles.
 */
import { fetchAbilityStatistics, type AbilityBill, type AbilityBillQuery } from '@/api/ModApi'
import { codeTitle } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { rowsIn, type ListPaging } from '@/core/list'
import { parseTime } from '@/core/time'
import { abilityKinds } from './abilityKinds'
import { abilityBillTypes, billSources } from './billCodes'

/** Bills have no id of their own. */
export type BillRow = AbilityBill & { key: string }

/** The back end answers with a page, or with a bare list of all rows. */
export async function fetchBills(query: AbilityBillQuery & ListPaging) {
  const answer = await fetchAbilityStatistics(query)
  const { page, limit } = query
  // Both kinds of answer become one array. The total is the answer's own where it has one, and
  // otherwise the number of rows received.
  const all = Array.isArray(answer) ? answer : rowsIn(answer)
  // More rows than the limit means that the list came whole, so the page is cut out here: page 3
  // with a limit of 20 takes the indexes 40 to 59.
  const rows = all.length > limit ? all.slice((page - 1) * limit, page * limit) : all
  return {
    items: rows.map((row, index): BillRow => ({ ...row, key: `${page}-${index}` })),
    total: (!Array.isArray(answer) && answer?.total) || all.length,
  }
}

/**
 * An empty name is passed over like a missing one, which `??` would not do.
 */
export const partyName = ({ item }: AbilityBill) =>
  item?.title || item?.names || item?.nick_name || item?.nickname || item?.real_name

export const timeFormat = (isSum: boolean) => (isSum ? '{y}-{m}-{d}' : '{y}-{m}-{d} {h}:{i}:{s}')

export const amountColumns = (isSum: boolean) =>
  [
    [isSum ? '总收入' : '发生额', 'balance'],
    ['平台收入', 'platform_balance'],
    ['代理收入', 'agent_balance'],
  ] as const

export function exportColumns(isSum: boolean): Column<BillRow>[] {
  // Gives nothing for sums, so the neighbouring columns close up and keep their order.
  const ofSingleBills = (...columns: Column<BillRow>[]) => (isSum ? [] : columns)
  return [
    ['账期', (row) => parseTime(row.analysis_at, timeFormat(isSum))],
    ['账户ID', (row) => row.account_id || '-'],
    ...ofSingleBills(
      ['来源信息', (row) => partyName(row) || row.user_id || '-'],
      ['来源', (row) => codeTitle(billSources, row.source)],
    ),
    ['能力', (row) => codeTitle(abilityKinds, row.aid)],
    ['区域ID', (row) => row.area_id || '-'],
    ['区域名称', (row) => row.area?.title || '-'],
    ...ofSingleBills(['账单类型', (row) => codeTitle(abilityBillTypes, row.types)]),
    ...amountColumns(isSum).map(([title, field]): Column<BillRow> => [title, (row) => amountToCell(row[field] || 0)]),
    ['订单数', (row) => row.num || '-'],
  ]
}
