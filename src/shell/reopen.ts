import { nextTick, reactive } from 'vue'
import { isNavigationFailure, NavigationFailureType, type RouteLocationNormalized } from 'vue-router'
import { addressFilters } from '@/core/queryFilters'
import { store } from '@/store'
import { router } from './router'

/** "/redirect" followed by an address opens that screen anew. The frame and its other kept screens stay. */
const reopenPrefix = /^\/redirect(?=\/)/
export const isReopening = ({ path }: { path: string }) => reopenPrefix.test(path)

const timesReopened = reactive(new Map<string, number>())

/** Identifies the screen at an address. It changes on reopening, and for a `noCache` screen with its query. */
export function screenKey({ path, query, meta }: Pick<RouteLocationNormalized, 'path' | 'query' | 'meta'>) {
  const record = meta.noCache ? JSON.stringify(addressFilters(query)) : ''
  return `${path}${record}#${timesReopened.get(path) ?? 0}`
}

/** Drops the kept copy of the screen to reopen, and returns its address. */
export async function prepareReopening({ path, query, hash }: RouteLocationNormalized) {
  const target = { path: path.replace(reopenPrefix, ''), query, hash }
  await store.dispatch('tagsView/delCachedView', target)
  // KeepAlive lets go of it at the next render.
  await nextTick()
  return target
}

/** Replaces the screen once its address is the current one. Called once, at the start. */
export function followReopening() {
  router.afterEach(({ path, redirectedFrom }, _from, failure) => {
    // Reopening the shown screen ends as a navigation to where the router already is.
    const hasArrived = !failure || isNavigationFailure(failure, NavigationFailureType.duplicated)
    if (hasArrived && redirectedFrom && isReopening(redirectedFrom))
      timesReopened.set(path, (timesReopened.get(path) ?? 0) + 1)
  })
}
