import { ref } from 'vue'
import {
  isNavigationFailure,
  NavigationFailureType,
  type LocationQuery,
  type RouteLocationNormalized,
  type RouteLocationRaw,
  type RouteMeta as RouterMeta,
} from 'vue-router'
import { fetchAdminInfo } from '@/api/AdminApi'
import { idInQuery } from '@/core/idInQuery'
import { isForbidden } from '@/core/request'
import { isSource, type RouteMeta, type Source } from '@/core/routeTypes'
import { store } from '@/store'
import { isSwitchingWorkplace } from '@/store/ownWindow'
import { hasPermission, isForSource } from '@/store/permission'
import { settingsDefaults } from '@/store/settings'
import { progress } from './progress'
import { guardUnsavedInput, mayDropScreens } from './openScreens'
import { followReopening, isReopening, prepareReopening, reopenedPath } from './reopen'
import { asyncRoutes, resolveInAllRoutes, router } from './router'
import {
  changesWorkplace,
  enterWorkplace,
  followWorkplace,
  leaveRefusedWorkplace,
  loadAccount,
  staysInShop,
} from './workplace'

const loginPaths: Record<Source, string> = { SYS: '/login', AGENT: '/agentLogin', MERCHANT: '/merchant' }
export const loginPathOf = (source: Source) => loginPaths[source]
/** Where a login page leads to: the address that waits for the sign-in. */
export const waitingAddress = ({ redirect, ...query }: LocationQuery) => ({ path: String(redirect || '/'), query })
export const isLoginPath = (path: string) => Object.values(loginPaths).includes(path)

/** The address that waits while the account, or what it may open, could not be read. */
export const unreadAddress = ref('')

/** The meta of the record itself: the router mixes those of its parents into `route.meta`. */
export const ownMeta = (route: Pick<RouteLocationNormalized, 'matched'>): RouteMeta => route.matched.at(-1)?.meta ?? {}

function getPageTitle(routeTitle?: string, applicationTitle = settingsDefaults.title): string {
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
  router.afterEach((to, from, failure) => {
    if (isNavigationFailure(failure, NavigationFailureType.aborted)) document.title = getPageTitle(ownMeta(from).title)
    // Signing in anew may lead to the login page that is already the current one.
    if (!failure || isNavigationFailure(failure, NavigationFailureType.duplicated)) unreadAddress.value = ''
    if (!failure) enterModule(to)
  })
  guardUnsavedInput()
  followWorkplace((to) => to === latestTarget)
  followReopening()

  // The router listens to the address bar only after its first navigation, which would undo an earlier change.
  const followAddressBar = () => void router.replace(location.hash.slice(1) || '/')
  const stopFollowing = () => window.removeEventListener('popstate', followAddressBar)
  window.addEventListener('popstate', followAddressBar)
  router.isReady().then(stopFollowing, stopFollowing)
}

let latestTarget: RouteLocationNormalized | undefined

/** Signs in or leads to the login page; then settles shop, area and permission codes before the screen is created. */
async function routeGuard(to: RouteLocationNormalized): Promise<RouteLocationRaw | boolean> {
  latestTarget = to
  const outcome = await decide(to)
  // A superseded navigation must not redirect: that would cancel the newer one.
  return latestTarget === to ? outcome : true
}

async function decide(to: RouteLocationNormalized): Promise<RouteLocationRaw | boolean> {
  progress.start()
  document.title = getPageTitle(ownMeta(to).title)
  const { safeToken, ...query } = to.query
  const sameAddress = (): RouteLocationRaw => ({ path: to.path, query, hash: to.hash, replace: true })
  // Remove the token from the address and the history.
  const proceed = () => (safeToken === undefined ? true : sameAddress())

  const carriedToken = store.state.admin.token ? undefined : takeSourceAndToken(to)
  const welcomeToken = carriedToken && (await askToSignIn(carriedToken))
  if (welcomeToken) await store.dispatch('admin/login', welcomeToken)

  const loginPath = loginPathOf(store.state.app.source)
  const toLogin = (): RouteLocationRaw => ({ path: loginPath, query: { ...query, redirect: to.path } })
  if (!store.state.admin.token) return ownMeta(to).white ? proceed() : toLogin()
  if (to.path === loginPath) return query.redirect ? waitingAddress(query) : '/'
  if (store.state.admin.roles.length) return (await prepareScreen(to, query)) ?? proceed()

  try {
    // Download the route tables while the account is read; `loadAccount` reports a failure.
    asyncRoutes().catch(() => {})
    await loadAccount()
    // Match the address again, now against the permitted routes.
    return sameAddress()
  } catch (error) {
    console.error(error instanceof Error ? error.message : error)
    // The token may be that of the newer navigation: don't clear it.
    if (latestTarget !== to) return true
    if (leaveRefusedWorkplace(error)) return '/401'
    if (isForbidden(error)) await store.dispatch('admin/resetToken')
    if (!store.state.admin.token) return toLogin()
    // The sign-in lasts over a failed read: without it no order rings or prints.
    unreadAddress.value = to.fullPath
    return false
  }
}

/**
 * A link may carry anybody's token, so the user is asked whether to work in that account. Resolves with the token
 * to go on with, which may be a fresh one.
 */
async function askToSignIn(token: string): Promise<string | undefined> {
  const answer = await fetchAdminInfo({ source: 'MERCHANT', token }).catch(() => undefined)
  if (!answer?.info) return
  const { confirmBox } = await import('@/core/confirm')
  if (await confirmBox(`以“${answer.info.names}”的身份登录？`, { confirm: '登录' })) return answer.token || token
}

/** Before sign-in the address sets the source. Returns the shop owner's token, if it carries one. */
function takeSourceAndToken(to: RouteLocationNormalized): string | undefined {
  const { safeToken, changeSource, source: given } = to.query
  let { source } = store.state.app
  let token: string | undefined
  if (isSource(changeSource)) source = changeSource
  else if (safeToken && given === 'MERCHANT') {
    source = 'MERCHANT'
    token = decodeToken(String(safeToken))
  } else if (ownMeta(to).app === 'business') source = 'MERCHANT'
  if (source !== store.state.app.source) store.commit('app/CHANGE_SOURCE', source)
  return token
}

/**
 * Brings the store into the state that the screen needs. Returns a redirect where the address can't open as it is, and
 * false where the person stays with unsaved input.
 */
async function prepareScreen(
  to: RouteLocationNormalized,
  query: LocationQuery,
): Promise<RouteLocationRaw | false | undefined> {
  if (isReopening(to)) return (await mayDropScreens(({ path }) => path === reopenedPath(to))) && prepareReopening(to)
  // An address that the current codes don't permit arrives as "/404"; the codes of its own shop may permit it.
  const unknownPath = to.path === '/404' ? to.redirectedFrom?.path : undefined
  const target = unknownPath ? await resolveInAllRoutes(unknownPath) : to
  const top = target.matched[0]?.meta ?? {}
  if (ownMeta(target).white || (unknownPath && !isForSource(top))) return

  const completed = !unknownPath && completeAddress(to, top, query)
  if (completed) return completed
  if (changesWorkplace(top, query) && !(await mayDropScreens())) return false

  const routesBefore = store.state.permission.addRoutes
  if (await enterWorkplace(top, query, () => latestTarget === to)) return '/401'
  if (store.state.permission.addRoutes !== routesBefore) {
    // Match again if the new codes lead to another record: to a screen that was forbidden, or to "/404".
    const matchedNow = router.resolve(target.path).matched.at(-1)
    if (matchedNow?.path !== to.matched.at(-1)?.path) return { path: target.path, query, hash: to.hash }
  }
  if (!hasPermission(store.state.admin.roles, { meta: ownMeta(to) })) return '/401'
}

/**
 * Adds the agent's area and the chosen shop to an address without them, so that a copied link opens the same. Where a
 * module has none to work for, leads to the dashboard, which offers the choice.
 */
function completeAddress(to: RouteLocationNormalized, top: RouterMeta, query: LocationQuery) {
  const { app, agent, merchant } = store.state
  const carried: Record<string, number> = {}
  if (app.source === 'AGENT' && to.name !== 'Dashboard' && (top.mod || agent.areaId)) carried.area = agent.areaId
  // Designs may do without one in their address, but those of a shop's account belong to a shop.
  const needsShop = top.app === 'business' || (!!top.app && app.source === 'MERCHANT' && !merchant.merchantId)
  if (needsShop || (staysInShop(top) && merchant.merchantId)) carried.mid = merchant.merchantId

  const missing = Object.entries(carried).filter(([key]) => !idInQuery(query[key]))
  if (missing.some(([, chosenId]) => !idInQuery(String(chosenId)))) return '/'
  if (missing.length) return { path: to.path, query: { ...query, ...Object.fromEntries(missing) }, hash: to.hash }
}

/** Makes the screen's module the current one before its first request. Full-window screens of no module keep it. */
function enterModule(to: RouteLocationNormalized) {
  const top = to.matched[0]?.meta ?? {}
  if (!top.mod && (!top.frame || top.frame === 'WindowLayout')) return
  const mod = !top.mod || top.mod === 'qx' ? 'sys' : top.mod
  if (mod === store.state.app.mod) return
  // With another shop or area the apps have just been read.
  if (isSwitchingWorkplace.value) store.commit('app/CHANGE_MODULE', mod)
  else void store.dispatch('app/changeModule', mod)
}
