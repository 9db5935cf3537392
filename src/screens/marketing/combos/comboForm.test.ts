/*
 * Pins down the rules a set meal has to meet before it is saved, and how its groups are filled,
 * priced and checked. The cases start from one valid form and change a few fields, so a message
 * that appears comes from that change. Expected lists are compared whole and in order, which also
 * proves that no further problem is told.
 */
import { expect, it } from 'vitest'
import { comboBody, comboProblems, comboToForm, newCombo, type ComboForm } from './comboForm'
import { groupProblems, highestPrice, newGroup, skuOf, withGoods } from './groups/comboGroups'

const noodles = { goods_id: 1, title: '面', thumb: '', price: 12.5, is_type: 1, num: 4 }
const valid: ComboForm = {
  ...newCombo(),
  discount: 9.99,
  tableware_num: 2,
  start_at: 100,
  end_at: 200,
  set_meal: [{ ...newGroup(), title: '主食', goods_list: [noodles] }],
}

// An undefined entry stands for a problem without a message, as for the unknown offer kind 0. A
// discount of 10 hides the missing end because value problems end the checks, whereas a missing
// end and a missing number of people are told together.
it.each<[Partial<ComboForm>, (string | undefined)[]]>([
  [{}, []],
  [{ discount: 10, end_at: undefined }, ['请输入正确的折扣（0~9.99）']],
  [{ types: 3, discount: 0 }, ['请输入正确的立减金额']],
  [{ types: 3, discount: 50 }, ['立减金额必须小于原价50.00元']],
  [{ set_meal_type: 3, times_count: 5, types: 3, discount: 50 }, []],
  [{ inventory: 100001 }, ['请输入正确的库存（0~100000）']],
  [{ inventory: undefined }, ['请输入正确的库存（0~100000）']],
  [{ limit_types: 3, max_number: undefined }, ['请输入限购份数']],
  [{ end_at: undefined, tableware_num: 0 }, ['请输入活动时间', '请填写最大人数']],
  [{ types: 0 }, [undefined]],
  [{ set_meal_type: 3, tableware_num: undefined }, ['请填写次卡使用次数']],
  [{ set_meal_type: 2, discount: undefined }, ['请选择红包']],
  [{ set_meal_type: 2, scene: [3], set_meal: [newGroup()] }, []],
])('a set meal with %j is refused with %j', (change, messages) => {
  expect(comboProblems({ ...valid, ...change }).map(({ message }) => message)).toEqual(messages)
})

// The goods cost 12.5 × 4 = 50. A stored reduction of 60 passes while only the title changes, but
// lowering it to 55 is a change of the offer and is checked again.
it('refuses a reduction above the goods only when the offer was changed', () => {
  const stored = { ...valid, types: 3, discount: 60 }
  expect(comboProblems({ ...stored, set_meal_title: '新名称' }, stored)).toEqual([])
  expect(comboProblems({ ...stored, discount: 55 }, stored)).toHaveLength(1)
})

it('switches an ended set meal on again only with an end in the future', () => {
  const form = comboToForm({ id: 1, status: 2, end_at: 200, max_number: 7 })
  // The stored end is 50 and the new one 200. At 150 the old end is past and the new one ahead, so
  // the status becomes 1. At 250 both are past, and at 40 the set meal hasn't ended yet, so status
  // 2 stays.
  const context = { storedEnd: 50, orderLimit: 5 }
  expect(comboBody(form, { ...context, now: 150 })).toMatchObject({ status: 1, max_number: 7, order_limit_types: 3 })
  expect(comboBody(form, { ...context, now: 250 }).status).toBe(2)
  expect(comboBody(form, { ...context, now: 40 }).status).toBe(2)
})

it('adds no goods twice, and leaves the counts of those that are there', () => {
  const picked = [1, 2, 3].map((id) => ({ id, title: '', thumb: '', price: 1, start_num: id }))
  expect(withGoods([{ ...noodles, sku_id: 9, num: 5 }], picked)).toMatchObject([
    { goods_id: 1, sku_id: 9, num: 5 },
    { goods_id: 2, num: 2 },
    { goods_id: 3, num: 3 },
  ])
})

// The optional group counts 9 × 2 = 18 and the fixed one 12.5 × 4 = 50, together 68.
it('takes the dearest goods of an optional group for each of its portions', () => {
  const choice = {
    ...newGroup(),
    is_select: 1,
    select_num: 2,
    goods_list: [9, 3, 5].map((price) => ({ ...noodles, num: 1, price })),
  }
  expect(highestPrice([choice, { ...newGroup(), goods_list: [noodles] }])).toBe(68)
})

it('finds a specification by its values in any order', () => {
  const skus = [
    [1, 3],
    [2, 3],
  ].map((ids, id) => ({ id, ids, price: 1, inventory: 0, limit: 0 })) as never
  expect(skuOf(skus, [3, 2])?.id).toBe(1)
  // A choice that isn't finished has the right length but lacks one of the values, so it matches
  // nothing.
  expect(skuOf(skus, [3, undefined])).toBeUndefined()
})

it('checks every group, but tells of missing goods only first', () => {
  // The blank first group lacks a title and goods, yet only the title is told, since a problem is
  // already listed by then. The second group is still checked for its specification.
  const unspecified = { ...newGroup(), title: '饮品', goods_list: [{ ...noodles, is_type: 2 }] }
  expect(groupProblems([newGroup(), unspecified])).toEqual(['请填写第1分组名称', '第2分组中多规格商品未选择规格'])
  expect(groupProblems([{ ...newGroup(), title: '主食' }])).toEqual(['请在第1分组选择商品'])
  const choice = { ...newGroup(), title: '小吃', is_select: 1, goods_list: [noodles, { ...noodles, goods_id: 2 }] }
  expect(groupProblems([{ ...choice, select_num: 2 }])).toEqual([])
  expect(groupProblems([{ ...choice, select_num: 3 }])).toEqual(['第1分组只有2种商品，不能任选3份'])
})
