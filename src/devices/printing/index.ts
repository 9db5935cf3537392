import type { Order, OrderGoodsLine } from '@/api/OrderApi'
import type { LocalPrinter } from '@/store/merchant'
import { acceptPrintedOrder } from './acceptance'
import { isShopStaff } from './automation'
import { keyOf } from './ticketPrinters'

/** The shop's cloud printers, which the back end prints on: those named, or all of them. */
export interface CloudPrintEntry {
  type: 'cloud'
  id: 0
  ids?: number[]
  goods_list?: OrderGoodsLine[]
}
/** `printerType`: 0 all printers, 1 those for receipts, 2 those for labels. Without a `channel` the engine picks the shop's printers, without a `goodsList` it prints all goods. */
export interface PrintJob {
  order: Order
  /** False for automatic printing, which uses only the shop's local printers. */
  handle?: boolean
  printerType?: number
  channel?: (LocalPrinter | CloudPrintEntry)[]
  plan?: number
  goodsList?: OrderGoodsLine[]
  /** Hears of each local printer that has printed. */
  printed?: (printer: LocalPrinter) => void
}

/** For `devices/incomingOrders`. */
export const ticketHooks = {
  /** Somebody has printed a whole ticket: it needn't print by itself then. */
  printed: (_order: Order, _printer: string): void => {},
  /** The keys of the printers that owe tickets, also of those that were removed. */
  owingPrinters: (): string[] => [],
}

// The engine comes when a shop is chosen, not with the first download.
const engine = () => import('./PrintEngine')

/** Prints an order. Fails with the reason in words. */
export const printOrderTicket = async (job: PrintJob) => (await engine()).printOrderTicket(job)
/** For a person who prints. Resolves with whether nobody has to accept the order any more. */
export async function printAndAccept(job: PrintJob): Promise<boolean> {
  const { order, goodsList } = job
  const isWhole = !goodsList?.length || goodsList.length === order.goods?.length
  await printOrderTicket({ ...job, printed: (printer) => isWhole && ticketHooks.printed(order, keyOf(printer)) })
  // A refusal has been told, and the ticket is there.
  return acceptPrintedOrder(job.order).catch(() => false)
}
export const printedText = (isAccepted: boolean) =>
  isAccepted || !isShopStaff() ? '打印成功' : '打印成功，请手动确认订单'
export const loadLocalPrinters = async () => (await engine()).loadLocalPrinters()
