/*
 * Plays a whole visit to a restaurant at the merchant's counter, with the second screen open
 * beside it in the same browser context. A member with enough balance is looked up in the demo's
 * records first. The steps then run in a fixed order on table B01: queue, seating, order, payment
 * from the balance, and at last the bill and the order list. The amount of 21.80 runs through them
 * and is compared on the counter, the second screen, the table and in the back office.
 */
import { expect, test } from '../fixtures'
import { counterOf } from '../instore/counter'
import { scan } from '../instore/scan'
import { button, menu, row } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { followMenu, enter, visit } from './people'

test('a guest queues, is seated, orders and pays as a member; the table is cleared', async ({
  open,
  demo,
  context,
}) => {
  const { records } = demo.platform
  // The first membership that fits is taken. Its balance must exceed 30 to cover the bill of
  // 21.80, and its member needs a code, because the table is opened by scanning it. Without such a
  // row the next line throws.
  const wallet = records.memberships.rows.find(
    ({ merchant_id, status, balance, user_id }) =>
      merchant_id === 1 && status === 1 && balance > 30 && records.members.get(user_id).code,
  )!
  const member = records.members.get(wallet.user_id)
  // Worked out before anything is paid. Rounding to cents removes floating point remainders, and
  // Number drops a trailing zero: a balance of 50 leaves 28.2, which is the text looked for in the
  // bill at the end.
  const left = Number((wallet.balance - 21.8).toFixed(2))

  // Needed by openDisplay, which reads the copied link back from the clipboard.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const page = await open('/dashboard', { as: 'merchant', saved: { merchant: { lodopBaseURL: 'localhost:9' } } })
  const counter = counterOf(page, demo)
  const table = page.getByRole('button', { name: /B01/ })

  /** Opens a display by the link that the shop's settings hand out. */
  async function openDisplay(name: string, path: string) {
    await page.getByRole('button', { name }).first().click()
    const copied = () => page.evaluate(() => navigator.clipboard.readText())
    // Polled because the click may return before the link is copied, and the clipboard may still
    // hold an older text.
    await expect.poll(copied).toContain(path)
    // Only the part from the # on is used. It is put behind the demo's own origin, so the host in
    // the copied link does not matter.
    const { hash } = new URL(await copied())
    const display = await context.newPage()
    await display.goto(`${demo.origin}/${hash}`)
    // The new tab has taken the front. The steps go on in the counter's page, and a browser lets a
    // page read the clipboard only while it has the focus.
    await page.bringToFront()
    return display
  }

  await enter(page, '老街牛肉面（总店）')
  await button(page, '进入主店').click()
  await menu(page, '模块菜单').getByRole('link', { name: '店内' }).click()
  await followMenu(page, '店内菜单', '店内设置')
  await page.getByRole('tab', { name: '店内入口' }).click()
  const screen = await openDisplay('收银副屏', 'secondaryScreen')
  await expect(screen.getByText('当前还未点单哦~')).toBeVisible()

  await test.step('the guest takes a number and is called', async () => {
    await followMenu(page, '店内菜单', '叫号')
    await button(page, '桌台模式').click()
    // Matched by the beginning of its name, because calling a number changes the name to 大桌001 and
    // the same locator must still find it.
    const queue = page.getByRole('article', { name: /^大桌/ })
    await button(queue, '取号').click()
    await expect(queue).toContainText('等待中 1')
    // The next click follows closely on the one that took the number, so the guard against quick
    // second clicks has to run out first.
    await outwaitClickGuard(page)
    await button(queue, '下一位').click()
    await expect(queue).toHaveAccessibleName('大桌001')
    await expect(queue).toContainText('暂无排队')
  })

  await test.step('the table is opened for the member', async () => {
    await followMenu(page, '店内菜单', '桌台')
    await table.click()
    const opening = page.getByRole('dialog', { name: /开台/ })
    await button(opening, '6').click()
    await scan(page, member.code!)
    // A member without a real name is shown by the user name.
    await expect(opening).toContainText(member.real_name || member.user_name)
    await button(opening, '开台').click()
    await expect(counter.cart).toContainText('B01')
  })

  await test.step('the order shows on the second screen and on the table', async () => {
    await counter.cart.getByText('下单后立即结算').click()
    await counter.add('酱香鸭脖', '溏心卤蛋', '冰镇酸梅汤')
    await expect(screen.getByText('本次加购')).toContainText('21.80')
    await counter.press('下单')
    await expect(counter.ordered).toContainText('酱香鸭脖')
    await expect(screen.getByText('订单金额')).toContainText('21.80')
    await followMenu(page, '店内菜单', '桌台')
    await expect(table).toContainText('21.8')
  })
  // Read while this order is still the last one. The number finds its bill and its entry in the
  // order list after the table has been cleared.
  const { order_number } = counter.lastOrder()

  await test.step('the member pays from the balance, which frees the table', async () => {
    await table.click()
    await button(page, '加菜 / 结账').click()
    // Table and order are read apart, and both are needed.
    await expect(counter.cart).toContainText('B01')
    await expect(counter.ordered).toBeVisible()
    await counter.press('结算')
    await expect(counter.due).toContainText('21.80')
    await expect(screen.getByRole('region', { name: '支付信息' })).toContainText(member.user_name)
    await expect(screen.getByRole('region', { name: '支付信息' })).toContainText(/应付\s*￥21.80/)
    // The test never ticks this box. It has to be ticked by default, and the table is expected to
    // be free again after the payment without another click.
    await expect(counter.pay.getByRole('checkbox', { name: '结算后清台' })).toBeChecked()
    await counter.press('余额支付', counter.pay)
    await expect(table).toContainText('空闲中')
    await expect(screen.getByText('当前还未点单哦~')).toBeVisible()
  })

  await test.step("the order and the member's bill tell the same amount", async () => {
    await menu(page, '店内菜单').getByRole('link', { name: '返回后台' }).click()
    await visit(page, '会员', '会员账单')
    // The bill shows the payment as a negative amount and, in the same row, the balance that
    // remains.
    await expect(row(page, order_number)).toContainText('-21.8')
    await expect(row(page, order_number)).toContainText(String(left))
    await visit(page, '订单', '订单列表')
    await expect(page.getByRole('article', { name: order_number })).toContainText('已完成')
    await expect(page.getByRole('article', { name: order_number })).toContainText('21.8')
  })
})
