import type { AppEntry, ModuleEntry } from '@/api/ModApi'
import { settledRoutes } from '@/core/routeTree'
import type { RouteMeta, RouteRecord } from '@/core/routeTypes'
import { cancelRouteRebuild } from './app'
import { defineModule } from './define'
import { store } from './index'

/** Router functions that the store needs but may not import; main.ts sets them. */
export const navigation = {
  constantRoutes: [] as RouteRecord[],
  asyncRoutes: async (): Promise<RouteRecord[]> => [],
  /** Forgets every added route; the live router, its history and its guard stay. */
  reset: (): void => {},
  add: (_routes: RouteRecord[]): void => {},
  hasUnsavedInput: (_path: string): boolean => false,
}

export interface PermissionState {
  /** The constant routes and then the permitted ones: what the menus show. */
  routes: RouteRecord[]
  addRoutes: RouteRecord[]
  /** Top-level routes of the current module. */
  modRoutes: RouteRecord[]
  activeRoute: Partial<RouteRecord>
}

export function hasPermission(codes: readonly string[], { meta }: Pick<RouteRecord, 'meta'>): boolean {
  const has = (wanted: readonly string[]) => codes.some((code) => wanted.includes(code))
  // An agent himself may be known by his role alone.
  if (meta?.onlyRoles) return has(meta.onlyRoles) || (meta.onlyRoles as string[]).includes(store.state.admin.role)
  return codes.includes('admin') || !meta?.roles || has(meta.roles)
}

/** Whether a top-level record is for accounts of the signed-in kind. */
export const isForSource = ({ sources }: Pick<RouteMeta, 'sources'>) =>
  !sources || sources.includes(store.state.app.source)

const isSwitchedOn = ({ meta }: RouteRecord, modules: readonly ModuleEntry[], apps: readonly AppEntry[]) =>
  !meta?.keys || [...modules, ...apps].some(({ keys }) => meta.keys!.includes(keys))

const cut = (routes: readonly RouteRecord[], stays: (route: RouteRecord) => boolean): RouteRecord[] =>
  routes.filter(stays).map((route) => (route.children ? { ...route, children: cut(route.children, stays) } : route))

const filterAppRoutes = (routes: readonly RouteRecord[], modules: readonly ModuleEntry[], apps: readonly AppEntry[]) =>
  settledRoutes(cut(routes, (route) => isSwitchedOn(route, modules, apps)))

export const filterAsyncRoutes = (routes: readonly RouteRecord[], codes: readonly string[]) => {
  const { modList, appList } = store.state.app
  const own = routes.filter(({ meta = {} }) => isForSource(meta))
  return settledRoutes(cut(own, (route) => hasPermission(codes, route) && isSwitchedOn(route, modList, appList)))
}

/** Which screens the account may reach. */
export const permission = defineModule({
  state: (): PermissionState => ({ routes: [], addRoutes: [], modRoutes: [], activeRoute: {} }),
  mutations: {
    SET_ROUTES: (state, routes: RouteRecord[]) => {
      state.addRoutes = routes
      state.routes = [...navigation.constantRoutes, ...routes]
    },
    SET_MOD_ROUTES: (state, routes: RouteRecord[]) => {
      state.modRoutes = routes
    },
    SET_ACTIVE_ROUTE: (state, route: Partial<RouteRecord>) => {
      state.activeRoute = route
    },
  },
  actions: {
    async generateRoutes({ commit, rootState }, codes: string[]): Promise<RouteRecord[]> {
      // After the first sign-in neither list is there yet; without them a deep link would end on "/404".
      const modules = rootState.app.modList.length ? undefined : store.dispatch('app/getModList')
      const [table] = await Promise.all([navigation.asyncRoutes(), modules, store.dispatch('app/getAppList')])
      const routes = filterAsyncRoutes(table, codes)
      commit('SET_ROUTES', routes)
      cancelRouteRebuild()
      return routes
    },
    generateModRoutes({ commit, rootState }, routes: RouteRecord[]): void {
      const { modList, appList } = rootState.app
      commit('SET_MOD_ROUTES', filterAppRoutes(routes, modList, appList))
    },
    generateActiveRoute({ commit, rootState }, route: RouteRecord): void {
      const { modList, appList } = rootState.app
      commit(
        'SET_ACTIVE_ROUTE',
        isSwitchedOn(route, modList, appList)
          ? (filterAppRoutes([route], modList, appList)[0] ?? { ...route, children: [] })
          : route,
      )
    },
  },
})
