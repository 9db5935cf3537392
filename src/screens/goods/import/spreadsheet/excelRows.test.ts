import { readFileSync } from 'node:fs'
import { utils, write } from '@e965/xlsx'
import { expect, it } from 'vitest'
import { firstSheetRows } from '@/core/excelReader'
import type { SheetCell } from '@/core/readSheet'
import { excelGoodsRows, excelHeaders, leftOutRows, parseFood } from './excelRows'

const parse = (rows: SheetCell[][], mayApprovePrices = false) =>
  parseFood(excelGoodsRows(rows), { defaultImage: 'default.png', mayApprovePrices })
const goodsOf = async (cells: Record<string, SheetCell>, mayApprove?: boolean) =>
  (
    await parse(
      [
        ['商品名称', ...Object.keys(cells)],
        ['面', ...Object.values(cells)],
      ],
      mayApprove,
    )
  )[0]!.goods[0]!

it.each([
  [{}, { is_up: 2, start_num: 1, unit_num: 1, price: undefined, inventory: 0, limit: 1, thumb: 'default.png' }],
  [
    { 库存: '-1', 售卖状态: '售卖中' },
    { inventory: 0, limit: 2, is_up: 1 },
  ],
  [
    { 库存: -2, 排序: 250, '重量(g)': 0, 图片: '有' },
    { limit: 1, sort: 100, weight: undefined, thumb: 'default.png' },
  ],
  [
    { 价格: '', '价格（元）': '12.5元', 条形码: 6901 },
    { price: 12.5, purchase_price: 0, bar_code: '6901' },
  ],
  [
    { 价格: '￥1,280.00', 餐盒价格: '１．５', 库存: '1,000' },
    { price: 1280, box_fee: 1.5, inventory: 1000 },
  ],
  [{ 价格: '12。5' }, { price: 12.5 }],
  [{ 价格: '2,50' }, { price: undefined }],
  [
    { 价格: -5, 餐盒价格: '-1' },
    { price: undefined, box_fee: 0 },
  ],
  [{ 价格: 3.456 }, { price: 3.46 }],
])('the cells %j', async (cells, form) => expect((await goodsOf(cells)).form).toMatchObject(form))

it('marks supply prices as approved only for a user who may approve them', async () => {
  expect((await goodsOf({ 采购价: 5 })).is_auth).toBeUndefined()
  expect((await goodsOf({ 采购价: 0 }, true)).is_auth).toBeUndefined()
  expect((await goodsOf({ 采购价: 5 }, true)).is_auth).toBe(1)
})

it('takes specification rows only from the same category', async () => {
  const list = await parse([
    ['商品名称', '分类名称', '规格名称', '价格', '价格'],
    ['面', '主食', '小', 1, 8],
    ['面', '夜宵', '特大', 20],
    [undefined, '主食', '无名', 1],
    ['面 ', ' 主食', '大', 10],
    ['茶'],
  ])
  expect(
    list.map(({ title, goods }) => [title, goods.map(({ sku_list }) => sku_list.map(({ price }) => price))]),
  ).toEqual([
    ['主食', [[8, 10]]],
    ['夜宵', [[20]]],
    ['', [[]]],
  ])
})

it('names the lines that become neither a dish nor a size', () => {
  const rows = excelGoodsRows([
    ['商品名称', '分类名称', '规格名称'],
    ['可乐', '饮料'],
    [],
    ['可乐 ', '饮料'],
    ['可乐', '套餐'],
    ['面', '主食', '小'],
    ['面', '主食', '大'],
    ['面', '主食'],
    ['可乐', '饮料', '大瓶'],
  ])
  expect(leftOutRows(rows).map(({ line, title }) => [line, title])).toEqual([
    [4, '可乐'],
    [8, '面'],
    [9, '可乐'],
  ])
})

it('each size keeps the bar code of its own line', async () => {
  const [group] = await parse([
    ['商品名称', '规格名称', '条形码'],
    ['可乐', '330ml', '6901'],
    ['可乐', '500ml', 6902],
    ['可乐', '1L'],
  ])
  expect(group!.goods[0]!.sku_list.map(({ bar_code }) => bar_code)).toEqual(['6901', '6902', ''])
})

it.each(['xlsx', 'xls'] as const)('reads an %s file with formulas, links and merged cells', (bookType) => {
  const sheet = utils.aoa_to_sheet([
    ['主食', { t: 'n', f: '2*9', v: 18 }],
    [null, { t: 's', v: '图', l: { Target: 'https://a.test' } }],
  ])
  sheet['!merges'] = [utils.decode_range('A1:A2')]
  expect(firstSheetRows(write(utils.book_new(sheet), { bookType, type: 'array' }))).toEqual([
    ['主食', 18],
    ['主食', '图'],
  ])
})

it('the template has every header and can be imported', async () => {
  const rows = firstSheetRows(new Uint8Array(readFileSync('public/static/goods.xlsx')).buffer)
  expect(new Set(rows[0])).toEqual(new Set(Object.values(excelHeaders).flat()))
  const [noodles] = (await parse(rows))[0]!.goods
  expect(noodles!.sku_list).toHaveLength(2)
  expect(noodles!.attach_list.map(({ title, values }) => [title, values.length])).toEqual([
    ['辣度', 2],
    ['加料', 1],
  ])
})
