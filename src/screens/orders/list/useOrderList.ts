import { reactive, shallowRef, toRaw } from 'vue'
import { fetchOrderFilter, type OrderFilter } from '@/api/OrderApi'
import { useList } from '@/core/list'
import type { AddressFilters } from '@/core/queryFilters'
import type { OrderListForm } from '../cards/cardStatus'
import { readListedOrder, type ListedOrder } from '../shared/record'
import { filtersFromAddress } from './filtersFromAddress'
import {
  choiceInQuery,
  excludesSettlement,
  keywordFault,
  orderFilters,
  statesOf,
  usualWindow,
  type OrderChoice,
  type States,
} from './orderFilters'

interface Options {
  /** What every request of this list asks for besides its filters. */
  within?: () => OrderFilter
  /** Off for a list inside another screen. */
  remembered?: boolean
}

const maskAfter = 100

/** The orders of one list, and what they are filtered by. */
export function useOrderList(form: OrderListForm, { within = () => ({}), remembered }: Options = {}) {
  let usual = usualWindow()
  const blankChoice = (): OrderChoice => ({ keyword: '', keywordType: 0, timeType: 0, time: usual, tab: undefined })
  const choice = reactive(blankChoice())
  /** The states that a link asked for, which a tab may only resemble. They count until others are chosen. */
  const linked = shallowRef<States>()

  function extraQuery(): OrderFilter {
    keepWindow()
    return { ...choiceInQuery(form, choice), ...within() }
  }
  /** A list that is open past midnight must not lose sight of the new day. */
  function keepWindow() {
    if (toRaw(choice).time !== usual || usual[1] > Date.now()) return
    usual = usualWindow()
    choice.time = usual
  }

  const source = useList<ListedOrder, OrderFilter, OrderFilter>(
    async (query) => {
      const { items = [], total } = (await fetchOrderFilter(query)) ?? {}
      return { items: items.map(readListedOrder), total }
    },
    {},
    {
      remembered,
      maskAfter,
      extraQuery,
      validate: () => keywordFault(form, choice),
      ...(form === 'list' && { fromAddress: applyLink }),
    },
  )
  const { listQuery } = source

  /** Resets the controls to what the link gives, and returns its other filters. */
  function applyLink(given: AddressFilters) {
    const link = filtersFromAddress(given)
    usual = usualWindow()
    Object.assign(choice, blankChoice(), link.choice)
    const states = statesOf(link.fields, undefined)
    linked.value = Object.values(states).some(Boolean) ? states : undefined
    return link.fields
  }

  /** Takes over the chosen state and settlement. Where they exclude each other, the newer choice stays. */
  function applyStates(newer: 'tab' | 'split') {
    if (newer === 'tab') linked.value = undefined
    const shown = () => linked.value ?? orderFilters[form].tabs[choice.tab ?? 0]!
    if (listQuery.split && excludesSettlement(shown())) {
      if (newer === 'tab') listQuery.split = undefined
      else choice.tab = linked.value = undefined
    }
    Object.assign(listQuery, statesOf(shown(), listQuery.split))
  }
  /** Shows from the next search on. */
  function reset() {
    Object.assign(choice, { keyword: '', tab: undefined, time: null })
    Object.assign(listQuery, { split: undefined, pay_types: undefined, order_type: undefined })
    applyStates('tab')
  }

  return { ...source, choice, linked, applyStates, reset }
}

export type OrderListState = ReturnType<typeof useOrderList>
