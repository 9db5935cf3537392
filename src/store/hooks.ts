import { ref } from 'vue'
import type { Order } from '@/api/OrderApi'
import type { RouteRecord } from '@/core/routeTypes'

/** What the store needs of the rooms above it. main.ts hands it in. */
export const navigation = {
  constantRoutes: [] as RouteRecord[],
  asyncRoutes: async (): Promise<RouteRecord[]> => [],
  /** Forgets every added route; the live router, its history and its guard stay. */
  reset: (): void => {},
  add: (_routes: RouteRecord[]): void => {},
}

/** The printing engine. Without one a new order rings on and isn't accepted. */
export const printing: {
  printOrderTicket?: (job: { order: Order; handle: boolean }) => Promise<unknown>
  loadLocalPrinters?: () => Promise<unknown>
} = {}

/** The path that this window shows; the router keeps it. */
export const shownPath = ref(typeof location === 'undefined' ? '' : location.hash.slice(1).split('?')[0]!)
