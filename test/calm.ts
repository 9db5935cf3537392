import { expect, type Locator } from '@playwright/test'
import type { Demo } from './signIn'

interface Calm {
  /** On the row or card that somebody is about to press. */
  button: Locator
  /** A filter that waits for its search. */
  field: Locator
  /** The path that is read again by itself. */
  path: string
  /** A pushed order, or a timer. */
  news: () => unknown
}
const halfTyped = '没打完'
/** Milliseconds until the news is read: the pointer moves meanwhile. */
const delay = 300

/** What refreshes by itself moves nothing under the pointer, and takes nothing from a filter that is being typed. */
export async function expectCalm(demo: Demo, { button, field, path, news }: Calm) {
  const page = button.page()
  await field.fill(halfTyped)
  await button.hover()
  const { x, y, width, height } = (await button.boundingBox())!
  const pointedAt = () =>
    page.evaluate(
      ([left, top]) => document.elementFromPoint(left!, top!)?.closest('article, tr, [role="row"]')?.textContent,
      [x + width / 2, y + height / 2],
    )
  const before = await pointedAt()
  demo.platform.troubles.push({ path, times: 1, delay })
  const asked = page.waitForRequest((request) => new URL(request.url()).pathname.endsWith(`/${path}`))
  await news()
  // An earlier answer may still wait for the pointer, and hold this question up until it has rested for long.
  const request = await asked
  await page.mouse.move(x + width / 2 + 1, y + height / 2)
  await (await request.response())!.finished()
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))))
  expect(decodeURIComponent(request.url())).not.toContain(halfTyped)
  expect(await pointedAt()).toBe(before)
  await expect(field).toHaveValue(halfTyped)
  await page.mouse.move(0, 0)
}
