/*
 * Tests the rarer paths at the counter: coupons of another platform, saved addresses, an export,
 * and above all tables that several guests share. Orders and tables are changed in two ways, by
 * clicks on the cashier page and directly on the demo's records or through simulated phone
 * payments, and the page has to keep up with both. Many checks therefore compare the guest's own
 * order with that of his neighbours, copied beforehand. Waits for a reply or for the live
 * connection are set up before the action that causes them, since a message could otherwise pass
 * unseen.
 */
import { readFile } from 'node:fs/promises'
import ExcelJS from 'exceljs'
import { tell } from '../../demo/domains/orders/orderStates'
import { expect, paymentCode, tableWhere, test } from './counter'
import { goTo } from '../fixtures'
import { outwaitClickGuard } from '../twoClicks'
import { connected } from '../connection'
import { confirm } from '../page'
import { payByPhone, payLastBatch } from './phoneGuest'
import { scan } from './scan'

/**
 * The first six digits name the set meal or voucher, the rest is a serial number: id 12 with
 * 700001 gives 000012700001.
 */
const couponCode = (comboId: number, serial: number) => `${String(comboId).padStart(6, '0')}${serial}`

test('Douyin coupons: each scanned voucher lowers the amount, a typed group buy opens its verification', async ({
  openCashier,
}) => {
  const { page, records, touch, dialog, press, pay, due, notice, ordered } = await openCashier()
  // Picks the first offer of a kind that belongs to shop 1. Kind 2 takes an amount off the bill,
  // as the 50 for each voucher below shows.
  const ofKind = (kind: number) =>
    records.combos.rows.find(({ merchant_id, set_meal_type }) => merchant_id === 1 && set_meal_type === kind)!
  const meal = records.combos.rows.find(({ set_meal_title }) => set_meal_title === '单人工作日套餐')!
  await touch('秘制卤牛肉')
  await dialog('秘制卤牛肉').getByRole('textbox').fill('1000')
  await page.keyboard.press('Enter')
  await press('下单')
  await press('抖音券核销', pay)
  for (const [index, serial] of [700001, 700002].entries()) {
    await press('扫券码', pay)
    // The scanned text is a link with the code at its end, so the page must find the code in it.
    // Two serial numbers make two vouchers, and the list grows by one each time.
    await scan(page, `https://v.douyin.example/${couponCode(ofKind(2).id, serial)}`)
    await expect(pay.getByRole('button', { name: '移除' })).toHaveCount(index + 1)
  }
  // The exact name keeps the button 核销选中 out of the match. One voucher is redeemed: 136.00 − 50 =
  // 86.00.
  await pay.getByRole('button', { name: '核销', exact: true }).first().click()
  await confirm(page)
  await expect(due).toContainText('86.00')
  await press('现金收款', pay)
  await notice('扫到的券还没有使用')
  // The second voucher still blocked the cash payment. A double click must redeem it once, which
  // leaves 36.00.
  await pay.getByRole('button', { name: '核销选中' }).dblclick()
  await expect(due).toContainText('36.00')
  await expect(pay.getByRole('region', { name: '抖音券' })).toContainText(/抖音代金券.*撤销使用/s)

  const mealCode = couponCode(meal.id, 700001)
  const verification = dialog('套餐验券')
  await press('扫券码', pay)
  await dialog('抖音券核销').getByRole('textbox').fill(mealCode)
  await page.keyboard.press('Enter')
  await expect(verification).toContainText(meal.set_meal_title)
  // The guest already holds out the code that he pays with. The bill lies below.
  await scan(page, paymentCode)
  // While the verification is open, a scan belongs to it. The payment code is looked up as a
  // coupon and not found, and the bill beneath stays unpaid.
  await notice('券码不存在')
  await verification.getByRole('textbox').fill(mealCode)
  await page.keyboard.press('Enter')
  await expect(verification).toContainText(meal.set_meal_title)
  await press('确认核销', verification)
  await notice('验券成功')
  await expect(ordered).toContainText(meal.set_meal_title)
  // The group buy was paid for elsewhere, so its meal joins the order without raising the amount
  // due.
  await expect(due).toContainText('36.00')
})

test('a saved address goes with its member, and a floor is written into the address', async ({ openCashier }) => {
  const { page, records, cart, add, press, dialog, due, lastOrder } = await openCashier()
  // Two active members of shop 1 who both have a phone number, to search by, and a saved address.
  // The second shows that an address doesn't pass from one member to the next.
  const [first, second] = records.memberships.rows
    .filter(({ merchant_id, status }) => merchant_id === 1 && status === 1)
    .map(({ user_id }) => records.members.get(user_id))
    .filter(({ id, mobile }) => mobile && records.addresses.rows.some(({ uid }) => uid === id))
  const shop = records.merchants.get(1)
  const saved = records.addresses.rows.find(({ uid }) => uid === first!.id)!
  // The address gets the shop's own coordinates, so there is no distance between them. With
  // floor_id 0 it is an ordinary address, and its place and detail are joined in one field.
  Object.assign(saved, {
    longitude: shop.lng,
    latitude: shop.lat,
    address: '9栋909',
    poi_address: '松涛新村',
    floor_id: 0,
  })
  const form = dialog('收货信息')
  async function chooseMember(mobile: string) {
    await press('选择用户', form)
    await dialog('选择会员').getByRole('textbox').first().fill(mobile)
    await page.keyboard.press('Enter')
    await press('选择', dialog('选择会员').getByRole('row', { name: mobile }))
    // The form lies beneath the member dialog, so the next click has to wait until that has
    // closed.
    await expect(dialog('选择会员')).toBeHidden()
  }
  await cart.getByText('外卖').click()
  await add('溏心卤蛋')
  await press('下单')
  await chooseMember(first!.mobile!)
  await press('收货地址', form)
  await press('选择', dialog('选择地址').getByRole('row', { name: '9栋909' }))
  await expect(form.getByRole('textbox', { name: '收货地址' })).toHaveValue('松涛新村 9栋909')
  // The same saved row now belongs to a building. Choosing it again must switch the form: the
  // place goes into the building field and the detail into the room number.
  Object.assign(saved, { floor_id: 7, floor: 9 })
  await press('收货地址', form)
  await press('选择', dialog('选择地址').getByRole('row', { name: '9栋909' }))
  await expect(form.getByRole('textbox', { name: '楼宇地址' })).toHaveValue('松涛新村')
  await expect(form.getByRole('textbox', { name: '房间号' })).toHaveValue('9栋909')
  // Another address takes the building's place instead of joining it.
  await form.getByText('普通地址').click()
  await expect(form.getByRole('textbox', { name: '收货地址' })).toHaveValue('')
  await chooseMember(second!.mobile!)
  // The new member has saved addresses too, but none is filled in unasked.
  await expect(form.getByRole('textbox', { name: '收货地址' })).toHaveValue('')

  await form.getByText('楼宇模式').click()
  await form.getByPlaceholder('请选择楼宇').click()
  // The building menu opens level by level, so each click shows the entries for the next one.
  for (const name of ['市民中心', '政务大厅', '2层']) await page.getByRole('menuitem', { name }).click()
  for (const [name, text] of Object.entries({ 收货人: '王女士', 联系方式: '13800138000', 房间号: '203' }))
    await form.getByRole('textbox', { name }).fill(text)
  await press('确认下单', form)
  await expect(due).toBeVisible()
  // The three chosen names and the room number are written into one address line, separated by
  // spaces.
  expect(lastOrder()).toMatchObject({ uid: second!.id, address: '市民中心 政务大厅 2层 203' })
})

test('set-meal orders are exported as they are listed', async ({ openCashier }) => {
  const { page, tool, dialog, press } = await openCashier()
  await tool('套餐订单')
  const cards = dialog('套餐订单').getByRole('article')
  await expect(cards.first()).toBeVisible()
  // The download is awaited before the button is pressed, as a quick one could otherwise start
  // before anyone listens.
  const [file] = await Promise.all([page.waitForEvent('download'), press('导出全部', dialog('套餐订单'))])
  expect(file.suggestedFilename()).toMatch(/^套餐订单\w+\.xlsx$/)
  // Copying the bytes gives a buffer that holds the file alone. A Node buffer can be a view into a
  // larger block of memory.
  const book = await new ExcelJS.Workbook().xlsx.load(new Uint8Array(await readFile(await file.path())).buffer)
  const sheet = book.worksheets[0]!
  // One row for the headings and one for each card in the dialog.
  expect(sheet.rowCount).toBe((await cards.count()) + 1)
  expect(sheet.getCell('J2').text).toMatch(/ x\d$/)
  // The comparison needs a number, so a cell that held its figure as text would fail.
  expect(sheet.getCell('M2').value).toBeGreaterThan(0)
})

test('while only paid pockets are shown, added goods are charged as their own pocket', async ({
  openCashier,
  demo,
}) => {
  const table = tableWhere(demo, ({ order_id }) => demo.platform.records.orders.find(order_id)?.is_auto_orders === 1)
  const { ordered, add, press, pay, due } = await openCashier(table.id, { merchant: { autoOrderGoodsStatus: 1 } })
  await expect(ordered).toBeVisible()
  for (const [title, amount] of [
    ['现磨豆浆', '4.50'],
    ['酱香鸭脖', '12.80'],
  ] as const) {
    // Each round charges the new goods alone: 4.50, then 12.80. Neither the earlier unpaid pockets
    // nor the goods of the first round may be added to it.
    await add(title)
    await press('下单')
    await expect(due).toContainText(amount)
    await press('现金收款', pay)
    await expect(ordered).toContainText(title)
  }
  // The first pockets are still owed, so the order as a whole must stay open.
  expect(table.order_status).toBe(1)
})

test('added goods that their guest pays by phone are not charged again, nor to the next customer', async ({
  openCashier,
  demo,
}) => {
  const { orders } = demo.platform.records
  const order = orders.get(tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1).order_id)
  // The order is opened by its id and without a table, so the page can't lean on the table's
  // state.
  const { page, ordered, add, press, pay, due, notice } = await openCashier(0, {}, order.id)
  await expect(ordered).toBeVisible()
  async function addOne() {
    await add('现磨豆浆')
    await press('下单')
    await expect(due).toContainText('4.50')
  }
  order.remark = '花生过敏'
  await addOne()
  // The cart has no remark of its own. Adding goods must not overwrite the one that the order
  // already carries.
  expect(order.remark).toBe('花生过敏')
  payLastBatch(demo, order)
  // The payment comes from the guest's phone while the panel is open. The panel has to close by
  // itself, or the clerk could charge the same goods again.
  await notice('用户支付成功')
  await expect(pay).toBeHidden()

  // Again 4.50 is due and not 9.00, since the first batch has been paid.
  await addOne()
  await page.keyboard.press('Escape')
  await add('溏心卤蛋')
  await press('挂单')
  await expect(ordered).toHaveCount(0)
  await add('酱香鸭脖')
  await press('下单')
  // The next customer owes 12.80 for his own goods. The unpaid soy milk and the held egg stay with
  // the guest before him.
  await expect(due).toContainText('12.80')
})

test('a further guest at a shared table gets an order of his own', async ({ openCashier, demo }) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  // A deep copy, because the order is a live row. Comparing it with itself would hide goods that
  // were wrongly added to it.
  const others = structuredClone(orders.get(table.order_id))
  const { page, ordered, add, press, pay, due, lastOrder } = await openCashier(table.id, {}, 'new')
  // The others would change tables.
  await expect(page.getByRole('button', { name: '换桌' })).toBeDisabled()
  await add('现磨豆浆')
  await press('下单')
  await expect(due).toContainText('4.50')
  // The list must match in length as well, so the neighbours' goods would be noticed here.
  expect(lastOrder()).toMatchObject({ goods: [{ title: '现磨豆浆' }] })
  expect(orders.get(others.id).goods).toEqual(others.goods)
  // After a reload the page must find this guest's order again and not the one that the others
  // have at the same table.
  await page.reload()
  await expect(ordered).toContainText('现磨豆浆')
  await press('结算')
  // The others still owe theirs.
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).not.toBeChecked()
  await press('现金收款', pay)
  await expect(pay).toBeHidden()
  expect(table.table_status).toBe(3)
})

test('a shared table that is ticked by hand is not cleared over a neighbour who owes', async ({
  openCashier,
  demo,
}) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const { press, add, pay, notice } = await openCashier(table.id, {}, 'new')
  await add('现磨豆浆')
  await press('下单')
  const tick = pay.getByRole('checkbox', { name: '结算后清台' })
  await expect(tick).not.toBeChecked()
  // The label is clicked, as a clerk would do. The tick is allowed, but the neighbour's debt
  // decides after the payment: the table stays occupied and a notice says so.
  await pay.getByText('结算后清台').click()
  await expect(tick).toBeChecked()
  await press('现金收款', pay)
  await notice('同桌还有未支付的订单，未清台')
  await expect(pay).toBeHidden()
  expect(table.table_status).toBe(3)
})

test('a guest of a shared table gives back one paid portion after the other', async ({ openCashier, demo }) => {
  const table = tableWhere(demo, ({ order_id }) => demo.platform.records.orders.find(order_id)?.is_auto_orders === 1)
  const counter = await openCashier(table.id, {}, 'new')
  const { page, ordered, lines, add, touch, press, pay, tool, dialog, lastOrder } = counter
  await add('现磨豆浆')
  await touch('现磨豆浆')
  // Two portions in one line are needed, so that each can go back by itself.
  await expect(lines.getByRole('textbox')).toHaveValue('2')
  await press('下单')
  await press('现金收款', pay)
  await expect(ordered).toHaveCount(0)

  await goTo(page, '/business/store/table/board?mid=1')
  // The paid order has left the screen and is opened again through its id, after a visit to the
  // table board.
  await goTo(page, `/business/store/cashier/order/${table.id}?mid=1&order_id=${lastOrder().id}`)
  // The quantity typed is 1 both times, while refund_num is the running total on the order: 1
  // after the first round, 2 after the second.
  for (const refund_num of [1, 2]) {
    await press(/现磨豆浆/, ordered)
    await tool('退菜')
    await dialog('退菜').getByRole('textbox', { name: '退菜数量' }).fill('1')
    await press('确认退菜', dialog('退菜'))
    await expect(dialog('退菜')).toBeHidden()
    expect(lastOrder().goods).toMatchObject([{ refund_num }])
  }
})

test('after a guest at a shared table has paid by phone, the next goods get an order of their own', async ({
  openCashier,
  demo,
}) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const others = structuredClone(orders.get(table.order_id))
  const saved = { config: { storeSpeedPay: false } }
  const { page, ordered, add, press, notice, lastOrder } = await openCashier(table.id, saved, 'new')
  await add('现磨豆浆')
  await press('下单')
  await expect(ordered).toContainText('现磨豆浆')
  // Points the table back to the neighbours' order. The reload that follows must still show this
  // guest's order, although the table names another one.
  table.order_id = others.id
  // Started before the reload and awaited after it. A phone payment sent before the page is
  // connected again would go unnoticed.
  const again = connected(page)
  await page.reload()
  await expect(ordered).toContainText('现磨豆浆')
  await again
  const tableRead = page.waitForResponse(/merchant\/table\b/)
  // Taken before the next order exists, as lastOrder would return that one later. Its goods are
  // counted below to show that the egg didn't join the paid order.
  const paid = lastOrder()
  payByPhone(demo, paid)
  await notice('用户支付成功')
  await tableRead
  await add('溏心卤蛋')
  await press('下单')
  await expect(ordered).toContainText('溏心卤蛋')
  expect(lastOrder()).toMatchObject({ goods: [{ title: '溏心卤蛋' }] })
  expect(paid.goods).toHaveLength(1)

  // The next guest may begin before the paid order has gone from the screen.
  const second = lastOrder()
  // Waits until the old notice is gone, for the next one has the same words and would be found too
  // early.
  await expect(page.getByRole('alert')).toHaveCount(0)
  payByPhone(demo, second)
  await notice('用户支付成功')
  await add('酱香鸭脖')
  await expect(ordered).toHaveCount(0)
  await press('下单')
  await expect(ordered).toContainText('酱香鸭脖')
  expect(lastOrder()).toMatchObject({ goods: [{ title: '酱香鸭脖' }] })
  expect(second.goods).toHaveLength(1)
  expect(orders.get(others.id).goods).toEqual(others.goods)
})

test('a guest leaves a shared table with his own cart, but not once the others would move', async ({
  openCashier,
  demo,
}) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ table_status }) => table_status === 1)
  const free = tableWhere(demo, ({ table_status, id }) => table_status === 1 && id !== table.id)
  const another = orders.rows.find(({ status }) => status === 3)!
  // Turns a free table into a shared one with two guests.
  Object.assign(table, { order_mode: 2, people_num: 2 })
  const { page, lines, add, press, tool, dialog, notice } = await openCashier(table.id)
  // The egg is put on hold first and belongs to someone who stays. The soy milk is the cart that
  // is going to move.
  await add('溏心卤蛋')
  await press('挂单')
  await add('现磨豆浆')
  await tool('换桌')
  // The neighbour orders while the dialog is already open, so the check has to happen at the
  // moment of the move.
  table.order_id = another.id
  another.table = { id: table.id, title: table.title }
  await press(new RegExp(`^${free.title}`), dialog('换桌'))
  await notice('同桌的其他客人已下单，不能换桌')
  table.order_id = 0
  // The same button is pressed twice. Without the pause, the second press could be swallowed as a
  // double click.
  await outwaitClickGuard(page)
  await press(new RegExp(`^${free.title}`), dialog('换桌'))
  await expect(page).toHaveURL(new RegExp(`cashier/order/${free.id}`))
  await expect(lines).toHaveText(/现磨豆浆/)
  await press(/^取单/)
  // The held egg keeps the name of the old table, so it was not carried along with the cart.
  await expect(dialog('挂单列表').getByRole('row', { name: /溏心卤蛋/ })).toContainText(table.title)
})

test("one guest's payment doesn't clear a table that still owes", async ({ openCashier, demo }) => {
  const { orders } = demo.platform.records
  const table = tableWhere(demo, ({ order_id }) => orders.find(order_id)?.is_auto_orders === 1)
  const order = orders.get(table.order_id)
  const { page, ordered, press, pay, due } = await openCashier(table.id)
  await press('去支付', ordered.getByRole('group', { name: '1号口袋' }))
  await press('现金收款', pay)
  await expect(pay).toBeHidden()
  await press('结算')
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).toBeChecked()
  // Set up before the message is sent, so the page's new reading of the amount can't be missed.
  const followed = page.waitForResponse(/order\/orderPayPrice/)
  // Announces a change to an order that still owes for its other pockets. The open panel must
  // treat this as news and not as full payment, so it stays and the table keeps its order.
  tell(demo.platform, 'order', order)
  await followed
  await expect(due).toBeVisible()
  expect(table.order_id).toBe(order.id)
})

test('a clerk who may not clear tables goes on at his table after a payment by code', async ({ openCashier, demo }) => {
  const table = tableWhere(demo, ({ table_status, order_mode }) => table_status === 1 && order_mode === 1)
  const { page, ordered, add, press, pay, notice } = await openCashier(table.id)
  await add('现磨豆浆')
  await press('下单')
  await expect(pay.getByRole('checkbox', { name: '结算后清台' })).toBeChecked()
  // Two refusals are needed: one for the clearing after the payment by code and one for the
  // clearing that the clerk asks for by hand.
  demo.platform.troubles.push({ path: 'merchant/clearTable', times: 2, code: 40003, msg: '没有权限' })
  await scan(page, paymentCode)
  await notice('没有清台权限，未清台')
  await expect(ordered).toContainText('已付')
  // The first notice must be gone, or the check for the second would find it and prove nothing.
  await expect(page.getByRole('alert')).toHaveCount(0)
  await press('结算')
  // Nothing is left to pay, so 结算 asks whether to clear the table. The refusal must leave the paid
  // order on the screen and the table occupied.
  await page.getByRole('dialog').filter({ hasText: '是否确认清台？' }).getByRole('button', { name: '确定' }).click()
  await notice('没有清台权限，未清台')
  await expect(ordered).toContainText('现磨豆浆')
  expect(table.table_status).toBe(3)
})
