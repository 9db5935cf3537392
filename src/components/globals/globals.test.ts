// @vitest-environment happy-dom
import { createApp, defineComponent, nextTick, reactive } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/store'
import { fullUrl, installGlobals } from './globals'

/**
 * vi.mock is lifted above the imports, so what its factory uses has to be hoisted as well.
 */
const asked = vi.hoisted(() => ({ answers: [] as unknown[], count: 0 }))
vi.mock('@/core/request', async (original) => ({
  ...(await original<object>()),
  // Hands out the answers in order, and the count doubles as the number of requests made.
  request: async () => asked.answers[asked.count++],
}))

function show<State extends object>(template: string, given: State) {
  const state = reactive(given)
  const app = createApp(defineComponent({ setup: () => ({ state }), template: `<div>${template}</div>` }))
  installGlobals(app)
  const root = app.mount(document.createElement('div')).$el as HTMLElement
  return { state, text: () => root.textContent, root }
}

beforeEach(() => {
  store.replaceState({ ...store.state, admin: { ...store.state.admin, roles: ['See'] } })
})

// Each of these once put a neighbour in the wrong place, broke the page, or brought a forbidden element back.
it('what may not be seen goes, and its neighbours keep their places', async () => {
  const rows = show(
    `<b v-for="row in state.rows" :key="row" v-permission="row === 'x' ? ['Hidden'] : ['See']">{{ row }}</b>`,
    { rows: ['a', 'x', 'b'] },
  )
  expect(rows.text()).toBe('ab')
  // The hidden x stands between others, last and first, and finally leaves the list, so Vue has to
  // move and insert rows around an element that isn't on the page.
  for (const order of ['cxab', 'bax', 'xc', 'cd']) {
    rows.state.rows = [...order]
    await nextTick()
    expect(rows.text()).toBe(order.replace('x', ''))
  }
  const choice = show(`<b v-if="state.open" v-permission="['Hidden']">close</b><b v-else>open</b><u>end</u>`, {
    open: true,
  })
  for (const open of [false, true, false]) {
    choice.state.open = open
    await nextTick()
    expect(choice.text()).toBe(open ? 'end' : 'openend')
  }
  // The story ends with the other branch shown: its element and the one after it, with no
  // placeholder left over.
  expect(choice.root.childNodes.length).toBe(2)
})

it('one question for the storage service, however many pictures wait, and none again at once after a useless answer', async () => {
  vi.useFakeTimers()
  // The first answer brings no configuration, so the addresses stay empty and a later call has to
  // ask again.
  asked.answers = [undefined, { storage: { id: 9, url: 'https://files' } }]
  const ask = () => [fullUrl('a.png'), fullUrl('b.png')]
  expect(ask()).toEqual(['', ''])
  // The first request has ended by now, but the 30 seconds of storageRetryDelay have not, so
  // asking again sends nothing.
  await vi.advanceTimersByTimeAsync(100)
  ask()
  expect(asked.count).toBe(1)
  // Well past the delay: the next call sends the second request, whose answer arrives with the
  // timers advanced by 0.
  await vi.advanceTimersByTimeAsync(60_000)
  ask()
  await vi.advanceTimersByTimeAsync(0)
  expect([asked.count, ...ask()]).toEqual([2, 'https://files/a.png', 'https://files/b.png'])
  vi.useRealTimers()
})
