import { watch, type ShallowRef } from 'vue'
import type { DeliveryOrder } from '@/api/DeliveryApi'
import type { Riding, RidingOptions } from '@/components/map/mapService'
import type { OpenMap } from '@/components/map/useMap'
import type { Dispatch } from '../useDispatch'
import { pointOf } from './pins'

/** What stands over the map's edges, in pixels: top, bottom, left, right. */
const covered = [130, 170, 60, 130]

/** The ways of chosen orders and of those that the watched rider carries, one for each. */
export function useRouteLayer(
  open: ShallowRef<OpenMap | undefined>,
  { settings, showOrderList, selectOrders, isSelected, curDeliverer, delivererOrderList, routesDue }: Dispatch,
) {
  const selectionRoutes = new Map<number, Riding>()
  const riderRoutes = new Map<number, Riding>()

  function keep(routes: Map<number, Riding>, orders: readonly DeliveryOrder[]) {
    const wanted = new Set(settings.showPathPlanning ? orders.map(({ id }) => id) : [])
    for (const [id, route] of routes) {
      if (wanted.has(id)) continue
      route.clear()
      routes.delete(id)
    }
  }
  function find({ map, service }: OpenMap, { start, end }: DeliveryOrder, look: RidingOptions) {
    const route = new service.Riding({ map, hideMarkers: true, autoFitView: false, ...look })
    route.search(pointOf(start)!, pointOf(end)!)
    return route
  }

  /** Draws the ways that are missing, and shows everything that is looked at. */
  function riding() {
    const shown = open.value
    if (!shown) return
    const { map, markers } = shown
    const rider = curDeliverer.value && markers.get(`deliverer_${curDeliverer.value.id}`)
    // Orders lie above riders from the beginning; the watched one comes up to them.
    rider?.setzIndex((rider.getzIndex() ?? 0) + 1)
    const seen = rider ? [rider] : []
    const carried = new Set(delivererOrderList.value.map(({ id }) => id))
    for (const order of showOrderList.value) {
      const { id } = order
      const [start, end] = [markers.get(`order_start_${id}`), markers.get(`order_end_${id}`)]
      seen.push(...[start, end].filter((marker) => !!marker))
      if (!start || !end || !settings.showPathPlanning) continue
      if (isSelected(order) && !selectionRoutes.has(id))
        selectionRoutes.set(id, find(shown, order, { isOutline: true, outlineColor: '#ff0000' }))
      else if (carried.has(id) && !riderRoutes.has(id)) riderRoutes.set(id, find(shown, order, { isOutline: false }))
    }
    if (settings.autoSetFitView && seen.length) map.setFitView(seen, false, covered)
  }

  watch(selectOrders, (orders) => keep(selectionRoutes, orders))
  watch(delivererOrderList, (orders) => keep(riderRoutes, orders))
  watch(routesDue, riding)
  watch(
    () => settings.showPathPlanning,
    () => {
      keep(selectionRoutes, selectOrders.value)
      keep(riderRoutes, delivererOrderList.value)
      riding()
    },
  )
}
