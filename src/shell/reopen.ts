import { nextTick, reactive } from 'vue'
import { isNavigationFailure, NavigationFailureType, type RouteLocationNormalized } from 'vue-router'
import { isChangingOwnQuery } from '@/core/keptScreen'
import { addressFilters } from '@/core/queryFilters'
import { store } from '@/store'
import { router } from './router'

/** "/redirect" followed by an address opens that screen anew. The frame and its other kept screens stay. */
const reopenPrefix = /^\/redirect(?=\/)/
export const isReopening = ({ path }: { path: string }) => reopenPrefix.test(path)
export const reopenedPath = ({ path }: { path: string }) => path.replace(reopenPrefix, '')

const timesReopened = reactive(new Map<string, number>())

/** Identifies the screen at a path. It changes on reopening, and for a `noCache` screen with its query. */
export const screenKey = ({ path }: { path: string }) => `${path}#${timesReopened.get(path) ?? 0}`

const recordOf = ({ query }: RouteLocationNormalized) => JSON.stringify(addressFilters(query))
export const showsOtherRecord = (to: RouteLocationNormalized, from: RouteLocationNormalized) =>
  !!to.meta.noCache && to.path === from.path && recordOf(to) !== recordOf(from) && !isChangingOwnQuery()

/** Drops the kept copy of the screen to reopen, and returns its address. */
export async function prepareReopening(to: RouteLocationNormalized) {
  const target = { path: reopenedPath(to), query: to.query, hash: to.hash }
  await store.dispatch('tagsView/delCachedView', target)
  // KeepAlive lets go of it at the next render.
  await nextTick()
  return target
}

/** The frame shows a new screen at this path. */
export const replaceScreen = (path: string) => void timesReopened.set(path, (timesReopened.get(path) ?? 0) + 1)

/** Replaces the screen once its address is the current one. Called once, at the start. */
export function followReopening() {
  router.afterEach(({ path, redirectedFrom }, _from, failure) => {
    // Reopening the shown screen ends as a navigation to where the router already is.
    const hasArrived = !failure || isNavigationFailure(failure, NavigationFailureType.duplicated)
    if (hasArrived && redirectedFrom && isReopening(redirectedFrom)) replaceScreen(path)
  })
}
