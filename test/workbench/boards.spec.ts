import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'

/** In one go, so that a busy machine can't stretch the gaps between the keys. */
const scan = (page: Page, code: string) =>
  page.evaluate(
    (keys) => {
      const events = keys.map(
        (key) => new KeyboardEvent('keydown', { key, keyCode: key === 'Enter' ? 13 : 65, bubbles: true }),
      )
      for (const event of events) document.body.dispatchEvent(event)
    },
    [...code, 'Enter'],
  )

test('a table is opened, previewed and cleared', async ({ open, demo }) => {
  const page = await open('/business/store/table/board?mid=1', { as: 'merchant' })
  await page.getByRole('button', { name: /A03/ }).click()
  await expect(page.getByRole('dialog').getByText(/￥\d/).first()).toBeVisible()
  await page.getByRole('button', { name: '关闭', exact: true }).click()

  await page.getByRole('button', { name: /B04/ }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: /B04/ })).toContainText('空闲中')

  await page.getByRole('button', { name: /A01/ }).click()
  const dialog = page.getByRole('dialog', { name: /开台/ })
  for (const name of ['0', '2']) await dialog.getByRole('button', { name, exact: true }).click()
  await scan(page, '02123')
  await expect(page.getByText('请扫描正确的会员码～')).toBeVisible()
  await expect(dialog.getByLabel('就餐人数')).toHaveText('2')
  await dialog.getByRole('button', { name: '开台' }).click()
  await expect
    .poll(() => demo.platform.records.diningTables.rows.find((one) => one.merchant_id === 1 && one.title === 'A01'))
    .toMatchObject({ table_status: 3, people_num: 2 })
})

test('an order is accepted, and a called number reaches the wall display', async ({ open }) => {
  const page = await open('/business/store/queue/board?mid=1', { as: 'merchant' })
  await page.getByRole('tab', { name: /待接单/ }).click()
  await page.getByRole('button', { name: '确认接单' }).first().click()
  await expect(page.getByText('接单成功')).toBeVisible()
  await scan(page, 'nothing')
  await expect(page.getByText('未能识别到二维码，请重试')).toBeVisible()

  const display = await open('/business/store/queue/process?type=1&mid=1', { page: await page.context().newPage() })
  await expect(display.getByText('004')).toBeVisible()
  await page.getByRole('button', { name: '桌台模式' }).click()
  await page.getByRole('article', { name: '小桌004' }).getByRole('button', { name: '下一位' }).click()
  await expect(display.getByRole('alert').filter({ hasText: '小桌005' })).toBeVisible()
  await expect(page.getByRole('article', { name: '小桌005' })).toBeVisible()
})
