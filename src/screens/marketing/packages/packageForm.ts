/*
 * Carries a coupon package between the editor and the back end. `loadedPackage` opens a stored
 * one, with own prices that equal the usual one shown as empty, and `packageBody` reverses that
 * before sending. `isBound` exists only in the form: it is derived from the entries on loading and
 * dropped from the body. `packageChecks` test the form as it is edited.
 */
import type { CouponPackage, RedPacket } from '@/api/MarketingApi'
import { ActivityType, LimitPeriod, StockKind } from '@/api/codes/marketing'
import { Flag } from '@/api/codes/flag'
import { wholeDay } from '@/components/periods/periods'
import type { CodeTable } from '@/core/codeTable'
import { newSchedule, type ActivityCheck } from '../form/activityTerms'
import { checkLimit, withLimit } from '../redPackets/editor/packetForm'
import type { Side } from '../shared/activityRoutes'
import { emptyWhereUsual, filledWithUsual } from './ownPrices'

export type PackageEntry = CouponPackage['list'][number]
export type PackageForm = Partial<CouponPackage> & {
  list: PackageEntry[]
  /** False while "不绑定" hides the entries. Not sent. */
  isBound: boolean
}

export const purchaseLimits: CodeTable = {
  [LimitPeriod.none]: { title: '不限' },
  [LimitPeriod.ever]: { title: '限购' },
  [LimitPeriod.day]: { title: '每日限购' },
  [LimitPeriod.week]: { title: '每周限购' },
  [LimitPeriod.month]: { title: '每月限购' },
}

export const newPackage = (side: Side): PackageForm => ({
  ...newSchedule(),
  thumb: side === 'shop' ? 'assets/activity/coupon.png' : 'assets/activity/comboPlatform.gif',
  old_price: 0,
  list: [],
  isBound: false,
  inventory_types: StockKind.total,
  limit_type: LimitPeriod.none,
  limit_times: 1,
  is_vip: Flag.off,
  status: 1,
  use_time: 30,
})

/**
 * The amounts are repeated under `red_activity`, because `faceValue` looks for them there.
 */
export const startFromPacket = (red: RedPacket): Partial<PackageForm> => ({
  title: red.title,
  old_price: red.values?.fixed_money ?? 0,
  start_at: red.start_at,
  end_at: red.end_at,
  list: [{ id: red.id, num: 1, red: { ...red, red_activity: red.values } }],
  isBound: true,
})

const ownPrices: ('new_user_price' | 'vip_price')[] = ['new_user_price', 'vip_price']

/**
 * A missing or empty period list opens as one whole day, and a missing or 0 `is_vip` as 2.
 */
export const loadedPackage = (stored: PackageForm): PackageForm => ({
  ...emptyWhereUsual(stored, ownPrices),
  isBound: stored.list.length > 0,
  is_vip: stored.is_vip || 2,
  period_at: stored.period_at?.length ? stored.period_at : [wholeDay()],
})

/**
 * `withLimit` sends a count of 0 when there is no kind of limit, although `newPackage` starts with
 * a count of 1. Entries are cut down to id and number, so the packet details held for display stay
 * behind.
 */
export const packageBody = ({ isBound: _, list, ...form }: PackageForm) =>
  ({
    ...filledWithUsual(withLimit(form), ownPrices),
    list: list.map(({ id, num }) => ({ id, num })),
  }) as CouponPackage

/** Stored member red packets come with their amounts under `vip_order`. */
export const faceValue = ({ red }: PackageEntry) =>
  ((red?.types === ActivityType.memberPacket && red.vip_order) || red?.red_activity)?.fixed_money ?? 0

/**
 * A check that passes gives `false`. `checkLimit` gives a bare message, the others also name the
 * field. Entries that are hidden by a false `isBound` don't satisfy the last check.
 */
export const packageChecks: ActivityCheck<PackageForm>[] = [
  checkLimit,
  ({ start_at, end_at }) => !(start_at && end_at) && { message: '请选择活动时间', field: 'end_at' },
  ({ isBound, list }) => !(isBound && list.length) && { message: '至少选择一个红包哦~', field: 'list' },
]
