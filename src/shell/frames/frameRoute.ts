import { provide, shallowReactive, shallowRef, watch } from 'vue'
import {
  routeLocationKey,
  routerViewLocationKey,
  START_LOCATION,
  useRouter,
  type RouteLocationNormalizedLoaded,
} from 'vue-router'
import { store } from '@/store'
import { frameOf, hasUnsavedInput } from '../openScreens'
import { replaceScreen, showsOtherRecord } from '../reopen'

/** A tab that keeps no screen is new at each visit, unless something was typed there. */
const isKept = (path: string) => store.state.tagsView.cachedViews.includes(path) || hasUnsavedInput(path)

/** Beneath a full-window screen a frame stays as it is: everything in it keeps the address that it showed last. */
export function provideFrameRoute() {
  const { currentRoute } = useRouter()
  const shown = shallowRef(currentRoute.value)
  const frame = frameOf(shown.value)
  watch(
    currentRoute,
    (to, from) => {
      if (frameOf(to) !== frame) return
      const returns = frameOf(from) !== frame
      if (showsOtherRecord(to, shown.value) || (returns && !isKept(to.path))) replaceScreen(to.path)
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
