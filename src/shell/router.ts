import { createRouter, createWebHashHistory, type RouteRecordRaw } from 'vue-router'
import { availableRoutes } from '@/core/routeTree'
import type { RouteRecord } from '@/core/routeTypes'
import * as tables from './routes/constant'
import { constantScreens } from './screens'

let screens = constantScreens
export const constantRoutes = availableRoutes(tables.constantRoutes, new Set(screens.keys()))

/** What an account may reach once signed in, and its screens: a download of their own, for which no login page waits. */
export async function asyncRoutes(): Promise<RouteRecord[]> {
  const permitted = await import('./permittedRoutes')
  screens = permitted.screens
  return permitted.asyncRoutes
}

function toRouterRecord({ path, name, frame, screen, redirect, children, meta }: RouteRecord): RouteRecordRaw {
  const shown = screen ?? frame
  // 'NestedRouteView' has no file: the router passes through a group without a component, so that its screens stay alive like all others.
  return {
    path,
    name,
    redirect,
    meta: meta ?? {},
    component: shown && screens.get(shown),
    children: children?.map(toRouterRecord),
  } as RouteRecordRaw
}

/** The one router of the screens. Before sign-in it knows the constant routes only. */
export const router = createRouter({
  history: createWebHashHistory(),
  routes: constantRoutes.map(toRouterRecord),
  scrollBehavior: () => ({ top: 0 }),
})

let forgetAdded: (() => void)[] = []

/** Forgets every added route; history and guard stay. */
export function resetRouter() {
  for (const forget of forgetAdded) forget()
  forgetAdded = []
}

/** Adds the permitted routes in place of those added before: the guard and a change of roles may both bring the same ones. */
export function addPermittedRoutes(routes: RouteRecord[]) {
  resetRouter()
  forgetAdded = routes.map((route) => router.addRoute(toRouterRecord(route)))
}
