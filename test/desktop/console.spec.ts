/*
 * Runs the real console inside the desktop host against the demo server: a shop owner signs in,
 * the second window follows the chosen shop, and switching roles is refused.
 */
import { startDemo } from '../../demo/server'
import { buildApplication } from '../../scripts/application.mjs'
import { expect, test } from './fixtures'

test('the console itself: a shop owner signs in, works, and gets the customer display', async ({ start }) => {
  const application = await buildApplication('release/desktop', { apiHost: 'http://localhost:9000' })
  const demo = await startDemo()
  const { desktop, page } = await start({
    application,
    displays: 2,
    flags: [`--host-resolver-rules=MAP localhost:9000 127.0.0.1:${new URL(demo.origin).port}`],
  })
  // Gathers blocked content over the whole run; the list is compared at the end, after all pages
  // have been visited.
  const troubles: string[] = []
  page.on('console', (message) => {
    if (message.text().includes('Content Security Policy')) troubles.push(message.text())
  })

  await expect(page.getByPlaceholder('请输入用户名')).toBeVisible()
  await desktop.panel.getByRole('button', { name: '商户' }).click()
  await expect(page.getByRole('heading', { name: '商户登录' })).toBeVisible()
  await page.getByPlaceholder('请输入用户名').fill('merchant')
  await page.getByPlaceholder('请输入密码').fill('lumaro')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await page.getByText('半日闲茶饮').click()
  await expect(page.getByText('今日订单').first()).toBeVisible()
  await expect
    .poll(() => desktop.windows.map(({ webContents }) => webContents.getURL())[1])
    .toMatch(/mid=\d+&source=MERCHANT/)

  // A signed-in user gets a notice in the host's panel, and the page behind it must stay as it is.
  await desktop.panel.getByRole('button', { name: '平台' }).click()
  await expect(desktop.panel.getByRole('dialog', { name: '提示' })).toBeVisible()
  await expect(page.getByText('今日订单').first()).toBeVisible()
  expect(troubles).toEqual([])
  await demo.close()
})
