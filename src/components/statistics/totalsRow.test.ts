import { expect, it } from 'vitest'
import { ref } from 'vue'
import { totalsRow } from './totalsRow'

type Row = Record<string, number | string | null>
const total = ref(0)
const totals = totalsRow<Row>({ total }, { composites: { both: (row) => row.part } })

it.each<[string, string, Row[], string]>([
  ['fee', '配送费', [{ fee: 0.1 }, { fee: '0.2' }, {}], '￥0.30'],
  ['num', '退单数', [{ num: 2 }, { num: 3 }], '5 '],
  ['fee', '配送费', [{ fee: null }], '￥0.00'],
  ['name', '名称', [{ name: '面馆' }], '-'],
  ['fee', '配送费', [], '-'],
  ['both', '补贴', [{ part: 1.245 }, { part: 1.245 }], '￥2.5'],
  ['both', '补贴', [{ part: 1, both: 7 }], '￥7.00'],
  ['both', '补贴', [], '￥0'],
])('%s %s of %j', (property, label, data, sum) => {
  expect(totals({ columns: [{ property: 'time' }, { property, label }], data })).toEqual(['合计', sum])
})

it('says that it sums one page of several', () => {
  total.value = 3
  const columns = [{ property: 'time' }]
  expect([2, 3].map((length) => totals({ columns, data: Array(length).fill({}) }))).toEqual([['本页合计'], ['合计']])
})
