/*
 * Joins a paged list, its date range, its ticked rows and its export for the screens that show
 * such a ledger. The range is kept apart from the filters: the list gets it in seconds as an extra
 * query, the full export in milliseconds. Both exports share one sheet, whose columns start with
 * the common ones. Reading starts within the call, provided the account has the right.
 */
import { ref, shallowRef } from 'vue'
import type { MemberOwner } from '@/api/MemberApi'
import { daysInSeconds, type DateRange } from '@/core/dateRange'
import { useExport, type Column } from '@/core/export'
import { useList, type ListAnswer, type ListPaging } from '@/core/list'
import type { PermissionCode } from '@/core/permissionCodes'
import type { Reply } from '@/core/request'
import { parseTime } from '@/core/time'
import { elPermission } from '@/store/access'

export interface LedgerRow {
  id: number
  order_number: string
  created_at: number
  remark: string
  user_info?: MemberOwner
}
interface LedgerFilters {
  order_number?: string
}
interface LedgerOptions<Row> {
  /** Inside a member's detail. */
  embedded?: boolean
  /** Without this right nothing is read. */
  needs?: PermissionCode
  /** The export's file name, and its columns after those of the bill and the member. */
  title: string
  columns: Column<Row>[]
  warnAbove?: number
}

/**
 * A row without `user_info`, or with an empty field in it, shows a dash in the sheet.
 */
const firstColumns: Column<LedgerRow>[] = [
  ['账单号', 'order_number'],
  ['操作时间', (row) => parseTime(row.created_at)],
  ['用户ID', (row) => row.user_info?.id || '-'],
  ['昵称', (row) => row.user_info?.user_name || '-'],
  ['真实姓名', (row) => row.user_info?.real_name || '-'],
  ['手机号', (row) => row.user_info?.mobile || '-'],
]

/** What the lists of bills, points and recharges have in common. LedgerTable shows it. */
export function useLedger<Row extends LedgerRow, Filters extends LedgerFilters>(
  fetchPage: (query: ListPaging & Filters) => Reply<ListAnswer<Row>>,
  filters: Filters,
  { embedded = false, needs, title, columns, warnAbove }: LedgerOptions<Row>,
) {
  const range = ref<DateRange | null>(null)
  // Shallow, so the array has to be replaced as a whole: adding to it in place would go unnoticed.
  const ticked = shallowRef<Row[]>([])

  const list = useList(fetchPage, filters, {
    remembered: !embedded,
    rereads: true,
    // A function, so that the range is taken when the query is built and not once at setup.
    extraQuery: () => daysInSeconds(range.value),
  })

  const { exportList, exportingText } = useExport()
  const sheet = { title, columns: [...firstColumns, ...columns] as Column<Row>[] }
  const exportTicked = () => exportList({ ...sheet, rows: ticked.value })
  function exportAll() {
    // Without a range both ends are sent as 0. The names differ from the list's too: a `start_at`
    // of 1700000000 goes out as a `start` of 1700000000000.
    const { start_at = 0, end_at = 0 } = daysInSeconds(range.value)
    const query = { ...list.exportQuery(), start: start_at * 1000, end: end_at * 1000 }
    return exportList({ ...sheet, fetchPage, query, warnAbove })
  }

  // Without the right the list is still returned but not loaded here; `mayRead` tells the caller
  // so. The load isn't awaited, so the ledger is returned before its rows have arrived.
  const mayRead = !needs || elPermission([needs])
  if (mayRead) void list.load()
  return { list, embedded, mayRead, range, ticked, exportTicked, exportAll, exportingText }
}

export type Ledger<Row extends LedgerRow> = ReturnType<typeof useLedger<Row, LedgerFilters>>
