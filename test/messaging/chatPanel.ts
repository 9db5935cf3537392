/*
 * Lets Playwright tests work the chat panel through one object of locators and two actions. The
 * locators are looked up anew at each use, so they may be built before the panel is shown. `show`
 * opens it through the page's own store rather than by a click, and `send` then types into it.
 */
import { expect, type Page } from '@playwright/test'

interface Store {
  dispatch(name: string, payload: unknown): void
  $ws: { msgHandler(data: undefined, types: string): Promise<unknown> }
}
interface ConsoleRoot {
  __vue_app__: { config: { globalProperties: { $store: Store } } }
}

export function chatPanel(page: Page) {
  const panel = page.locator('.screen-companion')
  const composer = panel.getByRole('textbox', { name: '输入消息' })
  const button = (name: string) => panel.getByRole('button', { name, exact: true })
  return {
    panel,
    composer,
    button,
    log: panel.getByRole('log'),
    session: (text: string) => panel.getByRole('navigation').getByRole('listitem').filter({ hasText: text }),
    /** Opens the side panel as a screen's chat button does. */
    async show(value: { conversationId: string; orderNumber?: string; userId?: string }) {
      await page.locator('.dashboard, .screen-companion').first().waitFor()
      await page.evaluate(async (options) => {
        const { $store } = (document.querySelector('#app') as unknown as ConsoleRoot).__vue_app__.config
          .globalProperties
        // What is delivered before the window is connected never reaches it: wait for an answer to any question.
        await $store.$ws.msgHandler(undefined, '3001')
        $store.dispatch('settings/changeSetting', { key: 'screenCompanionOptions', value: options })
      }, value)
    },
    async send(text: string) {
      await composer.fill(text)
      // Enter is pressed only after the page has taken in the text, which the enabled button
      // shows.
      await expect(button('发送')).toBeEnabled()
      await composer.press('Enter')
    },
  }
}
