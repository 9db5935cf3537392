/*
 * Keeps the chosen area's id and its details in the store. Choosing an area sets the id at once,
 * while the details and the module list follow from requests that nobody waits for.
 */
import { fetchAgentArea, type AgentArea } from '@/api/AgentApi'
import { refuseAnswer } from '@/core/request'
import { defineModule } from './define'
import { store } from './index'

export interface AgentState {
  /** The chosen service area; 0 for none. */
  areaId: number
  areaInfo: AgentArea | ''
}

export const agent = defineModule({
  state: (): AgentState => ({ areaId: 0, areaInfo: '' }),
  mutations: {
    SET_AREA_ID: (state, id: number) => {
      state.areaId = id
    },
    SET_AREA_INFO: (state, area: AgentArea | '') => {
      state.areaInfo = area
    },
  },
  actions: {
    setAreaId({ commit }, id: number): void {
      commit('SET_AREA_ID', id)
      // For id 0 this rejects before any request is sent, so the rejection has to be swallowed.
      store.dispatch('agent/getAreaInfo').catch(() => {})
      store.dispatch('app/getModList').catch(() => {})
    },
    async getAreaInfo({ commit, state }, force: boolean | undefined): Promise<AgentArea> {
      const { areaId, areaInfo } = state
      if (!areaId) throw new Error('请先选择区域')
      if (!force && areaInfo && areaInfo.id === areaId) return areaInfo
      try {
        const { item } = (await fetchAgentArea()) ?? {}
        if (!item) throw refuseAnswer('未获取到区域信息')
        // The choice may change during the request: an answer asked for under area 3 is not stored
        // once area 5 is chosen, though the caller still gets it.
        if (state.areaId === areaId) commit('SET_AREA_INFO', item)
        return item
      } catch (error) {
        if (state.areaId === areaId) commit('SET_AREA_INFO', '')
        throw error
      }
    },
  },
})
