/*
 * Turns a stored sign-in activity into a form and back, and judges its rewards and its length.
 * While edited, the days are a plain list beside `values`: loadedSignIn takes them out of
 * `ladder_list` by ascending number, and signInBody writes them back numbered by position. The
 * rest passes through the packet helpers in both directions.
 */
import type { SignInDay } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { ActivityType } from '@/api/codes/marketing'
import { add, yuan } from '@/core/money'
import { reductionProblem, type ActivityCheck } from '../form/activityTerms'
import {
  loadedLimitSwitch,
  loadedPacket,
  newPacket,
  noThreshold,
  unlimited,
  withLimitSwitch,
  withThreshold,
  type PacketForm,
} from '../redPackets/editor/packetForm'
import { plainStyle } from '../redPackets/editor/packetStyles'

/** A day's number is its place in the list. */
type DayRow = Omit<SignInDay, 'day'>
export type SignInForm = PacketForm & { days: DayRow[] }

export const maxDays = 7
export const claimedByDay = 1
const secondsPerDay = 86400

/**
 * Without a price until one is typed; highestReward counts a missing one as 0.
 */
export const newDay = (): DayRow => ({ score: 0, get: 1 })

export function newSignIn(types = ActivityType.signIn): SignInForm {
  const {
    select: _,
    is_show: __,
    ...packet
  } = newPacket(types, { ...plainStyle, sign_in_type: claimedByDay, use_num: 0 })
  return { ...packet, limit_types: unlimited, days: [{ price: 0, score: 0, get: 0 }] }
}

export function loadedSignIn(stored: SignInForm): SignInForm {
  const days = Object.entries(stored.values.ladder_list ?? {})
    .sort(([one], [other]) => Number(one) - Number(other))
    .map(([, { price, score, get }]) => ({ price, score, get }))
  // A record without a ladder keeps the `days` it came with.
  return { ...loadedLimitSwitch(loadedPacket(stored)), days: days.length ? days : stored.days }
}

export function signInBody({ days, ...form }: SignInForm): PacketForm {
  // The row is spread last, so a `day` left in it would override the new number. That is why
  // loadedSignIn drops it.
  const ladder_list = Object.fromEntries(days.map((row, index) => [index + 1, { day: index + 1, ...row }]))
  return withThreshold(withLimitSwitch({ ...form, values: { ...form.values, ladder_list } }))
}

/** Rewards add up until a day on which they can be claimed, together in one red packet. */
function highestReward({ values, days }: SignInForm) {
  // Saved prices of 3 and 4 beside an unsaved 5 give the larger of 7 and 5. With another
  // `sign_in_type` nothing is saved, and the highest single price counts.
  const isSaved = ({ get }: DayRow) => values.sign_in_type === claimedByDay && get === Flag.on
  const sum = add(...days.filter(isSaved).map(({ price }) => price))
  return Math.max(sum, ...days.map(({ price }) => Number(price ?? 0)))
}
export function rewardProblem(form: SignInForm): string | undefined {
  const threshold = form.requirement === noThreshold ? 0 : form.values.requirement_money
  const highest = highestReward(form)
  const isTooHigh = reductionProblem(threshold, highest)
  return isTooHigh && `奖励红包最高${yuan(highest)}元，不能大于使用门槛${yuan(threshold)}元`
}

/**
 * Passes while either date is missing. Both end seconds count, hence the 1 added.
 */
export const checkLength: ActivityCheck<SignInForm> = ({ start_at, end_at, days }) =>
  !!start_at &&
  !!end_at &&
  end_at - start_at + 1 < secondsPerDay * days.length && {
    message: '领取时间间隔天数应大于等于签到天数',
    field: 'end_at',
  }
