/*
 * Makes, opens, checks and packs the claimed red packets on top of the common steps in
 * `packetForm`. A form starts in `newClaimedPacket` or `loadedClaimedPacket`, is tested with
 * `packetChecks` or `expandingChecks`, and goes out through `claimedPacketBody`. The field
 * `values.share_types` holds a helper reward for one group of kinds and an expanding mode for the
 * other, so each group needs its own list of checks.
 */
import { ClientChannel } from '@/api/codes/channel'
import { ActivityType, ExpandingMode, HelperReward, LimitPeriod } from '@/api/codes/marketing'
import type { CodeTable } from '@/core/codeTable'
import { deepClone } from '@/core/tools'
import { checkAreas, chosenAreas, platformOnly, type ActivityCheck } from '../../form/activityTerms'
import {
  checkLimit,
  fixedAmount,
  loadedPacket,
  newPacket,
  randomAmount,
  withLimit,
  withThreshold,
  type PacketForm,
} from './packetForm'
import { expandingStyle, pageImageOf, pageStyle, plainStyle } from './packetStyles'

// The packets that users claim on a page of their own: plain, first-order, shared and expanding.

export const chosenGoods = 2
/** WeChat's official account and mini-program, which agents and shops can't leave out of a shared packet. */
export const sharingChannels = [ClientChannel.wechatAccount, ClientChannel.wechatMiniProgram]

const shareRules = [
  '1、领取红包方法：用户点击立即分享按钮，将链接复制给好友，好友点击链接并登录，进入该页面后即为助力1次，当助力人数满足要求时，即可获得该红包。',
  '2、助力规则：① 同一个红包每个用户只能为他人助力1次。② 帮他人助力将会获得奖励红包',
  '3、奖品获取及使用规则：所有红包仅可用于购买商品，不可提现',
  '4、红包查看路径：我的 > 卡券',
].join('\n')

export const shareModes: CodeTable = {
  [HelperReward.none]: { title: '助力者无奖励' },
  [HelperReward.atOnce]: { title: '助力即得红包' },
  [HelperReward.whenDone]: { title: '助力完成后得红包' },
}
export const expandingModes: CodeTable = {
  [ExpandingMode.atOnce]: { title: '分享即膨胀' },
  [ExpandingMode.randomAmount]: { title: '助力随机膨胀' },
  [ExpandingMode.fixedAmount]: { title: '助力固定膨胀' },
}
/**
 * Meaningful only where `share_types` is a helper reward. An expanding packet may hold the same
 * number as a mode, so `expandingChecks` leaves this test out.
 */
export const needsBoostPacket = ({ values }: PacketForm) =>
  values.share_types === HelperReward.atOnce || values.share_types === HelperReward.whenDone
export const needsBoostFee = ({ values }: PacketForm) => values.share_types === ExpandingMode.fixedAmount

/**
 * Later spreads win: the page style lies over the plain one, and for an expanding packet its own
 * style over both.
 */
export const newClaimedPacket = (types: number): PacketForm => ({
  ...newPacket(types, {
    ...plainStyle,
    ...pageStyle,
    ...(types === ActivityType.expandingPacket && expandingStyle),
    page_bg_img: pageImageOf(types),
    share_types: HelperReward.none,
    random_math: 0,
  }),
  desc: types === ActivityType.sharedPacket ? shareRules : '',
  limit_num: 1000,
  limit_type: LimitPeriod.none,
  channel: [],
})

/**
 * Channels that were chosen keep their place, and the set prevents a second entry for one that is
 * already there.
 */
export const withSharingChannels = (form: PacketForm): PacketForm => ({
  ...form,
  channel: [...new Set([...(form.channel ?? []), ...sharingChannels])],
})

interface Opening {
  /** The kind in the address, whose picture a packet without one gets. */
  linkedType?: number
  /** A packet that was made inside an area counts as one for chosen areas. */
  showsOwnArea: boolean
}
/**
 * Only falsy fields are filled, so a packet's own page picture stays. With `showsOwnArea`, an
 * `area_id` overrides the stored `select`.
 */
export function loadedClaimedPacket(stored: PacketForm, { linkedType, showsOwnArea }: Opening): PacketForm {
  const form = loadedPacket(stored, { hasPage: true })
  form.values.random_math ||= 0
  form.values.page_bg_img ||= pageImageOf(linkedType)
  if (showsOwnArea && form.area_id) form.select = chosenAreas
  return form
}

/**
 * What is switched off goes out as 0, whatever its field still holds: a count of 3 without a kind
 * of limit is sent as 0.
 */
export const claimedPacketBody = (form: PacketForm): PacketForm => withThreshold(withLimit(form))

type Check = ActivityCheck<PacketForm>
/**
 * Makes a check from a test of failure: it gives `false` when the form passes, else the message
 * with the path of its field.
 */
const check =
  (field: string, message: string, fails: (form: PacketForm) => boolean): Check =>
  (form) =>
    fails(form) && { message, field }

/**
 * `checkLimit` gives a bare message, so the field is added here.
 */
const limit: Check = (form) => {
  const message = checkLimit(form)
  return message && { message, field: 'limit_times' }
}
/**
 * Asked of fixed amounts only; an empty text and 0 both count as missing.
 */
const amount = check(
  'values.fixed_money',
  '请输入红包金额',
  ({ values }) => values.red_money_types === fixedAmount && !Number(values.fixed_money),
)
const boostPacket = check(
  'values.boost_red_id',
  '请选择助力红包',
  (form) => needsBoostPacket(form) && !form.values.boost_red_id,
)
const boostFee = check(
  'values.boost_fee',
  '请输入助力金额',
  (form) => needsBoostFee(form) && !Number(form.values.boost_fee),
)
/**
 * Shared by both lists, in this order: claiming period, period of use, stock.
 */
const timesAndStock = [
  check('end_at', '请选择领取时间', (form) => !form.start_at || !form.end_at),
  check('use_end_at', '请选择使用时间', (form) => !form.use_start_at || !form.use_end_at),
  check('limit_num', '请输入发放个数', (form) => !form.limit_num),
]
/**
 * A missing bound counts as 0. Equal bounds pass, so 3 to 3 is accepted and 5 to 3 is not.
 */
const randomBounds = check(
  'values.random_max_money',
  '您的最低金额大于最高金额',
  ({ values }) =>
    values.red_money_types === randomAmount &&
    Number(values.random_max_money ?? 0) < Number(values.random_min_money ?? 0),
)
/**
 * Tests the kind itself, because `packetChecks` also serves packets that need no sharers.
 */
const sharers = check(
  'values.share_num',
  '请输入分享人数',
  (form) => form.types === ActivityType.sharedPacket && !form.values.share_num,
)

/**
 * The order matters where the first failure is the one shown: a packet lacking both amount and
 * claiming period is reported for the amount.
 */
export const packetChecks: Check[] = [limit, amount, boostPacket, ...timesAndStock, randomBounds, sharers, checkAreas]
export const expandingChecks: Check[] = [limit, amount, boostFee, ...timesAndStock, randomBounds, checkAreas]

/** A preset may be applied in another area or shop: it takes along neither the owner's area and goods nor the counts. */
export function toPacketPreset(form: PacketForm): PacketForm {
  // The fields are deleted from a copy, so the form being edited keeps them.
  const preset = deepClone(form)
  for (const field of ['area_id', 'area', 'goods_types', 'limit_num_now', 'use_num'] as const) delete preset[field]
  delete preset.values.goods_list
  // Here the packet's own area was the only one. With `area_id` gone, a preset for chosen areas
  // would have none, so it changes to `platformOnly`.
  if (form.area_id && !form.area_ids?.length && form.select === chosenAreas) preset.select = platformOnly
  return preset
}
