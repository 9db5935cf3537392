/*
 * Plays one working day of a shop on two pages, the kitchen's and the till's, over the same demo
 * records, and then compares what the till, the statistics, the ledger and the wallet say about
 * it. The steps build on one another and have to run in this order: the sales and the refund of
 * the earlier ones add up to the sums that the last one expects. Orders are followed through their
 * live records, while money is read from the pages as a shopkeeper would see it.
 */
import { tell } from '../../demo/domains/orders/orderStates'
import { cut } from '../connection'
import { bodyRows } from '../finance/financePage'
import { expect } from '../fixtures'
import { counterOf, tableWhere } from '../instore/counter'
import { orderMore } from '../instore/phoneGuest'
import { button, confirm, menu, notice, row } from '../page'
import { narrow, placeOrder, test } from '../printing/fixtures'
import { outwaitClickGuard } from '../twoClicks'
import { followMenu, passNight, visit } from './people'

/** 63 was paid before the rush; then 4.50 and 15.80 at the counter, and 82.50 at the table. */
const taken = '165.80'
/**
 * One 现磨豆浆, the dish sent back from the table; the same dish is sold alone at the counter for this
 * price.
 */
const refunded = '4.50'
/** The cash lies in the till. The wallet pays a commission of 1% on the 78 that are left of the table's 82.50. */
const tableIncome = '-0.78'

test("after a shop's rush its till, its statistics and its ledger tell the same", async ({
  demo,
  service,
  openShop,
  context,
}) => {
  const { platform } = demo
  const { records } = platform
  // The clock is installed before the shop's pages open, so that their timers run on it from the
  // start.
  await context.clock.install()
  const kitchen = await openShop([narrow])
  const page = await openShop([narrow], await context.newPage())
  const till = counterOf(page, demo)
  const card = ({ order_number }: { order_number: string }) => kitchen.getByRole('article', { name: order_number })
  const tab = (name: string) => kitchen.getByRole('tab', { name })
  // Reads the live records again at each poll until all given orders have status 3. Given no
  // orders it passes at once.
  const areAccepted = (...orders: { status: number }[]) =>
    expect.poll(() => orders.map(({ status }) => status)).toEqual(orders.map(() => 3))
  // Checks the sum due before paying and waits until the pay dialog is gone, so that the next sale
  // can't run into this one.
  async function takeCash(amount: string) {
    await expect(till.due).toContainText(amount)
    await till.press('现金收款', till.pay)
    await expect(till.pay).toBeHidden()
  }
  await visit(kitchen, '订单', '订单处理')
  await menu(page, '模块菜单').getByRole('link', { name: '店内' }).click()

  await test.step('five orders come while the cook points at a button, and one of them finds the printer off', async () => {
    await tab('待出餐').click()
    const first = kitchen.getByRole('article').first()
    // The pointer stays on this button while orders come in. Should the list move beneath it, the
    // press below would hit another order than `cooked`.
    await button(first, '出餐').hover()
    const label = (await first.getAttribute('aria-label'))!
    const cooked = records.orders.rows.find(({ order_number }) => label.endsWith(order_number))!
    const before = [placeOrder(platform), placeOrder(platform, { types: 2 })]
    await areAccepted(...before)
    // `splice` puts the switched-off printer in the first one's place and hands back the one
    // removed, which goes in again once the notice has been seen.
    const [printer] = service.printers.splice(0, 1, '已关机')
    const unprinted = placeOrder(platform)
    await expect(notice(kitchen, '请手动确认订单')).toBeVisible()
    service.printers.splice(0, 1, printer!)
    const after = [placeOrder(platform), placeOrder(platform)]
    await areAccepted(...after)
    // A bare press at the pointer's place. A locator's click would first look up where the button
    // is now and so hide a shift of the list.
    await kitchen.mouse.down()
    await kitchen.mouse.up()
    await expect.poll(() => cooked.status).toBe(5)
    // The new cards are expected only after the pointer has left the list.
    await kitchen.mouse.move(0, 0)
    for (const order of [...before, ...after]) await expect(card(order)).toBeVisible()

    // The printer is looked for by itself.
    await areAccepted(unprinted)
    await tab('待接单').click()
    await expect(card(unprinted)).toBeHidden()
    await expect(tab('待出餐')).toContainText('7')
    // One job for each of the five orders: the one that met the switched-off printer is printed
    // later, and none is printed twice.
    expect(service.jobs).toHaveLength(5)
  })

  await test.step('a guest looks for the purse, while the next one pays and the connection is down for ten seconds', async () => {
    await followMenu(page, '店内菜单', '收银')
    await till.cart.getByText('店内').click()
    await till.add('酱香鸭脖', '溏心卤蛋')
    await till.press('挂单')
    // `cut` hands back what the callback returns, here the two orders placed during the outage.
    // The sale for 4.50 also runs inside it, so ordering and paying at the till must work while
    // the connection is down.
    const missed = await cut(platform, [kitchen, page], 10, async () => {
      await till.cart.getByText('店内').click()
      await till.add('现磨豆浆')
      await till.press('下单')
      await takeCash('4.50')
      return [placeOrder(platform), placeOrder(platform, { types: 2 })]
    })
    await areAccepted(...missed)
    await till.press('取单(1)')
    await till.press('取单', till.dialog('挂单列表').getByRole('row', { name: /酱香鸭脖/ }))
    // The parked cart comes back with its own two dishes; the 现磨豆浆 sold in between hasn't got into
    // it.
    await expect(till.lines).toHaveCount(2)
    await till.press('下单')
    await takeCash('15.80')
  })

  const table = tableWhere(demo, (one) => one.order_id && one.order_mode === 1 && one.order_status === 1)
  const free = tableWhere(demo, ({ table_status }) => table_status === 1)
  // Looked up before the guests move, so that later steps hold on to the order and not to the
  // table where it began.
  const order = records.orders.get(table.order_id)

  await test.step('guests order more by phone, move to another table and pay', async () => {
    const waiter = counterOf(kitchen, demo)
    await menu(kitchen, '模块菜单').getByRole('link', { name: '店内' }).click()
    // Both pages open the same table, so the till still shows the old one when the waiter moves
    // the guests.
    for (const { page: shown, ordered } of [till, waiter]) {
      await followMenu(shown, '店内菜单', '桌台')
      await shown.getByRole('button', { name: new RegExp(table.title) }).click()
      await button(shown, '加菜 / 结账').click()
      await expect(ordered).toBeVisible()
    }
    // This dish is in the till's cart but not sent yet when the order grows and moves elsewhere.
    await till.add('现磨豆浆')
    orderMore(demo, order)
    tell(platform, 'order', order)
    await waiter.tool('换桌')
    await waiter.press(new RegExp(`^${free.title}`), waiter.dialog('换桌'))
    await expect(waiter.cart).toContainText(free.title)

    // The first press only brings the news of the move and keeps the unsent dish as the single
    // line; the second press sends it.
    await till.press('下单')
    await till.notice(`客人已换到 ${free.title}`)
    await expect(till.lines).toHaveText(/现磨豆浆/)
    await outwaitClickGuard(page)
    await till.press('下单')
    await takeCash('82.50')
    await expect(page.getByRole('button', { name: new RegExp(free.title) })).toContainText('空闲中')
  })

  await test.step('one of their dishes goes back', async () => {
    await menu(kitchen, '店内菜单').getByRole('link', { name: '返回后台' }).click()
    await visit(kitchen, '订单', '订单列表')
    await kitchen.getByPlaceholder('请输入日单号').fill(order.type_number)
    await button(kitchen, '查找').click()
    await button(card(order), '查看详细').click()
    const detail = kitchen.getByRole('dialog', { name: '订单详细' })
    await detail.getByRole('row', { name: '现磨豆浆' }).locator('label').click()
    await button(detail, '退所选商品').click()
    await confirm(kitchen)
    await expect(notice(kitchen, '退商品成功')).toBeVisible()
    await detail.getByRole('button', { name: /^关闭/ }).first().click()
    await expect(detail).toBeHidden()
  })

  await test.step('the next morning all figures agree', async () => {
    // Takes the number behind the sign, so "￥12.30" gives 12.3. A text that is no plain number
    // gives NaN, which fails the comparison with zero below.
    const balance = async () => {
      await visit(kitchen, '财务', '我的钱包')
      const text = await kitchen.getByRole('article', { name: '余额', exact: true }).getByText(/^￥/).textContent()
      return Number(text!.slice(1))
    }
    // Has to be read before the night passes, as the settlement is measured as the difference from
    // it.
    const before = await balance()
    passNight(demo, 1)

    await followMenu(page, '店内菜单', '收银')
    await followMenu(page, '店内菜单', '桌台')
    // The refund stands beside the takings and isn't taken off them: 165.80 is shown, not 161.30.
    await expect(page.getByText(`已支付 ${taken}`)).toBeVisible()
    await expect(page.getByText(`部分退款 ${refunded}`)).toBeVisible()

    await visit(kitchen, '财务', '营业统计')
    await kitchen.getByRole('radiogroup', { name: '订单类型' }).getByText('店内').click()
    await expect(bodyRows(kitchen).first()).toContainText(`￥${taken}`)
    await visit(kitchen, '财务', '账户明细')
    await kitchen.getByPlaceholder('请输入订单号查询').fill(order.order_number)
    await button(kitchen, '查找').click()
    await expect(row(kitchen, order.order_number)).toContainText(tableIncome)

    // The tab shows what it had until it has read again.
    let booked = 0
    await expect(async () => {
      // Each try visits the wallet again, until the balance has risen.
      booked = (await balance()) - before
      expect(booked).toBeGreaterThan(0)
    }).toPass()
    await visit(kitchen, '财务', '财务统计')
    // The column is found by its heading, and its index then picks the cell in the first row.
    const titles = await kitchen.getByRole('columnheader').allTextContents()
    const settled = titles.findIndex((title) => title.trim() === '已结算')
    await bodyRows(kitchen).first().locator('td').nth(settled).locator('.has-parts').hover()
    await expect(kitchen.getByText('余额结算').filter({ visible: true })).toContainText(`￥${booked.toFixed(2)}`)
  })
})
