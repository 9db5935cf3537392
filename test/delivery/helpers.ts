import type { Locator, Page } from '@playwright/test'

export const row = (scope: Page | Locator, text: string) => scope.getByRole('row').filter({ hasText: text })
export const button = (scope: Page | Locator, name: string) => scope.getByRole('button', { name, exact: true })
export const drawer = (page: Page, name: string) => page.getByRole('dialog', { name })
export const tick = (line: Locator) => line.getByRole('checkbox').locator('..').click()

/** Collects what the page sends to an endpoint from now on: the body, or else the query. */
export function watchSent(page: Page, path: string) {
  const sent: Record<string, unknown>[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname.endsWith(`/${path}`)) sent.push(request.postDataJSON() ?? Object.fromEntries(searchParams))
  })
  return sent
}
