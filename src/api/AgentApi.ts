import { digestPasswords } from '@/core/password'
import { request, withQuery, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'
import type { Point, ProviderBalance } from './records/merchant'
import type { BalanceLog, Recharge, Withdrawal } from './records/money'

/** The commission on the orders of an area. */
export interface AreaRake {
  /** 1 `rake_fix` yuan, 2 by the steps of `ladder_list`, 3 `rake_agent_percent` of what was paid, 4 `rake_pay_percent` of the shop's order. */
  rake_type?: number
  rake_fix?: Money
  /** A step holds for amounts up to its price. */
  ladder_list?: { price: number | null; percent: number | null }[]
  rake_agent_percent?: number
  rake_pay_percent?: number
  rake_agent_min?: Money
  rake_agent_max?: Money
}

/** An area's balance in one module; its `id` is what an adjustment names. */
export interface AreaModuleBalance {
  id: number
  title: string
  balance: Money
}

export interface AgentArea extends AreaRake {
  id: number
  agent_id: number
  title: string
  description?: string
  thumb: string
  logo?: string
  mobile?: string
  /** 1 normal, 2 disabled. */
  status: number
  /** The outline. */
  area: Point[]
  /** Square kilometres inside the outline. */
  ringArea?: number
  /** Ids of the modules that the area uses; `mod_list` follows their order. */
  mod: number[]
  mod_list?: AreaModuleBalance[]
  store_rake?: AreaRake
  scrm_rake?: { merchant_fix?: Money; rake_merchant?: number; rake_merchant_min?: Money; cycle?: number }
  /** For the open interface of the aggregated delivery, where the area's id is the app id. */
  app_secret?: string
}

/** Rules of an agent's withdrawals; an upper bound of 0 has no limit. */
export interface AgentWithdrawRules {
  withdraw_cycle?: number
  withdraw_min?: Money
  withdraw_percent?: number
  withdraw_fee_min?: Money
  withdraw_fee_max?: Money
}

export interface Agent extends AgentWithdrawRules {
  id: number
  /** The member who is the agent. */
  uid: number
  /** The account's name at sign-in. */
  names: string
  mobile: string
  real_name: string
  avatar: string
  wx_work_id?: string
  /** 1 keeps the agent's department on enterprise WeChat in step. */
  sync_scrm: number
  open_id?: string
  /** 1 normal, 2 disabled. */
  status: number
  /** 1: the platform's own account, which stays. */
  initial?: number
  mch_id?: string
  store_mch_id?: string
  ali_mch_id?: string
  tt_mch_id?: string
  tt_balance?: ProviderBalance & { account_type?: string; account?: string }
  ali_account?: string
  bank_code?: number
  bank_account?: string
  area_list: AgentArea[]
}
/** An area being edited. Its `id` is 0 until it was saved. */
export type AreaDraft = Omit<AgentArea, 'agent_id'> & { agent_id?: number }
export type AgentForm = Partial<Omit<Agent, 'area_list'>> &
  Pick<Agent, 'mobile'> & { password?: string; area_list: AreaDraft[] }

/** Settings that can be copied to all agents (`select` 1) and kept for later ones (`is_default` 1). */
interface Spread {
  select?: number
  is_default?: number
  ids?: number[]
}
export type AgentRakeConfig = AreaRake & Spread & { store_rake?: AreaRake }
export type AgentWithdrawConfig = AgentWithdrawRules & Spread
/** Whether agents run a module, and whether its users choose one area; 1 yes, 2 no. */
export interface AgentModConfig {
  id?: number
  is_agent?: number
  is_fuzzy?: number
}

type AreaOwner = { area_id: number; area?: Pick<AgentArea, 'id' | 'title' | 'thumb' | 'mobile'> }
export type AgentWithdrawal = Omit<Withdrawal, 'arrive_money'> & AreaOwner & { names: string; balance: Money }
export type AgentRecharge = Omit<Recharge, 'money' | 'fee' | 'arrive_money'> &
  AreaOwner & { balance: Money; source: number; receipt_status?: number }
export type AgentBalanceLog = BalanceLog &
  AreaOwner & { /** 1: settled by splitting the payment. */ is_log?: number; platform_balance?: Money }

export type DeveloperBalanceLog = Pick<
  BalanceLog,
  'id' | 'order_number' | 'types' | 'source' | 'remark' | 'created_at'
> & {
  developer?: { avatar: string; names: string; mobile: string }
  developer_balance: Money
  after_developer_balance: Money
}

export interface AgentBalanceOrderQuery extends Paging {
  types?: number
  status?: number
  source?: number
  keyword?: string
  order_number?: string
  area_id?: number
  start_at?: number
  end_at?: number
}
/** Bounds in milliseconds. With `is_isv` 1 the ledger of a developer, 0 for all. */
export interface AgentLogQuery extends Paging {
  keyword?: string
  order_number?: string
  types?: number
  area_id?: number
  is_isv?: 1
  isv_id?: number
  start?: number
  end?: number
}

export const fetchAgentList = (query: Paging & { keyword?: string; agent_id?: number } = {}) =>
  request<ListResult<Agent>>({ url: 'agent/list', params: query })
export const fetchAgent = (query: { id: number }) => request<ItemResult<Agent>>({ url: 'agent/agent', params: query })
/** Saves an agent that has an id. An empty password keeps the old one. */
export const createAgent = (agent: AgentForm) =>
  request<ItemResult<Agent>>({ url: 'agent/agent', method: 'POST', data: digestPasswords(agent) })
/** A password that came with the stored agent would be set anew. */
export const updateAgentBase = (agent: Partial<Agent> & { id: number }) =>
  request({ url: 'agent/agentBase', method: 'PUT', data: { ...agent, password: undefined } })
export const removeAgent = (agent: { id: number; code: string }) =>
  request({ url: 'agent/agent', method: 'DELETE', data: agent })

export const fetchAgentConfig = () => request<ItemResult<AgentRakeConfig>>({ url: 'agent/agentConfig' })
export const updateAgentConfig = (config: AgentRakeConfig) =>
  request({ url: 'agent/agentConfig', method: 'PUT', data: config })
export const fetchAgentWithdrawConfig = () => request<ItemResult<AgentWithdrawConfig>>({ url: 'agent/withdrawConfig' })
export const updateAgentWithdrawConfig = (config: AgentWithdrawConfig) =>
  request({ url: 'agent/withdrawConfig', method: 'PUT', data: config })
export const fetchAgentModConfig = (query: { id: number }) =>
  request<ItemResult<AgentModConfig>>({ url: 'agent/modConfig', params: query })
export const updateAgentModConfig = (config: AgentModConfig) =>
  request({ url: 'agent/modConfig', method: 'PUT', data: config })

/** Without an id the area that the request's header names. */
export const fetchAgentArea = (query?: { area_id: number }) =>
  request<ItemResult<AgentArea>>({ url: 'agent/area', params: query })
/** Without an id the areas of whoever is signed in. */
export const fetchAgentAreaList = (query?: { agent_id: number }) =>
  request<ListResult<AgentArea>>({ url: 'agent/areaList', params: query })
export const fetchAgentAreas = (query: Paging & { keyword?: string }) =>
  request<ListResult<AgentArea>>({ url: 'agent/areas', params: query })
export const updateAreaAgentId = (change: { id: number; agent_id: number }) =>
  request({ url: 'agent/areaAgentId', method: 'PUT', data: change })
/** Area 0 takes the shops out of their area. */
export const bindAgentMerchant = (change: { ids: number[]; area_id: number }) =>
  request({ url: 'agent/bindMerchant', method: 'PUT', data: change })
/** `team_id` is the id of an area. */
export const bindDeliverer = (change: { ids: number[]; team_id: number; types: 2 }) =>
  request({ url: 'delivery/bindDeliverer', method: 'PUT', data: change })

export const fetchAgentBalance = () => request<{ balance?: Money }>({ url: 'agent/balance' })
export const fetchAgentLogFilter = <Row extends AgentBalanceLog | DeveloperBalanceLog = AgentBalanceLog>(
  query: AgentLogQuery,
) => request<ListResult<Row>>({ url: 'agent/logFilter', params: query })
/** `id` is that of an area's balance in a module; `types`: 1 adds, 2 subtracts, 3 sets the balance. */
export const adjustAgentBalance = (change: { id: number; balance: number; types: number; remark: string }) =>
  request({ url: 'agent/balance', method: 'POST', data: change })
/** Source 1 Alipay, 2 WeChat. Asked while an amount is typed: a refusal is shown beside it. */
export const prepareAgentWithdraw = (wish: { balance: number; source?: number }) =>
  request<{ fee: Money; fee_percent: number; money: Money }>({
    url: 'agent/prepareWithdraw',
    method: 'POST',
    acts: false,
    quiet: true,
    data: wish,
  })
export const withdrawAgentBalance = (wish: { balance: number; source: number }) =>
  request({ url: 'agent/withdraw', params: wish, acts: true })
export const rechargeAgent = (wish: { money: number }) =>
  request<{ amount: Money; pay_number: string; time: number }>({ url: 'agent/recharge', method: 'POST', data: wish })
/** Withdrawals, or recharges with `types` 1. */
export const fetchAgentBalanceOrderList = <Row extends AgentWithdrawal | AgentRecharge = AgentWithdrawal>(
  query: AgentBalanceOrderQuery,
) => request<ListResult<Row>>({ url: 'agent/balanceOrderList', params: query })
/** Status 2 approves, 4 rejects: one request (`order_id`) or several (`list`). */
export const checkAgentWithdraw = (review: { status: number; order_id?: number; list?: number[] }) =>
  request({ url: withQuery('agent/checkWithdraw', review), method: 'POST' })
export const confirmAgentWithdraw = (payout: { order_id: number }) =>
  request({ url: 'agent/confirmWithdraw', method: 'POST', data: payout })
export const fetchAgentCount = () => request<{ total?: number }>({ url: 'agent/count' })
