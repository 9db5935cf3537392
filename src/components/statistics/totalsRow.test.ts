import { expect, it } from 'vitest'
import { ref } from 'vue'
import { totalsRow } from './totalsRow'

type Row = Record<string, number | string | null>
const total = ref(0)
const totals = totalsRow<Row>({ total, listQuery: { page: 1, limit: 2 } }, { composites: { both: (row) => row.part } })

it.each<[string, string, Row[], string]>([
  ['fee', '配送费', [{ fee: 0.1 }, { fee: '0.2' }, {}], '￥0.30'],
  ['num', '退单数', [{ num: 2 }, { num: 3 }], '5 '],
  ['fee', '配送费', [{ fee: null }], '￥0.00'],
  ['name', '名称', [{ name: '面馆' }], '-'],
  ['fee', '配送费', [], '-'],
  ['both', '补贴', [{ part: 1.245 }, { part: 1.245 }], '￥2.50'],
  ['both', '补贴', [{ part: 1, both: 7 }], '￥7.00'],
  ['both', '补贴', [], '￥0.00'],
])('%s %s of %j', (property, label, data, sum) => {
  expect(totals({ columns: [{ property: 'time' }, { property, label }], data })).toEqual(['合计', sum])
})

it.each([
  [2, 2, '合计'],
  [3, 2, '本页合计'],
  // With several order types, a page holds that page of each.
  [3, 4, '本页合计'],
])('of %i rows, a page with %i is called %s', (all, shown, title) => {
  total.value = all
  expect(totals({ columns: [{ property: 'time' }], data: Array(shown).fill({}) })).toEqual([title])
})
