// @vitest-environment happy-dom
import { createApp, h, nextTick, reactive, type Component } from 'vue'
import { ElForm, ElFormItem } from 'element-plus'
import { expect, it } from 'vitest'
import { findUnfinishedInput } from '../forms/unfinishedInput'
import PeriodList from './PeriodList.vue'
import TimeInput from './TimeInput.vue'
import WeekdaySelect from './WeekdaySelect.vue'

/**
 * Shared by the first case, where a complete period stands before an incomplete one: one good row
 * must not hide the bad one.
 */
const breakfast = { s: '07:00', e: '10:00' }

// Each row gives a field, its value, extra props and the expected notice. `undefined` means that
// the field counts as finished, as an empty list does with `min: 0`, while `null` without that
// prop does not.
it.each<[string, Component, unknown, object, string | undefined]>([
  ['a period without its end', PeriodList, [breakfast, { s: '11:00', e: '' }], {}, '营业时间格式不正确'],
  ['no period where one is needed', PeriodList, null, {}, '营业时间格式不正确'],
  ['no period where that means the whole day', PeriodList, [], { min: 0 }, undefined],
  ['a period past midnight', PeriodList, [{ s: '22:00', e: '02:00' }], {}, undefined],
  ['what only shows', PeriodList, [], { disabled: true }, undefined],
  ['a week without a day', WeekdaySelect, [], { name: '活动周期' }, '请选择活动周期'],
  ['a week with a day', WeekdaySelect, [7], {}, undefined],
  ['a period that special days may narrow', WeekdaySelect, [], { buttons: true }, undefined],
])('%s', async (_case, field, value, props, notice) => {
  const place = document.createElement('div')
  // The label is 营业时间 in all cases, yet the week without a day expects 活动周期 in its notice, which
  // is the `name` it was given.
  const item = () => h(ElFormItem, { label: '营业时间' }, () => h(field, { ...props, modelValue: value }))
  createApp({ render: () => h(ElForm, { model: reactive({}) }, item) }).mount(place)
  await nextTick()
  expect(findUnfinishedInput(place)?.notice).toBe(notice)
  // The mark in the page has to agree with the notice: exactly one marked element where there is a
  // notice, and none where the field is finished.
  expect(place.querySelectorAll('[data-refused]')).toHaveLength(notice ? 1 : 0)
})

// Rows without a third entry expect no notice. The last one keeps the earlier time 09:00, because
// 25:00 is refused and never reaches the model.
it.each([
  ['22.30', '22:30'],
  ['22。45', '22:45'],
  ['22点', '22:00'],
  ['', ''],
  ['25:00', '09:00', '“25:00”不是时间，请输入结束时间，如 22:30'],
])('the time "%s" is read as %s', async (text, time, notice?: string) => {
  // Attached to the document, unlike the place in the test above, since `focus()` and `blur()`
  // work only on connected elements.
  const place = document.body.appendChild(document.createElement('div'))
  const period = reactive({ e: '09:00' })
  // An update without a value is stored as '', the form in which the model keeps a missing time.
  const update = (now = '') => (period.e = now)
  createApp({
    render: () => h(TimeInput, { placeholder: '结束时间', modelValue: period.e, 'onUpdate:modelValue': update }),
  }).mount(place)
  await nextTick()
  const field = place.querySelector('input')!
  field.focus()
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  field.blur()
  await nextTick()
  expect([period.e, findUnfinishedInput(place)?.notice]).toEqual([time, notice])
  // The shown text has spaces around the colon, so 22:30 appears as "22 : 30". It is polled
  // because it may settle later than the model. After 25:00 the field shows 09 : 00 again, while
  // the notice still quotes what was typed.
  await expect.poll(() => field.value).toBe(time.replace(':', ' : '))
})
