import type { Locator, Page } from '@playwright/test'
import { expect } from '../fixtures'

export const button = (scope: Page | Locator, name: string) => scope.getByRole('button', { name, exact: true })
export const field = (scope: Page | Locator, name: string) => scope.getByRole('textbox', { name })
export const choose = (scope: Page | Locator, group: string, option: string) =>
  scope.getByRole('radiogroup', { name: group }).getByText(option, { exact: true }).click()

/** Answers a button's question. It closes a moment later, and may then take the focus from a field. */
export async function confirm(page: Page) {
  const answer = page.getByRole('tooltip').getByRole('button', { name: '确定' })
  await answer.click()
  await expect(answer).toBeHidden()
}

/** The body that pressing the button sends to this endpoint. */
export async function sentBy(press: () => Promise<unknown>, page: Page, path: string) {
  const sent = page.waitForRequest((request) => request.method() !== 'GET' && request.url().endsWith(`/${path}`))
  await press()
  return (await sent).postDataJSON()
}

/** Fills the nth time range with days of May 2030. */
export async function fillRange(scope: Page | Locator, nth: number, lastDay = '10') {
  await scope.getByPlaceholder('开始日期').nth(nth).fill('2030-05-01 00:00:00')
  await scope.getByPlaceholder('结束日期').nth(nth).fill(`2030-05-${lastDay} 23:59:59`)
  await scope.getByPlaceholder('结束日期').nth(nth).press('Enter')
}

/** Picks the first member found in the open drawer. */
export async function pickMember(page: Page, title = '选择用户') {
  const drawer = page.getByRole('dialog', { name: title })
  await drawer.getByPlaceholder('请输入用户昵称/手机号/ID').fill('1')
  await page.keyboard.press('Enter')
  await button(drawer, '选择').first().click()
  return drawer
}
