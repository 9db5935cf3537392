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

/** Whether an address, with or without a query, belongs to the path of a record. */
export const matchesPath = (path: string, address: string) =>
  new RegExp(`^${path.replace(/:\w+/g, '[^/]+')}(\\?|$)`).test(address)

/** Repairs filtered route tables: drops empty groups and redirects each group to a screen that is left. */
export function settledRoutes(routes: RouteRecord[]): RouteRecord[] {
  const filled = withoutEmptyGroups(routes)
  const addresses = new Set<string>()
  eachRoute(filled, (_route, path) => addresses.add(path))
  return withEntrances(filled, addresses)
}

const withoutEmptyGroups = (routes: RouteRecord[]): RouteRecord[] =>
  routes
    .map((route) => (route.children ? { ...route, children: withoutEmptyGroups(route.children) } : route))
    .filter((route) => !isGroup(route) || route.children!.length)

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

/** The routes whose screen is none of the given files, a line each. */
export function missingScreens(routes: RouteRecord[], files: ReadonlySet<string>) {
  const missing: string[] = []
  eachRoute(routes, ({ screen }, path) => {
    if (screen && !files.has(screen)) missing.push(`The route ${path} has no screen: there is no ${screen}.vue`)
  })
  return missing
}
