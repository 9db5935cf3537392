/*
 * Follows one form through three picks in a row, each building on what the last one brought.
 */
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { takeFacts } from './pickedFacts'

it('what a picked user lacks stays as it was typed, but not as the user before had it', () => {
  const form = reactive({ names: '', mobile: '13800000000' })
  takeFacts(form, { names: '林小禾', mobile: '' })
  expect(form).toEqual({ names: '林小禾', mobile: '13800000000' })
  // 林小禾 came from the previous pick, so the missing name empties it.
  takeFacts(form, { names: '', mobile: '13900000000' })
  expect(form).toEqual({ names: '', mobile: '13900000000' })
  form.names = '陈嘉禾'
  // The name was typed by hand and stays; the mobile came from the last pick and goes.
  takeFacts(form, { names: '', mobile: '' })
  expect(form).toEqual({ names: '陈嘉禾', mobile: '' })
})
