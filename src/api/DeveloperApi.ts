/*
 * Turns calls from the admin screens into request descriptions for the developer endpoints and
 * returns what request gives back, keeping no state and catching no failures. Reads put their
 * filters in `params` and leave the method to request, while writes name it and send a body in
 * `data`. Developer forms pass through digestPasswords on the way out. An AppType is the general
 * app, and an AppBind points to it by `app_type_id` and places it in one area. State numbers
 * differ between the records, so a constant for one can't be reused for another.
 */
import { digestPasswords } from '@/core/password'
import { request, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'
import type { RakeRule } from './records/delivery'
import type { Titled } from './records/merchant'

/** Somebody who connects apps to the aggregated delivery. */
export interface Developer {
  id: number
  names: string
  real_name: string
  avatar: string
  mobile: string
  /** 1 normal, 2 disabled. */
  status: number
  balance: Money
  ali_account?: string
  bank_code?: number
  bank_account?: string
  withdraw_cycle?: number
  withdraw_min?: Money
  withdraw_max?: Money
  withdraw_percent?: number
  withdraw_fee_min?: Money
  withdraw_fee_max?: Money
  // Only in the answer of one developer, and never sent back.
  withdraw_balance?: Money
  role?: string
  roles?: string[]
}
/**
 * The password exists only on the form, so code that reads a fetched Developer can't expect one.
 * Partial makes even `id` optional and still admits `withdraw_balance`, so the compiler neither
 * demands the first on an update nor stops the second from being sent.
 */
export type DeveloperForm = Partial<Developer> & { password?: string }

/**
 * Shared by AppType and AppBind, so a rule added here appears on both. Each rule may be absent at
 * either level, and readers must allow for that.
 */
interface Rakes {
  platform_pull_rake?: RakeRule
  platform_push_rake?: RakeRule
  isv_pull_rake?: RakeRule
  isv_push_rake?: RakeRule
}

/**
 * `status` follows the review and `ban_status` the on/off switch, so one can change without the
 * other. Mind the reversed numbers: 2 enables in `ban_status`, but 2 disables in the `status` of
 * an AppBind or a Developer.
 */
export interface AppType extends Rakes {
  id: number
  title: string
  thumb: string
  types: number
  /** The carrier of a delivery app. */
  team_type?: number
  developer_id?: number
  /**
   * Only these three fields are typed here; anything else about the developer has to come from
   * fetchDeveloper with `developer_id`.
   */
  developer?: Pick<Developer, 'avatar' | 'names' | 'mobile'>
  /** 1 online, 2 in review, 4 rejected. */
  status: number
  /** 2 enabled, 1 disabled. */
  ban_status: number
  /** 1: free for the whole platform. */
  is_open: number
  sort: number
}

/** An app type in one service area. */
export interface AppBind extends Rakes {
  id: number
  app_type_id: number
  types: number
  /** The carrier of a delivery app. */
  team_type?: number
  title: string
  thumb: string
  area_id: number
  area?: Titled
  app?: Titled
  /** 1 enabled, 2 disabled. */
  status: number
  sort?: number
  app_secret?: string
  /** Where the app wants to hear of an order's steps. */
  values?: {
    /**
     * Each address is optional on its own, so an app may register for some steps and leave out
     * others.
     */
    update_status_url?: string
    update_deliverer_loc_url?: string
    accept_order_url?: string
    meal_order_url?: string
    success_order_url?: string
  }
}
export interface AppMerchant {
  id: number
  /**
   * May be missing, so a row must be shown without relying on the shop's title or balance.
   */
  merchant?: Titled & { balance: Money }
  status: number
}
/** A kind of delivery team; `team_type` is its carrier and `app_id` the app that stands for it. */
export interface TeamType {
  id: number
  title: string
  thumb: string
  /**
   * The same carrier number that AppType and AppBind hold in their own `team_type`; it is not this
   * row's `id`.
   */
  team_type: number
  app_id: number
  types: number
  status: number
}

export const fetchDeveloperList = (query: Paging & { keyword?: string; status?: number | '' }) =>
  request<ListResult<Developer>>({ url: 'developer/developerList', params: query })
export const fetchDeveloper = (query: { id: number }) =>
  request<ItemResult<Developer>>({ url: 'developer/developer', params: query })
/**
 * The form is digested inside the `item` wrapper, so callers pass the password as typed and must
 * not digest it beforehand.
 */
export const createDeveloper = ({ item }: { item: DeveloperForm }) =>
  request({ url: 'developer/developer', method: 'POST', data: { item: digestPasswords(item) } })
/** The editor sends the developer as `item`, the list the row itself. */
export const updateDeveloper = (developer: { item: DeveloperForm } | DeveloperForm) =>
  request({
    url: 'developer/developer',
    method: 'PUT',
    data: 'item' in developer ? { item: digestPasswords(developer.item) } : digestPasswords(developer),
  })
/** The new state as `ban` or as `status`. */
export const disableDeveloper = (change: { ids: number[]; ban?: number; status?: number }) =>
  request({ url: 'developer/disableDeveloper', method: 'PUT', data: change })

export const fetchAppTypeList = (
  query: Paging & { types?: number; title?: string; is_open?: number; area_id?: number; ban_status?: number },
) => request<ListResult<AppType>>({ url: 'developer/appTypeList', params: query })
export const fetchAppType = (query: { id: number }) =>
  request<ItemResult<AppType>>({ url: 'developer/appType', params: query })
export const createAppType = (type: Partial<AppType>) =>
  request({ url: 'developer/appType', method: 'POST', data: type })
/**
 * The intersection makes `id` required again after Partial has loosened it, so an update without
 * one doesn't compile.
 */
export const updateAppType = (type: Partial<AppType> & { id: number }) =>
  request({ url: 'developer/appType', method: 'PUT', data: type })
/**
 * For switches in a list: { id: 5, ban_status: 2 } enables app type 5 without sending its other
 * fields.
 */
export const updateAppTypeBase = (change: { id: number; ban_status?: number; status?: number }) =>
  request({ url: 'developer/appTypeBase', method: 'PUT', data: change })
export const removeAppType = (type: { id: number }) =>
  request({ url: 'developer/appType', method: 'DELETE', data: type })

/**
 * Serves both fetchAppBindList and fetchAppBindListByArea, so a filter added here is accepted by
 * both.
 */
export interface AppBindQuery extends Paging {
  types?: number
  app_type_id?: number
  area_title?: string
  area_id?: number | string
  title?: string
  keyword?: string
}
export const fetchAppBindList = (query: AppBindQuery) =>
  request<ListResult<AppBind>>({ url: 'developer/appBindList', params: query })
export const fetchAppBind = (query: { id: number }) =>
  request<ItemResult<AppBind>>({ url: 'developer/appBind', params: query })
/**
 * The fields go flat in the body here, whereas updateAppBind expects them under `item`; the two
 * arguments aren't interchangeable.
 */
export const createAppBind = (binding: Partial<AppBind>) =>
  request({ url: 'developer/appBind', method: 'POST', data: binding })
export const updateAppBind = (binding: { item: Partial<AppBind> }) =>
  request({ url: 'developer/appBind', method: 'PUT', data: binding })
/**
 * Changes state or order alone and takes its fields flat, unlike updateAppBind. Here `status` 2
 * disables.
 */
export const updateAppBindBase = (change: { id: number; status?: number; sort?: number }) =>
  request({ url: 'developer/appBindBase', method: 'PUT', data: change })
export const removeAppBind = (binding: { id: number }) =>
  request({ url: 'developer/appBind', method: 'DELETE', data: binding })
/**
 * One request covers several areas: { id: 4, area_ids: [1, 2] } names both at once.
 */
export const bindAppByAreaIds = (binding: { id: number; area_ids: number[] }) =>
  request({ url: 'developer/appBindByAreaIds', method: 'POST', data: binding })
export const fetchAppBindListByArea = (query: AppBindQuery) =>
  request<ListResult<AppBind>>({ url: 'developer/appBindListByArea', params: query })
export const fetchAppBindMerchantList = (query: Paging & { id: number }) =>
  request<ListResult<AppMerchant>>({ url: 'developer/appBindMerchantList', params: query })
export const updateAppBindMerchantStatus = (change: { id: number; status: number }) =>
  request({ url: 'developer/appBindMerchantStatus', method: 'PUT', data: change })
export const fetchTeamTypeList = (query: Paging & { status?: number; types?: number }) =>
  request<ListResult<TeamType>>({ url: 'developer/teamTypeList', params: query })
