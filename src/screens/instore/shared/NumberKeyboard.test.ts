// @vitest-environment happy-dom
import { createApp, h, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import NumberKeyboard from './NumberKeyboard.vue'

/**
 * Returns the spy and the app, so that each test can unmount its own. The amount is passed as a
 * ref read inside the render function: changing it renders the keyboard again with a new
 * `confirms`.
 */
function mount(event: 'change' | 'submit', due = ref(0)) {
  const heard = vi.fn()
  const heardAs = event === 'change' ? { onChange: heard } : { onSubmit: heard }
  const app = createApp(() => h(NumberKeyboard, { ...heardAs, confirms: due.value }))
  app.component('ElButton', { render: () => null })
  app.mount(document.createElement('div'))
  return [heard, app] as const
}

it('hears the digits and the point of the main keys and of the number keys, and the comma as a point', () => {
  const [change, app] = mount('change')
  // 50 and 98 are the 2 of the main keys and of the number keys, 190 and 110 their points, 188 the
  // comma. The key is a meaningless "?", so a right answer can only come from keyCode.
  for (const keyCode of [50, 190, 98, 110, 188])
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: '?', keyCode, bubbles: true }))
  expect(change.mock.calls.flat()).toEqual([2, '.', 2, '.', '.'])
  app.unmount()
})

it('takes Enter only from somebody who has seen it', async () => {
  const button = document.body.appendChild(document.createElement('button'))
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  const press = (key: string, target: Element = document.body) => {
    const event = new KeyboardEvent('keydown', { key, keyCode: key === 'Enter' ? 13 : 49, bubbles: true })
    // timeStamp is read-only on an event, so an own property shadows it and keeps it in step with
    // the mocked clock.
    Object.defineProperty(event, 'timeStamp', { value: now })
    target.dispatchEvent(event)
  }
  const due = ref(20)
  const [submit, app] = mount('submit', due)
  press('Enter')
  now += 600
  // Meant for the amount before.
  due.value = 18
  // The new amount reaches the keyboard only with the next render. Enter then comes 600 ms after
  // mounting but 0 ms after the change, and must not count.
  await nextTick()
  press('Enter')
  expect(submit).not.toHaveBeenCalled()
  now += 600
  // The second of two: the first has pressed a button.
  press('Enter', button)
  // The same amount has now stood for 600 ms, so what holds this Enter back is the one before it,
  // which went to a button.
  press('Enter')
  expect(submit).not.toHaveBeenCalled()
  press('1')
  // A question lies over the pad.
  const question = document.body.appendChild(document.createElement('div'))
  question.className = 'el-popper'
  press('Enter', question)
  expect(submit).not.toHaveBeenCalled()
  // No time passes after this digit, yet the next Enter counts: typing on the pad is enough to
  // make it valid again.
  press('1')
  press('Enter')
  expect(submit).toHaveBeenCalledOnce()
  app.unmount()
})
