import type { BrowserContext, Locator, Page } from '@playwright/test'
import { startDemo } from '../demo/server'
import { persistedKey } from '../src/core/persistedKey'
import { expect, test as base, watchErrors } from './pageErrors'
import { signIn, type AccountName, type Demo } from './signIn'
import { outwaitClickGuard } from './twoClicks'

interface Fixtures {
  /** The console loads editor and map when it is idle. That costs each test about a second, so it is off unless asked for. */
  fetchesAhead: boolean
  /** A platform of its own for each test: what one changes, no other sees. */
  demo: Demo
  /** Opens an address of the console, signed in as this account; `saved` is laid into the saved state. */
  open: (address: string, options?: { as?: AccountName; saved?: Record<string, object>; page?: Page }) => Promise<Page>
}

/** Each picture of a turning spinner, a sliding drawer or a blinking caret is drawn by the processor. */
function holdStill() {
  const styles = new CSSStyleSheet()
  styles.replaceSync(
    '*, ::before, ::after { animation: none !important; transition: none !important; caret-color: transparent !important }',
  )
  document.adoptedStyleSheets.push(styles)
}

/** At the address of the test before, the browser needn't compile the console's scripts again. */
let usualPort = 0

export const test = base.extend<Fixtures>({
  fetchesAhead: [false, { option: true }],
  demo: async ({}, use) => {
    const demo = await startDemo({ port: usualPort }).catch(() => startDemo())
    usualPort = Number(new URL(demo.origin).port)
    await use(demo)
    await demo.close()
  },
  context: async ({ demo: _demo, context }, use) => {
    const { clock } = context
    const pauseAt = clock.pauseAt.bind(clock)
    let isPaused = false
    clock.pauseAt = (time) => {
      isPaused = true
      return pauseAt(time)
    }
    await use(context)
    // Left paused, the clock is resumed while the next test begins, whose page may then run a script that fails there.
    if (isPaused) await clock.resume()
    // The pages leave before the platform does, or their last requests would fail.
    const [first, ...others] = context.pages()
    const leave = () => first?.goto('about:blank')
    // A page that is just going back by itself cancels the first attempt.
    await Promise.all([leave()?.catch(leave), ...others.map((page) => page.close())])
  },
  open: async ({ demo, page, pageErrors, fetchesAhead }, use) => {
    const otherContexts = new Set<BrowserContext>()
    await use(async (address, { as, saved = {}, page: shown = page } = {}) => {
      const context = shown.context()
      if (context !== page.context() && !otherContexts.has(context)) {
        otherContexts.add(context)
        watchErrors(context, pageErrors)
      }
      const { token, source } = as ? await signIn(demo, as) : {}
      const state: Record<string, object> = {
        ...saved,
        admin: { ...saved.admin, ...(token && { token }) },
        app: { ...(source && { source }), ...saved.app },
      }
      await shown.addInitScript(
        ([origin, key, text]) => {
          // This runs in every frame, and a sandboxed one has no storage.
          if (window.origin === origin && !localStorage.getItem(key!)) localStorage.setItem(key!, text!)
        },
        [demo.origin, persistedKey, JSON.stringify(state)],
      )
      await shown.addInitScript(holdStill)
      if (!fetchesAhead) await shown.addInitScript('window.requestIdleCallback = () => 0')
      await shown.goto(demo.origin + (address.startsWith('/demo/') ? address : `/#${address}`))
      return shown
    })
    for (const context of otherContexts) await context.close()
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

/** Goes there and gives up what was typed here. */
export async function leaveFor(page: Page, address: string) {
  const arrived = goTo(page, address)
  await expect(page.getByText('填写的内容还没有保存，确定离开吗？')).toBeVisible()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '不保存，离开', exact: true }).click()
  return arrived
}

/** The select with this label. Its placeholder covers the input, and a forced click would not wait for a drawer to stop. */
export const selectBox = (scope: Page | Locator, name: string) =>
  scope.getByRole('combobox', { name }).locator('xpath=ancestor::*[contains(@class, "el-select__wrapper")]')

export async function chooseOption(scope: Page | Locator, name: string, option: string) {
  const box = selectBox(scope, name)
  await box.click()
  const list = await box.getByRole('combobox').getAttribute('aria-controls')
  await box.page().locator(`[id="${list}"]`).getByRole('option', { name: option }).click()
}

export { expect, signIn }
export type { AccountName }
