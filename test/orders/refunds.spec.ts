import { expect, test } from '../fixtures'

test('refunds are decided one by one and together', async ({ demo, open }) => {
  const { refunds } = demo.platform.records
  const waiting = () => refunds.rows.filter(({ status }) => status === 1).length
  const page = await open('/store/order/refundList?status=1&noGoBack=true', { as: 'admin' })
  const rows = page.locator('.el-table__row')
  await expect(rows).toHaveCount(Math.min(10, waiting()))
  const before = waiting()
  const confirm = () => page.getByRole('tooltip').getByRole('button', { name: '确定' }).click()
  const tick = (place: number) => rows.nth(place).locator('.el-checkbox').click()

  await tick(0)
  await rows.nth(0).getByRole('button', { name: '通过' }).click()
  await confirm()
  await expect(rows.nth(0)).toContainText('审核通过')
  await expect(page.getByRole('button', { name: '查找' })).toBeVisible()

  await tick(1)
  await tick(2)
  await page.getByRole('button', { name: '批量驳回' }).click()
  await confirm()
  await expect(page.getByRole('button', { name: '查找' })).toBeVisible()
  await expect(rows).toHaveCount(Math.min(10, before - 3))
  expect(waiting()).toBe(before - 3)

  await page.getByPlaceholder('请输入订单号').fill('1'.repeat(23))
  await page.getByRole('button', { name: '查找' }).click()
  await expect(page.getByText('请输入正确的订单号')).toBeVisible()
})
