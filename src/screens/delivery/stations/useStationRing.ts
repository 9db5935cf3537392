import { shallowRef } from 'vue'
import { builtInPoint } from '@/components/map/defaultPoint'
import type { OpenMap } from '@/components/map/useMap'
import { addressOf } from '@/components/map/questions'
import { fullUrl } from '@/components/globals/globals'
import { useOutlines } from '@/components/zones/useOutlines'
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
    finished() {
      takeRing()
      if (isPlaced) report()
      else moveTo(middleOf(finishedRing.value))
      fit()
    },
  })
  const { mode, closeTool, finish } = outlines
  /** The ring as it was stored or last reported. */
  const finishedRing = shallowRef<RingPoint[]>([])
  let open: OpenMap
  let marker: AMap.Marker
  let point: RingPoint = builtInPoint
  let address: string | undefined
  /** By a person. Until then the station stands in the middle of its ring. */
  let isPlaced = false
  /** The search for the address of the marker's latest place. */
  let search: Promise<void> | undefined

  const report = () => onChange({ ...point, area: finishedRing.value, address })
  const fit = () => outlines.fit([station], marker)
  function takeRing() {
    closeTool()
    finishedRing.value = station.zone.area
  }

  function moveMarker({ lng, lat }: RingPoint) {
    point = { lng, lat }
    marker.setPosition([lng, lat])
  }
  /** Reports the new place at once, and again with its address. */
  function moveTo(place: RingPoint) {
    moveMarker(place)
    search = findAddress()
    report()
  }
  function place(at: RingPoint) {
    if (isDisabled()) return
    isPlaced = true
    if (mode.value === 'editing') takeRing()
    moveTo(at)
  }

  async function findAddress() {
    const asked = point
    address = ''
    const answer = await addressOf(open.service, [asked.lng, asked.lat])
    if (open.closed || asked !== point) return
    search = undefined
    if (!answer) return
    address = shortAddress(answer)
    report()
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
    closeTool()
    isPlaced = !!stored.point
    if (stored.point) moveMarker(stored.point)
    finishedRing.value = stored.ring
    outlines.setRing(station, stored.ring)
    outlines.show([station])
    if (stored.ring.length) fit()
    else if (!isDisabled()) outlines.draw(station)
  }

  /** Shows the form's place once it was read again. A ring that is being drawn or adjusted stays. */
  function follow(stored: StoredPlace) {
    const isShown = isSame(stored.ring, finishedRing.value) && (!stored.point || isSame(stored.point, point))
    if (isShown || isUnfinished()) return
    address = undefined
    show(stored)
  }

  /** Corners are on the map that nobody was told of. */
  const isUnfinished = () => !isSame(station.zone.area, finishedRing.value)

  /**
   * Before a save: finishes the ring, and waits for the address of a moved marker. Resolves with false if the corners don't
   * make a ring yet. The form `lacksAddress` where a session ended before one was found.
   */
  async function completePlace(lacksAddress: boolean) {
    if (station.zone.area.length) finish()
    if (isUnfinished()) return false
    if (lacksAddress && isPlaced) search ??= findAddress()
    if (search) await Promise.race([search, sleep(longestAddressWait)])
    return true
  }

  return {
    mode,
    finishedRing,
    start,
    follow,
    finish,
    moveMarker,
    place,
    fit,
    isUnfinished,
    completePlace,
  }
}
