import type { Page } from '@playwright/test'
import { showOrder } from '../../demo/domains/orders/orderRecords'
import { orderNow } from '../../demo/domains/orders/orderSeed'
import type { Platform } from '../../demo/platform'
import { startPrintService } from '../../demo/printing/service'
import type { Order } from '../../src/api/OrderApi'
import { expect, test as base } from '../fixtures'

type PrintService = Awaited<ReturnType<typeof startPrintService>>

const localPrinter = (id: number, title: string, printer: string, more: object = {}) => ({
  id,
  title,
  type: 'local',
  printer,
  times: 1,
  status: true,
  action_type: [],
  ...more,
})
export const narrow = localPrinter(0, '前台小票机 XP-58', 'ticket')
export const wide = localPrinter(1, '后厨小票机 XP-80', 'ezt')
export const labels = localPrinter(2, '标签打印机 GP-2120', 'label')

/** A new order of the first shop, with these fields known to the last character. */
export function placeOrder(platform: Platform, fields: Partial<Order> = {}) {
  const { records, push } = platform
  platform.push = () => {}
  const { id } = orderNow(platform)
  platform.push = push
  const order = Object.assign(records.orders.get(id), fields)
  push({ event: 'order', payload: showOrder(records, order), merchantId: order.merchant_id, areaId: order.area_id })
  return order
}

interface Fixtures {
  service: PrintService
  /** A window of the first shop with these printers, which accepts what it has printed. It hears of orders and has found the print service. */
  openShop: (printerList: object[], page?: Page, settings?: object) => Promise<Page>
}

export const test = base.extend<Fixtures>({
  /** A print service of its own for each test. */
  service: async ({}, use) => {
    const service = await startPrintService({ ports: [0] })
    await use(service)
    await service.close()
  },
  openShop: async ({ service, open, page }, use) =>
    use(async (printerList, shown = page, settings = {}) => {
      const connected = shown.waitForEvent('console', (message) => message.text() === '[ws] connect')
      const merchant = {
        merchantId: 1,
        lodopBaseURL: new URL(service.origin).host,
        automaticOrder: true,
        automaticCloud: false,
        printerList,
        ...settings,
      }
      await open('/business/index', { as: 'merchant', saved: { merchant }, page: shown })
      await connected
      await expect.poll(() => shown.evaluate(() => 'getCLodop' in window)).toBe(true)
      await shown.waitForLoadState('networkidle')
      return shown
    }),
})
export { expect }
