import { createMemoryHistory, createRouter, createWebHashHistory, type RouteRecordRaw } from 'vue-router'
import { routeChanges } from '@/core/canOpen'
import { isChangingOwnQuery } from '@/core/keptScreen'
import type { RouteRecord } from '@/core/routeTypes'
import { constantRoutes } from './routes/constant'
import { constantScreens } from './screens'

let screens = constantScreens

/** The routes for signed-in accounts, and their screens. A separate chunk, to keep the login page small. */
export async function asyncRoutes(): Promise<RouteRecord[]> {
  const permitted = await import('./permittedRoutes')
  screens = permitted.screens
  return permitted.asyncRoutes
}

function toRouterRecord({ path, name, frame, screen, props, redirect, children, meta }: RouteRecord): RouteRecordRaw {
  const shown = screen ?? frame
  // 'NestedRouteView' has no file: a group without a component lets its screens render in the frame's KeepAlive.
  return {
    path,
    name,
    redirect,
    meta: { ...meta, frame },
    props,
    component: shown && screens.get(shown),
    children: children?.map(toRouterRecord),
  } as RouteRecordRaw
}

/** The one router of the screens. Before sign-in it knows the constant routes only. */
export const router = createRouter({
  history: createWebHashHistory(),
  routes: constantRoutes.map(toRouterRecord),
  scrollBehavior: () => !isChangingOwnQuery() && { top: 0 },
})

/** Matches a path against the routes of all accounts, whatever the current one may open. */
export async function resolveInAllRoutes(path: string) {
  const routes = (await asyncRoutes()).map(toRouterRecord)
  return createRouter({ history: createMemoryHistory(), routes }).resolve(path)
}

let routeRemovers: (() => void)[] = []

/** Forgets every added route; history and guard stay. */
export function resetRouter() {
  for (const remove of routeRemovers) remove()
  routeRemovers = []
}

/** Adds the permitted routes in place of those added before: the guard and a change of roles may both bring the same ones. */
export function addPermittedRoutes(routes: RouteRecord[]) {
  resetRouter()
  routeRemovers = routes.map((route) => router.addRoute(toRouterRecord(route)))
  routeChanges.value++
}
