import type { Browser, Page } from '@playwright/test'
import { settle } from '../../demo/domains/orders/orderStates'
import { OrderStatus } from '../../src/api/codes/order'
import { expect } from '../fixtures'
import { menu } from '../page'
import type { Demo } from '../signIn'

/** Somebody else's computer. `open` watches it for errors and closes it. */
export const anotherComputer = async (browser: Browser) => (await browser.newContext()).newPage()

/** Fills in the login page that is shown. */
export async function signInAs(page: Page, account: string, password: string) {
  await page.getByPlaceholder('请输入用户名').fill(account)
  await page.getByPlaceholder('请输入密码').fill(password)
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

/** A module, an area or a shop on the workbench. */
export const enter = (page: Page, title: string) =>
  page.locator('.entry-card').getByRole('heading', { name: title, exact: true }).locator('.whole').click()

/** Clicks an entry of a menu column, after opening its group if it has one, and waits until it is the current one. */
export async function followMenu(page: Page, column: Parameters<typeof menu>[1], ...titles: string[]) {
  const entry = menu(page, column).getByRole('link', { name: titles.at(-1), exact: true })
  for (const name of titles.slice(0, -1)) {
    const group = menu(page, column).getByRole('button', { name, exact: true })
    if ((await group.getAttribute('aria-expanded')) === 'false') await group.click()
  }
  if (!(await entry.getAttribute('aria-current'))) await entry.click()
  await expect(entry).toHaveAttribute('aria-current', 'page')
}

/** Goes through both columns of a module's menu. */
export async function visit(page: Page, section: string, ...titles: string[]) {
  await followMenu(page, '模块菜单', section)
  await followMenu(page, '页面菜单', ...titles)
}

/** Statistics are read for a week, so that midnight may pass during a test. */
export const showLastWeek = (page: Page) => page.getByRole('radiogroup', { name: '时间' }).getByText('最近一周').click()

export interface Placed {
  id: number
  order_number: string
}

/** What a customer, a rider or an applicant does in an app of their own. */
export async function outside<Answer>(demo: Demo, what: 'application' | 'order' | 'delivery', fields: object) {
  const answer = await fetch(`${demo.origin}/demo/${what}`, { method: 'POST', body: JSON.stringify(fields) })
  expect(answer.ok, `the ${what} is taken`).toBe(true)
  return (await answer.json()) as Answer
}

/** By the next day the platform has completed and settled what a shop sold today. */
export function passNight({ platform: { records } }: Demo, shop: number) {
  const midnight = new Date().setHours(0, 0, 0, 0) / 1000
  for (const order of records.orders.rows)
    if (
      order.merchant_id === shop &&
      order.order_time >= midnight &&
      order.pay_at &&
      order.status <= OrderStatus.completed
    ) {
      order.status = OrderStatus.completed
      settle(records, order)
    }
}
