/*
 * Turns the console's delivery work, from teams and riders to orders, buildings, lockers,
 * insurance and statistics, into HTTP requests. Each function passes one description of a request
 * to `request` and returns its result, so no state is kept here and failures are left to `request`
 * and the caller. Reads carry their filter as `params`, while changes mostly carry a `data` body;
 * a few calls put their values into the address through `withQuery`. Where a rider's account
 * password is sent, the body first passes through `digestPasswords`. The record types are exported
 * again from here, so callers can take functions and records from one module.
 */
import { digestPasswords } from '@/core/password'
import { request, withQuery, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'
import type {
  Deliverer,
  DelivererSettings,
  DeliveryOrder,
  DeliveryTeam,
  DispatchRider,
  RiderAward,
} from './records/delivery'
import type {
  AreaHubConfig,
  AreaTeam,
  DelivererBalanceLog,
  DelivererWithdrawal,
  FloorConfig,
  FloorNode,
  HealthReport,
  InsuranceConfig,
  InsuranceRecord,
  InsuranceTotals,
  LockerOrder,
  LockerState,
  OrderBox,
  PickupLocker,
  TeamCities,
  TeamMerchant,
  TeamQuote,
  TransferStation,
} from './records/deliveryNetwork'
import type { HubOrder } from './records/order'
import type { WorkPeriod } from './records/merchant'
import type { DeliveryStatisticRow } from './records/statistics'

export * from './records/delivery'
export * from './records/deliveryNetwork'

/** Unix seconds. */
interface Period {
  /**
   * Seconds here, but `fetchDeliveryLogList` and `fetchBoxOrderList` take milliseconds under other
   * names. The start of 1 March 2024 in UTC is 1709251200 as `start_at` and 1709251200000 as
   * `start`, so a value can't be passed from one to the other unchanged.
   */
  start_at?: number
  end_at?: number
}
/**
 * Whose id it is depends on the function: a team, a rider, a withdrawal, a station or a box. The
 * compiler sees the same number in all of them and won't notice when they are mixed up.
 */
interface Id {
  id: number
}
/**
 * The base of the searchable lists, which keep the paging fields and add an optional search text.
 */
interface Keyword extends Paging {
  keyword?: string
}

// Teams and the carriers behind them.

export interface DeliveryTeamFilter extends Keyword {
  types?: number
  status?: number
  team_id?: number
  area_id?: number
  /** The teams of one app type of the aggregated delivery service. */
  app_id?: number
}
/**
 * With the empty default the call works without an argument and then sends no filter at all. The
 * other list calls that have such a default behave the same.
 */
export const fetchDeliveryTeamList = (query: DeliveryTeamFilter = {}) =>
  request<ListResult<DeliveryTeam>>({ url: 'delivery/teamList', method: 'GET', params: query })
export const fetchDeliveryTeam = (query: Id) =>
  request<ItemResult<DeliveryTeam>>({ url: 'delivery/team', method: 'GET', params: query })
/**
 * The new team is wrapped in `item`, whereas `updateDeliveryTeam` sends its fields at the top
 * level of the body. A form shared by both has to be wrapped for this call only.
 */
export const createDeliveryTeam = (team: { item: Partial<DeliveryTeam> }) =>
  request<Id>({ url: 'delivery/team', method: 'POST', data: team })
/**
 * Only `id` is demanded by the type, so a body with a few changed fields compiles as well as a
 * whole record.
 */
export const updateDeliveryTeam = (team: Partial<DeliveryTeam> & Id) =>
  request<Id>({ url: 'delivery/team', method: 'PUT', data: team })
/**
 * The same address serves reading, creating, changing and deleting a team; the method alone tells
 * them apart. The id travels in the body here, not in the query.
 */
export const removeDeliveryTeam = (team: Partial<DeliveryTeam> & Id) =>
  request({ url: 'delivery/team', method: 'DELETE', data: team })
export const fetchAreaTeamList = (query: Keyword = {}) =>
  request<ListResult<AreaTeam>>({ url: 'delivery/areaTeamList', method: 'GET', params: query })

export interface TeamMerchantFilter extends Paging {
  team_id?: number
  types?: number
  merchant_title?: string
  /**
   * A number or text is accepted, so the value of an input field can be passed on without
   * conversion.
   */
  merchant_id?: number | string
}
export const fetchTeamMerchantList = (query: TeamMerchantFilter = {}) =>
  request<ListResult<TeamMerchant>>({ url: 'delivery/teamMerchantList', method: 'GET', params: query })
/**
 * Binds one team to several shops in a single request: `team_id` 7 with `merchant_ids` [12, 15]
 * names two bindings.
 */
export const createMerchantTeam = (binding: { team_id: number; merchant_ids: number[]; is_platform: number }) =>
  request({ url: 'delivery/merchantTeam', method: 'POST', data: binding })
export const fetchMerchantTeam = (query: Id) =>
  request<ItemResult<TeamMerchant>>({ url: 'delivery/merchantTeam', method: 'GET', params: query })
export const updateMerchantTeam = (binding: Partial<TeamMerchant> & Id) =>
  request({ url: 'delivery/merchantTeam', method: 'PUT', data: binding })
/**
 * Finds the binding by the pair of team and shop, whereas `updateMerchantTeam` and
 * `unbindDeliveryTeam` go by a single id. Both `status` and `is_auth` are optional, so either can
 * be sent without the other.
 */
export const updateBindTeamStatus = (binding: {
  team_id: number
  merchant_id: number
  status?: number
  is_auth?: number
}) => request({ url: 'delivery/bindTeamStatus', method: 'PUT', data: binding })
/**
 * Expects one id and no pair of team and shop, so the ids used for `updateBindTeamStatus` don't
 * fit here.
 */
export const unbindDeliveryTeam = (binding: Id) =>
  request({ url: 'delivery/bindTeam', method: 'DELETE', data: binding })

/**
 * `url` may be absent from the answer, so a caller has to check it before opening it.
 */
export const fetchShansongUrl = (team: Id) =>
  request<{ url?: string }>({ url: 'delivery/shansongUrl', method: 'GET', params: team })
export const fetchTeamCity = (team: Id) =>
  request<TeamCities>({ url: 'delivery/teamCity', method: 'GET', params: team })
/**
 * Shares its address with `fetchTeamCity`. Besides the id only the city's name is required; county
 * and code may be left out.
 */
export const createTeamCity = (city: Id & { city_name: string; county_name?: string; city_code?: string }) =>
  request({ url: 'delivery/teamCity', method: 'POST', data: city })
/** A carrier's account, as it was typed: the carrier itself checks the password. */
export interface CarrierAccount extends Id {
  mobile: string
  password: string
  /** Kuaifuwu only. */
  city_name?: string
}
export const bindCc = (account: CarrierAccount) => request({ url: 'delivery/ccBind', method: 'POST', params: account })
export const unbindCc = (team: Id) => request({ url: 'delivery/ccUnBind', method: 'POST', params: team })
export const bindKfw = (account: CarrierAccount) =>
  request({ url: 'delivery/kfwBind', method: 'POST', params: account })
export const unbindKfw = (team: Id) => request({ url: 'delivery/kfwUnBind', method: 'POST', params: team })

// Riders. Where an owner is meant, `types` is its kind (1 shop, 2 agent area, 3 team) and `team_id` its id.

export interface Owner {
  /**
   * Means nothing without `types`: 30 is a shop with `types` 1, an agent area with 2 and a team
   * with 3. Both fields are optional to the compiler, so the caller must see that they are set
   * together.
   */
  team_id?: number
  types?: number
}
/**
 * Serves `fetchDeliverers` as well as `fetchDelivererAccounts`, so a field added here becomes
 * available to both lists.
 */
export interface DelivererFilter extends Keyword, Owner {
  status?: number
  is_rest?: number
  gender?: number
  sort_id?: number
  sort_balance?: number
}
/**
 * `ext` lies beside the item in the answer, not inside the rider's record, and may be absent.
 */
export const fetchDeliverer = (query: Id) =>
  request<ItemResult<Deliverer> & { ext?: boolean }>({ url: 'delivery/deliverer', method: 'GET', params: query })
export const fetchDeliverers = (query: DelivererFilter = {}) =>
  request<ListResult<Deliverer>>({ url: 'delivery/deliverers', method: 'GET', params: query })

export interface DispatchRiderFilter extends Paging {
  /**
   * The point is required, which is why `fetchDelivererList` has no empty default for its query as
   * the other rider lists do.
   */
  lat: number | string
  lng: number | string
  /** Kilometres around the point. */
  distance?: number
  delivery_method?: number
  area_id?: number
  order_id?: number | string
  order_number?: string
  names?: string
  gender?: number
  is_dispatch?: boolean
}
/**
 * Answers `DispatchRider` records, while the other rider lists answer `Deliverer`, so their rows
 * can't simply be exchanged.
 */
export const fetchDelivererList = (query: DispatchRiderFilter) =>
  request<ListResult<DispatchRider>>({ url: 'delivery/delivererList', method: 'GET', params: query })
export const fetchDelivererAccounts = (query: DelivererFilter = {}) =>
  request<ListResult<Deliverer>>({ url: 'delivery/delivererAccounts', method: 'GET', params: query })
/**
 * Takes only a search text and paging; an owner or a status can't be given here.
 */
export const fetchSelectDeliverers = (query: Keyword = {}) =>
  request<ListResult<Deliverer>>({ url: 'delivery/selectDeliverers', method: 'GET', params: query })

/**
 * Both are optional, so an account can be changed without touching its password.
 */
interface Passwords {
  password?: string
  confirm?: string
}
/**
 * The picked fields keep the types they have in `Deliverer` and follow changes made there. The
 * password is required here, unlike in `Passwords`, because a new account needs one.
 */
export interface DelivererRegistration extends Pick<
  Deliverer,
  'names' | 'avatar' | 'real_name' | 'mobile' | 'gender' | 'age'
> {
  uid?: number
  password: string
  confirm?: string
}
/**
 * The body is what `digestPasswords` returns, not the form as typed. The second argument names the
 * field with the repeated password, and has to change along with that field if it is renamed.
 */
export const registerDeliverer = (account: DelivererRegistration) =>
  request({ url: 'delivery/registerDeliverer', method: 'POST', data: digestPasswords(account, 'confirm') })
/**
 * Joins a rider to an owner and may bring settings along. All settings are optional; only the
 * rider's id must be there.
 */
export interface DelivererBinding extends Partial<DelivererSettings>, Owner {
  deliverer_id: number
  names?: string
  nick_name?: string
  avatar?: string
}
export const bindPlatformDeliverer = (binding: DelivererBinding) =>
  request({ url: 'delivery/bindPlatformDeliverer', method: 'POST', data: binding })
/**
 * `digestPasswords` gets no second argument because this shape has no repeated password. The
 * password itself is optional here too.
 */
export const createDelivererTeam = (binding: Owner & { deliverer_id: number; status: number; password?: string }) =>
  request({ url: 'delivery/delivererTeam', method: 'POST', data: digestPasswords(binding) })
/**
 * Sends the fields just as they are given, without `digestPasswords`. A new password therefore
 * belongs in `updateDelivererAccount`.
 */
export const updateDeliverer = (deliverer: Partial<Deliverer> & Id) =>
  request({ url: 'delivery/deliverer', method: 'PUT', data: deliverer })
/**
 * Shares the first part of its shape with `updateDeliverer` but has its own address and runs the
 * body through `digestPasswords`, with `confirm` named as in the registration.
 */
export const updateDelivererAccount = (deliverer: Partial<Deliverer> & Id & Passwords) =>
  request({ url: 'delivery/delivererAccount', method: 'PUT', data: digestPasswords(deliverer, 'confirm') })
/**
 * One value goes to all the riders in `ids`, so riders who are to get different states need
 * separate calls.
 */
export const updateDelivererIsRest = (state: { ids: number[]; is_rest: number }) =>
  request({ url: 'delivery/delivererIsRest', method: 'PUT', data: state })
export const updateDelivererStatus = (state: Id & { status: number }) =>
  request({ url: 'delivery/delivererStatus', method: 'PUT', data: state })
/**
 * Sets the status for several riders under one owner, so `types` and `team_id` belong beside the
 * ids. `updateDelivererStatus` and `updateDelivererMerchantStatus` take a single id and no owner.
 */
export const updateDelivererAreaStatus = (state: Owner & { ids: number[]; status: number }) =>
  request({ url: 'delivery/delivererAreaStatus', method: 'PUT', data: state })
export const updateDelivererMerchantStatus = (state: Id & { status: number }) =>
  request({ url: 'delivery/delivererMerchantStatus', method: 'PUT', data: state })
/**
 * The ids and the owner go into the address through `withQuery`, unlike the deletions in this
 * module that send a body. The owner says whose riders they are; `removeDelivererAccount` has its
 * own address and takes ids alone.
 */
export const removeDeliverer = (binding: Owner & { ids: number[] }) =>
  request({ url: withQuery('delivery/deliverer', binding), method: 'DELETE' })
export const removeDelivererAccount = (accounts: { ids: number[] }) =>
  request({ url: withQuery('delivery/delivererAccount', accounts), method: 'DELETE' })

/** A shop's riders: in all, on duty, resting, and how many orders they carry. */
export interface DeliverySurvey {
  total: number
  work: number
  rest: number
  /**
   * Counts orders, not riders, so it may be larger than `work`: three riders on duty can carry
   * seven orders.
   */
  delivering: number
}
/**
 * The request names no shop, so the caller can't choose here whose riders are counted.
 */
export const fetchDeliverySurvey = () => request<DeliverySurvey>({ url: 'delivery/survey', method: 'GET' })

/** `keys` names the settings that were last applied to many riders at once. */
export interface DefaultDelivererSettings extends DelivererSettings {
  keys?: string[]
  delivery_work_at?: WorkPeriod[]
}
/**
 * Read from a `config/` address, but there is no matching update there: the defaults are changed
 * through `updateDelivererConfigList` with `is_default` 1.
 */
export const fetchDelivererConfig = () =>
  request<ItemResult<DefaultDelivererSettings>>({ url: 'config/delivererConfig', method: 'GET' })
/** `select` is the scope: 3 the riders of `area_ids`, 4 those of `team_ids`. With `is_default` 1 the defaults change too. */
export interface DelivererSettingsBatch extends Partial<DefaultDelivererSettings> {
  /**
   * Must agree with the list that is filled. `select` 3 with `area_ids` [4, 9] means the riders of
   * those two areas, but the compiler would accept `select` 3 with only `team_ids` as well.
   */
  select?: number
  is_default?: number
  delivery_ids?: number[]
  area_ids?: number[]
  team_ids?: number[]
  /** The form has no fields for these four; they only travel along. */
  types?: number
  free_status?: number
  free_pay?: number
  area_list?: unknown[]
}
export const updateDelivererConfigList = (batch: DelivererSettingsBatch) =>
  request({ url: 'delivery/delivererConfigList', method: 'PUT', data: batch })

/** `types`: 1 adds, 2 takes away, 3 sets. */
export interface BalanceChange extends Id {
  /**
   * The amount of the change or the new balance, depending on `types`. With 50 on the account, a
   * `balance` of 20 leads to 70 with `types` 1, to 30 with 2 and to 20 with 3.
   */
  balance: Money
  types: number
  remark: string
}
export const updateDelivererBalance = (change: BalanceChange & { balanceType?: number }) =>
  request({ url: 'delivery/balance', method: 'PUT', data: change })
/**
 * Has its own address and method, apart from `updateDelivererBalance`, though both build on
 * `BalanceChange`. `is_platform` must be given here and has no default.
 */
export const adjustMerchantDeliveryBalance = (
  change: BalanceChange & { account_types?: number; is_platform: number },
) => request({ url: 'delivery/deliveryBalance', method: 'POST', data: change })
/** `start` and `end` in milliseconds. */
export const fetchDeliveryLogList = (
  query: Keyword & { source?: number; deliverer_id?: number; start?: number; end?: number } = {},
) => request<ListResult<DelivererBalanceLog>>({ url: 'delivery/logList', method: 'GET', params: query })
export const fetchDeliveryHealthList = (query: Paging & { did?: number | string } = {}) =>
  request<ListResult<HealthReport>>({ url: 'delivery/healthList', method: 'GET', params: query })

/**
 * Its times come from `Period` and are in seconds, unlike those of the balance log.
 */
export interface WithdrawalFilter extends Keyword, Period {
  status?: number
  source?: number
  area_id?: number
}
export const fetchDeliveryWithdrawList = (query: WithdrawalFilter = {}) =>
  request<ListResult<DelivererWithdrawal>>({ url: 'delivery/withdrawList', method: 'GET', params: query })
/** `status`: 2 approves, 4 rejects. */
export const checkDeliveryWithdraw = (review: { list: number[]; status: number; reject_remark?: string }) =>
  request({ url: 'delivery/checkWithdraw', method: 'POST', data: review })
/**
 * Takes one withdrawal at a time, whereas `checkDeliveryWithdraw` takes a list of ids.
 */
export const confirmDeliveryWithdraw = (withdrawal: Id) =>
  request({ url: 'delivery/confirmWithdraw', method: 'POST', data: withdrawal })
export const confirmReceiptSuccess = (withdrawal: Id) =>
  request({ url: 'delivery/receiptSuccess', method: 'POST', data: withdrawal })

// Delivery orders and who carries them.

export interface DeliveryOrderFilter extends Paging, Period {
  status?: number
  /**
   * Takes several states at once, `status` only one. Lists like this one and
   * `delivery_method_list` set this filter apart from the other list filters.
   */
  status_list?: number[]
  sort?: string
  is_dispatch?: boolean
  delivery_method_list?: number[]
  deliverer_id?: number | string
  team_id?: number | string
  merchant_id?: number | string
  area_id?: number
  floor_id?: number
  box_id?: number
  channel?: number
  channel_desc?: string
  /** 1 only late ones. */
  is_time_out?: number
  order_number?: string
  merchant_number?: string
  merchant_title?: string
  receiver_mobile?: string
  receiver_address?: string
  deliverer_keyword?: string
}
/**
 * The filter is written into the address by `withQuery` instead of going as `params`. The other
 * calls that use `withQuery` also carry lists, so keep to it when a filter gets another list
 * field.
 */
export const fetchDeliveryOrderList = (query: DeliveryOrderFilter = {}) =>
  request<ListResult<DeliveryOrder>>({ url: withQuery('delivery/orderList', query), method: 'GET' })
/** Refused for an order that nobody delivers yet. `code` is a scanned pick-up code. */
export const fetchDeliveryOrderListById = (query: {
  /**
   * None of the ways to name an order is required by the type, so an empty query compiles although
   * it names no order.
   */
  order_id?: number
  order_number?: string
  scan?: boolean
  code?: string
}) => request<ListResult<DeliveryOrder>>({ url: 'delivery/orderListById', method: 'GET', params: query })
/**
 * Answers a `HubOrder`, while `fetchDeliveryOrderDetail` answers a `DeliveryOrder`. The names are
 * close, but the records aren't interchangeable. This one can also be asked by order number or
 * pick-up code.
 */
export const fetchDeliveryOrder = (query: { id?: number; order_number?: string; pick_up_code?: string }) =>
  request<ItemResult<HubOrder>>({ url: 'delivery/order', method: 'GET', params: query })
export const fetchDeliveryOrderDetail = (query: Id) =>
  request<ItemResult<DeliveryOrder>>({ url: 'delivery/orderDetail', method: 'GET', params: query })
export const fetchDeliveryCount = (query: Period = {}) =>
  request<{ count: number }>({ url: 'delivery/count', method: 'GET', params: query })

/** `id` is the order's transaction id. */
export interface QuoteQuery {
  merchant_id: number
  order_number?: string
  id?: string
}
/**
 * Asks for quotes with a GET. `prepareQxBillingOrder` takes the same query and gives the same kind
 * of answer, so a caller can treat both results alike.
 */
export const fetchDeliveryTeamBaseList = (query: QuoteQuery) =>
  request<ListResult<TeamQuote>>({ url: 'delivery/teamBaseList', method: 'GET', params: query })
/**
 * A POST that asks for quotes, hence `acts: false`; the POST calls that make a change don't set
 * it. The refresh calls at the end are the reverse case, a GET with `acts: true`.
 */
export const prepareQxBillingOrder = (query: QuoteQuery) =>
  request<ListResult<TeamQuote>>({ url: 'delivery/qxPrepareBillingOrder', method: 'POST', acts: false, data: query })
/** The platform's own delivery (`is_platform` 1) or the teams that are named; `id` is a delivery order's, an order's or a transaction's. */
export interface TeamDispatch {
  id: number | string
  /**
   * Required even when the platform itself delivers, so that case needs an empty list beside
   * `is_platform` 1. With [3, 8] two teams are named in one request.
   */
  team_ids: number[]
  is_platform: number
}
export const createBillingOrder = (dispatch: TeamDispatch) =>
  request({ url: 'delivery/billingOrder', method: 'POST', data: dispatch })
/**
 * Needs the order number in addition to the id, unlike `createBillingOrder`, so a dispatch
 * prepared for that call isn't enough here.
 */
export const createQxBillingOrder = (dispatch: TeamDispatch & { order_number: string }) =>
  request({ url: 'delivery/qxBillingOrder', method: 'POST', data: dispatch })
/** `could_refuse`: 1 the rider may refuse, 2 he must take it. */
export interface RiderDispatch {
  id: number | string
  deliverer_id: number
  /**
   * May be left out; then the request doesn't say whether the rider can refuse.
   */
  could_refuse?: number
  order_number?: string
}
export const createBillingOrderDeliverer = (dispatch: RiderDispatch) =>
  request({ url: 'delivery/billingOrderDeliverer', method: 'POST', data: dispatch })
/** `price` goes to the new rider, `before_price` stays with the first. */
export const transferDeliveryOrder = (
  transfer: RiderDispatch & { price: Money; before_price: Money; remark: string },
) => request({ url: 'delivery/transferOrder', method: 'POST', data: transfer })
/**
 * Sends only the id, so neither teams nor a rider can be chosen in a retry. For another choice
 * there are `createBillingOrder` and `createBillingOrderDeliverer`.
 */
export const retryBillingOrder = (order: Id) => request({ url: 'delivery/billingAgain', method: 'PUT', data: order })
/**
 * The fields of the award lie beside the order's id in the body, not in an object of their own.
 * The batch call has the same layout, with `ids` in place of `id`.
 */
export const createOrderAward = (award: Id & RiderAward & { is_multi?: boolean }) =>
  request({ url: 'delivery/orderAward', method: 'POST', data: award })
/** Answers the orders that failed, and why, in the same order. */
export const createOrderAwardBatch = (award: { ids: number[]; is_multi?: boolean } & RiderAward) =>
  request<{ fail_ids?: number[]; fail_errors?: string[] }>({
    url: 'delivery/orderAwardList',
    method: 'POST',
    data: award,
  })

// Stations, buildings, lockers, boxes.

export const fetchHubList = (query: Paging & { status?: number; area_id?: number } = {}) =>
  request<ListResult<TransferStation>>({ url: 'delivery/hubList', method: 'GET', params: query })
export const fetchHub = (query: Id) =>
  request<ItemResult<TransferStation>>({ url: 'delivery/hub', method: 'GET', params: query })
/**
 * Expects the station wrapped in `item`, while `updateHubStatus` sends id and status unwrapped.
 */
export const updateHub = (station: { item: TransferStation }) =>
  request({ url: 'delivery/hub', method: 'PUT', data: station })
export const updateHubStatus = (station: Id & { status: number }) =>
  request({ url: 'delivery/hubStatus', method: 'PUT', data: station })
export const removeHub = (station: Id) => request({ url: 'delivery/hub', method: 'DELETE', data: station })
/**
 * The area is optional and there is no default, so without an argument `params` is undefined and
 * no area is named.
 */
export const fetchAreaHubConfig = (query?: { area_id?: number }) =>
  request<ItemResult<AreaHubConfig>>({ url: 'config/areaHub', method: 'GET', params: query })
export const updateAreaHubConfig = (config: { item: AreaHubConfig }) =>
  request({ url: 'config/areaHub', method: 'PUT', data: config })

/** `level` is the one that is wanted, `floor_id` the node above it. */
export const fetchFloorList = (
  query: Paging & { level?: number; floor_id?: number; area_id?: number; keyword?: string } = {},
) => request<ListResult<FloorNode>>({ url: 'delivery/floorList', method: 'GET', params: query })
/**
 * Used for creating and for changing. Since all fields are optional, the compiler doesn't ask for
 * the node's id in `updateFloor`; the caller has to put it into `item`.
 */
type FloorForm = { item: Partial<FloorNode> }
export const createFloor = (floor: FloorForm) => request({ url: 'delivery/floor', method: 'POST', data: floor })
/**
 * Uses the address of `fetchFloorList` with another method. The id stands once beside the items
 * and so holds for the whole batch.
 */
export const createFloorBatch = (floors: Id & { items: Partial<FloorNode>[] }) =>
  request({ url: 'delivery/floorList', method: 'POST', data: floors })
export const updateFloor = (floor: FloorForm) => request({ url: 'delivery/floor', method: 'PUT', data: floor })
/**
 * Area and level are given once for all ids, so nodes of different levels have to be sent in
 * separate calls.
 */
export const updateFloorAreaId = (floors: { ids: number[]; area_id: number; level: number }) =>
  request({ url: 'delivery/floorAreaId', method: 'PUT', data: floors })
/** `is_del`: 1 deletes the addresses in the building too, 2 only loosens them. */
export const removeFloor = (floor: Id & { is_del?: number }) =>
  request({ url: 'delivery/floor', method: 'DELETE', data: floor })
export const fetchFloorConfig = () => request<ItemResult<FloorConfig>>({ url: 'config/floor', method: 'GET' })
export const updateFloorConfig = (config: { item: FloorConfig }) =>
  request({ url: 'config/floor', method: 'PUT', data: config })

/**
 * In this group "box" means a `PickupLocker`. The `orderBox` calls further down deal with
 * `OrderBox`, a different record with its own ids.
 */
export const fetchBoxList = (query: Keyword & { status?: number; area_id?: number } = {}) =>
  request<ListResult<PickupLocker>>({ url: 'delivery/boxList', method: 'GET', params: query })
export const fetchBox = (query: Id) =>
  request<ItemResult<PickupLocker>>({ url: 'delivery/box', method: 'GET', params: query })
export const updateBox = (locker: { item: PickupLocker }) =>
  request({ url: 'delivery/box', method: 'PUT', data: locker })
/**
 * Takes one id or a list. Both are optional, so the compiler lets a request through that names no
 * locker.
 */
export const removeBox = (lockers: { id?: number; ids?: number[] }) =>
  request({ url: 'delivery/box', method: 'DELETE', data: lockers })
/**
 * The state is the answer itself and isn't wrapped in an item as in `fetchBox`, so it is read
 * directly from the result.
 */
export const fetchBoxDeviceInfo = (query: Id) =>
  request<LockerState>({ url: 'delivery/boxDeviceInfo', method: 'GET', params: query })
/** Times in milliseconds. */
export const fetchBoxOrderList = (
  query: Id & { page?: number; status?: number; start?: number; end?: number; timeStart?: number; timeEnd?: number },
) => request<{ data?: LockerOrder[]; total?: number }>({ url: 'delivery/boxOrderList', method: 'GET', params: query })

export const fetchOrderBoxList = (query: Keyword = {}) =>
  request<ListResult<OrderBox>>({ url: 'delivery/orderBoxList', method: 'GET', params: query })
export const createOrderBox = (box: { title: string; thumb: string }) =>
  request({ url: 'delivery/orderBox', method: 'POST', data: box })
/**
 * Title and picture are both required, so the unchanged one has to be sent along when only the
 * other is edited.
 */
export const updateOrderBox = (box: Id & { title: string; thumb: string }) =>
  request({ url: 'delivery/orderBox', method: 'PUT', data: box })
export const removeOrderBox = (box: Id) => request({ url: 'delivery/orderBox', method: 'DELETE', data: box })
/** With `un_bind` 1 the delivery orders leave the box. */
export const bindOrderBox = (binding: Id & { order_list: string[]; un_bind?: number }) =>
  request({ url: 'delivery/orderBoxBind', method: 'POST', data: binding })
/** `deliverer_id` 0 takes the rider from the box. */
export const bindOrderBoxDeliverer = (binding: Id & { deliverer_id: number }) =>
  request({ url: 'delivery/orderBoxBindDeliverer', method: 'POST', data: binding })

// Insurance and statistics.

export const fetchInsuranceConfig = () =>
  request<ItemResult<InsuranceConfig>>({ url: 'config/insurance', method: 'GET' })
export const updateInsuranceConfig = (config: { item: InsuranceConfig }) =>
  request({ url: 'config/insurance', method: 'PUT', data: config })
export const fetchInsuranceList = (query: Keyword & Period = {}) =>
  request<ListResult<InsuranceRecord>>({ url: 'delivery/insuranceList', method: 'GET', params: query })
/**
 * Lies under `open/`, unlike the list of insurances, and answers the totals without an item around
 * them.
 */
export const fetchInsuranceStatistic = (query: Period = {}) =>
  request<InsuranceTotals>({ url: 'open/insuranceStatistic', method: 'GET', params: query })

/** Of the sort fields at most one: 1 falling, 2 rising. */
export interface DeliveryStatisticFilter extends Paging, Period {
  /**
   * With 1 the riders with the most orders come first, with 2 those with the fewest. The type
   * doesn't stop a caller from setting several sort fields, so the old one must be cleared when
   * another is chosen.
   */
  sort_order_num?: number
  sort_success_num?: number
  sort_delivery_km?: number
  area_id?: number
  is_refresh?: number
  floor_id?: number
  real_name?: string
  mobile?: string
}
/**
 * Riders, buildings and teams share this filter and the row type, so one table can show all three;
 * only the address differs.
 */
export const fetchDeliveryStatistic = (query: DeliveryStatisticFilter = {}) =>
  request<ListResult<DeliveryStatisticRow>>({ url: 'delivery/statistic', method: 'GET', params: query })
/** `did` is one rider's id. */
export const refreshDeliveryStatistic = (scope: Period & { did?: number }) =>
  request({ url: 'delivery/refreshStatistic', method: 'GET', params: scope, acts: true })
export const fetchFloorStatistic = (query: DeliveryStatisticFilter = {}) =>
  request<ListResult<DeliveryStatisticRow>>({ url: 'delivery/floorStatistic', method: 'GET', params: query })
/**
 * Narrows the refresh to one building by `floor_id`, where the riders' refresh uses `did`. `acts:
 * true` is needed on both because the GET starts work instead of only reading.
 */
export const refreshFloorStatistic = (scope: Period & { floor_id?: number }) =>
  request({ url: 'delivery/refreshFloorStatistic', method: 'GET', params: scope, acts: true })
export const fetchTeamStatistic = (query: DeliveryStatisticFilter = {}) =>
  request<ListResult<DeliveryStatisticRow>>({ url: 'delivery/teamStatistic', method: 'GET', params: query })
/**
 * Can be narrowed by time only; there is no field for a single team.
 */
export const refreshTeamStatistic = (scope: Period) =>
  request({ url: 'delivery/refreshTeamStatistic', method: 'GET', params: scope, acts: true })
