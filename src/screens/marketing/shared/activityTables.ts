import type { Activity, ActivityTerms } from '@/api/MarketingApi'
import { weekdays } from '@/components/periods/periods'
import { codeEntry, codeTitle, type CodeEntry, type CodeTable } from '@/core/codeTable'
import { parseTime } from '@/core/time'

export interface ActivityType extends CodeEntry {
  subsidyUnit: '元' | '%'
  /** Each tier has subsidies of its own; the activity has none. */
  tiered?: true
}

/** Lucky draws (16) have a list of their own and no entry here. */
export const activityTypes: CodeTable<ActivityType> = {
  1: { title: '新用户活动', type: 'primary', subsidyUnit: '元' },
  2: { title: '满减活动', type: 'success', subsidyUnit: '元', tiered: true },
  3: { title: '折扣活动', type: 'primary', subsidyUnit: '%' },
  4: { title: '普通红包', type: 'danger', subsidyUnit: '%' },
  5: { title: '首单红包', type: 'danger', subsidyUnit: '%' },
  6: { title: '下单返红包', type: 'danger', subsidyUnit: '%' },
  7: { title: '分享红包', type: 'danger', subsidyUnit: '%' },
  8: { title: '签到活动', type: 'success', subsidyUnit: '%' },
  9: { title: '平台新用户', type: 'danger', subsidyUnit: '元' },
  10: { title: '会员红包', type: 'danger', subsidyUnit: '%' },
  11: { title: '会员配送红包', type: 'danger', subsidyUnit: '%' },
  12: { title: '会员升级红包', type: 'danger', subsidyUnit: '%' },
  13: { title: '配送费减免', type: 'danger', subsidyUnit: '元', tiered: true },
  14: { title: '满赠活动', type: 'danger', subsidyUnit: '%', tiered: true },
  15: { title: '膨胀红包', type: 'primary', subsidyUnit: '%' },
  17: { title: '集点卡', type: 'warning', subsidyUnit: '%' },
  18: { title: '积分抵现', type: 'primary', subsidyUnit: '%' },
}
export const shopNewUserType = 1
export const fullReductionType = 2
export const goodsActivityType = 3
export const redPacketType = 4
export const platformNewUserType = 9
export const deliveryReductionType = 13
export const fullPresentType = 14
export const luckyDrawType = 16
export const pointCardType = 17
/** Lists show how many were claimed and used. */
export const claimedTypes = [4, 5, 6, 7, 8, 10, 11, 12]
/** Can be issued to users while running. */
export const issuableTypes = [4, 5, 6, 10, 11]
export const superMemberTypes = [10, 11, 12, 15]

const randomAmount = 2

/** An activity's kind as lists tag it. */
export function typeTagOf({ types, distributor_uid, red_activity }: Partial<Activity>): CodeEntry | undefined {
  if (distributor_uid) return { title: '推广员红包', type: 'info' }
  const entry = codeEntry(activityTypes, types)
  const isRandom = types === redPacketType && red_activity?.red_money_types === randomAmount
  return entry && { title: `${isRandom ? '随机' : ''}${entry.title}`, type: entry.type }
}

export function subsidyText(activity: Partial<Activity>, payer: 'platform_subsidy' | 'agent_subsidy'): string {
  const entry = codeEntry(activityTypes, activity.types)
  return entry?.tiered ? '阶梯型补贴' : `${activity[payer] || 0}${entry?.subsidyUnit ?? '%'}`
}

export const running = 1
export const ended = 2
export const revoked = 3
export const activityStatuses: CodeTable = {
  [running]: { title: '进行中', type: 'success' },
  [ended]: { title: '已结束', type: 'danger' },
  [revoked]: { title: '已撤销', type: 'warning' },
}

/** The state with the end time taken into account. `openedAt` is when the screen opened, in Unix seconds. */
export function activityStatus({ status, end_at }: { status?: number; end_at?: number }, openedAt: number): number {
  if (status === ended || status === revoked) return status
  return end_at !== undefined && end_at < openedAt ? ended : running
}

/** As lists word them; `editorCrowds` has the editors' words. */
export const crowds: CodeTable = {
  0: { title: '-', type: 'info' },
  1: { title: '全部用户', type: 'primary' },
  2: { title: '店铺会员', type: 'success' },
  3: { title: '平台会员', type: 'danger' },
  4: { title: '店铺新客', type: 'warning' },
  5: { title: '平台首单', type: 'danger' },
  6: { title: '企微用户', type: 'warning' },
  7: { title: '群友价', type: 'warning' },
  8: { title: '学生专享', type: 'success' },
  9: { title: '碰一下', type: 'success' },
  10: { title: '会员组', type: 'success' },
}

export const activityScenes: CodeTable = {
  1: { title: '外卖' },
  2: { title: '自取' },
  3: { title: '店内' },
  4: { title: '当面付' },
  5: { title: '套餐' },
}

type Schedule = Partial<ActivityTerms>

export const dateRangeText = ({ start_at, end_at }: Schedule) =>
  [start_at, end_at].map((moment) => (moment ? parseTime(moment, '{y}/{m}/{d}') : '-')).join(' ~ ')

export const weekdayTexts = ({ is_week, week_list }: Schedule) =>
  is_week === 1 ? (week_list ?? []).map((day) => codeTitle(weekdays, day)) : ['整周']

export const periodTexts = ({ is_period, period_at }: Schedule) =>
  is_period === 1 ? (period_at ?? []).map(({ s, e }) => `${s} - ${e}`) : ['全天']

/** `areaTitle` is the area that the list is filtered by. */
export const areaRangeText = ({ is_all }: Schedule, areaTitle?: string) =>
  is_all === 1 ? '全平台' : areaTitle || '当前区域'
