import type { Page } from '@playwright/test'
import { outwaitClickGuard } from '../twoClicks'

export async function clickCorners(page: Page, corners: [number, number][]) {
  const map = page.locator('.map-frame')
  await map.evaluate((element) => element.scrollIntoView({ block: 'center' }))
  for (const [x, y] of corners) {
    await map.click({ position: { x, y } })
    await outwaitClickGuard(page)
  }
}
