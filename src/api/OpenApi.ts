/*
 * Connects the panel with the open platform: the application's profile, its paid abilities,
 * insurance policies, agreements to be signed, and orders at CPS merchants. Requests take one of
 * two routes. Those for the profile, abilities, payment and insurance go straight to `open/...`
 * addresses, while agreements, CPS and both order lists pass through `cli`, which hands a method
 * and a path to `open/cli`. No state is kept here, so callers carry what links the steps, such as
 * a `signFlowId` or the order number from `prepareCpsOrder`. The answer types are compile-time
 * promises only, hence the many optional fields that callers have to test.
 */
import { relay, request, type Money, type Paging } from '@/core/request'

export { fetchInsuranceStatistic } from './DeliveryApi'

/** The installation's application at the open platform. */
export interface OpenAppProfile {
  /**
   * Optional because this shape serves reading, creating and updating alike, and a profile that is
   * about to be created has no id yet.
   */
  id?: number
  appId?: string
  title: string
  thumb: string
  status?: number
  subjectInfo?: { companyLicense?: string; province?: string; city?: string; companyName?: string }
}

/** A paid capability. */
export interface OpenAbility {
  id: number
  /** 1 an insurance, 2 signed by the administrator only. */
  code: number
  title: string
  /** 1 to be signed, 2 in review, 3 in force, 4 refused, 5 over. */
  status: number
  /** Renews itself. */
  signStatus: boolean
  expireAt: number
  /** HTML, as `message`. */
  desc: string
  message: string
  updatedAt: number
  price: Money
  unit: string
  balance: Money
  ext?: { transactionPrice?: Money; balanceTimes?: number; srvTimes?: number; unit?: string }
}

/** `payType` 1 pays from the balance. */
export interface AbilityPayment {
  balance: number
  appId: string
  payType: number
  abilityId: number
}
export interface OpenAppOrder {
  id: number
  orderNumber: string
  /** The ability, and the way it was paid. */
  aid?: number
  pid: number
  price: Money
  status: number
  createdAt: number
}

/**
 * `status` has to be read before `insuranceRemark`, whose meaning follows from it: at 9 the policy
 * is in force, at 11 it was refused, at 4 it is still on its way.
 */
export interface InsurancePolicy {
  id: number
  orderNumber: string
  transactionId: string
  insuranceId: string
  price: Money
  /** 9 insured, 10 to 12 refused, below 9 not yet in force. */
  status: number
  /** Where the policy can be read, or why there is none. */
  insuranceRemark: string
  realName: string
  idCard: string
  createdAt: number
  insuranceStartAt: number
  insuranceEndAt: number
}

/**
 * Used in two places: as the person acting for an organisation, and as the whole signer when a
 * private person signs.
 */
interface Transactor {
  psnId?: string
  name?: string
  psnAccount?: { accountMobile?: string }
}
/** An organisation or a person. */
export interface AgreementSigner {
  /**
   * Test which of the two is present before reading a name: the type allows both to be missing,
   * and an organisation's name is `orgName`, a person's `name`.
   */
  orgSigner?: { orgId?: string; orgName: string; transactor: Transactor }
  psnSigner?: Transactor
}
/**
 * `signFlowId` is the handle for what follows: the files, the signing address and the finishing of
 * the flow are requested with it.
 */
export interface AgreementFlow {
  signFlowId: string
  signFlowTitle: string
  /** Milliseconds. */
  signFlowStartTime: number
  /** 0 draft, 1 being signed, 2 done, 3 withdrawn, 5 expired, 7 refused; signers have the same. */
  signFlowStatus: number
  signers: (AgreementSigner & { signOrder: number; signStatus: number })[]
}
/**
 * A document can be given by `downloadUrl` or by `fileId`. Both are optional, so the compiler
 * accepts one that has neither.
 */
export interface AgreementFlowRequest {
  title: string
  docs?: { fileName: string; downloadUrl?: string; fileId?: string }[]
  signers?: AgreementSigner[]
}
export interface AgreementQuery extends Paging {
  keyword?: string
  keywordType?: number
  startAt?: number | null
  endAt?: number | null
  timeType?: number
  flowStatus?: number
}
export interface AgreementDocument {
  fileName: string
  downloadUrl: string
}

export interface CpsMerchant {
  id: number
  title: string
  brand: number
  /** JSON text of periods. */ work_at: string
  address: string
  dist?: number
  lat: number
  lng: number
}
/**
 * `types` is needed again for the detail: `fetchCpsGoodsDetail` asks for the goods' `id` and a
 * `merchant_id`, and the latter is found here under `types`.
 */
export interface CpsGoods {
  id: number
  title: string
  thumb: string
  price: Money
  inventory?: number
  limit?: number
  /** 1 one kind, 2 several at different prices. */
  is_type?: number
  pay_by_weight?: number
  weight?: number
  unit?: string
  /** The merchant's id. */
  types: number
}
export interface CpsGoodsDetail {
  info: { id: number; price: Money; content?: string; describe?: string }
  attach_list?: { id: number; title: string; values: { id: number; title: string; price: Money }[] }[]
}
/**
 * The goods are spread over four separate lists, whose lengths the compiler doesn't compare: two
 * `goods_ids` with a single quantity would pass the type check.
 */
export interface CpsOrderRequest {
  id: number
  goods_ids: number[]
  quantity_list: number[]
  sku_list: number[]
  attach_list: string[]
  remark: string
  order_number?: string
}
export interface CpsOrder {
  id: number
  created_at: number
  order_number: string
  transaction_id: string
  pay_price: Money
  order_price: Money
  refund_price: Money
  status: number
  merchant: { id: number; brand: number }
  remark: string
}
/**
 * Shared by the CPS orders and the application's own orders. The period is `startAt` and `endAt`
 * here, but `start_at` and `end_at` in the insurance list, so a filter can't be handed from one to
 * the other unchanged.
 */
export interface OpenOrderQuery extends Paging {
  keyword?: string
  brand?: number
  status?: number
  startAt?: number
  endAt?: number
}

export const fetchOpenApp = () => request<{ app?: OpenAppProfile; abilityList?: OpenAbility[] }>({ url: 'open/app' })
export const createOpenApp = (profile: OpenAppProfile) => request({ url: 'open/app', method: 'POST', data: profile })
export const updateOpenApp = (profile: OpenAppProfile) => request({ url: 'open/app', method: 'PUT', data: profile })
/** Where a document is posted, with the form's fields; `data.key` is its name afterwards. */
export const prepareOpenUpload = (file: { filename: string }) =>
  request<{ url: string; data: Record<string, string> }>({ url: 'open/upload', method: 'POST', data: file })
export const fetchOpenAbilityList = () => request<{ list?: OpenAbility[] }>({ url: 'open/abilityList' })
export const createOpenAbility = (ability: { id: number }) =>
  request<{ ability?: OpenAbility }>({ url: 'open/ability', method: 'POST', data: ability })
export const updateOpenAbility = (ability: { id: number }) =>
  request<{ ability?: OpenAbility }>({ url: 'open/ability', method: 'PUT', data: ability })
/**
 * `acts: false` overrides what the method suggests: this POST only asks for price and fee.
 * `payOpenApp` takes the same fields plus a return address and does the paying, so it carries no
 * such mark.
 */
export const prepayOpenApp = (payment: AbilityPayment) =>
  request<{ payType: number; price: Money; fee: Money }>({
    url: 'open/prePay',
    method: 'POST',
    data: payment,
    acts: false,
  })
/** Without an address it is paid already. */
export const payOpenApp = (payment: AbilityPayment & { returnUrl: string; mode?: string }) =>
  request<{ url?: string } | undefined>({ url: 'open/pay', method: 'POST', data: payment })
/**
 * Two spellings of the period are accepted, `start_at` with `end_at` and `start` with `end`. They
 * are passed on as given, with no conversion between them.
 */
export const fetchInsuranceOrderList = (
  query: Paging & { keyword?: string; start_at?: number; end_at?: number; start?: number; end?: number },
) => request<{ list?: InsurancePolicy[]; total?: number }>({ url: 'open/insuranceOrderList', params: query })

/**
 * Fixes the relay's address, so that callers give only method, path and fields. The fields go in
 * the same argument for GET and POST. `Answer` is void unless named, which keeps callers of
 * `finishAgreement` or `createCpsOrder` from reading a result.
 */
const cli = <Answer = void>(method: 'GET' | 'POST', path: string, fields?: object) =>
  relay<Answer>('open/cli', method, path, fields)

/** `authUrl` stands there until the organisation is certified. */
export const fetchAgreementList = (query: AgreementQuery) =>
  cli<{ signFlowInfos?: AgreementFlow[]; total?: number; authUrl?: string; consoleUrl?: string }>(
    'GET',
    '/agreement/list',
    query,
  )
export const createAgreementFlow = (flow: AgreementFlowRequest) =>
  cli<{ url?: string }>('POST', '/agreement/flow', flow)
export const fetchAgreementFile = (flow: { signFlowId: string }) =>
  cli<{ files?: AgreementDocument[]; attachments?: AgreementDocument[] }>('GET', '/agreement/file', flow)
/**
 * The signer is named by `psnId` for a person or `orgId` for an organisation, matching the two
 * forms of `AgreementSigner`. `url` may be missing and needs a test before it is opened.
 */
export const fetchAgreementSignUrl = (signer: { signFlowId: string; psnId?: string; orgId?: string }) =>
  cli<{ url?: string }>('GET', '/agreement/signUrl', signer)
export const finishAgreement = (flow: { signFlowId: string }) => cli('POST', '/agreement/finish', flow)

export const fetchCpsBrand = () => cli<{ data?: { key: number; label: string; img: string }[] }>('GET', '/cps/brand')
export const fetchCpsMerchantList = (query: Paging & { brand: number; keyword?: string; lat?: number; lng?: number }) =>
  cli<{ list?: CpsMerchant[]; total?: number }>('GET', '/cps/merchantList', query)
export const fetchCpsMerchant = (query: { id: number; lat?: number; lng?: number }) =>
  cli<{ info?: CpsMerchant }>('GET', '/cps/merchant', query)
/**
 * The goods come nested in their groups, so a search for one by its id has to go through the
 * `goods` of each group.
 */
export const fetchCpsGoodsList = (query: { id: number }) =>
  cli<{ list?: { id: number; title: string; icon?: string; goods: CpsGoods[] }[] }>('GET', '/cps/goodsList', query)
export const fetchCpsGoodsDetail = (query: { id: number; merchant_id: number }) =>
  cli<CpsGoodsDetail>('GET', '/cps/goodsDetail', query)
/**
 * Comes before `createCpsOrder` and takes the same request. Its `order_number` can be put into
 * that request, and `is_enough` should be looked at first; both may be absent.
 */
export const prepareCpsOrder = (order: CpsOrderRequest) =>
  cli<{ is_enough?: boolean; order_number?: string }>('POST', '/cps/prepareOrder', order)
export const createCpsOrder = (order: CpsOrderRequest) => cli('POST', '/cps/order', order)
export const fetchCpsOrderList = (query: OpenOrderQuery) =>
  cli<{ list?: CpsOrder[]; total?: number }>('GET', '/cps/orderList', query)
export const fetchOpenAppOrderList = (query: OpenOrderQuery) =>
  cli<{ list?: OpenAppOrder[]; total?: number }>('GET', '/app/orderList', query)
