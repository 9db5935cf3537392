// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { store } from '@/store'
import { hearOtherWindows } from './browserWindows'

it('only windows of the same account hear what the assistant does in one', async () => {
  // Source and id decide which conversations are one's own: here those with the party '2:1:3'.
  Object.assign(store.state.app, { source: 'MERCHANT' })
  store.state.admin.id = 3
  const heard: string[] = []
  hearOtherWindows(({ conversation }) => heard.push(conversation))
  // A channel never hears its own messages, so a second one of the same name plays the other
  // window.
  const otherWindow = new BroadcastChannel('assistant-calls')
  // The foreign conversation goes first, so it would show up in `heard` if it passed.
  for (const conversation of ['si_0:0:1_1:0:1', 'si_0:0:2_2:1:3']) otherWindow.postMessage({ conversation })
  await vi.waitFor(() => expect(heard).toEqual(['si_0:0:2_2:1:3']))
  otherWindow.close()
})
