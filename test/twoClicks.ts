import { expect, type Locator, type Page } from '@playwright/test'
import { clickGuardTime } from '../src/core/clickGuard'
import type { Demo } from './signIn'

/** Milliseconds until the back end answers: before the second click, and long after it. */
const answerDelays = { quick: 0, slow: 900 }
export const answerSpeeds = ['quick', 'slow'] as const
const betweenClicks = 200

/**
 * Clicks twice at the place of `button`, 200 ms apart, and expects exactly one request to the `acting` paths.
 * Name first the path that it calls, then those of whatever may slide under the pointer. Run it for all `answerSpeeds`.
 * A path that the action also reads is named with its method: "PUT merchant/score".
 */
export async function expectOneAction(
  demo: Demo,
  button: Locator,
  acting: [string, ...string[]],
  speed: (typeof answerSpeeds)[number],
) {
  const page = button.page()
  const { seen, troubles } = demo.platform
  const [path = '', method] = acting[0].split(' ').reverse()
  troubles.push({ path, times: 1, delay: answerDelays[speed] })
  const before = seen.length

  await expect(button).toBeEnabled()
  // Under a fading mask, pointing at the button would scroll the page about.
  await expect(page.locator('.el-loading-mask:visible')).toHaveCount(0)
  await button.hover()
  const { x, y, width, height } = (await button.boundingBox())!
  const place = { x: x + width / 2, y: y + height / 2, button: 'left', clickCount: 1 } as const
  const browser = await page.context().newCDPSession(page)
  // The clicks carry their own times, so that a busy machine doesn't stretch the gap.
  async function click(at: number) {
    for (const type of ['mousePressed', 'mouseReleased'] as const)
      await browser.send('Input.dispatchMouseEvent', { ...place, type, timestamp: at / 1000 })
  }
  const answered = page.waitForResponse(
    (response) =>
      new URL(response.url()).pathname.endsWith(`/${path}`) && (!method || response.request().method() === method),
  )
  const start = Date.now()
  await click(start)
  await page.waitForTimeout(betweenClicks)
  await click(start + betweenClicks)
  await answered
  await outwaitClickGuard(page)
  await browser.detach()

  const acted = seen.slice(before).flatMap((one) => {
    const names = [one.path, `${one.method} ${one.path}`]
    return acting.filter((name) => names.includes(name))
  })
  expect(acted).toEqual([acting[0]])
}

/** Between two clicks at one place that are both meant to act, such as a switch turned off and on. */
export const outwaitClickGuard = (page: Page) => page.waitForTimeout(clickGuardTime)
