/*
 * Drives the shop's cashier page in a real browser against a demo platform and checks what the
 * clerk, the guest's display and the stored orders show. A test opens the counter, gets locators
 * and helpers for it, fills a cart, places the order and then pays, gives back or moves it.
 * Amounts are read from the screen, while the outcome is also checked on the demo's records, which
 * change as the page sends its requests. Scanner input, serial devices and failing answers are
 * simulated, so their order relative to clicks matters. Notices are awaited before the next step,
 * because they mark that the page has dealt with the last one.
 */
import type { Route } from '@playwright/test'
import { goTo } from '../fixtures'
import { confirm } from '../page'
import { counterOf, expect, paymentCode, tableWhere, test } from './counter'
import { scan } from './scan'

test('goods go by touch, dialog and barcode into an order, which is discounted and paid in cash', async ({
  openCashier,
  context,
  demo,
}) => {
  // The records are the platform's own rows, so a row taken here shows later changes. The locators
  // look the page up anew at every use and can be kept for the whole test.
  const { page, records, lines, total, touch, add, press, dialog, pay, due, notice, lastOrder } = await openCashier()
  const customer = await context.newPage()
  // The guest's display is a second page in the same browser context. It has to be open before
  // goods are added, since the test compares it with the empty state at the start and again at the
  // end.
  await customer.goto(`${demo.origin}/#/business/store/secondaryScreen?type=1&mid=1`)
  await expect(customer.getByText('当前还未点单哦~')).toBeVisible()
  await page.bringToFront()

  await add('酱香鸭脖')
  // Touching goods that are already in the cart raises their quantity: 2 × 12.80 makes 25.60, and
  // they stay one line, which the count of four lines further down relies on.
  await touch('酱香鸭脖')
  await expect(total).toContainText('25.60')
  await touch('葱油拌面')
  const noodles = dialog('葱油拌面')
  await press('大份', noodles)
  await press(/加溏心蛋/, noodles)
  await press('微辣', noodles)
  await expect(noodles.getByRole('status')).toHaveText(/￥18.00\s*大份\[加溏心蛋\]\[微辣\]/)
  // A double click must add the noodles once. The total after the next scan shows it: 25.60 +
  // 18.00 + 2.00 for the scanned goods is 45.60, and a second portion would make it 63.60.
  await noodles.getByRole('button', { name: '加入购物车' }).dblclick()
  await expect(noodles).toBeHidden()
  await scan(page, '6901234567892')
  await expect(total).toContainText('45.60')
  const beef = records.goods.rows.find(({ title }) => title === '秘制卤牛肉')!
  // A label for weighed goods: a leading 2, the goods' id padded to six digits, then the weight
  // 00233 and one closing digit. At 68.00 for 500, a weight of 233 costs 31.688, rounded to 31.69,
  // and 45.60 + 31.69 gives 77.29.
  await scan(page, `2${String(beef.id).padStart(6, '0')}002330`)
  await expect(lines).toHaveCount(4)
  await expect(total).toContainText('77.29')
  await expect(customer.getByText('本次加购')).toContainText('77.29')

  // Counted before the double click, so that the length afterwards proves that two quick clicks
  // place one order.
  const before = records.orders.rows.length
  await page.getByRole('button', { name: '下单', exact: true }).dblclick()
  await expect(due).toContainText('77.29')
  expect(records.orders.rows).toHaveLength(before + 1)
  await press('立减', pay)
  await pay.getByRole('textbox', { name: '立减金额' }).fill('5')
  await press('确认优惠', pay)
  await expect(due).toContainText('72.29')
  // Emptying the field without confirming leaves a changed discount open. Payment is refused then,
  // because the amount on the screen would not be the one that the clerk has just typed.
  await pay.getByRole('textbox', { name: '立减金额' }).fill('')
  await press('现金收款', pay)
  await notice('优惠还没有确认')
  // Pressing the kind that is in force takes it off again, so the due amount returns from 72.29 to
  // the full 77.29.
  await press('立减', pay)
  await expect(due).toContainText('77.29')
  await press('折扣', pay)
  await press('确认优惠', pay)
  await notice('请输入正确的折扣')
  // The discount is given in tenths: 9.5 leaves 95 percent, and 77.29 × 0.95 = 73.4255 is rounded
  // to 73.43.
  await pay.getByRole('textbox', { name: '折扣' }).fill('9.5')
  await press('确认优惠', pay)
  await expect(due).toContainText('73.43')
  // Another kind is only looked at.
  for (const shown of ['立减金额', '折扣']) {
    // The same button is pressed in both rounds. The first opens the empty reduction field, the
    // second closes it and brings back the confirmed discount with its 9.50.
    await press('立减', pay)
    await expect(pay.getByRole('textbox', { name: shown })).toHaveValue(shown === '折扣' ? '9.50' : '')
  }
  // Rounding comes on top of the discount and doesn't replace it: 73.43 less 0.43 leaves 73.00. It
  // is a function because it is applied, taken off and applied once more.
  const roundOff = async () => {
    await press('抹零', pay)
    await press(/抹角分\s*-0.43/, pay)
    await press('确认优惠', pay)
    await expect(due).toContainText('73.00')
  }
  await roundOff()
  // Without it, the discount is as it was.
  await press('抹零', pay)
  await expect(due).toContainText('73.43')
  await expect(pay.getByRole('textbox', { name: '折扣' })).toHaveValue('9.50')
  await roundOff()
  await expect(customer.getByRole('region', { name: '支付信息' })).toContainText(/应付\s*￥73.00\s*请扫码支付/)

  // The keys type 50, which is less than the 73.00 due, so cash is refused. Two backspaces then
  // empty the field before 80 is typed, and 80 − 73 gives the change of 7.00.
  for (const key of ['5', '0', '现金收款']) await press(key, pay)
  await notice('实收金额小于应收金额')
  for (const key of ['退格', '退格', '8', '0']) await press(key, pay)
  await expect(pay).toContainText('找零 ￥7.00')
  await press('现金收款', pay)
  await notice('已确认付款')
  expect(lastOrder()).toMatchObject({ pay_price: 73, pay_types: 9, behind_pay_price: 0 })
  // Both screens must return to their empty state by themselves, ready for the next customer.
  await expect(page.getByText('点选商品，或扫描商品条码')).toBeVisible()
  await expect(customer.getByText('当前还未点单哦~')).toBeVisible()
})

test('the scale weighs, the display shows the amounts, and the cash box opens', async ({
  openCashier,
  demo: { counter },
}) => {
  const { page, touch, dialog, press, total, tool, due } = await openCashier()
  // The same port chooser serves the cash box, the display and the scale, so its locator is made
  // once and used whenever a device has to be picked.
  const ports = dialog('选择串口设备')
  await page.getByRole('button', { name: '本地设备' }).click()
  for (const title of ['钱箱', '客显屏']) {
    await page.getByRole('group', { name: title }).getByRole('button').click()
    await ports.getByRole('button', { name: title }).click()
    await expect(page.getByRole('group', { name: title })).toContainText('已绑定')
  }
  // The bindings have to outlast a reload. The cash box and the display are used further down
  // without being chosen again.
  await page.reload()

  await touch('秘制卤牛肉')
  const beef = dialog('秘制卤牛肉')
  await expect(beef.getByRole('status')).toContainText('请称重或输入重量')
  await press('连接电子秤', beef)
  await ports.getByRole('button', { name: '电子秤' }).click()
  counter.weigh(251)
  // 251 at 68.00 for 500 is 34.136, shown as 34.14.
  await expect(beef.getByRole('status')).toContainText('34.14')
  await beef.getByRole('textbox').fill('500')
  counter.weigh(250)
  const store = "document.querySelector('#app').__vue_app__.config.globalProperties.$store"
  // A typed weight must win over a later reading. The test waits until the reading 250 has reached
  // the page's store, for otherwise the check for 68.00 could pass merely because the scale had
  // not reported yet.
  await page.waitForFunction(`${store}.state.merchant.scaleValue === 250`)
  await expect(beef.getByRole('status')).toContainText('68.00')
  // Weighing again drops the typed 500 and takes the scale's present reading: 250 costs 34.00.
  await press('重新称重', beef)
  await expect(beef.getByRole('status')).toContainText('34.00')
  // Some scales say nothing when they are emptied.
  counter.device('scale').baudRate = 1
  await press('加入购物车', beef)
  await touch('秘制卤牛肉')
  // The dialog is opened for the same goods once more and must ask for a weight. If the last
  // reading of 250 were kept, the next customer's portion could be charged by it.
  await expect(beef.getByRole('status')).toContainText('请称重或输入重量')
  await page.keyboard.press('Escape')
  await expect(total).toContainText('34.00')
  // The fake device receives its text outside the page, so there is no element to wait for and the
  // value is polled.
  await expect.poll(() => counter.shown).toBe('34.00')
  await tool('钱箱')
  await expect.poll(() => counter.openings).toBeGreaterThan(0)
  await press('下单')
  await expect(due).toContainText('34.00')
  await expect.poll(() => counter.shown).toBe('34.00')
})

test('held orders survive a restart, are taken back, and show in a second window', async ({
  openCashier,
  context,
  demo,
}) => {
  const { page, add, press, lines, dialog, cart } = await openCashier()
  // Two windows of one browser context share their storage, as two tabs at a real counter would.
  // The second is wrapped by hand, because openCashier has already opened the first.
  const second = counterOf(await context.newPage(), demo)
  await second.page.goto(page.url())
  await expect(second.cart).toBeVisible()
  await page.bringToFront()
  await add('溏心卤蛋', '冰镇酸梅汤')
  await press('挂单')
  await expect(lines).toHaveCount(0)
  await expect(second.cart.getByRole('button', { name: '取单(1)' })).toBeVisible()
  await second.add('现磨豆浆')
  // The second window never pressed the hold button. Its unfinished cart still counts in the first
  // window, next to the held order, which makes two.
  await expect(cart.getByRole('button', { name: '取单(2)' })).toBeVisible()
  await second.page.close()

  // The second window is closed and the first reloaded, so both carts must come from what was
  // stored and not from a page's memory.
  await page.reload()
  await press('取单(2)')
  // The row is found by its amount. The held pair comes to 9.00, while the cart from the second
  // window holds one soy milk for 4.50.
  await press('取单', dialog('挂单列表').getByRole('row', { name: /9\.00/ }))
  await expect(lines).toHaveCount(2)
  await press('清空')
  // Clearing removes the order that was taken back, and the cart of the closed window remains as
  // the one left.
  await expect(cart.getByRole('button', { name: '取单(1)' })).toBeVisible()
})

test('a table takes more goods, gives one back, moves, and is cleared after a payment by code', async ({
  openCashier,
  demo,
}) => {
  // A table whose order is placed but not paid, so that the goods added below join an order that
  // exists already.
  const table = tableWhere(
    demo,
    ({ order_id, order_mode, order_status }) => order_id && order_mode === 1 && order_status === 1,
  )
  const free = tableWhere(demo, ({ table_status }) => table_status === 1)
  const order = demo.platform.records.orders.get(table.order_id)
  // Kept as a number before anything is added, since the order is the platform's live row and its
  // price changes with the goods.
  const price = Number(order.pay_price)
  // With this setting off, placing an order doesn't open the payment panel. The dish can therefore
  // be given back at once, and 结算 is needed before paying.
  const counter = await openCashier(table.id, { config: { storeSpeedPay: false } })
  const { page, add, touch, press, ordered, tool, dialog, due, notice, total, cart } = counter

  await expect(ordered).toBeVisible()
  await add('现磨豆浆')
  await touch('现磨豆浆')
  await expect(total).toContainText('9.00')
  // The two soy milks are still in the cart and not in the order. Paying now would leave them out,
  // so the page refuses until they are ordered.
  await press('结算')
  await notice('当前存在未下单商品')
  await press('下单')
  await press(/现磨豆浆/, ordered)
  await tool('退菜')
  await dialog('退菜').getByRole('textbox').fill('1')
  await press('确认退菜', dialog('退菜'))
  // One of two portions goes back, so one for 4.50 remains. That is why the amount due later is
  // the former price plus 4.5.
  await expect(ordered.getByRole('button', { name: /现磨豆浆/ })).toContainText(/×1\s*￥4.50/)

  await tool('换桌')
  await dialog('换桌').getByRole('button', { name: free.title }).click()
  await expect(cart).toContainText(free.title)
  await press('结算')
  await expect(due).toContainText((price + 4.5).toFixed(2))
  await scan(page, paymentCode)
  // The payment by code also clears the table that the order was moved to. This happens after the
  // scan without any further click, so the row is polled.
  await expect.poll(() => free.table_status).toBe(1)
  expect(order).toMatchObject({ pay_types: 1, behind_pay_price: 0 })
  await expect(cart).toBeHidden()
})

test('with a discount, a paid dish goes back for what it cost', async ({ openCashier }) => {
  const { page, cart, add, press, pay, due, notice, ordered, tool, dialog, lastOrder } = await openCashier()
  await add('溏心卤蛋', '酱香鸭脖', '酱香鸭脖')
  await press('下单')
  await press('折扣', pay)
  await pay.getByRole('textbox', { name: '折扣' }).fill('9')
  await press('确认优惠', pay)
  // 3.00 + 2 × 12.80 makes 28.60, and a discount of 9 leaves 90 percent, which is 25.74.
  await expect(due).toContainText('25.74')
  await press('现金收款', pay)
  await notice('已确认付款')

  const order = lastOrder()
  const detail = `/business/order/detail?order_id=${order.id}&mid=1`
  await goTo(page, detail)
  // Opens the paid order by its id and without a table, as it has left the counter after payment.
  await goTo(page, `/business/store/cashier/order/0?mid=1&order_id=${order.id}`)
  await press(/酱香鸭脖/, ordered)
  await tool('退菜')
  const count = dialog('退菜').getByRole('textbox', { name: '退菜数量' })
  await count.fill('2')
  // The refund follows what was paid and not the list price: 2 × 12.80 × 0.9 = 23.04, and 11.52
  // for a single one.
  await expect(dialog('退菜')).toContainText('退款 ￥23.04')
  await count.fill('1')
  await expect(dialog('退菜')).toContainText('退款 ￥11.52')
  await press('确认退菜', dialog('退菜'))
  await notice('退商品成功，退款 ￥11.52')
  // The order amount drops by the list price, 28.60 − 12.80 = 15.80, while the refund is reduced
  // by the discount. The two figures differ on purpose.
  await expect(cart).toContainText('订单金额 ￥15.80')
  expect(order.counter!.refunded).toBe(11.52)
  await goTo(page, detail)
  await expect(page.getByRole('row', { name: '酱香鸭脖' })).toContainText('-￥11.52')
})

test('discount and remark go with the last dish that goes back', async ({ openCashier }) => {
  const { page, cart, add, press, pay, due, notice, ordered, tool, dialog, lastOrder } = await openCashier()
  await add('溏心卤蛋')
  await tool('备注')
  await dialog('订单备注').getByRole('textbox', { name: '备注' }).fill('不要辣')
  await press('确定', dialog('订单备注'))
  await press('下单')
  await press('折扣', pay)
  await pay.getByRole('textbox', { name: '折扣' }).fill('5')
  await press('确认优惠', pay)
  // A discount of 5 halves the 3.00 to 1.50. The panel is then closed without payment, so the dish
  // goes back from an unpaid order.
  await expect(due).toContainText('1.50')
  await page.keyboard.press('Escape')
  await press(/溏心卤蛋/, ordered)
  await tool('退菜')
  await press('确认退菜', dialog('退菜'))
  await notice('退商品成功')
  await expect(cart).not.toContainText('不要辣')
  await add('现磨豆浆')
  await press('下单')
  // The next goods cost their full 4.50. Had the discount outlived the order's last dish, 2.25
  // would be due, and the old remark would have reached the kitchen with them.
  await expect(due).toContainText('4.50')
  expect(lastOrder().remark).toBe('')
})

test('pockets are paid one by one, the last through a cloud box', async ({ openCashier, demo }) => {
  const { orders } = demo.platform.records
  // Looks for a table whose order is split into pockets, one for each batch of goods that is paid
  // on its own.
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const { ordered, add, press, pay, due, notice } = await openCashier(table.id)
  const pocket = (name: string) => ordered.getByRole('group', { name })

  await expect(pocket('1号口袋')).toContainText('待付金额 ￥9.00')
  await press('去支付', pocket('1号口袋'))
  await expect(due).toContainText('9.00')
  await press('现金收款', pay)
  // The exact text means that nothing but the name is left in the group: neither an amount nor a
  // button to pay it a second time.
  await expect(pocket('1号口袋')).toHaveText('1号口袋')
  await press('去支付', pocket('2号口袋'))
  await press('收银台云盒', pay)
  await press('发起收银', pay)
  await notice('用户支付成功')
  await expect(pay).toBeHidden()
  await expect(pocket('2号口袋')).toHaveText('2号口袋')
  // Once the last pocket is paid, the order is settled but the table is not cleared.
  expect(table).toMatchObject({ table_status: 3, order_status: 2 })

  // Whoever orders more has not left the table.
  await add('现磨豆浆')
  await press('结算')
  await notice('当前存在未下单商品')
})

test('an order that was not read takes no goods, so no second one begins', async ({ openCashier, demo }) => {
  const table = tableWhere(demo, ({ order_id }) => order_id)
  // The failures run out after two requests, so the reload at the end succeeds and the order
  // appears.
  demo.platform.troubles.push({ path: 'order/order', times: 2, code: 50000 })
  const { add, press, notice, ordered } = await openCashier(table.id)
  await add('现磨豆浆')
  // Without the table's order the page can't tell that one exists. Ordering now would start a
  // second order at the same table, so it is refused.
  await press('下单')
  await notice('订单尚未加载')
  await press('重新加载')
  await expect(ordered).toBeVisible()
})

test('a face-to-face amount is charged as typed, whatever digits the scanner sends, and less a typed discount', async ({
  openCashier,
}) => {
  const { page, tool, dialog, press, notice, lastOrder } = await openCashier()
  const type = async (...keys: string[]) => {
    for (const key of keys) await press(key, dialog('当面付'))
  }
  await tool('当面付')
  await type('1', '2', '.', '5')
  // A scanner types like a keyboard. The digits of the payment code must not join the typed
  // amount, which stays 12.5.
  await scan(page, paymentCode)
  await notice('收款成功')
  expect(lastOrder()).toMatchObject({ types: 4, status: 5, pay_price: 12.5 })

  const pay = dialog('当面付收款')
  await tool('当面付')
  await type('2', '0', '确认收款')
  await press('立减', pay)
  await pay.getByRole('textbox', { name: '立减金额' }).fill('5')
  await press(/关闭/, pay)
  await expect(pay).toBeHidden()
  // The suffix makes this a different code from the one paid with above. The reduction of 5 is
  // typed but not confirmed, so the scan must charge nothing, even though the panel has been
  // closed.
  await scan(page, `${paymentCode}2`)
  await notice('优惠还没有确认')
  // The amount was changed, though the answer gets lost.
  const loseAnswer = (route: Route) => route.fetch().then(() => route.abort())
  await page.route((url) => url.pathname.endsWith('order/orderPayPrice'), loseAnswer, { times: 1 })
  await press('确认优惠', pay)
  await expect(pay.getByRole('status', { name: '应收' })).toContainText('15.00')
  // Confirming again must set the same reduction and not add a second one: 20 − 5 stays 15.00 and
  // doesn't become 10.00.
  await press('确认优惠', pay)
  await expect(pay.getByRole('status', { name: '应收' })).toContainText('15.00')
  await press(/关闭/, pay)
  await expect(pay).toBeHidden()
  // A second reading of the same code would count for the first, however quick the clerk is.
  await scan(page, `${paymentCode}3`)
  await expect.poll(lastOrder).toMatchObject({ types: 4, status: 5, pay_price: 15 })
})

test('a member signs in, recharges, uses a red packet and a voucher, and pays from the balance', async ({
  openCashier,
}) => {
  const counter = await openCashier(0, { config: { storeSpeedPay: false } })
  const { page, records, touch, press, dialog, pay, due, notice, tool, ordered, lastOrder } = counter
  const packet = records.redPacketLogs.rows.at(-1)!
  // The wallet must belong to the guest who holds the red packet, since one member code signs him
  // in for both.
  const wallet = records.memberships.rows.find(
    ({ user_id, merchant_id }) => user_id === packet.uid && merchant_id === 1,
  )!
  const voucher = records.combos.rows.find(
    ({ merchant_id, set_meal_type }) => merchant_id === 1 && set_meal_type === 2,
  )!
  // Copied before the recharge, because the wallet is a live row whose balance changes below.
  const { balance } = wallet
  await touch('秘制卤牛肉')
  await dialog('秘制卤牛肉').getByRole('textbox').fill('500')
  await page.keyboard.press('Enter')
  await press('下单')
  await expect(ordered).toBeVisible()

  await tool('会员储值')
  // The amount is typed before the member signs in and has to survive the sign-in, as it is
  // confirmed afterwards without being typed again.
  for (const key of ['5', '0', '会员登录']) await press(key, dialog('会员储值'))
  await press('扫描会员码', dialog('会员登录'))
  await expect(dialog('扫描会员码')).toBeVisible()
  await scan(page, records.members.get(packet.uid).code)
  await notice('会员登录成功')
  await press('确认充值', dialog('会员储值'))
  await expect(dialog('会员储值')).toContainText('请使用收银设备扫码')
  await scan(page, paymentCode)
  await notice('储值成功')
  expect(wallet.balance).toBe(balance + 50)

  await press('结算')
  await press('会员卡券', pay)
  await press('扫红包码', pay)
  await scan(page, `red_log_id=${packet.id}`)
  // It is used, though the answer is lost, and holds up no payment.
  await page.route(/order\/addGoodsByOrder/, (route) => route.fetch().then(() => route.abort()), { times: 1 })
  await press('使用', pay)
  // 500 of the beef cost 68, less the packet's amount. It counts although the reply was dropped,
  // so the page has to learn the new price in another way.
  const price = 68 - Number(packet.money)
  await expect(due).toContainText(price.toFixed(2))
  await press('代金券', pay)
  await expect(dialog('代金券')).toBeVisible()
  // The voucher's id, padded to six digits, is followed by a serial number. The scan fills the
  // open dialog, which closes, but the amount stays until the voucher is redeemed.
  await scan(page, `${String(voucher.id).padStart(6, '0')}500001`)
  await expect(dialog('代金券')).toBeHidden()
  // The payment code follows at once, though nothing is taken off yet.
  await scan(page, paymentCode)
  await notice('扫到的券还没有使用')
  await press('核销', pay)
  await confirm(page)
  await expect(due).toContainText((price - 50).toFixed(2))
  // Withdrawing the voucher gives back its 50, so the full price after the red packet is due
  // again.
  await press('撤销使用', pay.getByRole('region', { name: '代金券' }))
  await confirm(page)
  await expect(due).toContainText(price.toFixed(2))

  await press('余额支付', pay)
  await notice('已确认付款')
  // The balance gained 50 and then paid the price. It is compared loosely, because sums of decimal
  // fractions are not exact.
  expect(wallet.balance).toBeCloseTo(balance + 50 - price)
  expect(lastOrder().pay_types).toBe(10)
})

test('a times card keeps its uses when the request is refused', async ({ openCashier, demo }) => {
  const { page, records, tool, dialog, press, notice, ordered } = await openCashier()
  const card = records.combos.rows.find(({ merchant_id, set_meal_type }) => merchant_id === 1 && set_meal_type === 3)!
  const coupon = records.comboCoupons.rows.find(({ combo_id }) => combo_id === card.id)!
  const verification = dialog('套餐验券')
  await tool('套餐验券')
  await scan(page, coupon.code)
  await press('最大次数', verification)
  await press('确认核销', verification)
  // Each use allows one dish out of three, so nothing is sent before a dish is chosen.
  await notice('每次可选为3选1，请选择商品')
  await press(/清炖牛腩面/, verification)
  demo.platform.troubles.push({ path: 'order/order', times: 1, code: 50000, msg: '系统繁忙' })
  await press('确认核销', verification)
  await notice('系统繁忙')
  await press(/香辣牛筋面/, verification)
  await press('确认核销', verification)
  // The refused request must use up nothing. The second try, with another dish, still gets the
  // three uses that were set before the failure.
  await expect(ordered).toContainText(/次卡\s*香辣牛筋面\s*×3/)
  expect(coupon.times_used).toBe(coupon.times_count)
})

test('a set meal of the shop is sold at the counter, and bought ones are listed', async ({ openCashier }) => {
  const { page, tool, dialog, press, ordered, notice, due, pay } = await openCashier()
  await tool('套餐验券')
  await press('选择套餐', dialog('套餐验券'))
  await press('选择', dialog('选择套餐').getByRole('row', { name: /单人工作日套餐/ }))
  await press('确认核销', dialog('套餐验券'))
  await expect(ordered).toContainText('单人工作日套餐')
  await expect(due).toBeVisible()
  await press(/关闭/, pay)
  await expect(pay).toBeHidden()

  await tool('套餐订单')
  const list = dialog('套餐订单')
  // Filtering by state leaves the unpaid order. After the confirmation, the same list must show
  // one order waiting to be accepted, without being reopened.
  await press('确认支付', list.getByRole('article').filter({ hasText: '待支付' }))
  await confirm(page)
  await notice('操作成功')
  await expect(list.getByRole('article').filter({ hasText: '待接单' })).toHaveCount(1)
})

test("a takeout order needs a located receiver, but no right to the buildings' settings", async ({
  openCashier,
  demo,
}) => {
  // The building settings are refused for lack of permission. Takeout with an ordinary address
  // must work all the same.
  demo.platform.troubles.push({ path: 'config/floor', times: 9, code: 40003 })
  const { cart, add, press, dialog, notice, due, lastOrder } = await openCashier()
  await cart.getByText('外卖').click()
  await add('溏心卤蛋')
  await press('下单')
  const form = dialog('收货信息')
  for (const [name, text] of Object.entries({ 收货人: '王女士', 联系方式: '13800138000', 收货地址: '江边路 8 号' }))
    await form.getByRole('textbox', { name }).fill(text)
  await press('确认下单', form)
  // A typed address alone is not enough, as it carries no position.
  await notice('请输入收货地址定位')
  await press('地图选点', form)
  await press('确认', dialog('地图选点'))
  // The chosen place is put in front of what was typed, so the street and number stay at the end.
  await expect(form.getByRole('textbox', { name: '收货地址' })).toHaveValue(/青禾市.+ 江边路 8 号$/)
  await press('确认下单', form)
  await expect(due).toBeVisible()
  expect(lastOrder()).toMatchObject({ types: 1, name: '王女士', address: expect.stringMatching(/^云岭省.+ 8 号$/) })
})

test('the order list leads to the cashier, which starts without that order once it is paid', async ({ open, demo }) => {
  const table = tableWhere(demo, ({ order_id, order_status }) => order_id && order_status === 1)
  const { order_number } = demo.platform.records.orders.get(table.order_id)
  const page = await open(`/takeout/order/list?order_number=${order_number}`, { as: 'admin' })
  await page.getByRole('article', { name: order_number }).getByRole('button', { name: '去收银' }).click()
  // This page was reached through the order list and not by openCashier, so the counter's helpers
  // are attached to it afterwards.
  const { press, pay, ordered } = counterOf(page, demo)
  await expect(ordered).toBeVisible()
  await press('结算')
  await press('现金收款', pay)
  await expect(ordered).toBeHidden()
  // With the paid order's id still in the address, a reload would bring that order back instead of
  // an empty counter.
  await expect(page).not.toHaveURL(/order_id/)
})

test('what is taken away after all costs what it costs to go', async ({ openCashier, demo }) => {
  const egg = demo.platform.records.goods.rows.find(({ title }) => title === '溏心卤蛋')!
  // Two different prices show which one applies: 3 to go and 5 in the shop.
  Object.assign(egg, { price: 3, store_price: 5 })
  const { page, add, cart, total, press, due } = await openCashier()
  await add('溏心卤蛋')
  await expect(total).toContainText('5.00')
  // The owner raises the price at his desk, and the goods are read again.
  egg.store_price = 6
  await page.getByRole('textbox', { name: '搜索商品名称' }).press('Enter')
  await expect(total).toContainText('6.00')
  // Switching to pickup prices the cart anew, so the line must keep both prices and not just the
  // one it was added with.
  await cart.getByText('自取', { exact: true }).click()
  await expect(total).toContainText('3.00')
  await press('下单')
  await expect(due).toContainText('3.00')
})
