/*
 * Turns the route tree into a flat list of screens for a search and filters it by typed words.
 * searchPool drops the top routes closed to the viewer, then optionsBelow walks each remaining one
 * and collects the titles on the way down; findScreens works on that finished list.
 */
import type { ModuleEntry } from '@/api/ModApi'
import type { RouteRecord, Source } from '@/core/routeTypes'
import { isHidden, resolvePath } from '../sidebar/menu'

export interface SearchOption {
  path: string
  title: string[]
}

interface Viewer {
  source: Source
  merchantId: number
  modules: readonly ModuleEntry[]
}

/** All screens in the menus, each with the titles of its parent groups. */
export function searchPool(routes: readonly RouteRecord[], { source, merchantId, modules }: Viewer): SearchOption[] {
  // Business routes need a chosen shop. Of the others, a merchant sees only those without a
  // module.
  const isOpen = ({ meta }: RouteRecord) =>
    meta?.app === 'business' ? merchantId > 0 : source !== 'MERCHANT' || !meta?.mod
  return routes.filter(isOpen).flatMap((route) => {
    const module = modules.find(({ keys }) => keys === route.meta?.mod)
    return optionsBelow(route, route.path, module ? [module.title] : [])
  })
}

function optionsBelow(route: RouteRecord, path: string, above: string[]): SearchOption[] {
  if (isHidden(route) || path.includes(':')) return []
  const own = route.meta?.title
  // A title equal to the one above isn't repeated: a module Orders with a group Orders gives a
  // single Orders.
  const title = own && own !== above.at(-1) ? [...above, own] : above
  if (route.screen) return [{ path, title }]
  return (route.children ?? []).flatMap((child) => optionsBelow(child, resolvePath(path, child.path), title))
}

/** Every word must match; titles that begin with the text come first. */
export function findScreens(pool: readonly SearchOption[], text: string): SearchOption[] {
  const words = text.trim().toLowerCase().split(/\s+/).filter(Boolean)
  if (!words.length) return []
  const rank = ({ title }: SearchOption) => (title.at(-1)!.toLowerCase().includes(words[0]!) ? 0 : 1)
  // Words may match at different levels, so "shop list" finds a List page in a Shop group.
  return pool
    .filter(({ title }) => words.every((word) => title.join(' ').toLowerCase().includes(word)))
    .sort((a, b) => rank(a) - rank(b))
}
