import { chromium, type CDPSession, type Page } from '@playwright/test'
import { withoutFeatures } from '../../scripts/chromium'
import { chromium as findChromium } from '../../scripts/prepare.mjs'

export interface Display {
  bounds: { x: number; y: number; width: number; height: number }
}

export interface ChromiumOptions {
  /** Displays to pretend; they exist only where nothing is shown. */
  displays?: number
  shown?: boolean
  /** Where the browser keeps what the pages save; by default a new place each time. */
  profile?: string
  flags?: string[]
}

const windowMark = 'about:blank#window-'

/** One Chromium whose pages are opened only by us: what pages open themselves is closed again. */
export async function launchChromium({ displays = 1, shown = false, profile = '', flags = [] }: ChromiumOptions) {
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: findChromium(),
    headless: !shown,
    viewport: null,
    args: [
      // The desktop lets its pages talk to this machine and to plain http; a real https page may not.
      withoutFeatures('LocalNetworkAccessChecks', 'AutoupgradeMixedContent'),
      '--allow-running-insecure-content',
      ...(shown ? [] : [`--screen-info=${'{1600x900}'.repeat(displays)}`]),
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      ...flags,
    ],
  })
  const session = await context.browser()!.newBrowserCDPSession()
  const [first] = context.pages()
  context.on('page', (page) => {
    if (!page.url().startsWith(windowMark)) void page.close()
  })

  let opened = 0
  async function openPage(): Promise<{ page: Page; devtools: CDPSession; frameId: string }> {
    const url = windowMark + ++opened
    const [page, { targetId }] = await Promise.all([
      context.waitForEvent('page', (one) => one.url() === url),
      session.send('Target.createTarget', { url, newWindow: true }),
    ])
    return { page, devtools: await context.newCDPSession(page), frameId: targetId }
  }

  const devtools = await context.newCDPSession(first!)
  const found = shown ? await shownDisplay(first!) : await pretendedDisplays(devtools)
  await placeWindow(devtools, { left: found[0]!.bounds.width - 400, top: 0, width: 400, height: 500 })
  return { context, session, first: first!, openPage, displays: found }
}

export async function placeWindow(
  devtools: CDPSession,
  bounds: { left: number; top: number; width: number; height: number },
  fullScreen = false,
) {
  const { windowId } = await devtools.send('Browser.getWindowForTarget')
  await devtools.send('Browser.setWindowBounds', { windowId, bounds })
  if (fullScreen) await devtools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'fullscreen' } })
}

async function pretendedDisplays(devtools: CDPSession): Promise<Display[]> {
  // Newer than the protocol's types.
  const ask = devtools.send as (
    method: string,
  ) => Promise<{ screenInfos: { left: number; top: number; width: number; height: number }[] }>
  const { screenInfos } = await ask.call(devtools, 'Emulation.getScreenInfos')
  return screenInfos.map(({ left, top, width, height }) => ({ bounds: { x: left, y: top, width, height } }))
}

const shownDisplay = async (page: Page): Promise<Display[]> => [
  { bounds: await page.evaluate(() => ({ x: 0, y: 0, width: screen.width, height: screen.height })) },
]
