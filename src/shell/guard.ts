import type { LocationQuery, RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import type { RouteMeta, Source } from '@/core/routeTypes'
import { store } from '@/store'
import { hasPermission } from '@/store/permission'
import { settingsDefaults } from '@/store/settings'
import { progress } from './progress'
import { followReopening, isReopening, prepareReopening } from './reopen'
import { asyncRoutes, resolveInAllRoutes, router } from './router'
import { enterWorkplace, followWorkplace, idInQuery, isAreaModule, loadAccount } from './workplace'

const loginPaths: Record<string, string> = { SYS: '/login', AGENT: '/agentLogin', MERCHANT: '/merchant' }
export const loginPathOf = (source: string) => loginPaths[source] ?? '/login'

/** The meta of the record itself: the router mixes those of its parents into `route.meta`. */
export const ownMeta = (route: Pick<RouteLocationNormalized, 'matched'>): RouteMeta => route.matched.at(-1)?.meta ?? {}

export function getPageTitle(routeTitle?: string, applicationTitle = settingsDefaults.title): string {
  const title = applicationTitle || '柯瓦数联'
  if (!routeTitle) return title
  return title === ' ' ? routeTitle : `${routeTitle} - ${title}`
}

function decodeToken(text: string): string {
  try {
    const bytes = Uint8Array.from(atob(text.replaceAll('-', '+').replaceAll('_', '/')), (character) =>
      character.charCodeAt(0),
    )
    return new TextDecoder().decode(bytes)
  } catch {
    return text
  }
}

/** Installs the guard and everything that follows a navigation. */
export function installGuard() {
  router.beforeEach(routeGuard)
  router.afterEach((to, _from, failure) => {
    if (!failure) enterModule(to)
  })
  followWorkplace()
  followReopening()

  // The router listens to the address bar only after its first navigation, which would undo an earlier change.
  const followAddressBar = () => void router.replace(location.hash.slice(1) || '/')
  const stopFollowing = () => window.removeEventListener('popstate', followAddressBar)
  window.addEventListener('popstate', followAddressBar)
  router.isReady().then(stopFollowing, stopFollowing)
}

let latestTarget: RouteLocationNormalized | undefined

/** Signs in or leads to the login page; then settles shop, area and permission codes before the screen is created. */
async function routeGuard(to: RouteLocationNormalized): Promise<RouteLocationRaw | true> {
  latestTarget = to
  const outcome = await decide(to)
  // A superseded navigation must not redirect: that would cancel the newer one.
  return latestTarget === to ? outcome : true
}

async function decide(to: RouteLocationNormalized): Promise<RouteLocationRaw | true> {
  progress.start()
  document.title = getPageTitle(ownMeta(to).title)
  const { safeToken, ...query } = to.query
  const sameAddress = (): RouteLocationRaw => ({ path: to.path, query, hash: to.hash, replace: true })
  // Remove the token from the address and the history.
  const proceed = () => (safeToken === undefined ? true : sameAddress())

  const carriedToken = store.state.admin.token ? undefined : takeSourceAndToken(to)
  if (carriedToken) await store.dispatch('admin/login', carriedToken)

  const loginPath = loginPathOf(store.state.app.source)
  const toLogin = (): RouteLocationRaw => ({ path: loginPath, query: { ...query, redirect: to.path } })
  if (!store.state.admin.token) return ownMeta(to).white ? proceed() : toLogin()
  if (to.path === loginPath) return '/'
  if (store.state.admin.roles.length) return (await prepareScreen(to, query)) ?? proceed()

  try {
    // Download the route tables while the account is read; `loadAccount` reports a failure.
    asyncRoutes().catch(() => {})
    await loadAccount()
    // Match the address again, now against the permitted routes.
    return sameAddress()
  } catch (error) {
    // A newer navigation may have brought a valid token: don't clear that one.
    if (latestTarget === to) await store.dispatch('admin/resetToken')
    console.error(error instanceof Error ? error.message : error)
    return toLogin()
  }
}

/** Before sign-in the address sets the source. Returns the shop owner's token, if it carries one. */
function takeSourceAndToken(to: RouteLocationNormalized): string | undefined {
  const { safeToken, changeSource, source: given } = to.query
  let source: string = store.state.app.source
  let token: string | undefined
  if (changeSource) source = String(changeSource)
  else if (safeToken && given === 'MERCHANT') {
    source = 'MERCHANT'
    token = decodeToken(String(safeToken))
  } else if (ownMeta(to).app === 'business') source = 'MERCHANT'
  if (source !== store.state.app.source) store.commit('app/CHANGE_SOURCE', source as Source)
  return token
}

/** Brings the store into the state that the screen needs. Returns a redirect where the address can't open as it is. */
async function prepareScreen(to: RouteLocationNormalized, query: LocationQuery): Promise<RouteLocationRaw | undefined> {
  if (isReopening(to)) return prepareReopening(to)
  // An address that the current codes don't permit arrives as "/404"; the codes of its own shop may permit it.
  const unknownPath = to.path === '/404' ? to.redirectedFrom?.path : undefined
  const target = unknownPath ? await resolveInAllRoutes(unknownPath) : to
  const top = target.matched[0]?.meta ?? {}
  if (ownMeta(target).white) return

  const areaModule = !unknownPath && isAreaModule(top.mod) ? top.mod : undefined
  const completed = areaModule && completeAddress(to, top, query)
  if (completed) return completed
  const changesModule = areaModule && areaModule !== store.state.app.mod
  if (changesModule) store.commit('app/CHANGE_MODULE', areaModule)

  const routesBefore = store.state.permission.addRoutes
  await enterWorkplace(top, query, () => latestTarget === to)
  // Only now, or the module's apps would be read for the previous shop.
  if (changesModule) store.dispatch('app/getAppList', true).catch(() => {})
  if (store.state.permission.addRoutes !== routesBefore) {
    // Match again if the new codes lead to another record: to a screen that was forbidden, or to "/404".
    const matchedNow = router.resolve(target.path).matched.at(-1)
    if (matchedNow?.path !== to.matched.at(-1)?.path) return { path: target.path, query, hash: to.hash }
  }
  if (!hasPermission(store.state.admin.roles, { meta: ownMeta(to) })) return '/401'
}

/** Adds the agent's area and the chosen shop to an address without them. With none chosen, leads to the dashboard. */
function completeAddress(to: RouteLocationNormalized, { app }: RouteMeta, query: LocationQuery) {
  const needed: Record<string, number> = {}
  if (store.state.app.source === 'AGENT') needed.area = store.state.agent.areaId
  if (app === 'business') needed.mid = store.state.merchant.merchantId

  const entries = Object.entries(needed)
  if (entries.some(([key, chosenId]) => !chosenId && !idInQuery(query[key]))) return '/'
  const missing = entries.filter(([key]) => !query[key])
  if (missing.length) return { path: to.path, query: { ...query, ...Object.fromEntries(missing) }, hash: to.hash }
}

/** Makes the screen's module the current one before its first request. Full-window screens keep the module as it is. */
function enterModule(to: RouteLocationNormalized) {
  const { frame, mod = 'sys' } = to.matched[0]?.meta ?? {}
  if (!frame || frame === 'WindowLayout') return
  if (mod !== store.state.app.mod) void store.dispatch('app/changeModule', mod)
}
