import { onShownAgain } from '@/core/keptScreen'
import { rowsIn, useLocalList, type ListAnswer } from '@/core/list'
import { useRead, type ReadOptions } from '@/core/read'
import type { Reply } from '@/core/request'
import type { PeriodQuery, StatisticsPeriod } from './period'

/** A `useRead` of the period in force. Call `search` when another filter changes: it applies the bar's choice, if there is one. */
export function usePeriodRead<Answer>(
  period: StatisticsPeriod,
  fetchFigures: (query: PeriodQuery) => Reply<Answer>,
  { main = true }: Pick<ReadOptions, 'main'> = {},
) {
  const read = useRead(() => fetchFigures(period.query()), { main })
  onShownAgain(read.load, read.refresh)
  function search() {
    period.applyChosen()
    return read.load()
  }
  return { ...read, search }
}

/**
 * A period's days, read at once and paged on the screen by `table`. `isToday` belongs to the answer, not to the bar,
 * which may have moved on.
 */
export function useDays<Row, Day = Row>(
  period: StatisticsPeriod,
  fetchRows: (query: PeriodQuery) => Reply<ListAnswer<Row>>,
  toDays: (rows: Row[], query: PeriodQuery) => Day[] = (rows) => rows as unknown as Day[],
) {
  const read = usePeriodRead(period, async (query) => {
    const isToday = period.applied === 'today'
    const answer = await fetchRows(query)
    return answer && { isToday, days: toDays(rowsIn(answer), query) }
  })
  const table = useLocalList(() => read.data.value?.days)
  /** A new question begins at the first page. The same one, read again on the way back to the tab, stays where it was. */
  const fromFirstPage = (ask: () => Promise<void>) => () => {
    table.listQuery.page = 1
    return ask()
  }
  return { ...read, load: fromFirstPage(read.load), search: fromFirstPage(read.search), table }
}

export type DaysRead<Day> = ReturnType<typeof useDays<unknown, Day>>
