/*
 * Describes promoter levels and what it takes to reach them. A level goes through `levelToForm`
 * before editing, which gives the default level its rank; `conditionProblem` relies on that rank
 * to exempt it from conditions.
 */
import type { DistributorLevel } from '@/api/DistributionApi'
import { Flag } from '@/api/codes/flag'
import type { CodeEntry, CodeTable } from '@/core/codeTable'

interface ConditionKind extends CodeEntry {
  unit: string
  /** Whole numbers without it. */
  hasCents?: boolean
}

export const conditionKinds: CodeTable<ConditionKind> = {
  1: { title: '自购订单数量', unit: '单' },
  2: { title: '自购订单总额', unit: '元', hasCents: true },
  3: { title: '推广订单总数', unit: '单' },
  4: { title: '推广订单金额', unit: '元' },
  5: { title: '一级推广订单总数', unit: '单' },
  6: { title: '一级推广订单金额', unit: '元', hasCents: true },
  7: { title: '下线人数', unit: '人' },
  8: { title: '分销商人数', unit: '人' },
  9: { title: '一级分销商数', unit: '人' },
  10: { title: '提现金额', unit: '元', hasCents: true },
}

export type LevelCondition = DistributorLevel['condition_list'][number]

/**
 * Two different numbers that happen to be equal: this one is compared with `level`, the next one
 * with the record's `id`.
 */
const defaultRank = 1
const defaultLevelId = 1

export const isDefaultLevel = ({ level }: DistributorLevel) => level === defaultRank
/**
 * A new object on each call, so that two added conditions never share their values.
 */
export const blankCondition = (): LevelCondition => ({})

/**
 * Starts one rank above the default, so its conditions are checked. The blank one has no kind yet
 * and is refused until one is chosen.
 */
export const blankLevel = (): DistributorLevel => ({
  title: '',
  level: 2,
  status: 1,
  is_condition_all: Flag.off,
  condition_list: [blankCondition()],
  first_percent: 0,
  second_percent: 0,
  third_percent: 0,
})

/** The first record is the default level, whatever rank is stored with it. */
export const levelToForm = (stored: DistributorLevel): DistributorLevel => ({
  ...stored,
  level: stored.id === defaultLevelId ? defaultRank : stored.level,
  condition_list: stored.condition_list ?? [],
})

export function conditionProblem(level: DistributorLevel) {
  if (isDefaultLevel(level)) return
  const kinds = level.condition_list.map((condition) => condition.distributor_condition)
  if (!kinds.length) return '请添加升级条件'
  // Must come before the search for duplicates, or two blank conditions would be reported as a
  // repeated choice.
  if (!kinds.every(Boolean)) return '有未选择条件类型的升级条件'
  // A set drops repeats: the kinds 1, 3, 1 leave two entries out of three.
  if (new Set(kinds).size < kinds.length) return '升级条件不可重复选择'
}
