// @vitest-environment happy-dom
import { createApp, h, KeepAlive, nextTick, ref, type App, type Component, type VNode } from 'vue'
import { ElFormItem } from 'element-plus'
import { afterEach, expect, it, vi } from 'vitest'
import { confirmBox } from '@/core/confirm'
import { notifyWarning } from '@/core/notice'
import { useRecord } from '@/core/record'
import { LostAnswer } from '@/core/request'
import { sleep } from '@/core/tools'
import { installGlobals } from '../globals/globals'
import { provideFormHolder, useUnsavedInput } from '../overlays/unsavedInput'
import NumberInput from './NumberInput.vue'
import RecordForm from './RecordForm.vue'

// Vitest moves these mocks above the imports, so the form gets them too. Warnings are only
// recorded, and a question is answered with no.
vi.mock('@/core/notice')
vi.mock('@/core/confirm', () => ({ confirmBox: vi.fn(async () => false) }))

let app: App | undefined
afterEach(() => app?.unmount())

interface Goods {
  price: number | null
}
/**
 * `write` stands for the back end, and `around` becomes the class of the element about the form,
 * by which a dialog is told from a screen. The save goes through the form's own button, so its
 * checks run as for a user.
 */
async function show(write: () => Promise<void>, around = '') {
  const state = useRecord<Goods>(async () => ({ item: { price: 5 } }), write, { again: false })
  await state.load()
  const invalid = vi.fn()
  const rules = { price: { required: true, message: '请输入价格' } }
  const field = () =>
    h(ElFormItem, { prop: 'price', label: '价格' }, () =>
      h(NumberInput, {
        modelValue: state.record.value.price,
        'onUpdate:modelValue': (price) => (state.record.value.price = price as number | null),
      }),
    )
  const props = { state, rules, onInvalid: invalid }
  app = createApp(() => h('div', { class: around }, h(RecordForm as unknown as Component, props, field)))
  installGlobals(app)
  const place = document.body.appendChild(document.createElement('div'))
  app.mount(place)
  const form = place.querySelector('form')!
  const save = () => form.querySelector<HTMLElement>('.record-form-save button')!.click()
  return { state, form, save, invalid }
}

it('an emptied number that also breaks a rule is told once', async () => {
  const { form, save, invalid } = await show(vi.fn())
  const input = form.querySelector('input')!
  input.value = ''
  input.dispatchEvent(new Event('input'))
  await nextTick()
  save()
  await vi.waitFor(() => expect(form.querySelector('.el-form-item.is-error')).not.toBeNull())
  // The rule and the emptied input have the same message. The exact list of calls proves that it
  // was shown once, and that `onInvalid` was not called as well.
  expect([vi.mocked(notifyWarning).mock.calls, invalid.mock.calls]).toEqual([[['请输入价格']], []])
})

it.each([
  ['el-overlay', true],
  ['screen', false],
])('while it is being saved, a form in "%s" takes no input that would go with it: %s', async (around, isInert) => {
  // The write stays pending until `answer` is called, which holds the form in its saving state for
  // as long as the test looks at it.
  let answer = () => {}
  const { state, form, save } = await show(() => new Promise<void>((resolve) => (answer = resolve)), around)
  save()
  await vi.waitFor(() => expect(state.busy.value).toBe(true))
  await vi.waitFor(() => expect(form.hasAttribute('inert')).toBe(isInert))
  answer()
  await vi.waitFor(() => expect(form.hasAttribute('inert')).toBe(false))
})

/** A form on a screen that is kept behind its tab. Returns how to go to another tab and back. */
function openKept(state: ReturnType<typeof useRecord<Goods>>, others: () => VNode[] = () => []) {
  const isShown = ref(true)
  const Screen = {
    // `void` makes setup return undefined, so Vue doesn't take a result for the component's state.
    setup: () => void provideFormHolder(),
    render: () => [h(RecordForm as unknown as Component, { state }), ...others()],
  }
  // KeepAlive stores the screen while the other element is shown, so coming back activates the
  // same form instead of mounting a new one.
  app = createApp(() => h(KeepAlive, () => (isShown.value ? h(Screen) : h('i'))))
  installGlobals(app)
  app.mount(document.createElement('div'))
  return async () => {
    isShown.value = false
    await nextTick()
    isShown.value = true
    await nextTick()
  }
}

it('a new record is the same attempt after a look at its list', async () => {
  // The first write fails with a lost answer, so nobody knows whether the record was added. Later
  // writes would succeed.
  const write = vi.fn(async () => {}).mockRejectedValueOnce(new LostAnswer(''))
  const state = useRecord<Goods>(async () => ({}), write, { acts: () => '添加' })
  await state.load()
  const comeBack = openKept(state)
  state.record.value.price = 5
  await state.save()
  await comeBack()
  // Gives whatever the return to the screen sets off time to finish before the next input.
  await sleep(1)
  state.record.value.price = 6
  // The second save has to ask first, even with another price and after the tab change. The mock
  // says no, so the save returns false and the count of writes stays at 1.
  expect([await state.save(), write.mock.calls.length]).toEqual([false, 1])
  expect(confirmBox).toHaveBeenCalledOnce()
})

it('shown again, it shows what another window has saved, but not while a drawer edits one of its rows', async () => {
  // The loader copies this variable at each read, so assigning to it plays the part of another
  // window that saves.
  let stored = { price: 5 }
  const state = useRecord<Goods>(async () => ({ item: { ...stored } }), vi.fn())
  await state.load()
  const isDrawerOpen = ref(false)
  const Drawer = {
    // Reports no changes of its own, so only the open overlay can keep the form from reading
    // again.
    setup: () => void useUnsavedInput({ isChanged: () => false, isOverlay: () => isDrawerOpen.value }),
    render: () => null,
  }
  const comeBack = openKept(state, () => [h(Drawer)])
  stored = { price: 6 }
  await comeBack()
  await vi.waitFor(() => expect(state.record.value.price).toBe(6))
  stored = { price: 7 }
  isDrawerOpen.value = true
  await comeBack()
  // A read that must not happen can't be waited for, so the test allows it some time and then
  // finds the old 6.
  await sleep(10)
  expect(state.record.value.price).toBe(6)
  // Closing the drawer is enough: the postponed read follows without another change of tab.
  isDrawerOpen.value = false
  await vi.waitFor(() => expect(state.record.value.price).toBe(7))
})
