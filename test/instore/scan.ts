import type { Page } from '@playwright/test'
import { sleep } from '../../src/core/tools'

/** Between two keys, in milliseconds. */
const gap = 8

/** Types a code as a hand scanner does: real key events with even stamps, however busy the computer is. */
export async function scan(page: Page, code: string) {
  const session = await page.context().newCDPSession(page)
  const keys = [...code, 'Enter']
  // None is stamped before the clicks that led here.
  await sleep(keys.length * gap)
  const end = Date.now()
  await Promise.all(
    keys.flatMap((key, index) => {
      const isEnter = key === 'Enter'
      const event = {
        key,
        windowsVirtualKeyCode: isEnter ? 13 : /^[a-z\d]$/i.test(key) ? key.toUpperCase().charCodeAt(0) : 187,
        timestamp: (end - (keys.length - 1 - index) * gap) / 1000,
      }
      return [
        session.send('Input.dispatchKeyEvent', { ...event, type: 'keyDown', text: isEnter ? '\r' : key }),
        session.send('Input.dispatchKeyEvent', { ...event, type: 'keyUp' }),
      ]
    }),
  )
  await session.detach()
}
