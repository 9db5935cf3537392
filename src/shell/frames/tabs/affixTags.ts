/*
 * Walks a route tree depth first and flattens the records with `meta.affix` into tab entries, a
 * parent's ahead of those of its children.
 */
import type { RouteRecord } from '@/core/routeTypes'
import type { ViewRoute } from '@/store/tagsView'
import { resolvePath } from '../sidebar/menu'

/** The tabs that are always there. */
export const filterAffixTags = (routes: readonly RouteRecord[], basePath = '/'): ViewRoute[] =>
  routes.flatMap((route) => {
    const path = resolvePath(basePath, route.path)
    const own = route.meta?.affix ? [{ path, fullPath: path, name: route.name, meta: { ...route.meta } }] : []
    return [...own, ...filterAffixTags(route.children ?? [], route.path)]
  })
