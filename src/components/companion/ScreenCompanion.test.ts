// @vitest-environment happy-dom
import { createApp, h, nextTick } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, it, vi } from 'vitest'
import { store } from '@/store'
import { installGlobals } from '../globals/globals'
import ScreenCompanion from './ScreenCompanion.vue'

// A bare text field stands in for the chat, so that keyboard focus can show whether it was kept or
// built anew.
vi.mock('../lazy/areaComponents', () => ({ Message: { render: () => h('textarea') } }))

it('a chat with a person closes when another shop is chosen; the one with the assistant goes on', async () => {
  const { admin, app, im, merchant, settings } = store.state
  Object.assign(admin, { id: 5, roles: ['admin'] })
  app.modList = [{ id: 7, title: '消息', version: '1', description: '', thumb: '', keys: 'im' }]
  settings.screenCompanionOptions = { conversationId: 'si_1:0:0_4:0:33' }
  const panel = createApp(ScreenCompanion)
  installGlobals(panel)
  panel
    .use(createRouter({ history: createMemoryHistory(), routes: [{ path: '/:path(.*)', component: {} }] }))
    .mount(document.body)
  // Watchers run after the change, so the id is read only on the next tick.
  const conversationAt = async (merchantId: number) => {
    merchant.merchantId = merchantId
    await nextTick()
    return settings.screenCompanionOptions.conversationId
  }

  expect(await conversationAt(0)).toBe('si_1:0:0_4:0:33')
  const assistant = await conversationAt(3)
  // The middle number is the time in seconds and varies by run; the end names account 5, set
  // above.
  expect(assistant).toMatch(/^si_0:0:\d+_1:0:5$/)
  im.AIConversationId = assistant!
  document.querySelector('textarea')!.focus()
  expect(await conversationAt(4)).toBe(assistant)
  // Removing a focused element from the page would lose the focus, so this shows that the same
  // text field is still there.
  expect(document.activeElement?.tagName).toBe('TEXTAREA')
  panel.unmount()
})
