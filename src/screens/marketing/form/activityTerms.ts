import type { FormItemRule } from 'element-plus'
import type { ActivityTerms } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { wholeDay } from '@/components/periods/periods'
import type { Amount } from '@/core/money'
import { notifyWarning } from '@/core/notice'
import type { RecordProblem } from '@/core/record'

/** The fields that the shared blocks of an activity's form edit. */
export type Terms = Partial<ActivityTerms> & { id?: number; title?: string; status?: number }

export const allAreas = 1
export const platformOnly = 2
export const chosenAreas = 3

/** For a new activity that has only a time, weekdays and periods. */
export const newSchedule = (): Terms => ({ is_week: Flag.off, week_list: [], period_at: [wholeDay()] })

export const newTerms = (): Terms => ({
  ...newSchedule(),
  scene: [1],
  goods_share: 1,
  select: platformOnly,
  is_merchant: Flag.off,
  is_join: Flag.off,
})

/** The choice under "生效区域" that a stored activity stands for. */
export const areaRangeOf = ({ is_all, area_ids }: Terms) =>
  is_all === Flag.on ? allAreas : area_ids ? chosenAreas : platformOnly

/** Turns the choice under "生效区域" into the fields that are stored. */
export function withAreaRange<Form extends Terms>(form: Form): Form {
  const { select, area_ids, area_id } = form
  // One that was made inside an area has no list, unless others were chosen for it.
  const chosen = area_ids ?? (area_id ? undefined : [])
  return {
    ...form,
    is_all: select === platformOnly || select === chosenAreas ? 2 : 1,
    area_ids: select === chosenAreas ? chosen : undefined,
  }
}

/** `field` is the `prop` of the form item to show. */
export type ActivityProblem = string | (Exclude<RecordProblem, string> & { field?: string })
export type ActivityCheck<Form> = (form: Form) => ActivityProblem | false | undefined

/** With the two mixed up, orders at the threshold would cost nothing. Without a threshold everybody gets the reduction. */
export const reductionProblem = (threshold: Amount, reduction: Amount) =>
  Number(threshold) && Number(reduction) > Number(threshold) ? '优惠金额不能大于门槛金额' : undefined

export const maxTiers = 5
export const tierCountRule: FormItemRule = { type: 'array', max: maxTiers, message: '最大创建5个满减' }

/** The rule under `end_at` for an activity that can't do without its time. */
export const timeRangeRule: FormItemRule = {
  required: true,
  validator(_rule, endAt, done) {
    if (endAt) return done()
    notifyWarning('请输入活动时间', '提示')
    done('请输入活动时间')
  },
}

/** The rule under `end_at` for a kind that runs without a time too: left out of the request, a stored one would stay. */
export const keptTimeRule = (stored: () => Terms): FormItemRule => ({
  validator: (_rule, endAt, done) => done(stored().end_at && !endAt ? '请选择活动时间' : undefined),
})

/** An activity that belongs to an area needs no others. */
export const checkAreas: ActivityCheck<Terms> = ({ select, area_ids, area_id }) =>
  select === chosenAreas && !area_ids?.length && !area_id && { title: '错误', message: '请选择区域', field: 'select' }
