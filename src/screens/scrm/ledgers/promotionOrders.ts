/*
 * Defines the states of a commission and the export columns of promotion orders. `tiers` names the
 * fields of the three promoter levels once, and `orderColumns` repeats the same five columns for
 * each of them.
 */
import type { DistributorOrder } from '@/api/DistributionApi'
import { CommissionStatus } from '@/api/codes/scrm'
import { codeTitle, type CodeTable } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'

/**
 * Supplies the title in the export's status column.
 */
export const commissionStatuses: CodeTable = {
  [CommissionStatus.underWay]: { title: '进行中', type: 'info' },
  [CommissionStatus.toPay]: { title: '待发放', type: 'warning' },
  [CommissionStatus.paid]: { title: '已发放', type: 'success' },
  [CommissionStatus.refunded]: { title: '已退款', type: 'danger' },
}

/** The fields of each tier: who earns, the order's commission, and the promoter's. */
export const tiers = [
  { title: '一级', member: 'first_member', order: 'distribute_first', promoter: 'distributor_first_price' },
  { title: '二级', member: 'second_member', order: 'distribute_second', promoter: 'distributor_second_price' },
  { title: '三级', member: 'third_member', order: 'distribute_third', promoter: 'distributor_third_price' },
] as const

/**
 * `feeWord` completes the headings: 佣金 gives 一级订单佣金 and 一级推广员佣金. Three columns, five for each of
 * three tiers and three more make 21. A tier without a promoter leaves the member cells undefined,
 * while missing amounts are written as 0.
 */
export const orderColumns = (feeWord: string): Column<DistributorOrder>[] => [
  ['订单号', 'order_number'],
  ['下单时间', (row) => parseTime(row.order_created_at)],
  ['区域', (row) => row.area?.title],
  ...tiers.flatMap(({ title, member, order, promoter }): Column<DistributorOrder>[] => [
    [`${title}推广员ID`, (row) => row[member]?.id],
    [`${title}推广员`, (row) => row[member]?.user_name],
    [`${title}推广员手机号`, (row) => row[member]?.mobile],
    [`${title}订单${feeWord}`, (row) => amountToCell(row[order] || 0)],
    [`${title}推广员${feeWord}`, (row) => amountToCell(row[promoter] || 0)],
  ]),
  ['平台红包补贴', (row) => amountToCell(row.platform_red_distributor || 0)],
  ['状态', (row) => codeTitle(commissionStatuses, row.status)],
  ['备注', 'remark'],
]
