/*
 * Gives the console one typed function for each backend call on takeout and platform settings:
 * client apps, payments, withdrawals, banners, notices and Suixing applications. A read names its
 * answer as a type argument and sends its filter as `params`; a write sends its body as `data`,
 * with PUT for settings that exist and POST or DELETE for records that come and go. Nothing is
 * kept or checked here, so callers hold what they read and pass it back to the matching update.
 * The type arguments are promises to the compiler and test nothing at run time. Suixing calls go
 * through `relay` instead of `request`.
 */
import { relay, request, type ItemResult, type ListResult, type Money } from '@/core/request'
import type {
  AiConfig,
  AlipayAppConfig,
  AlipayVersion,
  AudioConfig,
  BoxConfig,
  ClientAppConfig,
  DistributorWithdrawConfig,
  H5ClientConfig,
  MagConfig,
  MiniProgramConfig,
  NotifySetting,
  OfficialAccountConfig,
  PaymentConfig,
  PaymentMethodGroup,
  PayReceiver,
  PushConfig,
  RechargeConfig,
  ShareConfig,
  SuixingApplication,
  SuixingApplyRow,
  TakeoutBanner,
  TakeoutBaseConfig,
  TakeoutNavigator,
  TakeoutWithdrawConfig,
  WebviewConfig,
  WxWorkConfig,
} from './records/takeoutSettings'

/** Which client app: 1 customers, 2 shops, 3 riders. */
interface Client {
  /**
   * Sent as a query parameter on a read, and in the body beside `item` on a write.
   */
  types: number
}

export const fetchTakeoutBaseConfig = () => request<ItemResult<TakeoutBaseConfig>>({ url: 'takeout/baseConfig' })
/** The same record where only its documents are wanted, as defaults: a failure shows no notice. */
export const fetchTakeoutAgreements = () =>
  request<ItemResult<TakeoutBaseConfig>>({ url: 'takeout/baseConfig', quiet: true })
/**
 * The parameter is the whole record, not a `Partial`, so a form that shows a few fields still has
 * to pass on the others it read. It goes out bare, without an `item` around it.
 */
export const updateTakeoutBaseConfig = (config: TakeoutBaseConfig) =>
  request({ url: 'takeout/baseConfig', method: 'PUT', data: config })
export const fetchTakeoutShareConfig = () => request<ItemResult<ShareConfig>>({ url: 'takeout/shareConfig' })
export const updateTakeoutShareConfig = (config: ShareConfig) =>
  request({ url: 'takeout/shareConfig', method: 'PUT', data: config })
export const fetchTakeoutAudioConfig = () => request<ItemResult<AudioConfig>>({ url: 'takeout/audioConfig' })
export const updateTakeoutAudioConfig = (config: AudioConfig) =>
  request({ url: 'takeout/audioConfig', method: 'PUT', data: config })
export const fetchTakeoutPushConfig = (query: Client) =>
  request<ItemResult<PushConfig>>({ url: 'takeout/pushConfig', params: query })
/**
 * `types` stands beside `item`, not in it. Pass the number used for the read: settings read with
 * `types: 3` go back as `{ types: 3, item }`. With another number the compiler is just as content,
 * and the settings would be sent for another app.
 */
export const updateTakeoutPushConfig = (config: Client & { item: PushConfig }) =>
  request({ url: 'takeout/pushConfig', method: 'PUT', data: config })
export const fetchTakeoutAppConfig = (query: Client) =>
  request<ItemResult<ClientAppConfig>>({ url: 'takeout/appConfig', params: query })
export const updateTakeoutAppConfig = (config: Client & { item: ClientAppConfig }) =>
  request({ url: 'takeout/appConfig', method: 'PUT', data: config })

export const fetchTakeoutH5Base = () => request<ItemResult<H5ClientConfig>>({ url: 'config/takeoutH5Base' })
export const updateTakeoutH5Base = (config: H5ClientConfig) =>
  request({ url: 'config/takeoutH5Base', method: 'PUT', data: config })
export const fetchTakeoutWxUserBase = () =>
  request<ItemResult<OfficialAccountConfig>>({ url: 'config/takeoutWxUserBase' })
export const updateTakeoutWxUserBase = (config: OfficialAccountConfig) =>
  request({ url: 'config/takeoutWxUserBase', method: 'PUT', data: config })
/**
 * The mini-programs for users, merchants and delivery share one type and differ only in their URL.
 * The compiler therefore can't tell when a record read from one is handed to the update of
 * another.
 */
export const fetchTakeoutMpWxUserBase = () =>
  request<ItemResult<MiniProgramConfig>>({ url: 'config/takeoutMpWxUserBase' })
export const updateTakeoutMpWxUserBase = (config: MiniProgramConfig) =>
  request({ url: 'config/takeoutMpWxUserBase', method: 'PUT', data: config })
export const fetchTakeoutMpWxMerchantBase = () =>
  request<ItemResult<MiniProgramConfig>>({ url: 'config/takeoutMpWxMerchantBase' })
export const updateTakeoutMpWxMerchantBase = (config: MiniProgramConfig) =>
  request({ url: 'config/takeoutMpWxMerchantBase', method: 'PUT', data: config })
export const fetchTakeoutMpWxDeliveryBase = () =>
  request<ItemResult<MiniProgramConfig>>({ url: 'config/takeoutMpWxDeliveryBase' })
export const updateTakeoutMpWxDeliveryBase = (config: MiniProgramConfig) =>
  request({ url: 'config/takeoutMpWxDeliveryBase', method: 'PUT', data: config })
/**
 * `ali_app_version` comes beside the record, not within it, so it stays out of the body when only
 * the record is handed to the update.
 */
export const fetchTakeoutMpAliUserBase = () =>
  request<ItemResult<AlipayAppConfig> & { ali_app_version?: AlipayVersion[] }>({ url: 'config/takeoutMpAliUserBase' })
/**
 * Here the body is `{ item: config }`, while the WeChat updates above send the record bare. The
 * wrapping differs from one endpoint to the next, so look at the parameter type before copying a
 * call.
 */
export const updateTakeoutMpAliUserBase = (config: { item: AlipayAppConfig }) =>
  request({ url: 'config/takeoutMpAliUserBase', method: 'PUT', data: config })
export const fetchTakeoutMpAliOpenBase = () =>
  request<ItemResult<AlipayAppConfig>>({ url: 'config/takeoutMpAliOpenBase' })
export const updateTakeoutMpAliOpenBase = (config: { item: AlipayAppConfig }) =>
  request({ url: 'config/takeoutMpAliOpenBase', method: 'PUT', data: config })
export const fetchTakeoutMagUserBase = () => request<ItemResult<MagConfig>>({ url: 'config/takeoutMagUserBase' })
export const updateTakeoutMagUserBase = (config: { item: MagConfig }) =>
  request({ url: 'config/takeoutMagUserBase', method: 'PUT', data: config })
export const fetchQqConfig = () => request<ItemResult<MiniProgramConfig>>({ url: 'config/qqConfig' })
export const updateQqConfig = (config: MiniProgramConfig) =>
  request({ url: 'config/qqConfig', method: 'PUT', data: config })
/**
 * No `ItemResult` here: the settings lie at the top level of the answer, mixed with the version
 * lists.
 */
export const fetchWebviewConfig = () =>
  request<WebviewConfig & { ali_app_version?: AlipayVersion[]; tt_app_version?: { version: string }[] }>({
    url: 'config/webviewConfig',
  })
/**
 * A variable holding the whole answer of `fetchWebviewConfig` also fits this parameter, since
 * excess fields are refused only in object literals. The version lists would then be sent along,
 * unless the caller picks out the settings first.
 */
export const updateWebviewConfig = (config: WebviewConfig) =>
  request({ url: 'config/webviewConfig', method: 'PUT', data: config })

/**
 * `types` is a string here, unlike the number in `Client`, and can't be left out.
 */
export const fetchPaymentConfig = (query: { types: string }) =>
  request<ItemResult<PaymentConfig>>({ url: 'config/paymentConfig', params: query })
export const updatePaymentConfig = (config: PaymentConfig) =>
  request({ url: 'config/paymentConfig', method: 'PUT', data: config })
/**
 * Read as groups, but saved by `updatePaymentConfigList` as one flat `items` array, so the caller
 * has to flatten the groups first.
 */
export const fetchPaymentConfigList = () => request<ListResult<PaymentMethodGroup>>({ url: 'config/paymentConfigList' })
/** Of each way to pay only its id and status. */
export const updatePaymentConfigList = (switches: { items: { id: number; status: number }[] }) =>
  request({ url: 'config/paymentConfigList', method: 'PUT', data: switches })
export const fetchTakeoutWithdrawConfig = () =>
  request<ItemResult<TakeoutWithdrawConfig>>({ url: 'config/takeoutWithdraw' })
export const updateTakeoutWithdrawConfig = (config: { item: TakeoutWithdrawConfig }) =>
  request({ url: 'config/takeoutWithdraw', method: 'PUT', data: config })
export const fetchDistributorWithdrawConfig = () =>
  request<ItemResult<DistributorWithdrawConfig>>({ url: 'config/distributorWithdraw' })
export const updateDistributorWithdrawConfig = (config: { item: DistributorWithdrawConfig }) =>
  request({ url: 'config/distributorWithdraw', method: 'PUT', data: config })
export const fetchRechargeConfig = () => request<ItemResult<RechargeConfig>>({ url: 'config/recharge' })
export const updateRechargeConfig = (config: { item: RechargeConfig }) =>
  request({ url: 'config/recharge', method: 'PUT', data: config })
export const fetchBoxConfig = () => request<ItemResult<BoxConfig>>({ url: 'config/box' })
export const updateBoxConfig = (config: { item: BoxConfig }) =>
  request({ url: 'config/box', method: 'PUT', data: config })
/**
 * Read and saved bare again, as is the AI record below, unlike the wrapped withdrawal, recharge
 * and box settings above.
 */
export const fetchWxWorkBase = () => request<ItemResult<WxWorkConfig>>({ url: 'config/wxWorkBase' })
export const updateWxWorkBase = (config: WxWorkConfig) =>
  request({ url: 'config/wxWorkBase', method: 'PUT', data: config })
export const fetchAiConfig = () => request<ItemResult<AiConfig>>({ url: 'config/ai' })
export const updateAiConfig = (config: AiConfig) => request({ url: 'config/ai', method: 'PUT', data: config })
/** An MP3 in Base64. */
export const createAiVoice = (voice: Omit<AiConfig, 'bce_api_key' | 'bce_secret_key'> & { text: string }) =>
  request<{ voice?: string }>({ url: 'config/aiVoice', method: 'POST', data: voice })

/** The menu is JSON text both ways. */
export const fetchWxMenu = () => request<{ info?: string }>({ url: 'config/wxMenu' })
/**
 * `info` has to be a string already: run the menu through `JSON.stringify` before the call, and
 * parse what `fetchWxMenu` gives, where `info` may be absent.
 */
export const createWxMenu = (menu: { info: string }) => request({ url: 'config/wxMenu', method: 'POST', data: menu })
/**
 * Quiet, so a caller for whom a failure matters has to tell the user itself. `ext` can be missing
 * from a good answer too.
 */
export const fetchMpPlugin = (query: { wx_app_id: string }) =>
  request<{ ext?: object }>({ url: 'config/mpPlugin', params: query, quiet: true })
/**
 * One endpoint serves all steps, and `handle_type` picks the step. Only that and the token are
 * required by the type: an 'upload' without `app_version` compiles, so each caller must see to the
 * fields its step needs.
 */
export const handleAliApp = (step: {
  handle_type:
    'upload' | 'online' | 'cancel' | 'auditCancel' | 'apply' | 'experienceCreate' | 'experienceCancel' | 'delete'
  ali_app_id?: string
  ali_app_token: string
  app_version?: string
  /**
   * A string, as is `auto_online`: a boolean from a switch has to be converted first.
   */
  speed_up?: string
  memo?: string
  version_desc?: string
  test_account?: string
  test_password?: string
  auto_online?: string
  screen_shot?: string[]
}) => request({ url: 'config/aliAppHandle', method: 'POST', data: step })
/**
 * Both steps share one answer type, which is why `host_names` is optional there. Nor does the type
 * tie `host_names` or `audit_note` to either step.
 */
export const handleTtApp = (step: {
  handle_type: 'auditHosts' | 'audit'
  tt_app_id: string
  host_names?: string[]
  audit_note?: string
}) => request<{ host_names?: string[] }>({ url: 'config/ttAppHandle', method: 'POST', data: step })
/**
 * `handle_type` is taken out of the argument so that its default can fill in, then put back after
 * the spread. `{ ks_app_id: 'k1', version_desc: 'new' }` is sent with `handle_type: 'audit'`
 * added, and an explicit `undefined` becomes 'audit' too.
 */
export const handleKsApp = ({
  handle_type = 'audit',
  ...step
}: {
  handle_type?: 'audit'
  ks_app_id: string
  version_desc: string
}) => request({ url: 'config/ksAppHandle', method: 'POST', data: { ...step, handle_type } })

export const fetchTakeoutBanner = (query?: { types: number }) =>
  request<ListResult<TakeoutBanner>>({ url: 'takeout/banner', params: query })
/**
 * Takes a `Partial` because a new banner has no id yet; the id comes back in the answer.
 * `updateTakeoutBanner` wants the full record. Navigator entries work the same way.
 */
export const createTakeoutBanner = (banner: Partial<TakeoutBanner>) =>
  request<{ id: number }>({ url: 'takeout/banner', method: 'POST', data: banner })
export const updateTakeoutBanner = (banner: TakeoutBanner) =>
  request({ url: 'takeout/banner', method: 'PUT', data: banner })
/**
 * The id travels in the body of the DELETE, not in the URL or the query.
 */
export const removeTakeoutBanner = (banner: { id: number }) =>
  request({ url: 'takeout/banner', method: 'DELETE', data: banner })
export const fetchTakeoutNavigator = () => request<ListResult<TakeoutNavigator>>({ url: 'takeout/navigator' })
export const createTakeoutNavigator = (entry: Partial<TakeoutNavigator>) =>
  request<{ id: number }>({ url: 'takeout/navigator', method: 'POST', data: entry })
export const updateTakeoutNavigator = (entry: TakeoutNavigator) =>
  request({ url: 'takeout/navigator', method: 'PUT', data: entry })
export const removeTakeoutNavigator = (entry: { id: number }) =>
  request({ url: 'takeout/navigator', method: 'DELETE', data: entry })

/**
 * The list has a URL of its own; adding and removing go to `config/receiver`. There is no update
 * among these calls.
 */
export const fetchReceiversList = () => request<ListResult<PayReceiver>>({ url: 'config/receiversList' })
export const createReceiver = (receiver: PayReceiver) =>
  request<{ id: number }>({ url: 'config/receiver', method: 'POST', data: receiver })
export const removeReceiver = (receiver: { id: number }) =>
  request({ url: 'config/receiver', method: 'DELETE', data: receiver })
/** The basic account, or the one for operations or fees. */
export const fetchPlatformMch = (query?: { account_type: 'OPERATION' | 'FEES' }) =>
  request<ItemResult<{ available_amount: Money }>>({ url: 'admin/platformMch', params: query })
/** `pay_type` 6 for accounts at Douyin and Kuaishou. */
export const fetchSubMch = (query: { mch_id: string; pay_type?: 6 }) =>
  request<ItemResult<{ available_amount: Money }>>({ url: 'admin/subMch', params: query })
/**
 * The body holds the amount alone, with no `mch_id` or `account_type`, so the choice made for
 * `fetchPlatformMch` or `fetchSubMch` does not carry over.
 */
export const withdrawMch = (wish: { balance: number }) =>
  request({ url: 'admin/withdrawMch', method: 'POST', data: wish })
/** The ways by which somebody can draw money, 1 where open. */
export const fetchCheckWithdrawConfig = (query: { types: number }) =>
  request<{ aliPay?: number; weChat?: number; bank?: number; tiktok?: number; pay_type?: number }>({
    url: 'config/checkWithdraw',
    params: query,
  })

/** Who is told: 0 the platform, 1 members, 2 shops, 3 riders. */
export const fetchTakeoutNotifyList = (query: { channel: number }) =>
  request<ListResult<NotifySetting>>({ url: 'takeout/notifyList', params: query })
export const fetchTakeoutNotify = (query: { notify_id: number }) =>
  request<ItemResult<NotifySetting>>({ url: 'takeout/notify', params: query })
/**
 * No `notify_id` goes beside `item`, so pass the setting as it was read, with whatever identifies
 * it left in place.
 */
export const updateTakeoutNotify = (setting: { item: NotifySetting }) =>
  request({ url: 'takeout/notify', method: 'PUT', data: setting })

/**
 * Sends each Suixing call to the one URL `config/suixing` and names the real operation in `path`.
 * `fields` is any object, so the checking of types rests on the exported functions below. `Answer`
 * is the bare result, without `ItemResult`, and is `void` unless a caller names it.
 */
const suixing = <Answer = void>(path: string, fields: object) => relay<Answer>('config/suixing', 'POST', path, fields)

export const fetchSuixingApplyList = (query: {
  pageNum: number
  pageSize: number
  orgId?: string
  orgQueryType?: '00'
  applyType: string
  type?: string
  params?: string
}) => suixing<{ list?: SuixingApplyRow[]; total?: number }>('/applyInfo/list', query)
/**
 * Gives the same type that `createSuixingApply` takes, so an application that was read can fill
 * the form for a new one.
 */
export const fetchSuixingApplyDetail = (query: { id: string }) =>
  suixing<SuixingApplication>('/applyInfo/detail', query)
/**
 * Its answer is `void`: no id comes back, and the new application has to be looked up through
 * `fetchSuixingApplyList`.
 */
export const createSuixingApply = (application: SuixingApplication) => suixing('/applyInfo/create', application)
/**
 * Answers with the type of an application's `merchantInfo`, so the result fits that field of the
 * application being filled in.
 */
export const checkSuixingMno = (query: { mno: string; applyType: string; type: 'add' }) =>
  suixing<SuixingApplication['merchantInfo']>('/applyInfo/checkMno', query)
