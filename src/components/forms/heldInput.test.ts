// @vitest-environment happy-dom
import { createApp, h, nextTick, reactive, ref, type App, type Ref, type VNode } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { notifyWarning } from '@/core/notice'
import { useRecord } from '@/core/record'
import { RequestError } from '@/core/request'
import { sleep } from '@/core/tools'
import { provideFormHolder, type FormHolder } from '../overlays/unsavedInput'
import { useHeldDraft, useHeldRecord } from './heldInput'

vi.mock('@/core/notice')
let app: App | undefined
afterEach(() => {
  app?.unmount()
  vi.clearAllMocks()
})

/** A screen with one form, which can be taken away. */
function screen(useForm: () => void, given: Record<string, unknown> = {}, drawInside: () => VNode[] = () => []) {
  const isShown = ref(true)
  let holder!: FormHolder
  const Form = { name: 'Form', setup: useForm, render: () => h('div', drawInside()) }
  const Screen = {
    name: '/screen',
    setup() {
      holder = provideFormHolder()
      for (const [name, input] of Object.entries(given)) holder.hold(name, input)
    },
    render: () => (isShown.value ? h(Form) : null),
  }
  app = createApp(Screen)
  app.mount(document.createElement('div'))
  return { holder, isShown }
}

it.each([
  ['saved', false],
  ['refused', true],
])('a form that goes while it is being saved is unsaved only if that fails: %s', async (answer, isUnsaved) => {
  const stored = { id: 1, title: '', sort: 1 }
  let settle = () => {}
  const write = vi.fn(
    () =>
      new Promise<void>((resolve, reject) => {
        settle = () => (answer === 'saved' ? resolve() : reject(new RequestError('已处理')))
      }),
  )
  const state = useRecord(async () => ({ item: { ...stored } }), write, { again: false })
  await state.load()
  const { holder, isShown } = screen(() => useHeldRecord(state))
  state.record.value.title = '新'
  expect(holder.isChanged()).toBe(true)
  // What another window has saved is no input.
  stored.sort = 2
  const saving = state.save()
  await vi.waitFor(() => expect(write).toHaveBeenCalled())
  isShown.value = false
  await nextTick()
  expect(holder.isChanged()).toBe(false)
  settle()
  await saving
  await nextTick()
  expect(holder.isChanged()).toBe(isUnsaved)
})

it('input of a save that is refused late is there in the form that is shown again by then, but not over newer input', async () => {
  const shown = ref(1)
  let refuse = () => {}
  const write = vi.fn(() => new Promise((_, reject) => (refuse = () => reject(new RequestError('已处理')))))
  const read = async () => {
    await sleep(1)
    return { item: { id: shown.value, title: '', remark: '' } }
  }
  const state = useRecord(read, write, { of: () => shown.value })
  screen(() => useHeldRecord(state))
  await vi.waitFor(() => expect(state.ready.value).toBe(true))
  Object.assign(state.record.value, { title: '旧', remark: '急' })
  const saving = state.save()
  await vi.waitFor(() => expect(write).toHaveBeenCalled())
  for (const id of [2, 1]) {
    shown.value = id
    await vi.waitFor(() => expect(state.record.value.id).toBe(id))
  }
  state.record.value.title = '新'
  refuse()
  await saving
  await vi.waitFor(() => expect(state.record.value).toEqual({ id: 1, title: '新', remark: '急' }))
})

it.each(['', '新'])(
  'a record that is opened during the save of another one keeps its own input only: "%s"',
  async (title) => {
    const stored = [1, 2, 3].map((id) => ({ id, title: '', remark: `${id}` }))
    const shown = ref(1)
    let finish = () => {}
    const write = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
    const read = async () => ({ item: { ...stored[shown.value - 1]! } })
    const state = useRecord(read, write, { of: () => shown.value })
    const { holder } = screen(() => useHeldRecord(state))
    const open = async (id: number) => {
      shown.value = id
      await vi.waitFor(() => expect(state.record.value.id).toBe(id))
      await nextTick()
    }
    await open(1)
    state.record.value.title = '旧'
    const saving = state.save()
    await vi.waitFor(() => expect(write).toHaveBeenCalled())
    await open(2)
    state.record.value.title = title
    await nextTick()
    await open(3)
    finish()
    await saving
    await sleep(1)
    expect(holder.isChanged()).toBe(!!title)
    stored[1]!.remark = '急'
    await open(2)
    await sleep(1)
    expect(state.record.value).toEqual({ id: 2, title, remark: '急' })
  },
)

it.each([
  ['another record stood there meanwhile', [1, 2, 1], 1],
  ['only a tab was looked at', [1, undefined, 1], 0],
])('given up input comes back with a word if %s', async (_case, visits, notices) => {
  const shown = ref<number>()
  const Form = {
    setup(_: unknown) {
      const id = shown.value
      const state = useRecord(async () => ({ item: { id, title: '' } }), vi.fn(), { of: () => id })
      useHeldRecord(state)
      forms.push(state.record)
    },
    render: () => null,
  }
  const forms: Ref<{ title: string }>[] = []
  // As for a shop's settings, the form is created anew for each record.
  screen(
    () => {},
    {},
    () => (shown.value ? [h(Form, { key: shown.value })] : []),
  )
  for (const [at, id] of visits.entries()) {
    shown.value = id
    await sleep(5)
    if (!at) forms[0]!.value.title = '商家自配'
    await nextTick()
  }
  expect(forms.at(-1)!.value.title).toBe('商家自配')
  expect(notifyWarning).toHaveBeenCalledTimes(notices)
})

it('an amount that was typed again as it is stored is no input', async () => {
  const state = useRecord(async () => ({ item: { id: 1, price: '5.00' as number | string } }), vi.fn())
  await state.load()
  const { holder } = screen(() => useHeldRecord(state))
  state.record.value.price = 6
  expect(holder.isChanged()).toBe(true)
  state.record.value.price = 5
  expect(holder.isChanged()).toBe(false)
})

it('an emptied number comes back empty after an ended session, also behind a row that was removed', async () => {
  const item = { id: 1, tiers: [5, 7, 9].map((fee, at) => ({ id: at + 1, fee: fee as number | undefined })) }
  async function open(given?: Record<string, unknown>) {
    const state = useRecord(async () => ({ item: structuredClone(item) }), vi.fn())
    await state.load()
    const { holder } = screen(() => useHeldRecord(state), given)
    return { holder, record: state.record }
  }
  const { holder, record } = await open()
  record.value.tiers.shift()
  record.value.tiers[0]!.fee = undefined
  const again = await open(holder.collect())
  await sleep(1)
  expect(again.record.value.tiers).toEqual([
    { id: 2, fee: null },
    { id: 3, fee: 9 },
  ])
})

it('a draft comes back after an ended session, but neither its passwords nor what was sent', () => {
  const draft = () => reactive({ remark: '', password: '' })
  const first = draft()
  let settle = () => {}
  const { holder } = screen(() => (settle = useHeldDraft(() => first)))
  Object.assign(first, { remark: '转单', password: '123456' })
  const collected = holder.collect()
  const second = draft()
  screen(() => useHeldDraft(() => second), collected)
  expect(second).toEqual({ remark: '转单', password: '' })
  settle()
  expect([holder.isChanged(), holder.collect()]).toEqual([false, {}])
})

it('twins without keys keep their input apart', () => {
  const show = (given?: Record<string, unknown>) => {
    const drafts = [reactive({ text: '' }), reactive({ text: '' })]
    const Twin = {
      props: ['draft'],
      setup: ({ draft }: { draft: object }) => void useHeldDraft(() => draft),
      render: () => null,
    }
    const twins = () => drafts.map((draft) => h(Twin, { draft }))
    return { drafts, holder: screen(() => {}, given, twins).holder }
  }
  const { drafts, holder } = show()
  drafts[1]!.text = '二'
  expect(show(holder.collect()).drafts).toEqual([{ text: '' }, { text: '二' }])
})
