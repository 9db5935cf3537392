import * as controls from './controls'
import * as editors from './editors'
import { Events } from './events'
import { Bounds, GeometryUtil, LngLat, Pixel, Size } from './geo'
import { CustomLayer, HeatMap, Layer, TileLayer } from './layers'
import { StandInMap } from './map'
import { Icon, InfoWindow, Marker, Text, walking } from './marker'
import * as services from './services'
import * as shapes from './shapes'
import css from './map.css'
import { AMapUI } from './ui'

const { Control, ...controlPlugins } = controls
const { regeocode: _regeocode, here: _here, ...servicePlugins } = services

/** What has to be asked for by name before it is there, as with the real service. */
const plugins: Record<string, unknown> = {
  ...controlPlugins,
  ...servicePlugins,
  ...editors,
  HeatMap,
  Heatmap: HeatMap,
  Autocomplete: services.AutoComplete,
  OverView: controls.HawkEye,
  Adaptor: {},
  GeometryUtil,
}

const AMap: Record<string, unknown> = {
  version: '2.0',
  Map: StandInMap,
  Event: Events,
  event: Events,
  LngLat,
  Pixel,
  Size,
  Bounds,
  Icon,
  Marker,
  Text,
  InfoWindow,
  Control,
  Layer,
  TileLayer,
  CustomLayer,
  GeometryUtil,
  Polyline: shapes.Polyline,
  BezierCurve: shapes.BezierCurve,
  Polygon: shapes.Polygon,
  Circle: shapes.Circle,
  Rectangle: shapes.Rectangle,
  plugin(names: string | string[], ready?: () => void) {
    load([names].flat())
    setTimeout(() => ready?.())
  },
}
function load(names: string[]) {
  for (const name of names.map((given) => given.replace(/^AMap\./, ''))) {
    if (name === 'MoveAnimation') Object.assign(Marker.prototype, walking)
    else if (name in plugins) AMap[name] = plugins[name]
    else console.warn(`示意地图没有插件 AMap.${name}`)
  }
}

/** Called by the served script with the query of its own address. */
export function install(query: Record<string, string | undefined>) {
  if (!document.getElementById('amap-style'))
    document.head.append(Object.assign(document.createElement('style'), { id: 'amap-style', textContent: css }))
  load((query.plugin ?? '').split(',').filter(Boolean))
  Object.assign(window, { AMap })
  const { callback } = query
  if (callback) setTimeout(() => (window as unknown as Record<string, () => void>)[callback]?.())
}
Object.assign(AMap, { ui: AMapUI })
