import { request, withQuery, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'
import type { DeliveryTeam, RakeRule } from './records/delivery'
import type { NamedCity, TeamCities } from './records/deliveryNetwork'
import type { Merchant, Titled, WorkPeriod } from './records/merchant'

/** The aggregated delivery shares these endpoints with the platform's own teams. */
export { fetchDeliveryTeamList, updateDeliveryTeam } from './DeliveryApi'

export type SvTeam = DeliveryTeam & { app_id?: number; work_at?: WorkPeriod[] }

/** A shop's binding to a team. Status 1 enabled, 2 disabled. */
export interface SvTeamBinding {
  id: number
  merchant_id: number
  status: number
  /** 1: the carrier has agreed. */
  is_auth?: number
  /** 1: the platform settles. */
  is_platform?: number
}
export type SvMerchantBinding = SvTeamBinding & {
  /** The shop's number at the carrier. */ out_merchant_id?: string
  push_rake?: RakeRule
}
export interface SvBoundMerchant {
  id: number
  merchant?: Titled & { mobile: string; balance: number | string }
  is_platform: number
  bind_item?: Pick<SvTeamBinding, 'merchant_id' | 'status'>
}
export type SvTeamRow = Titled & { types: number; bind_item?: SvTeamBinding }

/** A shop's binding to an app that brings orders; `is_bind` 1: the app has agreed. */
export interface SvAppBinding {
  id: number
  merchant_id: number
  app?: Titled
  status: number
  is_bind?: number
  out_merchant_id?: string
  pull_rake?: RakeRule
}

/** A shop as the service lists it. Here `ban_status` is its state: 2 normal, 1 disabled. */
export interface SvMerchant extends Pick<Merchant, 'id' | 'title' | 'thumb' | 'mobile' | 'ban_status'> {
  member?: { id: number; avatar: string; mobile: string; balance: Money }
  area?: Titled & { agent?: { avatar?: string; names?: string; mobile?: string } }
}
export interface SvMerchantQuery extends Paging {
  keyword?: string
  status?: number
  ban_status?: number
  open_status?: number
  area_id?: number
}

type CarrierAccount = { id: number; mobile: string; password: string }

export const fetchSvTeam = (query: { id: number }) =>
  request<ItemResult<SvTeam>>({ url: 'merchant/team', params: query })
export const createSvTeam = (team: { item: Partial<SvTeam> }) =>
  request<{ id: number }>({ url: 'merchant/team', method: 'POST', data: team })
export const fetchSvShansongUrl = (query: { id: number }) =>
  request<{ url?: string }>({ url: 'merchant/shansongUrl', params: query })
/** `types` is the carrier: 5 Shansong, 6 UU. */
export const fetchSvTeamCity = (query: { id: number; types: number }) =>
  request<{ ss_data?: NamedCity[] } & Pick<TeamCities, 'uu_data' | 'dada_data'>>({
    url: 'merchant/teamCity',
    params: query,
  })
export const createSvTeamCity = (city: { id: number; city_name: string; city_code?: string }) =>
  request({ url: 'merchant/teamCity', method: 'POST', data: city })

// The carriers want the account's password as typed and in the query: these addresses go into no log.
export const bindSvCc = (account: CarrierAccount) =>
  request({ url: withQuery('merchant/ccBind', account), method: 'POST' })
export const bindSvKfw = (account: CarrierAccount) =>
  request({ url: withQuery('merchant/kfwBind', account), method: 'POST' })
export const unbindSvCc = (team: { id: number }) => request({ url: 'merchant/ccUnBind', params: team, acts: true })
export const unbindSvKfw = (team: { id: number }) => request({ url: 'merchant/kfwUnBind', params: team, acts: true })

export const fetchSvMerchantList = (query: SvMerchantQuery) =>
  request<ListResult<SvMerchant>>({ url: 'merchant/merchantList', params: query })
export const fetchSvTeamMerchantList = (
  query: Paging & { types?: number; team_id?: number; merchant_title?: string; merchant_id?: string; mobile?: string },
) => request<ListResult<SvBoundMerchant>>({ url: 'merchant/teamMerchantList', params: query })
export const bindSvMerchants = (binding: { team_id: number; merchant_ids: number[]; is_platform: 1 }) =>
  request({ url: 'merchant/bindMerchants', method: 'POST', data: binding })
export const unbindSvTeam = (binding: { id: number }) =>
  request({ url: 'merchant/bindTeam', method: 'DELETE', data: binding })
export const fetchSvBindMerchant = (query: { id: number }) =>
  request<ItemResult<SvMerchantBinding>>({ url: 'merchant/bindMerchant', params: query })
export const updateSvBindMerchant = (binding: { item: SvMerchantBinding }) =>
  request({ url: 'merchant/bindMerchant', method: 'PUT', data: binding })

export const fetchSvTeamList = (query: { id: number }) =>
  request<ListResult<SvTeamRow>>({ url: 'merchant/teamList', params: query })
export const fetchSvAppList = (query: { merchant_id: number }) =>
  request<ListResult<SvAppBinding>>({ url: 'merchant/appList', params: query })
export const fetchSvAppBind = (query: { id: number }) =>
  request<ItemResult<SvAppBinding>>({ url: 'merchant/appBind', params: query })
export const updateSvAppBind = (binding: { item: SvAppBinding }) =>
  request({ url: 'merchant/appBind', method: 'PUT', data: binding })
export const createSvAppBind = (binding: { app_bind_id: number; merchant_ids: number[] }) =>
  request({ url: 'merchant/appBind', method: 'POST', data: binding })
export const removeSvAppBind = (binding: { id: number }) =>
  request({ url: 'merchant/appBind', method: 'DELETE', data: binding })
export const updateSvAppBindStatus = (change: { id: number; status: number }) =>
  request({ url: 'merchant/appBindStatus', method: 'PUT', data: change })
export const updateSvAppBindDetail = (binding: { item: SvAppBinding }) =>
  request({ url: 'merchant/appBindDetail', method: 'PUT', data: binding })
