/*
 * Checks what a category's form is filled with and what is sent back from it.
 */
import { expect, test } from 'vitest'
import { categoryOf, formOf } from './categoryForm'

const breakfast = { s: '06:00', e: '10:00' }
const night = { s: '22:00', e: '02:00' }

test('edited periods are sent only while the category keeps to periods', () => {
  const form = {
    ...formOf({ id: 1, merchant_id: 1, title: '早餐', status: 1, work_at: [breakfast] }),
    periods: [night],
  }
  // Each call spreads the form into a new object, so `form.work_at` still holds breakfast after
  // the periods were written over it for 2.
  expect(categoryOf({ ...form, is_all_day: 1 }).work_at).toEqual([breakfast])
  expect(categoryOf({ ...form, is_all_day: 2 }).work_at).toEqual([night])
  expect(categoryOf(form)).not.toHaveProperty('periods')
})

test('a category from an import is shown where nobody has hidden it', () => {
  // The missing `is_takeout` becomes 1; a 2 is truthy and stays.
  const category = { id: 1, merchant_id: 1, title: '早餐', status: 1, is_store: 2 }
  expect(formOf(category)).toMatchObject({ is_takeout: 1, is_store: 2 })
})
