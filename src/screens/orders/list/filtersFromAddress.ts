/*
 * Turns the query of a link into the two halves of the order list's state: plain fields for the
 * request, and the choice that its controls show. `addressFilters` first reduces the query to
 * lists of values by key. Each key then goes to the keyword control, the time control, or the
 * fields, where it is read as a list of codes, a number or text. The tab is worked out last, from
 * the status lists collected in the fields.
 */
import type { LocationQuery } from 'vue-router'
import type { OrderFilter } from '@/api/OrderApi'
import type { ListPaging } from '@/core/list'
import { addressFilters } from '@/core/queryFilters'
import { orderFilters, type OrderChoice } from './orderFilters'

const numbers = [
  'page',
  'limit',
  'types',
  'order_type',
  'pay_types',
  'split',
  'is_scheduled',
  'is_table',
  'channel',
  'area_id',
  'merchant_id',
  'floor_id',
  'activity_id',
  'activity_types',
  'is_chain',
]
const lists = ['status', 'delivery_status', 'delivery_method', 'refund_status'] as const

/**
 * A missing list counts as empty and the order doesn't matter, so [9, 8] matches [8, 9].
 */
const same = (one: readonly number[] = [], other: readonly number[] = []) =>
  one.length === other.length && one.every((code) => other.includes(code))

/** The tab that shows these states; links often name the order's status alone. */
function tabOf(states: OrderFilter): number | undefined {
  const { tabs } = orderFilters.list
  // The first tab, 不限, has no states and would match exactly whenever a link names none.
  const places = [...tabs.keys()].slice(1)
  const exact = places.find((place) => lists.every((list) => same(tabs[place]![list], states[list])))
  const near = places.filter((place) => tabs[place]!.status?.some((code) => states.status?.includes(code)))
  // An overlap in status counts only when a single tab has it; otherwise no tab is better than a
  // wrong one.
  return exact ?? (near.length === 1 ? near[0] : undefined)
}

/** The filters that a link presets. Whatever a control of the list stands for is shown in that control. */
export function filtersFromAddress(query: LocationQuery): {
  fields: OrderFilter & Partial<ListPaging>
  choice: Partial<OrderChoice>
} {
  const fields: Record<string, unknown> = {}
  const choice: Partial<OrderChoice> = {}
  const { keywords, times } = orderFilters.list
  const given = addressFilters(query)
  for (const [key, values] of Object.entries(given)) {
    const kind = keywords.findIndex(({ keyword }) => keyword === key)
    // Time bounds only make sense in pairs, so they are left to the loop over `times` below.
    if (/^(scheduled_)?(start|end)$/.test(key)) continue
    if (kind >= 0) Object.assign(choice, { keyword: values[0], keywordType: kind })
    else if (lists.some((list) => list === key)) fields[key] = values.map(Number).filter(Number.isFinite)
    else if (numbers.includes(key)) fields[key] = /^\d+$/.test(values[0]!) ? Number(values[0]) : undefined
    else fields[key] = values.length > 1 ? values : values[0]
  }
  // A missing or unreadable bound is NaN and drops the pair. With both kinds of time given, the
  // later kind in `times` wins.
  times.forEach(({ prefix }, timeType) => {
    const [start, end] = ['start', 'end'].map((bound) => Number(given[prefix + bound]?.[0]))
    if (start && end) Object.assign(choice, { time: [start, end], timeType })
  })
  // What a link asks for begins on its first page, wherever the list was left.
  if (Object.keys({ ...fields, ...choice }).length) fields.page ??= 1
  return { fields, choice: { ...choice, tab: tabOf(fields) } }
}
