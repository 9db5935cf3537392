// @vitest-environment happy-dom
import { nextTick, ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, it, vi } from 'vitest'
import { normalizeMsgContent, type ChatMsg } from '../conversation/messages'

// Tests run side by side, and would hear each other.
vi.hoisted(() => Reflect.deleteProperty(globalThis, 'BroadcastChannel'))
// Hoisted above the imports, and still in force after the modules are reset.
vi.mock('@/core/notice')

const conversation = 'si_0:0:1_1:0:1'
const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })

/** A page of the same window, which leaves the one before. */
async function loadPage() {
  // The window object outlives the simulated page, so leaving has to be announced by hand.
  window.dispatchEvent(new Event('pagehide'))
  // Forgets the loaded modules, so the imports below build a fresh store and fresh tasks. Only
  // what lies in the browser's storage passes from one page to the next.
  vi.resetModules()
  const { store } = await import('@/store')
  const tasks = await import('./tasks')
  const sent: unknown[][] = []
  store.$ws = { on() {}, msgHandler: async (...all: unknown[]) => sent.push(all) } as never
  Object.assign(store.state.app, { source: 'SYS' })
  store.state.admin.id = 1
  tasks.showConversation(ref(conversation), router)
  return { tasks, sent }
}

const frame = (content: object): ChatMsg =>
  normalizeMsgContent({
    client_msg_id: 'frame',
    send_id: '0:0:1',
    send_time: 1,
    session_type: 1,
    content_type: 10602,
    content: { ...content },
  })

it('a request that is open when its page is loaded anew is asked again, and gone once it is answered', async () => {
  const first = await loadPage()
  first.tasks.ask(conversation, '发红包', 'prompt')
  const request = frame({ type: 'confirm_request', confirm_id: 'c', summary: '发红包', arguments: { amount: 5 } })
  first.tasks.follow(conversation, request)
  // Gives pending reactive updates their turn before the page is left.
  await nextTick()

  const { tasks, sent } = await loadPage()
  // Equal but not the same object, since a kept request comes back from JSON.
  expect(tasks.waitingRequest(conversation)).toEqual(request)
  tasks.answer(request, true)
  await vi.waitFor(() => expect(tasks.waitingRequest(conversation)).toBeUndefined())
  const answer = { confirm_id: 'c', conversation_id: conversation, approved: true, arguments: { amount: 5 } }
  // Other messages may have been sent as well, so the answer is only looked for among them.
  expect(sent).toContainEqual([answer, 3004])
  await nextTick()

  // Only the history tells the next page what was asked, and the assistant goes on.
  const { tasks: later } = await loadPage()
  // The answered request must not return from the storage.
  expect(later.waitingRequest(conversation)).toBeUndefined()
  // The history brings back the prompt under the id with which this window had asked. That makes
  // the task its own again, so the next confirmation waits here.
  later.catchUp(conversation, [{ ...request, client_msg_id: 'prompt', content_type: 101, send_id: '1:0:1' }], 0)
  const next = frame({ type: 'confirm_request', confirm_id: 'next' })
  later.follow(conversation, next)
  expect(later.waitingRequest(conversation)).toEqual(next)
})
