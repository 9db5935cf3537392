/*
 * Makes a component throw in a second window, once per kind of address, and expects the message in
 * pageErrors, which shows that errors outside the first window are noticed too.
 */
import { expect, test } from '../fixtures'

type AppRoot = HTMLElement & {
  _vnode: { component: { proxy: { $watch(source: () => void, changed: () => void): void } } }
}

for (const address of ['/login', '/demo/components/?as=admin']) {
  test(`the tests see what a component throws in a second window of ${address}`, async ({
    open,
    context,
    pageErrors,
  }) => {
    const page = await open(address, { page: await context.newPage() })
    await page.locator('#app[data-v-app]').evaluate((root) => {
      const crash = () => {
        throw new Error('crashed on purpose')
      }
      const { proxy } = (root as AppRoot)._vnode.component
      // Vue runs the source of a watcher at once to learn what it depends on, so the crash happens
      // inside Vue's error handling.
      proxy.$watch(crash, () => {})
    })
    // splice(0) empties the list while reading it, so the deliberate error does not remain among
    // the collected ones.
    await expect.poll(() => pageErrors.splice(0)).toEqual([expect.stringContaining('crashed on purpose')])
  })
}
