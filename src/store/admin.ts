import { nextTick } from 'vue'
import { checkAdminInfo, fetchAdminInfo, login, logout, type AdminInfo, type LoginCredentials } from '@/api/AdminApi'
import { closeMessages } from '@/core/notice'
import { refuseAnswer, responseCodes } from '@/core/request'
import type { Source } from '@/core/routeTypes'
import { defineModule } from './define'
import { store } from './index'
import { shownPath } from './ownWindow'
import { navigation } from './permission'
import { announceSignOut } from './signOut'

export interface AdminState {
  /** 0 from the sign-in until the account is loaded. It outlasts the sign-in. */
  id: number
  token: string
  name: string
  avatar: string
  mobile: string
  ali_account: string
  bank_code: number | string
  bank_account: string
  role: string
  roles: string[]
  wx_work_id: string
  webhook: string
}

/** The next account on this computer must not see the previous one's conversations. */
function clearConversations() {
  closeMessages()
  void store.dispatch('im/clearChats')
  void store.dispatch('settings/changeSetting', { key: 'screenCompanionOptions', value: {} })
}

/** The signed-in account. */
export const admin = defineModule({
  state: (): AdminState => ({
    id: 0,
    token: '',
    name: '',
    avatar: '',
    mobile: '',
    ali_account: '',
    bank_code: '',
    bank_account: '',
    role: '',
    roles: [],
    wx_work_id: '',
    webhook: '',
  }),
  mutations: {
    SET_ID: (state, id: number) => {
      state.id = id
    },
    SET_TOKEN: (state, token: string) => {
      state.token = token
    },
    SET_ROLE: (state, role: string) => {
      state.role = role
    },
    SET_NAME: (state, name: string) => {
      state.name = name
    },
    SET_AVATAR: (state, avatar: string) => {
      state.avatar = avatar
    },
    SET_ROLES: (state, roles: string[]) => {
      state.roles = roles
    },
    SET_MOBILE: (state, mobile: string) => {
      state.mobile = mobile
    },
    SET_ALI_ACCOUNT: (state, account: string) => {
      state.ali_account = account
    },
    SET_WX_WORK_ID: (state, id: string) => {
      state.wx_work_id = id
    },
    SET_WEB_HOOK: (state, webhook: string) => {
      state.webhook = webhook
    },
    SET_BANK_INFO: (state, bank: Pick<AdminState, 'bank_code' | 'bank_account'>) => {
      state.bank_code = bank.bank_code
      state.bank_account = bank.bank_account
    },
  },
  actions: {
    /** With a token, or with what the login page of a source holds. */
    async login({ commit, state }, credentials: string | (LoginCredentials & { source: Source })): Promise<void> {
      if (typeof credentials === 'string') {
        if (credentials !== state.token) clearConversations()
        commit('SET_ID', 0)
        return void commit('SET_TOKEN', credentials)
      }
      const { source, password, ...others } = credentials
      const { token } = (await login(credentials.code ? others : { ...others, password }, { source })) ?? {}
      if (!token) throw refuseAnswer('登录失败，请重试')
      if (state.token) {
        // The former sign-in ends with its shop, area and rights, and one step later with its connection.
        void store.dispatch('app/changeSource', source)
        await nextTick()
      }
      clearConversations()
      commit('SET_ID', 0)
      commit('SET_TOKEN', token)
    },

    async getInfo({ commit, state }): Promise<AdminInfo> {
      const asker = () => [state.token, store.state.merchant.merchantId, store.state.agent.areaId].join()
      const askedAs = asker()
      const { info, token } = (await fetchAdminInfo()) ?? {}
      if (!info) throw refuseAnswer('验证失败，请重新登录')
      if (!info.roles?.length) throw refuseAnswer('该用户没有权限访问后台', undefined, responseCodes.forbidden)
      // The codes are those of the account, shop and area that the request was sent for.
      if (asker() !== askedAs) return info
      if (token) await store.dispatch('admin/changeRoles', { roles: info.roles, token })
      commit('SET_ID', info.id || 0)
      commit('SET_ROLES', info.roles)
      commit('SET_NAME', info.names)
      commit('SET_AVATAR', info.avatar)
      commit('SET_MOBILE', info.mobile)
      commit('SET_ALI_ACCOUNT', info.ali_account)
      commit('SET_BANK_INFO', info)
      commit('SET_ROLE', info.role || '')
      commit('SET_WX_WORK_ID', info.wx_work_id || '')
      commit('SET_WEB_HOOK', info.webhook || '')
      return info
    },

    /** Asks quietly: an answer that the sign-in has ended leads to the login page. */
    async checkSignIn({ commit, state }): Promise<void> {
      const askedAs = state.token
      const answer = await checkAdminInfo().catch(() => undefined)
      if (answer?.token && state.token === askedAs) commit('SET_TOKEN', answer.token)
    },

    async logout({ commit, state }): Promise<void> {
      const { token } = state
      await logout()
      announceSignOut(token)
      commit('SET_TOKEN', '')
      commit('SET_ROLES', [])
      clearConversations()
      navigation.reset()
      await store.dispatch('tagsView/delAllViews')
    },

    resetToken({ commit }): void {
      commit('SET_TOKEN', '')
      commit('SET_ROLES', [])
      clearConversations()
    },

    /** Rebuilds the permitted routes. The old ones serve until the new ones are known. */
    async changeRoles({ commit, state }, { roles, token }: { roles?: string[]; token?: string }): Promise<void> {
      if (token) commit('SET_TOKEN', token)
      if (!roles && !state.token) return
      const pathBefore = shownPath.value
      if (!roles) await store.dispatch('admin/getInfo')
      const routes = await store.dispatch('permission/generateRoutes', roles ?? state.roles)
      navigation.reset()
      navigation.add(routes)
      // After a navigation during the requests, the tabs are already those of the new routes.
      if (shownPath.value === pathBefore) void store.dispatch('tagsView/delIdleViews')
    },
  },
})
