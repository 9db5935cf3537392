import type { Locator, Page } from '@playwright/test'
import { expect } from './pageErrors'

/** What every test points at and does, by the words that a person sees. `scope` is the page or a part of it. */
type Scope = Page | Locator

export const button = (scope: Scope, name: string) => scope.getByRole('button', { name, exact: true })
/** The star of a required field is part of its name. */
export const field = (scope: Scope, name: string) =>
  scope.getByRole('textbox', { name: new RegExp(`^(\\* ?)?${name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')}$`) })
export const row = (scope: Scope, text: string) => scope.getByRole('row').filter({ hasText: text })
export const drawer = (page: Page, name: string | RegExp) => page.getByRole('dialog', { name })
export const notice = (page: Page, text: string | RegExp) => page.getByRole('alert').filter({ hasText: text }).first()
export const menu = (page: Page, name: '主菜单' | '模块菜单' | '页面菜单' | '店内菜单') =>
  page.getByRole('navigation', { name })

/** One of the choices that stand side by side; their group's name is needed where another one has the same words. */
export const chooseRadio = (scope: Scope, choice: string, group?: string) =>
  (group ? scope.getByRole('radiogroup', { name: group }) : scope)
    .locator('label')
    .filter({ has: ('page' in scope ? scope.page() : scope).getByRole('radio', { name: choice, exact: true }) })
    .click()

/** Answers a button's question. It closes a moment later, and may then take the focus from a field. */
export async function confirm(page: Page, answer = '确定') {
  const chosen = page.getByRole('tooltip').getByRole('button', { name: answer })
  await chosen.click()
  await expect(chosen).toHaveCount(0)
}

/** The body of the change that the action sends to this path. */
export async function sentBy(page: Page, path: string, action: () => Promise<unknown>) {
  const isWanted = (url: string) => new URL(url).pathname.endsWith(path)
  const sent = page.waitForRequest((request) => request.method() !== 'GET' && isWanted(request.url()))
  await Promise.all([sent, action()])
  return (await sent).postDataJSON()
}

/** The query of the read that the action sends to this path. */
export async function queryOf(page: Page, path: string, action: () => Promise<unknown>) {
  const isWanted = (url: string) => new URL(url).pathname.endsWith(path)
  const sent = page.waitForRequest((request) => request.method() === 'GET' && isWanted(request.url()))
  await Promise.all([sent, action()])
  return Object.fromEntries(new URL((await sent).url()).searchParams)
}

/** Keeps the answer to the page's next request to this path back until the returned function is called. */
export async function holdAnswer(page: Page, path: string) {
  let release = () => {}
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  await page.route(
    (url) => url.pathname.endsWith(`/${path}`),
    async (route) => {
      const response = await route.fetch()
      await isReleased
      await route.fulfill({ response })
    },
    { times: 1 },
  )
  return release
}

/** An init script for tests of what a screen shows at once: its regular reads would bring that too, while the test waits. */
export const withoutRegularReads = 'window.setInterval = () => 0'
