/*
 * Gives the desktop tests a built host and a `start` function that opens it. The host is built
 * once per worker, with small pages in a `dist` folder beside it, and the tests of that worker
 * share this application. `start` adds the running desktop to a list and returns it with its main
 * page, after the page has reached a hash route.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { startDesktop, type Desktop, type DesktopOptions } from '../../demo/desktop/desktop'
import { buildHost } from '../../scripts/application.mjs'
import { expect, test as base, watchErrors } from '../pageErrors'

/** Small pages in the console's place: they show what a page may do and where it is. */
const screens = {
  'index.html':
    '<!doctype html><title>Console</title><h1></h1><script>document.title = "inline"</script><script src="/page.js"></script>',
  'page.js':
    'onhashchange = () => { document.querySelector("h1").textContent = location.hash.slice(1) }; onhashchange()',
  'logo.svg': '<svg xmlns="http://www.w3.org/2000/svg" width="7" height="7"/>',
}

interface WorkerFixtures {
  application: string
}
interface Fixtures {
  /** Starts the desktop host; it ends with the test. */
  start: (options?: Partial<DesktopOptions>) => Promise<{ desktop: Desktop; page: Page }>
}

export const test = base.extend<Fixtures, WorkerFixtures>({
  application: [
    async ({}, use) => {
      const folder = await mkdtemp(join(tmpdir(), 'desktop-'))
      await buildHost(folder, { apiHost: 'http://api.example' })
      await mkdir(join(folder, 'dist'))
      for (const [name, content] of Object.entries(screens)) await writeFile(join(folder, 'dist', name), content)
      await use(folder)
      // This also removes the home folders of the tests, which are created inside the
      // application's folder.
      await rm(folder, { recursive: true, force: true })
    },
    { scope: 'worker' },
  ],

  start: async ({ application, pageErrors }, use) => {
    // The assistant's workspace lies in the home folder: each test gets its own.
    process.env.HOME = await mkdtemp(join(application, 'home-'))
    // A test may start the host more than once, for instance again as macOS.
    const started: Desktop[] = []
    await use(async (options) => {
      // The options come last, so a test can replace the shared application with another build.
      const desktop = await startDesktop({ application, ...options })
      // Noted before the page is awaited, so that a host whose page does not arrive is closed too.
      started.push(desktop)
      watchErrors(desktop.context, pageErrors)
      const page = await desktop.page()
      await page.waitForURL(/#\//)
      return { desktop, page }
    })
    for (const desktop of started) await desktop.close()
  },
})

export { expect }
export { openTerminal } from '../../demo/devices/terminals'
