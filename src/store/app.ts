import { fetchModAppList, fetchModList, type AppEntry, type ModuleEntry } from '@/api/ModApi'
import type { ModuleKey, Source } from '@/core/routeTypes'
import { readTogether } from '@/core/tools'
import { defineModule } from './define'
import { store } from './index'

export type ControlSize = 'large' | 'medium' | 'small' | 'mini'

export interface AppState {
  sidebar: { opened: boolean; withoutAnimation: boolean }
  /** The second menu bar of the module frames. */
  subBar: boolean
  device: 'desktop' | 'mobile'
  size: ControlSize
  mod: ModuleKey
  source: Source
  modList: ModuleEntry[]
  appList: AppEntry[]
}

const moduleOrder: Record<ModuleKey, number> = { sys: 1, takeout: 2, store: 3, agent: 4, scrm: 5, sv: 6, im: 7 }

const mainSystem: ModuleEntry = {
  id: 1,
  title: '主系统',
  version: '1.0.0',
  description: '分布式系统框架',
  thumb: './logo.png',
  keys: 'sys',
}
const shortLinks: AppEntry = {
  title: '链接/活码',
  version: '1.6.1',
  description: '自助生成适用多场景的链接/二维码',
  thumb: 'assets/app/takeout-short-link.png',
  keys: 'short_link',
  types: 4,
}

const rebuildDelay = 200
let rebuilding: ReturnType<typeof setTimeout> | undefined

/** The routes were just built from the current lists; rebuilding them would only close the tabs opened since. */
export const cancelRouteRebuild = () => clearTimeout(rebuilding)

/** Other modules or apps open other routes. Both lists often change together: the routes are rebuilt once. */
function rebuildRoutesIfChanged(before: readonly { keys: string }[], after: readonly { keys: string }[]) {
  const keysOf = (entries: readonly { keys: string }[]) =>
    entries
      .map(({ keys }) => keys)
      .sort()
      .join()
  if (keysOf(before) === keysOf(after)) return
  clearTimeout(rebuilding)
  rebuilding = setTimeout(() => store.dispatch('admin/changeRoles', {}).catch(() => {}), rebuildDelay)
}

/** Numbers requests, so that an answer that arrives after the answer to a later request can be ignored. */
function createRequestSequence() {
  let asked = 0
  let answered = 0
  return function startRequest() {
    const number = ++asked
    return function isCurrent() {
      if (number < answered) return false
      answered = number
      return true
    }
  }
}
/** A new shop, a new area and their navigation each ask for it. */
const readModList = readTogether(fetchModList)
const startModListRequest = createRequestSequence()
const startAppListRequest = createRequestSequence()

/** Layout state, and the current module and source. */
export const app = defineModule({
  state: (): AppState => ({
    sidebar: { opened: true, withoutAnimation: true },
    subBar: true,
    device: 'desktop',
    size: 'medium',
    mod: 'sys',
    source: 'SYS',
    modList: [],
    appList: [],
  }),
  mutations: {
    TOGGLE_SIDEBAR: (state) => {
      state.sidebar = { opened: !state.sidebar.opened, withoutAnimation: false }
    },
    SET_SIDEBAR: (state, sidebar: AppState['sidebar']) => {
      state.sidebar = sidebar
    },
    SET_SUB_BAR: (state, shown: boolean) => {
      state.subBar = shown
    },
    TOGGLE_DEVICE: (state, device: AppState['device']) => {
      state.device = device
    },
    SET_SIZE: (state, size: ControlSize) => {
      state.size = size
    },
    CHANGE_MODULE: (state, mod: ModuleKey) => {
      state.mod = mod
    },
    CHANGE_SOURCE: (state, source: Source) => {
      state.source = source
    },
    SET_MOD_LIST: (state, list: ModuleEntry[]) => {
      state.modList = list
    },
    SET_APP_LIST: (state, list: AppEntry[]) => {
      state.appList = list
    },
  },
  actions: {
    toggleSideBar: ({ commit }) => commit('TOGGLE_SIDEBAR'),
    closeSideBar: ({ commit }, { withoutAnimation }: { withoutAnimation: boolean }) =>
      commit('SET_SIDEBAR', { opened: false, withoutAnimation }),
    openSideBar({ commit }, { withoutAnimation }: { withoutAnimation: boolean }) {
      commit('SET_SIDEBAR', { opened: true, withoutAnimation })
      commit('SET_SUB_BAR', true)
    },
    toggleDevice: ({ commit }, device: AppState['device']) => commit('TOGGLE_DEVICE', device),
    setSize: ({ commit }, size: ControlSize) => commit('SET_SIZE', size),

    changeModule({ commit }, mod: string): void {
      commit('CHANGE_MODULE', Object.hasOwn(moduleOrder, mod) ? mod : 'sys')
      store.dispatch('app/getAppList', true).catch(() => {})
    },

    /** Another role begins signed out, without shop or area. */
    changeSource({ commit }, source: Source): void {
      commit('CHANGE_SOURCE', source)
      commit('SET_MOD_LIST', [])
      commit('SET_APP_LIST', [])
      void store.dispatch('admin/resetToken')
      void store.dispatch('merchant/setMerchantId', 0)
      void store.dispatch('agent/setAreaId', 0)
      store.dispatch('admin/changeRoles', {}).catch(() => {})
    },

    async getModList({ commit, state }): Promise<ModuleEntry[]> {
      // Modules belong to an account: a list read without one would hide those of the next sign-in.
      if (!store.state.admin.token) return state.modList
      const isCurrent = startModListRequest()
      const { items } = (await readModList()) ?? {}
      if (!isCurrent()) return state.modList
      const list = items?.length ? [...items] : [mainSystem]
      const orderOf = ({ keys }: ModuleEntry) => moduleOrder[keys as ModuleKey]
      list.sort((a, b) => (orderOf(a) && orderOf(b) ? orderOf(a) - orderOf(b) : 0))
      rebuildRoutesIfChanged(state.modList, list)
      commit('SET_MOD_LIST', list)
      return list
    },

    async getAppList({ commit, state }, force: boolean | undefined): Promise<AppEntry[]> {
      if (!force && state.appList.length) return state.appList
      const isCurrent = startAppListRequest()
      const { items } = (await fetchModAppList({ all: 1 })) ?? {}
      if (!isCurrent()) return state.appList
      const list = [...(items ?? []), shortLinks]
      rebuildRoutesIfChanged(state.appList, list)
      commit('SET_APP_LIST', list)
      return list
    },
  },
})
