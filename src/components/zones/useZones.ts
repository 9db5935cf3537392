import { computed, inject, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { formContextKey } from 'element-plus/es/components/form/index.mjs'
import { useHeldInput } from '@/components/forms/heldInput'
import { mergeChanges } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import { deepClone, sleep } from '@/core/tools'
import type { Geolocation, MapService } from '../map/mapService'
import { pin } from '../map/pickedPlace'
import type { OpenMap } from '../map/useMap'
import {
  circleRing,
  colourOf,
  fewestPoints,
  fitMargins,
  mostZones,
  newZone,
  pathOf,
  pointsOf,
  shapeLook,
  squareKilometres,
  type DeliveryZone,
  type RingPoint,
} from './zone'

export interface ZoneRow {
  zone: DeliveryZone
  /** Its polygon on the map; there is none until the ring is closed. */ shape?: AMap.Polygon
}

export interface ZoneProps {
  /** Read shortly after the map is there, and again when the host has other zones than it was handed. */
  data?: DeliveryZone[] | null
  disabled?: boolean
  /** The shop's place as [lng, lat]. */
  marker?: number[] | null
}

interface ZoneOptions {
  /** What zones of this editor have besides the usual. */
  defaults?: () => Partial<DeliveryZone>
  /** Stored zones stand on the map. */
  shown?: () => void
  /** What a drawn zone still needs, in words. */
  lacking?: (row: ZoneRow) => string | undefined
  /** The map's own way to end the adjusting of a ring was used. */
  adjusted?: () => void
  handOut: (zones: DeliveryZone[]) => void
}

/** Hosts may hand in their zones while the map still loads. */
const pauseForHosts = 500
/** How far the guide has come: something was changed, or all is saved. */
export const steps = { changed: 3, saved: 5 }
export const warn = (message: string) => notifyWarning(message, '提示')

/** Zones on a map: drawn corner by corner, changed by their corners, one at a time. */
export function useZones(
  props: ZoneProps,
  { defaults = () => ({}), shown = () => {}, lacking = () => undefined, adjusted = () => {}, ...host }: ZoneOptions,
) {
  const rows = shallowRef<ZoneRow[]>([])
  const current = shallowRef<ZoneRow>()
  const mode = ref<'idle' | 'drawing' | 'editing'>('idle')
  const step = ref(0)
  const ready = ref(false)
  const loading = ref(false)
  /** Zones were changed since they were last handed out. */
  const changed = ref(false)
  /** With no zones here and none at the host there is nothing to save. */
  const unsaved = computed(() => changed.value && (rows.value.length > 0 || !!props.data?.length))
  /** The zones that the host holds, as far as is known here. */
  let known = '[]'
  /** Its newer zones, such as those saved in another window, that came while there were unsaved ones here. */
  let missed: string | undefined
  const zonesAtHand = () => rows.value.map(({ zone }) => zone)
  const form = inject(formContextKey, undefined)
  useHeldInput({
    of: () => (form?.model as { id?: unknown } | undefined)?.id,
    isReady: () => ready.value,
    isChanged: () => unsaved.value,
    stored: () => known,
    current: () => JSON.stringify(zonesAtHand()),
    show({ before, edited }) {
      take(mergeChanges(zonesAtHand(), JSON.parse(before), JSON.parse(edited)).merged)
      changed.value = true
    },
  })
  let open: OpenMap
  /** The map service's own editor: a pencil, or handles on the current shape. */
  let tool: AMap.PolygonEditor | undefined

  const shopPlace = computed(() => {
    const [lng, lat] = (props.marker ?? []).map(Number)
    return lng && lat ? ([lng, lat] as [number, number]) : undefined
  })
  /** How many zones wait for the map. */
  const waiting = computed(() => (ready.value ? 0 : (props.data?.length ?? 0)))
  const shapes = () => rows.value.flatMap(({ shape }) => shape ?? [])
  const isClosed = ({ zone }: ZoneRow) => zone.area.length >= fewestPoints
  const tooFewPoints = '绘制要至少三个点才可以形成多边形哦~'
  /** Why the zones can't be handed out yet. */
  const problem = computed(() => {
    if (!rows.value.every(isClosed)) return tooFewPoints
    if (mode.value === 'drawing') return '请先完成区域的绘制'
    return rows.value.map(lacking).find(Boolean)
  })

  function setRing({ zone }: ZoneRow, ring: RingPoint[]) {
    zone.area = ring
    zone.ringArea = ring.length < fewestPoints ? 0 : squareKilometres(open.service.GeometryUtil.ringArea(pathOf(ring)))
  }
  /** Shows every zone as it is now, in the colour of its row. */
  function paint() {
    for (const [index, row] of rows.value.entries()) {
      if (!isClosed(row)) continue
      const look = shapeLook(row.zone.area, index)
      if (row.shape) row.shape.setOptions(look)
      else row.shape = shapeOf(row, look, open.service)
    }
  }
  function shapeOf(row: ZoneRow, look: AMap.PolygonOptions, service: MapService) {
    // The map hears clicks on its zones too, or none could begin or end there.
    const shape = new service.Polygon({ ...look, bubble: true })
    shape.on('click', () => {
      if (!props.disabled && mode.value !== 'drawing' && current.value !== row) edit(row)
    })
    open.map.add(shape)
    return shape
  }

  /** Ends drawing and editing. What was drawn or changed stays. */
  function putDown() {
    const used = tool
    tool = undefined
    used?.close()
    if (mode.value === 'editing' && current.value?.shape) setRing(current.value, pointsOf(current.value.shape))
    mode.value = 'idle'
    paint()
  }
  function leave() {
    putDown()
    current.value = undefined
  }

  function begin(row: ZoneRow, wanted: 'drawing' | 'editing') {
    putDown()
    step.value = steps.changed
    current.value = row
    mode.value = wanted
    const editor = new open.service.PolygonEditor(open.map, row.shape, {
      createOptions: { strokeColor: colourOf(rows.value.indexOf(row)), fillColor: colourOf(rows.value.indexOf(row)) },
    })
    editor.setAdsorbPolygons(shapes())
    tool = editor
    return editor
  }
  function erase(row: ZoneRow) {
    if (row.shape) open.map.remove(row.shape)
    row.shape = undefined
  }
  function draw(row: ZoneRow) {
    erase(row)
    setRing(row, [])
    const pencil = begin(row, 'drawing')
    pencil.on('addnode', ({ target }: { target: AMap.Polygon }) => {
      if (tool === pencil) setRing(row, pointsOf(target))
    })
    pencil.on('add', ({ target }: { target: AMap.Polygon }) => {
      if (tool !== pencil) return
      setRing(row, pointsOf(target))
      putDown()
      open.map.remove(target)
      if (isClosed(row)) return edit(row, [row.shape!])
      warnTooFew()
      draw(row)
    })
    pencil.open()
  }
  function edit(row: ZoneRow, wanted?: AMap.Polygon[]) {
    const handles = begin(row, 'editing')
    if (wanted) open.map.setFitView(wanted, false, fitMargins)
    for (const change of ['adjust', 'addnode', 'removenode'] as const)
      handles.on(change, () => {
        changed.value = true
        setRing(row, pointsOf(row.shape!))
      })
    handles.open()
  }
  const warnTooFew = () => warn(tooFewPoints)

  function add() {
    if (props.disabled || !ready.value || mode.value === 'drawing' || rows.value.length >= mostZones) return
    const row = { zone: reactive({ ...newZone(), ...defaults() }) }
    rows.value = [...rows.value, row]
    changed.value = true
    draw(row)
  }
  function select(row: ZoneRow) {
    if (props.disabled) return
    step.value = steps.changed
    if (mode.value === 'drawing' && !isClosed(current.value!)) {
      if (row !== current.value) warnTooFew()
      return
    }
    putDown()
    if (isClosed(row)) edit(row, shapes())
    else draw(row)
  }
  function endDrawing() {
    if (isClosed(current.value!)) leave()
    else warnTooFew()
  }
  function endEditing() {
    leave()
    adjusted()
  }
  function remove(row: ZoneRow) {
    if (props.disabled) return
    step.value = steps.changed
    leave()
    erase(row)
    rows.value = rows.value.filter((one) => one !== row)
    changed.value = true
    paint()
  }

  /** Hands out copies, once there is no `problem`. */
  function handOut() {
    step.value = steps.saved
    changed.value = false
    const edited = deepClone(zonesAtHand())
    const { merged, hasConflict } = mergeChanges<DeliveryZone[]>(JSON.parse(missed ?? known), JSON.parse(known), edited)
    const zones = hasConflict ? edited : merged
    known = JSON.stringify(zones)
    if (missed) follow(deepClone(zones))
    missed = undefined
    host.handOut(zones)
  }
  /** A zone that was left half drawn has to be finished first. */
  function save() {
    if (props.disabled || !ready.value || mode.value === 'drawing') return
    leave()
    const unfinished = rows.value.find((row) => !isClosed(row))
    if (problem.value) warn(problem.value)
    // Emptied is not the same as never drawn: the host has to hear of it.
    else if (!rows.value.length && !unsaved.value) warn('您还未划分区域')
    else handOut()
    if (unfinished) draw(unfinished)
  }

  function take(zones: DeliveryZone[]) {
    leave()
    open.map.remove(shapes())
    rows.value = zones.map((zone) => ({ zone: reactive({ ...deepClone(zone), area: deepClone(zone.area ?? []) }) }))
    for (const row of rows.value) setRing(row, row.zone.area)
    changed.value = false
    paint()
  }
  /** Shows these zones in place of all others. */
  function replace(zones: DeliveryZone[]) {
    if (open.closed) return
    take(zones)
    if (!zones.length) return
    step.value = steps.saved
    open.map.setFitView(shapes(), false, fitMargins)
    shown()
  }

  /** Shows the host's new zones. Each zone keeps its row, which may be open in a form. */
  function follow(zones: DeliveryZone[]) {
    leave()
    const before = rows.value
    // A new zone comes back from its save with a number, where it stood.
    const rowOf = ({ id }: DeliveryZone, place: number) =>
      before.find(({ zone }) => id && zone.id === id) ?? before.find(({ zone }, at) => !zone.id && at === place)
    rows.value = zones.map((zone, place) => {
      const row = rowOf(zone, place) ?? { zone: reactive({ ...zone }) }
      Object.assign(row.zone, zone)
      setRing(row, row.zone.area ?? [])
      return row
    })
    for (const row of before) if (!rows.value.includes(row)) erase(row)
    paint()
  }
  const given = () => JSON.stringify(props.data ?? [])
  // Stored zones come back with their numbers. Handed out again without them, they would be added anew.
  watch(given, (json) => {
    if (!ready.value || open.closed) return
    if (unsaved.value) missed = json
    else if (json !== known) {
      known = json
      follow(deepClone(props.data ?? []))
    }
  })

  /** Makes the current zone a circle around the shop, or around the middle of the map. */
  function makeCircle(kilometres: number) {
    const row = current.value
    if (props.disabled || !row || !(kilometres > 0)) return
    changed.value = true
    putDown()
    setRing(
      row,
      circleRing(
        open.map,
        shopPlace.value ? new open.service.LngLat(...shopPlace.value) : open.map.getCenter(),
        kilometres,
      ),
    )
    paint()
    edit(row, shapes())
  }

  function showShop() {
    // The place may come before the map, which shows it at its start.
    if (!open || open.closed) return
    const { map, markers, service } = open
    if (!shopPlace.value) return markers.remove('shop')
    const size = pin.size.map(Math.round) as [number, number]
    markers.put('shop', {
      position: shopPlace.value,
      icon: new service.Icon({ image: pin.url(), size, imageSize: size }),
      offset: new service.Pixel(-pin.tip[0], -pin.tip[1]),
    })
    map.setCenter(shopPlace.value)
  }
  watch(() => shopPlace.value?.join(), showShop)

  async function start(made: OpenMap, geolocation: Geolocation) {
    open = made
    made.map.on('rightclick', () => {
      if (mode.value === 'editing') endEditing()
    })
    showShop()
    if (!shopPlace.value && !props.data?.length) geolocation.getCurrentPosition()
    loading.value = true
    await sleep(pauseForHosts)
    known = given()
    replace(props.data ?? [])
    ready.value = true
    loading.value = false
  }

  return {
    rows,
    current,
    mode,
    step,
    ready,
    waiting,
    loading,
    changed,
    unsaved,
    problem,
    start,
    add,
    select,
    remove,
    handOut,
    save,
    replace,
    makeCircle,
    endDrawing,
    endEditing,
  }
}
export type Zones = ReturnType<typeof useZones>

/** What a ZoneBoard shows and operates: a `useZones`, or another editor of outlines. */
export interface BoardState<Row> extends Pick<
  Zones,
  'mode' | 'step' | 'ready' | 'waiting' | 'loading' | 'add' | 'endDrawing' | 'endEditing'
> {
  rows: Readonly<Ref<Row[]>>
  current: Readonly<Ref<Row | undefined>>
  start: (open: OpenMap, geolocation: Geolocation) => unknown
  /** Missing where the form around the map saves. */
  save?: () => unknown
  select: (row: Row) => void
  remove: (row: Row) => void
}
