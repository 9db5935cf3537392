/*
 * Gives the rest of the program typed calls to the server's `merchant/` endpoints, from shops,
 * goods and clerks to money, onboarding and settings. A caller passes a query or a record, the
 * function hands it to `request` with a url and a method, and the typed answer comes back as a
 * promise. GET calls put their argument in `params`, the other methods, DELETE included, put it in
 * `data`. Nothing is kept between calls, so a list must be fetched again after a change. Clerk
 * passwords are digested on the way out and the withdrawal settings are reshaped on the way in.
 * The record types are exported again from here, so pages can import calls and types together.
 */
import { digestPasswords } from '@/core/password'
import type { PermissionCode } from '@/core/permissionCodes'
import {
  request,
  type ItemResult,
  type ListResult,
  type Money,
  type OtherAccount,
  type Paging,
  type Reply,
} from '@/core/request'
import type { RefundOrder } from './OrderApi'
import type { DeliveryZone } from './records/delivery'
import type {
  AttrLibrary,
  Combo,
  Goods,
  GoodsApply,
  GoodsAttach,
  GoodsDetails,
  GoodsItem,
  GoodsLevelDiscount,
  GoodsShelf,
  GoodsType,
} from './records/goods'
import type {
  ChainRake,
  Clerk,
  ClerkRole,
  Merchant,
  MerchantAccount,
  MerchantAccountConfig,
  MerchantAppraise,
  MerchantStyles,
  MerchantTag,
  MerchantType,
  Point,
  ProviderBalance,
  Titled,
} from './records/merchant'
import type {
  AttachFee,
  AttachFeeConfig,
  BargainPriceGoods,
  CloudPrinter,
  DingTalkConfig,
  LinkCode,
  LinkCodeBatch,
  MemberScoreConfig,
  MerchantInform,
  MerchantTakeoutConfig,
  MerchantWithdrawConfig,
  MpConfig,
  MpVersion,
  StoredValueConfig,
  StoredValueRule,
  TakeoutSettleConfig,
} from './records/merchantSettings'
import type { BalanceLog, Recharge, RechargePayment, Withdrawal } from './records/money'
import type {
  AlipayShopForm,
  IncomingForm,
  MerchantIncoming,
  ProductTemplateAttr,
  SuixingAuth,
  SuixingRealName,
  SuixingSettlement,
  SuixingSplit,
  SyncCategoryNode,
} from './records/onboarding'

export * from './records/goods'
export * from './records/merchant'
export * from './records/merchantSettings'
export * from './records/money'
export * from './records/onboarding'

/**
 * The small types from here to `WithPassword` are the building blocks of most arguments below.
 * Single actions take `id`, batch actions take `ids`; the two keys are not interchangeable, and a
 * batch call for one record still needs an array, as in `{ ids: [7] }`.
 */
interface Id {
  id: number
}
interface Ids {
  ids: number[]
}
interface IdStatus extends Id {
  status: number
}
/**
 * The batch form carries one `status` for the whole list. Records that need different states have
 * to be sent in separate calls.
 */
interface IdsStatus extends Ids {
  status: number
}
/** Unix seconds. */
interface TimeRange {
  /**
   * Date.now() counts milliseconds, so divide by 1000 and round down before filling these:
   * 1700000000123 becomes 1700000000. Either end may be left out. Some queries below do not use
   * this type and name or measure their range differently.
   */
  start_at?: number
  end_at?: number
}
/**
 * Turns a record type into the body for creating one: `id` is dropped and the rest becomes
 * optional, so `{ id: number; title: string }` turns into `{ title?: string }`. The compiler
 * therefore does not report a forgotten field. An `id` written in an object literal is refused,
 * but one inside a variable passes, because extra keys are checked on literals alone.
 */
type New<Row> = Partial<Omit<Row, 'id'>>
/**
 * The body for an update: `id` is required and the other fields are optional, so `{ id: 7, status:
 * 1 }` is enough. The intersection with `Id` is what makes `id` mandatory again after `Partial`
 * has loosened it.
 */
type Change<Row> = Partial<Row> & Id
/**
 * Adds the two form fields for a password to a record type. Both are optional, so a form that
 * leaves the password alone still fits.
 */
type WithPassword<Fields> = Fields & { password?: string; confirm?: string }

// Shops

export interface MerchantListQuery extends Paging {
  keyword?: string
  /**
   * Accepts a list of numbers or a string, unlike the `Ids` type, which accepts the list alone.
   */
  ids?: number[] | string
  tag_title?: string
  type?: number
  second_type?: number
  /** 3 for every state. */
  status?: number
  ban_status?: number
  open_status?: number
  types?: number
  is_purchase?: number
  ignore_id?: number
  area_id?: number
  is_platform?: number
  /** 1 for the recycle bin. */
  del_status?: number
  sort_by?: string
  sort_mode?: number
}
/**
 * The default `{}` lets a caller ask for the list without any filter. The same pattern is used for
 * the other queries here whose fields are all optional and whose parameter has a default.
 */
export const fetchMerchantList = (query: MerchantListQuery = {}) =>
  request<ListResult<Merchant>>({ url: 'merchant/fetchMerchantList', method: 'GET', params: query })
/** Without `id`, the shop in which one works. */
export const fetchMerchantDetail = (query: Partial<Id> = {}) =>
  request<ItemResult<Merchant>>({ url: 'merchant/fetchMerchantDetail', method: 'GET', params: query })
/** Without `id`, the shop in which one works. */
export const fetchMerchantInfo = (query: Partial<Id> = {}) =>
  request<ItemResult<Merchant>>({ url: 'merchant/fetchMerchantInfo', method: 'GET', params: query })
/**
 * Takes no query, so a caller can neither page nor filter this list through the call and has to do
 * so on the answer.
 */
export const fetchAccountMerchantList = () =>
  request<ListResult<Merchant>>({ url: 'merchant/fetchAccountMerchantList', method: 'GET' })
/**
 * `type_id` and `type_assist_id` are added to the record's own fields in one flat body, not nested
 * under a key of their own.
 */
export const createMerchant = (merchant: New<Merchant> & { type_id?: number; type_assist_id?: number }) =>
  request({ url: 'merchant/createMerchant', method: 'POST', data: merchant })
export const updateMerchant = (merchant: Change<Merchant>) =>
  request({ url: 'merchant/updateMerchant', method: 'PUT', data: merchant })
/**
 * Unlike `updateMerchant`, this does not demand an `id`, so the compiler will not point out that
 * one is absent. Use `updateMerchant` when a particular shop must be named.
 */
export const updateMerchantInfo = (merchant: Partial<Merchant>) =>
  request({ url: 'merchant/updateMerchantInfo', method: 'PUT', data: merchant })
/** `types` 1 deletes for good. */
export const removeMerchant = (data: Id & { types?: number }) =>
  request({ url: 'merchant/removeMerchant', method: 'DELETE', data })
/**
 * The way back for a shop removed without `types` 1; `fetchMerchantList` with `del_status` 1 finds
 * such shops. It takes a single `id`, so several shops need several calls.
 */
export const restoreMerchant = (data: Id) => request({ url: 'merchant/restoreMerchant', method: 'POST', data })
export const copyMerchant = (data: Id & { import_info: number; area_id?: number }) =>
  request({ url: 'merchant/copyMerchant', method: 'POST', data })
/** A row's switch sends the new state as `ban`, the batch action as `status`. */
export const banMerchant = (data: Ids & { ban?: number; status?: number }) =>
  request({ url: 'merchant/banMerchant', method: 'POST', data })
/**
 * For one shop, with the new state in `open_status`. The batch call below sends the same kind of
 * state as `status`, so a body built for one does not fit the other.
 */
export const updateMerchantOpenStatus = (data: { merchant_id?: number; open_status: number }) =>
  request({ url: 'merchant/updateMerchantOpenStatus', method: 'PUT', data })
export const updateMerchantOpenStatusList = (data: IdsStatus) =>
  request({ url: 'merchant/updateMerchantOpenStatusList', method: 'PUT', data })
/**
 * `as` goes into the options of `request`, beside `data`, and so does not become part of the body,
 * which holds the mobile number alone. Without it the option is simply undefined.
 */
export const sendMerchantSmsCode = (data: { mobile: string }, as?: OtherAccount) =>
  request({ url: 'merchant/sendMerchantSmsCode', method: 'POST', data, as })

// Applications to join

export const fetchEnterMerchantAccountList = (
  query: Paging & { type?: number; second_type?: number; status?: number; keyword?: string } = {},
) =>
  request<ListResult<MerchantAccount>>({ url: 'merchant/fetchEnterMerchantAccountList', method: 'GET', params: query })
/**
 * The decision on one application; `checkMerchantAccountList` sends the same `status` for several.
 * This body has no field for a reason.
 */
export const checkMerchantAccount = (data: IdStatus) =>
  request({ url: 'merchant/checkMerchantAccount', method: 'POST', data })
export const checkMerchantAccountList = (data: IdsStatus) =>
  request({ url: 'merchant/checkMerchantAccountList', method: 'POST', data })

// Categories and tags

export const fetchMerchantTypeList = (
  query: Paging & { status?: number; pid?: number; level?: number; type?: number } = {},
) => request<ListResult<MerchantType>>({ url: 'merchant/fetchMerchantTypeList', method: 'GET', params: query })
export const fetchMerchantType = (query: Id) =>
  request<ItemResult<MerchantType>>({ url: 'merchant/fetchMerchantType', method: 'GET', params: query })
/**
 * The record is the body itself, not wrapped in `item`. The groups further down differ on this
 * point, so look at the signature before copying a call from one group to another.
 */
export const createMerchantType = (type: New<MerchantType>) =>
  request({ url: 'merchant/createMerchantType', method: 'POST', data: type })
export const updateMerchantType = (type: Change<MerchantType>) =>
  request({ url: 'merchant/updateMerchantType', method: 'PUT', data: type })
export const removeMerchantType = (data: Id) => request({ url: 'merchant/removeMerchantType', method: 'DELETE', data })
export const fetchMerchantTagList = (query: Paging & { status?: number; keyword?: string } = {}) =>
  request<ListResult<MerchantTag>>({ url: 'merchant/fetchMerchantTagList', method: 'GET', params: query })
export const fetchMerchantTag = (query: Id) =>
  request<ItemResult<MerchantTag>>({ url: 'merchant/fetchMerchantTag', method: 'GET', params: query })
export const createMerchantTag = (tag: New<MerchantTag>) =>
  request({ url: 'merchant/createMerchantTag', method: 'POST', data: tag })
export const updateMerchantTag = (tag: Change<MerchantTag>) =>
  request({ url: 'merchant/updateMerchantTag', method: 'PUT', data: tag })
export const removeMerchantTag = (data: Id) => request({ url: 'merchant/removeMerchantTag', method: 'DELETE', data })
/**
 * Puts one tag on several shops at once: `ids` are the shops and `tag_id` is the tag. For example
 * `{ ids: [3, 4], tag_id: 9 }` gives tag 9 to shops 3 and 4.
 */
export const bindMerchantTag = (data: Ids & { tag_id: number }) =>
  request({ url: 'merchant/bindMerchantTag', method: 'POST', data })
/**
 * Takes `ids` without a `tag_id`, so, unlike `bindMerchantTag`, the call cannot say which tag is
 * meant.
 */
export const unbindMerchantTag = (data: Ids) => request({ url: 'merchant/unbindMerchantTag', method: 'DELETE', data })

// Chains

/** `merchant_list` is there only when the shop belongs to a chain; `merchant_chain` is the head shop of the one in which one works. */
export interface MerchantChain {
  merchant?: Merchant
  merchant_list?: Merchant[]
  total?: number
  merchant_chain?: Merchant
}
/**
 * The answer is not a `ListResult`: the rows are in `merchant_list`, with `total` beside them.
 * Both are optional, so a table needs a fallback such as an empty array for a shop outside a
 * chain.
 */
export const fetchMerchantChain = (query: Paging & Partial<Id> & { keyword?: string } = {}) =>
  request<MerchantChain>({ url: 'merchant/fetchMerchantChain', method: 'GET', params: query })
/** Without `pid`, under the shop in which one works. */
export const bindMerchantChain = (data: { pid?: number; merchant_ids: number[] }) =>
  request({ url: 'merchant/bindMerchantChain', method: 'POST', data })
/**
 * Needs no `pid`, unlike `bindMerchantChain`: the shops in `merchant_ids` are all that the call
 * names.
 */
export const unbindMerchantChain = (data: { merchant_ids: number[] }) =>
  request({ url: 'merchant/unbindMerchantChain', method: 'DELETE', data })
/**
 * The shop is named by `merchant_id` here, not by `id` as in `updateMerchant`. The three chain
 * settings are optional, so one can be sent without the others.
 */
export const updateMerchantChainConfig = (data: {
  merchant_id: number
  chain_type?: number
  chain_num?: number
  chain_rake?: ChainRake
}) => request({ url: 'merchant/updateMerchantChainConfig', method: 'PUT', data })
/** `is_all` 1: the branches in `ids`; 2: every branch. */
export const updateChainMerchantList = (data: Partial<Merchant> & { keys: string[]; is_all: number; ids?: number[] }) =>
  request({ url: 'merchant/updateChainMerchantList', method: 'PUT', data })
/** To the shops in `merchant_ids`; without them, from the chain into the shop in which one works. */
export const copyMerchantChainGoods = (data: { merchant_ids?: number[]; is_all?: number; goods_ids?: number[] }) =>
  request({ url: 'merchant/copyMerchantChainGoods', method: 'POST', data })
/**
 * Two lists of numbers travel side by side, `ids` for what is copied and `merchant_ids` for shops.
 * Both have the same type, so the compiler will not notice if they are swapped.
 */
export const copyMerchantChainActivity = (data: Ids & { merchant_ids?: number[] }) =>
  request({ url: 'merchant/copyMerchantChainActivity', method: 'POST', data })

// Accounts and balances

export const fetchMerchantAccountList = (
  query: Paging & { keyword?: string; status?: number; area_id?: number; sort_id?: number; sort_balance?: number } = {},
) => request<ListResult<MerchantAccount>>({ url: 'merchant/fetchMerchantAccountList', method: 'GET', params: query })
export const updateMerchantAccount = (account: Change<MerchantAccount>) =>
  request({ url: 'merchant/updateMerchantAccount', method: 'PUT', data: account })
/**
 * `area_list` comes beside `item` in the answer, not inside it, and may be absent. When saving,
 * pass the record from `item` with its `id` and leave the zones out.
 */
export const fetchMerchantAccountConfig = (query: Id) =>
  request<ItemResult<MerchantAccountConfig> & { area_list?: DeliveryZone[] }>({
    url: 'merchant/fetchMerchantAccountConfig',
    method: 'GET',
    params: query,
  })
export const updateMerchantAccountConfig = (config: Change<MerchantAccountConfig>) =>
  request({ url: 'merchant/updateMerchantAccountConfig', method: 'PUT', data: config })
/**
 * Asks by `merchant_id`, whereas the settings call above asks by `id`. An `id` written here in an
 * object literal is refused by the compiler.
 */
export const fetchMerchantAccount = (query: { merchant_id?: number } = {}) =>
  request<ItemResult<MerchantAccount>>({ url: 'merchant/fetchMerchantAccount', method: 'GET', params: query })
/** `types`: 1 adds, 2 subtracts, 3 sets to. */
interface BalanceChange {
  /**
   * How this figure is read depends on `types`. With 100 in the account and 30 here, `types` 1
   * leads to 130, 2 to 70 and 3 to 30, so with 3 it is the new balance and not a difference.
   */
  balance: Money
  types: number
  /**
   * Required by both calls that use this type, so the form must ask for a remark before it can
   * send.
   */
  remark: string
}
/**
 * Works on one account. `account_types` has the literal type 1, so it has to be written out and no
 * other value compiles.
 */
export const adjustMerchantBalance = (data: BalanceChange & Id & { account_types: 1 }) =>
  request({ url: 'merchant/adjustMerchantBalance', method: 'POST', data })
/**
 * The batch counterpart of `adjustMerchantBalance`: the same amount, `types` and remark go out for
 * the whole of `ids`, and there is no `account_types`.
 */
export const transferMerchantBalance = (data: BalanceChange & Ids) =>
  request({ url: 'merchant/transferMerchantBalance', method: 'POST', data })
/**
 * Carries neither an amount nor a remark, just the ids, so whatever confirmation the user should
 * give has to happen before this call.
 */
export const clearMerchantBalance = (data: Ids) =>
  request({ url: 'merchant/clearMerchantBalance', method: 'POST', data })

// Clerks, ratings and binding codes

/** With `is_find`, the user accounts that could become clerks. */
export const fetchClerkList = (
  query: Paging & { status?: number; keyword?: string; is_find?: boolean; sort_id?: number } = {},
) => request<ListResult<Clerk>>({ url: 'merchant/fetchClerkList', method: 'GET', params: query })
/**
 * Has no `is_find`, so unlike `fetchClerkList` it cannot be asked for accounts that are not clerks
 * yet.
 */
export const fetchMerchantClerkList = (query: Paging & { status?: number; keyword?: string } = {}) =>
  request<ListResult<Clerk>>({ url: 'merchant/fetchMerchantClerkList', method: 'GET', params: query })
export const fetchMerchantClerk = (query: Id) =>
  request<ItemResult<Clerk>>({ url: 'merchant/fetchMerchantClerk', method: 'GET', params: query })
/**
 * Pass the password as it was typed: `digestPasswords` runs here, and a caller who digests it
 * first would have it done twice. The argument 'confirm' matches the key of the second field in
 * `WithPassword`, so the two must be renamed together.
 */
export const createMerchantClerk = (clerk: WithPassword<New<Clerk>>) =>
  request({ url: 'merchant/createMerchantClerk', method: 'POST', data: digestPasswords(clerk, 'confirm') })
/**
 * Follows the same route as creation, so a changed password is digested here too. An edit that
 * does not touch the password can leave both fields out.
 */
export const updateMerchantClerk = (clerk: WithPassword<Change<Clerk>>) =>
  request({ url: 'merchant/updateMerchantClerk', method: 'PUT', data: digestPasswords(clerk, 'confirm') })
/**
 * Switches a clerk's state with `id` and `status` alone. The body has no password field, so it
 * does not go through `digestPasswords`.
 */
export const updateMerchantClerkStatus = (data: IdStatus) =>
  request({ url: 'merchant/updateMerchantClerkStatus', method: 'PUT', data })
export const removeMerchantClerk = (data: Ids) =>
  request({ url: 'merchant/removeMerchantClerk', method: 'DELETE', data })
/**
 * Has the same `ids` as `removeMerchantClerk` but a different endpoint, and can name a shop
 * through `merchant_id`. A mix-up of the two passes the compiler when `merchant_id` is left out.
 */
export const unbindMerchantClerk = (data: Ids & { merchant_id?: number }) =>
  request({ url: 'merchant/unbindMerchantClerk', method: 'DELETE', data })
export const setClerkRole = (data: { clerk_id: number; role: ClerkRole }) =>
  request({ url: 'merchant/setClerkRole', method: 'PUT', data })
/**
 * The scene is a word, a dollar sign and a number, such as `clerk$12` or `deliverer$12`. In a
 * template string the first `$` is plain text and the second opens the placeholder, so both are
 * needed; with one alone the result would be `clerk12`, which does not match the type.
 */
export const fetchWechatBindCode = (query: { scene: `clerk$${number}` | `deliverer$${number}` }) =>
  request<{ code: string; url?: string; user_id?: string }>({
    url: 'merchant/fetchWechatBindCode',
    method: 'GET',
    params: query,
  })
/**
 * The range inherited from `TimeRange` is in seconds and combines with the other filters, all of
 * which are optional.
 */
export interface AppraiseQuery extends Paging, TimeRange {
  score?: number
  pic?: boolean
  back?: boolean
  no_sys?: boolean
  order_number?: string
  keyword?: string
  merchant_title?: string
  merchant_id?: string | number
}
export const fetchMerchantAppraiseList = (query: AppraiseQuery = {}) =>
  request<ListResult<MerchantAppraise>>({ url: 'merchant/fetchMerchantAppraiseList', method: 'GET', params: query })
/**
 * There is no call for a single rating, so a switch in one row sends its id as a list of one.
 */
export const updateMerchantAppraiseStatus = (data: IdsStatus) =>
  request({ url: 'merchant/updateMerchantAppraiseStatus', method: 'PUT', data })

// Goods

export interface GoodsListQuery extends Paging {
  keyword?: string
  sku_keyword?: string
  type_id?: number
  second_type?: number
  status?: number
  is_enough?: boolean
  optimize_type?: number
  merchant_id?: number
  sort_id?: number
  sort_sort?: number
}
export const fetchGoodsList = (query: GoodsListQuery = {}) =>
  request<ListResult<GoodsItem>>({ url: 'merchant/fetchGoodsList', method: 'GET', params: query })
/**
 * The answer is typed as `GoodsDetails` directly and not as an `ItemResult`, so take its shape
 * from that type and not from the other detail calls.
 */
export const fetchGoods = (query: Id) =>
  request<GoodsDetails>({ url: 'merchant/fetchGoods', method: 'GET', params: query })
/**
 * Takes a `Goods` record with all the fields that type requires. For a few changed fields use
 * `updateGoodsBase`, which asks for the `id` and nothing more.
 */
export const updateGoodsDetails = (goods: Goods) =>
  request({ url: 'merchant/updateGoodsDetails', method: 'PUT', data: goods })
export const updateGoodsBase = (goods: Change<GoodsItem> & { is_auth?: number }) =>
  request({ url: 'merchant/updateGoodsBase', method: 'PUT', data: goods })
/** Sets the field named by `key`, or those named by `keys` (in the record itself or in `settings`). */
export const updateGoodsList = (
  data: Partial<GoodsItem> & Ids & { key?: keyof GoodsItem; keys?: (keyof GoodsItem)[]; settings?: Partial<GoodsItem> },
) => request({ url: 'merchant/updateGoodsList', method: 'PUT', data })
export const removeGoods = (data: Ids) => request({ url: 'merchant/removeGoods', method: 'DELETE', data })
/**
 * The answer is typed with a goods item, so the caller can go on with it straight away and need
 * not search the list for it.
 */
export const copyGoods = (data: Id) =>
  request<ItemResult<GoodsItem>>({ url: 'merchant/copyGoods', method: 'POST', data })
export const fetchGoodsLevelList = (query: Id) =>
  request<ListResult<GoodsLevelDiscount>>({ url: 'merchant/fetchGoodsLevelList', method: 'GET', params: query })
/** 2 takes pictures held elsewhere into the storage, 6 recompresses them by `tmpl`, whose "$key" stands for each picture's key. */
export const uploadGoodsImages = (data: { optimize_type: 2 } | { optimize_type: 6; tmpl: string }) =>
  request({ url: 'merchant/uploadGoodsImages', method: 'POST', data })
/**
 * The ids travel as GET parameters, so a large selection makes a long query string. Split very
 * long lists, since browsers and servers limit the length of a url.
 */
export const fetchGoodsListByIds = (query: Ids) =>
  request<ListResult<GoodsItem>>({ url: 'merchant/fetchGoodsListByIds', method: 'GET', params: query })
export const fetchGoodsSelectList = (query: Paging & { keyword?: string; types?: number; is_up?: number } = {}) =>
  request<ListResult<GoodsItem>>({ url: 'merchant/fetchGoodsSelectList', method: 'GET', params: query })
export const fetchGoodsSelectListByIds = (query: Ids) =>
  request<ListResult<GoodsItem>>({ url: 'merchant/fetchGoodsSelectListByIds', method: 'GET', params: query })
/** By category; `total` counts the goods. */
export const fetchMerchantGoodsList = (query: Id & { is_type?: number }) =>
  request<ListResult<GoodsShelf>>({ url: 'merchant/fetchMerchantGoodsList', method: 'GET', params: query })

// Goods categories

export const fetchGoodsTypeList = (
  query: Paging & { status?: number; keyword?: string; type?: number; merchant_id?: number; ids?: number[] } = {},
) => request<ListResult<GoodsType>>({ url: 'merchant/fetchGoodsTypeList', method: 'GET', params: query })
export const fetchGoodsType = (query: Id) =>
  request<ItemResult<GoodsType>>({ url: 'merchant/fetchGoodsType', method: 'GET', params: query })
/**
 * Unlike `createMerchantType`, this has a typed answer with the category in `item`, which lets a
 * form select the new category at once.
 */
export const createGoodsType = (type: New<GoodsType>) =>
  request<ItemResult<GoodsType>>({ url: 'merchant/createGoodsType', method: 'POST', data: type })
export const updateGoodsType = (type: Change<GoodsType>) =>
  request({ url: 'merchant/updateGoodsType', method: 'PUT', data: type })
/**
 * Goods categories are removed by a list of ids, shop categories by a single `id`.
 */
export const removeGoodsType = (data: Ids) => request({ url: 'merchant/removeGoodsType', method: 'DELETE', data })

// Specification library and add-ons

export const fetchAttrLibraryList = (query: Paging & { types?: number; keyword?: string } = {}) =>
  request<ListResult<AttrLibrary>>({ url: 'merchant/fetchAttrLibraryList', method: 'GET', params: query })
/**
 * The record is wrapped in `item` here, while goods categories are sent bare. `Pick` limits the
 * body to three fields, so a literal with an `id` does not compile.
 */
export const createAttrLibrary = (data: { item: Pick<AttrLibrary, 'title' | 'types' | 'attr'> }) =>
  request({ url: 'merchant/createAttrLibrary', method: 'POST', data })
/**
 * Nothing travels beside `item`, so the `id` that tells which entry is meant has to be inside it:
 * `{ item: { ...entry, title: 'Size' } }` keeps it, since the spread copies the rest of the entry.
 */
export const updateAttrLibrary = (data: { item: AttrLibrary }) =>
  request({ url: 'merchant/updateAttrLibrary', method: 'PUT', data })
export const removeAttrLibrary = (data: Id) => request({ url: 'merchant/removeAttrLibrary', method: 'DELETE', data })
/**
 * `id` is the library entry and `goods_ids` are the goods that get it. One call therefore links
 * one entry to many goods.
 */
export const bindGoodsLibraryByList = (data: Id & { goods_ids: number[] }) =>
  request({ url: 'merchant/bindGoodsLibraryByList', method: 'POST', data })
/**
 * Takes lists on both sides, and the first is called `types_ids`, not `id` as in the binding call.
 */
export const unbindGoodsLibrary = (data: { types_ids: number[]; goods_ids: number[] }) =>
  request({ url: 'merchant/unbindGoodsLibrary', method: 'DELETE', data })
/** Add-ons of one name, wherever goods offer them. */
export interface AttachLimit {
  /**
   * The type is looked up from the add-on values of goods, so it follows along if the type of
   * their title changes.
   */
  attr: GoodsAttach['values'][number]['title']
  /**
   * May be absent in a row, yet `updateAttachLimit` requires a number. A form has to fill in a
   * value before it saves a row that has none.
   */
  limit?: number
  total: number
  items: Titled[]
}
export const fetchAttachLimitList = (query: { keyword: string }) =>
  request<ListResult<AttachLimit>>({ url: 'merchant/fetchAttachLimitList', method: 'GET', params: query })
/**
 * The name in `keyword` is the sole selector: there are no goods ids, so the call cannot be
 * narrowed to some of the goods in `items`.
 */
export const updateAttachLimit = (data: { keyword: string; limit: number }) =>
  request({ url: 'merchant/updateAttachLimit', method: 'PUT', data })

// Price changes

export interface GoodsApplyQuery extends Paging {
  type?: number
  second_type?: number
  status?: number | ''
  merchant_title?: string
  goods_title?: string
}
export const fetchGoodsApplyList = (query: GoodsApplyQuery = {}) =>
  request<ListResult<GoodsApply>>({ url: 'merchant/fetchGoodsApplyList', method: 'GET', params: query })
export const checkGoodsApply = (data: IdsStatus) => request({ url: 'merchant/checkGoodsApply', method: 'POST', data })
/**
 * Edits the application itself, while `checkGoodsApply` sends a decision in `status` for a list of
 * them.
 */
export const updateGoodsApply = (apply: Change<GoodsApply>) =>
  request({ url: 'merchant/updateGoodsApply', method: 'PUT', data: apply })

// Set meals

export interface ComboFilter extends Paging {
  is_chain?: number
  type?: number
  types?: number
  status?: number
  keyword?: string
  /**
   * A list here, though other queries in this module take a single value under the same name. A
   * lone shop is passed as `[5]`.
   */
  merchant_id?: number[]
  ids?: number[]
}
export const fetchActivitySetMealList = (query: ComboFilter = {}) =>
  request<ListResult<Combo>>({ url: 'merchant/fetchActivitySetMealList', method: 'GET', params: query })
export const fetchActivitySetMeal = (query: Id) =>
  request<ItemResult<Combo>>({ url: 'merchant/fetchActivitySetMeal', method: 'GET', params: query })
export const createActivitySetMeal = (data: { item: New<Combo> }) =>
  request({ url: 'merchant/createActivitySetMeal', method: 'POST', data })
/**
 * The `id` belongs inside `item`, as in `{ item: { id: 7, status: 1 } }`; put beside it, it would
 * not satisfy the type. The status call below is flat, so its body cannot be reused here.
 */
export const updateActivitySetMeal = (data: { item: Change<Combo> }) =>
  request({ url: 'merchant/updateActivitySetMeal', method: 'PUT', data })
export const updateActivitySetMealStatus = (data: IdStatus) =>
  request({ url: 'merchant/updateActivitySetMealStatus', method: 'PUT', data })
/**
 * Accepts one `id` or a list in `ids`, which lets a row button and a batch action share the call.
 */
export const removeActivitySetMeal = (data: Id | Ids) =>
  request({ url: 'merchant/removeActivitySetMeal', method: 'DELETE', data })

// Goods on outside platforms: `source` 1 Douyin, 2 Kuaishou

export const fetchSyncCategoryList = (query: {
  category_id: string
  app_id?: string
  biz_line?: number | string
  source: number
}) =>
  request<{ category_infos?: SyncCategoryNode[] }>({
    url: 'merchant/fetchSyncCategoryList',
    method: 'GET',
    params: query,
  })
/**
 * Gives the fields to fill in for a category picked through `fetchSyncCategoryList`. Goods fields
 * and specification fields come separately and either may be absent, so default both to an empty
 * list before showing a form.
 */
export const fetchSyncCategoryAttrs = (query: { category_id: string; product_type: number }) =>
  request<{ product_attrs?: ProductTemplateAttr[]; sku_attrs?: ProductTemplateAttr[]; product_id?: string }>({
    url: 'merchant/fetchSyncCategoryAttrs',
    method: 'GET',
    params: query,
  })
/**
 * Collects the result of the earlier steps: `category_id` from the category tree, then the
 * attributes filled in from `fetchSyncCategoryAttrs`, for either goods or a set meal.
 * `saveGoodsToOther` sends the whole as one body.
 */
export interface ProductSync {
  source: number
  /**
   * `goods_id` and `set_meal` are both optional and the type does not tie them to `is_set_meal`,
   * so the caller has to see to it that the fields agree.
   */
  goods_id?: number
  set_meal?: Partial<Combo>
  is_set_meal?: number
  /**
   * An entry is either a template attribute or a plain pair of `key` and `value`, and the list may
   * mix them. Code that reads it must find out which kind it has before it uses a field of the
   * template.
   */
  product_attrs: (ProductTemplateAttr | { key: string; value: string })[]
  sku_attrs?: (ProductTemplateAttr | { key: string; value: string })[]
  category_id: string
  biz_line?: number | string
  save: number
  app_id?: string
}
export const saveGoodsToOther = (data: ProductSync) =>
  request<{ product_id?: string }>({ url: 'merchant/saveGoodsToOther', method: 'POST', data })

// Payment channel, wallet and balances

export const fetchPayType = (query: { mod?: 'takeout' | 'store' } = {}) =>
  request<{ pay_type: number; org?: string[] }>({ url: 'merchant/fetchPayType', method: 'GET', params: query })
export interface MerchantWallet {
  balance: Money
  frozen_balance?: Money
  withdraw_percent?: number
  withdraw_max?: Money
  withdraw_min?: Money
  /**
   * The balances at the three providers are optional and independent of one another, so test each
   * before showing it. They stand beside `balance` and are not known here to be part of it.
   */
  wx_balance?: ProviderBalance
  /** The card into which the WeChat e-commerce service settles. */
  wx_bank?: { account_bank: string; account_number: string }
  ali_balance?: ProviderBalance
  tt_balance?: ProviderBalance & { account_type?: string; account?: string }
}
/**
 * The answer is the wallet itself, without an `item` around it.
 */
export const fetchMerchantWallet = (query: Partial<Id> = {}) =>
  request<MerchantWallet>({ url: 'merchant/fetchMerchantWallet', method: 'GET', params: query })
/** What shops have, have withdrawn and want to withdraw. */
export interface MerchantFunds {
  balance: Money
  withdraw_balance: Money
  withdraw_processing: Money
}
export const fetchMerchantCount = (query: { area_id?: number } = {}) =>
  request<MerchantFunds>({ url: 'merchant/fetchMerchantCount', method: 'GET', params: query })
export interface SubMerchantBalance {
  /**
   * May be absent, so a row can show amounts without a shop. Its `mch_id` is what the second form
   * of `withdrawSubMchBalance` needs.
   */
  merchant?: Titled & { mch_id: string }
  available_amount: Money
  pending_amount: Money
}
export const fetchSubMerchantBalanceList = (
  query: Paging & { keyword?: string; date?: number; area_id?: number } = {},
) =>
  request<ListResult<SubMerchantBalance>>({ url: 'merchant/fetchSubMerchantBalanceList', method: 'GET', params: query })
/**
 * Two forms: by `id`, which carries no amount, or by `mch_id` with the amount in `balance`. For
 * the second, a row with `available_amount` 50 can supply both values, its `mch_id` and a
 * `balance` of up to 50.
 */
export const withdrawSubMchBalance = (data: Id | { mch_id: string; balance: Money }) =>
  request({ url: 'merchant/withdrawSubMchBalance', method: 'POST', data })
export const fetchDeliveryAccountBalance = (query: Id | { is_platform: number }) =>
  request<ItemResult<{ balance: Money }>>({ url: 'merchant/fetchDeliveryAccountBalance', method: 'GET', params: query })
/** `types`: 1 into the delivery account, 2 out of it. */
export const transferDeliveryBalance = (data: { balance: Money; types: number }) =>
  request({ url: 'merchant/transferDeliveryBalance', method: 'POST', data })

// Withdrawals and recharges

export interface WithdrawQuote {
  money: Money
  fee: Money
  fee_percent: number
}
/** Asked while an amount is typed: a refusal is shown beside it. */
export const prepareMerchantWithdraw = (data: { money: Money }) =>
  request<WithdrawQuote>({ url: 'merchant/prepareMerchantWithdraw', method: 'POST', data, acts: false, quiet: true })
/**
 * Comes after `prepareMerchantWithdraw`, whose `fee` and `fee_percent` fit here under the same
 * names. They are optional, as is `actual`, which the quote does not contain. Ask for a new quote
 * when the amount changes, or the old fee would travel with the new sum.
 */
export const withdrawMerchantBalance = (data: {
  money: Money
  source: number
  actual?: Money
  fee?: Money
  fee_percent?: number
}) => request({ url: 'merchant/withdrawMerchantBalance', method: 'POST', data })
export interface MerchantWithdrawQuery extends Paging {
  status?: number
  source?: number
  keyword?: string
  start_at?: number
  /**
   * The end of the range is `finish_at` here, not `end_at`, which is why this query does not
   * extend `TimeRange`. A shared date picker has to map its value to the right name.
   */
  finish_at?: number
}
/** With the shop's name and the applicant's name and number. */
export type OwnWithdrawal = Withdrawal & { title?: string; names?: string; mobile?: string }
/**
 * The two withdrawal totals come beside the list, without `balance`, which `Omit` takes away. They
 * are optional, so a heading needs a fallback while they are absent.
 */
export const fetchMerchantWithdrawList = (query: MerchantWithdrawQuery = {}) =>
  request<ListResult<OwnWithdrawal> & Partial<Omit<MerchantFunds, 'balance'>>>({
    url: 'merchant/fetchMerchantWithdrawList',
    method: 'GET',
    params: query,
  })
/**
 * The parties around a withdrawal or recharge. All of them are optional, so a table must cope with
 * a row that has no shop, clerk or area.
 */
interface MerchantPayee {
  merchant?: Merchant
  clerk?: Clerk
  clerk_id?: number
  area?: Titled
}
export type MerchantWithdrawal = Withdrawal & MerchantPayee
export type MerchantRecharge = Recharge & MerchantPayee
export interface MerchantBalanceOrderQuery extends Paging, TimeRange {
  status?: number
  source?: number
  pay_types?: number
  keyword?: string
  cid?: number | ''
  area_id?: number
}
/** Withdrawals; with `types` 1, recharges. */
export function fetchMerchantBalanceOrderList(
  query: MerchantBalanceOrderQuery & { types: 1 },
): Promise<ListResult<MerchantRecharge>>
/**
 * Used when `types` is left out. This signature has to stay second, because the compiler takes the
 * first one that fits and a query with `types` 1 held in a variable would fit this one too, which
 * would type recharges as withdrawals.
 */
export function fetchMerchantBalanceOrderList(
  query?: MerchantBalanceOrderQuery,
): Promise<ListResult<MerchantWithdrawal>>
/**
 * Callers see the two signatures above and not this one. Its parameter type does not mention
 * `types`, but the object is passed on whole, so the field still reaches the server.
 */
export function fetchMerchantBalanceOrderList(query: MerchantBalanceOrderQuery = {}) {
  // One request serves both cases, hence the union. Which kind of row comes back is decided by the
  // query, and the signatures above translate that into the narrower type.
  return request<ListResult<MerchantWithdrawal | MerchantRecharge>>({
    url: 'merchant/fetchMerchantBalanceOrderList',
    method: 'GET',
    params: query,
  })
}
/**
 * The ids go under `list`, not `ids`, and a single number is accepted as well as an array.
 * `reject_remark` is optional for any `status`, so a form that wants a reason for a refusal must
 * insist on it itself.
 */
export const checkMerchantWithdraw = (data: { list: number | number[]; status: number; reject_remark?: string }) =>
  request({ url: 'merchant/checkMerchantWithdraw', method: 'POST', data })
/**
 * A separate step from `checkMerchantWithdraw`: it takes one `id` and no status, so it cannot
 * express a refusal.
 */
export const confirmMerchantWithdraw = (data: Id) =>
  request({ url: 'merchant/confirmMerchantWithdraw', method: 'POST', data })
/**
 * The answer is typed as `RechargePayment`, with which the caller goes on to the payment. A
 * resolved promise alone should not be shown as money received.
 */
export const rechargeMerchant = (data: { money: Money; source: number | string }) =>
  request<RechargePayment>({
    url: 'merchant/rechargeMerchant',
    method: 'POST',
    data,
  })

// Ledgers

type OrderOfLog = { type_number?: string; merchant_num?: number }
export type MerchantLog = BalanceLog & OrderOfLog & { merchant?: Titled; is_log?: number }
/** `start` and `end` in milliseconds, of the order (`time_sort` 0) or of the entry (1). */
export interface MerchantLogQuery extends Paging {
  mid?: number
  time_sort?: number
  order_number?: string
  start?: number
  end?: number
  sort?: boolean
  types?: number
  pay_types?: number
  area_id?: number
}
/**
 * Both `list` and `total` are optional in this answer, so use something like `answer.list ?? []`
 * before looping over it.
 */
export const fetchMerchantAccountLogList = (query: MerchantLogQuery = {}) =>
  request<{ list?: MerchantLog[]; total?: number }>({
    url: 'merchant/fetchMerchantAccountLogList',
    method: 'GET',
    params: query,
  })
export type MerchantDeliveryLog = BalanceLog & OrderOfLog & { merchant?: Titled & { merchant_id: number } }
/**
 * This ledger takes `start_at` and `end_at` in seconds, while `MerchantLogQuery` takes `start` and
 * `end` in milliseconds. The same moment is 1700000000 here and 1700000000000 there.
 */
export interface MerchantDeliveryLogQuery extends Paging, TimeRange {
  mid?: number
  sort?: boolean
  source?: number
  order_number?: string
  merchant_title?: string
  merchant_id?: number | string
  area_id?: number
}
export const fetchMerchantDeliveryLogList = (query: MerchantDeliveryLogQuery = {}) =>
  request<ListResult<MerchantDeliveryLog>>({
    url: 'merchant/fetchMerchantDeliveryLogList',
    method: 'GET',
    params: query,
  })

// Onboarding and recognition

/** Without a query the shop's application at WeChat Pay, with one its application for a shop at Alipay. */
export function fetchMerchantIncoming(): Promise<MerchantIncoming>
/**
 * The answer can be undefined, so check it before reading the form. The literal `types` 2 is
 * required along with `id` and `mch_id`; leaving one out fits neither signature.
 */
export function fetchMerchantIncoming(
  query: Id & { types: 2; mch_id: string },
): Promise<MerchantIncoming<AlipayShopForm> | undefined>
/**
 * With no argument the parameters are an empty object. The loose type inferred from `{}` is hidden
 * from callers, who are held to the two signatures above.
 */
export function fetchMerchantIncoming(query = {}) {
  return request<MerchantIncoming<IncomingForm | AlipayShopForm> | undefined>({
    url: 'merchant/fetchMerchantIncoming',
    method: 'GET',
    params: query,
  })
}
export const updateMerchantIncoming = (data: { item: IncomingForm }) =>
  request({ url: 'merchant/updateMerchantIncoming', method: 'PUT', data })
/**
 * The application is sent flat with the `id` beside its fields, whereas `updateMerchantIncoming`
 * wraps the form in `item`.
 */
export const createAlipayShop = (data: MerchantIncoming<AlipayShopForm> & Id) =>
  request({ url: 'merchant/createAlipayShop', method: 'POST', data })
/** `data` holds what stands in the picture, by the document's own labels. */
export const recognizeLicenseImage = (data: {
  image: string
  /**
   * The slash in the two identity card values is part of the value, one for each side of the card,
   * so both sides take two calls with two pictures.
   */
  ocr_type: 'business_license' | 'food_business_license' | 'idcard/front' | 'idcard/back'
  license_no?: string
}) => request<{ data?: Record<string, string> }>({ url: 'merchant/recognizeLicenseImage', method: 'POST', data })

// Suixing, a payment provider; `mno` is a merchant number there

export const fetchSuixingAuth = (query: { mno: string; mod?: 'store' | 'takeout'; reqType?: string }) =>
  request<SuixingAuth>({ url: 'merchant/fetchSuixingAuth', method: 'GET', params: query })
export const applySuixingRealName = (data: SuixingRealName) =>
  request({ url: 'merchant/applySuixingRealName', method: 'POST', data })
/** Signed by the link in the answer (`sign_type` 0), by SMS (1) or by a ledger letter (2). */
export const applySuixingSign = (data: { mno: string; sign_type: number; ledger_letter: string[] }) =>
  request<{ url?: string }>({ url: 'merchant/applySuixingSign', method: 'POST', data })
/** `status`: 0 link sent, 1 failed, 2 signed, 3 not signed, 4 under review. */
export const fetchSuixingSignStatus = (query: { mno: string }) =>
  request<{ status: number; sign_time?: string }>({
    url: 'merchant/fetchSuixingSignStatus',
    method: 'GET',
    params: query,
  })
export const applySuixingSplit = (data: SuixingSplit) =>
  request({ url: 'merchant/applySuixingSplit', method: 'POST', data })
/**
 * Takes the same type as `applySuixingSplit`, so the application just sent can serve as the query.
 * The answer is partial, and fields may be missing from it.
 */
export const querySuixingSplitApply = (query: SuixingSplit) =>
  request<Partial<SuixingSplit>>({ url: 'merchant/querySuixingSplitApply', method: 'GET', params: query })
export const fetchSuixingSettleList = (query: { mno: string; start: number; end: number }) =>
  request<ListResult<SuixingSettlement>>({ url: 'merchant/fetchSuixingSettleList', method: 'GET', params: query })

// Authorisation links

/** `source` says whose number it is (2 an agent's); `url_type`: 1 apply, 2 withdraw, 3 settlements. */
interface MchIdQuery {
  /**
   * The Douyin and Kuaishou calls share this query. Their answers also have the same shape, with
   * `url` and `mch_id` both optional, so check that there is a link before opening it.
   */
  info_id?: number
  source?: number
  url_type?: number
}
export const fetchDouyinMchIdUrl = (query: MchIdQuery) =>
  request<{ url?: string; mch_id?: string }>({ url: 'merchant/fetchDouyinMchIdUrl', method: 'GET', params: query })
export const fetchKuaishouMchIdUrl = (query: MchIdQuery) =>
  request<{ url?: string; mch_id?: string }>({ url: 'merchant/fetchKuaishouMchIdUrl', method: 'GET', params: query })
export const fetchDouyinAuthLink = () =>
  request<{ link?: string }>({ url: 'merchant/fetchDouyinAuthLink', method: 'GET' })
/**
 * The sole value allowed for `mode` is 'life'; for the ordinary link leave the field out.
 * `fetchDouyinAuthLink` takes no argument at all.
 */
export const fetchKuaishouAuthLink = (query: { mode?: 'life'; merchant_id?: number } = {}) =>
  request<{ link?: string }>({ url: 'merchant/fetchKuaishouAuthLink', method: 'GET', params: query })
/** With `types` (101 Meituan, 102 Taobao), authorises the shop there; `is_clash` 1 without taking orders. */
export const fetchQxAuthUrl = (query: Id & { types?: number; is_clash?: number }) =>
  request<{ url?: string }>({ url: 'merchant/fetchQxAuthUrl', method: 'GET', params: query })

// Takeout settings of merchants

export const fetchTakeoutConfig = () =>
  request<ItemResult<MerchantTakeoutConfig>>({ url: 'merchant/fetchTakeoutConfig', method: 'GET' })
/**
 * The settings arrive in `item` but go back bare, so pass `answer.item` and not the whole answer.
 * `updateTakeoutSettleConfig` works in the same way.
 */
export const updateTakeoutConfig = (config: MerchantTakeoutConfig) =>
  request({ url: 'merchant/updateTakeoutConfig', method: 'PUT', data: config })
export const fetchTakeoutSettleConfig = () =>
  request<ItemResult<TakeoutSettleConfig>>({ url: 'merchant/fetchTakeoutSettleConfig', method: 'GET' })
export const updateTakeoutSettleConfig = (config: TakeoutSettleConfig) =>
  request({ url: 'merchant/updateTakeoutSettleConfig', method: 'PUT', data: config })
/** The record comes bare or as `item`. */
export async function fetchMerchantWithdrawConfig(): Reply<ItemResult<MerchantWithdrawConfig>> {
  // The intersection lets the code read `item` and also treat the whole answer as the settings,
  // since which of the two arrived is known at run time alone. If the request is rejected, the
  // await passes the error on to the caller.
  const answer = await request<MerchantWithdrawConfig & ItemResult<MerchantWithdrawConfig>>({
    url: 'merchant/fetchMerchantWithdrawConfig',
    method: 'GET',
  })
  // Settings `c` that arrive as `{ item: c }` give `{ item: c }`, and the same settings arriving
  // bare give `{ item: c }` too, so callers read one shape. An undefined answer does not throw,
  // thanks to `?.`, and gives `{ item: undefined }`, so `item` still has to be checked.
  return { item: answer?.item ?? answer }
}
export const updateMerchantWithdrawConfig = (config: MerchantWithdrawConfig) =>
  request({ url: 'merchant/updateMerchantWithdrawConfig', method: 'PUT', data: config })
/** `is_tip`: 1 tips, 2 services. */
export const fetchAttachFeeConfig = (query: { is_tip: number }) =>
  request<ItemResult<AttachFeeConfig>>({ url: 'merchant/fetchAttachFeeConfig', method: 'GET', params: query })
/**
 * `is_tip` lies in the same flat body as the settings, as in `{ ...config, is_tip: 2 }` for
 * services. Without it the type is not satisfied, even though the fetched record came without a
 * promise of that field.
 */
export const updateAttachFeeConfig = (config: AttachFeeConfig & { is_tip: number }) =>
  request({ url: 'merchant/updateAttachFeeConfig', method: 'PUT', data: config })
/** The rules of the shop in which one works: tips with `is_tip` 1, else services. */
export const fetchAttachFeeList = (query: { is_tip?: 1 } = {}) =>
  request<{ list?: AttachFee[] }>({ url: 'merchant/fetchAttachFeeList', method: 'GET', params: query })
/**
 * The rule is wrapped in `item` with `is_tip` beside it. For services leave `is_tip` out: the 2
 * that `updateAttachFeeConfig` takes does not compile here.
 */
export const updateAttachFee = (data: { item: AttachFee; is_tip?: 1 }) =>
  request({ url: 'merchant/updateAttachFee', method: 'PUT', data })
/**
 * Pass the same `is_tip` as for the list from which the rule came, since the `id` alone does not
 * say whether a tip or a service is meant.
 */
export const removeAttachFee = (data: Id & { is_tip?: 1 }) =>
  request({ url: 'merchant/removeAttachFee', method: 'DELETE', data })
export const fetchDingTalkConfig = () =>
  request<ItemResult<DingTalkConfig>>({ url: 'merchant/fetchDingTalkConfig', method: 'GET' })
export const updateDingTalkConfig = (config: DingTalkConfig) =>
  request({ url: 'merchant/updateDingTalkConfig', method: 'PUT', data: config })
export const fetchBargainPriceGoodsList = (
  query: Paging & TimeRange & { keyword?: string; merchant_id?: number | string; merchant_title?: string } = {},
) =>
  request<ListResult<BargainPriceGoods>>({ url: 'merchant/fetchBargainPriceGoodsList', method: 'GET', params: query })
/**
 * One `score` goes out for the whole of `ids`, so goods that should differ in it need separate
 * calls.
 */
export const setBannerBargainPriceGoods = (data: Ids & { score: number }) =>
  request({ url: 'merchant/setBannerBargainPriceGoods', method: 'PUT', data })

// Stored value and points of a shop's members

export const fetchMemberRechargeConfig = () =>
  request<ItemResult<StoredValueConfig>>({ url: 'merchant/fetchMemberRechargeConfig', method: 'GET' })
/**
 * Sent wrapped in `item`, the same shape in which it was fetched. The withdrawal and takeout
 * settings above go bare, so the bodies are not alike.
 */
export const updateMemberRechargeConfig = (data: { item: StoredValueConfig }) =>
  request({ url: 'merchant/updateMemberRechargeConfig', method: 'PUT', data })
/**
 * Sends `recharge_type` by itself, so it can be switched without sending the other stored value
 * settings.
 */
export const updateMemberRechargeType = (data: { recharge_type: number }) =>
  request({ url: 'merchant/updateMemberRechargeType', method: 'PUT', data })
export const fetchMemberRechargeList = (query: Paging = {}) =>
  request<ListResult<StoredValueRule>>({ url: 'merchant/fetchMemberRechargeList', method: 'GET', params: query })
/**
 * The one call here that takes a stored value rule; there is no separate one for creating it.
 */
export const updateMemberRecharge = (data: { item: StoredValueRule }) =>
  request({ url: 'merchant/updateMemberRecharge', method: 'PUT', data })
export const removeMemberRecharge = (data: Id) =>
  request({ url: 'merchant/removeMemberRecharge', method: 'DELETE', data })
export const fetchMemberScoreConfig = () =>
  request<ItemResult<MemberScoreConfig>>({ url: 'merchant/fetchMemberScoreConfig', method: 'GET' })
export const updateMemberScoreConfig = (data: { item: MemberScoreConfig }) =>
  request({ url: 'merchant/updateMemberScoreConfig', method: 'PUT', data })

// Link codes

export const fetchLinkCodeList = (query: Paging & { types?: number; keyword?: string; id?: string | number } = {}) =>
  request<ListResult<LinkCode>>({ url: 'merchant/fetchLinkCodeList', method: 'GET', params: query })
/**
 * Makes one code from a bare record, while `createLinkCodeList` makes a numbered series. With
 * `min` 5 and `max` 8 the series has four codes, as both ends count.
 */
export const createLinkCode = (link: New<LinkCode>) =>
  request({ url: 'merchant/createLinkCode', method: 'POST', data: link })
/** One empty code for each number from `min` to `max`. */
export const createLinkCodeList = (data: LinkCodeBatch) =>
  request<ListResult<LinkCode>>({ url: 'merchant/createLinkCodeList', method: 'POST', data })
export const updateLinkCode = (link: Change<LinkCode>) =>
  request({ url: 'merchant/updateLinkCode', method: 'PUT', data: link })
export const removeLinkCode = (data: Id) => request({ url: 'merchant/removeLinkCode', method: 'DELETE', data })
/**
 * All three fields are required, so the shop's name and id at Alipay must be known before the
 * code's url can be declared.
 */
export const declareLinkCodeToAlipay = (data: { ali_shop_name: string; url: string; ali_shop_id: string }) =>
  request({ url: 'merchant/declareLinkCodeToAlipay', method: 'POST', data })

// Cloud printers

export const fetchCloudPrinterList = (query: Paging & { keyword?: string; brand?: number; status?: number } = {}) =>
  request<ListResult<CloudPrinter>>({ url: 'merchant/fetchCloudPrinterList', method: 'GET', params: query })
export const createCloudPrinter = (printer: New<CloudPrinter>) =>
  request({ url: 'merchant/createCloudPrinter', method: 'POST', data: printer })
export const updateCloudPrinter = (printer: Change<CloudPrinter>) =>
  request({ url: 'merchant/updateCloudPrinter', method: 'PUT', data: printer })
export const updateCloudPrinterStatus = (data: IdStatus) =>
  request({ url: 'merchant/updateCloudPrinterStatus', method: 'PUT', data })
/**
 * Unbinding and removing are different endpoints with the same argument, so the compiler cannot
 * tell a wrong choice from a right one. Check which is meant when wiring a button.
 */
export const unbindCloudPrinter = (data: Id) => request({ url: 'merchant/unbindCloudPrinter', method: 'DELETE', data })
export const removeCloudPrinter = (data: Id) => request({ url: 'merchant/removeCloudPrinter', method: 'DELETE', data })

// Refund review

export const fetchRefundOrderList = (
  query: Paging &
    TimeRange & {
      status?: number
      order_number?: string
      mobile?: string
      names?: string
      real_name?: string
      merchant_id?: number | string
    } = {},
) => request<ListResult<RefundOrder>>({ url: 'merchant/fetchRefundOrderList', method: 'GET', params: query })
/** `id` is the order's. */
export const checkRefundOrder = (data: IdStatus & { reason?: string }) =>
  request({ url: 'merchant/checkRefundOrder', method: 'POST', data })
/**
 * Has no `reason`, so a refusal that should carry one must go through `checkRefundOrder`, order by
 * order.
 */
export const checkRefundOrderList = (data: IdsStatus) =>
  request({ url: 'merchant/checkRefundOrderList', method: 'POST', data })

// Announcements

export const fetchMerchantInformList = (query: Paging & { types: number }) =>
  request<ListResult<MerchantInform>>({ url: 'merchant/fetchMerchantInformList', method: 'GET', params: query })
export const createMerchantInform = (data: { article_id: number; types: number }) =>
  request<ItemResult<MerchantInform>>({ url: 'merchant/createMerchantInform', method: 'POST', data })
/**
 * `popup` is required along with `status`. A switch that changes one of them must send the present
 * value of the other as well.
 */
export const updateMerchantInformStatus = (data: IdStatus & { popup: number }) =>
  request({ url: 'merchant/updateMerchantInformStatus', method: 'PUT', data })
export const removeMerchantInform = (data: Ids) =>
  request({ url: 'merchant/removeMerchantInform', method: 'DELETE', data })

// Mini-programs, statistics and the shop's own pages

export const fetchDouyinMpConfig = () =>
  request<ItemResult<MpConfig> & { tt_app_version?: MpVersion }>({ url: 'merchant/fetchDouyinMpConfig', method: 'GET' })
/**
 * Takes the settings in `item`, without the `tt_app_version` that `fetchDouyinMpConfig` returns
 * beside them.
 */
export const updateDouyinMpConfig = (data: { item: MpConfig }) =>
  request({ url: 'merchant/updateDouyinMpConfig', method: 'PUT', data })
/**
 * The same shape as the Douyin answer except for the name of the version field, `ks_app_version`.
 * Code shared by both platforms has to pick the field by platform.
 */
export const fetchKuaishouMpConfig = () =>
  request<ItemResult<MpConfig> & { ks_app_version?: MpVersion }>({
    url: 'merchant/fetchKuaishouMpConfig',
    method: 'GET',
  })
export const updateKuaishouMpConfig = (data: { item: MpConfig }) =>
  request({ url: 'merchant/updateKuaishouMpConfig', method: 'PUT', data })
export interface VipSales {
  vip_price: Money
  vip_num: number
  platform_price?: Money
  agent_price?: Money
}
/**
 * The query has no default, so a call without filters must still pass `{}`. The range is in
 * seconds, and the answer is the figures themselves, not wrapped in `item`.
 */
export const fetchVipOrderStatistic = (
  query: TimeRange & { is_sum?: number; is_add?: number; is_platform?: number; area_id?: number; pay_types?: number },
) => request<VipSales>({ url: 'merchant/fetchVipOrderStatistic', method: 'GET', params: query })
/** One thing by which a shop is scored, with where to improve it. */
export interface ShopPoint {
  title: string
  score: number
  data: string
  requirement: string
  advice: string
  /**
   * Optional, so show a link to the place of improvement when it is there and the advice alone
   * when it is not.
   */
  router?: string
  roles?: PermissionCode[]
}
/**
 * Both parts may be absent: fall back to an empty list for `points`, and do not take a missing
 * `score` for a score of 0.
 */
export const fetchShopPoints = () =>
  request<{ score?: number; points?: ShopPoint[] }>({ url: 'merchant/fetchShopPoints', method: 'GET' })
/** 1 to 4 are pictures of the shop's mini-program codes, 5 to 8 texts of codes that make the customer follow first. */
export interface MerchantMpCode {
  types: number
  code: string
}
export const fetchMerchantMpCodeList = (query: { merchant_id: number }) =>
  request<ListResult<MerchantMpCode>>({ url: 'merchant/fetchMerchantMpCodeList', method: 'GET', params: query })
/**
 * The styles go under `styles`, not `item`, and the call names no shop.
 */
export const updateMerchantStyle = (data: { styles: MerchantStyles }) =>
  request({ url: 'merchant/updateMerchantStyle', method: 'PUT', data })
/** Shops (`types` 3) or buildings inside a ring, or all of the area without one. */
export const fetchAreaBaseItems = (query: { area?: Point[]; area_id: number; types: number }) =>
  request<{ list?: (Titled & Point)[] }>({ url: 'merchant/fetchAreaBaseItems', method: 'GET', params: query })
