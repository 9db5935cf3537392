import type { FormItemRule } from 'element-plus'
import type { RedPacket, RedPacketValues } from '@/api/MarketingApi'
import { ActivityType, LimitPeriod, PacketAmountKind } from '@/api/codes/marketing'
import type { CodeTable } from '@/core/codeTable'
import { newTerms } from '../../form/activityTerms'
import { initColor } from './packetStyles'

// What all red-packet editors share.

export type PacketForm = Omit<Partial<RedPacket>, 'values'> & { values: RedPacketValues }

export const { fixed: fixedAmount, random: randomAmount } = PacketAmountKind
export const noThreshold = 1
export const unlimited = 1

export const invalidNotice = '请输入正确的数据'

export const limitTypeOptions: CodeTable = {
  [LimitPeriod.none]: { title: '不限' },
  [LimitPeriod.ever]: { title: '限领' },
  [LimitPeriod.day]: { title: '每日限领' },
  [LimitPeriod.week]: { title: '每周限领' },
  [LimitPeriod.month]: { title: '每月限领' },
}

export const newPacket = (types: number, values: RedPacketValues): PacketForm => ({
  ...newTerms(),
  types,
  requirement: noThreshold,
  is_show: 1,
  values: {
    signin_list: [],
    crowd_types: 1,
    crowd: 1,
    red_money_types: fixedAmount,
    requirement_money: 0,
    show_desc: true,
    ...values,
  },
})

/** The kind that a link asks for with `?types=`. */
export const typesOf = (query: { types?: unknown }) => Number.parseInt(String(query.types), 10) || undefined

/** Sets the threshold switch and the colours of a stored packet. */
export function loadedPacket<Form extends PacketForm>(stored: Form, { hasPage = false } = {}): Form {
  const { requirement_money, delivery_requirement_money } = stored.values
  const hasThreshold =
    Number(requirement_money) ||
    (stored.types === ActivityType.memberDeliveryPacket && Number(delivery_requirement_money))
  return { ...stored, requirement: hasThreshold ? 2 : noThreshold, values: initColor(stored.values, hasPage) }
}

export function withThreshold<Form extends PacketForm>(form: Form): Form {
  if (form.requirement !== noThreshold) return form
  const forDelivery = form.types === ActivityType.memberDeliveryPacket && { delivery_requirement_money: 0 }
  return { ...form, values: { ...form.values, requirement_money: 0, ...forDelivery } }
}

// The member and sign-in kinds have a plain switch, `limit_types`, in place of `limit_type`.
export const loadedLimitSwitch = <Form extends PacketForm>(stored: Form): Form => ({
  ...stored,
  limit_types: (stored.limit_times ?? 0) > 0 ? 2 : unlimited,
})
export const withLimitSwitch = <Form extends PacketForm>(form: Form): Form =>
  form.limit_types === unlimited ? { ...form, limit_times: 0 } : form

type Limited = { limit_type?: number; limit_times?: number }

/** No kind of limit and a count of 0 mean the same, and always travel together. */
export const withLimit = <Form extends Limited>(form: Form): Form =>
  form.limit_type === LimitPeriod.none || form.limit_times === 0
    ? { ...form, limit_type: LimitPeriod.none, limit_times: 0 }
    : form

export function checkLimit(form: Limited) {
  const { limit_type, limit_times } = withLimit(form)
  return limit_type === LimitPeriod.ever && !limit_times && '请输入每人限领'
}

/** The field rule of a time range, which goes under the field of its end. */
export const rangeRule = (start: () => number | undefined): FormItemRule => ({
  required: true,
  validator(_rule, end: number | undefined, done) {
    const from = start()
    done(!from || !end ? '时间不能为空' : from > end ? '开始时间不能大于结束时间' : undefined)
  },
})
/** Claimed after the last day of its use, a packet is given out expired. */
const usableRule = (claimEnd: () => number | undefined): FormItemRule => ({
  validator: (_rule, end: number | undefined, done) =>
    done(Number(claimEnd()) > Number(end) ? '使用截止时间不能早于领取截止时间' : undefined),
})
export const rangeRules = (form: () => PacketForm) => ({
  end_at: rangeRule(() => form().start_at),
  use_end_at: [rangeRule(() => form().use_start_at), usableRule(() => form().end_at)],
})
