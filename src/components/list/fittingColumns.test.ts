/*
 * Checks with one set of columns which of them leave at a given width, which are offered for
 * hiding, and how spare width is shared. The functions are pure, so no list has to be mounted.
 */
import { describe, expect, test } from 'vitest'
import { columnsThatLeave, optionalColumns, slackOfFirstColumns } from './fittingColumns'

/**
 * The widths add up to 980, so 979 is the first width at which something has to go.
 */
const columns = [
  ['ID', 70],
  ['会员', 200],
  ['手机', 120],
  ['余额', 100, 'kept'],
  ['备注', 150],
  ['注册时间', 160],
  ['操作', 180, 'kept'],
].map(([title, width, kept]) => ({
  title: String(title),
  width: Number(width),
  isKept: kept ? true : undefined,
  isFixed: title === '操作',
}))

describe('columns that leave a narrow list', () => {
  // At 500 the three that may leave are gone and 550 remain: the list then scrolls.
  test.each<[string, number, Record<string, boolean>, string[]]>([
    ['none where all fit', 980, {}, []],
    ['the last one first, whole', 979, {}, ['注册时间']],
    ['amount, buttons and who it is stay', 500, {}, ['注册时间', '备注', '手机']],
    ['a chosen one stays, and another goes for it', 900, { 注册时间: true }, ['备注']],
    ["what isn't wanted goes though there is room", 980, { 手机: false }, ['手机']],
  ])('%s', (_case, width, chosen, gone) => {
    expect(columnsThatLeave(columns, width, chosen).map(({ title }) => title)).toEqual(gone)
  })
})

// `ID` no longer counts as leading, so `会员` and `手机` take the two leading places and stay.
test('a column that is told to may go, though it is the first or an amount', () => {
  const told = columns.map((column) => (['ID', '余额'].includes(column.title) ? { ...column, isKept: false } : column))
  expect(columnsThatLeave(told, 500).map(({ title }) => title)).toEqual(['注册时间', '备注', '余额', 'ID'])
})

test('an optional column is offered for hiding, and stays until then', () => {
  const withOptional = columns.map((column) => ({ ...column, isOptional: column.title === '余额' }))
  expect(optionalColumns(withOptional).map(({ title }) => title)).toEqual(['手机', '余额', '备注', '注册时间'])
  expect(columnsThatLeave(withOptional, 500).map(({ title }) => title)).not.toContain('余额')
  expect(columnsThatLeave(withOptional, 980, { 余额: false }).map(({ title }) => title)).toEqual(['余额'])
})

test('a list that has to scroll begins with whole columns', () => {
  // Beside the fixed 180 there is room for 440. Three columns take 390, and the remaining 50 are
  // shared as 18, 16 and 16.
  const slack = slackOfFirstColumns(columns, 620)
  expect([...slack].map(([{ title }, more]) => [title, more])).toEqual([
    ['ID', 18],
    ['会员', 16],
    ['手机', 16],
  ])
  expect(slackOfFirstColumns(columns, 980).size).toBe(0)
})
