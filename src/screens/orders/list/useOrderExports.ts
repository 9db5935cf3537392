/*
 * Offers two exports of the filtered orders, a plain list and a stock-up workbook, which share one
 * paged query and one progress text. The query is built when an export starts, so it follows the
 * filters of that moment.
 */
import { fetchOrderFilter } from '@/api/OrderApi'
import { useExport } from '@/core/export'
import { checkMod, checkSource } from '@/store/access'
import type { OrderListForm } from '../cards/cardStatus'
import type { OrderListState } from './useOrderList'

const ordersPerRequest = 50

/** Writes all orders that the list's filters select. */
export function useOrderExports(form: OrderListForm, { exportQuery }: Pick<OrderListState, 'exportQuery'>) {
  const { exportingText, exportList } = useExport()
  const filtered = () => ({ fetchPage: fetchOrderFilter, query: exportQuery(), limit: ordersPerRequest })

  async function exportOrders() {
    const { orderColumns } = await import('./orderColumns')
    await exportList({
      title: '订单列表',
      ...filtered(),
      columns: orderColumns(form, checkSource(['SYS', 'AGENT']) || checkMod(['agent'])),
    })
  }
  const exportStockUp = () =>
    exportList({
      title: '备货清单',
      ...filtered(),
      // Replaces the column layout: the sheets need all orders at once for their sums. Both
      // modules load only when this runs.
      async write(orders, filename) {
        const [{ stockUpSheets }, { export_jsons_to_excel }] = await Promise.all([
          import('./stockUp'),
          import('@/core/excel'),
        ])
        await export_jsons_to_excel({ ...(await stockUpSheets(orders)), filename })
      },
    })
  return { exportingText, exportOrders, exportStockUp }
}
