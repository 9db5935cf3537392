/*
 * Wraps the endpoints for distributors, their levels and ledgers, and for the enterprise WeChat
 * tools, and passes on the record types so that callers can import both from here. Each function
 * describes one request and holds nothing between calls. Most lists are paged by Paging alone, but
 * the CursorQuery ones need the caller to carry the cursor from one answer into the next call.
 * Bodies are sent exactly as given, so whether fields lie flat or under `item` is fixed by each
 * function's argument type.
 */
import { request, withQuery, type ItemResult, type ListResult, type Paging } from '@/core/request'
import type {
  DistributeConfig,
  Distributor,
  DistributorBalanceLog,
  DistributorLevel,
  DistributorOrder,
  DistributorWithdrawal,
  ScrmChat,
  ScrmDepartments,
  ScrmGroupChat,
  ScrmRakeConfig,
  WxDept,
  WxKfAccount,
} from './records/promotion'

export * from './records/promotion'

/**
 * Intersected with other types wherever a record must be addressed by its key.
 */
interface Id {
  id: number
}

export const fetchDistributeConfig = () =>
  request<ItemResult<DistributeConfig>>({ url: 'config/distribute', method: 'GET' })
/**
 * Takes the whole config, not a Partial, so start from the one fetchDistributeConfig returned and
 * change that.
 */
export const updateDistributeConfig = (config: { item: DistributeConfig }) =>
  request({ url: 'config/distribute', method: 'PUT', data: config })

/**
 * The filters, among them the array `status_list`, are written into the address by withQuery
 * instead of going through `params`. The default lets callers ask for the list without arguments.
 */
export const fetchDistributorList = (query: Paging & { status_list?: number[]; keyword?: string } = {}) =>
  request<ListResult<Distributor>>({ url: withQuery('member/distributorList', query), method: 'GET' })
export const createDistributor = (distributor: Partial<Distributor>) =>
  request({ url: 'member/distributor', method: 'POST', data: distributor })
/**
 * Expects the fields under `item`, while createDistributor takes them flat.
 */
export const updateDistributor = (distributor: { item: Partial<Distributor> }) =>
  request({ url: 'member/distributor', method: 'PUT', data: distributor })
export const removeDistributor = (distributor: Id) =>
  request({ url: 'member/distributor', method: 'DELETE', data: distributor })
/** `status`: 1 approves, 4 rejects. */
export const checkDistributor = (review: Id & { status: number }) =>
  request({ url: 'member/checkDistributor', method: 'POST', data: review })
export const setDistributorLevel = (choice: { distributor_id: number; level_id: number }) =>
  request({ url: 'member/setDistributorLevel', method: 'PUT', data: choice })
/** `id` is the member who was invited. */
export const updateInviter = (member: Id & { inviter_id: number }) =>
  request({ url: 'member/inviter', method: 'PUT', data: member })

/**
 * Rows are typed with a certain `id`, which removeDistributorLevel needs.
 */
export const fetchDistributorLevelList = (query: Paging & { status?: number; keyword?: string } = {}) =>
  request<ListResult<DistributorLevel & Id>>({ url: 'member/distributorLevelList', method: 'GET', params: query })
export const createDistributorLevel = (level: { item: DistributorLevel }) =>
  request({ url: 'member/distributorLevel', method: 'POST', data: level })
export const updateDistributorLevel = (level: { item: DistributorLevel }) =>
  request({ url: 'member/distributorLevel', method: 'PUT', data: level })
export const removeDistributorLevel = (level: Id) =>
  request({ url: 'member/distributorLevel', method: 'DELETE', data: level })

/** `start_at` and `end_at` in seconds, `start` and `end` in milliseconds. */
interface LedgerFilter extends Paging {
  mid?: number | string
  order_number?: string
  status?: number
  /**
   * Nothing here converts between the two pairs, so the caller must match unit to name: the moment
   * 1700000000 in `start_at` is 1700000000000 in `start`.
   */
  start_at?: number
  end_at?: number
  start?: number
  end?: number
}
export const fetchDistributorOrderList = (query: LedgerFilter = {}) =>
  request<ListResult<DistributorOrder>>({ url: 'member/distributorOrderList', method: 'GET', params: query })
export const fetchDistributorBalanceLogList = (query: LedgerFilter & { sort?: boolean } = {}) =>
  request<ListResult<DistributorBalanceLog>>({ url: 'member/distributorBalanceLogList', method: 'GET', params: query })
/**
 * Withdrawals are approved with 2 in checkDistributorWithdraw, while checkDistributor approves a
 * distributor with 1; only the rejecting 4 is common to both.
 */
export const fetchDistributorBalanceOrderList = (query: LedgerFilter & { keyword?: string; source?: number } = {}) =>
  request<ListResult<DistributorWithdrawal>>({
    url: 'member/distributorBalanceOrderList',
    method: 'GET',
    params: query,
  })
/** `status`: 2 approves, 4 rejects. */
export const checkDistributorWithdraw = (review: { list: number[]; status: number; reject_remark?: string }) =>
  request({ url: 'member/checkWithdrawDistributor', method: 'POST', data: review })

// Enterprise WeChat.

/** `url` is a link to show as a QR code when the account isn't known there yet. */
export const fetchWxWorkId = (account: { mobile: string; open_id?: string }) =>
  request<{ user_id?: string; url?: string }>({ url: 'scrm/getWxWorkId', method: 'GET', params: account })
/**
 * The answer lies under `info`, not `item`, and may be missing. updateScrmDepartment takes the
 * same key, so an edited `info` can go back in the same shape.
 */
export const fetchScrmDepartment = (query: { area_id: number }) =>
  request<{ info?: ScrmDepartments }>({ url: 'scrm/scrmDepartment', method: 'GET', params: query })
export const updateScrmDepartment = (departments: { info: ScrmDepartments }) =>
  request({ url: 'scrm/scrmDepartment', method: 'PUT', data: departments })
/**
 * Answers with a bare optional `list` in place of the usual ListResult, so guard against its
 * absence.
 */
export const fetchWxDeptList = () => request<{ list?: WxDept[] }>({ url: 'scrm/wxDeptList', method: 'GET' })
export const fetchScrmRakeConfig = (query?: { is_sys?: number }) =>
  request<ItemResult<ScrmRakeConfig>>({ url: 'config/scrmRake', method: 'GET', params: query })
/**
 * The optional fields stand beside `item` and are not part of the rake config itself; putting them
 * inside it would change the body's shape.
 */
export const updateScrmRakeConfig = (config: {
  item: Partial<ScrmRakeConfig>
  is_default?: number
  select?: number
  area_ids?: number[]
}) => request({ url: 'config/scrmRake', method: 'PUT', data: config })

/** `cursor` is empty for the first page; an empty one in the answer ends the list. */
interface CursorQuery extends Paging {
  cursor?: string
  /**
   * Not read here; if a caller leaves it set, it travels with the query.
   */
  noMore?: boolean
}
/**
 * `chat_people` is typed at the top of the answer, next to the item, as well as being a field of
 * ScrmChat.
 */
export const fetchScrmChat = (query: CursorQuery = {}) =>
  request<ItemResult<ScrmChat> & Pick<ScrmChat, 'chat_people'>>({ url: 'scrm/scrmChat', method: 'GET', params: query })
export const createScrmChat = (chat: { item: Partial<ScrmChat>; rebuild?: number }) =>
  request({ url: 'scrm/scrmChat', method: 'POST', data: chat })
export const updateScrmChat = (chat: { item: Partial<ScrmChat> }) =>
  request({ url: 'scrm/scrmChat', method: 'PUT', data: chat })
/**
 * Call first without a cursor; if the answer holds "abc", pass "abc" next time, and stop once it
 * comes back empty or missing. Changing a filter means starting again without a cursor.
 */
export const fetchScrmGroupChatList = (query: CursorQuery = {}) =>
  request<ListResult<ScrmGroupChat> & { cursor?: string }>({
    url: 'scrm/scrmGroupChatList',
    method: 'GET',
    params: query,
  })
/**
 * Takes the chat's fields flat, whereas createScrmChat wants them under `item`.
 */
export const createScrmGroupChat = (chat: Partial<ScrmChat>) =>
  request({ url: 'scrm/scrmGroupChat', method: 'POST', data: chat })
/**
 * The answer is typed as both a list and a single item, so callers can read either.
 */
export const fetchScrmChatList = (query: Paging & { id?: number; types?: number; keyword?: string } = {}) =>
  request<ListResult<ScrmChat> & ItemResult<ScrmChat>>({ url: withQuery('scrm/scrmChatList', query), method: 'GET' })
/**
 * Typed with an extra optional `list` beside the ListResult fields, so a reader has to allow for
 * it being absent.
 */
export const fetchWxAccountList = (query: Paging & { keyword?: string } = {}) =>
  request<ListResult<WxKfAccount> & { list?: WxKfAccount[] }>({
    url: 'scrm/wxAccountList',
    method: 'GET',
    params: query,
  })
/**
 * A new account has only a name and a picture; the `kf_id` that updateWxAccount and
 * removeWxAccount require isn't accepted here.
 */
export const createWxAccount = (account: Pick<WxKfAccount, 'name' | 'avatar'>) =>
  request({ url: 'scrm/wxAccount', method: 'POST', data: account })
export const updateWxAccount = (account: WxKfAccount & { kf_id: string }) =>
  request({ url: 'scrm/wxAccount', method: 'PUT', data: account })
export const removeWxAccount = (account: { kf_id: string }) =>
  request({ url: 'scrm/wxAccount', method: 'DELETE', data: account })

/** `num` periods, paid from the balance of the module `mod`. */
export const rechargeAgentScrm = (purchase: { num: number; mod: number; is_auto_renew: number }) =>
  request({ url: 'agent/scrmRecharge', method: 'POST', data: purchase })
/**
 * Unlike rechargeAgentScrm it names no module to pay from. In both, `is_auto_renew` is a number,
 * so a boolean switch must be converted first.
 */
export const rechargeMerchantScrm = (purchase: { num: number; is_auto_renew: number }) =>
  request({ url: 'scrm/scrmMerchantRecharge', method: 'POST', data: purchase })
