import { nextTick, watch } from 'vue'
import {
  isNavigationFailure,
  NavigationFailureType,
  type LocationQuery,
  type RouteLocationNormalized,
  type RouteMeta,
} from 'vue-router'
import { idInQuery } from '@/core/idInQuery'
import { isForbidden } from '@/core/request'
import { store } from '@/store'
import { isSwitchingWorkplace } from '@/store/ownWindow'
import { addPermittedRoutes, router } from './router'

/** The shop and the area that requests are sent for; 0 for none. A screen lives for one workplace. */
interface Workplace {
  merchantId: number
  areaId: number
}

export const workplaceKey = () => `${store.state.merchant.merchantId}:${store.state.agent.areaId}`
/** The workplace that the account's permission codes were read for. */
let codesReadFor = ''

/** These screens work for the chosen shop, if there is one: messages, logs, the account. */
export const staysInShop = ({ frame, app }: RouteMeta) => frame === 'WindowLayout' && !app

/** The workplace for an address, by its top-level route. What the address doesn't decide stays as it is. */
function workplaceOf(top: RouteMeta, query: LocationQuery): Workplace {
  const { frame, app } = top
  let { merchantId } = store.state.merchant
  let { areaId } = store.state.agent
  if (app === 'business' || app === 'diy' || app === 'scene' || staysInShop(top))
    merchantId = idInQuery(query.mid) ?? merchantId
  else if (frame === 'Layout' || (frame === 'ModuleLayout' && !app)) merchantId = 0
  if (app === 'business' || store.state.app.source === 'AGENT') areaId = idInQuery(query.area) ?? areaId
  return { merchantId, areaId }
}

/** Whether an address takes every open screen away, because it belongs to another shop or area. */
export function changesWorkplace(top: RouteMeta, query: LocationQuery) {
  const { merchantId, areaId } = workplaceOf(top, query)
  return `${merchantId}:${areaId}` !== workplaceKey()
}

/**
 * Makes the shop and area of an address the current ones, and reads the account's codes for them. Tells whether the account
 * may not enter there.
 */
export async function enterWorkplace(top: RouteMeta, query: LocationQuery, isCurrent: () => boolean): Promise<boolean> {
  const { merchantId, areaId } = workplaceOf(top, query)
  const { merchant, agent } = store.state
  if (!isCurrent()) return false
  if (merchantId !== merchant.merchantId || areaId !== agent.areaId) {
    // The old screens go first: they must send nothing under the new ids.
    isSwitchingWorkplace.value = true
    await nextTick()
    if (!isCurrent()) return false
    const changesArea = areaId !== agent.areaId
    // Both ids stand before the first read: the back end refuses a shop that is asked for with another area.
    if (changesArea) store.commit('agent/SET_AREA_ID', areaId)
    if (merchantId !== merchant.merchantId) void store.dispatch('merchant/setMerchantId', merchantId)
    if (changesArea) void store.dispatch('agent/setAreaId', areaId)
  } else {
    // They answer from the store, unless a link brought this shop or area to a new window, or the last read failed.
    if (merchantId) {
      store.dispatch('merchant/getMerchantInfo').catch(() => {})
      store.dispatch('merchant/getMerchantStoreConfig').catch(() => {})
    }
    if (areaId) store.dispatch('agent/getAreaInfo').catch(() => {})
  }
  // After a failure the old codes serve (the back end checks every request), and the next navigation tries again.
  const key = workplaceKey()
  if (codesReadFor === key) return false
  return reloadAccount().then(
    () => false,
    (error) => key === workplaceKey() && leaveRefusedWorkplace(error),
  )
}

/** Leaves a shop or area that the account may not enter: no later request is answered there. Tells whether it did. */
export function leaveRefusedWorkplace(error: unknown) {
  const { merchantId } = store.state.merchant
  const { areaId } = store.state.agent
  if (!isForbidden(error) || !(merchantId || areaId)) return false
  if (merchantId) void store.dispatch('merchant/setMerchantId', 0)
  if (areaId) void store.dispatch('agent/setAreaId', 0)
  return true
}

/** The first read of the account in this window, or after a sign-in. */
export async function loadAccount() {
  const key = workplaceKey()
  const { roles } = await store.dispatch('admin/getInfo')
  const { merchantInfo, merchantStoreConfig } = store.state.merchant
  // What was stored of the shop may be old: it is also opened and paused on phones and by its hours.
  if (merchantInfo) store.dispatch('merchant/getMerchantInfo', true).catch(() => {})
  addPermittedRoutes(await store.dispatch('permission/generateRoutes', roles))
  // So may its in-store settings. Only now the modules are known.
  if (Object.keys(merchantStoreConfig).length) store.dispatch('merchant/getMerchantStoreConfig', true).catch(() => {})
  codesReadFor = key
}

/** Codes, modules and apps differ by shop and area: a clerk in one shop may own another. */
async function reloadAccount() {
  const key = workplaceKey()
  codesReadFor = ''
  const lists = Promise.allSettled([store.dispatch('app/getModList'), store.dispatch('app/getAppList', true)])
  const [, answers] = await Promise.all([store.dispatch('admin/getInfo'), lists])
  if (key !== workplaceKey() || !store.state.admin.token) return
  const before = JSON.stringify(store.state.permission.addRoutes)
  const routes = await store.dispatch('permission/generateRoutes', store.state.admin.roles)
  if (JSON.stringify(routes) !== before) addPermittedRoutes(routes)
  // Without its own lists the old ones serve, and the next navigation tries again.
  if (answers.every(({ status }) => status === 'fulfilled')) codesReadFor = key
}

/** A screen chose the workplace itself: it stays, the other tabs close, and its address names the new area. */
function keepOnlyShownScreen() {
  const shown = router.currentRoute.value
  void store.dispatch('tagsView/delOthersViews', shown)
  const { areaId } = store.state.agent
  if (areaId && idInQuery(shown.query.area) && idInQuery(shown.query.area) !== areaId)
    void router.replace({ query: { ...shown.query, area: areaId }, hash: shown.hash })
}

/** The navigation that changed the workplace didn't arrive: enter the shown address again, with its own workplace. */
function returnToShownAddress() {
  if (!isSwitchingWorkplace.value) return
  const { matched, path, query, hash } = router.currentRoute.value
  if (matched.length) router.replace({ path, query, hash, force: true }).catch(() => {})
}

/** Keeps tabs and screens in step with the workplace. Called once, at the start. */
export function followWorkplace(isLatest: (to: RouteLocationNormalized) => boolean) {
  watch(
    workplaceKey,
    () => (isSwitchingWorkplace.value ? void store.dispatch('tagsView/delAllViews') : keepOnlyShownScreen()),
    { flush: 'sync' },
  )
  router.afterEach((to, _from, failure) => {
    if (!failure) isSwitchingWorkplace.value = false
    // A cancelled navigation has a successor, which ends the switch, unless it only led to the shown address.
    else if (!isNavigationFailure(failure, NavigationFailureType.cancelled) || isLatest(to)) returnToShownAddress()
  })
  router.onError((_error, to, from) => {
    if (to.fullPath !== from.fullPath) returnToShownAddress()
  })
}
