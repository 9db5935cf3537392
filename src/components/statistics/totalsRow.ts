import type { ListState } from '@/core/list'
import { add, round, yuan, type Amount } from '@/core/money'

interface TotalsRules<Row> {
  /** By a column's `prop`: a row's amount where the rows lack that field. Each is rounded before it is added. */
  composites?: Record<string, (row: Row) => Amount>
  /** By a column's `prop`: the text of a total that is no sum, such as an average. */
  cells?: Record<string, (rows: Row[]) => string>
}

const isBlank = (value: unknown) => value === null || value === ''
const isNumeric = (value: unknown): value is Amount => !isBlank(value) && Number.isFinite(Number(value))
export const isCount = (label = '') => /[数量]$/.test(label)

/**
 * The `summary-method` of a table with `show-summary`: sums the page's rows by each column's `prop`, and says so where
 * there are more. A column whose label ends in 数 or 量 is a count, any other an amount.
 */
export function totalsRow<Row extends object>(
  { total, listQuery }: Pick<ListState<Row>, 'total' | 'listQuery'>,
  { composites = {}, cells = {} }: TotalsRules<Row> = {},
) {
  function totalOf({ property = '', label }: { property?: string; label?: string }, rows: Row[]) {
    if (cells[property]) return cells[property](rows)
    const values = rows.map((row): unknown => Reflect.get(row, property))
    const numbers = values.filter(isNumeric)
    const composite = composites[property]
    if (!numbers.length && composite) return `￥${yuan(add(...rows.map((row) => round(composite(row)))))}`
    if (!numbers.length && !values.some(isBlank)) return '-'
    return isCount(label) ? `${add(...numbers)} ` : `￥${yuan(add(...numbers))}`
  }

  // Not by the number of rows: a page of several order types holds more than its limit.
  const title = () => (total.value > listQuery.limit ? '本页合计' : '合计')
  return ({ columns, data }: { columns: { property?: string; label?: string }[]; data: Row[] }) =>
    columns.map((column, index) => (index ? totalOf(column, data) : title()))
}
