import { computed, ref } from 'vue'
import type { Order, OrderGoodsLine } from '@/api/OrderApi'
import type { RouteRecord } from '@/core/routeTypes'
import type { LocalPrinter } from './merchant'

/** Router functions that the store needs but may not import; main.ts sets them. */
export const navigation = {
  constantRoutes: [] as RouteRecord[],
  asyncRoutes: async (): Promise<RouteRecord[]> => [],
  /** Forgets every added route; the live router, its history and its guard stay. */
  reset: (): void => {},
  add: (_routes: RouteRecord[]): void => {},
}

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
}
/** The printing engine. Without one a new order rings on and isn't accepted. */
export const printing: {
  printOrderTicket?: (job: PrintJob) => Promise<unknown>
  loadLocalPrinters?: () => Promise<unknown>
} = {}

/** The path that this window shows; the router keeps it. */
export const shownPath = ref(typeof location === 'undefined' ? '' : location.hash.slice(1).split('?')[0]!)
/** The customer-facing window of the cash desk. Decided once, at the start. */
export const isCustomerDisplay = shownPath.value.startsWith('/business/store/secondaryScreen')
/** The queue call display: it plays speech, but handles no orders and shows no notices. */
export const isQueueWall = computed(() => shownPath.value.startsWith('/business/store/queue/process'))
