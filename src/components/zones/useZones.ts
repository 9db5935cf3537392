import { computed, inject, onBeforeUnmount, reactive, ref, watch, type Ref } from 'vue'
import { formContextKey } from 'element-plus/es/components/form/index.mjs'
import { useHeldInput } from '@/components/forms/heldInput'
import { isSame, mergeChanges } from '@/core/merge'
import { deepClone, sleep } from '@/core/tools'
import type { Geolocation } from '../map/mapService'
import { pin } from '../map/pickedPlace'
import type { OpenMap } from '../map/useMap'
import { isClosed, tooFewPoints, useOutlines, warn } from './useOutlines'
import { circleRing, mostZones, newZone, type DeliveryZone } from './zone'

export interface ZoneRow {
  zone: DeliveryZone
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
  /** A person has finished adjusting a ring. */
  adjusted?: () => void
  handOut: (zones: DeliveryZone[]) => void
}

/** Hosts may hand in their zones while the map still loads. */
const pauseForHosts = 500
/** How far the guide has come: something was changed, or all is saved. */
const steps = { changed: 3, saved: 5 }

const withoutSizes = (zones: DeliveryZone[]) => zones.map(({ ringArea: _, ...zone }) => zone)

/** A host's zones on a map. It gets them back once they are complete. */
export function useZones(
  props: ZoneProps,
  { defaults = () => ({}), shown = () => {}, lacking = () => undefined, adjusted = () => {}, ...host }: ZoneOptions,
) {
  const ready = ref(false)
  const loading = ref(false)
  /** Zones were changed since they were last handed out. */
  const changed = ref(false)
  const step = computed(() => (changed.value ? steps.changed : steps.saved))
  const isLocked = () => !!props.disabled || !ready.value
  const outlines = useOutlines<ZoneRow>({
    isLocked,
    changed() {
      changed.value = true
    },
    finished: (mode) => mode === 'editing' && adjusted(),
  })
  const { rows, current, mode, setRing, show, fit, draw, edit, closeTool } = outlines
  /** With no zones here and none at the host there is nothing to save. */
  const unsaved = computed(() => changed.value && (rows.value.length > 0 || !!props.data?.length))
  /** The zones that the host holds, as far as is known here. */
  let known = '[]'
  /** Its newer zones, such as those saved in another window, that came while there were unsaved ones here. */
  let missed: string | undefined
  const zonesAtHand = () => rows.value.map(({ zone }) => zone)
  const form = inject(formContextKey, undefined)
  const { name, hold } = useHeldInput({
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
  // The person may only look at another range or shop.
  onBeforeUnmount(() => {
    if (unsaved.value) hold(name(), { before: known, edited: JSON.stringify(zonesAtHand()) })
  })
  let open: OpenMap

  const shopPlace = computed(() => {
    const [lng, lat] = (props.marker ?? []).map(Number)
    return lng && lat ? ([lng, lat] as [number, number]) : undefined
  })
  /** How many zones wait for the map. */
  const waiting = computed(() => (ready.value ? 0 : (props.data?.length ?? 0)))
  /** Why the zones can't be handed out yet. */
  const problem = computed(() => {
    if (!rows.value.every(isClosed)) return tooFewPoints
    if (mode.value === 'drawing') return '请先完成区域的绘制'
    return rows.value.map(lacking).find(Boolean)
  })

  function add() {
    if (isLocked() || mode.value === 'drawing' || rows.value.length >= mostZones) return
    const row = { zone: reactive({ ...newZone(), ...defaults() }) }
    show([...rows.value, row])
    changed.value = true
    draw(row)
  }

  /** Hands out copies, once there is no `problem`. */
  function handOut() {
    changed.value = false
    const edited = deepClone(zonesAtHand())
    const stored = JSON.parse(missed ?? known) as DeliveryZone[]
    const { merged, hasConflict } = mergeChanges<DeliveryZone[]>(stored, JSON.parse(known), edited)
    const latest = hasConflict ? edited : merged
    // After a new zone was given up, stored ones without a size are as they were.
    const zones = isSame(withoutSizes(latest), withoutSizes(stored)) ? stored : latest
    known = JSON.stringify(zones)
    if (missed) follow(deepClone(zones))
    missed = undefined
    host.handOut(zones)
  }
  /** A zone that was left half drawn has to be finished first. */
  function save() {
    if (isLocked() || mode.value === 'drawing') return
    closeTool()
    const unfinished = rows.value.find((row) => !isClosed(row))
    if (problem.value) warn(problem.value)
    // Emptied is not the same as never drawn: the host has to hear of it.
    else if (!rows.value.length && !unsaved.value) warn('您还未划分区域')
    else handOut()
    if (unfinished) draw(unfinished)
  }

  function take(zones: DeliveryZone[]) {
    closeTool()
    const taken = zones.map((zone) => ({ zone: reactive({ ...deepClone(zone), area: deepClone(zone.area ?? []) }) }))
    for (const row of taken) setRing(row, row.zone.area)
    show(taken)
    changed.value = false
  }
  /** Shows these zones in place of all others. */
  function replace(zones: DeliveryZone[]) {
    if (open.closed) return
    take(zones)
    if (!zones.length) return
    fit(rows.value)
    shown()
  }

  /** Shows the host's new zones. Each zone keeps its row, which may be open in a form. */
  function follow(zones: DeliveryZone[]) {
    closeTool()
    const before = rows.value
    // A new zone comes back from its save with a number, where it stood.
    const rowOf = ({ id }: DeliveryZone, place: number) =>
      before.find(({ zone }) => id && zone.id === id) ?? before.find(({ zone }, at) => !zone.id && at === place)
    const followed = zones.map((zone, place) => {
      const row = rowOf(zone, place) ?? { zone: reactive({ ...zone }) }
      Object.assign(row.zone, zone)
      setRing(row, row.zone.area ?? [])
      return row
    })
    show(followed)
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
    if (isLocked() || !row || !(kilometres > 0)) return
    closeTool()
    const centre = shopPlace.value ? new open.service.LngLat(...shopPlace.value) : open.map.getCenter()
    setRing(row, circleRing(open.map, centre, kilometres))
    changed.value = true
    edit(row, rows.value)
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
    outlines.start(made)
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
    select: outlines.select,
    remove: outlines.remove,
    handOut,
    save,
    replace,
    makeCircle,
    finish: outlines.finish,
  }
}
export type Zones = ReturnType<typeof useZones>

/** What a ZoneBoard shows and operates: a `useZones`, or another editor of outlines. */
export interface BoardState<Row> extends Pick<
  Zones,
  'mode' | 'step' | 'ready' | 'waiting' | 'loading' | 'add' | 'finish'
> {
  rows: Readonly<Ref<Row[]>>
  current: Readonly<Ref<Row | undefined>>
  start: (open: OpenMap, geolocation: Geolocation) => unknown
  /** Missing where the form around the map saves. */
  save?: () => unknown
  select: (row: Row) => void
  remove: (row: Row) => void
}
