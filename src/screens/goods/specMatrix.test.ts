import { describe, expect, test } from 'vitest'
import type { GoodsAttach, GoodsSku, GoodsSpec } from '@/api/MerchantApi'
import { withLibraryGroups } from './editor/specs/attachGroups'
import { batch, cleanBatchAmount, newBatchValues } from './editor/specs/batchFill'
import { buildSkuList, matrixProblem, type PriceMode } from './editor/specs/skuList'
import {
  addAttr,
  addAttrValue,
  applyLibrarySpecs,
  delAttr,
  delChangeAttrValue,
  loadMatrix,
  rowSpan,
  setAttr,
  setAttrValue,
  valuesOfRow,
  type SkuRow,
  type SpecMatrix,
} from './specMatrix'

const spec = (id: number, title: string, ...values: string[]): GoodsSpec => ({
  id,
  title,
  values: values.map((value, index) => ({ id: id * 10 + index, title: value })),
})
const specs = () => [spec(1, '份量', '大', '小'), spec(2, '温度', '热', '冰', '常温')]

/** A table whose rows cost 1, 2, 3 and so on. */
function priced(attrList = specs()) {
  const matrix = loadMatrix(attrList, [], {})
  matrix.tableData.forEach((row, index) => (row.price = index + 1))
  return matrix
}
const prices = ({ tableData }: SpecMatrix) => tableData.map(({ price }) => price)
const titles = ({ attrList, tableData }: SpecMatrix) =>
  tableData.map((_row, index) =>
    valuesOfRow(attrList, index)
      .map(({ title }) => title)
      .join('/'),
  )

describe('rows', () => {
  test('the last specification changes fastest', () => {
    expect(titles(priced())).toEqual(['大/热', '大/冰', '大/常温', '小/热', '小/冰', '小/常温'])
  })

  test.each([
    [0, 0, 6, [3, 0, 0, 3, 0, 0]],
    [1, 0, 6, [1, 1, 1, 1, 1, 1]],
    [0, 1, 5, [2, 0, 2, 0]],
  ])('cells of specification %i are merged within rows %i to %i', (specIndex, start, end, spans) => {
    expect(spans.map((_span, index) => rowSpan(specs(), specIndex, start + index, { start, end }))).toEqual(spans)
  })

  const three = () => [spec(1, 'A', 'a', 'b'), spec(2, 'B', 'c', 'd'), spec(3, 'C', 'e', 'f')]
  test.each([
    [0, [1, 2, 3, 4, 5, 6, 7, 8, 0, 0, 0, 0]],
    [1, [1, 2, 3, 4, 0, 0, 5, 6, 7, 8, 0, 0]],
    [2, [1, 2, 0, 3, 4, 0, 5, 6, 0, 7, 8, 0]],
  ])('a value added to specification %i keeps what was typed, and so does its removal', (specIndex, expected) => {
    const matrix = priced(three())
    addAttrValue(matrix, specIndex, { images: 'main.png' })
    expect(prices(matrix)).toEqual(expected)
    expect(matrix.tableData.at(-1)).toMatchObject({ images: 'main.png', limit: 0, item: { status: 1 } })
    delChangeAttrValue(matrix, 2, specIndex)
    expect(prices(matrix)).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
  })

  test('removing a middle value takes only its rows', () => {
    const matrix = priced()
    delChangeAttrValue(matrix, 1, 1)
    expect([titles(matrix), prices(matrix)]).toEqual([
      ['大/热', '大/常温', '小/热', '小/常温'],
      [1, 3, 4, 6],
    ])
  })

  test('a new specification resets the rows, and without any there are none', () => {
    const matrix = priced([spec(1, '份量', '大', '小')])
    addAttr(matrix, {})
    expect(prices(matrix)).toEqual([0, 0])
    delAttr(matrix, 1, {})
    delAttr(matrix, 0, {})
    expect(matrixProblem(matrix, 'own', false)?.message).toBe('请填写多规格相关配置，或选择单规格')
  })

  test('stored combinations find their rows by ids in any order, also among values of one name', () => {
    const skus = [
      { ids: [20, 11], price: 5 },
      { ids: [10, 20], price: 4 },
      { ids: [99, 20], price: 9 },
    ] as GoodsSku[]
    const matrix = loadMatrix([spec(1, '份量', '大', '大'), spec(2, '温度', '热', '冰')], skus, {})
    expect(prices(matrix)).toEqual([4, 0, 5, 0])
    expect(matrix.tableData[0]).toMatchObject({ limit: 1, start_num: 1, item: { status: 0 } })
  })
})

describe('titles', () => {
  test('of two specifications the later loses the title; of two values the edited one', () => {
    const list = specs()
    expect(setAttr(list, '温度', 0)).toBe('温度规格已存在，不允许重复')
    expect(list.map(({ title }) => title)).toEqual(['温度', ''])
    expect(setAttrValue(list[0]!, '小', 0)).toBe('小属性已存在，不允许重复')
    expect(list[0]!.values.map(({ title }) => title)).toEqual(['', '小'])
    expect(setAttrValue(list[0]!, '', 1)).toBeUndefined()
  })

  test('a library entry is laid over the specifications from its position on', () => {
    const matrix = priced([spec(1, '份量', '大'), spec(2, '温', '热')])
    const library = [spec(7, '温度', '冰', '常温'), spec(8, '', '无'), spec(9, '糖度', '半糖', '全糖')]
    expect(applyLibrarySpecs(matrix, library, 1, {})).toEqual([])
    expect(titles(matrix)).toEqual(['大/冰/半糖', '大/冰/全糖', '大/常温/半糖', '大/常温/全糖'])
    expect(matrix.attrList.map(({ id }) => id)).toEqual([1, 2, 9])
    expect(matrix.attrList[1]!.values.map(({ id }) => id)).toEqual([20, 71])
  })

  test('an entry picked twice never gives two values one id', () => {
    const matrix = priced([spec(1, 'A', 'a'), spec(2, 'B', 'b')])
    for (const position of [0, 1]) applyLibrarySpecs(matrix, [spec(7, '温度', '冰', '常温')], position, {})
    expect(new Set(matrix.attrList.flatMap(({ values }) => values.map(({ id }) => id))).size).toBe(4)
  })

  test("an add-on entry's first group replaces the one it was picked in", () => {
    const groups = (...names: string[]) => names.map((title): GoodsAttach => ({ title, min: 0, max: 9, values: [] }))
    expect(withLibraryGroups(groups('甲', '乙'), groups('糖度', '', '小料'), 0)).toEqual(groups('糖度', '乙', '小料'))
  })
})

describe('batch fill', () => {
  test.each([
    ['-5', ''],
    ['a1', ''],
    ['12.345', '12.34'],
    ['１２。５', '12.5'],
    ['3，5', '3.5'],
    ['1,280.00', '1280.00'],
    ['123456789', '99999999'],
  ])('%s becomes "%s"', (typed, cleaned) => {
    expect(cleanBatchAmount(typed)).toBe(cleaned)
  })

  test('what is empty or 0 is not written, but a stock that has run out', () => {
    const { tableData } = priced()
    const size = { price: 1, inventory: 7, limit: 1, start_num: 3, store_price: 4 }
    Object.assign(tableData[0]!, size)
    batch(tableData, { ...newBatchValues(), store_price: '0', weight: 50 }, false)
    expect(tableData[0]).toMatchObject({ ...size, weight: 50 })
    batch(tableData, { ...newBatchValues(), inventory: 0, limit: 2 }, false)
    expect(tableData[0]).toMatchObject({ ...size, limit: 2 })
    batch(tableData, { ...newBatchValues(), inventory: 0, limit: 1 }, false)
    expect(tableData[0]).toMatchObject({ inventory: 0, limit: 1 })
  })

  test.each([
    [false, { price: '9.5' }],
    [true, { price: 1, item: { price: '9.5', purchase_price: 6, status: 1 } }],
  ])('the price, by request: %s', (byRequest, expected) => {
    const { tableData } = priced()
    Object.assign(tableData[0]!, { purchase_price: 6, item: { status: 0 } })
    batch(tableData, { ...newBatchValues(), price: '9.5' }, byRequest)
    expect(tableData[0]).toMatchObject(expected)
  })
})

describe('submission', () => {
  const noPrice = '价格需大于0哦~'
  test.each<[PriceMode, Partial<SkuRow>, string | undefined]>([
    ['own', {}, undefined],
    ['own', { price: 0, start_num: 0 }, noPrice],
    ['own', { price: undefined }, noPrice],
    ['own', { unit_num: 0 }, '起售/步长不允许小于1哦~'],
    ['own', { unit_num: undefined }, undefined],
    ['reviewer', { price: 0, start_num: 0 }, '起售/步长不允许小于1哦~'],
    ['reviewer', { purchase_price: 0 }, noPrice],
    ['reviewer', { purchase_price: 1 }, undefined],
    ['request', { item: { status: 1, price: 3 } }, noPrice],
    ['request', { item: { status: 1, price: 3, purchase_price: 2 } }, undefined],
    ['request', { price: 0, item: { status: 4 } }, undefined],
  ])('%s prices with %o', (mode, typed, message) => {
    const matrix = priced([spec(1, '份量', '大')])
    Object.assign(matrix.tableData[0]!, typed)
    expect(matrixProblem(matrix, mode, false)?.message).toBe(message)
  })

  test('weight comes first, then titles; a value emptied as a duplicate is refused', () => {
    const matrix = priced()
    setAttrValue(matrix.attrList[1]!, '热', 2)
    expect(matrixProblem(matrix, 'own', true)).toEqual({ message: '称重商品请填写重量信息', row: 0 })
    expect(matrixProblem(matrix, 'own', false)?.message).toBe('请完善规格值内容')
    matrix.attrList[0]!.title = null
    expect(matrixProblem(matrix, 'own', false)?.message).toBe('请完善填写规格内容')
  })

  test('the goods gets the lowest price and the capped sum of the stocks', () => {
    const matrix = priced([spec(1, '份量', '大', '中', '小'), spec(2, '温度', '热')])
    const typed = [{ price: '8', inventory: 100000000 }, { price: '10', inventory: 5 }, { price: 5 }]
    matrix.tableData.forEach((row, index) => Object.assign(row, typed[index]))
    expect(buildSkuList(matrix)).toMatchObject({
      price: 5,
      inventory: 99999999,
      skuList: [{ ids: [10, 20], inventory: 99999999 }, { ids: [11, 20] }, { ids: [12, 20] }],
    })
  })
})
