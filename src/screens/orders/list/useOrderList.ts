import { reactive, ref, toRaw } from 'vue'
import { fetchOrderFilter, type OrderFilter } from '@/api/OrderApi'
import { useList, type ListPaging } from '@/core/list'
import { notifyWarning } from '@/core/notice'
import type { OrderListForm } from '../cards/cardStatus'
import { readListedOrder, type ListedOrder } from '../record'
import { choiceInQuery, keywordFault, statesOf, usualWindow, type OrderChoice } from './orderFilters'

interface Options {
  /** What every request of this list asks for besides its filters. */
  within?: () => OrderFilter
  /** Off for a list inside another screen. */
  remembered?: boolean
}

const maskAfter = 100

/** The orders of one list, and what they are filtered by. */
export function useOrderList(form: OrderListForm, { within = () => ({}), remembered }: Options = {}) {
  const choice = reactive({} as OrderChoice)
  let usual = usualWindow()

  /** The filters as they stand, for a page and for an export. */
  function query(): OrderFilter {
    keepWindow()
    return { ...toRaw(source.listQuery), ...choiceInQuery(form, choice), ...within() }
  }
  /** A list that is open past midnight must not lose sight of the new day. */
  function keepWindow() {
    if (toRaw(choice).time !== usual || usual[1] > Date.now()) return
    usual = usualWindow()
    choice.time = usual
  }

  /** An empty list then doesn't mean that there is nothing. */
  const failed = ref(false)
  const source = useList<ListedOrder, OrderFilter>(
    async () => {
      failed.value = true
      const { items = [], total } = (await fetchOrderFilter(query())) ?? {}
      failed.value = false
      return { items: items.map(readListedOrder), total }
    },
    {},
    { remembered, maskAfter },
  )
  const { listQuery } = source

  /** All filters as at the start, but for those that a link gives. */
  function begin(fields: Partial<ListPaging> & OrderFilter = {}, chosen: Partial<OrderChoice> = {}) {
    usual = usualWindow()
    Object.assign(choice, { keyword: '', keywordType: 0, timeType: 0, time: usual, tab: undefined, ...chosen })
    const { page, limit } = listQuery
    for (const field of Object.keys(listQuery)) Reflect.deleteProperty(listQuery, field)
    Object.assign(listQuery, { page, limit, ...fields })
  }
  begin()

  function isRefused() {
    const fault = keywordFault(form, choice)
    if (fault) notifyWarning(fault)
    return !!fault
  }
  /** The order list looks at its keyword before every request, the query list only before a search. */
  const checked = (read: () => Promise<void>) => async () => {
    if (form === 'query' || !isRefused()) await read()
  }

  /** Applies the chosen tab. The order list stays on its page. */
  async function search() {
    Object.assign(listQuery, statesOf(form, choice.tab, listQuery.split))
    if (form === 'list') return load()
    listQuery.page = 1
    if (!isRefused()) await source.load()
  }

  /** Shows from the next search on. */
  function reset() {
    Object.assign(choice, { keyword: '', tab: undefined, time: null })
    Object.assign(listQuery, { split: undefined, pay_types: undefined, order_type: undefined })
  }

  const load = checked(source.load)
  return {
    ...source,
    failed,
    choice,
    query,
    begin,
    load,
    reload: checked(source.reload),
    refresh: checked(source.refresh),
    search,
    reset,
  }
}

export type OrderListState = ReturnType<typeof useOrderList>
