import {
  computed,
  inject,
  onBeforeUnmount,
  provide,
  ref,
  shallowRef,
  watch,
  type InjectionKey,
  type ShallowRef,
} from 'vue'
import { store } from '@/store'
import { loadAMap, loadAMapUI } from './amap'
import type { Geolocation, MapService } from './mapService'
import { MarkerRegistry } from './markers'

export interface OpenMap {
  map: AMap.Map
  service: MapService
  markers: MarkerRegistry
  /** Late answers find out here that nobody needs them any more. */ closed: boolean
}
const openMap: InjectionKey<ShallowRef<OpenMap | undefined>> = Symbol('map')

const mapStyleOf = (theme: string) => `amap://styles/${theme === 'dark' ? 'dark' : 'normal'}`

/**
 * A map in an element of this component (`useTemplateRef`): made when the element is there, destroyed with it. It follows the theme unless
 * a style is given. `complete` runs when the map can be drawn on.
 */
export function useMap(
  element: Readonly<ShallowRef<HTMLDivElement | null>>,
  options: () => Partial<AMap.MapOptions>,
  complete: (open: OpenMap) => void = () => {},
) {
  const open = shallowRef<OpenMap>()
  const failed = ref(false)
  const style = computed(() => mapStyleOf(store.getters.theme))
  let ownStyle = false

  function close() {
    const gone = open.value
    if (!gone) return
    gone.closed = true
    open.value = undefined
    gone.markers.clear()
    gone.map.destroy()
  }
  async function load() {
    const box = element.value
    if (!box) return
    failed.value = false
    try {
      const service = await loadAMap()
      if (element.value !== box) return
      const given = options()
      ownStyle = !!given.mapStyle
      const map = new service.Map(box, { mapStyle: style.value, ...given })
      const made = { map, service, markers: new MarkerRegistry(map, service), closed: false }
      open.value = made
      map.on('complete', () => {
        if (!made.closed) complete(made)
      })
    } catch (error) {
      failed.value = element.value === box
      console.error(error)
    }
  }

  watch(
    element,
    () => {
      close()
      void load()
    },
    { flush: 'post' },
  )
  watch(style, (mapStyle) => {
    if (!ownStyle) open.value?.map.setMapStyle(mapStyle)
  })
  onBeforeUnmount(close)
  provide(openMap, open)
  return { open, failed, reload: load }
}

/** The map around this component. */
export function useOpenMap() {
  const open = inject(openMap)
  if (!open) throw new Error('There is no map around this component')
  return open
}

/** The controls of every map of the console. The position control is given back, since some maps ask it where the user is. */
export function addControls({ map, service }: OpenMap): Geolocation {
  const geolocation = new service.Geolocation({ enableHighAccuracy: true })
  map.addControl(geolocation)
  map.addControl(new service.Scale({ position: { left: '6px', bottom: '26px' } }))
  map.addControl(new service.ControlBar({ position: { right: '8px', top: '8px' } }))
  map.addControl(
    new service.HawkEye({ opened: false, showButton: false, width: '140px', borderStyle: 'solid', borderWidth: '1px' }),
  )
  void addLayerSwitcher(map)
  return geolocation
}

async function addLayerSwitcher(map: AMap.Map) {
  try {
    const library = await loadAMapUI()
    library.loadUI(['control/BasicControl'], ({ LayerSwitcher }) =>
      map.addControl(new LayerSwitcher({ position: { top: '10px', right: '188px' } })),
    )
  } catch {
    // The map does without it.
    console.error('地图加载失败')
  }
}
