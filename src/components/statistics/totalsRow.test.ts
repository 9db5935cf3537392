import { expect, it } from 'vitest'
import { totalsRow } from './totalsRow'

type Row = Record<string, number | string | null>
const totals = totalsRow<Row>({ composites: { both: (row) => row.part } })

it.each<[string, string, Row[], string]>([
  ['fee', '配送费', [{ fee: 0.1 }, { fee: '0.2' }, {}], '￥0.30'],
  ['num', '退单数', [{ num: 2 }, { num: 3 }], '5 '],
  ['fee', '配送费', [{ fee: null }], '￥0.00'],
  ['name', '名称', [{ name: '面馆' }], '-'],
  ['fee', '配送费', [], '-'],
  ['both', '补贴', [{ part: 1.245 }, { part: 1.245 }], '￥2.5'],
  ['both', '补贴', [{ part: 1, both: 7 }], '￥7.00'],
  ['both', '补贴', [], '￥0'],
])('%s %s of %j', (property, label, data, total) => {
  expect(totals({ columns: [{ property: 'time' }, { property, label }], data })).toEqual(['合计', total])
})
