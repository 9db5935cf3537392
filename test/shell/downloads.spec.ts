/*
 * Measures what the login page loads, from the browser's own list of resources. One test weighs
 * its scripts against a fixed budget, the other checks that editor and map are fetched only once
 * someone has signed in. Both first let the page settle, since a list read too early would be too
 * short.
 */
import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'

const loginBudgetKiB = 150
const heavyScript = /tinymce|\/map\/maps/

const downloads = (page: Page) => page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name))

async function loginSettled(page: Page) {
  await page.getByPlaceholder('请输入密码').waitFor()
  await page.waitForLoadState('networkidle')
}

test(`the login page's JavaScript stays within ${loginBudgetKiB} KiB gzip`, async ({ open, page }) => {
  await open('/login')
  await loginSettled(page)
  // The set counts a script once even if it was loaded twice, and the pathname ignores a query
  // behind .js.
  const scripts = new Set((await downloads(page)).filter((address) => new URL(address).pathname.endsWith('.js')))
  const sizes: [file: string, size: number][] = []
  for (const script of scripts)
    sizes.push([new URL(script).pathname, gzipSync(await (await page.request.get(script)).body()).length / 1024])
  const total = sizes.reduce((sum, [, size]) => sum + size, 0)
  const table = sizes.sort((a, b) => b[1] - a[1]).map(([file, size]) => `${size.toFixed(1)} KiB ${file}`)
  // Without any script the total would be 0 and the budget would be kept for no reason.
  expect(scripts.size).toBeGreaterThan(0)
  expect(total, table.join('\n')).toBeLessThanOrEqual(loginBudgetKiB)
})

test.describe('when idle', () => {
  test.use({ fetchesAhead: true })

  test('editor and map are fetched ahead only after sign-in', async ({ open }) => {
    const page = await open('/login')
    await loginSettled(page)
    // Resolves when the browser is idle, so that fetching which waits for idle time gets its
    // chance before the list is read.
    await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)))
    expect((await downloads(page)).filter((address) => heavyScript.test(address))).toEqual([])

    await page.getByPlaceholder('请输入用户名').fill('admin')
    await page.getByPlaceholder('请输入密码').fill('lumaro')
    await page.keyboard.press('Enter')
    await page.waitForFunction(() => 'tinymce' in window && 'AMap' in window)
  })
})
