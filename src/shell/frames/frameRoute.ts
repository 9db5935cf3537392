import { provide, shallowReactive, shallowRef, watch } from 'vue'
import {
  routeLocationKey,
  routerViewLocationKey,
  START_LOCATION,
  useRouter,
  type RouteLocationNormalizedLoaded,
} from 'vue-router'
import { frameOf } from '../openScreens'
import { replaceScreen, showsOtherRecord } from '../reopen'

/** Beneath a full-window screen a frame stays as it is: everything in it keeps the address that it showed last. */
export function provideFrameRoute() {
  const { currentRoute } = useRouter()
  const shown = shallowRef(currentRoute.value)
  const frame = frameOf(shown.value)
  watch(
    currentRoute,
    (to) => {
      if (frameOf(to) !== frame) return
      if (showsOtherRecord(to, shown.value)) replaceScreen(to.path)
      shown.value = to
    },
    { flush: 'sync' },
  )
  provide(routerViewLocationKey, shown)

  const ownRoute = {} as RouteLocationNormalizedLoaded
  for (const field of Object.keys(START_LOCATION) as (keyof RouteLocationNormalizedLoaded)[])
    Object.defineProperty(ownRoute, field, { enumerable: true, get: () => shown.value[field] })
  provide(routeLocationKey, shallowReactive(ownRoute))
}
