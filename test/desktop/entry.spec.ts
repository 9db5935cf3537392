/*
 * Loads the static entry pages from `public` under a made-up origin and checks where they lead:
 * after a click in a browser, without one when started from a home screen.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from '../pageErrors'

for (const [file, title, source] of [
  ['agent', '代理端', 'AGENT'],
  ['merchant', '商户端', 'MERCHANT'],
  ['sys', '管理端', 'SYS'],
]) {
  test(`${file}.html leads to the console: by its button in a browser, at once from a home screen`, async ({
    page,
  }) => {
    const at = 'https://console.example'
    // Answers all requests to the origin, so no network is needed. The root stands for the
    // console, and a file that can't be read becomes an empty body.
    await page.route(`${at}/**`, async (route) => {
      const { pathname } = new URL(route.request().url())
      await route.fulfill({
        contentType:
          pathname === '/' || pathname.endsWith('html')
            ? 'text/html'
            : pathname.endsWith('css')
              ? 'text/css'
              : 'text/javascript',
        body: pathname === '/' ? 'console' : await readFile(`public${pathname}`).catch(() => ''),
      })
    })
    // The query and hash must not travel along: the address reached below is compared as a whole.
    await page.goto(`${at}/${file}.html?a=1#b`)
    await expect(page).toHaveTitle(title!)
    expect(await page.locator('body').innerText()).toBe('前往控制台')
    await page.getByRole('button', { name: '前往控制台' }).click()
    await expect(page).toHaveURL(`${at}/#/dashboard?changeSource=${source}`)

    // Takes effect from the next load on, so the visit above still counted as a browser. Just the
    // query for standalone display matches now.
    await page.addInitScript(() => {
      window.matchMedia = ((query: string) => ({
        matches: query === '(display-mode: standalone)',
      })) as typeof matchMedia
    })
    await page.goto(`${at}/${file}.html`)
    await expect(page).toHaveURL(`${at}/#/dashboard?changeSource=${source}`)
  })
}
