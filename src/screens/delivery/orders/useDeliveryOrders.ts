/*
 * Runs the delivery order list for a screen: it gathers keyword, period, chosen values and scope
 * into one query, loads the rows, refreshes them on a timer and exports them. The filter parts are
 * built first, because the list reads them through callbacks. Ticked rows and the filtered whole
 * are exported with the same title and columns, the latter fetched in pages. The composable
 * belongs in a Vue effect scope, whose end stops the timer.
 */
import { onScopeDispose, reactive, shallowRef } from 'vue'
import { fetchDeliveryOrderList, type DeliveryOrder } from '@/api/DeliveryApi'
import { useKeyword } from '@/components/list/keyword'
import { usePeriod } from '@/components/list/period'
import { useVisibleScreen } from '@/components/overlays/shownScreen'
import { codeEntry } from '@/core/codeTable'
import { endOfDay, startOfDay } from '@/core/dateRange'
import { useExport } from '@/core/export'
import { useList } from '@/core/list'
import { dailyNumber } from '@/screens/orders/shared/trip'
import { store } from '@/store'
import { externalOrderPlatforms } from './deliveryOrderCodes'
import { keywordProblem, type NumericField } from './deliveryOrderRules'
import { exportColumns } from './exportColumns'

/**
 * A rider's name and phone go into the same query field, so both choices send the same query for
 * the same text.
 */
const keywordKinds = [
  { name: '订单号', keyword: 'order_number' },
  { name: '日单号', keyword: 'merchant_number', read: dailyNumber },
  { name: '配送员姓名', keyword: 'deliverer_keyword' },
  { name: '配送员电话', keyword: 'deliverer_keyword' },
  { name: '收货人手机号', keyword: 'receiver_mobile' },
  { name: '收货人地址', keyword: 'receiver_address' },
  { name: '配送员ID', keyword: 'deliverer_id' },
  { name: '团队ID', keyword: 'team_id' },
] as const
const shopKinds = [
  { name: '店铺ID', keyword: 'merchant_id' },
  { name: '商户名称', keyword: 'merchant_title' },
] as const
const idFields: NumericField[] = ['merchant_id', 'deliverer_id']

/** How often (ms) the list follows by itself: orders run late, and riders go on. */
const refreshEvery = 30_000
const exportPageSize = 70
const exportTitle = '配送订单'

/** The delivery orders with their filters and exports: all of them, the late ones, or those in a box. */
export function useDeliveryOrders(scope: { overtime?: boolean; boxId?: number }) {
  const inBox = !!scope.boxId
  const { merchantId } = store.state.merchant
  // A selected shop withholds the shop keywords. Otherwise a typed merchant_id would override the
  // selected one in extraQuery, where the keyword is spread later.
  const keyword = useKeyword([...keywordKinds, ...(merchantId ? [] : shopKinds)], { sendEmpty: true })
  const period = usePeriod(() => [startOfDay(inBox ? 30 : 7), endOfDay()])
  const chosen = reactive<{ status?: number; area_id?: number; floor_id?: number }>({})

  const filters: { channel?: number } = { channel: undefined }
  const orders = useList(fetchDeliveryOrderList, filters, {
    remembered: !inBox,
    // This reads orders itself, so it can run only after useList has returned. The declared return
    // type keeps the type of orders from depending on itself.
    extraQuery: (): object => ({
      ...chosen,
      ...period.query(),
      merchant_id: merchantId || undefined,
      is_time_out: scope.overtime ? 1 : undefined,
      ...keyword.query(),
      box_id: scope.boxId,
      channel_desc: codeEntry(externalOrderPlatforms, orders.listQuery.channel)?.title,
    }),
    // In a box the daily number isn't checked for digits; the ids are checked everywhere.
    validate: () => keywordProblem(keyword.query(), inBox ? idFields : [...idFields, 'merchant_number']),
  })

  function clearFilters() {
    keyword.text = ''
    chosen.status = undefined
    orders.listQuery.channel = undefined
    period.range = null
    return orders.search()
  }

  const { exporting, exportingText, exportList } = useExport()
  const sheet = { title: exportTitle, columns: exportColumns(inBox) }
  const exportRows = (rows: DeliveryOrder[]) => exportList({ ...sheet, rows })

  async function exportFiltered() {
    // The explicit undefined comes last and so overrides any channel title in the export query.
    const query = { ...orders.exportQuery(), channel_desc: undefined }
    await exportList({ ...sheet, fetchPage: fetchDeliveryOrderList, query, limit: exportPageSize, countFirst: true })
  }

  void orders.load()
  const ticked = shallowRef<DeliveryOrder[]>([])
  const isVisible = useVisibleScreen()
  /** New orders push others off the page, so it stands still for whoever ticks rows or reads further pages. */
  const mayFollow = () => isVisible.value && !ticked.value.length && orders.listQuery.page === 1
  // Each tick checks the conditions anew, so refreshing resumes by itself once no row is ticked,
  // the first page is back and the screen is visible.
  const refreshing = setInterval(() => mayFollow() && orders.refresh(), refreshEvery)
  onScopeDispose(() => clearInterval(refreshing))

  return {
    orders,
    ticked,
    keyword,
    period,
    chosen,
    clearFilters,
    exporting,
    exportingText,
    exportRows,
    exportFiltered,
  }
}
