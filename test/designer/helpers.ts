/*
 * Gives the designer tests their shared locators and steps, and a way to see both the body that a
 * save posted and the row it left in the demo platform.
 */
import type { Locator, Page } from '@playwright/test'
import { expect } from '../fixtures'
import { button } from '../page'
import type { Demo } from '../signIn'
import { outwaitClickGuard } from '../twoClicks'

export const phone = (page: Page) => page.frameLocator('iframe[title="手机预览"]')
export const properties = (page: Page) => page.getByRole('region', { name: '属性' })
export const formItem = (scope: Page | Locator, label: string) =>
  scope
    .locator('.el-form-item')
    .filter({ has: ('page' in scope ? scope.page() : scope).getByText(label, { exact: true }) })
/**
 * This is the live row, so a test can change it before opening the page and read it again after
 * saving.
 */
export const storedPage = (demo: Demo, title: string) =>
  demo.platform.records.diyPages.rows.find((row) => row.title === title)!

export const add = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name} \\d+/`) }).click()
export const ready = (page: Page) => expect(button(page, '保存')).toBeEnabled()
/** Gives back what was sent. */
export async function save(page: Page) {
  await outwaitClickGuard(page)
  // Listening starts before the click, or a quick answer would be missed.
  const answered = page.waitForResponse(
    (response) => response.request().method() === 'POST' && response.url().endsWith('diyPages'),
  )
  await button(page, '保存').click()
  return (await answered).request().postDataJSON()
}

/** A designer gives up on its preview after six seconds, which a busy machine can take. This holds its clock until then. */
export const outwaitPreview = (page: Page) =>
  page.addInitScript(() => {
    const repeat = window.setInterval
    function setInterval(run: () => void, wait: number) {
      // Only one-second timers are held. The first 'ok' message, or a stored demo-page-ready
      // entry, lets their steps run.
      let isSilent = wait === 1000
      addEventListener('message', ({ data }) => (isSilent &&= data?.msg !== 'ok'))
      return repeat(() => (isSilent && !localStorage.getItem('demo-page-ready')) || run(), wait)
    }
    Object.assign(window, { setInterval })
  })
