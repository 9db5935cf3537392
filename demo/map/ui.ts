import { MapType, type ControlOptions, ToolBar } from './controls'
import { Events } from './events'
import { LngLat, type PointLike } from './geo'
import { TileLayer } from './layers'
import type { StandInMap } from './map'
import { Marker } from './marker'
import { regeocode } from './services'

/** Chooses the ground like the plugin "AMap.MapType", with one more sheet to lay over it. */
class LayerSwitcher extends MapType {
  protected override readonly sheets = [{ text: '实时路况', layer: new TileLayer.Traffic() }, { text: '路网', layer: new TileLayer.RoadNet() }]
}
class Traffic extends MapType { protected override readonly grounds = [] }
class Zoom extends ToolBar { constructor(options: ControlOptions = {}) { super({ position: 'LT', ...options }) } }
const BasicControl = { LayerSwitcher, Traffic, Zoom }

interface PickerOptions { map: StandInMap; mode?: 'dragMap' | 'dragMarker'; iconStyle?: { url: string; size?: [number, number]; anchor?: [number, number]; ancher?: [number, number] }; zIndex?: number }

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
    const content = iconStyle && `<img src="${iconStyle.url}" width="${width}" height="${height}" alt="" draggable="false" style="display:block">`
    this.pin = new Marker({ content, anchor: iconStyle?.anchor ?? iconStyle?.ancher ?? (iconStyle ? [width / 2, height] : 'bottom-center'), zIndex, draggable: mode === 'dragMarker', bubble: true, clickable: false })
    if (mode === 'dragMap') this.pin.element.style.pointerEvents = 'none'
    this.pin.on('dragend', () => this.report(this.pin.getPosition()!))
  }
  private readonly follow = () => this.pin.setPosition(this.map.getCenter())
  private readonly rest = () => this.report(this.map.getCenter())

  start(point?: PointLike) {
    if (point) this.map.setCenter(point, true)
    this.pin.setPosition(point ?? this.map.getCenter())
    this.pin.setMap(this.map)
    if (this.mode === 'dragMap') this.map.on(['mapmove', 'zoomchange'], this.follow).on('moveend', this.rest)
    this.report(this.pin.getPosition()!)
  }
  stop() {
    this.pin.setMap(null)
    this.map.off(['mapmove', 'zoomchange'], this.follow).off('moveend', this.rest)
  }
  private report(position: LngLat) {
    const asked = ++this.asked
    setTimeout(() => {
      if (asked !== this.asked || !this.pin.getMap()) return
      const found = regeocode(position)
      this.emit('success', { position, address: found.formattedAddress, regeocode: found, nearestJunction: '', nearestRoad: found.addressComponent.street, nearestPOI: found.addressComponent.neighborhood, info: 'OK' })
    }, 60)
  }
}

const parts: Record<string, unknown> = { 'control/BasicControl': BasicControl, 'misc/PositionPicker': PositionPicker }
export const AMapUI = {
  version: '1.1',
  loadUI(names: string[], ready: (...loaded: unknown[]) => void) {
    const missing = names.filter((name) => !(name in parts))
    if (missing.length) throw new Error(`AMapUI has no ${missing.join()} here`)
    setTimeout(() => ready(...names.map((name) => parts[name])))
  },
}
