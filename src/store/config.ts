/*
 * Keeps settings and readings that come from the back end, and hands them out again while they are
 * recent enough. Each reading action asks first and commits only after a good answer, so a failure
 * leaves the former state in place. Server load comes over the socket as `store.$ws`, which must
 * therefore be set before `getServerStatus` has to ask; the other two readings use the imported
 * fetch functions.
 */
import { fetchBaseConfig, fetchDomainConfig, type DomainInfo, type SystemConfig } from '@/api/ConfigApi'
import { refuseAnswer, responseCodes } from '@/core/request'
import { defineModule, setField } from './define'
import { store } from './index'

/** Server load; `timestamp` is the time of the reading. */
export interface ServerData {
  cpu: number
  ram: number
  disk: number
  timestamp?: number
  os?: string
  cpu_num?: number
  cpu_stats?: { online_cpus?: number }
  ram_total_mb?: number
  ram_used_mb?: number
  disk_total_gb?: number
  disk_used_gb?: number
  goroutine_num?: number
  memory_stats?: { usage?: number; limit?: number }
  network?: { tx_bytes?: number; rx_bytes?: number }
}

export interface ConfigState {
  sysConfig: Partial<SystemConfig>
  serverData: ServerData
  domainInfo: Partial<DomainInfo> & { timestamp?: number }
  /** Alerts of new orders and messages are on. */
  notice: boolean
  /** Scanning an order's code also confirms its pickup. */
  scanPickup: boolean
  scanMealOut: boolean
  storeSpeedPay: boolean
  storeDisplayTypes: number
}

/**
 * Both ages are in milliseconds: 10 seconds, and 3 × 60 × 60,000 = 10,800,000, which is 3 hours.
 */
const serverStatusAge = 10_000
const domainInfoAge = 3 * 60 * 60_000
/**
 * No timestamp means never read, so the initial state leads to a first request. The limit itself
 * is too old: with an age of 10,000 a reading of 9,999 ms ago is fresh, one of 10,000 ms ago is
 * not.
 */
const isFresh = (timestamp: number | undefined, age: number) => timestamp !== undefined && Date.now() - timestamp < age

/** What the back end says about the installation as a whole. */
export const config = defineModule({
  state: (): ConfigState => ({
    sysConfig: {},
    serverData: { cpu: 0, ram: 0, disk: 0 },
    domainInfo: { data: {} },
    notice: true,
    scanPickup: false,
    scanMealOut: true,
    storeSpeedPay: true,
    storeDisplayTypes: 1,
  }),
  mutations: {
    SET_SYS_CONFIG: (state, sysConfig: SystemConfig) => {
      state.sysConfig = sysConfig
    },
    SET_SERVER_DATA: (state, data: ServerData) => {
      state.serverData = data
    },
    SET_DOMAIN_INFO: (state, info: ConfigState['domainInfo']) => {
      state.domainInfo = info
    },
    SET_CONFIG: (state, change: { key: string; value: unknown }) => setField(state, change),
  },
  actions: {
    // Asks at every call, without an age check; callers that can do with the known settings look
    // at the state first, as `loadFileAddresses` does.
    async getSysConfig({ commit }): Promise<SystemConfig> {
      const sysConfig = await fetchBaseConfig()
      if (!sysConfig) throw refuseAnswer('未获取到系统配置')
      commit('SET_SYS_CONFIG', sysConfig)
      return sysConfig
    },
    async getServerStatus({ commit, state }): Promise<ServerData> {
      if (isFresh(state.serverData.timestamp, serverStatusAge)) return state.serverData
      const { code, data, msg } = await store.$ws.ask<ServerData>('server')
      if (code !== responseCodes.success) {
        console.error('server status', code, msg)
        throw new Error(msg || 'Error')
      }
      // The time is this computer's and stands last, so it replaces a `timestamp` in the answer;
      // `isFresh` compares it with the same clock.
      const serverData = { ...(data as ServerData), timestamp: Date.now() }
      commit('SET_SERVER_DATA', serverData)
      return serverData
    },
    async getDomainInfo({ commit, state }): Promise<ConfigState['domainInfo']> {
      // An answer without the app's address is not kept, or "read again" would do nothing.
      if (state.domainInfo.appURL && isFresh(state.domainInfo.timestamp, domainInfoAge)) return state.domainInfo
      const info = { ...(await fetchDomainConfig()), timestamp: Date.now() }
      commit('SET_DOMAIN_INFO', info)
      return info
    },
    setConfig: ({ commit }, change: { key: string; value: unknown }) => commit('SET_CONFIG', change),
  },
})
