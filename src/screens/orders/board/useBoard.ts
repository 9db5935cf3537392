import { computed, reactive, ref } from 'vue'
import { fetchOrderFilter, fetchOrderSurvey, type OrderFilter, type OrderSurvey } from '@/api/OrderApi'
import { required } from '@/core/request'
import { choiceInQuery, keywordFault, type OrderChoice } from '../list/orderFilters'
import { createOrderReader, type ListedOrder } from '../record'
import { endOfDay, secondsOf, startOfDay, type DateRange } from '@/core/dateRange'
import { useList } from '@/core/list'
import { notifyWarning } from '@/core/notice'
import { checkPermission } from '@/store/access'
import { noTab, pendingPayment, tabNameOptions, type BoardForm } from './boardForms'
import { usePointerRest } from './usePointerRest'

interface Options {
  form: BoardForm
  /** Shows the orders that nobody has paid yet, too. */
  showPendingPayment: boolean
}

const maskAfter = 100
/** Three days and today. */
const usualTime = (): DateRange => [startOfDay(3), endOfDay()]

/** The orders of the open tab, and how many wait behind the others. */
export function useBoard({ form, showPendingPayment }: Options) {
  const tabs = showPendingPayment ? [pendingPayment, ...tabNameOptions] : tabNameOptions
  const activeName = ref('new')
  const choice = reactive<OrderChoice>({ keyword: '', keywordType: 0, timeType: 0, time: null })
  let usual = usualTime()
  choice.time = usual
  /** What was searched for; what is being typed counts from the next search on. */
  let sought: OrderFilter = {}
  let soughtTime: DateRange | null = usual

  const isUsual = (time: DateRange | null) => time?.[0] === usual[0] && time[1] === usual[1]
  /** A board that is open past midnight must not lose sight of the new day. */
  function shownTime(): DateRange | null {
    if (isUsual(soughtTime) && usual[1] < Date.now()) {
      soughtTime = usualTime()
      if (isUsual(choice.time)) choice.time = soughtTime
      usual = soughtTime
    }
    return soughtTime
  }

  const read = createOrderReader()
  const { untilPointerRests, pointerListeners } = usePointerRest()
  const source = useList<ListedOrder, OrderFilter>(
    async (query) => {
      const time = shownTime()
      const { items = [], total } =
        (await fetchOrderFilter({
          ...query,
          ...sought,
          start: time ? Number(time[0]) : undefined,
          end: time ? Number(time[1]) : undefined,
        })) ?? {}
      void survey.refresh()
      // Under the loading mask, or on an empty board, there is nothing to aim at.
      if (!listLoading.value && list.value.length) await untilPointerRests()
      return { items: read(items), total }
    },
    {},
    { maskAfter },
  )
  const { listQuery, list, listLoading } = source

  // Only a shop's own console counts its orders.
  const mayCount = form === 'merchant' && checkPermission(['GetOrderSurvey'])
  const survey = useList<OrderSurvey>(
    async () => ({ items: mayCount ? [required(await fetchOrderSurvey(secondsOf(shownTime())))] : [], total: 0 }),
    {},
    { remembered: false },
  )
  const counts = computed<Partial<OrderSurvey>>(() => (survey.failed.value ? {} : (survey.list.value[0] ?? {})))

  function isRefused() {
    const fault = keywordFault('list', choice)
    if (fault) notifyWarning(fault)
    return !!fault
  }
  /** Whatever a person asks for takes the keyword along. */
  async function load() {
    if (isRefused()) return
    sought = choiceInQuery('list', { ...choice, time: null })
    soughtTime = choice.time
    await source.load()
  }
  function turnPage() {
    source.pageTurns.value++
    return load()
  }
  function search() {
    listQuery.page = 1
    return turnPage()
  }

  function openTab(name: string) {
    const { status, delivery_status, order_type, is_scheduled, sort } = {
      ...noTab,
      ...tabs.find((tab) => tab.name === name),
    }
    activeName.value = name
    Object.assign(listQuery, { page: 1, status, delivery_status, order_type, is_scheduled, sort })
  }
  async function handleTabClick(name: string) {
    if (isRefused()) return
    list.value = []
    openTab(name)
    await load()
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
    pointerListeners,
    load,
    turnPage,
    search,
    handleTabClick,
  }
}
