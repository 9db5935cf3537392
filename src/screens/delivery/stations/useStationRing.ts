import { shallowRef } from 'vue'
import { builtInPoint } from '@/components/map/defaultPoint'
import type { OpenMap } from '@/components/map/useMap'
import { addressOf } from '@/components/map/questions'
import { fullUrl } from '@/components/globals/globals'
import { useOutlines, warn } from '@/components/zones/useOutlines'
import type { RingPoint } from '@/components/zones/zone'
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
const middleOf = (ring: RingPoint[]): RingPoint => {
  const middle = (values: number[]) => Number(((Math.min(...values) + Math.max(...values)) / 2).toFixed(6))
  return { lng: middle(ring.map(({ lng }) => lng)), lat: middle(ring.map(({ lat }) => lat)) }
}

/** A station's service ring and its marker on a map: the ring is drawn, then adjusted, and then reported. */
export function useStationRing({ isDisabled, onChange }: RingOptions) {
  const station = { zone: { area: [] as RingPoint[] } }
  const outlines = useOutlines<typeof station>({
    isLocked: isDisabled,
    ended: handOver,
    clicked() {
      end()
      edit(station)
    },
  })
  const { mode, draw, edit, end } = outlines
  /** The ring as it was stored or last reported. */
  const finishedRing = shallowRef<RingPoint[]>([])
  let open: OpenMap
  let marker: AMap.Marker
  let point: RingPoint = builtInPoint
  let address: string | undefined
  /** By a person. Until then the station stands in the middle of its ring. */
  let isPlaced = false
  /** The latest move of the marker, until it was reported with its address. */
  let placing: Promise<void> | undefined

  function handOver() {
    report()
    fit()
  }
  function report() {
    if (isDisabled() || mode.value === 'drawing') return
    outlines.leave()
    const { area } = station.zone
    if (!area.length) {
      draw(station)
      return warn('您还未划分区域')
    }
    finishedRing.value = area
    if (!isPlaced) standInMiddle()
    tell()
  }
  const tell = () => onChange({ ...point, area: finishedRing.value, address })

  function standInMiddle() {
    const middle = middleOf(finishedRing.value)
    if (middle.lng === point.lng && middle.lat === point.lat) return
    moveMarker(middle)
    placing = findAddress(tell)
  }

  const fit = () => outlines.fit([station], marker)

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
    if (station.zone.area.length) placing = undefined
  }

  function start(made: OpenMap, stored: StoredPlace) {
    open = made
    outlines.start(made)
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
    if (stored.point) made.map.setCenter([stored.point.lng, stored.point.lat])
    show(stored)
  }

  function show(stored: StoredPlace) {
    outlines.leave()
    isPlaced = !!stored.point
    if (stored.point) moveMarker(stored.point)
    finishedRing.value = stored.ring
    outlines.setRing(station, stored.ring)
    outlines.show([station])
    if (stored.ring.length) fit()
    else if (!isDisabled()) draw(station)
  }

  /** Shows the form's place once it was read again. What is being moved or drawn stays. */
  function follow(stored: StoredPlace) {
    const isShown = isSame(stored.ring, finishedRing.value) && (!stored.point || isSame(stored.point, point))
    if (isShown || placing || isUnfinished()) return
    address = undefined
    show(stored)
  }

  /** Corners are on the map that nobody was told of. */
  const isUnfinished = () => !isSame(station.zone.area, finishedRing.value)

  /**
   * Reports what is still in the works: a moved marker with its address, and the ring. Resolves with false if the corners
   * don't make a ring yet. The form `lacksAddress` where a session ended before one was found.
   */
  async function finish(lacksAddress: boolean) {
    if (station.zone.area.length) end()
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
    end,
    moveMarker,
    place,
    fit,
    isUnfinished,
    finish,
  }
}
