import { createApp, defineComponent, h, nextTick, reactive } from 'vue'
import { ElForm } from 'element-plus'
import { expect, it, vi } from 'vitest'
import { useRecord } from '@/core/record'
import NumberInput from './NumberInput.vue'
import { findUnfinishedInput } from './unfinishedInput'

type Props = { empty?: number | null; required?: boolean; positive?: boolean }

function show(stored: number | null | undefined, props: Props = {}) {
  const record = reactive({ model: { amount: stored } as { amount?: number | null } })
  const place = document.createElement('div')
  const write = (amount?: number | null) => (record.model.amount = amount)
  const input = () =>
    h(NumberInput, {
      ...props,
      modelValue: record.model.amount,
      'onUpdate:modelValue': write as never,
      'aria-label': '价格',
    })
  createApp(defineComponent(() => () => h(ElForm, { model: record.model }, input))).mount(place)
  const field = place.querySelector('input')!
  return {
    record,
    notice: () => findUnfinishedInput(place)?.notice,
    async type(text: string) {
      field.value = text
      field.dispatchEvent(new Event('input'))
      await nextTick()
    },
  }
}

it.each<[string, number | undefined, Props, number | null, string | undefined]>([
  ['a stored number holds up the save', 5, {}, null, '请输入价格'],
  ['a number that was never stored does not', undefined, {}, null, undefined],
  ['unless it is required', undefined, { required: true }, null, '请输入价格'],
  ['an empty field that stands for no limit', 5, { empty: null }, null, undefined],
  ['one that stands for 0', 5, { empty: 0 }, 0, undefined],
  ['one that stands for 0, where 0 is refused', 5, { empty: 0, positive: true }, 0, '价格必须大于0'],
])('emptied: %s', async (_name, stored, props, sent, notice) => {
  const field = show(stored, props)
  await field.type('7')
  await field.type('')
  expect([field.record.model.amount, field.notice()]).toEqual([sent, notice])
  await field.type('8')
  expect([field.record.model.amount, field.notice()]).toEqual([8, undefined])
})

it('forgets that it was emptied when another record is shown', async () => {
  const field = show(5)
  await field.type('')
  field.record.model = { amount: null }
  await nextTick()
  expect(field.notice()).toBeUndefined()
})

it('is still emptied when its record was read again after a save', async () => {
  const stored = { amount: 5, title: '' }
  const state = useRecord(async () => ({ item: { ...stored } }), vi.fn())
  await state.load()
  const place = document.createElement('div')
  const write = (amount: unknown) => (state.record.value.amount = amount as number)
  const input = () =>
    h(NumberInput, { modelValue: state.record.value.amount, 'onUpdate:modelValue': write, 'aria-label': '价格' })
  createApp(defineComponent(() => () => h(ElForm, { model: state.record.value }, input))).mount(place)
  state.record.value.title = '新'
  const saving = state.save()
  const field = place.querySelector('input')!
  field.value = ''
  field.dispatchEvent(new Event('input'))
  await saving
  await vi.waitFor(() => expect(state.loading.value).toBe(false))
  await nextTick()
  expect([state.record.value.amount, findUnfinishedInput(place)?.notice]).toEqual([null, '请输入价格'])
})

it('is emptied also where its first number was typed and saved here', async () => {
  let stored = { amount: null as unknown }
  const state = useRecord(
    async () => ({ item: { ...stored } }),
    async (record: typeof stored) => void (stored = record),
  )
  await state.load()
  const place = document.createElement('div')
  const write = (amount: unknown) => (state.record.value.amount = amount)
  const input = () =>
    h(NumberInput, {
      modelValue: state.record.value.amount as number,
      'onUpdate:modelValue': write,
      'aria-label': '价格',
    })
  createApp(defineComponent(() => () => h(ElForm, { model: state.record.value }, input))).mount(place)
  const type = (text: string) => {
    const field = place.querySelector('input')!
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  type('5')
  await state.save()
  await vi.waitFor(() => expect(state.loading.value).toBe(false))
  await nextTick()
  type('')
  await nextTick()
  expect(findUnfinishedInput(place)?.notice).toBe('请输入价格')
})
