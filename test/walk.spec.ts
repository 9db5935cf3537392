import { readdirSync } from 'node:fs'
import { availableRoutes, eachRoute } from '../src/core/routeTree'
import { asyncRoutes, constantRoutes } from '../src/shell/routes'
import { expect, test, type AccountName } from './fixtures'

const files = readdirSync(new URL('../src', import.meta.url), { recursive: true, encoding: 'utf8' })
const screens = new Set(files.filter((file) => file.endsWith('.vue')).map((file) => file.replace(/^.*[\\/]/, '').replace('.vue', '')))

const addresses = new Set<string>()
eachRoute(availableRoutes([...constantRoutes, ...asyncRoutes], screens), ({ screen, meta }, path) => {
  if (screen && !path.includes(':') && !meta?.white) addresses.add(path)
})

for (const account of ['admin', 'agent', 'merchant', 'clerk'] satisfies AccountName[]) {
  test(`${account} opens every address`, async ({ open, page }) => {
    test.setTimeout(180_000)
    await open('/dashboard', { as: account })
    await expect(page.locator('.dashboard')).toBeVisible()
    for (const address of addresses) {
      await test.step(address, async () => {
        const query = address.startsWith('/business') ? '?mid=1' : account === 'agent' ? '?area=1' : ''
        await page.evaluate((to) => { location.hash = to }, address + query)
        // What the account may not open leads elsewhere; what it opens shows something.
        await expect.poll(() => page.evaluate(() => !document.querySelector('#nprogress') && (document.querySelector('#app')?.textContent?.trim().length ?? 0) > 0), { message: address }).toBe(true)
      })
    }
  })
}
