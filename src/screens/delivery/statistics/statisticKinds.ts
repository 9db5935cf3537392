import {
  fetchDeliveryStatistic,
  fetchFloorStatistic,
  fetchTeamStatistic,
  refreshDeliveryStatistic,
  refreshFloorStatistic,
  refreshTeamStatistic,
} from '@/api/DeliveryApi'
import type { DeliveryStatisticRow } from '@/api/records/statistics'
import type { PeriodQuery } from '@/components/statistics/period'
import { amountToCell, type Column } from '@/core/export'
import type { PermissionCode } from '@/core/permissionCodes'

type Row = DeliveryStatisticRow
/** The field of a row that holds whose figures they are. */
export type StatisticSubject = 'team' | 'floor' | 'deliverer'

interface StatisticKind {
  subjectLabel: string
  fetchPage: typeof fetchTeamStatistic
  /** Has the back end recompute a period; `id` is the subject of the row that asked. */
  recompute: (period: PeriodQuery, id?: number) => Promise<unknown>
  recomputeRight?: PermissionCode
  /** The longest period that may be recomputed, in seconds. */
  longestRecompute?: number
  exportTitle: string
  exportColumns: Column<Row>[]
}

export const onSchedulePercent = ({ on_schedule_percent: percent }: Row) => (Number(percent) ? `${percent}%` : '-')

const orderCounts: Column<Row>[] = [
  ['总单量', 'order_num'],
  ['完成单量', 'success_num'],
]
const furtherFigures: Column<Row>[] = [
  ['平台单量', 'delivery_sys'],
  ['商户自配单量', 'delivery_merchant'],
  ['团队单量', 'delivery_team'],
  ['即时单超时数', 'after_num'],
  ['准时率', onSchedulePercent],
  ['准时订单数', 'on_schedule_num'],
  ['平均配送时间', (row) => `${row.evaluate_delivery_time ?? 0}分钟`],
  ['配送里程', (row) => `${row.delivery_km ?? 0}公里`],
  ['取消单量', 'cancel_num'],
  ['预约单量', 'reserve_num'],
  ['预订单早达数', 'before_reserve_num'],
  ['预订单超时数', 'after_reserve_num'],
]

export const statisticKinds: Record<StatisticSubject, StatisticKind> = {
  team: {
    subjectLabel: '团队信息',
    fetchPage: fetchTeamStatistic,
    // The back end recomputes all teams at once.
    recompute: (period) => refreshTeamStatistic(period),
    recomputeRight: 'RefreshTeamStatistic',
    exportTitle: '团队统计',
    exportColumns: [['团队名称', ({ team }) => team?.title ?? '-'], ...orderCounts, ...furtherFigures],
  },
  floor: {
    subjectLabel: '楼宇信息',
    fetchPage: fetchFloorStatistic,
    recompute: (period, floor_id) => refreshFloorStatistic({ ...period, floor_id }),
    recomputeRight: 'RefreshFloorStatistic',
    exportTitle: '楼宇统计',
    exportColumns: [['楼宇名称', ({ floor }) => floor?.title ?? '-'], ...orderCounts, ...furtherFigures],
  },
  deliverer: {
    subjectLabel: '配送员信息',
    fetchPage: fetchDeliveryStatistic,
    recompute: (period, did) => refreshDeliveryStatistic({ ...period, did }),
    longestRecompute: 30 * 86400,
    exportTitle: '配送员账单',
    exportColumns: [
      ['配送员ID', ({ deliverer }) => deliverer?.id ?? '-'],
      ['配送员姓名', ({ deliverer }) => deliverer?.names ?? '-'],
      ['配送员手机号', ({ deliverer }) => deliverer?.mobile ?? '-'],
      ...orderCounts,
      ['配送员收入', ({ fee }) => amountToCell(fee)],
      ...furtherFigures,
    ],
  },
}
