/*
 * Finds buttons, rows and fields by what a user sees, and returns what a request carried.
 */
import type { Locator, Page } from '@playwright/test'

export const button = (scope: Page | Locator, name: string) => scope.getByRole('button', { name, exact: true })
export const row = (scope: Page | Locator, text: string) => scope.getByRole('row').filter({ hasText: text })
export const field = (scope: Page | Locator, name: string) => scope.getByRole('textbox', { name })

/** The next request to this path, once `action` has caused it. */
export async function sentBy(page: Page, method: string, path: string, action: () => Promise<unknown>) {
  const isWanted = (url: string) => new URL(url).pathname.endsWith(path)
  // The wait starts first, or a quick request could slip by.
  const [request] = await Promise.all([
    page.waitForRequest((one) => one.method() === method && isWanted(one.url())),
    action(),
  ])
  // Query values are strings; a JSON body keeps its numbers.
  return method === 'GET' ? Object.fromEntries(new URL(request.url()).searchParams) : request.postDataJSON()
}
