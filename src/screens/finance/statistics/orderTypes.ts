import { computed, reactive, ref } from 'vue'
import { OrderType } from '@/api/codes/order'
import { codeTitle } from '@/core/codeTable'
import type { Ask } from '@/core/export'
import { rowsIn, type ListAnswer, type ListPaging } from '@/core/list'
import { createNewest } from '@/core/newest'
import type { Reply } from '@/core/request'
import { orderTypes } from '@/screens/orders/shared/codes'
import type { FigureRow } from './figures'

export const allTypes = 0
export const countedTypes = [OrderType.takeout, OrderType.pickup, OrderType.inStore, OrderType.facePay, OrderType.combo]
export const typeLabel = (type: number | undefined) =>
  type && countedTypes.includes(type) ? codeTitle(orderTypes, type) : '-'

type FetchFigures<Query> = (query: Query & { order_types: number }) => Reply<ListAnswer<FigureRow>>

/**
 * For statistics that the back end gives for one order type at a time. `fetchPage` serves `useList`: with all types, a
 * page holds that page of each type, and the longest type decides the number of pages.
 */
export function useOrderTypes<Query extends Partial<ListPaging>>(fetchFigures: FetchFigures<Query>) {
  const chosen = ref(allTypes)
  /** The rows of all types and pages; unknown until a pass over the types has ended. */
  const rowCount = ref<number>()
  const passes = createNewest()
  const listedTypes = () => (chosen.value === allTypes ? countedTypes : [chosen.value])

  async function fetchType(query: Query, order_types: number) {
    const answer = await fetchFigures({ ...query, order_types })
    const items = rowsIn(answer).map((row): FigureRow => ({ ...row, order_types, label: typeLabel(order_types) }))
    return { items, total: answer?.total ?? 0 }
  }

  async function fetchPage(query: Query): Promise<ListAnswer<FigureRow>> {
    const isNewest = passes.begin()
    const answers = []
    rowCount.value = undefined
    for (const type of listedTypes()) {
      answers.push(await fetchType(query, type))
      if (!isNewest()) return {}
    }
    const totals = answers.map(({ total }) => total)
    rowCount.value = totals.reduce((sum, total) => sum + total, 0)
    return { items: answers.flatMap(({ items }) => items), total: Math.max(...totals) }
  }

  /** Every page of the listed types. */
  async function fetchAll(query: Query, ask: Ask) {
    const limit = 100
    const rows: FigureRow[] = []
    for (const type of listedTypes())
      for (let page = 1, total = 1; (page - 1) * limit < total; page++) {
        const answer = await ask(() => fetchType({ ...query, page, limit }, type))
        if (page === 1) total = answer.total
        rows.push(...answer.items)
      }
    return rows
  }

  const pagerLayout = computed(() => (chosen.value === allTypes ? 'prev, pager, next, jumper' : undefined))
  return reactive({ chosen, rowCount, pagerLayout, fetchPage, fetchAll })
}
