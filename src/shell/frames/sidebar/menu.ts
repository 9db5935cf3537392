import type { RouteRecord } from '@/core/routeTypes'
import { isExternal } from '@/core/tools'
import { store } from '@/store'

/** What a menu shows: a link, or a group of them. */
export interface MenuEntry {
  path: string
  title: string
  icon: string
  children?: MenuEntry[]
}

/** This address, if it is the entry's own or that of one below it. Entries that it doesn't concern aren't drawn again. */
export const activeIn = ({ path, children }: MenuEntry, active?: string): string | undefined =>
  (children ? children.some((child) => activeIn(child, active)) : path === active) ? active : undefined

type Test = (route: RouteRecord) => boolean

/** A group goes with its last visible page. */
export const isHidden: Test = ({ hidden, children }) =>
  (typeof hidden === 'function' ? hidden({ source: store.state.app.source }) : !!hidden) ||
  (!!children?.length && children.every(isHidden))

/** The main frame's menu holds what belongs to the current module; routes without one belong to "sys". */
export const checkModule = (route: RouteRecord, mod: string) => !isHidden(route) && (route.meta?.mod ?? 'sys') === mod

/** The address of a menu entry: slash-separated, unless it leads outside. */
export function resolvePath(basePath: string, path: string): string {
  if (isExternal(path)) return path
  if (isExternal(basePath)) return basePath
  const parts: string[] = []
  for (const part of (path.startsWith('/') ? path : `${basePath}/${path}`).split('/')) {
    if (part === '..') parts.pop()
    else if (part && part !== '.') parts.push(part)
  }
  return `/${parts.join('/')}`
}

/** The child that stands for the whole route in the menu: its only visible one, or itself when it has none. */
function hasOneShowingChild(route: RouteRecord): RouteRecord | undefined {
  const showing = (route.children ?? []).filter((child) => !isHidden(child))
  if (showing.length > 1) return
  return showing[0] ?? { ...route, path: '', children: undefined }
}

/** The route as a menu shows it. `shows` decides about it and everything below it. */
export function menuEntry(route: RouteRecord, path: string, shows: Test): MenuEntry | undefined {
  if (!shows(route)) return
  const { title = '', icon = '' } = route.meta ?? {}
  const only = hasOneShowingChild(route)
  if (only && !only.children && !route.alwaysShow) {
    return (
      only.meta && { path: resolvePath(path, only.path), title: only.meta.title ?? '', icon: only.meta.icon || icon }
    )
  }
  return { path, title, icon, children: menuEntries(route, path, shows) }
}

export const menuEntries = ({ children = [] }: Partial<RouteRecord>, path: string, shows: Test): MenuEntry[] =>
  children.flatMap((child) => menuEntry(child, resolvePath(path, child.path), shows) ?? [])

/** Without groups: each route by its own title, as the first column of the module frame and the in-store menu show them. */
export const plainEntries = (
  routes: readonly RouteRecord[],
  basePath: string,
  addressOf: (route: RouteRecord) => string,
): MenuEntry[] =>
  routes
    .filter((route) => route.meta && !route.alwaysShow && !isHidden(route))
    .map((route) => ({
      path: resolvePath(basePath, addressOf(route)),
      title: route.meta?.title ?? '',
      icon: route.meta?.icon ?? '',
    }))
