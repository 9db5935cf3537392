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
