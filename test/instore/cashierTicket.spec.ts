import { goTo } from '../fixtures'
import { expect, narrow, test } from '../printing/fixtures'
import { counterOf, tableWhere } from './counter'

test('the cashier prints the chosen line alone', async ({ openShop, service, demo }) => {
  const table = tableWhere(demo, ({ order_id }) => order_id)
  const [first, second] = demo.platform.records.orders.get(table.order_id).goods
  const page = await openShop([narrow])
  await goTo(page, `/business/store/cashier/order/${table.id}`)
  const { ordered, tool, dialog, press, notice } = counterOf(page, demo)
  await ordered.getByRole('button', { name: first!.title }).click()
  await tool('打印')
  await press('打印', dialog('打印订单'))
  await notice('打印成功')
  await expect.poll(() => JSON.stringify(service.jobs)).toContain(first!.title)
  expect(JSON.stringify(service.jobs)).not.toContain(second!.title)
})

test('the kitchen gets what a table orders before it pays, and each dish once', async ({ openShop, service, demo }) => {
  const table = tableWhere(demo, ({ table_status, order_mode }) => table_status === 1 && order_mode === 1)
  Object.assign(table, { table_status: 3, people_num: 2 })
  const page = await openShop([narrow])
  await goTo(page, `/business/store/cashier/order/${table.id}`)
  const { add, press, pay, notice } = counterOf(page, demo)
  const dishes = () =>
    service.jobs.map((job) => ['溏心卤蛋', '冰镇酸梅汤'].filter((title) => JSON.stringify(job).includes(title)))
  for (const [at, title] of ['溏心卤蛋', '冰镇酸梅汤'].entries()) {
    if (at) await page.keyboard.press('Escape')
    await add(title)
    await press('下单')
    await expect(pay).toBeVisible()
    await expect.poll(dishes).toHaveLength(at + 1)
  }
  await press('现金收款', pay)
  await notice('已确认付款')
  await page.waitForLoadState('networkidle')
  expect(dishes()).toEqual([['溏心卤蛋'], ['冰镇酸梅汤']])
})
