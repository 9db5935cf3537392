/*
 * Describes the map service and its UI library to the type checker, on top of the global `AMap`
 * types that this import brings in. `Completed` lists the classes whose declarations are replaced,
 * and `MapService` is the package's `AMap` with these put in place. `loadAMap` hands out the
 * service under that type, and screens construct geocoders, searches and controls from it. Most
 * lookups answer through a callback, with a status first or, for the weather, an error first.
 * `MapUI` covers the separate library, whose parts are fetched by name.
 */
import '@amap/amap-jsapi-types'

/** The part of the map service that its own types leave out or tell wrong, as far as the console uses it. */

export type Point = AMap.LngLat | [number, number]
/**
 * The result has the same type for every status, so the checker won't remind a caller to look at
 * the status before reading the result.
 */
type Reply<Result> = (status: 'complete' | 'no_data' | 'error', result: Result) => void

export interface AddressComponent {
  province: string
  /** Where a part has no name, the service gives an empty list. */
  city: string | never[]
  /**
   * An empty list counts as true in a condition, so `district || township` would keep the list.
   * Test the length or the type instead.
   */
  district: string | never[]
  township: string | never[]
  adcode: string
  citycode: string
}
export interface Regeocode {
  formattedAddress: string
  addressComponent: AddressComponent
}
export interface Geocoder {
  getAddress(point: Point, reply: Reply<{ info: string; regeocode: Regeocode }>): void
  /**
   * The other direction: from an address to points. The reply holds a list, which can have several
   * matches or none.
   */
  getLocation(
    address: string,
    reply: Reply<{ info: string; geocodes: { location: AMap.LngLat; formattedAddress: string }[] }>,
  ): void
}

export interface Place {
  id: string
  name: string
  /**
   * May be an empty list as in `AddressComponent`, so it can't be shown as text unchecked.
   */
  address: string | never[]
  location: AMap.LngLat
  pname?: string
  cityname?: string
  adname?: string
}
export interface PlaceSearch {
  search(keyword: string, reply: Reply<{ info: string; poiList: { count: number; pois: Place[] } }>): void
}
export interface Tip {
  id: string
  name: string
  district: string
  address: string | never[]
  /**
   * Some tips have no position. Check before moving a map there.
   */
  location?: AMap.LngLat | ''
}
export interface AutoComplete {
  search(keyword: string, reply: Reply<{ info: string; tips: Tip[] }>): void
}

export interface District {
  name: string
  adcode: string
  level: string
  center: AMap.LngLat
  /**
   * One inner list for each closed outline, as an area can consist of several pieces. It may be
   * absent, so a district can't be drawn without checking.
   */
  boundaries?: AMap.LngLat[][]
}
export interface DistrictSearch {
  setLevel(level: 'country' | 'province' | 'city' | 'district'): void
  /**
   * Unlike the lists in the other replies, `districtList` may be missing altogether.
   */
  search(keyword: string, reply: Reply<{ info: string; districtList?: District[] }>): void
}

/** Metres and seconds. */
export interface Route {
  distance: number
  time: number
}
export interface Riding {
  /**
   * The reply can be left out when drawing the route on the map given in `RidingOptions` is
   * enough.
   */
  search(from: Point, to: Point, reply?: Reply<{ info: string; routes: Route[] }>): void
  clear(): void
}
export interface RidingOptions {
  map?: AMap.Map
  hideMarkers?: boolean
  autoFitView?: boolean
  isOutline?: boolean
  outlineColor?: string
}

export interface LiveWeather {
  info: string
  weather: string
  /**
   * Either type may arrive. Convert it before calculating, as "+" would join text: "20" + 1 gives
   * "201".
   */
  temperature: number | string
  windDirection: string
  windPower: string
  humidity: string
  reportTime: string
}
export interface DayWeather {
  date: string
  week: string
  dayWeather: string
  nightWeather: string
  dayTemp: number | string
  nightTemp: number | string
  dayWindDir: string
  nightWindDir: string
  dayWindPower: string
  nightWindPower: string
}
export interface Weather {
  /**
   * The error comes first here, not a status as in `Reply`, and `live` is missing when there is
   * nothing to tell.
   */
  getLive(place: string, reply: (error: unknown, live?: LiveWeather) => void): void
  getForecast(
    place: string,
    reply: (error: unknown, forecast?: { info: string; forecasts: DayWeather[] }) => void,
  ): void
}

/**
 * Both a control that can be added to a map and a lookup that can be called by itself.
 */
export interface Geolocation extends AMap.Control {
  getCurrentPosition(
    reply?: (status: 'complete' | 'error', result: { position: AMap.LngLat; formattedAddress?: string }) => void,
  ): void
}
export interface HeatMap {
  setDataSet(data: { data: { lng: number; lat: number; count: number }[]; max: number }): void
  show(): void
  hide(): void
  /**
   * Null takes the layer off its map.
   */
  setMap(map: AMap.Map | null): void
}
export interface HeatMapOptions {
  radius?: number
  gradient?: Record<number, string>
  opacity?: [number, number]
  zooms?: [number, number]
  '3d'?: { heightBezier?: number[]; gridSize?: number; heightScale?: number }
}

export interface Edges {
  top?: string
  right?: string
  bottom?: string
  left?: string
}
interface ControlOptions {
  position?: Edges | 'LT' | 'RT' | 'LB' | 'RB'
  offset?: [number, number]
}
/**
 * A class whose constructor takes nothing but optional options. Classes that need the map as their
 * first argument, such as `HeatMap` and `PolygonEditor`, are written out in `Completed`.
 */
type Maker<Made, Options = object> = new (options?: Options) => Made
export interface HawkEyeOptions extends ControlOptions {
  opened?: boolean
  showButton?: boolean
  width?: string
  height?: string
  borderStyle?: string
  borderWidth?: string
  borderColor?: string
}

export interface MarkerOptions extends AMap.MarkerOptions {
  animation?: 'AMAP_ANIMATION_NONE' | 'AMAP_ANIMATION_DROP' | 'AMAP_ANIMATION_BOUNCE'
}
/**
 * Taken from the third parameter of the package's own constructor, so it follows when the package
 * changes.
 */
type EditorOptions = ConstructorParameters<typeof AMap.PolygonEditor>[2]

/**
 * A name added here hides the package's declaration of that name completely, so the entry must
 * describe all that the console uses of the class. The types promise these classes at once, but a
 * plugin's class exists only after its plugin was loaded.
 */
interface Completed {
  Marker: Maker<AMap.Marker, MarkerOptions>
  Polygon: Maker<AMap.Polygon, AMap.PolygonOptions>
  PolygonEditor: new (map: AMap.Map, polygon?: AMap.Polygon, options?: EditorOptions) => AMap.PolygonEditor
  Scale: Maker<AMap.Control, ControlOptions>
  ToolBar: Maker<AMap.Control, ControlOptions>
  ControlBar: Maker<AMap.Control, ControlOptions>
  HawkEye: Maker<AMap.Control, HawkEyeOptions>
  MapType: Maker<AMap.Control, ControlOptions & { defaultType?: 0 | 1; showTraffic?: boolean; showRoad?: boolean }>
  Geolocation: Maker<
    Geolocation,
    ControlOptions & {
      enableHighAccuracy?: boolean
      panToLocation?: boolean
      zoomToAccuracy?: boolean
      showMarker?: boolean
      showCircle?: boolean
    }
  >
  HeatMap: new (map: AMap.Map, options?: HeatMapOptions) => HeatMap
  Geocoder: Maker<Geocoder, { city?: string; extensions?: 'base' | 'all' }>
  PlaceSearch: Maker<PlaceSearch, { city?: string; citylimit?: boolean; pageSize?: number }>
  AutoComplete: Maker<AutoComplete, { city?: string; citylimit?: boolean }>
  DistrictSearch: Maker<DistrictSearch, { level?: string; subdistrict?: number; extensions?: 'base' | 'all' }>
  Riding: Maker<Riding, RidingOptions>
  /**
   * Shares the types of `Riding`, as the same calls are used. It isn't among the plugins loaded at
   * the start: call `loadMapPlugins(['AMap.Driving'])` before constructing one.
   */
  Driving: Maker<Riding, RidingOptions>
  Weather: Maker<Weather>
}

/** The loaded map service. */
export type MapService = Omit<typeof AMap, keyof Completed> & Completed

export interface BasicControl {
  /**
   * The corners are in small letters here but in capitals in `ControlOptions`, so "LT" doesn't
   * fit. An `Edges` object fits both.
   */
  LayerSwitcher: Maker<AMap.Control, { position?: Edges | 'lt' | 'rt' | 'lb' | 'rb' }>
}
export interface PositionPicker {
  /**
   * Listen before calling `start`, so that no result is missed.
   */
  on(type: 'success', run: (found: { address: string; position: AMap.LngLat; regeocode: Regeocode }) => void): void
  on(type: 'fail', run: () => void): void
  start(point?: Point): void
  stop(): void
}
/**
 * The keys are the names that `loadUI` accepts. The first part is an object that holds a control
 * class, the second is a class itself. A further part needs an entry here before it can be loaded.
 */
interface Parts {
  'control/BasicControl': BasicControl
  'misc/PositionPicker': Maker<
    PositionPicker,
    {
      map: AMap.Map
      mode?: 'dragMap' | 'dragMarker'
      iconStyle?: { url: string; size: [number, number]; ancher: [number, number] }
    }
  >
}
/** The map service's UI library. */
export interface MapUI {
  /**
   * Takes exactly one name, from which the type of `part` follows: 'control/BasicControl' hands
   * `ready` a `BasicControl`.
   */
  loadUI<Name extends keyof Parts>(names: [Name], ready: (part: Parts[Name]) => void): void
}

declare global {
  interface Window {
    AMapUI?: MapUI
    AMapUIProtocol?: string
    /**
     * Either the code itself or the host that stands in for it, never both. `load` sets it before
     * it asks for the script.
     */
    _AMapSecurityConfig?: { securityJsCode: string } | { serviceHost: string }
  }
}
