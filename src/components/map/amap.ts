import { loadScript } from '@/core/browser'
import { apiHost, environment } from '@/core/environment'
import type { MapService, MapUI } from './mapService'

/** The service loads them in this order, before it reports that it is there. */
const plugins = [
  'Adaptor',
  'AutoComplete',
  'PlaceSearch',
  'Scale',
  'OverView',
  'ToolBar',
  'ControlBar',
  'HawkEye',
  'MapType',
  'PolygonEditor',
  'Geocoder',
  'GeometryUtil',
  'Geolocation',
  'DistrictSearch',
  'Weather',
  'HeatMap',
  'Riding',
].map((name) => `AMap.${name}`)
const longestWait = 20_000

export interface MapKeys {
  key: string
  code: string
}
let configured: Partial<MapKeys> = {}

/** The keys of the system configuration, handed in once at the start. They count only as a pair. */
export function setMapKeys(keys: Partial<MapKeys>) {
  configured = keys
}

function chosenKeys(): MapKeys {
  const { key, code } = configured
  if (key && code) return { key, code }
  const { mapKey, mapCode, mapSecondKey, mapSecondCode } = environment
  return mapKey.length > 30 ? { key: mapKey, code: mapCode } : { key: mapSecondKey, code: mapSecondCode }
}

const loaded = () => (window.AMap?.Map ? (window.AMap as unknown as MapService) : undefined)
let loading: Promise<MapService> | undefined
let attempts = 0

/** The map service, loaded at the first call, however many ask. After a failure the next call tries again. */
export async function loadAMap(): Promise<MapService> {
  // While it loads, the service is already there in part.
  return (
    loading ??
    loaded() ??
    (loading = load().finally(() => {
      loading = undefined
    }))
  )
}

async function load(): Promise<MapService> {
  const { key, code } = chosenKeys()
  window._AMapSecurityConfig =
    key && key === environment.mapProxiedKey ? { serviceHost: `${apiHost()}/_AMapService` } : { securityJsCode: code }
  const callback = `onMapReady${++attempts}`
  const ready = new Promise<void>((resolve) => Object.assign(window, { [callback]: resolve }))
  const query = `v=2.0&key=${encodeURIComponent(key)}&plugin=${plugins.join()}&callback=${callback}`
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    const tooLate = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error('timeout')), longestWait)
    })
    await Promise.race([Promise.all([loadScript(`${environment.mapScript}?${query}`), ready]), tooLate])
  } catch {
    // The cause names the script's address, and with it the key.
    throw new Error('地图加载失败')
  } finally {
    clearTimeout(timer)
  }
  const service = loaded()
  if (!service) throw new Error('地图加载失败')
  return service
}

/** Plugins that only some screens need, such as "AMap.MoveAnimation", which lets markers walk. */
export async function loadMapPlugins(names: string[]): Promise<MapService> {
  const service = await loadAMap()
  await new Promise<void>((resolve) => service.plugin(names, resolve))
  return service
}

/** The map service's UI library: the layer switcher and the position picker. */
export async function loadAMapUI(): Promise<MapUI> {
  // The library loads its parts by the page's scheme, which on the desktop is our own.
  if (!/^https?:$/.test(location.protocol)) window.AMapUIProtocol = 'https:'
  if (!window.AMapUI) await loadScript(environment.mapUIScript)
  if (!window.AMapUI) throw new Error('地图控件加载失败')
  return window.AMapUI
}
