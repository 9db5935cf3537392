/*
 * Keeps the options of a thing on a map and the map it currently lies on, and leaves bounds and
 * placing to subclasses. Most option changes go through change, which asks the current map for a
 * redraw. A change of map goes through setMap, which lets the old map forget the overlay before
 * the new one keeps it, then calls moved.
 */
import type { Camera } from './camera'
import { Events } from './events'
import type { Bounds } from './geo'
import type { StandInMap } from './map'

export interface OverlayOptions {
  map?: StandInMap | null
  visible?: boolean
  zIndex?: number
  zooms?: [number, number]
  extData?: unknown
  cursor?: string
  draggable?: boolean
  /** Lets the map hear what the mouse does on the overlay. */
  bubble?: boolean
}

/** Whatever lies on a map. */
export abstract class Overlay<Options extends OverlayOptions = OverlayOptions> extends Events {
  abstract readonly className: string
  protected map: StandInMap | null = null
  constructor(protected options: Options) {
    super()
  }

  abstract getBounds(): Bounds | undefined
  /** Called whenever the map moved or the overlay changed. */
  abstract place(camera: Camera): void
  /** Called when the overlay comes to a map or leaves it. */
  protected moved() {}

  /** Options are only changed through here, so that the map draws what holds. */
  protected change(options: Partial<Options>) {
    // The object handed to the constructor is written to, so its owner sees the change. A key set
    // to undefined also overwrites: zIndex then falls back to 10.
    Object.assign(this.options, options)
    this.map?.redraw(this)
  }
  get shown() {
    // Both ends of the zoom range count as inside.
    const [from, to] = this.options.zooms ?? [0, 30]
    return this.options.visible !== false && !!this.map && this.map.getZoom() >= from && this.map.getZoom() <= to
  }
  get level() {
    return this.options.zIndex ?? 10
  }
  get bubbles() {
    return !!this.options.bubble
  }

  setMap(map: StandInMap | null | undefined) {
    // Setting the same map again neither registers the overlay twice nor calls moved.
    if (this.map === (map ?? null)) return
    this.map?.forget(this)
    this.map = map ?? null
    this.map?.keep(this)
    this.moved()
  }
  addTo(map: StandInMap) {
    this.setMap(map)
  }
  add(map: StandInMap) {
    this.setMap(map)
  }
  remove() {
    this.setMap(null)
  }
  destroy() {
    this.setMap(null)
    this.clearEvents()
  }
  getMap() {
    return this.map
  }
  show() {
    this.change({ visible: true } as Partial<Options>)
  }
  hide() {
    this.change({ visible: false } as Partial<Options>)
  }
  getVisible() {
    return this.options.visible !== false
  }
  getOptions() {
    return { ...this.options }
  }
  setOptions(options: Partial<Options>) {
    // The map is kept out of the stored options; null takes the overlay off, undefined leaves it
    // where it is.
    const { map, ...rest } = options
    this.change(rest as Partial<Options>)
    if (map !== undefined) this.setMap(map)
  }
  getExtData() {
    return this.options.extData ?? {}
  }
  setExtData(extData: unknown) {
    this.options.extData = extData
  }
  getzIndex() {
    return this.level
  }
  setzIndex(zIndex: number) {
    this.change({ zIndex } as Partial<Options>)
  }
  getDraggable() {
    return !!this.options.draggable
  }
  setDraggable(draggable: boolean) {
    this.change({ draggable } as Partial<Options>)
  }
  getCursor() {
    return this.options.cursor
  }
  setCursor(cursor: string) {
    this.change({ cursor } as Partial<Options>)
  }
}
