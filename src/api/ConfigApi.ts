import { request, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'

export interface SystemConfig {
  sys: {
    sys_title: string
    sys_icon: string
    sys_front_logo: string
    sys_base_copyright: string
    // Filing numbers in the footer: site, internet registration, public security, food trade.
    sys_icp: string
    sys_internet_register: string
    sys_gw: string
    sys_food: string
    // Where the help centre begins for each kind of account.
    help_sys: string
    help_agent: string
    help_merchant: string
    amap_key: string
    amap_code: string
    /** The platform's own words for points and balance. */
    score_label: string
    balance_label: string
    sys_login_video: string
    sys_login_poster: string
    sys_merchant_poster: string
    sys_agent_poster: string
  }
  /** The kind of storage decides how addresses of files are built. */
  storage: { id: number; url: string; bucket?: string }
  /** File keys; an empty one takes the sound that comes with the console. */
  audio: { merchant_new_order: string; merchant_accept: string; merchant_reminder: string; merchant_refund: string }
  layout?: { markDeliverer?: string; markUser?: string; markMerchant?: string }
}

export interface DomainEntry {
  domain: string
  /** The delivery network in front of the host, empty when none. */
  CDN: string
  CNAME?: string
  /** The certificate's validity; `notInfo` says why there is none. */
  notBefore?: number
  notAfter?: number
  notInfo?: string
  issuer?: { CommonName: string }
}
export interface DomainInfo {
  apiURL?: string
  appURL?: string
  data?: { admin?: DomainEntry; h5?: DomainEntry; api?: DomainEntry }
}

/** What somebody should see to. Level 1 "Notice" to 4 "P0"; status 0 unread, 1 pending, 2 done. */
export interface TodoItem {
  id: number
  title: string
  /** HTML. */ desc: string
  solution: string
  thumb: string
  level: number
  status: number
  created_at: number
  updated_at: number
}
export interface TodoQuery extends Paging {
  level?: number
  /** -1: all. */ status?: number
  start_at?: number
  end_at?: number
}

/** The account at the SMS and voice service. */
export interface KovraAccount {
  kovra_mch_id?: string
  kovra_sms_id?: string
  kovra_sms_key?: string
  kovra_msms_id?: string
  kovra_msms_key?: string
  kovra_vms_id?: string
  kovra_vms_key?: string
}
export interface SmsConfig extends KovraAccount {
  /** The provider in use. */ id: number
  code_template?: string
  ali_access_key_id?: string
  ali_access_key_secret?: string
  ali_sign?: string
  tencent_app_id?: string
  tencent_secret_id?: string
  tencent_secret_key?: string
  tencent_sign?: string
}
export interface KovraSign extends KovraAccount {
  id?: number
  /** Where the name comes from; above 1 a trademark or an app. */
  label: number
  remark: string
  content: string
  company: string
  creditCode: string
  legalPerson: string
  creditUserName: string
  idCard: string
  phone: string
  // Addresses of pictures.
  creditCodeUrl: string
  idCardFront: string
  idCardBack: string
  screenshot?: string
  fiveg?: string
  contract?: string
}
export interface KovraTemplate {
  id?: number | string
  content: string
  status?: number | string
}
export interface KovraBalance {
  sms_balance?: Money
  vms_balance?: Money
}

/** The platform's own API id (`…_user`) and key (`…_user_key`) at each vendor of cloud devices. */
export type DeviceConfig = Partial<Record<string, string>>

export interface AxnConfig {
  /** Who provides the privacy numbers: 0 nobody, 1 Alibaba Cloud, 2 Huawei Cloud. */
  types: number
  access_key_id?: string
  access_key_secret?: string
  pool_key?: string
  app_key?: string
  app_secret?: string
  area_code?: string
  is_recording_enabled?: number
  record_hint_tone?: string
}

export interface OrderConfig {
  /** Below this delivery balance a shop can't send orders to delivery. */
  disable_delivery_merchant?: number
  /** 1: agents and shops may also lower a member's balance. */
  is_merchant_member_balance?: number
}

/** What shops may not do themselves: 1 forbids. */
export interface MerchantPermissionConfig {
  /** With 1 a shop can't change the base information that it has set, but for the fields in the next list. */
  is_forbid_alter_merchant_info?: number
  allow_alter_merchant_info_items?: string[]
  is_forbid_alter_goods?: number
  /** The fields of goods that stay locked. */
  is_forbid_alter_goods_items?: string[]
  is_forbid_alter_goods_type?: number
  is_forbid_delete_goods_type?: number
  is_forbid_alter_attach_fee?: number
  is_forbid_add_activity?: number
  hide_pending_amount?: number
  /** With 1 shops don't see who the customer, or how to reach the rider, of an order is. */
  hide_mobile_time_for_merchant?: number
  hide_deliverer_mobile_time_for_merchant?: number
  /** 2 forbids transfers. */
  is_transfer_balance?: number
  /** Preset texts for an order's log and for a refund. */
  order_log_texts?: string[]
  refund_reasons?: string[]
}

/** Switches: 1 on, 2 off. */
export interface DispatchConfig {
  dispatch_order?: number
  /** Attempts before an order goes to the hall, and the minutes between them. */
  dispatch_max_num?: number
  dispatch_time?: number
  dispatch_reject_order?: number
  mandatory_dispatch?: number
  grab_order?: number
  grab_order_look?: number
  is_floor?: number
}

/** Names and colours of the delivery labels, and what a shop pays for handing its own delivery over. */
export interface DeliveryStyleConfig {
  platform_title: string
  platform_bg_color: string
  platform_color: string
  team_title: string
  team_bg_color: string
  team_color: string
  merchant_title: string
  merchant_bg_color: string
  merchant_color: string
  fee_percent?: number
  fee_min?: Money
  fee_max?: Money
}

/** A shop's booking of a promotion product. */
export interface PromotionBind {
  id: number
  /** 1 running, 2 off. */
  status: number
  day_balance: Money
  is_week: number
  week_list: number[]
  is_period: number
  period_at: { s: string; e: string }[]
  click_balance?: Money
  order_balance?: Money
}
export interface Promotion {
  id: number
  /** 1 and 2 are paid by click and order, 3 is bidding. */
  types: number
  title: string
  desc: string
  /** 0: the platform's own record. */
  area_id: number
  status: number
  click_balance?: Money
  order_balance?: Money
  start_price?: Money
  add_price_min?: Money
  values?: { merchant_num?: number; end_time?: number; interval?: number; top_num?: number }
  platform_rake?: number
  article?: number
  bind_item?: PromotionBind
}
export interface PromotionBill {
  id: number
  created_at: number
  types: number
  balance: Money
  after_balance: Money
  is_log?: number
  remark: string
  is_order?: number
  order_id?: number
  merchant?: { id: number; thumb: string; title: string; mobile: string }
  member?: { id: number; avatar: string; user_name: string; mobile: string }
}
export interface PromotionBillQuery extends Paging {
  is_all?: number
  area_id?: number
  keyword?: string
  types?: number
  promotion_type?: number
  deliverer_id?: number
  start_at?: number
  end_at?: number
}
export interface CompeteRank {
  merchant_id: number
  merchant: { title: string; thumb: string }
  balance: Money
}
export interface RecommendConfig {
  promotion_type?: number
  platform_rake?: number
  /** 1 all areas, 3 those of `area_ids`. */ select?: number
  area_ids?: number[]
  is_default?: number
}

export interface QxConfig {
  /** 1 on, 2 off. */ is_auth: number
  app_id: string
  app_secret: string
}

/** The enterprise that files the reports. */
export interface PlatformEnterprise {
  name: string
  store_name: string
  unified_social_credit_code: string
  contact_name: string
  contact_phone: string
  /** What the business licence says, by its own headings. */
  business_data?: Partial<Record<string, string>>
}
/** What an operator took in during a quarter; which amounts are given depends on `has_license` ("是", "否"). */
export interface OperatorIncome {
  has_license: string
  name: string
  id_number: string
  id_type: string
  country_or_region: string
  store_name: string
  store_unique_id: string
  goods_total_income?: number
  goods_refund_amount?: number
  goods_count_income?: number
  intangible_total_income?: number
  intangible_refund_amount?: number
  intangible_net_income?: number
  service_total_income?: number
  service_refund_amount?: number
  service_net_income?: number
  total_income?: number
  total_refund_amount?: number
  overseas_income?: number
  sell_goods?: number
  transport_service?: number
  labor_remuneration?: number
  royalty_fee?: number
  concession_fee?: number
  other_platform_net_income?: number
  platform_commission: number
  transaction_count: number
}
/** A registered operator goes by `name` and its credit code, any other by `personal_name` and an identity document. */
export interface OperatorIdentity extends Pick<
  OperatorIncome,
  'has_license' | 'name' | 'id_number' | 'id_type' | 'country_or_region' | 'store_name' | 'store_unique_id'
> {
  personal_name?: string
  unified_social_credit_code?: string
  professional_service_id?: string
  has_tax_obligation?: boolean
  taxpayer_type?: string
  info_status_id?: string
  address?: string
  website_link?: string
  settlement_bank_name1?: string
  account_name1?: string
  bank_or_payment_account1?: string
  contact_name?: string
  contact_phone?: string
  /** "2024/3/5". */
  contract_start_date?: string
  contract_end_date?: string
  year_quota?: number
  /** What the business licence and the food licence say, by their own headings; then the keys of their pictures. */
  business_data?: Partial<Record<string, string>>
  service_data?: Partial<Record<string, string>>
  business_license?: string
  service_license?: string
}
/** `types`: 1 and 3 identities, 2 incomes. */
export interface FilingQuery extends Paging {
  types: number
  source?: number
  start_at?: number
  end_at?: number
}

export const fetchBaseConfig = () => request<SystemConfig>({ url: 'config/baseConfig' })
export const updateBaseConfig = (config: Partial<SystemConfig['sys']>) =>
  request({ url: 'config/baseConfig', method: 'PUT', data: config })
export const fetchDomainConfig = () => request<DomainInfo>({ url: 'config/domain' })
export const fetchStorageConfig = () => request<ItemResult<SystemConfig['storage']>>({ url: 'config/storage' })
export const updateStorageConfig = (config: SystemConfig['storage']) =>
  request({ url: 'config/storage', method: 'PUT', data: config })
export const fetchDeviceConfig = () => request<ItemResult<DeviceConfig>>({ url: 'config/device' })
export const updateDeviceConfig = (config: DeviceConfig) =>
  request({ url: 'config/device', method: 'PUT', data: config })
/** 1 shops, 2 goods, 3 settings, 4 delivery. */
export const clearCache = (kinds: { types: number[] }) =>
  request({ url: 'config/cache', method: 'DELETE', data: kinds })
export const fetchTodo = (query: TodoQuery) => request<ListResult<TodoItem>>({ url: 'config/todo', params: query })
export const updateTodo = (change: { id: number; status: number } | { ids: number[]; status: 2 }) =>
  request<ItemResult<TodoItem>>({ url: 'config/todo', method: 'PUT', data: change })

export const fetchSmsConfig = () => request<ItemResult<SmsConfig>>({ url: 'config/sms' })
export const updateSmsConfig = (config: SmsConfig) => request({ url: 'config/sms', method: 'PUT', data: config })
// The keys of the account travel in the query, because the service reads them there: these addresses go into no log.
export const fetchKovraSmsSign = (account: KovraAccount) =>
  request<KovraSign[]>({ url: 'config/kovraSmsSign', params: account })
export const fetchKovraSmsBalance = (account: KovraAccount) =>
  request<KovraBalance>({ url: 'config/kovraSmsBalance', params: account })
export const fetchKovraSmsTmpl = (account: KovraAccount) =>
  request<KovraTemplate[]>({ url: 'config/kovraSmsTmpl', params: account })
export const fetchKovraVmsTmpl = (account: KovraAccount) =>
  request<KovraTemplate[]>({ url: 'config/kovraVmsTmpl', params: account })
export const createKovraSmsSign = (sign: KovraSign) =>
  request({ url: 'config/kovraSmsSign', method: 'POST', data: sign })
export const createKovraSmsTmpl = (template: KovraAccount & { SignId: string; content: string }) =>
  request({ url: 'config/kovraSmsTmpl', method: 'POST', data: template })
export const createKovraVmsTmpl = (template: KovraAccount & { content: string }) =>
  request({ url: 'config/kovraVmsTmpl', method: 'POST', data: template })
export const rechargeKovraSmsBalance = (wish: KovraAccount & { balance: number }) =>
  request({ url: 'config/kovraSmsBalance', method: 'PUT', data: wish })
export const rechargeKovraVmsBalance = (wish: KovraAccount & { balance: number }) =>
  request({ url: 'config/kovraVmsBalance', method: 'PUT', data: wish })
export const fetchAxnConfig = () => request<ItemResult<AxnConfig>>({ url: 'config/axn' })
export const updateAxnConfig = (config: { item: AxnConfig }) =>
  request({ url: 'config/axn', method: 'PUT', data: config })

/** The access keys travel in the query: the address goes into no log. */
export const fetchBuckets = (keys: { AK: string; SK: string }) =>
  request<ListResult<string>>({ url: 'config/buckets', params: keys })
/** Whether each picture of the client apps was replaced, by its path. */
export const fetchAssets = () => request<{ assets?: Partial<Record<string, boolean>> }>({ url: 'config/assets' })
export const createAsset = ({ path, file }: { path: string; file: File }) => {
  const form = new FormData()
  form.append('path', path)
  form.append('file', file)
  return request<{ path: string }>({ url: 'config/assets', method: 'POST', data: form })
}
export const removeAsset = (asset: { path: string }) =>
  request<{ path: string }>({ url: 'config/assets', method: 'DELETE', data: asset })

export const fetchOrderConfig = () => request<ItemResult<OrderConfig>>({ url: 'config/order' })
export const updateOrderConfig = (config: OrderConfig) => request({ url: 'config/order', method: 'PUT', data: config })
export const fetchMerchantPermissionConfig = () =>
  request<ItemResult<MerchantPermissionConfig>>({ url: 'config/merchantPermission' })
export const updateMerchantPermissionConfig = (config: MerchantPermissionConfig) =>
  request({ url: 'config/merchantPermission', method: 'PUT', data: config })
export const fetchDeliveryOrderConfig = () => request<ItemResult<DispatchConfig>>({ url: 'config/deliveryOrder' })
export const updateDeliveryOrderConfig = (config: { item: DispatchConfig }) =>
  request({ url: 'config/deliveryOrder', method: 'PUT', data: config })
export const fetchDeliveryStyleConfig = () => request<ItemResult<DeliveryStyleConfig>>({ url: 'config/deliveryStyle' })
export const updateDeliveryStyleConfig = (config: { item: DeliveryStyleConfig }) =>
  request({ url: 'config/deliveryStyle', method: 'PUT', data: config })

export const fetchPromotionList = (query?: { area_id: number }) =>
  request<{ list?: Promotion[] }>({ url: 'config/promotionList', params: query })
export const createPromotion = (promotion: { promotion_type: number }) =>
  request({ url: 'config/promotion', method: 'POST', data: promotion })
export const updatePromotion = (promotion: Promotion) =>
  request({ url: 'config/promotion', method: 'PUT', data: promotion })
export const fetchPromotionByMerchant = () => request<{ list?: Promotion[] }>({ url: 'config/promotionByMerchant' })
export const createPromotionBind = (promotion: { promotion_type: number }) =>
  request({ url: 'config/promotionBind', method: 'POST', data: promotion })
export const updatePromotionBind = (booking: { item: PromotionBind }) =>
  request({ url: 'config/promotionBind', method: 'PUT', data: booking })
export const updatePromotionBindStatus = (change: { id: number; status: number }) =>
  request({ url: 'config/promotionBindStatus', method: 'PUT', data: change })
export const fetchPromotionMerchant = () => request<ItemResult<{ balance: Money }>>({ url: 'config/promotionMerchant' })
/** From the shop's balance into its promotion account; a negative amount goes back. */
export const rechargePromotionMerchant = (change: { balance: number }) =>
  request({ url: 'config/rechargePromotionMerchant', method: 'POST', data: change })
export const fetchPromotionMerchantLogFilter = (query: PromotionBillQuery) =>
  request<ListResult<PromotionBill>>({ url: 'config/promotionMerchantLogFilter', params: query })
export const fetchPromotionStatisticsCount = (query: { start_at: number; end_at: number }) =>
  request<{ balance?: Money }>({ url: 'config/promotionStatisticsCount', params: query })
/** What the shop bids for tomorrow, 0 or nothing before it did. */
export const fetchCompeteMerchant = () => request<{ tomorrow_balance?: Money }>({ url: 'config/competeMerchant' })
export const updateCompeteBalance = (bid: { balance: number; types: 3 }) =>
  request({ url: 'config/competeBalance', method: 'PUT', data: bid })
/** The live ranking, or the settled one of the day that starts at `analysis_at`. */
export const fetchCompeteMerchantList = (query?: { analysis_at: number }) =>
  request<{ list?: CompeteRank[] }>({ url: 'config/competeMerchantList', params: query })
export const fetchRecommendConfig = (query: { promotion_type: number }) =>
  request<ItemResult<RecommendConfig>>({ url: 'config/recommendConfig', params: query })
export const updateRecommendConfig = (config: RecommendConfig) =>
  request({ url: 'config/recommendConfig', method: 'PUT', data: config })

export const fetchQxConfig = () => request<ItemResult<QxConfig>>({ url: 'config/qxConfig' })
export const updateQxConfig = (config: { item: QxConfig }) =>
  request({ url: 'config/qxConfig', method: 'PUT', data: config })
/** The report form as HTML, and who files it. */
export const fetchFinanceConfig = () =>
  request<ItemResult<{ id?: number; values: string }> & { app?: PlatformEnterprise }>({ url: 'config/finance' })
export const updateFinanceConfig = (config: { item: { id?: number; values: string } }) =>
  request({ url: 'config/finance', method: 'PUT', data: config })
export const fetchFinanceList = (query: FilingQuery) =>
  request<{
    balance_list?: OperatorIncome[]
    info_list?: OperatorIdentity[]
    app?: PlatformEnterprise
    total?: number
  }>({ url: 'config/financeList', params: query })
/** The last quarter is reckoned anew. */
export const refreshFinance = () => request({ url: 'config/refreshFinance', acts: true })
