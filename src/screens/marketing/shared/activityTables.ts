/*
 * Turns the codes and terms of activities into the words and tags that lists show. `activityTypes`
 * is the centre: `typeTagOf` takes title and colour from it, `subsidyText` the unit and whether
 * there are tiers. The state is worked out from the stored status and a `now` that the caller
 * passes in, and the schedule texts look at a switch before they look at the list it governs.
 */
import type { Activity, ActivityTerms } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { ActivityStatus, ActivityType, Crowd, PacketAmountKind } from '@/api/codes/marketing'
import { OrderType } from '@/api/codes/order'
import { weekdays } from '@/components/periods/periods'
import { codeEntry, codeTitle, type CodeEntry, type CodeTable } from '@/core/codeTable'
import { parseTime } from '@/core/time'

export interface ActivityKind extends CodeEntry {
  /**
   * Decides how a plain subsidy number is read: 2.5 is an amount of money for some kinds and a
   * percentage for others.
   */
  subsidyUnit: '元' | '%'
  /** Each tier has subsidies of its own; the activity has none. */
  tiered?: true
}

/** Lucky draws (16) have a list of their own and no entry here. */
export const activityTypes: CodeTable<ActivityKind> = {
  [ActivityType.shopNewUser]: { title: '新用户活动', type: 'primary', subsidyUnit: '元' },
  [ActivityType.fullReduction]: { title: '满减活动', type: 'success', subsidyUnit: '元', tiered: true },
  [ActivityType.bargainGoods]: { title: '折扣活动', type: 'primary', subsidyUnit: '%' },
  [ActivityType.redPacket]: { title: '普通红包', type: 'danger', subsidyUnit: '%' },
  [ActivityType.firstOrderPacket]: { title: '首单红包', type: 'danger', subsidyUnit: '%' },
  [ActivityType.returnedPacket]: { title: '下单返红包', type: 'danger', subsidyUnit: '%' },
  [ActivityType.sharedPacket]: { title: '分享红包', type: 'danger', subsidyUnit: '%' },
  [ActivityType.signIn]: { title: '签到活动', type: 'success', subsidyUnit: '%' },
  [ActivityType.platformNewUser]: { title: '平台新用户', type: 'danger', subsidyUnit: '元' },
  [ActivityType.memberPacket]: { title: '会员红包', type: 'danger', subsidyUnit: '%' },
  [ActivityType.memberDeliveryPacket]: { title: '会员配送红包', type: 'danger', subsidyUnit: '%' },
  [ActivityType.memberUpgradePacket]: { title: '会员升级红包', type: 'danger', subsidyUnit: '%' },
  [ActivityType.deliveryReduction]: { title: '配送费减免', type: 'danger', subsidyUnit: '元', tiered: true },
  [ActivityType.fullPresent]: { title: '满赠活动', type: 'danger', subsidyUnit: '%', tiered: true },
  [ActivityType.expandingPacket]: { title: '膨胀红包', type: 'primary', subsidyUnit: '%' },
  [ActivityType.pointCard]: { title: '集点卡', type: 'warning', subsidyUnit: '%' },
  [ActivityType.scoreExchange]: { title: '积分抵现', type: 'primary', subsidyUnit: '%' },
}
/** Lists show how many were claimed and used. */
export const claimedTypes = [
  ActivityType.redPacket,
  ActivityType.firstOrderPacket,
  ActivityType.returnedPacket,
  ActivityType.sharedPacket,
  ActivityType.signIn,
  ActivityType.memberPacket,
  ActivityType.memberDeliveryPacket,
  ActivityType.memberUpgradePacket,
]
/** Can be issued to users while running. */
export const issuableTypes = [
  ActivityType.redPacket,
  ActivityType.firstOrderPacket,
  ActivityType.returnedPacket,
  ActivityType.memberPacket,
  ActivityType.memberDeliveryPacket,
]
export const superMemberTypes = [
  ActivityType.memberPacket,
  ActivityType.memberDeliveryPacket,
  ActivityType.memberUpgradePacket,
  ActivityType.expandingPacket,
]

/** An activity's kind as lists tag it. */
export function typeTagOf({ types, distributor_uid, red_activity }: Partial<Activity>): CodeEntry | undefined {
  // Checked first, so a distributor's packet gets this tag whatever its kind; an id of 0 counts as
  // none.
  if (distributor_uid) return { title: '推广员红包', type: 'info' }
  const entry = codeEntry(activityTypes, types)
  // Other kinds may carry random amounts too, but their titles stay as they are: a random
  // first-order packet still reads 首单红包.
  const isRandom = types === ActivityType.redPacket && red_activity?.red_money_types === PacketAmountKind.random
  // Builds a new object, so the shared table entry isn't altered by the prefix. A kind without an
  // entry gives undefined, and lists then have no tag to show.
  return entry && { title: `${isRandom ? '随机' : ''}${entry.title}`, type: entry.type }
}

/**
 * `payer` names the field to read, so one function serves both the platform's and the agent's
 * column.
 */
export function subsidyText(activity: Partial<Activity>, payer: 'platform_subsidy' | 'agent_subsidy'): string {
  const entry = codeEntry(activityTypes, activity.types)
  // For tiered kinds the activity's own number is ignored. Otherwise a missing subsidy reads as 0
  // and an unknown kind as a percentage: kind 9 with 2.5 gives 2.5元, kind 4 without a subsidy
  // gives 0%.
  return entry?.tiered ? '阶梯型补贴' : `${activity[payer] || 0}${entry?.subsidyUnit ?? '%'}`
}

export const activityStatuses: CodeTable = {
  [ActivityStatus.running]: { title: '进行中', type: 'success' },
  [ActivityStatus.ended]: { title: '已结束', type: 'danger' },
  [ActivityStatus.revoked]: { title: '已撤销', type: 'warning' },
}

/** The state with the end time taken into account. `now` is in Unix seconds. */
export function activityStatus({ status, end_at }: { status?: number; end_at?: number }, now: number): number {
  // These two are final and are returned before the end time is looked at, so a revoked activity
  // doesn't turn into an ended one once its time is over.
  if (status === ActivityStatus.ended || status === ActivityStatus.revoked) return status
  // A stored state may still say running after the end has passed, hence the comparison. It is
  // strict: at `now` 100 an end of 99 has ended and 100 has not. Without an end time the activity
  // keeps running.
  return end_at !== undefined && end_at < now ? ActivityStatus.ended : ActivityStatus.running
}

/** As lists word them; `editorCrowds` has the editors' words. */
export const crowds: CodeTable = {
  0: { title: '-', type: 'info' },
  [Crowd.everybody]: { title: '全部用户', type: 'primary' },
  [Crowd.shopMembers]: { title: '店铺会员', type: 'success' },
  [Crowd.platformMembers]: { title: '平台会员', type: 'danger' },
  [Crowd.shopNewcomers]: { title: '店铺新客', type: 'warning' },
  [Crowd.platformFirstOrder]: { title: '平台首单', type: 'danger' },
  [Crowd.wxWorkUsers]: { title: '企微用户', type: 'warning' },
  [Crowd.fanGroups]: { title: '群友价', type: 'warning' },
  [Crowd.students]: { title: '学生专享', type: 'success' },
  [Crowd.tapped]: { title: '碰一下', type: 'success' },
  [Crowd.memberGroups]: { title: '会员组', type: 'success' },
}

export const activityScenes: CodeTable = {
  [OrderType.takeout]: { title: '外卖' },
  [OrderType.pickup]: { title: '自取' },
  [OrderType.inStore]: { title: '店内' },
  [OrderType.facePay]: { title: '当面付' },
  [OrderType.combo]: { title: '套餐' },
}

/**
 * All terms are optional here, so a row that lacks some can still be worded.
 */
type Schedule = Partial<ActivityTerms>

/**
 * One missing side becomes a dash within the range, as in "2027/01/01 ~ -"; with both missing
 * there is a single dash. A time of 0 counts as missing.
 */
export const dateRangeText = ({ start_at, end_at }: Schedule) =>
  start_at || end_at
    ? [start_at, end_at].map((moment) => (moment ? parseTime(moment, '{y}/{m}/{d}') : '-')).join(' ~ ')
    : '-'

/**
 * A `week_list` left over from earlier has no effect while the switch is off. Switched on without
 * a list, the result is empty, not the whole week.
 */
export const weekdayTexts = ({ is_week, week_list }: Schedule) =>
  is_week === Flag.on ? (week_list ?? []).map((day) => codeTitle(weekdays, day)) : ['整周']

/**
 * Periods are printed as stored, so one past midnight reads "22:00 - 02:00".
 */
export const periodTexts = ({ is_period, period_at }: Schedule) =>
  is_period === Flag.on ? (period_at ?? []).map(({ s, e }) => `${s} - ${e}`) : ['全天']

/** `areaTitle` is the area that the list is filtered by. */
export const areaRangeText = ({ is_all }: Schedule, areaTitle?: string) =>
  is_all === Flag.on ? '全平台' : areaTitle || '当前区域'
