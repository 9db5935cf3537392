import type { Page, Request } from '@playwright/test'
import type { Router } from 'vue-router'
import type { store } from '../../src/store'
import { expect } from '../fixtures'

type AppRoot = HTMLElement & {
  __vue_app__: { config: { globalProperties: { $router: Router; $store: typeof store } } }
}

/** A request that follows another within this time belongs to the same opening. */
const quietTime = 60

const loadingParts = '.el-loading-mask, .el-skeleton, .el-button.is-loading, [aria-busy=true]'

const isAwaited = (request: Request) =>
  new URL(request.url()).pathname.startsWith('/sys/') ||
  (['script', 'stylesheet'].includes(request.resourceType()) && !request.url().includes('CLodop'))

/** Runs in the page. With `frameOnly` an empty component takes the screen's place. */
async function navigate([address, frameOnly]: readonly [string, boolean]) {
  const { $router } = document.querySelector<AppRoot>('#app')!.__vue_app__.config.globalProperties
  const { path, query } = $router.resolve(address)
  const restore: (() => void)[] = []
  let isReplaced = false
  const stop = $router.beforeResolve(({ matched }) => {
    if (!frameOnly) return
    const record = matched.at(-1)!
    const { components } = record
    restore.unshift(() => (record.components = components))
    record.components = { default: { render: () => '', mounted: () => (isReplaced = true) } }
  })
  // Nobody types here, so nothing can be unsaved. The question would hold up the navigation for good.
  let timer = 0
  const asked = new Promise<never>((_, fail) => {
    timer = window.setInterval(() => {
      const question = document.querySelector<HTMLElement>('.el-message-box')?.innerText
      if (question?.includes('还没有保存')) fail(new Error(`${location.hash} can't be left: ${question}`))
    }, 500)
  })
  await Promise.race([$router.push({ path, query, force: true }), asked])
  clearInterval(timer)
  stop()
  // The router's view has drawn by now.
  await new Promise((resolve) => setTimeout(resolve))
  for (const undo of restore) undo()
  if (frameOnly && !isReplaced) throw new Error(`The screen of ${address} could not be held back`)
  return $router.currentRoute.value.path
}

/** Moves through the console in one page, and tells what the shown screen looks like. */
export function createVisitor(page: Page) {
  const pending = new Set<Request>()
  let begun = 0
  page.on('request', (request) => {
    if (!isAwaited(request)) return
    pending.add(request)
    begun++
  })
  page.on('requestfinished', (request) => pending.delete(request))
  page.on('requestfailed', (request) => pending.delete(request))

  /** Waits until every request is answered and drawn, and no new one follows. */
  async function settle() {
    const unanswered = async () => {
      const [before, wasIdle] = [begun, !pending.size]
      await page.evaluate(
        (time) => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, time))),
        quietTime,
      )
      return wasIdle && begun === before ? undefined : [...pending].map((request) => request.url())
    }
    await expect.poll(unanswered, { message: 'the page comes to rest', intervals: [0] }).toBeUndefined()
  }

  async function go(address: string, frameOnly: boolean) {
    const arrived = await page.evaluate(navigate, [address, frameOnly] as const)
    await settle()
    return arrived
  }

  const screen = page.locator('main.app-main, #app:not(:has(main.app-main))').first()
  const shown = (selector: string) => screen.locator(selector).filter({ visible: true })
  const shows = async (selector: string) => (await shown(selector).count()) > 0

  return {
    settle,
    /** Goes there as a link does, and says where that ended. */
    open: (address: string) => go(address, false),
    /** Shows only the frame of an address: at the next `open` the screen is new, and all requests are its own. */
    openFrame: (address: string) => go(address, true),
    resize: (size: { width: number; height: number }) => page.setViewportSize(size),
    /** A phone's width folds a module's menu for good, and beside an open one a screen is at its narrowest. */
    unfoldMenu: () =>
      page.evaluate(() => {
        const { $store } = document.querySelector<AppRoot>('#app')!.__vue_app__.config.globalProperties
        if ($store.state.app.subBar) void $store.dispatch('app/openSideBar', { withoutAnimation: true })
      }),

    isBlank: async () => !(await screen.innerText()).trim() && !(await shows('canvas, iframe, img')),
    isLoading: () => shows(loadingParts),
    /** For the report: which parts are loading, and what they stand in. */
    loadingParts: () =>
      shown(loadingParts).evaluateAll((parts) =>
        parts.map((part) => `"${part.className}" in "${part.parentElement?.className}"`).join(', '),
      ),
    showsEmptyList: () => shows('.el-table__empty-block, .el-table-v2__empty, .el-empty'),
    offersReadAgain: () => shows('button:has-text("重新加载")'),
    overflows: () =>
      page.evaluate(() =>
        [...document.querySelectorAll('html, main.app-main')].some((box) => box.scrollWidth - box.clientWidth > 1),
      ),
    /** Texts and field values, without clock times. */
    async content() {
      const values = await screen
        .locator('input, textarea')
        .evaluateAll((fields: HTMLInputElement[]) => fields.map(({ value, checked }) => `${value} ${checked}`))
      return [await screen.innerText(), ...values].join('\n').replace(/\d\d:\d\d(:\d\d)?/g, '')
    },
  }
}

export type Visitor = ReturnType<typeof createVisitor>
