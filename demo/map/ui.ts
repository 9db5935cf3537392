/*
 * Supplies map controls and a pin that finds addresses, and hands them out by module name. The
 * controls adjust what MapType and ToolBar already do. PositionPicker ties a Marker to the map's
 * events and turns a settled position into a 'success' event. Callers reach them through
 * AMapUI.loadUI, which looks names up in a fixed table.
 */
import { MapType, type ControlOptions, ToolBar } from './controls'
import { Events } from './events'
import { LngLat, type PointLike } from './geo'
import { TileLayer } from './layers'
import type { StandInMap } from './map'
import { Icon, Marker } from './marker'
import { regeocode } from './services'

/** Chooses the ground like the plugin "AMap.MapType", folded away behind a button and with one more sheet to lay over it. */
class LayerSwitcher extends MapType {
  protected override build(map: StandInMap) {
    super.build(map)
    const [open, choices] = [document.createElement('button'), document.createElement('div')]
    Object.assign(open, {
      type: 'button',
      title: '图层',
      innerHTML:
        '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" stroke="currentColor" stroke-width="1.5" stroke-linejoin="round"><path d="M9 2l7 3.6-7 3.6-7-3.6zM2 9.2l7 3.6 7-3.6M2 12.6l7 3.6 7-3.6"/></svg>',
    })
    choices.className = 'amap-maptype'
    // Spreading copies the live children collection into a list first, so moving the nodes skips
    // none. The button joins afterwards, or it would be moved into choices too.
    choices.append(...this.element.children)
    this.element.classList.replace('amap-maptype', 'amap-switcher')
    this.element.append(open, choices)
  }
  protected override readonly sheets = [
    { text: '实时路况', layer: new TileLayer.Traffic() },
    { text: '路网', layer: new TileLayer.RoadNet() },
  ]
}
class Traffic extends MapType {
  protected override readonly grounds = []
}
class Zoom extends ToolBar {
  constructor(options: ControlOptions = {}) {
    super({ position: 'LT', ...options })
  }
}
const BasicControl = { LayerSwitcher, Traffic, Zoom }

interface PickerOptions {
  map: StandInMap
  mode?: 'dragMap' | 'dragMarker'
  iconStyle?: { url: string; size?: [number, number]; anchor?: [number, number]; ancher?: [number, number] }
  zIndex?: number
}

/** Reports the address under a pin: the map is dragged below it, or the pin over the map. */
class PositionPicker extends Events {
  private readonly map: StandInMap
  private readonly mode: 'dragMap' | 'dragMarker'
  private readonly pin: Marker
  private asked = 0
  constructor({ map, mode = 'dragMap', iconStyle, zIndex = 200 }: PickerOptions) {
    super()
    this.map = map
    this.mode = mode
    const [width, height] = iconStyle?.size ?? [26, 34]
    const icon = iconStyle && new Icon({ image: iconStyle.url, size: [width, height], imageSize: [width, height] })
    // A given anchor wins, then ancher. A custom icon with neither is held at the middle of its
    // lower edge: the default 26 by 34 gives [13, 34].
    this.pin = new Marker({
      icon,
      anchor: iconStyle?.anchor ?? iconStyle?.ancher ?? (iconStyle ? [width / 2, height] : 'bottom-center'),
      zIndex,
      draggable: mode === 'dragMarker',
      bubble: true,
      clickable: false,
    })
    // Lets the pointer through to the map, which is what has to move in this mode.
    if (mode === 'dragMap') this.pin.element.style.pointerEvents = 'none'
    this.pin.on('dragend', () => this.report(this.pin.getPosition()!))
  }
  /**
   * An arrow kept in a field, so that stop() can hand off() the very function that start()
   * registered.
   */
  private readonly follow = () => this.pin.setPosition(this.map.getCenter())
  private readonly rest = () => this.report(this.map.getCenter())

  start(point?: PointLike) {
    if (point) this.map.setCenter(point, true)
    this.pin.setPosition(point ?? this.map.getCenter())
    this.pin.setMap(this.map)
    if (this.mode === 'dragMap') this.map.on(['mapmove', 'zoomchange'], this.follow).on('moveend', this.rest)
    this.report(this.pin.getPosition()!)
  }
  /**
   * Taking the pin off the map also silences a report still waiting, since its timer checks
   * getMap().
   */
  stop() {
    this.pin.setMap(null)
    this.map.off(['mapmove', 'zoomchange'], this.follow).off('moveend', this.rest)
  }
  /**
   * Waits 60 ms so that a burst of calls gives one answer. With reports at 0 and 40 ms, the first
   * timer wakes at 60, finds asked at 2 instead of its own 1 and returns; the second emits at 100.
   */
  private report(position: LngLat) {
    const asked = ++this.asked
    setTimeout(() => {
      if (asked !== this.asked || !this.pin.getMap()) return
      const found = regeocode(position)
      this.emit('success', {
        position,
        address: found.formattedAddress,
        regeocode: found,
        nearestJunction: '',
        nearestRoad: found.addressComponent.street,
        nearestPOI: found.addressComponent.neighborhood,
        info: 'OK',
      })
    }, 60)
  }
}

const parts: Record<string, unknown> = { 'control/BasicControl': BasicControl, 'misc/PositionPicker': PositionPicker }
export const AMapUI = {
  version: '1.1',
  // An unknown name throws at once, before ready is scheduled. Otherwise ready runs in a later
  // task, with the parts in the order of names.
  loadUI(names: string[], ready: (...loaded: unknown[]) => void) {
    const missing = names.filter((name) => !(name in parts))
    if (missing.length) throw new Error(`AMapUI has no ${missing.join()} here`)
    setTimeout(() => ready(...names.map((name) => parts[name])))
  },
}
