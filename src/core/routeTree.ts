import type { RouteRecord } from './routeTypes'

/** A child's address: joined to its parent's unless it begins with "/". */
export const fullPath = (parent: string, path: string) =>
  (path.startsWith('/') ? path : `${parent}/${path}`).replace(/\/{2,}/g, '/')

const isGroup = (route: RouteRecord) => !!route.children && !route.screen

/** Calls `visit` for each record with its full address, parents first. */
export function eachRoute(routes: RouteRecord[], visit: (route: RouteRecord, path: string) => void, parent = '') {
  for (const route of routes) {
    const path = fullPath(parent, route.path)
    visit(route, path)
    eachRoute(route.children ?? [], visit, path)
  }
}

/** The route tables without routes whose screen doesn't exist, and without the groups that become empty. */
export const availableRoutes = (routes: RouteRecord[], screens: ReadonlySet<string>): RouteRecord[] =>
  settledRoutes(withoutDeadShortcuts(withScreens(routes, screens)))

const withScreens = (routes: RouteRecord[], screens: ReadonlySet<string>): RouteRecord[] =>
  routes
    .filter((route) => !route.screen || screens.has(route.screen))
    .map((route) => (route.children ? { ...route, children: withScreens(route.children, screens) } : route))

/** Whether an address, with or without a query, belongs to the path of a record. */
export const matchesPath = (path: string, address: string) =>
  new RegExp(`^${path.replace(/:\w+/g, '[^/]+')}(\\?|$)`).test(address)

/** A child that only leads to another address goes when no screen is left there. */
function withoutDeadShortcuts(routes: RouteRecord[]): RouteRecord[] {
  const paths: string[] = []
  eachRoute(routes, ({ screen }, path) => screen && paths.push(path))
  const isAlive = ({ redirect, children }: RouteRecord) =>
    !redirect || !!children || paths.some((path) => matchesPath(path, redirect))
  const cut = (route: RouteRecord): RouteRecord =>
    route.children ? { ...route, children: route.children.filter(isAlive).map(cut) } : route
  return routes.map(cut)
}

/** Repairs filtered route tables: drops empty groups and redirects each group to a screen that is left. */
export function settledRoutes(routes: RouteRecord[]): RouteRecord[] {
  const filled = withoutEmptyGroups(routes)
  const addresses = new Set<string>()
  eachRoute(filled, (_route, path) => addresses.add(path))
  return [...moduleHomes(routes, filled), ...withEntrances(filled, addresses)]
}

/** A module without its home screen redirects to its first group, because cards and menus link to its address. */
function moduleHomes(routes: RouteRecord[], filled: RouteRecord[]): RouteRecord[] {
  const isHome = ({ path, meta, screen }: RouteRecord) => !screen && path === `/${meta?.mod}`
  return routes
    .filter((route) => isHome(route) && !filled.some(({ path, children }) => path === route.path && children))
    .flatMap(({ path, meta }) => {
      const first = filled.find(
        (route) =>
          route.children && route.meta?.mod === meta?.mod && route.meta?.app === meta?.app && route.hidden !== true,
      )
      return first ? [{ path, redirect: first.path, hidden: true, meta: { mod: meta?.mod } }] : []
    })
}

const withoutEmptyGroups = (routes: RouteRecord[]): RouteRecord[] =>
  routes
    .map((route) => (route.children ? { ...route, children: withoutEmptyGroups(route.children) } : route))
    .filter((route) => (isGroup(route) ? route.children!.length : route.screen || !route.meta?.mod))

const withEntrances = (routes: RouteRecord[], addresses: ReadonlySet<string>, parent = ''): RouteRecord[] =>
  routes.map((route) => {
    if (!isGroup(route)) return route
    const path = fullPath(parent, route.path)
    const children = withEntrances(route.children!, addresses, path)
    if (route.redirect && addresses.has(route.redirect)) return { ...route, children }
    const redirect = entrance(route, path)
    // Where only screens that need an id are left, a menu entry would lead nowhere.
    return redirect ? { ...route, children, redirect } : { ...route, children, hidden: true }
  })

/** The first screen below a group that opens without an id; one that the menus show, if there is any. */
function entrance(group: RouteRecord, path: string): string | undefined {
  const screens: { path: string; hidden: boolean }[] = []
  eachRoute(
    group.children!,
    (route, address) => {
      if (route.screen && !address.includes(':')) screens.push({ path: address, hidden: route.hidden === true })
    },
    path,
  )
  return (screens.find(({ hidden }) => !hidden) ?? screens[0])?.path
}

/** The screens that the tables name and nobody has built yet, each with the first route that shows it. */
export function missingScreens(routes: RouteRecord[], screens: ReadonlySet<string>) {
  const missing = new Map<string, { screen: string; title: string; path: string }>()
  eachRoute(routes, ({ screen, meta }, path) => {
    if (screen && !screens.has(screen) && !missing.has(screen))
      missing.set(screen, { screen, title: meta?.title ?? '', path })
  })
  return [...missing.values()]
}
