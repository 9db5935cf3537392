import { test as base, expect, type Page } from '@playwright/test'
import { startDemo } from '../demo/server'
import { persistedKey } from '../src/core/persistedKey'
import { signIn, type AccountName, type Demo } from './signIn'

interface Fixtures {
  /** A platform of its own for each test: what one changes, no other sees. */
  demo: Demo
  /** Opens an address of the console, signed in as this account; `saved` is laid into the saved state. */
  open: (address: string, options?: { as?: AccountName; saved?: Record<string, object>; page?: Page }) => Promise<Page>
}

export const test = base.extend<Fixtures>({
  demo: async ({}, use) => {
    const demo = await startDemo()
    await use(demo)
    await demo.close()
  },
  open: async ({ demo, page }, use) => {
    const failures: string[] = []
    await use(async (address, { as, saved = {}, page: shown = page } = {}) => {
      shown.on('pageerror', (error) => failures.push(error.stack ?? error.message))
      const { token, source } = as ? await signIn(demo, as) : {}
      const state: Record<string, object> = {
        ...saved,
        admin: { ...saved.admin, ...(token && { token }) },
        app: { ...(source && { source }), ...saved.app },
      }
      await shown.addInitScript(
        ([key, text]) => {
          if (!localStorage.getItem(key!)) localStorage.setItem(key!, text!)
        },
        [persistedKey, JSON.stringify(state)],
      )
      await shown.goto(demo.origin + (address.startsWith('/demo/') ? address : `/#${address}`))
      return shown
    })
    expect(failures, 'errors in the page').toEqual([])
  },
})

interface ConsoleApp {
  config: {
    globalProperties: {
      $router: { push: (address: string) => Promise<unknown>; currentRoute: { value: { path: string } } }
    }
  }
}

/** Goes to an address as a link does, and says where that ended. */
export const goTo = (page: Page, address: string) =>
  page.evaluate(async (to) => {
    const { $router } = (document.querySelector('#app') as Element & { __vue_app__: ConsoleApp }).__vue_app__.config
      .globalProperties
    await $router.push(to)
    return $router.currentRoute.value.path
  }, address)

export { expect, signIn }
export type { AccountName }
