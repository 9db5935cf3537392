// @vitest-environment happy-dom
import { createApp, defineComponent, nextTick, reactive, type App } from 'vue'
import { ESLint } from 'eslint'
import { afterEach, expect, it, vi } from 'vitest'
import { useAction } from '@/core/action'
import { ignoreEarlyClicks } from '@/core/clickGuard'
import { confirmBox } from '@/core/confirm'
import { RequestError } from '@/core/request'
import { store } from '@/store'
import { installGlobals } from '../globals/globals'
import AskButton from './AskButton.vue'
import BusyButton from './BusyButton.vue'
import RecordScope from './RecordScope.vue'
import RowSwitch from './RowSwitch.vue'

// Vitest lifts this call above the imports, so what the imported modules would tell the user goes
// to mocks instead.
vi.mock('@/core/notice')

let app: App | undefined
// The app is unmounted first, while its nodes are still in place. Emptying the body then also
// takes away what was drawn outside the app's root, such as popups, so `button` can't find one
// left by an earlier test.
afterEach(() => {
  app?.unmount()
  app = undefined
  document.body.replaceChildren()
})

/**
 * Mounts a template with our own controls and hands back its reactive state; a test changes that
 * and awaits `nextTick` to see the redraw. Vue doesn't wrap functions, so a `vi.fn()` can be
 * checked on the returned state. The globals must be installed before the mount, or `v-permission`
 * would be unknown to the template.
 */
function show<State extends object>(template: string, given: State) {
  const state = reactive(given)
  const components = { AskButton, BusyButton, RecordScope, RowSwitch }
  app = createApp(defineComponent({ components, setup: () => ({ state }), template: `<div>${template}</div>` }))
  installGlobals(app)
  app.mount(document.body.appendChild(document.createElement('div')))
  return state
}

/**
 * The time that made-up events carry, in milliseconds. It runs on from test to test, so the first
 * click of a test normally comes 1000 after the last one before it.
 */
let now = 0
const button = (text: string) => [...document.querySelectorAll('button')].find((one) => one.textContent.trim() === text)
/**
 * A press of the mouse `after` milliseconds behind the previous event. `detail: 1` marks it as the
 * pointer's, where `press` sends 0 for the keyboard, and `x` alone tells one place from another.
 */
async function click(target: Element | null | undefined, { after = 1000, x = 100 } = {}) {
  const event = new MouseEvent('click', { bubbles: true, detail: 1, clientX: x })
  // An event's `timeStamp` can only be read, so a property of its own has to cover it.
  Object.defineProperty(event, 'timeStamp', { value: (now += after) })
  target!.dispatchEvent(event)
  // A timer fires after the pending promises, so a quick answer and the redraw that follows are
  // done by then.
  await new Promise((resolve) => setTimeout(resolve))
}

it.each([
  ['another button at the same place', 'b', { after: 200, x: 103 }, 1],
  ['the same button', 'a', { after: 200 }, 1],
  ['the same button at once', 'a', { after: 5 }, 1],
  ['another place', 'b', { after: 200, x: 140 }, 2],
  ['half a second later', 'b', { after: 500 }, 2],
])('a second click after a quick answer: %s', async (_, second, how, count) => {
  // `send` answers at once, so no running request holds the second click back, only its time and
  // place. With the first at x 100, one 200 ms later at 103 is dropped, while one at 140, or one
  // 500 ms later, counts.
  const { send } = show(`<BusyButton v-for="name in 'ab'" @click="state.send">{{ name }}</BusyButton>`, {
    send: vi.fn(),
  })
  await click(button('a'))
  await click(button(second), how)
  expect(send).toHaveBeenCalledTimes(count)
})

it('what a plain click brought up ignores the next click there, but not one elsewhere, later or after typing', async () => {
  const state = show(
    `<button @click="state.open = true">open</button><BusyButton v-if="state.open" @click="state.pay">pay</BusyButton>`,
    { open: false, pay: vi.fn() },
  )
  await click(button('open'))
  // These come 150 and 300 ms after the click that opened it, and neither may pay.
  for (const after of [150, 150]) await click(button('pay'), { after })
  expect(state.pay).not.toHaveBeenCalled()
  await click(button('pay'), { after: 500 })
  // The pay button is there already; this click only gives the next one something to follow
  // closely.
  await click(button('open'))
  await click(button('pay'), { after: 150, x: 140 })
  await click(button('open'))
  // Stands for typing between the two clicks. It ends the wait, so the click 150 ms later counts
  // at the same place. The three payments are the late one, the one elsewhere and this one.
  document.body.dispatchEvent(new InputEvent('beforeinput', { bubbles: true }))
  await click(button('pay'), { after: 150 })
  expect(state.pay).toHaveBeenCalledTimes(3)
})

it('a checkbox whose label was clicked acts at once', async () => {
  const send = vi.fn()
  show(`<label><span>tick</span><input type="checkbox" @change="state.act()" /></label>`, { act: useAction(send).act })
  // A click on a label makes the DOM send a second one to its input straight away. Taken for a
  // double click, that would lose the change.
  await click(document.querySelector('label span'))
  expect(send).toHaveBeenCalledOnce()
})

it('a refused action can be tried again at once, but only by its own button', async () => {
  const { send } = show(`<BusyButton v-for="name in 'ab'" @click="state.send">{{ name }}</BusyButton>`, {
    send: vi.fn().mockRejectedValue(new RequestError('no')),
  })
  await click(button('a'))
  // Same place, 100 ms after the refused press: it could be the second half of a double click
  // meant for the other button, so it is dropped. The same button, pressed 200 ms after its
  // refusal, goes through.
  await click(button('b'), { after: 100 })
  expect(send).toHaveBeenCalledOnce()
  await click(button('a'), { after: 100 })
  expect(send).toHaveBeenCalledTimes(2)
})

it('a record takes one action at a time, also after its controls were closed and opened; others go on', async () => {
  // Holds the requests open until the test answers them, so records 1 and 2 stay busy in between.
  const answers: (() => void)[] = []
  const send = vi.fn((_id: number) => new Promise<void>((resolve) => answers.push(resolve)))
  // The screen's own action on the same record must not be blocked by the button that calls it.
  const { act } = useAction(send, undefined, (id) => ({ id }))
  // Each redraw makes a new `{ id }`, and the screen's own action makes another, so blocking can't
  // rest on the object being the same one.
  const state = show(
    `<template v-if="state.open"><RecordScope v-for="id in 2" :record="{ id }">
      <BusyButton @click="state.act(id)">send {{ id }}</BusyButton>
      <RowSwitch :model-value="1" :change="() => state.send(id)" />
    </RecordScope></template>`,
    { open: true, act, send },
  )
  await click(button('send 1'))
  // Closing unmounts the button that started the request. The new one must still find record 1
  // busy, so that can't be kept in the component alone.
  for (const open of [false, true]) {
    state.open = open
    await nextTick()
  }
  expect(button('send 1')!.disabled).toBe(true)
  // The first switch belongs to record 1. Neither it nor the direct call below may send, which
  // leaves one call for each record.
  await click(document.querySelector('.el-switch'))
  expect(await act(1)).toBe(false)
  await click(button('send 2'))
  expect(send.mock.calls).toEqual([[1], [2]])
  for (const answer of answers) answer()
  await vi.waitFor(() => expect(button('send 1')!.disabled).toBe(false))
})

it('the confirm box is not answered by the double click that opened it', async () => {
  const answered = vi.fn()
  show(`<button @click="state.ask">ask</button>`, { ask: () => confirmBox('确定吗？').then(answered) })
  await click(button('ask'))
  // The box is drawn outside the template, but `button` searches the whole document. At 200 ms and
  // the same place this is still the double click; the next press, 1000 ms later, answers.
  await click(button('确定'), { after: 200 })
  expect(answered).not.toHaveBeenCalled()
  await click(button('确定'))
  await vi.waitFor(() => expect(answered).toHaveBeenCalledWith(true))
})

it('access directives hide our own controls, also after they were drawn anew', async () => {
  // Only the roles are replaced and the rest of the state is kept. They stay like this for the
  // tests further down.
  store.replaceState({ ...store.state, admin: { ...store.state.admin, roles: ['See'] } })
  const state = show(
    `<template v-for="code in ['See', 'Hidden']">
      <AskButton v-permission="[code]" :busy="state.busy">ask {{ code }}</AskButton>
      <BusyButton v-permission="[code]" :busy="state.busy">act {{ code }}</BusyButton>
      <RowSwitch v-permission="[code]" :model-value="1" :change="async () => {}" :disabled="state.busy" />
    </template>`,
    { busy: false },
  )
  // The change makes the controls draw anew, which must not bring back what the directive took
  // away.
  state.busy = true
  await nextTick()
  // Lists the buttons in the document, so a refused one has to be gone from it, not merely
  // invisible.
  expect([...document.querySelectorAll('button')].map((one) => one.textContent.trim())).toEqual(['ask See', 'act See'])
  expect(document.querySelectorAll('.el-switch').length).toBe(1)
})

it('the linter refuses access directives where they would hide nothing', async () => {
  const refused = ['el-dropdown-item', 'el-popconfirm', 'el-tooltip', 'el-tab-pane', 'el-table-column', 'ActionColumn']
  const tags = [...refused, 'div', 'el-button', 'AskButton']
  // The four directives take turns, so the refused tags try each of them at least once. One tag to
  // a line lets a message's line number lead back to its tag.
  const lines = tags.map((tag, index) => `<${tag} v-${['permission', 'source', 'mod', 'app'][index % 4]}="['a']" />`)
  const [result] = await new ESLint().lintText(`<template>${lines.join('\n')}</template>`, {
    filePath: 'src/screens/Sample.vue',
  })
  // Other rules may object to the sample too; only this message counts. The exact list below also
  // shows that the last three tags pass.
  const found = result!.messages.filter(({ message }) => message.includes('hide nothing'))
  expect(found.map(({ line }) => tags[line - 1])).toEqual(refused)
})

/**
 * A key press as a browser sends it: on a button the keydown is followed by a click with `detail:
 * 0`. Both carry the same time, so `now` moves once.
 */
async function press(target: Element | null | undefined, { key = 'Enter', after = 1000, repeat = false } = {}) {
  const events = [
    new KeyboardEvent('keydown', { key, repeat, bubbles: true }),
    ...(target instanceof HTMLButtonElement ? [new MouseEvent('click', { bubbles: true, detail: 0 })] : []),
  ]
  now += after
  for (const event of events) {
    Object.defineProperty(event, 'timeStamp', { value: now })
    target!.dispatchEvent(event)
  }
  await new Promise((resolve) => setTimeout(resolve))
}

it('a press of Enter answers nothing that the press before it brought up', async () => {
  const state = show(`<input /><BusyButton @click="state.pay">pay</BusyButton>`, { pay: vi.fn() })
  const field = document.querySelector('input')
  await press(field)
  // Dropped for coming 150 ms after the Enter in the field. The next one has waited 600 ms but is
  // a repeat, from a key still held down.
  await press(button('pay'), { after: 150 })
  await press(button('pay'), { after: 600, repeat: true })
  expect(state.pay).not.toHaveBeenCalled()
  await press(field)
  // Another key in between shows that the user has moved on, so Enter counts 100 ms later.
  await press(field, { key: 'Tab', after: 100 })
  await press(button('pay'), { after: 100 })
  await press(button('pay'), { after: 600 })
  expect(state.pay).toHaveBeenCalledTimes(2)
})

it('what the click on a label brought up ignores the next click there', async () => {
  const state = show(
    `<label><span>tick</span><input type="checkbox" @change="state.open = true" /></label>
    <BusyButton v-if="state.open" @click="state.pay">pay</BusyButton>`,
    { open: false, pay: vi.fn() },
  )
  // The input's own click comes at the real time.
  now = performance.now()
  await click(document.querySelector('label span'))
  // The label's click is stamped 1000 ms ahead of the real time, the input's own close to it. This
  // one is thus 150 ms after the first but over a second after the second, and must still be
  // dropped.
  await click(button('pay'), { after: 150 })
  expect(state.pay).not.toHaveBeenCalled()
})

it('a click right after the screen changed by itself counts only on a button that was there before', async () => {
  const state = show(
    `<BusyButton v-for="name in state.names" :key="name" @click="state.send(name)">{{ name }}</BusyButton>`,
    { names: ['a', 'c'], send: vi.fn() },
  )
  // Gives a button a box 80 wide, since the test has no real layout. It has to be called again
  // whenever a button is meant to have moved.
  const place = (text: string, x: number) =>
    vi.spyOn(button(text)!, 'getBoundingClientRect').mockReturnValue(new DOMRect(x, 0, 80, 30))
  place('a', 0)
  place('c', 100)
  now = performance.now()
  // The guard's clock and the events' times now share one counter, which each reading moves on by
  // 1. `now` has to be set before this, from the real clock.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => ++now)
  // Called before the change, while the old places can still be read: a at 0 to 80, c at 100 to
  // 180.
  ignoreEarlyClicks()
  state.names = ['a', 'b', 'c']
  await nextTick()
  // A scrollbar has come, and a new button.
  place('a', -15)
  place('b', 85)
  place('c', 185)
  // Another part of the screen changes right behind it.
  ignoreEarlyClicks()
  // b is new and lies where c was. c is old, but 220 was outside its box. a had 20 inside its box
  // before and has it now, so its click alone counts.
  await click(button('b'), { after: 100, x: 120 })
  await click(button('c'), { after: 100, x: 220 })
  await click(button('a'), { after: 100, x: 20 })
  expect(state.send.mock.calls).toEqual([['a']])
  // Who has pressed something since then has seen what is there.
  await click(button('b'), { after: 100, x: 120 })
  expect(state.send).toHaveBeenLastCalledWith('b')
  // He has scrolled since then, and presses what he sees now.
  ignoreEarlyClicks()
  // Scrolling by 200 takes c from 185 to -15, under the pointer at 20.
  button('a')!.parentElement!.scrollLeft = 200
  place('c', -15)
  await click(button('c'), { after: 100, x: 20 })
  expect(state.send).toHaveBeenLastCalledWith('c')
  // The one that was pressed here has gone: he means the next one.
  now += 300
  ignoreEarlyClicks()
  state.names = ['a', 'b']
  await nextTick()
  place('b', -15)
  await click(button('b'), { after: 300, x: 20 })
  expect(state.send).toHaveBeenCalledTimes(4)
  // Nothing has changed where this one is.
  ignoreEarlyClicks('nav')
  // a lies in no `nav`, so its click counts although 400 is outside its box.
  await click(button('a'), { after: 100, x: 400 })
  expect(state.send).toHaveBeenLastCalledWith('a')
  // Something has moved the buttons of a dialog while the screen behind it changed.
  document.querySelector('button')!.parentElement!.classList.add('el-overlay')
  ignoreEarlyClicks()
  place('a', 200)
  place('b', 300)
  // Within a dialog a moved button still counts if no other was at that place: 320 was outside
  // both old boxes. Further down, 360 lay in b's box, 300 to 380, so the click on a is dropped.
  await click(button('b'), { after: 100, x: 320 })
  expect(state.send).toHaveBeenLastCalledWith('b')
  ignoreEarlyClicks()
  place('a', 300)
  await click(button('a'), { after: 100, x: 360 })
  expect(state.send).toHaveBeenLastCalledWith('b')
  // The test below waits by real time and needs the real clock back.
  clock.mockRestore()
})

// The last test: its button clicks by itself, at the real time, which the others don't go by.
it.each([
  [{ id: 1, title: '酸梅汤' }, '确定要删除吗？（酸梅汤）'],
  [{ id: 2, merchant: { title: '老街牛肉面' } }, '确定要删除吗？（老街牛肉面）'],
  [{ id: 3, user_name: '小满', real_name: '董静' }, '确定要删除吗？（小满 董静）'],
  [{ id: 4, deliverer: { names: '冯军' }, merchant: { title: '面馆' } }, '确定要删除吗？（冯军）'],
  [{ id: 5 }, '确定要删除吗？'],
  ['order:2026', '确定要删除吗？'],
])('a question names the row %o', async (record, question) => {
  show(`<RecordScope :record="state.record"><AskButton>删除</AskButton></RecordScope>`, { record })
  await click(button('删除'))
  await vi.waitFor(() => expect(document.querySelector('.el-popconfirm')?.textContent).toContain(question))
  // The check above would also pass with a name behind the question. This one is exact, so a row
  // without a name must not get empty brackets either.
  expect(document.querySelector('.el-popconfirm__main')!.textContent.trim()).toBe(question)
})
