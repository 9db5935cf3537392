import { counterOf, expect, paymentCode, tableWhere, test } from './counter'
import { scan } from './scan'

test.describe.configure({ timeout: 60_000 })

test('whoever has paid at a shared table makes room for the next guest, also after a reload', async ({
  openCashier,
  demo,
}) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const { page, cart, ordered, add, press, pay, due, notice, lastOrder } = await openCashier(table.id, {}, 'new')
  for (const [title, amount, reloads] of [
    ['现磨豆浆', '4.50', false],
    ['溏心卤蛋', '3.00', true],
    ['酱香鸭脖', '12.80', false],
  ] as const) {
    await add(title)
    await press('下单')
    await expect(due).toContainText(amount)
    const order = lastOrder()
    expect(order).toMatchObject({ goods: [{ title }] })
    const isShownPaid = expect(ordered).toContainText('已付')
    await press('现金收款', pay)
    await notice('已确认付款')
    await isShownPaid
    if (reloads) {
      await page.reload()
      await expect(cart).toContainText(table.title)
    }
    await expect(page).toHaveURL(/order_id=new/)
    await expect(ordered).toHaveCount(0)
    expect(order.behind_pay_price).toBe(0)
  }
})

test('a guest who pays later makes room, and pays pocket by pocket at the counter', async ({ openCashier, demo }) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const first = orders.get(table.order_id)
  const { page, ordered, add, press, pay, lastOrder } = await openCashier(table.id, {}, first.id)
  await expect(ordered).toBeVisible()
  await press('开新单')
  await expect(ordered).toHaveCount(0)

  await page.goto(page.url().replace(/order\/\d+.*/, `order/0?mid=1&order_id=${first.id}`))
  await page.reload()
  for (const name of ['1号口袋', '2号口袋']) {
    await press('去支付', ordered.getByRole('group', { name }))
    await scan(page, paymentCode)
    await expect(pay).toBeHidden()
  }
  await add('现磨豆浆')
  await press('下单')
  await expect(ordered).toHaveText(/现磨豆浆/)
  expect(lastOrder().id).not.toBe(first.id)
})

test('a party that was seated elsewhere has nothing to do with the last one at its table', async ({
  openCashier,
  demo,
}) => {
  const table = tableWhere(demo, ({ order_status, order_mode }) => order_status === 2 && order_mode === 1)
  const before = demo.platform.records.orders.get(table.order_id)
  const counter = await openCashier()
  const { page, ordered, add, press, lastOrder } = counter
  await page.evaluate(() => (location.hash = '#/business/store/table/board?mid=1'))
  const card = page.getByRole('button', { name: new RegExp(table.title) })
  await expect(card).toContainText('已预付')
  // On another device.
  Object.assign(table, { order_id: 0, order_status: 0, people_num: 4 })
  await card.click()
  await expect(counterOf(page, demo).cart).toContainText('4人')
  await expect(ordered).toHaveCount(0)
  await add('现磨豆浆')
  await press('下单')
  await expect(ordered).toHaveText(/现磨豆浆/)
  expect(lastOrder().id).not.toBe(before.id)
})

test('dishes that go back into the cart are owed once', async ({ openCashier, demo }) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const order = orders.get(table.order_id)
  const { ordered, lines, press, due } = await openCashier(table.id)
  const pocket = ordered.getByRole('group', { name: '1号口袋' })
  const price = Number(order.pay_price)
  await press('放回购物车', pocket)
  await expect(lines).toHaveCount(2)
  await expect(pocket).toHaveCount(0)
  await press('下单')
  await expect(due).toContainText('9.00')
  expect(order.pay_price).toBe(price)
})
