/*
 * Plays the rush hour at the till: guests, phones and other windows change an order while the
 * cashier page in the browser is still working with what it last read. A test opens the page
 * through openCashier, then changes the demo platform's records directly, so the page learns of a
 * change only by reading again or through tell. Entries pushed to troubles make a request to the
 * given path late or let it fail, which opens the gap in which the next press falls. The tests
 * then check the page's notices, cart and amounts as well as the records. Those records are live
 * objects, so prices and goods counts have to be read at the right moment, before or after a
 * change.
 */
import { clear, seat } from '../../demo/domains/instore/bills'
import { paidFields, tell } from '../../demo/domains/orders/orderStates'
import { goTo } from '../fixtures'
import { confirm, holdAnswer } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { counterOf, expect, paymentCode, tableWhere, test } from './counter'
import { orderMore, payByPhone } from './phoneGuest'
import { scan } from './scan'

/**
 * With this setting the tests expect 下单 to leave the order standing in the cart. Without it the
 * payment pane opens right after ordering, as the tests that wait for pay or due after 下单 rely on.
 */
const slowPay = { config: { storeSpeedPay: false } }

/**
 * The guests whose order is shown pay and leave: the goods begin a new one. With an empty cart, the cashier would begin it
 * without a word as soon as it hears of that.
 */
async function orderForNextGuests(
  { page, ordered, add, press, notice }: ReturnType<typeof counterOf>,
  leave: () => void,
) {
  // The goods have to be in the cart before leave() runs, as only a filled cart brings up the
  // notice that is checked here.
  await add('现磨豆浆')
  leave()
  // The first press orders nothing and only drops the old order from view. The goods stay in the
  // cart, so the second press can begin the new order with them.
  await press('下单')
  await notice('原来的订单已结束，请核对后再操作')
  await expect(ordered).toHaveCount(0)
  await outwaitClickGuard(page)
  await press('下单')
  // An array in toHaveText also fixes the number of matches: exactly one line of goods, so nothing
  // of the former guests' order has come along.
  await expect(ordered.getByRole('button', { name: /×/ })).toHaveText([/现磨豆浆/])
}

// One cart gathers a delivery address, a remark, a scanned coupon and goods that come late. It is
// held, a second customer must find none of that, and taking it back must restore the address, the
// remark and the goods.
test('what one customer wants is held, taken back and dropped whole', async ({ openCashier, demo }) => {
  const { page, records, cart, lines, touch, add, press, tool, dialog, due, lastOrder } = await openCashier()
  await cart.getByText('外卖').click()
  await add('溏心卤蛋')
  await tool('备注')
  await dialog('订单备注').getByRole('textbox').fill('不要香菜，打包')
  await press('确定', dialog('订单备注'))
  await press('下单')
  const form = dialog('收货信息')
  const fields = { 收货人: '王女士', 联系方式: '13800138000', 收货地址: '江边路 8 号', 经度: '106.7', 纬度: '26.6' }
  // The keys of fields are the accessible names of the text boxes, so each text lands in the box
  // of that name.
  for (const [name, text] of Object.entries(fields)) await form.getByRole('textbox', { name }).fill(text)
  // Cancelling places no order but must not lose what was typed: the same address is expected in
  // the form after the cart is taken back.
  await press('取消', form)
  await expect(form).toBeHidden()
  await tool('套餐验券')
  // The coupon has to belong to a combo of merchant 1, and the demo data must contain one: the
  // lookup has no fallback.
  await scan(
    page,
    records.comboCoupons.rows.find(({ combo_id }) => records.combos.get(combo_id).merchant_id === 1)!.code,
  )
  await expect(dialog('套餐验券')).toContainText('第1张')
  await page.keyboard.press('Escape')

  // What is still on its way to the cart is this customer's, too.
  demo.platform.troubles.push({ path: 'merchant/goodsSku', times: 1, delay: 600 })
  // The goods answer takes 600 ms, so 挂单 is pressed while this item is still missing from the
  // cart. The held row must nevertheless list it later on.
  await touch('冰镇酸梅汤')
  await press('挂单')
  await expect(lines).toHaveCount(0)
  // The coupon dialog must ask for a first scan again. Had the count of 第1张 survived, the next
  // customer would be using someone else's coupon.
  await tool('套餐验券')
  await expect(dialog('套餐验券')).toContainText('扫描顾客的团购券或次卡')
  await page.keyboard.press('Escape')
  await expect(cart).not.toContainText('不要香菜')
  await cart.getByText('外卖').click()
  await add('现磨豆浆')
  await press('下单')
  await expect(form.getByRole('textbox', { name: '收货人' })).toHaveValue('')
  // Confirming the empty form proves that the name is really gone and not merely hidden: the form
  // complains instead of ordering.
  await press('确认下单', form)
  await expect(form.getByText('请填写收货人姓名')).toBeVisible()
  await press('取消', form)
  await expect(form).toBeHidden()
  // The second customer's goods are removed first, so that the held cart comes back to an empty
  // one.
  await press('清空')

  await press('取单(1)')
  const held = dialog('挂单列表').getByRole('row', { name: /溏心卤蛋/ })
  // The s flag lets the dot match line breaks too, as goods and remark may stand on separate lines
  // of the row.
  await expect(held).toContainText(/冰镇酸梅汤.*备注：不要香菜，打包/s)
  await press('取单', held)
  await expect(cart).toContainText('备注：不要香菜，打包')
  await press('下单')
  await expect(form.getByRole('textbox', { name: '收货人' })).toHaveValue('王女士')
  await press('确认下单', form)
  await expect(due).toBeVisible()
  expect(lastOrder()).toMatchObject({ types: 1, name: '王女士', remark: '不要香菜，打包' })
  await expect(page).toHaveURL(new RegExp(`order_id=${lastOrder().id}`))
})

// A cart that is open and one that is held both follow the guests to their new table. Taking a
// cart to a different place asks first, while taking it back where it was held does not.
test('guests take their cart to another table, and only they get it without a question', async ({
  openCashier,
  demo,
}) => {
  const table = tableWhere(demo, ({ order_id, order_mode }) => order_id && order_mode === 1)
  const free = tableWhere(demo, ({ table_status }) => table_status === 1)
  const { page, cart, lines, ordered, add, press, tool, dialog } = await openCashier(table.id, slowPay)
  await expect(ordered).toBeVisible()
  await add('现磨豆浆')
  // This first cart stays held at the old table during the move. Its row must show the new table's
  // title afterwards.
  await press('挂单')
  await add('溏心卤蛋')
  await tool('换桌')
  await press(new RegExp(`^${free.title}`), dialog('换桌'))
  await expect(page).toHaveURL(new RegExp(`cashier/order/${free.id}`))
  await expect(lines).toHaveText(/溏心卤蛋/)
  await expect(ordered).toBeVisible()

  // Setting the hash changes the route without loading the page anew. The cart left at the table
  // is put away by that, which is why the button then counts two: 现磨豆浆 held by hand and 溏心卤蛋 left
  // behind.
  await page.evaluate(() => (location.hash = '#/business/store/cashier/order/0?mid=1'))
  await expect(cart.getByText('外卖')).toBeVisible()
  await press('取单(2)')
  const held = dialog('挂单列表').getByRole('row', { name: /现磨豆浆/ })
  await expect(held).toContainText(free.title)
  await press('取单', held)
  await expect(page.getByText(`这单挂在“${free.title}”，确定取到“柜台”吗？`)).toBeVisible()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '取到这里' }).click()
  await expect(lines).toHaveText(/现磨豆浆/)
  await press('清空')

  // Two customers who pay later: each gets the own order back with the goods that were added to it.
  for (const [first, more] of [
    ['溏心卤蛋', '现磨豆浆'],
    ['冰镇酸梅汤', '酱香鸭脖'],
  ] as const) {
    // The counter must be free of the former customer's order before the next one's goods are
    // added, or they would join that order.
    await expect(ordered).toHaveCount(0)
    await add(first)
    await press('下单')
    await expect(ordered).toContainText(first)
    await add(more)
    // Only the first customer is held by hand. The second one's cart is still open when the next
    // loop begins, and has to be put away by itself when the first is taken back.
    if (first === '溏心卤蛋') await press('挂单')
  }
  for (const [more, first] of [
    ['现磨豆浆', '溏心卤蛋'],
    ['酱香鸭脖', '冰镇酸梅汤'],
  ] as const) {
    // The name of the button carries a count that changes from round to round, so only its
    // beginning is matched.
    await press(/^取单/)
    // What is scanned before it has come is for the same guest.
    demo.platform.troubles.push({ path: 'order/order', times: 1, delay: 1000 })
    await press('取单', dialog('挂单列表').getByRole('row', { name: new RegExp(`柜台.*${more}`) }))
    // The order read takes a second, so this scan arrives between the cart's return and its
    // order's. The two lines expected next show that the scanned water joined the goods taken
    // back.
    await scan(page, '6901234567892')
    await expect(lines).toHaveText([/瓶装矿泉水/, new RegExp(more)])
    await expect(ordered).toContainText(first)
  }
})

// The cashier leaves the table in the middle of three steps: before the goods are sent, after they
// are sent, and while the guests change tables. What finishes late must neither pull him back nor
// touch the cart he has begun since.
test('whoever has gone on is left where he is, and takes back nothing that is just being ordered', async ({
  openCashier,
  demo,
}) => {
  const party = tableWhere(demo, ({ order_id, order_mode }) => order_id && order_mode === 1)
  const free = tableWhere(demo, ({ table_status }) => table_status === 1)
  const { page, lines, ordered, add, press, touch, tool, dialog, notice } = await openCashier(party.id, slowPay)
  const order = demo.platform.records.orders.get(party.order_id)
  await expect(ordered).toBeVisible()
  // Escape closes a dialog that may still be open, and the wait for the order to vanish makes sure
  // that later steps really happen at the counter.
  const toCounter = async () => {
    await page.keyboard.press('Escape')
    await goTo(page, '/business/store/cashier/order/0?mid=1')
    await expect(ordered).toHaveCount(0)
  }
  await add('现磨豆浆')
  demo.platform.troubles.push({ path: 'merchant/table', times: 1, delay: 1000 })
  // The table is looked up before the goods are sent, and that takes a second here. Leaving within
  // it stops the order, and the goods are found held under the table they were meant for.
  await press('下单')
  await toCounter()
  await notice('下单未完成，请返回该单核对')
  await goTo(page, `/business/store/cashier/order/${party.id}?mid=1`)
  await expect(ordered).toBeVisible()
  await press('取单(1)')
  await press('取单', dialog('挂单列表').getByRole('row', { name: /现磨豆浆/ }))
  await expect(lines).toHaveText(/现磨豆浆/)

  const answer = await holdAnswer(page, 'order/addGoodsByOrder')
  // The wait is set up before the press: a request that went out earlier would not be noticed any
  // more.
  const sent = page.waitForRequest(/addGoodsByOrder/)
  await press('下单')
  await sent
  // This time the goods are already on their way, so leaving cannot stop them. Until the answer
  // comes the cart is listed but cannot be taken, otherwise the same goods could be ordered twice.
  await toCounter()
  await press('取单(1)')
  await press('取单', dialog('挂单列表').getByRole('row', { name: /现磨豆浆/ }))
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '取到这里' }).click()
  await notice('这单正在下单，请稍候')
  // Only now does the platform's answer reach the page. The notice appears at the counter, and the
  // cart there must remain empty.
  answer()
  await notice('下单成功')
  await expect(lines).toHaveCount(0)

  await goTo(page, `/business/store/cashier/order/${party.id}?mid=1`)
  await expect(ordered).toContainText('现磨豆浆')
  await tool('换桌')
  // The 2.5 seconds leave room to reach the counter and touch goods there before the move is
  // answered.
  demo.platform.troubles.push({ path: 'order/orderChangeTable', times: 1, delay: 2500 })
  const moved = page.waitForRequest(/orderChangeTable/)
  await press(new RegExp(`^${free.title}`), dialog('换桌'))
  await moved
  await toCounter()
  await touch('溏心卤蛋')
  await notice(`客人已换到 ${free.title}`)
  await expect(lines).toHaveText(/溏心卤蛋/)
  await expect(page).toHaveURL(/cashier\/order\/0/)
  // The move itself has gone through, although the page did not follow it.
  expect(order.table?.id).toBe(free.id)
})

test('guests who were moved in another window are followed, before anybody orders on their bill', async ({
  openCashier,
  demo,
}) => {
  const table = tableWhere(demo, ({ order_id, order_mode }) => order_id && order_mode === 1)
  const free = tableWhere(demo, ({ table_status }) => table_status === 1)
  const order = demo.platform.records.orders.get(table.order_id)
  const cashier = await openCashier(table.id, slowPay)
  const { page, cart, lines, ordered, add, press, notice } = cashier
  await expect(ordered).toBeVisible()
  await add('溏心卤蛋')
  // The records change without tell, so the page still believes the guests are at the old table
  // when 下单 is pressed.
  clear(table)
  seat(demo.platform.records, order, free.id)
  // Counted before the press, to show that the first 下单 only follows the guests and adds nothing
  // to their bill.
  const before = order.goods.length
  await press('下单')
  await notice(`客人已换到 ${free.title}`)
  await expect(page).toHaveURL(new RegExp(`cashier/order/${free.id}`))
  await expect(lines).toHaveText(/溏心卤蛋/)
  expect(order.goods).toHaveLength(before)
  await expect(cart).toContainText(free.title)
  // Following the guests is no failure, so the message about an unfinished order must not stand
  // beside the one about the move.
  await expect(page.getByRole('alert').filter({ hasText: '下单未完成' })).toHaveCount(0)
  await outwaitClickGuard(page)
  await press('下单')
  await expect(ordered).toContainText('溏心卤蛋')

  // They pay by phone and leave. Whoever comes next begins anew.
  await orderForNextGuests(cashier, () => {
    Object.assign(order, paidFields(order, 1), { status: 8 })
    clear(free)
  })
})

// The cashier's question about clearing the table stays open while the guests behind it are
// replaced. His answer was meant for the former party and must not hit the new one.
test('a table that others have taken is not cleared for those who left, nor do they share a bill', async ({
  openCashier,
  demo,
}) => {
  const { records } = demo.platform
  const table = tableWhere(demo, ({ order_status }) => order_status === 2)
  const other = tableWhere(
    demo,
    ({ order_id, order_mode, order_status }) => order_id && order_mode === 1 && order_status === 1,
  )
  const next = records.orders.get(other.order_id)
  const cashier = await openCashier(table.id, slowPay)
  const { page, ordered, press, notice, lastOrder } = cashier
  await expect(ordered).toBeVisible()
  await press('结算')
  const question = page.getByRole('dialog').filter({ hasText: '是否确认清台' })
  await expect(question).toBeVisible()
  clear(table)
  // The second party's old table is freed too, before their order is seated at the first: an order
  // should stand at one table only.
  clear(other)
  seat(records, next, table.id)
  await outwaitClickGuard(page)
  await question.getByRole('button', { name: '确定' }).click()
  await notice('订单有变化，请核对后重新结算')
  // The table still carries the new party's order, so the confirmation has cleared nothing.
  expect(table.order_id).toBe(next.id)

  // They have paid too and are gone, though their meal isn't completed.
  const before = next.goods.length
  await orderForNextGuests(cashier, () => {
    Object.assign(next, paidFields(next, 1), { status: 3 })
    clear(table)
  })
  // Both sides are checked: the paid order has gained no goods, and the table now points to the
  // order just created.
  expect(next.goods).toHaveLength(before)
  expect(table.order_id).toBe(lastOrder().id)
})

test('nothing is ordered for an empty table whose guests were moved before they ordered', async ({
  openCashier,
  demo,
}) => {
  // Picks a table in use that has no order yet, so there is no order whose move could be followed.
  // The cart must stop at the notice, and order_id stays 0.
  const table = tableWhere(demo, ({ table_status, order_id }) => table_status === 3 && !order_id)
  const { add, press, notice } = await openCashier(table.id, slowPay)
  await add('现磨豆浆')
  clear(table)
  await press('下单')
  await notice('这桌的客人已离开或换桌，请核对后再操作')
  expect(table.order_id).toBe(0)
})

test('the cashier follows what guests do to the open order', async ({ openCashier, demo }) => {
  const table = tableWhere(
    demo,
    ({ order_id, order_mode, order_status }) => order_id && order_mode === 1 && order_status === 1,
  )
  const order = demo.platform.records.orders.get(table.order_id)
  const { ordered, press, pay, due, notice, tool, dialog } = await openCashier(table.id)
  await expect(ordered).toBeVisible()
  order.remark = '花生过敏'
  demo.platform.troubles.push({ path: 'order/order', times: 1, delay: 600 })
  await tool('备注')
  // The guests' remark is read with 600 ms delay and this press comes first. The late text must be
  // put before the chosen words, giving 花生过敏，少辣, and neither may overwrite the other.
  await press('少辣', dialog('订单备注'))
  await expect(dialog('订单备注').getByRole('textbox')).toHaveValue('花生过敏，少辣')
  await press('取消', dialog('订单备注'))

  // A discount face to face is answered when its dialogs are closed: this order has none that could be confirmed.
  const [faceToFace, discounted] = [dialog('当面付'), dialog('当面付收款')]
  await tool('当面付')
  for (const key of ['2', '0', '确认收款']) await press(key, faceToFace)
  await press('立减', discounted)
  await discounted.getByRole('textbox', { name: '立减金额' }).fill('5')
  // The answer to the discount comes after 1.5 seconds, when both dialogs are closed. It must not
  // disturb the settlement of the table's order that follows.
  demo.platform.troubles.push({ path: 'order/orderPayPrice', times: 1, delay: 1500 })
  await press('确认优惠', discounted)
  for (const shown of [discounted, faceToFace]) {
    await shown.getByRole('button', { name: /关闭/ }).click()
    await expect(shown).toBeHidden()
  }
  await press('结算')
  const before = Number(order.pay_price)
  await expect(due).toContainText(before.toFixed(2))
  // Nobody tells of it yet.
  orderMore(demo, order)
  const after = Number(order.pay_price)
  expect(after).toBeGreaterThan(before)
  // The page still shows the amount from before. Instead of taking the money it asks for the new
  // price, shows it, and the record's behind_pay_price then equals it.
  await press('现金收款', pay)
  await notice(`应收金额已变为￥${after.toFixed(2)}`)
  await expect(due).toContainText(after.toFixed(2))
  expect(Number(order.behind_pay_price)).toBe(after)

  orderMore(demo, order)
  // This time the change is announced, so the pane shows the new amount without a press.
  tell(demo.platform, 'order', order)
  await expect(pay).toContainText(`变为 ￥${Number(order.pay_price).toFixed(2)}`)
  payByPhone(demo, order)
  await notice('用户支付成功')
  await expect(pay).toBeHidden()
})

for (const [where, isShared] of [
  ['at his table', 0],
  ['of a shared table, after 整单结算', 1],
] as const)
  test(`what a guest ${where} orders while the cashier takes something off is told, and not paid unseen`, async ({
    openCashier,
    demo,
  }) => {
    const { orders } = demo.platform.records
    // A table without an order finds none and is passed over. The comparison turns is_auto_orders
    // into 0 or 1, so that isShared can choose between the two kinds of table.
    const table = tableWhere(demo, ({ order_id, order_status }) => {
      const order = orders.find(order_id)
      return order && order_status === 1 && Number(order.is_auto_orders === 1) === isShared
    })
    const order = orders.get(table.order_id)
    const { page, ordered, press, pay, due, notice } = await openCashier(table.id, {}, order.id)
    await expect(ordered).toBeVisible()
    // A shared table is paid from the group of one pocket and is then widened to the whole bill by
    // 整单结算. Passing undefined leaves press to its usual scope.
    await press(isShared ? '去支付' : '结算', isShared ? ordered.getByRole('group', { name: '1号口袋' }) : undefined)
    if (isShared) await press('整单结算', pay)
    await press('立减', pay)
    await pay.getByRole('textbox', { name: '立减金额' }).fill('4')
    // Nobody tells of it yet.
    orderMore(demo, order)
    const seen = await due.innerText()
    await pay.getByRole('button', { name: '确认优惠' }).click()
    // Waiting for the amount to change makes sure that the discount has been answered. That answer
    // already contains the guests' new goods, which the cashier has not been told about.
    await expect(due).not.toHaveText(seen)
    await press('现金收款', pay)
    // behind_pay_price counts when it is set, and pay_price stands in while it is 0.
    const present = Number(order.behind_pay_price || order.pay_price).toFixed(2)
    await notice(`应收金额已变为￥${present}`)
    await expect(pay).toContainText('订单有变化')
    // He has a second to see it. What he knows by then is no news.
    await page.waitForTimeout(1000)
    // The wait has to begin before tell, as the news sets off this reading. The next press is then
    // judged after the news, which brings the amount already shown and must not stop the payment
    // again.
    const followed = page.waitForResponse(/order\/orderPayPrice/)
    tell(demo.platform, 'order', order)
    await followed
    await press('现金收款', pay)
    await notice('已确认付款')
  })

test('a bill that has grown since it was closed says so, and is no longer round', async ({ openCashier, demo }) => {
  const table = tableWhere(demo, ({ order_id, order_mode, order_status }) =>
    Boolean(order_id && order_mode === 1 && order_status === 1),
  )
  const order = demo.platform.records.orders.get(table.order_id)
  const { cart, ordered, press, pay, due } = await openCashier(table.id)
  await expect(ordered).toBeVisible()
  await press('结算')
  await press('抹零', pay)
  await press(/抹个位/, pay)
  const seen = await due.innerText()
  await press('确认优惠', pay)
  await expect(due).not.toHaveText(seen)
  const close = async () => {
    await pay.getByRole('button', { name: /关闭/ }).click()
    await expect(pay).toBeHidden()
  }
  // Whoever closes it before the amount is known takes no money.
  demo.platform.troubles.push({ path: 'order/orderPayPrice', times: 1, delay: 800 })
  // The pane is closed while the price is still 800 ms away, so the cash press must come to
  // nothing. The check of pay_at at the end covers this.
  await press('现金收款', pay)
  await close()
  // It ends before the bill grows: otherwise he would have been told already.
  await expect(cart.getByRole('button', { name: /^取单/ })).toBeEnabled()
  // A function and not a fixed text, because the price in the record is read anew at each call,
  // after the order has grown once more.
  const grown = () => expect(pay).toContainText(`订单有变化：应收现为 ￥${Number(order.pay_price).toFixed(2)}`)
  // Nobody tells of it.
  orderMore(demo, order)
  await press('结算')
  await grown()
  // The rounding was agreed for the smaller bill, so it must no longer be switched on.
  await expect(pay.getByRole('button', { name: '抹零' })).toHaveAttribute('aria-pressed', 'false')
  await close()
  demo.platform.troubles.push({ path: 'order/order', times: 1, delay: 500 })
  orderMore(demo, order)
  tell(demo.platform, 'order', order)
  // The news has set off a reading that takes half a second, and the pane is opened within it. The
  // change must still be shown.
  await press('结算')
  await grown()
  expect(order.pay_at).toBe(0)
})

test('a change that is read while the money is taken is shown, not paid', async ({ openCashier, demo }) => {
  const table = tableWhere(
    demo,
    ({ order_id, order_mode, order_status }) => order_id && order_mode === 1 && order_status === 1,
  )
  const order = demo.platform.records.orders.get(table.order_id)
  const { page, ordered, press, pay, due, notice } = await openCashier(table.id)
  await expect(ordered).toBeVisible()
  await press('结算')
  await expect(due).toContainText(Number(order.pay_price).toFixed(2))

  // The question mark matches the reading with its query and leaves out a request to the bare
  // path.
  const reading = /order\/order\?/
  // Until the till asks, too.
  await page.route(
    reading,
    async (route) => {
      // Holds back the reading set off by the news until a second one is sent, which is the till's
      // own after 现金收款. With times set to 1 that second one passes freely, so both are under way
      // together.
      await page.waitForRequest(reading)
      await route.continue()
    },
    { times: 1 },
  )
  const news = page.waitForRequest(reading)
  orderMore(demo, order)
  tell(demo.platform, 'order', order)
  await news
  await press('现金收款', pay)
  await notice(`应收金额已变为￥${Number(order.pay_price).toFixed(2)}`)
  expect(Number(order.behind_pay_price)).toBeGreaterThan(0)
})

test('goods that follow a payment by phone join no paid order', async ({ openCashier, demo }) => {
  const { add, press, ordered, lines, notice, lastOrder } = await openCashier(0, slowPay)
  await add('溏心卤蛋')
  await press('下单')
  await expect(ordered).toContainText('溏心卤蛋')
  // Kept now, since lastOrder() returns a different order once the next goods are ordered.
  const paid = lastOrder()
  payByPhone(demo, paid)
  await notice('用户支付成功')
  await add('现磨豆浆')
  await expect(lines).toHaveText(/现磨豆浆/)
  await press('下单')
  await expect(ordered).toHaveText(/现磨豆浆/)
  expect(lastOrder().id).not.toBe(paid.id)
})

test("goods at the counter stay the next guest's, though the party of the open order wants more", async ({
  openCashier,
  demo,
}) => {
  const table = tableWhere(demo, ({ order_status, order_mode }) => order_status === 2 && order_mode === 1)
  const order = demo.platform.records.orders.get(table.order_id)
  const { page, add, ordered, lines } = await openCashier(0, slowPay, order.id)
  await expect(ordered).toContainText('已付')
  orderMore(demo, order)
  // The party's order is read again for 1.5 seconds. Goods added meanwhile send the paid order
  // away, and the late answer must neither bring it back nor lead the page to the party's table.
  demo.platform.troubles.push({ path: 'order/order', times: 1, delay: 1500 })
  tell(demo.platform, 'order', order)
  await add('溏心卤蛋')
  await expect(ordered).toHaveCount(0)
  await expect(lines).toHaveText(/溏心卤蛋/)
  await expect(page).toHaveURL(/cashier\/order\/0/)
})

test('an order that guests begin by phone shows at their table', async ({ openCashier, demo }) => {
  const [table, other] = [1, 3].map((status) =>
    tableWhere(
      demo,
      ({ table_status, order_mode, order_id }) =>
        table_status === status && order_mode === 1 && !!order_id === (status === 3),
    ),
  )
  Object.assign(table!, { table_status: 3, people_num: 2 })
  const { cart, ordered } = await openCashier(table!.id, slowPay)
  // The empty cart has to be seen first, so that the order can only have come with the news.
  await expect(cart).toContainText('点选商品')
  const order = demo.platform.records.orders.get(other!.order_id)
  seat(demo.platform.records, order, table!.id)
  tell(demo.platform, 'order', order)
  await expect(ordered).toBeVisible()
})

test('a cart that another window takes back leaves this one, and one that it clears away stays held', async ({
  openCashier,
  context,
  demo,
}) => {
  const { page, add, lines, notice, press, dialog } = await openCashier()
  await add('溏心卤蛋')
  // Both pages belong to one browser context and so share its storage, like two windows of the
  // same till.
  const second = counterOf(await context.newPage(), demo)
  await second.page.goto(page.url())
  await second.press('取单(1)')
  await second.press('取单', second.dialog('挂单列表').getByRole('row', { name: /溏心卤蛋/ }))
  await expect(second.lines).toHaveText(/溏心卤蛋/)
  await expect(lines).toHaveCount(0)
  await notice('这单已在另一个窗口取走')
  // The exact name without a number means that the second window counts no held cart any more.
  await expect(second.cart.getByRole('button', { name: '取单', exact: true })).toBeVisible()

  await press('取单(1)')
  // The list of the first window also shows the cart that is open in the second. Clearing the list
  // must spare it, as the row seen afterwards proves.
  await press('清空列表', dialog('挂单列表'))
  await confirm(page)
  await expect(dialog('挂单列表').getByRole('row', { name: /溏心卤蛋/ })).toBeVisible()
  await second.page.reload()
  await expect(second.cart.getByRole('button', { name: '取单(1)' })).toBeVisible()
})

test('no other window takes back a cart that is just being ordered', async ({ openCashier, context, demo }) => {
  const { page, add, lines, notice, press } = await openCashier(0, slowPay)
  const second = counterOf(await context.newPage(), demo)
  // Opened before the goods are added: the second window has to learn of the cart without loading
  // again.
  await second.page.goto(page.url())
  await add('溏心卤蛋')
  await second.press('取单(1)')
  const answer = await holdAnswer(page, 'order/order')
  // The method is checked because the same path is also used with GET for reading an order.
  const sent = page.waitForRequest((request) => request.method() === 'POST' && /order\/order$/.test(request.url()))
  await press('下单')
  await sent
  const held = second.dialog('挂单列表').getByRole('row', { name: /溏心卤蛋/ })
  await second.press('取单', held)
  await second.notice('这单正在下单，请稍候')
  // Deleting is tried as well while the order is being sent. The row must survive it, or the next
  // press would find nothing to take.
  await second.press('删除', held)
  await confirm(second.page)
  await second.press('取单', held)
  answer()
  await notice('下单成功')
  await expect(lines).toHaveCount(0)
  await expect(second.lines).toHaveCount(0)
})

test('scanned goods reach the cart from every field, a first order is read once, and late goods are waited for', async ({
  openCashier,
  demo,
}) => {
  const table = tableWhere(demo, ({ table_status, order_mode }) => table_status === 1 && order_mode === 1)
  Object.assign(table, { table_status: 3, people_num: 2 })
  const { page, lines, ordered, touch, add, press, pay, dialog, notice } = await openCashier(table.id)
  await add('溏心卤蛋')
  const count = lines.first().getByRole('textbox', { name: '数量' })
  await count.click()
  // The quantity field has the focus, so the digits of the code could end up in it. The quantity
  // must still read 1, and the water becomes a line of its own.
  await scan(page, '6901234567892')
  await expect(lines).toHaveCount(2)
  await expect(lines.filter({ hasText: '溏心卤蛋' }).getByRole('textbox')).toHaveValue('1')
  await page.getByPlaceholder('搜索商品名称').fill('卤')
  await page.keyboard.press('Enter')
  await scan(page, '6901234567892')
  await expect(lines.first().getByRole('textbox')).toHaveValue('2')

  await expect(page.getByRole('button', { name: '酱香鸭脖' })).toBeHidden()
  const { troubles } = demo.platform
  // The item fails after 600 ms. 下单 waits for it and then sends nothing, so that the guest's order
  // does not go out with goods missing.
  troubles.push({ path: 'merchant/goodsSku', times: 1, delay: 600, code: 50000, msg: '稍后再试' })
  await touch('溏心卤蛋')
  await press('下单')
  await notice('有商品没有加入购物车')
  await expect(lines).toHaveCount(2)
  await outwaitClickGuard(page)
  const seen = demo.platform.seen.length
  // The news of the order is read as well.
  const { push } = demo.platform
  // Pushed news would cause a further reading and spoil the count of requests below, so push is
  // silenced for this one order and put back afterwards.
  demo.platform.push = () => {}
  await press('下单')
  await expect(pay).toBeVisible()
  demo.platform.push = push
  await expect(page.getByRole('alert').filter({ hasText: '下单成功' })).toHaveCount(0)
  const paths = demo.platform.seen.slice(seen).map(({ method, path }) => `${method} ${path}`)
  for (const path of ['GET order/order', 'GET merchant/goodsListByOrder'])
    expect(
      paths.filter((one) => one === path),
      path,
    ).toHaveLength(1)

  // Scanned while a choice is open, another goods that needs one waits for it.
  await page.keyboard.press('Escape')
  await expect(pay).toBeHidden()
  const noodles = demo.platform.records.goods.rows.find(
    ({ merchant_id, is_type, is_up }) => merchant_id === 1 && is_type === 2 && is_up === 1,
  )!
  noodles.bar_code = '6901234567000'
  await touch('秘制卤牛肉')
  await expect(dialog('秘制卤牛肉')).toBeVisible()
  // So soon after the Escape, its key would count as the code's first.
  await outwaitClickGuard(page)
  await scan(page, noodles.bar_code)
  await expect(dialog('秘制卤牛肉')).toBeVisible()
  // Closing the first choice must open the one that was waiting, so the scanned goods are not
  // lost.
  await page.keyboard.press('Escape')
  await expect(dialog(noodles.title)).toBeVisible()

  // Goods that need a choice come while more is ordered: they are chosen before anybody pays.
  await page.keyboard.press('Escape')
  await expect(dialog(noodles.title)).toBeHidden()
  await expect(pay).toBeHidden()
  await add('溏心卤蛋')
  // The order is answered after a second, while the choice for the beef is already open. The
  // payment pane, which would otherwise follow, has to stay away.
  troubles.push({ path: 'order/addGoodsByOrder', times: 1, delay: 1000 })
  await press('下单')
  await touch('秘制卤牛肉')
  const beef = dialog('秘制卤牛肉')
  await expect(beef).toBeVisible()
  await notice('下单成功')
  await expect(pay).toBeHidden()
  await page.keyboard.press('Escape')
  await expect(beef).toBeHidden()
  await expect(ordered).toBeVisible()

  await add('溏心卤蛋')
  troubles.push({ path: 'merchant/goodsSku', times: 1, delay: 600 })
  await touch('秘制卤牛肉')
  // The beef is still being fetched when the cart is cleared. Its answer must not open a choice
  // for a guest whose cart is gone.
  await press('清空')
  await notice('清空成功')
  await expect(lines).toHaveCount(0)
  await expect(beef).toBeHidden()
})

test('what is typed and chosen for an amount face to face holds for its guest alone', async ({ openCashier, demo }) => {
  const { page, add, press, tool, dialog, pay, ordered, lastOrder, notice } = await openCashier(0, {
    config: { storeSpeedPay: false },
  })
  await add('酱香鸭脖')
  await press('下单')
  await expect(ordered).toBeVisible()
  // This order remains open behind the face to face dialog and is paid by phone later. That
  // payment must not be taken for the amount in the dialog.
  const behind = lastOrder()
  const wallet = (of = pay) => of.locator('.balance .el-select')
  const amount = dialog('当面付收款')
  async function ask() {
    await tool('当面付')
    for (const key of ['2', '0', '确认收款']) await press(key, dialog('当面付'))
    await expect(amount).toBeVisible()
  }
  await ask()
  await wallet(amount).click()
  await page.getByRole('option', { name: '余额支付' }).click()
  await press('立减', amount)
  await amount.getByRole('textbox', { name: '立减金额' }).fill('5')
  payByPhone(demo, behind)
  await notice('点餐订单（不是当面付）')
  await expect(wallet(amount)).toContainText('余额支付')
  await press('确认优惠', amount)
  // The typed 5 has survived the other order's payment: 20 less 5 leaves 15.00.
  await expect(amount.getByRole('status', { name: '应收' })).toContainText('15.00')
  await press('现金收款', amount)
  await expect(amount).toBeHidden()
  await ask()
  // For the next guest the wallet is back at its default, and the field for a discount is closed
  // again.
  await expect(wallet(amount)).toContainText('店铺钱包')
  await expect(amount.getByRole('textbox', { name: '立减金额' })).toBeHidden()

  // The next amount stays when this one is paid by phone.
  await page.keyboard.press('Escape')
  await expect(amount).toBeHidden()
  // The 20 typed before is still there, so this key makes it 205. The payment of the 20.00 order
  // must leave that number alone.
  await press('5', dialog('当面付'))
  payByPhone(demo, lastOrder())
  await notice('当面付 ￥20.00')
  await expect(dialog('当面付').getByRole('status', { name: '消费金额' })).toContainText('205')
})

test('what guests order by phone around a discount is not paid unseen, though the order was not read', async ({
  openCashier,
  demo,
}) => {
  const { page, add, press, pay, due, lastOrder, notice } = await openCashier()
  await add('酱香鸭脖')
  await press('下单')
  await expect(due).toContainText('12.80')
  await press('立减', pay)
  await pay.getByRole('textbox', { name: '立减金额' }).fill('2')
  const answer = await holdAnswer(page, 'order/orderPayPrice')
  await press('确认优惠', pay)
  // The discount is not answered yet, so the amount is uncertain and the scanned code must not be
  // charged.
  await scan(page, paymentCode)
  await notice('上一步还没有完成，请稍后再扫一次')
  // The reading of the order fails once after the discount. The new amount, 12.80 less 2, is shown
  // all the same, along with a button to load again.
  demo.platform.troubles.push({ path: 'order/order', times: 1, code: 50000 })
  answer()
  await expect(due).toContainText('10.80')
  await expect(pay.getByRole('button', { name: '重新加载' })).toBeVisible()
  orderMore(demo, lastOrder())
  // The page still shows 10.80 while the guests have added 12.80. The scan asks for the price
  // again, finds 23.60 and takes no money.
  await scan(page, paymentCode)
  await notice('应收金额已变为￥23.60，请核对后再收款')
  expect(lastOrder().pay_at).toBe(0)
  // He looks at it.
  await page.waitForTimeout(1000)
  // The same code is accepted now, because the amount has been on show for a second and has not
  // changed since.
  await scan(page, paymentCode)
  await expect(pay).toBeHidden()
  expect(lastOrder()).toMatchObject({ status: 3, pay_price: 23.6 })
})
