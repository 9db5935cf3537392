import type { Money } from '@/core/request'

// Every settings record may hold more than stands here: a form sends back what it received.

/** Ids of the articles with the apps' terms. */
export interface TakeoutBaseConfig {
  privacy?: number | string
  user_protocol?: number | string
  merchant_protocol?: number | string
  delivery_protocol?: number | string
}
export interface ShareConfig {
  title: string
  thumb: string
  cover: string
  desc: string
}
/** File keys of sounds; with `app` the apps play them too, beside the push channel. */
export interface AudioConfig {
  app?: boolean
  merchant_new_order: string
  merchant_accept: string
  merchant_reminder: string
  merchant_refund: string
  delivery_new_order?: string
  delivery_grab_order?: string
  delivery_refund?: string
  delivery_reminder?: string
}
export interface PushConfig {
  app_id?: string
  app_key?: string
  app_secret?: string
  master_secret?: string
}

export interface ClientAppConfig {
  /** The account at the cloud packaging. */
  transaction_id?: string
  transaction_pwd?: string
  uni_id?: string
  cloud_api?: string
  package_name?: string
  map_name?: string
  android_amap?: string
  android_splash?: string
  /** Leaves out the 32-bit libraries. */
  keep_alive?: boolean
  bundle_id?: string
  ios_amap?: string
  ios_splash?: string
  ios_private?: string
  ios_secret?: string
  ios_profile?: string
  ios_wechat?: string
  app_title?: string
  app_icon?: string
  wechat_appid?: string
  wechat_secret?: string
  privacy?: string
  protocol?: string
  ext?: object
}
export interface H5ClientConfig {
  /** Where the built client goes: "SFTP" or "Ali". */
  api_type?: string
  api_id?: string
  api_key?: string
  oss_bucket?: string
  oss_region?: string
  sftp_host?: string
  sftp_port?: string
  sftp_user?: string
  sftp_password?: string
  /** The file by which an outside platform verifies the domain. */
  valid_file?: { name: string; content: string }
  app_title?: string
  app_user_title?: string
  app_merchant_title?: string
  app_delivery_title?: string
  amap_key?: string
  amap_code?: string
}
export interface OfficialAccountConfig {
  app_id: string
  app_secret: string
  token: string
  base64_AES_Key: string
  is_sub_app: number
  sp_app_id?: string
  is_bind_mobile: number
}
/** With `review` 1 a mini-program shows only this page, or else this shop. */
export interface ReviewMode {
  review?: number
  force_page?: number
  merchant_id?: number
}
export interface MiniProgramConfig extends ReviewMode {
  app_title?: string
  app_id?: string
  app_secret?: string
  /** The picture of the mini-program's code. */
  code?: string
  mp_wx_private_key?: string
  wechat_appid?: string
  cloud_api?: string
}
/** `params` may come as JSON text. */
interface School {
  school_id: string
  school_name: string
}
export interface CampusIds extends School {
  /** By the area's id. */
  area: Record<string, School>
}
export interface AlipayAppConfig extends MiniProgramConfig {
  ali_app_id?: string
  ali_app_token?: string
  tool_id?: string
  aes?: string
  private_key?: string
  // The names of the certificates on the API host.
  app_key?: string
  public_key?: string
  root_cert?: string
  goods_thumb?: string
  pay_types?: number
  org?: string[]
  /** May come as JSON text. */
  params?: string | Partial<CampusIds> | null
}
export interface AlipayVersion {
  app_version: string
  version_status: string
  exp_schema_url?: string
}
export interface MagConfig {
  url: string
  secret: string
}
export interface WebviewTab {
  text: string
  iconPath: string
  selectedIconPath: string
  url: string
  guid?: string
  goodsIconPath?: string
  selectedGoodsIconPath?: string
}
export interface WebviewTabbar {
  height: number
  iconSize: number
  fontSize: number
  spacing: number
  color: string
  activeColor: string
  borderStyle: string
  bgColor: string
  list: WebviewTab[]
}
/** A shop's own mini-program, which shows the customer app's web pages. */
export interface ShellRecord extends MiniProgramConfig {
  is_sub_app?: number
  sp_app_id?: string
  tt_tmpl_appid?: string
  tt_transaction_id?: string
  goods_type?: number
  limit_pay_way_list?: number[]
  tabbar?: Partial<WebviewTabbar> | null
  /** The service offered for each kind of file. */
  ext?: Partial<Record<string, { label?: string }>>
}
export interface WebviewConfig {
  url?: string
  item?: ShellRecord
  ali_app_id?: string
  ali_app_token?: string
  tt_app_id?: string
  tt_app_secret?: string
  tt_auth_code?: string
}

export interface WechatAccount {
  app_id?: string
  mch_id?: string
  sub_mch_id?: string
  platform_sub_mch_id?: string
  platform_mch_id?: string
  api_key?: string
  body?: string
  trade_type?: string
  pay_types?: number
  serial_no?: string
  cert_path?: string
  pub_path?: string
  /** Merchant numbers by area; may come as JSON text. */
  params?: string | { area?: Partial<Record<string, { mch_id: string }>> }
}

/** An account at a payment provider: 1 WeChat Pay (`values`), 2 Alipay, 7 digital currency. */
export interface PaymentConfig {
  types: number
  values?: WechatAccount
  al_values?: {
    pay_types?: number
    app_id?: string
    private_key?: string
    seller_id?: string
    app_key?: string
    public_key?: string
    root_cert?: string
    app_title?: string
  }
  dcep_values?: { mch_id?: string }
}
/** The ways to pay in one client. Status 1 on, 0 off. */
export interface PaymentMethodGroup {
  title: string
  config_list: { id: number; status: number; payment?: { title: string } }[]
}

/** The ways by which money can be drawn: 1 open, 2 closed. Up to `check` yuan nobody reviews it. */
type Ways<Whose extends string> = Partial<
  Record<`${Whose}_${'aliPay' | 'weChat' | 'bank' | 'tiktok' | 'check' | 'auto'}`, number>
>
export type TakeoutWithdrawConfig = Ways<'merchant'> & Ways<'delivery'> & Ways<'member'>
export interface DistributorWithdrawConfig {
  aliPay: number
  weChat: number
  bank: number
  balance: number
  check: number
  auto: number
  withdraw_cycle?: number
  withdraw_min?: Money
  withdraw_max?: Money
  withdraw_percent?: number
  withdraw_fee_min?: Money
  withdraw_fee_max?: Money
}

export interface RechargeLadder {
  balance?: Money
  swell_balance?: Money
  score?: number
  red_id?: number
  red?: { id: number; title: string }
}
export interface RechargeConfig {
  title?: string
  /** 1 on, 2 off. */ is_open?: number
  agent_percent?: number
  desc?: string
  list?: RechargeLadder[]
  protocol?: number
}
export interface BoxConfig {
  app_id?: string
  secret?: string
  baiwei_app_id?: string
  baiwei_secret?: string
}
export interface WxWorkConfig {
  wx_work_id?: string
  corp_id?: string
  corp_secret?: string
  agent_id?: number
  ab_secret?: string
  token?: string
  base64_AES_Key?: string
}
export interface AiConfig {
  /** The price of each paid ability, by its id. */
  ability?: Partial<Record<string, number>>
  ali_id?: string
  ali_secret?: string
  ali_app_key?: string
  voice?: string
  volume?: number
  speech_rate?: number
  pitch_rate?: number
  bce_api_key?: string
  bce_secret_key?: string
}

/** `url` is a page link as JSON text. */
export interface TakeoutBanner {
  id: number
  title: string
  thumb: string
  video?: string
  url: string
  sort: number
  /** 1 on, 0 off. */ status: number
  /** 0 default, 1 album, 2 advertisement. */ types?: number
  merchant_id?: number
}
export interface TakeoutNavigator {
  id: number
  title: string
  thumb: string
  url: string
  sort: number
  /** 1 on, 0 off. */ status: number
  /** The client: 0 customer, 3 shop, 5 rider. */ types: number
}
export interface PayReceiver {
  id: number
  names: string
  types: 'MERCHANT_ID' | 'PERSONAL_OPENID'
  account: string
  uid?: number
  relation_type: string
}

export interface NotifyChannelConfig {
  id: number
  title: string
  /** 1 on, 2 off. */
  status: number
  types: number
  count: number
  blank: number
  template_id: string
  desc: string
  /** JSON text. */
  values: string
}
export interface NotifySetting {
  id: number
  title: string
  icon: string
  thumb: string
  types: number
  config_list: NotifyChannelConfig[]
}

export interface SuixingApplication {
  id?: string
  mno: string
  orgId: string
  /** "05" splitting payments, "02" onboarding with repeated information. */
  applyType: string
  remark?: string
  /** "00" pending, "01" approved, "02" refused, "03" withdrawn. */
  status?: string
  accountRatio?: string | number
  otherPics?: { picUrl: string }[]
  splitWhiteOrg?: boolean
  licenseNo?: string
  registerName?: string
  settleName?: string
  settleAccount?: string
  settleAccountType?: string
  operaCount?: string
  expirationDt?: string
  merchantType?: string
  /** Joined by commas. */
  applyReason?: string
  ylSingleAmt?: string
  splitAccounts?: { splitCycle: string; relationShip: string; scenes: string }[]
  agreementPic?: { picUrl: string }[]
  scenesPics?: { picUrl: string }[]
  assistPictureUrl?: string[]
  merchantInfo?: { businessLicRegName?: string }
}
export type SuixingApplyRow = SuixingApplication & { id: string; status: string; createTime?: string }
