import type { Route } from '@playwright/test'
import { SettleMode } from '../../src/api/codes/merchant'
import { PayType } from '../../src/api/codes/money'
import { OrderStatus } from '../../src/api/codes/order'
import { paidFields, tell } from '../../demo/domains/orders/orderStates'
import { goTo } from '../fixtures'
import { holdAnswer } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { counterOf, expect, paymentCode, tableWhere, test } from './counter'
import { orderAndPayBeside, payByPhone } from './phoneGuest'
import type { Demo } from '../signIn'
import { scan } from './scan'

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
    const seen = demo.platform.seen.length
    await press('现金收款', pay)
    await notice('已确认付款')
    await isShownPaid
    await expect(page).toHaveURL(/order_id=new/)
    await expect(ordered).toHaveCount(0)
    const paths = demo.platform.seen.slice(seen).map(({ path }) => path)
    expect(paths.filter((path) => path === 'merchant/goodsListByOrder')).toHaveLength(1)
    if (reloads) {
      await page.reload()
      await expect(cart).toContainText(table.title)
    }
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
  for (const guest of [1, 2]) {
    await press('去支付', ordered.getByRole('group', { name: `${guest}号口袋` }))
    await expect(pay).toBeVisible()
    await scan(page, `${paymentCode}${guest}`)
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

test("a party that was seated meanwhile doesn't sign in on the last one's order", async ({ openCashier, demo }) => {
  const { orders, members } = demo.platform.records
  const table = tableWhere(demo, ({ order_status, order_mode }) => order_status === 2 && order_mode === 1)
  const before = orders.get(table.order_id)
  before.uid = 0
  const { page, cart, ordered, press, dialog, notice } = await openCashier(table.id)
  await expect(ordered).toBeVisible()
  // On another device.
  Object.assign(table, { order_id: 0, order_status: 0, people_num: 4 })
  await press('会员登录')
  await press('扫描会员码', dialog('会员登录'))
  await expect(dialog('扫描会员码')).toBeVisible()
  await scan(page, members.rows[0]!.code)
  await notice('原来的订单已结束，请先下单再登录会员')
  await expect(cart).toContainText('4人')
  await expect(ordered).toHaveCount(0)
  await expect(dialog('扫描会员码')).toBeHidden()
  expect(before.uid).toBe(0)
})

test('dishes that go back into the cart are owed once', async ({ openCashier, demo }) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const order = orders.get(table.order_id)
  const { page, ordered, lines, press, pay, due, notice } = await openCashier(table.id)
  const pocket = ordered.getByRole('group', { name: '1号口袋' })
  const price = Number(order.pay_price)
  demo.platform.troubles.push({ path: 'order/partRefund', times: 1, code: 50000, msg: '商品已支付，请走退款' })
  await press('放回购物车', pocket)
  await notice('商品已支付，请走退款')
  await expect(lines).toHaveCount(0)
  // Only the answer is lost.
  const loseAnswer = (route: Route) => route.fetch().then(() => route.abort())
  await page.route(/order\/partRefund/, loseAnswer, { times: 1 })
  await press('放回购物车', pocket)
  await expect(lines).toHaveCount(2)
  await expect(pocket).toHaveCount(0)
  // Whoever pays the rest stays for them.
  await press('去支付', ordered.getByRole('group', { name: '2号口袋' }))
  await press('整单结算', pay)
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).not.toBeChecked()
  await page.keyboard.press('Escape')
  await expect(pay).toBeHidden()
  await press('下单')
  await expect(due).toContainText('9.00')
  expect(order.pay_price).toBe(price)
})

test('held dishes find their order, or take along what is noted on it by now', async ({ openCashier, demo }) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const order = orders.get(table.order_id)
  // A clerk may be quicker than the first answer.
  demo.platform.troubles.push({ path: 'merchant/table', times: 1, delay: 1500 })
  const { page, cart, ordered, lines, add, press, dialog, lastOrder } = await openCashier(table.id, {}, order.id)
  const takeBack = () => press('取单', dialog('挂单列表').getByRole('row', { name: new RegExp(table.title) }))
  await add('现磨豆浆')
  await press('挂单')
  await expect(ordered).toHaveCount(0)
  await press('取单(1)')
  await takeBack()
  await expect(ordered.getByRole('group')).toHaveCount(2)
  await press('清空')

  await press('放回购物车', ordered.getByRole('group', { name: '1号口袋' }))
  await expect(lines).toHaveCount(2)
  await press('挂单')
  await expect(lines).toHaveCount(0)
  // On another device.
  order.remark = '花生过敏'
  await goTo(page, '/business/store/cashier/order/0?mid=1')
  await press('取单(1)')
  await takeBack()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '取到这里' }).click()
  await expect(cart).toContainText('备注：花生过敏')
  await press('下单')
  await expect(ordered).toBeVisible()
  expect(lastOrder().remark).toBe('花生过敏')
})

test('each scan charges one piece, also of goods with a least quantity, and after a quantity was typed', async ({
  openCashier,
}) => {
  const { page, records, lines, total, touch, dialog } = await openCashier()
  const water = records.goods.rows.find(({ bar_code }) => bar_code === '6901234567892')!
  Object.assign(water, { start_num: 3, unit_num: 2 })
  const quantity = lines.getByRole('textbox')
  for (const count of ['1', '2']) {
    await scan(page, water.bar_code!)
    await expect(quantity).toHaveValue(count)
  }
  await lines.getByRole('button', { name: '减少' }).click()
  await expect(quantity).toHaveValue('1')
  await quantity.fill('')
  // The key that emptied it is no part of the code.
  await page.waitForTimeout(200)
  await scan(page, water.bar_code!)
  await expect(quantity).toHaveValue('2')

  await quantity.fill('3')
  for (const count of ['4', '5']) {
    await scan(page, water.bar_code!)
    await expect(quantity).toHaveValue(count)
  }
  await expect(total).toContainText('10.00')
  await touch(water.title)
  await expect(quantity).toHaveValue('7')

  await touch('秘制卤牛肉')
  const weight = dialog('秘制卤牛肉').getByRole('textbox', { name: '重量' })
  await expect(weight).toBeFocused()
  await scan(page, water.bar_code!)
  await expect(quantity).toHaveValue('8')
  await page.keyboard.type('233')
  await expect(weight).toHaveValue('233')
})

test('what was scanned but not counted is told until somebody closes the notice', async ({ openCashier, demo }) => {
  const { page, records, notice, lines } = await openCashier()
  const noodles = records.goods.rows.find(({ title, merchant_id }) => title === '葱油拌面' && merchant_id === 1)!
  noodles.bar_code = '6901234567002'
  const { troubles } = demo.platform
  troubles.push({ path: 'merchant/goodsDetailByBarCode', times: 1, code: 50000, msg: '网络繁忙' })
  await scan(page, '6901234567892')
  await notice('没有计入')
  // Its size is chosen in a dialog, which needs another read.
  troubles.push({ path: 'merchant/goodsSku', times: 1, code: 50000, msg: '网络繁忙' })
  await scan(page, noodles.bar_code)
  await expect(page.getByRole('alert').filter({ hasText: '没有计入' }).locator('[data-count="2"]')).toBeVisible()
  await scan(page, '6900000000000')
  await notice('条形码错误')
  await expect(page.getByRole('alert').filter({ hasText: '网络繁忙' })).toHaveCount(0)
  await notice('没有计入')
  await notice('条形码错误')
  await expect(lines).toHaveCount(0)
})

test('a scanned goods asks for the add-ons that must be chosen, and for nothing else', async ({
  openCashier,
  demo,
}) => {
  const { page, records, lines, total, dialog, press } = await openCashier()
  const noodles = records.goods.rows.find(({ title, merchant_id }) => title === '葱油拌面' && merchant_id === 1)!
  const large = noodles.sku_list!.find(({ standard }) => standard === '大份')!
  large.bar_code = '6901234567001'
  const water = records.goods.rows.find(({ bar_code }) => bar_code === '6901234567892')!
  for (let count = 1; count < 3; count++) {
    await scan(page, water.bar_code!)
    await expect(lines.getByRole('textbox')).toHaveValue(String(count))
  }
  const reads = demo.platform.seen.filter(({ path }) => path === 'merchant/goodsSku')
  expect(reads).toHaveLength(1)

  await scan(page, large.bar_code)
  const choice = dialog(noodles.title)
  await expect(choice.getByRole('status')).toContainText('大份')
  await scan(page, large.bar_code)
  await press('微辣', choice)
  await press('加入购物车', choice)
  await expect(lines).toHaveCount(2)
  // The second one is asked for in its turn.
  await expect(choice).toBeVisible()
  await press(/加溏心蛋/, choice)
  await press('加入购物车', choice)
  await expect(choice).toBeHidden()
  await expect(lines.filter({ hasText: '大份' })).toHaveText([/加溏心蛋/, /微辣/])
  await expect(total).toContainText('37.00')
})

test('a redeemed set meal ends by itself, and the next guest begins anew', async ({ openCashier }) => {
  const { page, records, ordered, tool, dialog, press, add, notice, due, lastOrder } = await openCashier()
  const meal = records.combos.rows.find(({ set_meal_title }) => set_meal_title === '单人工作日套餐')!
  await tool('套餐验券')
  await scan(page, `${String(meal.id).padStart(6, '0')}500001`)
  await press('确认核销', dialog('套餐验券'))
  await notice('验券成功')
  await expect.poll(() => lastOrder().pay_at).toBeGreaterThan(0)
  const redeemed = lastOrder()
  await add('溏心卤蛋')
  await press('下单')
  await expect(due).toContainText('3.00')
  await expect(ordered).toHaveText(/溏心卤蛋/)
  expect(redeemed.goods).toHaveLength(1)
})

test('what the cashier takes off is no payment: he ends it himself', async ({ openCashier, demo }) => {
  const table = tableWhere(demo, ({ order_status, order_mode }) => order_status === 2 && order_mode === 1)
  const order = demo.platform.records.orders.get(table.order_id)
  const { page, ordered, lines, total, press, add, pay, due, notice } = await openCashier(table.id)
  await expect(ordered).toBeVisible()
  await add('溏心卤蛋')
  await lines.getByRole('textbox').fill('2')
  await expect(total).toContainText('6.00')
  await lines.getByRole('textbox').blur()
  await lines.getByRole('textbox').fill('')
  await expect(total).toContainText('6.00')
  await press('下单')
  await expect(due).toContainText('6.00')
  // The amount is still being read when he takes something off.
  demo.platform.troubles.push({ path: 'order/orderPayPrice', times: 1, delay: 1000 })
  const reading = page.waitForRequest(/order\/orderPayPrice/)
  tell(demo.platform, 'order', order)
  await reading
  await press('立减', pay)
  await pay.getByRole('textbox', { name: '立减金额' }).fill('6')
  await press('确认优惠', pay)
  await expect(due).toContainText('0.00')
  await (await (await reading).response())!.finished()
  await expect(page.getByRole('alert').filter({ hasText: /用户支付成功|订单有变化/ })).toHaveCount(0)
  await pay.getByText('结算后清台').click()
  await press('现金收款', pay)
  await notice('已确认付款')
  await expect(pay).toBeHidden()
  await expect(ordered).toContainText('溏心卤蛋')
})

test('an order whose dishes all went back is cancelled for the next guest, unless they are held', async ({
  openCashier,
  demo,
}) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const { page, ordered, add, press, pay, lastOrder, notice } = await openCashier(table.id, {}, 'new')
  async function orderAndReturn() {
    await add('溏心卤蛋')
    await press('下单')
    await expect(pay).toBeVisible()
    await page.keyboard.press('Escape')
    await press('放回购物车', ordered)
    await expect(ordered).not.toContainText('溏心卤蛋')
    return lastOrder()
  }
  const held = await orderAndReturn()
  await press('挂单')
  await notice('挂单成功')
  const given = await orderAndReturn()
  await press('清空')
  await notice('清空成功')
  await add('酱香鸭脖')
  await expect.poll(() => given.status).toBe(OrderStatus.cancelledByShop)
  expect(held.status).toBe(OrderStatus.toPay)
})

test('a table that was opened for nobody is free again', async ({ openCashier, demo }) => {
  const table = tableWhere(demo, ({ table_status, order_id }) => table_status === 3 && !order_id)
  const { page, cart, press } = await openCashier(table.id)
  await expect(cart).toContainText('点选商品')
  await press('结算')
  const question = page.getByRole('dialog').filter({ hasText: '这桌还没有下单，是否确认清台？' })
  await expect(question).toBeVisible()
  await outwaitClickGuard(page)
  await question.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => table.table_status).toBe(1)
  await expect(cart).toBeHidden()
})

for (const end of ['订单已取消', '商品已退回'])
  test(`a pocket that was to be paid is not told as paid: ${end}`, async ({ openCashier, demo }) => {
    const { orders } = demo.platform.records
    const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
    const order = orders.get(table.order_id)
    const { press, ordered, pay, due, notice } = await openCashier(table.id, {}, order.id)
    await press('去支付', ordered.getByRole('group', { name: '1号口袋' }))
    await expect(due).toContainText('9.00')
    const payId = order.goods[0]!.pay_id
    if (end === '订单已取消') order.status = 11
    else for (const line of order.goods) if (line.pay_id === payId) line.refund_num = line.goods_count
    tell(demo.platform, 'order', order)
    await notice(`${end}，无需收款`)
    await expect(pay).toBeHidden()
  })

function emptySharedTable(demo: Demo) {
  const { orders } = demo.platform.records
  const isEmpty = (id: number) => !orders.rows.some(({ table, status }) => table?.id === id && status < 8)
  const table = tableWhere(demo, ({ id, table_status }) => table_status === 1 && isEmpty(id))
  table.order_mode = 2
  return table
}

test('a shared table is not cleared over a guest who came during the payment', async ({ openCashier, demo }) => {
  const table = emptySharedTable(demo)
  const { page, press, add, pay, due, cart, ordered, notice, lastOrder } = await openCashier(table.id, {}, 'new')
  // Of the wrong dish an order is left, which is nobody else's.
  await add('现磨豆浆')
  await press('下单')
  await expect(due).toContainText('4.50')
  await page.keyboard.press('Escape')
  await press('放回购物车', ordered)
  await press('清空')
  await add('溏心卤蛋')
  await press('下单')
  await expect(due).toContainText('3.00')
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).toBeChecked()
  const order = lastOrder()
  const other = orderAndPayBeside(demo, order)
  // The table is read again with the order.
  order.remark = '少辣'
  tell(demo.platform, 'order', order)
  await expect(cart).toContainText('少辣')
  await press('现金收款', pay)
  await notice('同桌有新的订单，未清台')
  expect(other.status).toBe(3)
  // Nor does a question clear it that was asked before another one came.
  await press('结算')
  const question = page.getByRole('dialog').filter({ hasText: '同桌的订单都已支付，是否确认清台？' })
  await expect(question).toBeVisible()
  const last = orderAndPayBeside(demo, order)
  await outwaitClickGuard(page)
  await question.getByRole('button', { name: '确定' }).click()
  await notice('同桌有新的订单，不能清台')
  expect(last.status).toBe(3)
})

test('who has paid by phone keeps his table while he orders more, also when it is read slowly', async ({
  openCashier,
  demo,
}) => {
  const table = emptySharedTable(demo)
  const { page, press, add, pay, due, cart, lastOrder } = await openCashier(table.id, {}, 'new')
  await add('现磨豆浆')
  await press('下单')
  await expect(due).toContainText('4.50')
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).toBeChecked()
  demo.platform.troubles.push({ path: 'order/orderFilter', times: 1, delay: 2500 })
  payByPhone(demo, lastOrder())
  await expect(pay).toBeHidden()
  await add('溏心卤蛋')
  await expect(cart.getByRole('button', { name: '下单' })).toBeDisabled()
  await press('下单')
  await expect(due).toContainText('3.00')
  expect(table.table_status).not.toBe(1)

  // What the question says is read again, too.
  await press('现金收款', pay)
  await expect(pay).toBeHidden()
  demo.platform.troubles.push({ path: 'order/orderFilter', times: 1, status: 500 })
  await press('结算')
  await expect(page.getByRole('dialog').filter({ hasText: '同桌的订单都已支付，是否确认清台？' })).toBeVisible()
})

test('a till that is opened while its table is being cleared goes on with the next guest', async ({
  openCashier,
  demo,
}) => {
  const table = emptySharedTable(demo)
  const { page, press, add, pay, due, ordered, lastOrder } = await openCashier(table.id, {}, 'new')
  await add('现磨豆浆')
  await press('下单')
  await expect(due).toContainText('4.50')
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).toBeChecked()
  const { id } = lastOrder()
  const answer = await holdAnswer(page, 'merchant/clearTable')
  payByPhone(demo, lastOrder())
  await expect(pay).toBeHidden()
  await goTo(page, '/business/store/cashier/order/0?mid=1')
  await expect(ordered).toHaveCount(0)
  await goTo(page, `/business/store/cashier/order/${table.id}?mid=1&order_id=${id}`)
  await expect(ordered).toContainText('现磨豆浆')
  answer()
  await expect(ordered).toHaveCount(0)
  await add('溏心卤蛋')
  await press('下单')
  await expect(due).toContainText('3.00')
  expect(lastOrder().id).not.toBe(id)
})

test('a payment by phone closes whatever the till still asks for', async ({ openCashier, demo }) => {
  const { add, press, pay, due, dialog, ordered, lines, notice, lastOrder } = await openCashier()
  await add('溏心卤蛋')
  await press('下单')
  await expect(due).toContainText('3.00')
  await press('代金券', pay)
  await expect(dialog('代金券')).toBeVisible()
  payByPhone(demo, lastOrder())
  await notice('用户支付成功')
  await expect(dialog('代金券')).toBeHidden()
  await expect(pay).toBeHidden()
  await add('现磨豆浆')
  await expect(lines).toHaveCount(1)
  await expect(ordered).toHaveCount(0)
})

test('whoever has paid still gets a ticket, while the next one orders', async ({ openCashier }) => {
  const { add, press, pay, tool, dialog, ordered, lastOrder } = await openCashier()
  await add('溏心卤蛋')
  await press('下单')
  await press('现金收款', pay)
  await expect(pay).toBeHidden()
  const paid = lastOrder()
  await expect(ordered).toHaveCount(0)
  await add('现磨豆浆')
  await tool('打印')
  await expect(dialog('打印订单')).toContainText(`上一单 ${paid.type_number}`)
})

test("a guest's remark goes with his own order", async ({ openCashier, demo }) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const before = orders.get(table.order_id)
  Object.assign(before, { remark: '花生过敏', pay_at: before.order_time, behind_pay_price: 0 })
  // Its guest is back for a dish, though his table was cleared.
  Object.assign(table, { table_status: 1, order_id: 0, order_status: 0 })
  const counter = await openCashier(table.id, {}, before.id)
  const { records, cart, ordered, tool, dialog, press, add, pay, notice, lastOrder } = counter
  async function note(remark: string) {
    await tool('备注')
    await dialog('订单备注').getByRole('textbox').fill(remark)
    await press('确定', dialog('订单备注'))
    await expect(cart).toContainText(`备注：${remark}`)
  }
  await expect(ordered).toBeVisible()
  await add('现磨豆浆')
  await expect(ordered).toHaveCount(0)
  await expect(cart).not.toContainText('花生过敏')
  await note('少糖')
  await press('下单')
  await press('现金收款', pay)
  await notice('已确认付款')
  expect([before.remark, lastOrder().remark]).toEqual(['花生过敏', '少糖'])

  await expect(ordered).toHaveCount(0)
  await note('不要辣')
  const meal = records.combos.rows.find(({ set_meal_title }) => set_meal_title === '单人工作日套餐')!
  await tool('套餐验券')
  await scan(counter.page, `${String(meal.id).padStart(6, '0')}500001`)
  await press('确认核销', dialog('套餐验券'))
  await notice('验券成功')
  await expect.poll(() => lastOrder().remark).toBe('不要辣')
  await expect(ordered).toHaveCount(0)
  await expect(cart).not.toContainText('不要辣')
})

test('the till that takes the cash decides whether the party keeps its table', async ({ openCashier, demo }) => {
  const table = tableWhere(demo, ({ order_status, order_mode }) => order_status === 1 && order_mode === 1)
  const order = demo.platform.records.orders.get(table.order_id)
  const { ordered, press, pay, notice } = await openCashier(table.id)
  await expect(ordered).toBeVisible()
  await press('结算')
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).toBeChecked()
  // On another device.
  Object.assign(order, paidFields(order, PayType.cash), { status: 3 })
  table.order_status = 2
  tell(demo.platform, 'order', order)
  await notice('用户支付成功')
  await expect(pay).toBeHidden()
  await expect(ordered).toContainText('已付')
  expect(table.order_id).toBe(order.id)
})

test('guests who pay before the meal keep their table, also where that was decided since the till was opened', async ({
  openCashier,
  demo,
}) => {
  const table = tableWhere(demo, ({ order_status, order_mode }) => order_status === 1 && order_mode === 1)
  const { order_id } = table
  const { page, ordered, press, pay, notice } = await openCashier(table.id)
  await expect(ordered).toBeVisible()
  demo.platform.settings.set('storeConfig:1', { settle_mode: SettleMode.beforeMeal })
  await page.reload()
  await expect(ordered).toBeVisible()
  await press('结算')
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).not.toBeChecked()
  await press('现金收款', pay)
  await notice('已确认付款')
  await expect(ordered).toContainText('已付')
  await expect(page).toHaveURL(new RegExp(`cashier/order/${table.id}`))
  expect(table.order_id).toBe(order_id)
})

test('a clerk who may not see the tables goes on at the counter', async ({ open, context, demo }) => {
  const table = tableWhere(demo, ({ table_status, order_id }) => table_status === 3 && !order_id)
  await context.route('**/sys/admin/info', async (route) => {
    const response = await route.fetch()
    const body = (await response.json()) as { data: { info: { roles: string[] } } }
    body.data.info.roles = ['takeout']
    await route.fulfill({ response, json: body })
  })
  const page = await open(`/business/store/cashier/order/${table.id}?mid=1`, { as: 'clerk' })
  const { cart, press } = counterOf(page, demo)
  await expect(cart).toContainText(table.title)
  await press('结算')
  await outwaitClickGuard(page)
  await page.getByRole('dialog', { name: '清台' }).getByRole('button', { name: '确定' }).click()
  await expect(page).toHaveURL(/cashier\/order\/0/)
  await expect(cart).toContainText('点选商品')
})

test('a clerk who may list neither orders nor devices takes the money at a shared table, and clears it', async ({
  open,
  demo,
}) => {
  const table = tableWhere(demo, ({ table_status }) => table_status === 1)
  table.order_mode = 2
  for (const path of ['order/orderFilter', 'merchant/fetchCloudPrinterList'])
    demo.platform.troubles.push({ path, times: Infinity, code: 40003 })
  const page = await open(`/business/store/cashier/order/${table.id}?mid=1&order_id=new`, { as: 'clerk' })
  const { cart, add, press, pay, notice, ordered, tool, dialog } = counterOf(page, demo)
  await add('溏心卤蛋')
  await press('下单')
  const tick = pay.getByRole('checkbox', { name: '结算后清台' })
  await expect(tick).not.toBeChecked()
  await pay.getByText('结算后清台').click()
  await expect(tick).toBeChecked()
  await press('现金收款', pay)
  // Somebody who sits there may still owe.
  await notice('看不到同桌的其他订单，未清台')
  await expect(ordered).toHaveCount(0)
  expect(table.table_status).toBe(3)
  await tool('打印')
  await press('不用了', dialog('打印订单'))
  await press('结算')
  const question = page.getByRole('dialog', { name: '清台' })
  await expect(question).toContainText('看不到同桌的其他订单，是否确认清台？')
  await outwaitClickGuard(page)
  await question.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => table.table_status).toBe(1)
  await expect(cart).toBeHidden()
})

test('a clerk who is quicker than the first answer orders for the party at the table', async ({
  openCashier,
  demo,
}) => {
  const table = tableWhere(demo, ({ order_status, order_mode }) => order_status === 1 && order_mode === 1)
  const order = demo.platform.records.orders.get(table.order_id)
  const { page, add, press, due } = await openCashier()
  demo.platform.troubles.push({ path: 'merchant/table', times: 1, delay: 2000 })
  await goTo(page, `/business/store/cashier/order/${table.id}?mid=1`)
  await add('溏心卤蛋')
  await press('下单')
  await expect(due).toBeVisible()
  expect(order.goods.at(-1)).toMatchObject({ title: '溏心卤蛋' })
})
