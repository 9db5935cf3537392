import { computed, ref, shallowRef } from 'vue'
import { fetchDeliveryOrderList, type DeliveryOrder, type DeliveryOrderFilter } from '@/api/DeliveryApi'
import { DeliveryMethod } from '@/api/codes/order'
import { useKeyword, type KeywordKind } from '@/components/list/keyword'
import { rowsIn } from '@/core/list'
import { useNewest } from '@/core/newest'
import { notifyProblem, type RecordProblem } from '@/core/record'
import { answerOrNotice, quietIf } from '@/core/request'
import { mergeCalls } from '@/core/tools'
import { dailyNumber } from '../shared/trip'
import { movesAny, untilCalm, type KnownOrders } from './knownOrders'

interface Kind extends KeywordKind<
  | 'merchant_title'
  | 'order_number'
  | 'receiver_mobile'
  | 'receiver_address'
  | 'deliverer_keyword'
  | 'merchant_id'
  | 'deliverer_id'
> {
  longest?: number
  isNumber?: boolean
}
const longestNumber = 22
export const keywordKinds: readonly Kind[] = [
  { name: '商户名称', keyword: 'merchant_title' },
  { name: '订单号', keyword: 'order_number', longest: longestNumber },
  { name: '收货人手机号', keyword: 'receiver_mobile' },
  { name: '收货人地址', keyword: 'receiver_address' },
  { name: '配送员姓名', keyword: 'deliverer_keyword' },
  { name: '配送员电话', keyword: 'deliverer_keyword' },
  { name: '日单号', keyword: 'order_number', longest: longestNumber, read: dailyNumber },
  { name: '店铺ID', keyword: 'merchant_id', isNumber: true },
  { name: '配送员ID', keyword: 'deliverer_id', isNumber: true },
]

const limit = 10
const shortestPause = 200
/** What the platform and the aggregated delivery service carry. */
const delivery_method_list = [DeliveryMethod.platform, DeliveryMethod.aggregated]

/** The delivery orders of one state, the most urgent first, read on as the dispatcher scrolls. */
export function useWaitingOrders(areaId: () => number | undefined, { learn, asNow }: KnownOrders) {
  /** All that were read for the question. One that belongs under another tab by now isn't listed, but may come back. */
  let found: DeliveryOrder[] = []
  /** Those that have a place in the list. They keep it for a while under a busy pointer, but always look as they are now. */
  const listed = shallowRef<DeliveryOrder[]>([])
  const orderList = computed(() => listed.value.map(asNow))
  const total = ref(0)
  const activeStatus = ref(1)
  const keyword = useKeyword(keywordKinds)
  const orderLoading = ref(false)
  /** Another question was asked: what is shown doesn't answer it. */
  const isStale = ref(true)
  const failed = ref(false)
  const atEnd = ref(false)
  /** The page that is asked for next. */
  let page = 1
  const filters = shallowRef<DeliveryOrderFilter>({})
  /** A keyword was looked up. What is typed may be another one by now. */
  const isSearched = computed(() => keywordKinds.some((kind) => kind.keyword in filters.value))
  const reads = useNewest()

  const askPage = (wanted: number) =>
    learn(
      fetchDeliveryOrderList({
        page: wanted,
        limit,
        sort: 'scheduled_time',
        is_dispatch: true,
        delivery_method_list,
        ...filters.value,
      }),
    )
  /** Reading on looks at the page before once more: when orders have left, those behind them have moved up there. */
  async function ask(wanted: number) {
    const [movedUp, answer] = await Promise.all([wanted > 1 ? askPage(wanted - 1) : undefined, askPage(wanted)])
    const items = rowsIn(answer)
    return { items: [...rowsIn(movedUp), ...items], isLast: items.length < limit, all: answer?.total ?? 0 }
  }

  /** It belongs under another tab by now. */
  const hasLeft = (order: DeliveryOrder) => asNow(order).status !== order.status
  /** Still in the list, as they were when they belonged there. */
  const leaving = computed(() => new Map(listed.value.filter(hasLeft).map((order) => [order.id, order])))
  const staying = (orders: DeliveryOrder[]) => orders.filter((order) => !hasLeft(order))
  function arrange() {
    const next = staying(found)
    total.value += next.length - listed.value.length
    listed.value = next
  }

  async function read(wanted: number, isUnasked = false) {
    const isNewest = reads.begin()
    // Scrolling on doesn't wait for a refresh.
    orderLoading.value = !isUnasked
    if (!isUnasked) failed.value = false
    try {
      const answer = await answerOrNotice(quietIf(isUnasked && failed.value, ask(wanted)))
      const goesOn = answer ? wanted > 1 : !isStale.value
      const next = [...(goesOn ? found : []), ...(answer?.items ?? [])]
      // The notice of a failure moves what is below it, too.
      const isMoving = () => failed.value === !!answer || movesAny(listed.value, staying(next))
      if (isUnasked && listed.value.length) await untilCalm('.order-panel-list', () => isNewest() && isMoving())
      if (!isNewest()) return
      failed.value = !answer
      found = [...new Map(next.map((order) => [order.id, order])).values()]
      arrange()
      if (!answer) return
      total.value = answer.all
      atEnd.value = answer.isLast
      page = wanted + 1
      isStale.value = false
    } finally {
      setTimeout(() => {
        if (isNewest()) orderLoading.value = false
      }, shortestPause)
    }
  }

  /** Why the typed keyword can't be looked up under its kind. */
  function keywordProblem(): RecordProblem | undefined {
    const { longest = Infinity, isNumber } = keywordKinds[keyword.kind]!
    if (isNumber && keyword.text && !/^\d/.test(keyword.text)) return { type: 'error', message: '请输入数字' }
    return keyword.text.length > longest ? '请输入正确的订单号' : undefined
  }
  function search() {
    const problem = keywordProblem()
    if (problem) notifyProblem(problem)
    else void getOrderList(true)
  }

  /**
   * Forced, it begins again with what is chosen and typed now; otherwise it reads on. What can't be looked up filters
   * nothing.
   */
  async function getOrderList(force = false) {
    if (!force) {
      // Behind orders that have left, the others have moved up.
      const next = Math.min(page, Math.floor(orderList.value.length / limit) + 2)
      return orderLoading.value || atEnd.value ? undefined : read(next)
    }
    const asked = {
      ...(!keywordProblem() && keyword.query()),
      status: activeStatus.value,
      area_id: areaId() ?? 0,
    }
    isStale.value ||= JSON.stringify(asked) !== JSON.stringify(filters.value)
    filters.value = asked
    await read(1)
  }
  /** Further down the list stands still. */
  const isLive = computed(() => orderList.value.length <= limit)
  /** After a change made here. What is being read may be older than it. */
  async function reload() {
    if (isLive.value || isStale.value) return read(1, !orderLoading.value)
    const question = filters.value
    const isWanted = () => filters.value === question
    await untilCalm('.order-panel-list', () => isWanted() && movesAny(listed.value, staying(found)))
    if (isWanted()) arrange()
  }
  /** For pushed news, which only the first page shows. */
  const refresh = mergeCalls(async () => {
    if (isLive.value && !orderLoading.value) await read(1, true)
  })

  return {
    orderList,
    leaving,
    total,
    activeStatus,
    keyword,
    /** Another one with every question that a person asks. */
    filters,
    orderLoading,
    isStale,
    isSearched,
    failed,
    atEnd,
    isLive,
    search,
    getOrderList,
    reload,
    refresh,
  }
}
