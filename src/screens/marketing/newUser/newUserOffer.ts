/*
 * Builds the form of an offer for new users and turns its amounts into numbers to send, keeping an
 * empty amount apart from a zero.
 */
import type { CodeTable } from '@/core/codeTable'
import type { Money } from '@/core/request'
import { newSchedule, type Terms } from '../form/activityTerms'

export type NewUserForm = Terms & { title?: string; sub_min?: Money; sub_price?: Money; compete_activity: number[] }

/** The kinds that an offer for new users can exclude. */
export const competingTypes: CodeTable = {
  1: { title: '门店新用户' },
  2: { title: '满减活动' },
  9: { title: '平台新用户' },
}

/**
 * `sub_price` is absent here, so `offerAmounts` gives null for it until it is filled in, while
 * `sub_min` starts as a real 0.
 */
export const newOffer = (): NewUserForm => ({
  ...newSchedule(),
  sub_min: 0,
  scene: [1],
  goods_share: 1,
  compete_activity: [],
})

/**
 * `Number('')` would be 0, so emptiness is tested on the text first: undefined and null become
 * null, '0' becomes 0.
 */
const numberOrNull = (amount?: Money | null) => (String(amount ?? '') === '' ? null : Number(amount))

/** The back end expects these amounts also when they are empty. */
export const subsidyAmounts = (form: NewUserForm) => ({
  platform_subsidy: numberOrNull(form.platform_subsidy),
  platform_subsidy_max: numberOrNull(form.platform_subsidy_max),
  agent_subsidy: numberOrNull(form.agent_subsidy),
  agent_subsidy_max: numberOrNull(form.agent_subsidy_max),
})
export const offerAmounts = (form: NewUserForm) => ({
  sub_min: numberOrNull(form.sub_min),
  sub_price: numberOrNull(form.sub_price),
})
