/*
 * Keeps two windows of one browser in different areas and checks that live orders, searches and
 * additions stay within each window's own area. The windows are set up first, and each later check
 * goes through both.
 */
import type { Page } from '@playwright/test'
import type { Merchant } from '../../src/api/MerchantApi'
import { expect, test } from '../fixtures'
import { button, drawer, row } from '../page'
import { placeOrder } from '../printing/fixtures'
import { enter, visit } from './people'

test('an operator works in two areas at once, each in its own window, also after a reload', async ({
  open,
  demo: { platform },
  context,
}) => {
  const { areas, lockers, merchants } = platform.records
  const windows: { page: Page; area: number; shop: Merchant }[] = []
  for (const area of [1, 2]) {
    // The second window opens in the same context without signing in again, so the two share their
    // login and storage and differ in the area entered.
    const page = await open('/dashboard', area === 1 ? { as: 'agent' } : { page: await context.newPage() })
    await enter(page, areas.get(area).title)
    await enter(page, '外卖')
    await visit(page, '订单', '订单列表')
    await expect(page.getByRole('article').first()).toBeVisible()
    windows.push({ page, area, shop: merchants.rows.find(({ area_id }) => area_id === area)! })
  }

  // Placed while both lists are already open, so the orders have to reach the windows by
  // themselves.
  const orders = windows.map(({ shop, area }) => placeOrder(platform, { merchant_id: shop.id, area_id: area }))
  /** Each window shows the new order of its own area, and not the other's. */
  async function expectOwnOrders() {
    for (const { page, area } of windows)
      for (const { order_number, area_id } of orders)
        await expect(page.getByRole('article', { name: order_number })).toHaveCount(area_id === area ? 1 : 0)
  }
  await expectOwnOrders()
  for (const { page } of windows) await page.reload()
  await expectOwnOrders()

  await test.step('what is added, searched and counted belongs to the area of its window', async () => {
    for (const { page } of windows) await visit(page, '配送', '中转站', '取货柜')
    // Both forms are filled before either is saved, so the first save happens after the other
    // window was used last.
    for (const { page, area } of windows) {
      await button(page, '添加').click()
      const form = drawer(page, '取货柜')
      await form.getByLabel('名称').fill(`${areas.get(area).title}东门`)
      await form.getByLabel('设备ID').fill(`D-${area}`)
    }
    for (const { page, area } of windows) {
      await button(drawer(page, '取货柜'), '保存').click()
      await expect(row(page, `D-${area}`)).toContainText(areas.get(area).title)
    }
    expect(lockers.rows.slice(-2).map(({ area_id }) => area_id)).toEqual([1, 2])
    for (const { page, area } of windows) {
      await page.reload()
      await expect(row(page, `D-${area}`)).toBeVisible()
      // `3 - area` is the other area: 2 for 1, and 1 for 2. The window's own row is awaited first,
      // so the list has loaded by then.
      await expect(row(page, `D-${3 - area}`)).toHaveCount(0)
    }
  })
})
