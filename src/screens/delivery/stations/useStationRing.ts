import { ref, shallowRef } from 'vue'
import { builtInPoint } from '@/components/map/defaultPoint'
import type { OpenMap } from '@/components/map/useMap'
import { addressOf } from '@/components/map/questions'
import { fullUrl } from '@/components/globals/globals'
import { warn } from '@/components/zones/useZones'
import { colourOf, fewestPoints, pointsOf, type RingPoint } from '@/components/zones/zone'
import { isSame } from '@/core/merge'
import { sleep } from '@/core/tools'
import { shortAddress } from './stations'

export interface StationPlace extends RingPoint {
  area: RingPoint[]
  /** Missing until the station was moved; then empty while its address isn't found. */
  address?: string
}

/** What the form holds. The point is missing until the station was placed. */
interface StoredPlace {
  ring: RingPoint[]
  point?: RingPoint
}

interface RingOptions {
  isDisabled: () => boolean
  onChange: (place: StationPlace) => void
}

const markerSize = 46
const longestAddressWait = 3000
/** Pixels left free above, below, left and right of what the map shows: its own buttons lie there. */
export const mapMargins: [number, number, number, number] = [70, 80, 60, 60]
const middleOf = (ring: RingPoint[]): RingPoint => {
  const middle = (values: number[]) => Number(((Math.min(...values) + Math.max(...values)) / 2).toFixed(6))
  return { lng: middle(ring.map(({ lng }) => lng)), lat: middle(ring.map(({ lat }) => lat)) }
}
const ringLook = { strokeColor: colourOf(0), strokeWeight: 2, fillColor: colourOf(0), fillOpacity: 0.2 }

/** A station's service ring and its marker on a map: the ring is drawn, then adjusted, and then reported. */
export function useStationRing({ isDisabled, onChange }: RingOptions) {
  const mode = ref<'idle' | 'drawing' | 'adjusting'>('idle')
  /** The ring as it was stored or last reported. */
  const finishedRing = shallowRef<RingPoint[]>([])
  let open: OpenMap
  let corners: RingPoint[] = []
  let shape: AMap.Polygon | undefined
  let editor: AMap.PolygonEditor | undefined
  /** The corners as they stood when the adjusting began; empty for a ring that was never reported. */
  let adjustedFrom = ''
  let marker: AMap.Marker
  let point: RingPoint = builtInPoint
  let address: string | undefined
  /** By a person. Until then the station stands in the middle of its ring. */
  let isPlaced = false
  /** The latest move of the marker, until it was reported with its address. */
  let placing: Promise<void> | undefined

  function showRing() {
    // The map hears clicks on the ring too, or a right click there would not end the adjusting.
    shape = new open.service.Polygon({
      ...ringLook,
      bubble: true,
      path: corners.map(({ lng, lat }) => [lng, lat] as [number, number]),
    })
    shape.on('click', () => {
      if (isDisabled()) return
      endAdjusting()
      adjust()
    })
    open.map.add(shape)
  }

  /** Ends drawing or adjusting. The corners stay as they are on the map. */
  function closeEditor() {
    const used = editor
    editor = undefined
    used?.close()
    if (mode.value === 'adjusting') corners = pointsOf(shape!)
    mode.value = 'idle'
  }

  function draw() {
    if (isDisabled()) return
    closeEditor()
    if (shape) open.map.remove(shape)
    shape = undefined
    corners = []
    mode.value = 'drawing'
    const pencil = (editor = new open.service.PolygonEditor(open.map, undefined, { createOptions: ringLook }))
    pencil.on('addnode', ({ target }: { target: AMap.Polygon }) => {
      if (editor === pencil) corners = pointsOf(target)
    })
    pencil.on('add', ({ target }: { target: AMap.Polygon }) => {
      if (editor !== pencil) return
      corners = pointsOf(target)
      closeEditor()
      open.map.remove(target)
      if (corners.length < fewestPoints) return draw()
      showRing()
      open.map.setFitView([shape!], false, mapMargins)
      adjust()
    })
    pencil.open()
  }

  function endDrawing() {
    if (corners.length < fewestPoints) return warn('绘制要至少三个点才可以形成多边形哦~')
    closeEditor()
    showRing()
    report()
    fit()
  }

  function adjust() {
    mode.value = 'adjusting'
    adjustedFrom = finishedRing.value.length ? JSON.stringify(pointsOf(shape!)) : ''
    editor = new open.service.PolygonEditor(open.map, shape)
    editor.open()
  }

  function endAdjusting() {
    if (mode.value !== 'adjusting') return
    report()
    fit()
  }

  function report() {
    if (isDisabled() || mode.value === 'drawing') return
    closeEditor()
    if (!corners.length) {
      draw()
      return warn('您还未划分区域')
    }
    finishedRing.value = corners
    if (!isPlaced) standInMiddle()
    tell()
  }
  const tell = () => onChange({ ...point, area: finishedRing.value, address })

  function standInMiddle() {
    const middle = middleOf(corners)
    if (middle.lng === point.lng && middle.lat === point.lat) return
    moveMarker(middle)
    placing = findAddress(tell)
  }

  function fit() {
    if (shape) open.map.setFitView([marker, shape], false, mapMargins)
  }

  function moveMarker({ lng, lat }: RingPoint) {
    point = { lng, lat }
    marker.setPosition([lng, lat])
  }

  function place(at: RingPoint) {
    if (isDisabled()) return
    isPlaced = true
    moveMarker(at)
    placing = findAddress(report)
  }

  async function findAddress(found: () => void) {
    const asked = point
    address = ''
    const answer = await addressOf(open.service, [asked.lng, asked.lat])
    if (open.closed || asked !== point) return
    if (answer) address = shortAddress(answer)
    found()
    // A place without a ring is reported only at the end.
    if (corners.length) placing = undefined
  }

  function start(made: OpenMap, stored: StoredPlace) {
    open = made
    const size: [number, number] = [markerSize, markerSize]
    marker = made.markers.put('station', {
      position: [point.lng, point.lat],
      title: '中转站',
      icon: new made.service.Icon({ image: fullUrl('assets/map/station.png'), size, imageSize: size }),
      offset: new made.service.Pixel(-markerSize / 2, -markerSize / 2),
      draggable: !isDisabled(),
      zIndex: 200,
    })
    marker.on('dragend', () => place(marker.getPosition()!))
    made.map.on('rightclick', endAdjusting)
    if (stored.point) made.map.setCenter([stored.point.lng, stored.point.lat])
    show(stored)
  }

  function show(stored: StoredPlace) {
    closeEditor()
    if (shape) open.map.remove(shape)
    isPlaced = !!stored.point
    if (stored.point) moveMarker(stored.point)
    finishedRing.value = corners = stored.ring
    if (!stored.ring.length) return draw()
    showRing()
    fit()
  }

  /** Shows the form's place once it was read again. What is being moved or drawn stays. */
  function follow(stored: StoredPlace) {
    const isShown = isSame(stored.ring, finishedRing.value) && (!stored.point || isSame(stored.point, point))
    if (isShown || placing || isUnfinished()) return
    address = undefined
    show(stored)
  }

  /** Corners are on the map that nobody was told of. */
  function isUnfinished() {
    if (mode.value === 'drawing') return corners.length > 0
    return mode.value === 'adjusting' && JSON.stringify(pointsOf(shape!)) !== adjustedFrom
  }

  /**
   * Reports what is still in the works: a moved marker with its address, and the ring. Resolves with false if the corners
   * don't make a ring yet. The form `lacksAddress` where a session ended before one was found.
   */
  async function finish(lacksAddress: boolean) {
    if (mode.value === 'drawing' && corners.length) endDrawing()
    else if (mode.value === 'adjusting') report()
    if (isUnfinished()) return false
    if (lacksAddress && isPlaced) placing ??= findAddress(tell)
    if (placing) await Promise.race([placing, sleep(longestAddressWait)])
    if (placing && !open.closed) tell()
    return true
  }

  return {
    mode,
    finishedRing,
    start,
    follow,
    endDrawing,
    endAdjusting,
    moveMarker,
    place,
    fit,
    isUnfinished,
    finish,
  }
}
