import { describe, expect, test } from 'vitest'
import { columnsThatLeave, slackOfFirstColumns } from './fittingColumns'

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
  isKept: !!kept,
  isFixed: title === '操作',
}))

describe('columns that leave a narrow list', () => {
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

test('a list that has to scroll begins with whole columns', () => {
  const slack = slackOfFirstColumns(columns, 620)
  expect([...slack].map(([{ title }, more]) => [title, more])).toEqual([
    ['ID', 18],
    ['会员', 16],
    ['手机', 16],
  ])
  expect(slackOfFirstColumns(columns, 980).size).toBe(0)
})
