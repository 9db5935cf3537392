// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'

it('what was typed for a chat, or could not be sent, is still there after a reload', async () => {
  const before = await import('./pageMemory')
  before.draftOf('si_1:0:0_4:0:9').set('写到一半')
  const failed = { client_msg_id: 'a', content: { content: '没发出去' }, error: '没有响应' }
  before.failureKeeper('si_1:0:0_4:0:9')(failed as never)
  before.keepCenterConversation('si_1:0:0_4:0:9')
  window.dispatchEvent(new Event('pagehide'))
  vi.resetModules()
  const after = await import('./pageMemory')
  expect(after.draftOf('si_1:0:0_4:0:9').get()).toBe('写到一半')
  expect(after.failedMsgsOf('si_1:0:0_4:0:9')).toEqual([failed])
  expect(after.lastCenterConversation()).toBe('si_1:0:0_4:0:9')
  // A window that is opened from this one starts with its storage.
  expect(sessionStorage.getItem('chats-before-reload')).toBeNull()
})
