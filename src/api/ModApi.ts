import { request, type ItemResult, type ListResult, type Money, type Paging, type Reply } from '@/core/request'
import { ClientChannel } from './codes/channel'

export type ModuleKey = 'sys' | 'takeout' | 'store' | 'agent' | 'scrm' | 'sv' | 'im'

export interface ModuleEntry {
  id: number
  keys: ModuleKey
  title: string
  description: string
  thumb: string
  version: string
}

export interface AppEntry {
  id?: number
  keys: string
  title: string
  description: string
  thumb: string
  version: string
  /** 1 client apps, 2 operations, 3 marketing, 4 tools. */
  types: number
  /** The client's channel, for example 2 the WeChat mini-program. */
  channel?: number
  /** The app's identity at the outside platform. */
  cd_key?: string
}

/** `keys` is "takeout_app_" and the app's side. */
export interface AppVersion {
  id: number
  keys: string
  version: string
  desc?: string
  android_url?: string
  ios_url?: string
  /** 1 released, 2 not yet. */
  release: number
  /** 1: the apps must update to it, 2: they may. */
  forcibly: number
  updated_at?: number
}

/** How a client channel was used in one period. `stay_duration` in seconds. */
export interface BasicStat {
  analysis_at: number
  new: number
  uv: number
  pv: number
  launch_times: number
  bounce_times: number
  share_times: number
  visit: number
  order: number
  stay_duration: number
}
type Counts = Partial<Record<string, number>>
export interface RetainedStat {
  /** Users who came back, by the day after their first or last visit: 1 to 7, 14 and 30. */
  new_retained?: Counts
  active_retained?: Counts
  /** Visits by the entrance of the mini-program, and by the lower end of pages and seconds a visit. */
  scene?: Counts
  page_stick?: Counts
  stay_stick?: Counts
}
export interface PageStat {
  url: string
  times: number
  launch_times: number
  bounce_times: number
  stay_duration: number
  share_times: number
}
export interface ErrorStat {
  channel: number
  times: number
  recent_time: number
  url: string
  info: string
}
export interface MerchantStat {
  analysis_at: number
  merchant_id: number
  show: number
  visit: number
  order: number
  share_times: number
  stay_duration: number
}
export interface StatQuery {
  start_at: number
  end_at: number
  channel?: number
  is_sum?: 1
  select_type?: 1
  area_id?: number
  /** 0 day, 1 week, 2 month, 3 hour. */ stat_type?: number
}

/** The account from which somebody pays for abilities. */
export interface AbilityAccount {
  id: number
  /** Whose account: 1 the platform, 2 an agent, 3 a shop, 4 a member, 5 a rider, 40 SMS, 41 voice. */
  source: number
  user_id: number
  item?: { id: number; title: string; thumb: string }
  balance: Money
  /** 1 on, 2 off. */
  status: number
  created_at: number
  /** The premium of each ability, in per cent: -1 makes it free, -2 forbids it. */
  values: { ability?: Partial<Record<string, number>> }
}
export interface AbilityAccountLog {
  id: number
  order_number?: string
  order_no?: string
  created_at: number
  source: number
  balance: Money
  /** The balance afterwards comes under one of three names. */
  after_balance?: Money
  account_balance?: Money
  total_balance?: Money
  remark: string
}
export interface AbilityBill {
  analysis_at: number
  account_id: number
  source: number
  user_id: number
  /** Each kind of party has its own fields for name and picture. */
  item?: { id: number } & Partial<
    Record<'title' | 'names' | 'nick_name' | 'nickname' | 'real_name' | 'thumb' | 'avatar' | 'mobile', string>
  >
  /** Which ability was used. */
  aid: number
  area_id: number
  area?: { id: number; title: string; thumb: string }
  types: number
  balance: Money
  platform_balance: Money
  agent_balance: Money
  num: number
}
export interface AbilityBillQuery extends Paging {
  start_at?: number
  end_at?: number
  is_sum?: 1
  area_id?: number
  aid?: number
}

export const fetchModList = () => request<ListResult<ModuleEntry>>({ url: 'mod/modList' })

/** Platforms name these clients' apps differently: their channel tells which they are. */
const keysByChannel: Record<number, string> = {
  [ClientChannel.magApp]: 'takeout_mag_user',
  [ClientChannel.dingtalk]: 'takeout_dingtalk_user',
}
export const fetchModAppList = (query: { all?: 1 } = {}) =>
  request<ListResult<AppEntry>>({ url: 'mod/modAppList', params: query }).then(
    (list) =>
      list && {
        ...list,
        items: list.items?.map((app) => ({ ...app, keys: keysByChannel[app.channel ?? 0] ?? app.keys })),
      },
  )

export const fetchAppVersionList = (query: Paging & { keys: string }) =>
  request<ListResult<AppVersion>>({ url: 'mod/appVersionList', params: query })
export const fetchAppCurVersion = (query: Paging & { keys: string }) =>
  request<ItemResult<AppVersion>>({ url: 'mod/appCurVersion', params: query })
export const createAppVersion = (version: Omit<AppVersion, 'id'>) =>
  request({ url: 'mod/appVersion', method: 'POST', data: version })
export const updateAppVersion = (version: AppVersion) =>
  request({ url: 'mod/appVersion', method: 'PUT', data: version })
export const removeAppVersion = (version: { id: number; keys: string }) =>
  request({ url: 'mod/appVersion', method: 'DELETE', data: version })

export const fetchBasicStat = (query: StatQuery) =>
  request<ListResult<BasicStat>>({ url: 'mod/basicStat', params: query })
export const fetchRetainedStat = (query: StatQuery) => request<RetainedStat>({ url: 'mod/retainedStat', params: query })
export const fetchPageStat = (query: StatQuery & { sort?: 'times' }) =>
  request<ListResult<PageStat>>({ url: 'mod/pageStat', params: query })
export const fetchErrorStat = (query: StatQuery) =>
  request<ListResult<ErrorStat>>({ url: 'mod/errorStat', params: query })
/** By city name, of the one day that starts at `time`. */
export const fetchCityStat = (query: { time: number }) =>
  request<{ items?: Partial<Record<string, { uv: number }>> }>({ url: 'mod/cityStat', params: query })
export const fetchMerchantStat = (query: { start_at: number; end_at: number }) =>
  request<ListResult<MerchantStat>>({ url: 'mod/merchantStat', params: query })

export const fetchAbilityAccountList = (query: Paging & { source?: number; user_id?: number }) =>
  request<ListResult<AbilityAccount>>({ url: 'mod/abilityAccountList', params: query })
/** The account comes bare, as `item`, or both. Another `item` is its owner. */
export async function fetchAbilityAccount(query: {
  source: number
  user_id: number
}): Reply<ItemResult<AbilityAccount>> {
  const answer = await request<AbilityAccount & ItemResult<AbilityAccount>>({
    url: 'mod/abilityAccount',
    params: query,
  })
  const { item } = answer ?? {}
  const isAccount = item && ('balance' in item || 'values' in item)
  return { item: isAccount ? { ...item, ...answer } : answer }
}
export const updateAbilityAccount = (account: { id: number; status?: number; values?: AbilityAccount['values'] }) =>
  request({ url: 'mod/abilityAccount', method: 'PUT', data: account })
/** The account by its `id` or by its owner; `types`: 1 adds, 2 subtracts, 3 sets the balance. */
export const updateAbilityBalance = (change: {
  id?: number
  user_id?: number
  source?: number
  balance: number
  types: number
  remark?: string
}) => request({ url: 'mod/abilityBalance', method: 'PUT', data: change })
export const rechargeAbility = (change: { balance: number }) =>
  request({ url: 'mod/rechargeAbility', method: 'POST', data: change })
export const fetchAbilityBalanceLogList = (
  query: Paging & { account_id?: number; source?: number; user_id?: number },
) => request<ListResult<AbilityAccountLog>>({ url: 'mod/abilityBalanceLogList', params: query })
export const fetchAbilityStatistics = (query: AbilityBillQuery) =>
  request<AbilityBill[] | (ListResult<AbilityBill> & { list?: AbilityBill[] })>({
    url: 'mod/abilityStatistics',
    params: query,
  })
/** The figures of the period are reckoned anew. */
export const refreshAbilityStatistics = (query: AbilityBillQuery) =>
  request({ url: 'mod/refreshAbilityStatistics', params: query, acts: true })

// In the three migrations `db` holds the password of the older system's database: the address goes into no log.
export const runMigration = (query: {
  db: string
  uni_id?: number | string
  member: boolean
  is_independence: boolean
}) => request({ url: 'mod/migration', params: query, acts: true })
export const runNerithMigration = (query: { db: string; uni_id?: number | string; is_v2: number }) =>
  request({ url: 'mod/nerithMigration', params: query, acts: true })
export const runZvMigration = (query: { db: string }) => request({ url: 'mod/zvMigration', params: query, acts: true })
