import type { LocationQuery, RouteMeta } from 'vue-router'
import type { SavedPage } from '@/core/listMemory'
import { defineModule } from './define'
import { store } from './index'
import { navigation } from './permission'

/** An open tab: the route it shows, and what its screen left there to find again. */
export interface VisitedView {
  path: string
  fullPath?: string
  name?: string
  meta: RouteMeta
  query?: LocationQuery
  title: string
  cacheData?: { listQuery?: SavedPage }
}
export type ViewRoute = {
  path: string
  fullPath?: string
  name?: string | symbol | null
  meta?: RouteMeta
  query?: LocationQuery
}

export interface TagsViewState {
  visitedViews: VisitedView[]
  /** Paths of the screens that stay alive behind their tabs: each id of a route has its own. */
  cachedViews: string[]
}

const nameOf = (route: ViewRoute) => (typeof route.name === 'string' ? route.name : undefined)

/** The tabs of visited screens. */
export const tagsView = defineModule({
  state: (): TagsViewState => ({ visitedViews: [], cachedViews: [] }),
  mutations: {
    SET_VISITED_VIEWS: (state, views: VisitedView[]) => {
      state.visitedViews = views
    },
    SET_CACHED_VIEWS: (state, paths: string[]) => {
      state.cachedViews = paths
    },
  },
  actions: {
    addView(_, route: ViewRoute): void {
      void store.dispatch('tagsView/addVisitedView', route)
      void store.dispatch('tagsView/addCachedView', route)
    },
    addVisitedView({ commit, state }, route: ViewRoute): void {
      if (state.visitedViews.some(({ path }) => path === route.path)) return
      const { path, fullPath, query, meta = {} } = route
      commit('SET_VISITED_VIEWS', [
        ...state.visitedViews,
        { path, fullPath, query, meta, name: nameOf(route), title: meta.title || 'no-name' },
      ])
    },
    addCachedView({ commit, state }, route: ViewRoute): void {
      if (route.name && !route.meta?.noCache && !state.cachedViews.includes(route.path))
        commit('SET_CACHED_VIEWS', [...state.cachedViews, route.path])
    },

    async delView({ state }, route: ViewRoute) {
      await store.dispatch('tagsView/delVisitedView', route)
      await store.dispatch('tagsView/delCachedView', route)
      return bothLists(state)
    },
    delVisitedView({ commit, state }, route: ViewRoute) {
      const gone = state.visitedViews.find(({ path }) => path === route.path)
      if (gone)
        commit(
          'SET_VISITED_VIEWS',
          state.visitedViews.filter((view) => view !== gone),
        )
      return [...state.visitedViews]
    },
    delCachedView({ commit, state }, route: ViewRoute) {
      if (state.cachedViews.includes(route.path))
        commit(
          'SET_CACHED_VIEWS',
          state.cachedViews.filter((path) => path !== route.path),
        )
      return [...state.cachedViews]
    },

    async delOthersViews({ state }, route: ViewRoute) {
      await store.dispatch('tagsView/delOthersVisitedViews', route)
      await store.dispatch('tagsView/delOthersCachedViews', route)
      return bothLists(state)
    },
    delOthersVisitedViews({ commit, state }, route: ViewRoute) {
      commit(
        'SET_VISITED_VIEWS',
        state.visitedViews.filter(({ meta, path }) => meta.affix || path === route.path),
      )
      return [...state.visitedViews]
    },
    delOthersCachedViews({ commit, state }, route: ViewRoute) {
      commit(
        'SET_CACHED_VIEWS',
        state.cachedViews.filter((path) => path === route.path),
      )
      return [...state.cachedViews]
    },

    async delAllViews({ state }) {
      // In one step: a screen that opened between the two would lose only one of its entries.
      await Promise.all([store.dispatch('tagsView/delAllVisitedViews'), store.dispatch('tagsView/delAllCachedViews')])
      return bothLists(state)
    },
    /** All that nobody has left unsaved input in. */
    delIdleViews({ commit, state }): void {
      const { visitedViews, cachedViews } = state
      const stays = (path: string) => navigation.hasUnsavedInput(path)
      commit(
        'SET_VISITED_VIEWS',
        visitedViews.filter(({ meta, path }) => meta.affix || stays(path)),
      )
      commit('SET_CACHED_VIEWS', cachedViews.filter(stays))
    },
    delAllVisitedViews({ commit, state }) {
      commit(
        'SET_VISITED_VIEWS',
        state.visitedViews.filter(({ meta }) => meta.affix),
      )
      return [...state.visitedViews]
    },
    delAllCachedViews({ commit }): string[] {
      commit('SET_CACHED_VIEWS', [])
      return []
    },

    updateVisitedView({ commit, state }, changed: Partial<VisitedView> & { path: string }): void {
      const tab = state.visitedViews.find(({ path }) => path === changed.path)
      if (tab)
        commit(
          'SET_VISITED_VIEWS',
          state.visitedViews.map((view) => (view === tab ? { ...tab, ...changed } : view)),
        )
    },
  },
})

const bothLists = ({ visitedViews, cachedViews }: TagsViewState) => ({
  visitedViews: [...visitedViews],
  cachedViews: [...cachedViews],
})
