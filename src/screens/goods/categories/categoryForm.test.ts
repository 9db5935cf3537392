import { expect, test } from 'vitest'
import { categoryOf, categoryProblem, formOf, newCategory, type CategoryForm } from './categoryForm'

const breakfast = { s: '06:00', e: '10:00' }
const night = { s: '22:00', e: '02:00' }

test.each<[Partial<CategoryForm>, string | undefined]>([
  [{ is_all_day: 2, periods: [night, breakfast] }, undefined],
  [{ is_all_day: 1, periods: [{ s: '06:00', e: '' }] }, undefined],
  [{ is_all_day: 2, periods: [breakfast, { s: '11:00', e: '' }], is_week: 1 }, '销售时间格式不正确'],
  [{ is_all_day: 2, periods: [] }, '销售时间格式不正确'],
  [{ is_week: 1 }, '请选择销售周期'],
])('%j is refused with %s', (fields, message) => {
  expect(categoryProblem({ ...newCategory(), ...fields })).toEqual(message && { type: 'error', message })
})

test('edited periods are sent only while the category keeps to periods', () => {
  const form = {
    ...formOf({ id: 1, merchant_id: 1, title: '早餐', status: 1, work_at: [breakfast] }),
    periods: [night],
  }
  expect(categoryOf({ ...form, is_all_day: 1 }).work_at).toEqual([breakfast])
  expect(categoryOf({ ...form, is_all_day: 2 }).work_at).toEqual([night])
  expect(categoryOf(form)).not.toHaveProperty('periods')
})
