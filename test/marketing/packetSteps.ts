import type { Locator, Page } from '@playwright/test'
import { button } from '../page'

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
