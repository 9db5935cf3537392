import { reactive, toRaw } from 'vue'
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

  function extraQuery(): OrderFilter {
    keepWindow()
    const { types } = orderFilters[form].tabs[choice.tab ?? 0]!
    return { ...choiceInQuery(form, choice), ...(types && !source.listQuery.types && { types }), ...within() }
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
    return link.fields
  }

  /** Takes over the chosen state and settlement. Until then the states that a link asked for count. Where they exclude each other, the newer choice stays. */
  function applyStates(newer: 'tab' | 'split' = 'split') {
    if (listQuery.split && excludesSettlement(form, choice.tab)) {
      if (newer === 'tab') listQuery.split = undefined
      else choice.tab = undefined
    }
    Object.assign(listQuery, statesOf(form, choice.tab, listQuery.split))
  }
  /** Shows from the next search on. */
  function reset() {
    Object.assign(choice, { keyword: '', tab: undefined, time: null })
    Object.assign(listQuery, { split: undefined, pay_types: undefined, order_type: undefined })
    applyStates()
  }

  return { ...source, choice, applyStates, reset }
}

export type OrderListState = ReturnType<typeof useOrderList>
