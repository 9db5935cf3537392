import type { Page } from '@playwright/test'
import type { Platform } from '../demo/platform'

/** The next time that a window gets its realtime connection. */
export const connected = (page: Page) => page.waitForEvent('console', (message) => message.text() === '[ws] connect')

/** Drops the realtime connection of these windows for so long, by their clock, while something happens. */
export async function cut<Result>(
  platform: Platform,
  windows: Page[],
  seconds: number,
  happens: () => Result,
): Promise<Awaited<Result>> {
  const { clock } = windows[0]!.context()
  const again = Promise.all(windows.map(connected))
  platform.cut(3600)
  const result = await happens()
  await clock.runFor(seconds * 1000)
  platform.cut(0)
  let isBack = false
  void again.then(() => (isBack = true))
  while (!isBack) await clock.runFor(1000)
  await again
  return result
}
