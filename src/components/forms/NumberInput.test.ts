// @vitest-environment happy-dom
import { createApp, defineComponent, h, nextTick, reactive, ref } from 'vue'
import { ElForm } from 'element-plus'
import { expect, it, vi } from 'vitest'
import { useRecord } from '@/core/record'
import { useHeldRecord } from './heldInput'
import NumberInput from './NumberInput.vue'
import { provideStrictLimits } from './strictLimits'
import { findUnfinishedInput } from './unfinishedInput'

type Props = {
  empty?: number | null
  required?: boolean
  positive?: boolean
  min?: number
  max?: number
  precision?: number
  unit?: string
}

/**
 * Mounts one NumberInput in a form over a reactive record and returns ways to act on it and read
 * it. The input writes straight into `record.model.amount`, so the tests see there exactly what a
 * save would send.
 */
function show(stored: number | null | undefined, props: Props = {}, isStrict = false) {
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
  const isThere = ref(true)
  const Form = defineComponent(() => {
    // Called in the setup of the component around the input, before the input is made, so that the
    // input can find it.
    if (isStrict) provideStrictLimits()
    return () => h(ElForm, { model: record.model }, () => isThere.value && input())
  })
  createApp(Form).mount(place)
  const field = () => place.querySelector('input')!
  return {
    record,
    text: () => field().value,
    notice: () => findUnfinishedInput(place)?.notice,
    // Setting `value` from a script fires no event, so the input event is sent by hand. The tick
    // lets Vue bring the model and the field in line before anything is read.
    async type(text: string) {
      field().value = text
      field().dispatchEvent(new Event('input'))
      await nextTick()
    },
    async leave() {
      field().dispatchEvent(new Event('blur'))
      await nextTick()
    },
    /** A dialog around it is closed and opened again, or its way of charging was left for another one. */
    async goAndReturn() {
      // False takes the input out, true makes a new one. What the old component remembered is
      // lost, while the record stays.
      for (const now of [false, true]) {
        isThere.value = now
        await nextTick()
      }
    },
  }
}

// Columns: the case, the stored number, the props, what the record must hold after emptying, and
// the notice that holds up the save. With `empty: 0` the record gets 0, which `positive` then
// refuses.
it.each<[string, number | undefined, Props, number | null, string | undefined]>([
  ['a stored number holds up the save', 5, {}, null, '请输入价格'],
  ['a number that was never stored does not', undefined, {}, null, undefined],
  ['unless it is required', undefined, { required: true }, null, '请输入价格'],
  ['an empty field that stands for no limit', 5, { empty: null }, null, undefined],
  ['one that stands for 0', 5, { empty: 0 }, 0, undefined],
  ['one that stands for 0, where 0 is refused', 5, { empty: 0, positive: true }, 0, '价格必须大于0'],
])('emptied: %s', async (_name, stored, props, sent, notice) => {
  const field = show(stored, props)
  // A lone minus counts as empty too. The 7 before it gives each round a number to lose, and shows
  // in the second row that a number merely typed doesn't count as stored.
  for (const emptied of ['', '-']) {
    await field.type('7')
    await field.type(emptied)
    expect([field.record.model.amount, field.notice()]).toEqual([sent, notice])
  }
  await field.type('8')
  expect([field.record.model.amount, field.notice()]).toEqual([8, undefined])
})

// Each row starts from a stored 500, so 500 in the fourth column means that the typed figure was
// refused. Too large a figure is cut to the limit, 105 to 100, unless limits are strict or the
// unit is % or 折. A comma may be a decimal sign, as in 3,5, or a thousands separator, as in
// 1,280.5.
it.each<[typed: string, Props, isStrict: boolean, number, string | undefined]>([
  ['8.005', { precision: 2 }, false, 8, undefined],
  ['1.5', { precision: 0 }, false, 2, undefined],
  ['3,5', { precision: 2 }, false, 3.5, undefined],
  ['0，125', { precision: 3 }, false, 0.125, undefined],
  ['1,280.5', { precision: 2 }, false, 1280.5, undefined],
  ['6,.5', { precision: 2 }, false, 6.5, undefined],
  ['105', { max: 100 }, false, 100, undefined],
  ['105', { max: 100 }, true, 500, '价格不能大于100'],
  ['105', { max: 100, unit: '%' }, false, 500, '价格不能大于100'],
  ['95', { max: 10, unit: '折' }, false, 500, '价格不能大于10'],
])('typed: %s into %j, strict: %s', async (typed, props, isStrict, sent, notice) => {
  const field = show(500, props, isStrict)
  // Only what is typed here is measured.
  expect(field.notice()).toBeUndefined()
  await field.type(typed)
  expect([field.record.model.amount, field.notice()]).toEqual([sent, notice])
  // 7 fits the limit of every row, so a notice about the figure before it has to go.
  await field.type('7')
  expect(field.notice()).toBeUndefined()
})

// The minus is dropped when the least is 0 or more, so -5 becomes 5, and kept when the least is
// below 0 or not given. The full-width minus is treated the same. A minus alone leaves the field
// empty and the record null.
it.each([
  ['-5', 0, '5', 5],
  ['－5', 0, '5', 5],
  ['8-', 0, '8', 8],
  ['-', 0, '', null],
  ['-5', 0.01, '5', 5],
  ['-5', -10, '-5', -5],
  ['－5', undefined, '-5', -5],
])('a minus, typed as %s where the least is %s', async (typed, min, shown, sent) => {
  const field = show(12, { min, precision: 2 })
  await field.type(typed)
  expect([field.text(), field.record.model.amount]).toEqual([shown, sent])
})

// 5 lies within the limit of 100, 500 is itself beyond it, and null is empty: a refused figure
// must give back each of them unchanged.
it.each([5, 500, null])(
  'a refused figure stays in sight, but never reaches the record, which holds %s',
  async (stored) => {
    const field = show(stored, { max: 100 }, true)
    // Typed digit by digit, 1 and 10 are allowed on the way to 105. The record must return to the
    // stored value and not stay at 10.
    for (const text of ['1', '10', '105']) await field.type(text)
    await field.leave()
    expect([field.text(), field.notice(), field.record.model.amount]).toEqual(['105', '价格不能大于100', stored])
    // Emptying is a valid step in between, yet the refused 106 must bring back the stored value
    // and not the null.
    await field.type('')
    await field.leave()
    await field.type('106')
    expect(field.record.model.amount).toBe(stored)
    // The new input knows only the record, so the refused 105 and its notice are gone. Even a
    // stored 500 raises no notice here.
    await field.goAndReturn()
    expect([field.text(), field.notice(), field.record.model.amount]).toEqual([`${stored ?? ''}`, undefined, stored])
    // Once 10.5 is accepted and the field left, it is the value to fall back to: 125 gives 10.5,
    // no longer the one stored at first.
    await field.type('10.5')
    await field.leave()
    expect([field.text(), field.notice(), field.record.model.amount]).toEqual(['10.5', undefined, 10.5])
    await field.type('125')
    expect(field.record.model.amount).toBe(10.5)
  },
)

it('forgets that it was emptied when another record is shown', async () => {
  const field = show(5)
  await field.type('')
  // The amount is null before and after, so only the new model object tells that this is another
  // record.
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
  // Gives the save something to send. It isn't awaited yet, so that the field is emptied while the
  // save is under way.
  state.record.value.title = '新'
  const saving = state.save()
  const field = place.querySelector('input')!
  field.value = ''
  field.dispatchEvent(new Event('input'))
  await saving
  // The record is read again after the save, and the source still says 5. The emptied field must
  // win over it.
  await vi.waitFor(() => expect(state.loading.value).toBe(false))
  await nextTick()
  expect([state.record.value.amount, findUnfinishedInput(place)?.notice]).toEqual([null, '请输入价格'])
})

it('is emptied also where its first number was typed and saved here', async () => {
  let stored = { amount: null as unknown }
  // The write replaces `stored`, so the next read returns the saved 5 although the record began
  // with null.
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
    // Looked up at each call, as the element may have been replaced since the last one.
    const field = place.querySelector('input')!
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  type('5')
  await state.save()
  await vi.waitFor(() => expect(state.loading.value).toBe(false))
  await nextTick()
  // The 5 was saved, so it now counts as a stored number and its loss holds up the save.
  type('')
  await nextTick()
  expect(findUnfinishedInput(place)?.notice).toBe('请输入价格')
})

it('is emptied also after its form made place for another one, even where that input brings the field up', async () => {
  // `limit` is empty from the start and must never be the one reported. `hasFee` is stored as
  // false, so the fee field shows only through a change made here.
  const stored = { id: 1, amount: 5 as number | null, limit: null, hasFee: false, fee: 3 as number | null }
  const state = useRecord(async () => ({ item: { ...stored } }), vi.fn())
  await state.load()
  const isShown = ref(true)
  const input = (field: 'amount' | 'limit' | 'fee', name: string) =>
    h(NumberInput, {
      key: field,
      modelValue: state.record.value[field],
      'onUpdate:modelValue': ((now: null) => (state.record.value[field] = now)) as never,
      'aria-label': name,
    })
  const Form = defineComponent(() => {
    useHeldRecord(state)
    const fields = () => [
      input('limit', '上限'),
      state.record.value.hasFee ? input('fee', '费用') : input('amount', '价格'),
    ]
    return () => h(ElForm, { model: state.record.value }, fields)
  })
  const place = document.createElement('div')
  createApp(defineComponent(() => () => isShown.value && h(Form))).mount(place)
  for (const [hasFee, notice] of [
    [false, '请输入价格'],
    [true, '请输入费用'],
  ] as const) {
    state.record.value.hasFee = hasFee
    await nextTick()
    const field = place.querySelectorAll('input')[1]!
    field.value = ''
    field.dispatchEvent(new Event('input'))
    await nextTick()
    // The form is gone while the record starts over. The emptied field, and in the second round
    // also the choice that shows it, has to be put back when the new form appears.
    isShown.value = false
    await nextTick()
    await state.startOver()
    isShown.value = true
    await vi.waitFor(() => expect(state.record.value[hasFee ? 'fee' : 'amount']).toBeNull())
    await nextTick()
    expect(findUnfinishedInput(place)?.notice).toBe(notice)
  }
})

it('leaves alone what another window has emptied', async () => {
  const stored = { amount: 5 as number | null }
  const state = useRecord(async () => ({ item: { ...stored } }), vi.fn())
  await state.load()
  const place = document.createElement('div')
  const input = () => h(NumberInput, { modelValue: state.record.value.amount, 'aria-label': '价格' })
  createApp(defineComponent(() => () => h(ElForm, { model: state.record.value }, input))).mount(place)
  // Nothing is typed here: the null comes with the second read, so the empty field is no
  // unfinished input.
  stored.amount = null
  await state.load()
  await nextTick()
  expect([place.querySelector('input')!.value, findUnfinishedInput(place)]).toEqual(['', undefined])
})
