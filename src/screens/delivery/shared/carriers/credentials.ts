/*
 * Describes the credentials each carrier needs and keeps a team's blocks in line with that
 * description. One table gives the fields, their controls and their starting values, and fieldsOf
 * narrows it to the back end that keeps the team. withCredentials fills the blocks from it, while
 * withTypedIds settles the types of a few ids for an update. Both return a new team and leave the
 * one passed in unchanged.
 */
import type { DeliveryTeam } from '@/api/DeliveryApi'

/**
 * Takes every DeliveryTeam key that ends in _values, so a new block there fails to compile until
 * credentialFields describes it.
 */
export type CarrierBlock = Extract<keyof DeliveryTeam, `${string}_values`>
export type Credentials = Record<string, string | number | boolean | null | undefined>
/** The two back ends that keep teams: the platform's own, and the aggregated delivery service. */
export type TeamKeeper = 'platform' | 'sv'

export interface CredentialField {
  name: string
  /** Without a label the field has no input: it is only kept and sent, or has a control of its own. */
  label?: string
  control?: 'text' | 'secret' | 'number' | 'switch' | 'serviceCode' | 'serverHost'
  /** Its value in a new block. */
  blank?: Credentials[string]
  tip?: string
  /** A value that this side makes up and enters at the carrier. */
  generated?: boolean
  /**
   * Left out, the field applies to both back ends.
   */
  only?: TeamKeeper
}

/**
 * Fixes the control and the blank value first, then takes the name and label. The extras are
 * spread last, so they can replace the blank, even with undefined.
 */
const field =
  (control: CredentialField['control'], blank?: CredentialField['blank']) =>
  (name: string, label: string, more?: Partial<CredentialField>): CredentialField => ({
    name,
    label,
    control,
    blank,
    ...more,
  })
const text = field('text', '')
const secret = field('secret', '')
const number = field('number', 0)
const yesOrNo = field('switch', 2)

const appId = text('app_id', 'AppID')
const appKey = text('app_key', 'AppKey')
const appSecret = secret('app_secret', 'AppSecret')
const serverHost = text('server_host', '服务器地址', { tip: '对方系统的接口地址，以 https:// 开头' })
/**
 * Its blank is undefined instead of an empty text: a new block has the key without a value until
 * withTypedIds turns it into ''.
 */
const laterShopId = text('shop_id', '商户ID', { blank: undefined })

/**
 * A name may stand twice in a block if each entry is for another keeper, as merchant_id does in
 * ele_values: a number for the platform, a text for sv.
 */
const credentialFields: Record<CarrierBlock, CredentialField[]> = {
  sf_values: [
    text('dev_id', '开发者ID', { blank: undefined }),
    secret('dev_key', '开发者密钥'),
    text('shop_id', '店铺ID'),
    text('shop_source', '订单来源', { only: 'platform' }),
  ],
  make_values: [
    appId,
    secret('token', 'Token', { generated: true, tip: '须与MK系统中填写的Token一致' }),
    serverHost,
    laterShopId,
    number('is_mod', '对接模式', { tip: '按MK系统的要求填写，默认为 0' }),
  ],
  ele_values: [
    appId,
    appSecret,
    number('merchant_id', '商户ID', { only: 'platform' }),
    text('merchant_id', '商户ID', { only: 'sv' }),
    text('auth_url', '授权地址', { only: 'sv' }),
  ],
  shansong_values: [
    appKey,
    appSecret,
    { ...laterShopId, only: 'platform' },
    text('store_id', '门店ID', { blank: null, only: 'platform' }),
    { name: 'city_name', blank: '' },
  ],
  uu_values: [appId, secret('app_key', 'AppKey'), text('open_id', 'OpenID')],
  dada_values: [
    appKey,
    appSecret,
    text('source_id', '商户编号'),
    text('origin_mark', '订单来源标识'),
    yesOrNo('is_send_address', '传发货地址', { only: 'platform' }),
  ],
  mt_values: [
    appKey,
    appSecret,
    text('shop_id', '门店ID'),
    text('shop_source', '订单来源'),
    field('serviceCode')('service_code', '配送服务'),
  ],
  zozadize_values: [appId, appSecret, serverHost],
  qx_values: [
    field('serverHost', '')('server_host', '服务器'),
    appId,
    appSecret,
    number('merchant_id', '商户ID'),
    yesOrNo('is_turn_hub', '经对方中转站'),
  ],
  gxd_values: [text('account_no', '账户编号'), appId, appSecret],
  kfw_values: [appId, appSecret],
  cc_values: [
    text('client_id', 'appKey'),
    secret('client_secret', 'secret'),
    number('sub_type', 'subType'),
    { name: 'shop_id', blank: '' },
    { name: 'mobile', blank: '', only: 'platform' },
    { name: 'password', blank: '', only: 'platform' },
  ],
}

/**
 * A field without a keeper takes the one asked for as its default and so always matches.
 */
export const fieldsOf = (block: CarrierBlock, keeper: TeamKeeper) =>
  credentialFields[block].filter(({ only = keeper }) => only === keeper)

/** The aggregated service doesn't hand orders on to itself. */
const blocksOf = (keeper: TeamKeeper) =>
  (Object.keys(credentialFields) as CarrierBlock[]).filter((block) => keeper === 'platform' || block !== 'qx_values')

/** A team travels with the blocks of all carriers, whatever its kind. */
export function withCredentials<Team extends Partial<DeliveryTeam>>(team: Team, keeper: TeamKeeper): Team {
  const blocks = blocksOf(keeper).map((block) => {
    const blanks = Object.fromEntries(fieldsOf(block, keeper).map(({ name, blank }) => [name, blank]))
    // Stored values win over blanks, even a stored null, and stored keys that the table doesn't
    // list are kept. A team without the block gets the blanks alone.
    return [block, { ...blanks, ...team[block] }]
  })
  const filled: Team = { ...team, ...Object.fromEntries(blocks) }
  // The blank covers only a missing key, so a stored 0 or null is turned into 2 here. The sv
  // service has no such field.
  if (keeper === 'platform') filled.dada_values!.is_send_address ||= 2
  // Derived afresh from shop_id on each call, so a stored isAuth never outlasts the shop it stood
  // for.
  filled.cc_values!.isAuth = !!filled.cc_values!.shop_id
  return filled
}

/** An update is refused when these ids come in another type. */
export function withTypedIds<Team extends Partial<DeliveryTeam>>(team: Team, keeper: TeamKeeper): Team {
  const typed = { ...team }
  // Nothing is converted: a value of the wrong type, or an empty one, is replaced by the given
  // empty value. With '' as the empty value, undefined and the number 12 both become '', while the
  // text 12 stays. The block is copied first, so the caller's team keeps its values.
  function demand(block: CarrierBlock, name: string, empty: '' | 0) {
    const values: Credentials = { ...team[block] }
    if (typeof values[name] !== typeof empty || !values[name]) values[name] = empty
    Object.assign(typed, { [block]: values })
  }
  demand('make_values', 'shop_id', '')
  // The demands below fit the platform's fields only. For sv, merchant_id in ele_values is a text,
  // and demanding a number would reset it to 0.
  if (keeper === 'sv') return typed
  demand('shansong_values', 'shop_id', '')
  demand('ele_values', 'merchant_id', 0)
  demand('qx_values', 'merchant_id', 0)
  return typed
}

/**
 * An array keeps this order, in which 100006 comes before 100000. An object keyed by these ids
 * would be walked in ascending order instead.
 */
export const MeituanServiceCode = [
  { id: 4002, title: '飞速达' },
  { id: 4011, title: '快速达' },
  { id: 4012, title: '及时达' },
  { id: 4013, title: '集中送' },
  { id: 4031, title: '跑腿-帮送' },
  { id: 100006, title: '及时达-新' },
  { id: 100001, title: '光速达-45' },
  { id: 100000, title: '光速达-40' },
  { id: 100002, title: '光速达-50' },
  { id: 100003, title: '光速达-55' },
  { id: 100004, title: '快速达-7590' },
  { id: 100005, title: '光速达-6090' },
]
