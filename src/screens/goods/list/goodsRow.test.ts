import { expect, test } from 'vitest'
import type { GoodsItem } from '@/api/MerchantApi'
import { changedRow, rowProblem, type RowChanges } from './goodsRow'

const row = {
  id: 1,
  title: '牛肉面',
  is_type: 1,
  price: '18.50',
  store_price: '17',
  box_fee: 1,
  inventory: 5,
} as GoodsItem

test('a saved row has numbers for its prices, and 0 for an unset index and for emptied fees', () => {
  expect(changedRow(row, {})).toEqual({ ...row, price: 18.5, store_price: 17, sort: 0 })
  expect(changedRow(row, { store_price: undefined, box_fee: undefined })).toMatchObject({ store_price: 0, box_fee: 0 })
})

test('a sold-out goods has no unlimited stock', () => {
  expect(changedRow({ ...row, limit: 2 }, { inventory: 0 })).toMatchObject({ inventory: 0, limit: 1 })
  expect(changedRow({ ...row, limit: 2, inventory: 0 }, { is_up: 1 })).toMatchObject({ inventory: 0, limit: 2 })
})

test.each<[RowChanges, string | undefined]>([
  [{ price: 0, store_price: 0, inventory: 0 }, undefined],
  [{ price: -0.01, inventory: -1 }, '价格不可小于0哦~'],
  [{ price: undefined }, '价格不可小于0哦~'],
  [{ price: '面议' }, '价格不可小于0哦~'],
  [{ store_price: -1 }, '价格不可小于0哦~'],
  [{ store_price: '面议' }, '价格不可小于0哦~'],
  [{ inventory: -1, pack_fee: -1 }, '库存不可小于0哦~'],
  [{ inventory: undefined }, '库存不可小于0哦~'],
  [{ pack_fee: -1 }, '包装费不可小于0哦~'],
  [{ title: ' ' }, '商品标题不能为空'],
])('%o is refused with %s', (changes, message) => {
  expect(rowProblem(changedRow(row, changes), changes)).toEqual(message && { type: 'error', message })
})

test('a goods that was stored without a stock can still be saved', () => {
  expect(rowProblem(changedRow({ ...row, inventory: null as never }, { is_up: 2 }))).toBeUndefined()
})

test('a goods that was stored without a price can be taken off sale, but not put on', () => {
  const unpriced = { ...row, price: null as never }
  expect(rowProblem(changedRow(unpriced, { is_up: 2 }))).toBeUndefined()
  expect(rowProblem(changedRow(unpriced, { is_up: 1 }))).toMatchObject({ message: '价格不可小于0哦~' })
})
