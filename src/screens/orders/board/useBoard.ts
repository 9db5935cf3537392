import { computed, reactive, ref, shallowRef } from 'vue'
import { fetchOrderFilter, fetchOrderSurvey, type OrderFilter, type OrderSurvey } from '@/api/OrderApi'
import { required } from '@/core/request'
import { choiceInQuery, keywordFault, orderFilters, type OrderChoice } from '../list/orderFilters'
import { createOrderReader, type ListedOrder } from '../shared/record'
import { endOfDay, secondsOf, startOfDay, type DateRange } from '@/core/dateRange'
import { useList } from '@/core/list'
import { notifyWarning } from '@/core/notice'
import { parseTime } from '@/core/time'
import { checkPermission } from '@/store/access'
import { noTab, pendingPayment, tabNameOptions, type BoardForm } from './boardForms'

interface Options {
  form: BoardForm
  /** Shows the orders that nobody has paid yet, too. */
  showPendingPayment: boolean
}

const maskAfter = 100
/** Three days and today. */
const usualTime = (): DateRange => [startOfDay(3), endOfDay()]

const periodOf = ({ start, end }: OrderFilter): DateRange | null => (start && end ? [start, end] : null)

/** The orders of the open tab, and how many wait behind the others. */
export function useBoard({ form, showPendingPayment }: Options) {
  const tabs = showPendingPayment ? [pendingPayment, ...tabNameOptions] : tabNameOptions
  const activeName = ref('new')
  const choice = reactive<OrderChoice>({ keyword: '', keywordType: 0, timeType: 0, time: null })
  let usual = usualTime()
  choice.time = usual
  /** The filters of the last read. The tabs count the orders of the same period. */
  const asked = shallowRef<OrderFilter>({})

  function extraQuery(): OrderFilter {
    // A board that is open past midnight must not lose sight of the new day.
    if (choice.time?.[0] === usual[0] && choice.time[1] === usual[1] && usual[1] < Date.now())
      choice.time = usual = usualTime()
    return choiceInQuery('list', choice)
  }

  const read = createOrderReader()
  const source = useList<ListedOrder, OrderFilter, OrderFilter>(
    async (query) => {
      asked.value = query
      void survey.refresh()
      const { items = [], total } = (await fetchOrderFilter(query)) ?? {}
      return { items: read(items), total }
    },
    {},
    { maskAfter, extraQuery, validate: () => keywordFault('list', choice) },
  )
  const { listQuery, list } = source

  // Only a shop's own console counts its orders.
  const mayCount = form === 'merchant' && checkPermission(['GetOrderSurvey'])
  const survey = useList<OrderSurvey>(
    async () => ({
      items: mayCount ? [required(await fetchOrderSurvey(secondsOf(periodOf(asked.value))))] : [],
      total: 0,
    }),
    {},
    { remembered: false },
  )
  const counts = computed<Partial<OrderSurvey>>(() => (survey.failed.value ? {} : (survey.list.value[0] ?? {})))

  function openTab(name: string) {
    const { status, delivery_method, delivery_status, order_type, is_scheduled, sort } = {
      ...noTab,
      ...tabs.find((tab) => tab.name === name),
    }
    activeName.value = name
    Object.assign(listQuery, { status, delivery_method, delivery_status, order_type, is_scheduled, sort })
  }
  /** What was looked up, in words; empty when it is only the tab. */
  const searched = computed(() => {
    const kind = orderFilters.list.keywords.find(({ keyword }) => asked.value[keyword])
    const period = periodOf(asked.value)
    const days = period?.map((time) => parseTime(new Date(time), '{y}-{m}-{d}'))
    return [
      ...(kind ? [`${kind.name}“${asked.value[kind.keyword]}”`] : []),
      ...(days && String(period) !== String(usual) ? [`${days.join(' 至 ')}下单`] : []),
    ].join('，')
  })
  function clearSearch() {
    choice.keyword = ''
    choice.time = usual = usualTime()
    return source.search()
  }

  async function handleTabClick(name: string) {
    // Orders that have just come are none of those that were looked up.
    if (name === 'new') {
      choice.keyword = ''
      if (choice.time && choice.time[1] < Date.now()) choice.time = usual = usualTime()
    }
    const fault = keywordFault('list', choice)
    if (fault) return notifyWarning(fault)
    list.value = []
    openTab(name)
    await source.search()
  }

  openTab(activeName.value)
  return {
    ...source,
    tabs,
    activeName,
    choice,
    counts,
    countsFailed: survey.failed,
    reloadCounts: survey.reload,
    searched,
    clearSearch,
    handleTabClick,
  }
}
