/*
 * Draws the listed orders on the map as pins at both ends with a line between them. Any change of
 * a watched source runs draw(), which lets choosePins pick the orders, clears those that dropped
 * out and redraws only those whose data or look differ from what was remembered. Pins live in the
 * map's markers under a name made of end and id, while lines are kept here, beside that memory.
 */
import { computed, watch, type Ref, type ShallowRef } from 'vue'
import type { DeliveryOrder } from '@/api/DeliveryApi'
import { fullUrl } from '@/components/globals/globals'
import type { OpenMap } from '@/components/map/useMap'
import { store } from '@/store'
import type { Dispatch } from '../useDispatch'
import { choosePins, pointOf, type LngLat } from './pins'

/** A plain element for a pin: there are hundreds. */
function dress(element: HTMLElement, picture: string, label: string, isChosen: boolean) {
  element.className = `order-pin${isChosen ? ' is-chosen' : ''}`
  const image =
    element.querySelector('img') ?? element.appendChild(Object.assign(document.createElement('img'), { alt: '' }))
  const text = element.querySelector('b') ?? element.appendChild(document.createElement('b'))
  // The attribute is compared because image.src reads back as a resolved address, which could
  // differ from the given one and set the same picture again.
  if (picture && image.getAttribute('src') !== picture) image.src = picture
  text.textContent = label
  return element
}
const offset: [number, number] = [-17, -47]
const aboveRiders = 14

/** Where the shown orders come from and go to: a pin at each end and a line between. */
export function useOrderLayer(
  open: ShallowRef<OpenMap | undefined>,
  zoom: Ref<number>,
  { settings, showOrderList, selectOrders, isSelected, curDeliverer, delivererOrderList, handleOrderClick }: Dispatch,
) {
  // What was last put on the map for an order: the object it was drawn from, its look as a string,
  // and its line if it has one.
  interface Drawn {
    order: DeliveryOrder
    look: string
    line?: AMap.Polyline
  }
  const drawn = new Map<number, Drawn>()

  const pictures = computed(() => {
    const [start, chosen, end] = ['map-qu', 'map-select', 'map-song'].map((name) =>
      fullUrl(`assets/map/${name}.png`, true, 120, 120),
    )
    return { start: start!, chosen: chosen!, end: end! }
  })
  /** The colours of lines; empty where there is none. */
  const lines = computed(() => ({
    plain:
      settings.showOrderLine && !curDeliverer.value ? (store.getters.theme === 'dark' ? '#ffffff' : '#000000') : '',
    chosen: settings.showPathPlanning ? '' : '#ff0000',
  }))

  // Reuses the element of a pin that is already there. A pin that is not wanted, or has no
  // position, is removed instead. The layer height is given only to a new pin.
  function drawPin({ markers }: OpenMap, order: DeliveryOrder, end: 'start' | 'end', isShown: boolean) {
    const name = `order_${end}_${order.id}`
    const place = order[end]
    const position = pointOf(place)
    if (!isShown || !place || !position) return markers.remove(name)
    const known = markers.get(name)
    const isChosen = isSelected(order)
    const picture = end === 'end' ? pictures.value.end : pictures.value[isChosen ? 'chosen' : 'start']
    const content = dress(
      (known?.getContent() as HTMLElement | undefined) ?? document.createElement('div'),
      picture,
      place.is_hub ? '转' : order.platform_number || '-',
      isChosen,
    )
    markers.put(
      name,
      { position, offset, topWhenClick: true, extData: order, content, ...(!known && { zIndex: aboveRiders }) },
      () => handleOrderClick(order),
    )
  }
  // Gives back the line to remember. With no colour or a missing end the known line is taken off
  // the map and undefined is returned, so a later draw makes a new one.
  function drawLine(
    { map, service }: OpenMap,
    { start, end }: DeliveryOrder,
    colour: string,
    isChosen: boolean,
    known?: AMap.Polyline,
  ) {
    const path = [pointOf(start), pointOf(end)]
    if (!colour || !path[0] || !path[1]) return void known?.remove()
    const look = {
      path: path as LngLat[],
      strokeColor: colour,
      strokeOpacity: 0.5,
      strokeWeight: isChosen ? 8 : 1,
      strokeStyle: isChosen ? ('solid' as const) : ('dashed' as const),
      showDir: true,
      bubble: true,
    }
    known?.setOptions(look)
    if (known) return known
    const line = new service.Polyline(look)
    map.add(line)
    return line
  }

  function draw() {
    const shown = open.value
    if (!shown) return
    // Orders of the current rider get the same preference as chosen ones when pins are picked.
    const carried = new Set(delivererOrderList.value.map(({ id }) => id))
    const pins = choosePins(showOrderList.value, zoom.value, (order) => isSelected(order) || carried.has(order.id))
    // Clears first what is no longer picked; the names must match those that drawPin gives. A Map
    // allows its current entry to be deleted during the loop.
    for (const [id, { line }] of drawn) {
      if (pins.has(id)) continue
      for (const end of ['start', 'end']) shown.markers.remove(`order_${end}_${id}`)
      line?.remove()
      drawn.delete(id)
    }
    for (const { order, start, end } of pins.values()) {
      const before = drawn.get(order.id)
      const isChosen = isSelected(order)
      // The setting hides only the pin at the far end; the line depends on end alone and can
      // remain.
      const showsEnd = end && settings.showOrderReceive
      const colour = end ? lines.value[isChosen ? 'chosen' : 'plain'] : ''
      // Whatever changes the drawing without changing the order belongs in this string, or the
      // comparison below would skip the redraw. For example, choosing an order turns isChosen from
      // false to true.
      const look = [start, showsEnd, isChosen, colour, pictures.value.start].join()
      // A newly read order is another object, so it is redrawn even if its look is the same.
      if (before?.order === order && before.look === look) continue
      drawPin(shown, order, 'start', start)
      drawPin(shown, order, 'end', showsEnd)
      drawn.set(order.id, { order, look, line: drawLine(shown, order, colour, isChosen, before?.line) })
    }
  }
  // Not immediate: the first drawing comes with the first change, such as the map opening. The
  // rider's choice takes effect through the line colours.
  watch([open, zoom, showOrderList, selectOrders, lines, pictures, () => settings.showOrderReceive], draw)
}
