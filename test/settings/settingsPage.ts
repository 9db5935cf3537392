import type { Locator, Page } from '@playwright/test'

export const button = (scope: Page | Locator, name: string) => scope.getByRole('button', { name, exact: true })

/** Clicks, and gives the body of the change that this sends to the path. */
export async function sentBy(control: Locator, path: RegExp) {
  const sent = control.page().waitForRequest((request) => request.method() !== 'GET' && path.test(request.url()))
  await control.click()
  return (await sent).postDataJSON()
}
