import type { GoodsActivity } from '@/api/MarketingApi'
import { GoodsActivityKind } from '@/api/codes/marketing'
import { severalSpecs, type GoodsRow } from '../goodsPicker/chosenGoods'
import { subsidyProblem } from '../subsidies/shares'
import { fixedSubsidy, kindOf, maxNumberOf, maxSort, offerProblem, type RulesForm } from './bargainRules'

const valueFields = [
  'inventory',
  'sort',
  'max_number',
  'discount',
  'platform_subsidy_max',
  'platform_subsidy',
  'agent_subsidy',
  'agent_subsidy_max',
] as const
export type ValueField = (typeof valueFields)[number]
export type EntryValues = Partial<Record<ValueField, number | null>>
export type EntryRow = GoodsRow<EntryValues>

/** At 0 the goods would cost nothing, or be sold without limit. */
export const requiredFields: ValueField[] = ['discount', 'max_number']

/** What is empty counts as 0. */
const valuesOf = (source: Partial<Record<ValueField, unknown>>) =>
  Object.fromEntries(valueFields.map((field) => [field, Number(source[field]) || 0])) as Record<ValueField, number>

export const startValues = (rules: RulesForm): EntryValues => ({
  ...valuesOf({ ...rules, max_number: maxNumberOf(rules) }),
  sort: rules.sort,
})

export interface Bound {
  min?: number
  max: number
  message: string
}
const percentBound = { max: 100, message: '数值不能大于100' }

export const boundsOf = (types: number, orderLimit: number): Partial<Record<ValueField, Bound>> => ({
  inventory: { max: 999999, message: '数值小于999999' },
  sort: { min: 0, max: maxSort, message: '最大值为127且不小于0' },
  platform_subsidy: percentBound,
  agent_subsidy: percentBound,
  ...(orderLimit && { max_number: { max: orderLimit, message: '数值不得超过整单活动商品限购数' } }),
  ...(types === GoodsActivityKind.discount && { discount: { max: 10, message: '数值不能大于10' } }),
})

/** Drops the last characters until the number is within the bound. */
export function cutBack(text: string, bound: Bound): string {
  const number = parseFloat(text) || 0
  if (number <= bound.max && number >= (bound.min ?? -Infinity)) return text
  const shorter = cutBack(text.slice(0, -1), bound)
  return shorter === '-' ? '' : shorter
}

const withSpecs = (goods: EntryRow) => [goods, ...(goods.children ?? [])]

/** The input of a goods with several specifications sets them all. Emptied, it leaves them as they are. */
export function setValue(row: EntryRow, field: ValueField, value: number | null) {
  for (const one of value === null ? [row] : withSpecs(row)) one[field] = value
}

/** After the rules were corrected: what nobody typed is what the rules say now, and so is an offer of another kind. */
export function followRules(chosen: EntryRow[], rules: RulesForm, formerRules: RulesForm) {
  const [now, before] = [startValues(rules), startValues(formerRules)]
  const isOtherKind = rules.types !== formerRules.types
  for (const row of chosen.flatMap(withSpecs))
    for (const field of valueFields)
      if (row[field] === before[field] || (field === 'discount' && isOtherKind)) row[field] = now[field]
}

/** Names the first goods or specification whose offer can't be meant so. */
export function entryProblem(chosen: EntryRow[], rules: RulesForm): string | undefined {
  if (!chosen.length) return '请选择商品'
  const { types, subsidy_type, limit_type, limit_num } = rules
  for (const goods of chosen)
    for (const entry of goods.children?.length ? goods.children : [goods]) {
      const name = [goods.title, entry.standard].filter(Boolean).join(' - ')
      if (!(Number(entry.discount) > 0)) return `请输入“${name}”的${kindOf(types).valueTitle}`
      if (entry.max_number === null) return `请输入“${name}”的每单限购，0为不限`
      const problem =
        offerProblem(entry.price, {
          ...entry,
          discount: entry.discount!,
          types,
          subsidy_type,
          limit_type,
          limit_num,
        }) ?? (subsidy_type === fixedSubsidy ? undefined : subsidyProblem(entry, '%'))
      if (problem) return `${name}：${problem}`
    }
  return undefined
}

export function toEntries(chosen: EntryRow[], { subsidy_type }: RulesForm): GoodsActivity['list'] {
  // Beside a fixed amount, no percentage is shown or counts.
  const percentages = subsidy_type === fixedSubsidy && { platform_subsidy: 0, agent_subsidy: 0 }
  const sent = (row: EntryRow) => ({ ...valuesOf(row), ...percentages })
  return chosen.flatMap((goods): GoodsActivity['list'] => {
    const goods_id = goods.id
    if (goods.children?.length) return goods.children.map((spec) => ({ goods_id, sku_id: spec.id, ...sent(spec) }))
    return [{ ...(goods.is_type === severalSpecs && goods), goods_id, ...sent(goods) }]
  })
}
