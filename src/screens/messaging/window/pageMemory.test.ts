// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'

it('what was typed for a chat, or could not be sent, is still there after a reload', async () => {
  // The module reads its storage while it loads, so it is imported within the test. After
  // `resetModules` the second import plays the reloaded page.
  const before = await import('./pageMemory')
  before.draftOf('si_1:0:0_4:0:9').set('写到一半')
  const keep = before.unsentKeeper('si_1:0:0_4:0:9', { conversation_id: 'si_1:0:0_4:0:9' } as never)
  const failed = { client_msg_id: 'a', content: { content: '没发出去' }, error: '没有响应' }
  keep(failed as never)
  keep({ client_msg_id: 'b', loading: true } as never)
  // This one has a server id and counts as arrived, so it is missing from the list after the
  // reload.
  keep({ client_msg_id: 'c', server_msg_id: 'arrived' } as never)
  before.keepCenterConversation('si_1:0:0_4:0:9')
  window.dispatchEvent(new Event('pagehide'))
  vi.resetModules()
  const after = await import('./pageMemory')
  expect(after.draftOf('si_1:0:0_4:0:9').get()).toBe('写到一半')
  const brokenOff = { client_msg_id: 'b', loading: false, error: '离开页面时还没有发出' }
  expect(after.unsentMsgsOf('si_1:0:0_4:0:9')).toEqual([failed, brokenOff])
  // Asked without the prefix, since ids are compared in their normalized form.
  expect(after.hasUnseenFailure('1:0:0_4:0:9')).toBe(true)
  expect(after.lastCenterConversation()).toBe('si_1:0:0_4:0:9')
  // A window that is opened from this one starts with its storage.
  expect(sessionStorage.getItem('chats-before-reload')).toBeNull()
})

it('what was typed before an area was chosen waits there for the same partner, until it is sent', async () => {
  const { store } = await import('@/store')
  const { draftOf } = await import('./pageMemory')
  Object.assign(store.state.app, { source: 'AGENT' })
  Object.assign(store.state.admin, { id: 2 })
  draftOf('si_0:0:1700000000_2:0:2').set('for the assistant')
  draftOf('si_2:0:2_4:0:31').set('for a member')
  store.state.agent.areaId = 1
  // With the user's own part cut out, 2:0:2_4:0:31 and 2:1:2_4:0:31 both leave _4:0:31, so the
  // second chat finds the early text. The third has another partner.
  const chats = ['si_0:0:1700000009_2:1:2', 'si_2:1:2_4:0:31', 'si_2:1:2_4:0:32']
  const typed = () => chats.map((id) => draftOf(id).get())
  expect(typed()).toEqual(['for the assistant', 'for a member', ''])
  draftOf(chats[0]!).set('')
  draftOf(chats[1]!).set('for a member here')
  expect(typed()).toEqual(['', 'for a member here', ''])
  store.state.agent.areaId = 2
  // Writing in area 1 moved the early text to that area's chat, so none is left for area 2.
  expect(draftOf('si_2:2:2_4:0:31').get()).toBe('')
  // The assistant has led its user here.
  draftOf(chats[0]!).set('for the assistant')
  store.state.agent.areaId = 3
  // The assistant's drafts are kept by account without the area, so they come along.
  expect(typed()).toEqual(['for the assistant', '', ''])
})
