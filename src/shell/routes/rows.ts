import type { RouteMeta, RouteRecord } from './types'

/** A row's fields and its meta, written side by side. */
type Options = RouteMeta & Pick<RouteRecord, 'name' | 'frame' | 'redirect' | 'hidden' | 'alwaysShow' | 'props'>

function row(path: string, options: Options): RouteRecord {
  const { name, frame, redirect, hidden, alwaysShow, props, ...meta } = options
  return { path, name, frame, redirect, hidden, alwaysShow, props, meta }
}

/** A screen, by the name of its file. The route has the same name unless `name` gives another. */
export const page = (path: string, screen: string, title: string, options: Options = {}): RouteRecord => ({
  ...row(path, { name: screen, title, ...options }),
  screen,
})

/** Pages under one heading. The group's own address leads to the first that the account may open. */
export const group = (path: string, options: Options, children: RouteRecord[]): RouteRecord => ({
  ...row(path, { frame: 'NestedRouteView', ...options }),
  children,
})

/** An address that only leads to another. With a `title` the menu shows it. */
export const shortcut = (path: string, redirect: string, options: Options = {}) =>
  row(path, { redirect, hidden: !options.title, ...options })

/** Pages that no menu shows: they are opened from the page at `activeMenu`, whose entry stays marked. */
export const openedFrom = (activeMenu: string, pages: RouteRecord[]): RouteRecord[] =>
  pages.map((route) => ({ ...route, hidden: true, meta: { ...route.meta, activeMenu } }))

/** Makes top-level records that have the given fields in common, each an entry of the menu's first column. */
export const menusWith = (common: Options) => (path: string, options: Options, children: RouteRecord[]) =>
  group(path, { frame: 'ModuleLayout', ...common, ...options }, children)

export const platformMenu = menusWith({ frame: 'Layout' })
export const takeoutMenu = menusWith({ mod: 'takeout' })
export const storeMenu = menusWith({ mod: 'store', keys: ['store'] })
/** In the console of one shop. */
export const shopMenu = menusWith({ mod: 'takeout', app: 'business' })
