/*
 * Turns an operator's income row into the cells of the income report. The heads of the two licence
 * groups drive it: they name the fields to read, so the list, the rounding and the workbook agree
 * on the columns. Columns outside the groups are filled for either kind of operator, and fill adds
 * the lines around the table, among them the period.
 */
import type { OperatorIncome } from '@/api/ConfigApi'
import { FilingType } from '@/api/codes/money'
import { amountToCell } from '@/core/export'
import { round, type Amount } from '@/core/money'
import { cellsAt, formDate, formLines, identityTypeLabel, isRegistered, type FilingForm } from './filingForm'
import { fieldsOf, incomeHeads, incomeTitle, registeredIncomeHead, unregisteredIncomeHead, type Head } from './heads'
import { quarterRange } from './quarters'

/** These show with two decimals. */
export const incomeAmounts = fieldsOf([registeredIncomeHead, unregisteredIncomeHead])

/**
 * Reads whatever fields stand under the head, so a new column there needs no change here. An
 * amount that the row lacks comes out as 0.
 */
const amountsUnder = (head: Head, row: OperatorIncome) =>
  Object.fromEntries(fieldsOf([head]).map((field) => [field, round(Reflect.get(row, field) as Amount)]))

/** Each row fills the columns of its own licence group and leaves the other's empty. */
function groupCells(row: OperatorIncome) {
  // The row has one name and one id_number for both kinds of operator. For a registered one, the
  // number goes into the credit code column.
  const { name, id_number, country_or_region } = row
  if (isRegistered(row))
    return { title: name, unified_social_credit_code: id_number, ...amountsUnder(registeredIncomeHead, row) }
  // A value other than 是 or 否, or none, leaves both groups empty.
  if (row.has_license !== '否') return {}
  const person = { name, id_type: identityTypeLabel(row.id_type), id_number, country_or_region }
  return { ...person, ...amountsUnder(unregisteredIncomeHead, row) }
}

export const incomeForm: FilingForm<OperatorIncome> = {
  types: FilingType.income,
  title: incomeTitle,
  heads: incomeHeads,
  names: ['title', 'name'],
  byQuarter: true,
  cellsOf: (row, { platformName }) => ({
    has_license: row.has_license === '否' ? '否' : '是',
    platform_name: platformName,
    store_name: row.store_name,
    store_unique_id: row.store_unique_id,
    ...groupCells(row),
    other_platform_net_income: amountToCell(row.other_platform_net_income),
    platform_commission: amountToCell(row.platform_commission),
    transaction_count: row.transaction_count,
  }),
  template: {
    filepath: '/static/income.xlsx',
    startRow: 10,
    colWidth: [
      10, 8, 16, 20, 8, 9, 10, 8, 10, 10, 12, 12, 10, 12, 10, 8, 8, 8, 8, 8, 8, 12, 10, 12, 12, 12, 8, 8, 8, 8, 10, 10,
    ],
  },
  fill(context) {
    const lines = formLines(context)
    // end_at is already the first second of the next quarter, hence the subtraction below: for
    // 2025-Q4 the period must end on 31 December 2025, not on 1 January 2026.
    const { start_at, end_at } = quarterRange(context.quarter)
    return cellsAt([
      [3, 1, lines.enterprise],
      [3, 16, lines.platform],
      [3, 30, '□当期无收入信息需要报送'],
      [4, 1, lines.creditCode],
      [4, 16, `收入所属期间：${formDate(start_at)}至${formDate(end_at - 1)}`],
      [4, 30, lines.filedOn],
      [12, 15, lines.seal],
      [13, 1, lines.contact],
    ])
  },
}
