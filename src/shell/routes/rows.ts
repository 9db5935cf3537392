import type { RouteMeta, RouteRecord, Source } from './types'

/** For whom a top-level menu is: the platform's people alone, with the agents, or with those of the shops too. */
export const platformOnly: readonly Source[] = ['SYS']
export const operators: readonly Source[] = ['SYS', 'AGENT']
export const everybody: readonly Source[] = ['SYS', 'AGENT', 'MERCHANT']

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
export const menusWith =
  (common: Options & Required<Pick<RouteMeta, 'sources'>>) =>
  (path: string, options: Options, children: RouteRecord[]) =>
    group(path, { frame: 'ModuleLayout', ...common, ...options }, children)

export const platformMenu = menusWith({ frame: 'Layout', sources: operators })
export const takeoutMenu = menusWith({ mod: 'takeout', sources: operators })
export const storeMenu = menusWith({ mod: 'store', keys: ['store'], sources: operators })
/** In the console of one shop. */
export const shopMenu = menusWith({ mod: 'takeout', app: 'business', sources: everybody })
