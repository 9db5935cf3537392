/*
 * Covers the delivery orders in the platform's lists, in a shop and in boxes: rewarding,
 * dispatching, handing over, exporting and the list's reading by itself. The tests act on the page
 * and compare the requests gathered by `watchSent` with the live demo records. Some change those
 * records behind an open page, so that it works from outdated data. After choosing a filter they
 * wait for its rows, because the old list stays clickable until the new one arrives.
 */
import { chooseOption, expect, test } from '../fixtures'
import { button, drawer, notice, row } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'
import { tick, watchSent } from './helpers'

const address = '/takeout/delivery/order/list'
const orderList = 'delivery/orderList'

test('a batch reward that failed in part pays nobody twice', async ({ open, page, demo }) => {
  const sent = watchSent(page, 'delivery/orderAwardList')
  const { deliveryOrders } = demo.platform.records
  // Reversed to follow the order of the rows on the page, so that the first two with a rider are
  // the two ticked below. It is worked out anew at each call.
  const completed = () => deliveryOrders.rows.filter((one) => one.status === 6).reverse()
  // The fourth completed order loses its rider and still lies on the first page of ten.
  completed()[3]!.deliverer_id = 0
  await open(address, { as: 'admin' })
  await chooseOption(page, '配送状态', '已完成')
  await button(page, '查找').click()
  await expect(row(page, '已完成')).toHaveCount(10)
  const awardable = row(page, '奖惩骑手')
  await tick(awardable.nth(0))
  await tick(awardable.nth(1))
  // One that nobody carries.
  await tick(row(page, '已完成').filter({ hasNotText: '奖惩骑手' }).first())
  const [first, second] = completed().filter(({ deliverer_id }) => deliverer_id)
  // Written after the page has loaded: the order still looks open to a reward there, and the back
  // end refuses it. Hence one success and one failure.
  second!.award = { balance: 1, types: 1, remark: '别处已奖励' }

  await button(page, '批量奖惩').click()
  const form = drawer(page, '奖惩骑手')
  await expect(form).toContainText('另有 1 单没有配送员')
  await form.getByLabel('每单金额').fill('0')
  await expect(button(form, '确认')).toBeDisabled()
  await form.getByLabel('每单金额').fill('3')
  await button(form, '确认').click()
  await expect(page.getByText('请输入奖惩理由')).toBeVisible()
  await form.getByLabel('奖惩理由').fill('雨天补贴')
  await button(form, '确认').click()
  await expect(page.getByText('成功1条，失败1条')).toBeVisible()
  await expect(form).toContainText('该订单已奖惩')

  // With the other reward gone, the repetition can succeed.
  second!.award = undefined
  await outwaitClickGuard(page)
  await button(form, '确认').click()
  await expect(form).toBeHidden()
  // The repetition carries the failed order alone, so the first rider isn't paid again. The order
  // without a rider is in neither request.
  expect(sent.map(({ ids }) => ids)).toEqual([[first!.id, second!.id], [second!.id]])
  await expect(button(awardable.nth(1), '奖惩骑手')).toBeDisabled()

  // What has been answered isn't asked about.
  await tick(awardable.nth(0))
  await button(page, '批量奖惩').click()
  await form.getByLabel('每单金额').fill('3')
  await form.getByLabel('奖惩理由').fill('雨天补贴')
  await outwaitClickGuard(page)
  await button(form, '确认').click()
  await expect(form).toContainText('该订单已奖惩')
  await outwaitClickGuard(page)
  await button(form, '取消').click()
  await expect(form).toBeHidden()
})

test('a waiting order is sent to a rider, and its map and detail open', async ({ open, demo }) => {
  const page = await open(address, { as: 'admin' })
  await chooseOption(page, '配送状态', '配送中')
  await button(page, '查找').click()
  // The filter has taken effect once no waiting row is left.
  await expect(row(page, '待接单')).toHaveCount(0)
  await button(page, '定位信息').first().click()
  await button(page, '订单详细').click()
  await expect(drawer(page, '订单详细')).toContainText('配送员收益')

  const waiting = () => demo.platform.records.deliveryOrders.rows.filter(({ status }) => status === 1).length
  const before = waiting()
  // The reload drops the filter, which brings the waiting orders back into the list.
  await page.reload()
  await row(page, '待接单').filter({ hasText: '平台配送' }).getByRole('button', { name: '发单' }).first().click()
  await button(row(drawer(page, '发单'), '在线').first(), '选择').click()
  await button(page, '确认发单').click()
  await button(page, '确定').click()
  await expect(drawer(page, '发单')).toBeHidden()
  // Counted anew from the records; exactly one order has left the waiting ones.
  expect(waiting()).toBe(before - 1)
})

test('an order on its way is handed to another rider', async ({ open, page, demo }) => {
  const { deliverers, deliveryOrders } = demo.platform.records
  // Riders are listed by their distance, which changes: the last one may be resting, or be the order's own.
  const idle = deliverers.rows.find(
    ({ id, cid, is_rest }) =>
      cid && is_rest === 2 && !deliveryOrders.rows.some((one) => one.deliverer_id === id && one.status <= 4),
  )!
  const sent = watchSent(page, 'delivery/transferOrder')
  await open(address, { as: 'admin' })
  await chooseOption(page, '配送状态', '配送中')
  await button(page, '查找').click()
  await expect(row(page, '待接单')).toHaveCount(0)
  // Takes the first order whose button can be pressed, as some in this list can't be handed over.
  await page.getByRole('button', { name: '转单', disabled: false }).first().click()
  const form = drawer(page, '转单')
  await form.getByLabel('后配送员收益').fill('2.5')
  await form.getByPlaceholder('请输入配送员姓名').fill(idle.names)
  await page.keyboard.press('Enter')
  // The mobile number picks the rider's row among the results for the name.
  await button(row(form, idle.mobile), '选择').click()
  await button(form, '确认转单').click()
  // Does the pressing of 确定 itself and expects a single transfer to come of it, also with a slow
  // answer.
  await expectOneAction(demo, button(page, '确定'), ['delivery/transferOrder'], 'slow')
  await expect(form).toBeHidden()
  expect(sent).toMatchObject([{ price: 2.5, before_price: 0, deliverer_id: idle.id }])
  // Which order was handed over is known only from the request, so its id leads to the record.
  expect(deliveryOrders.get(sent[0]!.id)).toMatchObject({ deliverer_id: idle.id })
})

test('an order that waits at Sorvina is sent on through its teams', async ({ open, page, demo }) => {
  const sent = watchSent(page, 'delivery/qxBillingOrder')
  await open('/sv/order/delivery', { as: 'admin' })
  await chooseOption(page, '配送状态', '第三方团队待接单')
  await button(page, '查找').click()
  await expect(row(page, '待取货')).toHaveCount(0)
  // The record behind the one listed order is found by its team order number, which begins with Q.
  const { id, order_id } = demo.platform.records.deliveryOrders.rows.find((one) => one.team_order_id?.startsWith('Q'))!
  const { order_number } = demo.platform.records.orders.get(order_id)
  await button(page, 'Sorvina发单').click()
  const form = drawer(page, '发单')
  await expect(row(form, '￥').first()).toBeVisible()
  // The platform's own riders aren't offered here, which agrees with `is_platform: 0` in the
  // request.
  await expect(row(form, '平台配送')).toHaveCount(0)
  await tick(row(form, '￥').first())
  await button(form, '确认发单').click()
  await button(page, '确定').click()
  await expect(form).toBeHidden()
  expect(sent).toMatchObject([{ id, order_number, is_platform: 0, team_ids: [expect.any(Number)] }])
})

test('late orders are exported by a count and pages of 70, with the filters as chosen', async ({ open, page }) => {
  const sent = watchSent(page, orderList)
  await open('/sv/order/deliveryOverTimeOrder', { as: 'admin' })
  await expect(row(page, '分钟').first()).toContainText('超时')
  await chooseOption(page, '配送状态', '已完成')
  // Awaited before the click, or a quick download could be missed.
  const download = page.waitForEvent('download')
  await button(page, '导出').click()
  expect((await download).suggestedFilename()).toMatch(/^配送订单\w+\.xlsx$/)
  // The requests in the order they go out: the list on opening, the list after the filter, the
  // count with a limit of 1 and the first page with a limit of 70.
  const [listed, followed, count, firstPage] = sent
  // The dates come from the first request, so the export must cover the same period as the list
  // did on opening.
  const same = { is_time_out: '1', status: '6', start_at: listed!.start_at, end_at: listed!.end_at, page: '1' }
  expect([followed, count, firstPage]).toMatchObject([
    { ...same, limit: '10' },
    { ...same, limit: '1' },
    { ...same, limit: '70' },
  ])
})

test('in a shop the list shows its own orders and nothing that dispatches', async ({ open, page }) => {
  const sent = watchSent(page, orderList)
  await open('/business/order/delivery?mid=1', { as: 'merchant' })
  // Waits for an order to be shown; in a list that is still empty the absence of the buttons would
  // prove nothing.
  await expect(button(page, '查看详细').first()).toBeVisible()
  await expect(page.getByRole('button', { name: /^(发单|转单|奖惩骑手)$/ })).toHaveCount(0)
  expect(sent.at(-1)).toMatchObject({ merchant_id: '1' })
})

test('orders chosen over several tabs go into a box and out again', async ({ open, demo }) => {
  const page = await open('/takeout/delivery/order/boxList', { as: 'admin' })
  await button(page, '添加').click()
  await drawer(page, '添加箱子').getByLabel('名称').fill('早餐箱')
  await button(drawer(page, '添加箱子'), '确认').click()
  const box = row(page, '早餐箱')
  await button(box, '未绑定').click()
  await button(drawer(page, '绑定配送员'), '选择').first().click()
  await button(drawer(page, '绑定配送员'), '确认').click()
  await expect(button(box, '解绑')).toBeVisible()

  await button(box, '订单').click()
  // Orders also come while the box is open.
  for (const order of demo.platform.records.deliveryOrders.rows) order.created_at = Math.floor(Date.now() / 1000) + 1
  await button(page, '添加订单').click()
  const picker = drawer(page, '选择配送订单')
  await button(picker, '确认添加').click()
  await expect(page.getByText('请选择配送订单')).toBeVisible()
  await button(picker, '选择').first().click()
  await picker.getByRole('tab', { name: '配送中' }).click()
  // No order of this tab is chosen yet, while the choice made in the first tab is kept: the button
  // below counts 2.
  await expect(button(picker, '已选择')).toHaveCount(0)
  await button(picker, '选择').first().click()
  await outwaitClickGuard(page)
  await button(picker, '确认添加 (2)').click()

  const contents = drawer(page, '订单列表')
  await expect(button(contents, '移除订单')).toHaveCount(2)
  // Of the two orders this is the one from the second tab; one is left in the box after its
  // removal.
  await tick(row(contents, '配送中'))
  await button(contents, '移出所选').click()
  await expect(button(contents, '移除订单')).toHaveCount(1)
  await contents.getByRole('button', { name: '关闭' }).click()
  await expect(box.getByRole('cell').nth(3)).toHaveText('1')

  // Another box has nothing to do with what was searched in this one.
  await outwaitClickGuard(page)
  await button(box, '订单').click()
  await contents.getByPlaceholder('请输入订单号').fill('12345')
  await contents.getByRole('button', { name: '关闭' }).click()
  await expect(contents).toBeHidden()
  // Opens the last box in the list, whose search field must be empty although 12345 was typed for
  // the first.
  await button(page.locator('tbody tr').last(), '订单').click()
  await expect(contents.getByPlaceholder('请输入订单号')).toHaveValue('')
})

test('a list that lies open follows its orders, but not under the hands of somebody who ticks them', async ({
  open,
  page,
  demo,
}) => {
  // Installed before the page opens, so that the list's timer can be run forward by hand.
  await page.clock.install()
  await open(address, { as: 'admin' })
  const { deliveryOrders, orders } = demo.platform.records
  const order = orders.get(deliveryOrders.rows.filter((one) => one.status === 1).at(-1)!.order_id)
  const shown = row(page, order.order_number)
  await tick(shown)
  // Due ten minutes ago: the row would say 超时 as soon as the list was read again.
  order.scheduled_time = Math.floor(Date.now() / 1000) - 600
  // The pointer is taken off the list, so the tick is what holds back the reading.
  await page.mouse.move(0, 0)
  const asked = watchSent(page, orderList)
  // Just over the 30 seconds after which the list reads by itself. No request may go out while a
  // row is ticked.
  await page.clock.runFor(31_000)
  expect(asked).toEqual([])
  // Without a tick the same wait leads to a reading, and the delay shows.
  await button(page, '取消选择').click()
  await page.mouse.move(0, 0)
  await page.clock.runFor(31_000)
  await expect(shown).toContainText('超时')
})

test('while the back end is down, a list that reads by itself says so once, and each time that somebody asks', async ({
  open,
  page,
  demo,
}) => {
  await page.clock.install()
  await open(address, { as: 'admin' })
  await expect(page.locator('tbody tr').first()).toBeVisible()
  await page.mouse.move(0, 0)
  // Each reading of the list fails from here on.
  demo.platform.troubles.push({ path: orderList, times: Infinity, status: 502, msg: '正在维护' })
  const told = notice(page, '正在维护')
  // Runs the clock to the next reading. The wait for the answer is set up first so that it can't
  // be missed, and the last second lets the page deal with it.
  const readItself = async () => {
    const answered = page.waitForResponse((response) => response.url().includes(orderList))
    await page.clock.runFor(30_000)
    await answered
    await page.clock.runFor(1000)
  }
  await readItself()
  await expect(told).toBeVisible()
  // Time for the first notice to disappear, so that a second one would be noticed.
  await page.clock.runFor(5000)
  await expect(told).toHaveCount(0)

  // The second failure in a row leaves a line about the older data and raises no new notice.
  await readItself()
  await expect(page.getByText('以下为之前的数据')).toBeVisible()
  await expect(told).toHaveCount(0)
  // Somebody asks by hand, so the notice comes again although the trouble is already known.
  await button(page, '查找').click()
  await expect(told).toBeVisible()
})
