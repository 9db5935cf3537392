// @vitest-environment happy-dom
import { createApp, h, nextTick, reactive, shallowRef, type Component } from 'vue'
import { ElForm } from 'element-plus'
import { ElOption } from 'element-plus/es/components/select/index.mjs'
import { beforeEach, describe, expect, it } from 'vitest'
import { findUnfinishedInput } from '../forms/unfinishedInput'
import LongSelect from './LongSelect.vue'
import PageCascader from './PageCascader.vue'
import PageSelect from './PageSelect.vue'

const banks = [
  { value: 1, label: '招商银行' },
  { value: 2, label: '农业银行' },
  { value: 3, label: '中国银行' },
  { value: 4, label: '中国银行（香港）' },
]
const options = () => banks.map((bank) => h(ElOption, bank))
const controls: Record<string, [Component, object, (() => unknown)?]> = {
  select: [PageSelect, {}, options],
  'select over a long list': [LongSelect, { options: banks }],
  cascader: [PageCascader, { options: banks, props: { emitPath: false } }],
}

beforeEach(() => void (document.body.innerHTML = ''))

async function mount(
  control: Component,
  props: object,
  slot?: () => unknown,
  around: Component | string = ElForm,
  bank: unknown = 1,
) {
  const place = document.body.appendChild(document.createElement('div'))
  const form = reactive({ bank })
  const model = shallowRef<object>(form)
  const app = createApp({
    render: () =>
      h(around as Component, { model: model.value } as object, () => [
        h(
          control,
          {
            filterable: true,
            ...props,
            modelValue: form.bank,
            'onUpdate:modelValue': (now: unknown) => (form.bank = now),
          },
          slot,
        ),
        h('textarea'),
      ]),
  })
  app.mount(place)
  await nextTick()
  const field = [...place.querySelectorAll('input')].at(-1)!
  const other = place.querySelector('textarea')!
  return {
    form,
    field,
    async type(text: string) {
      field.focus()
      field.value = text
      field.dispatchEvent(new Event('input', { bubbles: true }))
      await nextTick()
    },
    async leave() {
      other.focus()
      await new Promise((done) => setTimeout(done))
    },
    async showAnother() {
      model.value = {}
      await nextTick()
    },
    notice: () => findUnfinishedInput(place)?.notice,
  }
}

describe.each(Object.entries(controls))('%s', (_name, [control, props, slot]) => {
  it.each<[string, unknown, boolean?]>([
    [' 农业银行 ', 2],
    ['中国银行', 3],
    ['农业', 1, true],
    ['银行', 1, true],
    ['工商银行', 1, true],
    ['', 1],
  ])('"%s" typed and left', async (text, chosen, isHeldUp) => {
    const { form, type, leave, notice } = await mount(control, props, slot)
    await type(text)
    await leave()
    expect([form.bank, notice()]).toEqual([chosen, isHeldUp ? `“${text}”没有选中，请从列表中选择` : undefined])
  })

  it('Enter takes the only one found', async () => {
    const { form, field, type, leave, notice } = await mount(control, props, slot)
    await type('农业')
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await leave()
    expect([form.bank, notice()]).toEqual([2, undefined])
  })

  it('what holds up the save goes when the person comes back, and with another record', async () => {
    const { field, type, leave, notice, showAnother } = await mount(control, props, slot)
    await type('银行')
    await leave()
    expect(notice()).toBeTruthy()
    field.focus()
    await leave()
    expect(notice()).toBeUndefined()

    await type('银行')
    await leave()
    expect(notice()).toBeTruthy()
    await showAnother()
    expect(notice()).toBeUndefined()
  })

  it('a filter is left as it was', async () => {
    const { form, type, leave } = await mount(control, props, slot, 'section')
    await type('农业')
    await leave()
    expect(form.bank).toBe(1)
  })
})

it('after a pick, the word that found it is no more than a search', async () => {
  const { form, type, leave, notice } = await mount(PageSelect, { multiple: true }, options, ElForm, [1])
  await type('中国')
  document.querySelectorAll<HTMLElement>('[role=option]')[2]!.click()
  await leave()
  expect([form.bank, notice()]).toEqual([[1, 3], undefined])
  await type('农业银行')
  await leave()
  expect(form.bank).toEqual([1, 3, 2])
})

it('a cascader for several takes a typed one too', async () => {
  const settings = { options: banks, props: { multiple: true, emitPath: false } }
  const { form, type, leave, notice } = await mount(PageCascader, settings, undefined, ElForm, [1])
  await type('农业银行')
  await leave()
  expect(form.bank).toEqual([1, 2])
  await type('银行')
  await leave()
  expect([form.bank, notice()]).toEqual([[1, 2], expect.stringContaining('请从列表中选择')])
})
