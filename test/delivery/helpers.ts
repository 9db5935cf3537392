import type { Locator, Page } from '@playwright/test'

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
