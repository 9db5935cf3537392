/*
 * Provides the start values of a member level, its way into the form and back, and the checks on
 * it. levelToForm fills in missing lists, and levelToSend turns typed values into numbers. The
 * rules judge single fields, while levelProblem compares the level with others.
 */
import type { FormRules } from 'element-plus'
import type { MemberLevel } from '@/api/MemberApi'
import { Flag } from '@/api/codes/flag'
import type { CodeTable } from '@/core/codeTable'
import type { RecordProblem } from '@/core/record'

const highestRank = 10
export const ranks = Array.from({ length: highestRank }, (_, index) => index + 1)

export const discountScenes: CodeTable = {
  1: { title: '外卖' },
  2: { title: '自取' },
  3: { title: '店内' },
  4: { title: '当面付' },
}

const wholeDay = [{ s: '00:00', e: '23:59' }]

export const blankLevel: MemberLevel = {
  id: 0,
  title: '',
  icon: '',
  level: 1,
  grow_score: 0,
  order_num: 0,
  order_money: 0,
  disabled: 0,
  score_mul: 1,
  is_week: Flag.off,
  week_list: [],
  is_period: Flag.off,
  period_at: wholeDay,
  scene: [1],
  upgrade_bonus: [{ id: 0, num: 1 }],
}

/**
 * An empty `period_at` counts as missing and becomes the whole day. An empty `scene` or
 * `week_list` stays empty.
 */
export const levelToForm = (level: MemberLevel): MemberLevel => ({
  ...level,
  upgrade_bonus: level.upgrade_bonus ?? [],
  week_list: level.week_list ?? [],
  scene: level.scene ?? [1],
  period_at: level.period_at?.length ? level.period_at : wholeDay,
})

/**
 * "3.7" becomes 3; text that is no number, or undefined, becomes 0.
 */
const whole = (value: unknown) => Math.trunc(Number(value)) || 0

/**
 * A multiplier of 0 or an empty one is sent as 1. The order money keeps its decimals, unlike the
 * rank and the growth score.
 */
export const levelToSend = (form: MemberLevel): MemberLevel => ({
  ...form,
  icon: form.icon?.trim(),
  level: whole(form.level),
  grow_score: whole(form.grow_score),
  order_money: Number(form.order_money) || 0,
  score_mul: Number(form.score_mul) || 1,
})

/**
 * Text of blanks alone counts as empty, like a list without entries. On false the form shows the
 * rule's `message`.
 */
const hasValues = (_rule: unknown, value?: string | unknown[]) =>
  !!(typeof value === 'string' ? value.trim() : value)?.length
export const levelRules: FormRules = {
  title: { validator: hasValues, message: '请输入等级名称', trigger: 'blur' },
  /** Shown only where the discount holds on some weekdays. */
  week_list: { validator: hasValues, message: '请选择星期', trigger: 'change' },
}

/** `shown` is the page at hand; a rank taken on another page is refused by the back end. */
export function levelProblem(form: MemberLevel, shown: readonly MemberLevel[]): RecordProblem | undefined {
  // Only a new level is compared, as a stored one would find itself on the page. Ranks are
  // compared as whole numbers, so "3" matches 3.
  if (!form.id && shown.some(({ level }) => whole(level) === whole(form.level)))
    return { type: 'error', message: '该用户等级已存在' }
}
