import type { Locator, Page } from '@playwright/test'

export const row = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text })
export const button = (scope: Page | Locator, name: string) => scope.getByRole('button', { name, exact: true })
export const tick = (page: Page, text: string) => row(page, text).locator('.el-checkbox').click()
export const turn = (page: Page, name: string) => page.getByRole('switch', { name }).locator('..').click()

/** What the next request to this endpoint carries: its query, or else its body. */
export async function sentTo(page: Page, endpoint: string, cause: () => Promise<unknown>) {
  const [request] = await Promise.all([page.waitForRequest((one) => one.url().includes(endpoint)), cause()])
  return request.postDataJSON() ?? Object.fromEntries(new URL(request.url()).searchParams)
}
