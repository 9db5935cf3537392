import type { LocationQuery, RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import type { RouteMeta, Source } from '@/core/routeTypes'
import { store } from '@/store'
import { hasPermission } from '@/store/permission'
import { settingsDefaults } from '@/store/settings'
import { progress } from './progress'
import { addPermittedRoutes, asyncRoutes } from './router'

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

let newest: RouteLocationNormalized | undefined

/** Signs in, completes the address of module screens, and sends everybody else to their login page. */
export async function routeGuard(to: RouteLocationNormalized): Promise<RouteLocationRaw | true> {
  newest = to
  const outcome = await decide(to)
  // Meanwhile the user went elsewhere: a redirect of the old address would carry them off again.
  return newest === to ? outcome : true
}

async function decide(to: RouteLocationNormalized): Promise<RouteLocationRaw | true> {
  progress.start()
  document.title = getPageTitle(ownMeta(to).title)
  const { safeToken, ...query } = to.query
  const again = (): RouteLocationRaw => ({ path: to.path, query, hash: to.hash, replace: true })
  // A token stays neither in the address nor in the history.
  const proceed = () => (safeToken === undefined ? true : again())

  const carriedToken = store.state.admin.token ? undefined : takeIdentity(to)
  if (carriedToken) await store.dispatch('admin/login', carriedToken)

  const loginPath = loginPathOf(store.state.app.source)
  const toLogin = (): RouteLocationRaw => ({ path: loginPath, query: { ...query, redirect: to.path } })
  if (!store.state.admin.token) return ownMeta(to).white ? proceed() : toLogin()
  if (to.path === loginPath) return '/'
  if (store.state.admin.roles.length) return (await enterModule(to, query)) ?? proceed()

  try {
    // Their download runs while the account is asked for; whoever needs them reports a failure.
    asyncRoutes().catch(() => {})
    const { roles } = await store.dispatch('admin/getInfo')
    addPermittedRoutes(await store.dispatch('permission/generateRoutes', roles))
    return again()
  } catch (error) {
    // A newer navigation finds out by itself, perhaps with a fresh token.
    if (newest === to) await store.dispatch('admin/resetToken')
    console.error(error instanceof Error ? error.message : error)
    return toLogin()
  }
}

/** Before sign-in the address says who comes: it sets the source, and may carry a shop owner's token. */
function takeIdentity(to: RouteLocationNormalized): string | undefined {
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

/** Keeps the current module in step, and puts the agent's area and the chosen shop into the address. */
async function enterModule(to: RouteLocationNormalized, query: LocationQuery): Promise<RouteLocationRaw | undefined> {
  if (!hasPermission(store.state.admin.roles, { meta: ownMeta(to) })) return '/401'
  const top = to.matched[0]
  const { mod, app } = !top || top.path === to.path ? ownMeta(to) : top.meta
  if (mod !== 'takeout' && mod !== 'store') return
  if (store.state.app.mod !== mod) await store.dispatch('app/changeModule', mod)

  const missing: Record<string, number> = {}
  if (store.state.app.source === 'AGENT' && !query.area) missing.area = store.state.agent.areaId
  if (app === 'business' && !query.mid) missing.mid = store.state.merchant.merchantId
  const ids = Object.entries(missing)
  if (!ids.length) return
  if (ids.some(([, id]) => !id)) return '/'
  return {
    path: to.path,
    query: { ...query, ...Object.fromEntries(ids.map(([key, id]) => [key, String(id)])) },
    hash: to.hash,
  }
}
