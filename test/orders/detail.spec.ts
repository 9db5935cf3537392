/*
 * Drives the order detail page, and the drawer of the order list, as shop, agent and
 * administrator. A test picks a seeded row with `find`, opens it, acts on the page and compares
 * what is shown, what `heard` has recorded and the row itself. The rows are the platform's live
 * objects: writing to one plays a change from another window, and reading one shows what a request
 * has done. Failures and delays are pushed to `troubles` ahead of the requests they are meant for,
 * and `heard` has to be called before the click whose request it should record.
 */
import type { Locator, Page } from '@playwright/test'
import type { Fields } from '../../demo/kit'
import { expect, goTo, test } from '../fixtures'
import { confirm, notice } from '../page'
import { outwaitClickGuard } from '../twoClicks'

/**
 * For an overloaded function `Parameters` takes the last signature, here title, details and body.
 * Index 2 is therefore the body, and its first parameter holds the fixtures.
 */
type Demo = Parameters<Parameters<typeof test>[2]>[0]['demo']
type OrderRow = Demo['platform']['records']['orders']['rows'][number]

const find = (demo: Demo, fits: (order: OrderRow) => boolean) => {
  // `reverse` works in place, so it gets a copy and the platform's rows keep their order. The
  // search runs from the end: if rows 3 and 7 fit, row 7 is taken.
  const order = [...demo.platform.records.orders.rows].reverse().find(fits)
  // A missing row fails here with a clear message instead of as an undefined value later in the
  // test.
  if (!order) throw new Error('the town has no such order')
  return order
}
/**
 * This is the address for administrators and agents. Shops open `/business/order/detail`, so their
 * tests write it out.
 */
const addressOf = ({ id }: { id: number }) => `/takeout/order/detail?order_id=${id}`
const head = (page: Page): Locator => page.locator('.order-head')
/** Counts the requests that reach a path. */
function heard(page: Page, path: string) {
  // The array is returned at once and fills as requests go out. An empty list proves something
  // only after the test has waited for a sign that the action is over.
  const sent: Fields[] = []
  page.on('request', (request) => {
    const url = new URL(request.url())
    // Query and body are merged, and the body wins where both have a key. Query values are strings
    // while a JSON body keeps its numbers, which is why some expectations use `String(order.id)`
    // and others `order.id`.
    if (url.pathname.endsWith(path))
      sent.push({ ...Object.fromEntries(url.searchParams), ...(request.postDataJSON() as Fields | null) })
  })
  return sent
}

test('an order goes from the shop to its customer, step by step', async ({ demo, open }) => {
  const order = find(demo, (one) => one.status === 2 && one.types === 2)
  const page = await open(`/business/order/detail?order_id=${order.id}&mid=${order.merchant_id}`, { as: 'merchant' })
  await head(page).getByRole('button', { name: '确认接单' }).click()
  await expect(head(page)).toContainText('待出餐')
  // The next button appears where the last one was pressed, and a click that follows too soon is
  // taken for a leftover of the first. The test waits until clicks count again.
  await outwaitClickGuard(page)
  // Without `exact` the name would also match buttons that merely contain these characters.
  await head(page).getByRole('button', { name: '出餐', exact: true }).click()
  await expect(notice(page, '出餐成功')).toBeVisible()
  await head(page).getByRole('button', { name: '取餐', exact: true }).click()
  await confirm(page)
  await expect(notice(page, '已取餐')).toBeVisible()
  await expect(head(page)).toContainText('已完成')
  await expect(page.getByRole('region', { name: '订单日志' })).toContainText('商家已接单')
})

test('an order that another window took meanwhile is no longer offered when its tab is shown again', async ({
  demo,
  open,
}) => {
  const order = find(demo, (one) => one.status === 2 && one.types === 2)
  const { merchant_id } = order
  const page = await open(`/business/order/detail?order_id=${order.id}&mid=${merchant_id}`, {
    as: 'merchant',
    saved: { merchant: { merchantId: merchant_id } },
  })
  await expect(head(page).getByRole('button', { name: '确认接单' })).toBeVisible()
  await goTo(page, `/business/order/list?mid=${merchant_id}`)
  // No event is pushed with this change, so the page has to read the order again when the browser
  // goes back to it.
  order.status = 3
  await page.goBack()
  await expect(head(page)).toBeVisible()
  await expect(head(page).getByRole('button', { name: '确认接单' })).toBeHidden()
})

test('a click that was meant for the step before another window took it does not take the next one', async ({
  demo,
  open,
}) => {
  const order = find(demo, (one) => one.status === 2 && one.types === 2)
  const page = await open(`/business/order/detail?order_id=${order.id}&mid=${order.merchant_id}`, { as: 'merchant' })
  await expect(head(page).getByRole('button', { name: '确认接单' })).toBeVisible()
  const finished = heard(page, '/order/merchantFinish')
  // The page still offers the acceptance. Its next reading will replace that button by the one for
  // the following step.
  order.status = 3
  // This runs inside the page because the click must hit the new button the moment it appears,
  // sooner than a click sent from the test could arrive.
  await head(page).evaluate(
    (shown) =>
      new Promise<void>((done) => {
        // An observer's callback runs right after the change to the DOM, before the browser
        // handles further input. It is registered before the event below that sets off the
        // reading.
        new MutationObserver((_changes, observer) => {
          const next = [...shown.querySelectorAll('button')].find((one) => one.textContent.trim() === '出餐')
          if (!next) return
          // Later changes to the header must not send a second click.
          observer.disconnect()
          const { x, y } = next.getBoundingClientRect()
          // `detail: 1` marks a single mouse click, whereas a click by keyboard or script has 0.
          // The point lies inside the button: one at 100, 40 is clicked at 105, 45.
          next.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1, clientX: x + 5, clientY: y + 5 }))
          done()
        }).observe(shown, { childList: true, subtree: true, characterData: true })
        // The event makes the page believe that it was shown again, which prompts it to read the
        // order.
        document.dispatchEvent(new Event('visibilitychange'))
      }),
  )
  // The wait gives a wrongly accepted click time to send its request. After it, a deliberate click
  // on the same button has to work.
  await outwaitClickGuard(page)
  expect(finished).toEqual([])
  await head(page).getByRole('button', { name: '出餐', exact: true }).click()
  await expect(notice(page, '出餐成功')).toBeVisible()
})

test('cancelling tells its cost, wants a reason and happens once for two clicks', async ({ demo, open }) => {
  // The delivery of this order is under way, so the dialog has a cost to warn of. A row with a
  // refund already begun would not do.
  const order = find(
    demo,
    (one) => one.status === 4 && one.delivery_status === 4 && one.delivery_method === 1 && !one.refund_status,
  )
  const page = await open(addressOf(order), { as: 'admin' })
  await head(page).getByRole('button', { name: '取消/退款' }).click()
  const dialog = page.getByRole('dialog', { name: '取消订单' })
  await expect(dialog.getByRole('alert')).toContainText('取消配送将产生费用')
  // The first attempt has no reason filled in. It must end in a notice and leave the dialog open.
  await dialog.getByRole('button', { name: '取消订单' }).click()
  await expect(notice(page, '请输入退款说明')).toBeVisible()

  // Recording starts after the refused attempt, so the lists hold what the double click and its
  // aftermath send.
  const sent = heard(page, '/order/cancelOrder')
  const reads = heard(page, '/order/order')
  // The delay keeps the first request under way while the second click lands. A quick answer could
  // close the dialog and hide a missing guard against double clicks.
  demo.platform.troubles.push({ path: 'order/cancelOrder', delay: 400, times: 1 })
  await dialog.getByPlaceholder('请输入退款说明').fill('顾客改主意了')
  await dialog.getByRole('button', { name: '取消订单' }).dblclick()
  await expect(head(page)).toContainText('已取消(商家取消)')
  await expect(dialog).toBeHidden()
  // The whole list is compared, so a second cancellation would fail the test even with the same
  // content.
  expect(sent).toEqual([{ id: String(order.id), reason: '顾客改主意了', refund_source: '3' }])
  // As it stands before, and what has become of it. News that come later are read, too.
  expect([2, 3]).toContain(reads.length)
})

test('a refund is granted or refused with a reason', async ({ demo, open }) => {
  // The area of the order has to match the `areaId` with which the agent signs in below.
  const order = find(demo, (one) => one.refund_status === 1 && one.area_id === 1)
  const page = await open(addressOf(order), { as: 'agent', saved: { agent: { areaId: 1 } } })
  const refund = page.getByRole('region', { name: '退款' })
  await expect(head(page)).toContainText('退款待审核')
  await refund.getByRole('button', { name: '驳回' }).click()
  const dialog = page.getByRole('dialog', { name: '驳回退款' })
  // Region and dialog both have a button of this name, so it is looked up inside the dialog.
  // Without a reason it brings a notice, and the dialog stays.
  await dialog.getByRole('button', { name: '驳回' }).click()
  await expect(notice(page, '请输入退款驳回理由')).toBeVisible()
  await dialog.getByPlaceholder('请输入退款驳回理由').fill('餐品已送达')
  await dialog.getByRole('button', { name: '驳回' }).click()
  await expect(head(page)).toContainText('退款已驳回')
})

test('part of the goods goes back, in the quantity that was chosen', async ({ demo, open }) => {
  // A line of three pieces lets the test return two, which is neither the smallest quantity nor
  // the whole line.
  const order = find(demo, (one) => one.status === 3 && one.goods.some((line) => line.goods_count === 3 && !line.types))
  const line = order.goods.find((one) => one.goods_count === 3)!
  const page = await open(addressOf(order), { as: 'admin' })
  const sent = heard(page, '/order/partRefund')
  const goods = page.getByRole('region', { name: /^商品/ })
  await goods.getByRole('row', { name: line.title }).locator('label').click()
  await goods.getByRole('textbox', { name: `${line.title}的退款数量` }).fill('2')
  // A colleague has given something back meanwhile.
  const paid = order.pay_price
  // The page still holds the old price. With 30 paid the row now says 29, so the refund must stop
  // at a notice before anything is sent.
  order.pay_price = Number(paid) - 1
  await goods.getByRole('button', { name: '退所选商品' }).click()
  await confirm(page)
  await expect(notice(page, '可退金额已变为')).toBeVisible()
  expect(sent).toEqual([])
  // The price is restored and the page reloaded, so both agree again. The reload drops tick and
  // quantity, which are entered anew, while `sent` goes on recording.
  order.pay_price = paid
  await page.reload()
  await goods.getByRole('row', { name: line.title }).locator('label').click()
  await goods.getByRole('textbox', { name: `${line.title}的退款数量` }).fill('2')
  await goods.getByRole('button', { name: '退所选商品' }).click()
  const question = page.getByRole('tooltip')
  await expect(question).toContainText('退款 ￥')
  // The question is kept as text before it is confirmed, because the refunded amount to compare it
  // with exists only afterwards.
  const told = await question.textContent()
  await confirm(page)
  await expect(notice(page, '退商品成功')).toBeVisible()
  expect(sent).toEqual([{ id: order.id, goods: { [line.id]: 2 } }])
  // The amount in the question has to equal the one the platform booked, with two decimals: 12.5
  // is shown as 12.50.
  expect(told).toContain(`退款 ￥${order.counter!.refunded!.toFixed(2)}`)
  await expect(goods).toContainText('部分退款')
})

test('giving back the last dishes ends the order, and its question says so', async ({ demo, open }) => {
  const order = find(
    demo,
    (one) => one.status === 4 && one.delivery_status === 3 && one.delivery_method === 1 && !one.refund_status,
  )
  const page = await open(addressOf(order), { as: 'admin' })
  const goods = page.getByRole('region', { name: /^商品/ })
  // The click goes to the parent of the checkbox, the element around the input.
  await goods.getByRole('checkbox', { name: '全选商品' }).locator('..').click()
  await goods.getByRole('button', { name: '退所选商品' }).click()
  const question = page.getByRole('tooltip')
  await expect(question).toContainText('订单将取消')
  await expect(question).toContainText('召回配送员可能产生费用')
  const told = await question.textContent()
  // Price and question are both taken before the confirmation, so the comparison is not affected
  // by what the cancellation changes in the row.
  const paid = order.pay_price
  await confirm(page)
  await expect(head(page)).toContainText('已取消')
  expect(told).toContain(`退款 ￥${Number(paid).toFixed(2)}`)
})

test('an order that lies open follows its rider, and leaves what is being typed', async ({ demo, open, page }) => {
  // The clock is installed before `open` loads the page, so the timers of the page can be run
  // forward below.
  await page.clock.install()
  const order = find(demo, (one) => one.status === 4 && one.delivery_status === 3 && one.delivery_method === 1)
  const { deliverers, deliveryOrders } = demo.platform.records
  // An order can have several trips. The last one is the one under way.
  const trip = deliveryOrders.rows.filter(({ order_id }) => order_id === order.id).at(-1)!
  const other = deliverers.rows.find(({ id }) => id !== trip.deliverer_id)!
  await open(addressOf(order), { as: 'admin' })
  const trips = page.getByRole('region', { name: '配送订单' })
  await expect(trips).toContainText(deliverers.get(trip.deliverer_id).mobile)
  await page.getByRole('button', { name: '报备' }).click()
  const report = page.getByRole('dialog', { name: '订单报备' }).getByLabel('报备内容')
  await report.fill('电话无人')
  // Trip and order both name the rider and are changed together, or the platform's records would
  // contradict each other.
  trip.deliverer_id = order.deliverer_id = other.id
  await page.mouse.move(0, 0)
  // Timers due within 20 seconds fire without a real wait, and the page has to read the order
  // again among them.
  await page.clock.runFor(20_000)
  await expect(trips).toContainText(other.mobile)
  // The reading has redrawn the trips behind the dialog. Text and focus of the half-written report
  // must both survive that.
  await expect(report).toHaveValue('电话无人')
  await expect(report).toBeFocused()
})

test('who may not read the trips can cancel the delivery all the same', async ({ demo, open }) => {
  const order = find(
    demo,
    (one) => one.status === 4 && one.delivery_status === 2 && one.delivery_method === 1 && !one.refund_status,
  )
  // `Infinity` keeps the trips unreadable for the whole test, repeated readings included. The
  // cancellation has to manage with the order alone.
  demo.platform.troubles.push({ path: 'delivery/orderListById', times: Infinity, code: 40003 })
  const page = await open(addressOf(order), { as: 'admin' })
  await page.getByRole('button', { name: '取消配送' }).click()
  await confirm(page)
  await expect(head(page)).toContainText('配送取消')
})

test('receiver, times and reports are changed where they stand', async ({ demo, open }) => {
  const order = find(demo, (one) => one.status === 4 && one.types === 1 && one.goods.length > 0)
  const page = await open(addressOf(order), { as: 'admin' })
  await page.getByRole('button', { name: '修改收货信息' }).click()
  const receiver = page.getByRole('dialog', { name: '修改收货信息' })
  await receiver.getByLabel('手机号').fill('12345')
  await receiver.getByRole('button', { name: '保存' }).click()
  await expect(receiver).toContainText('手机号码格式错误')
  await receiver.getByLabel('手机号').fill('13800138000')
  // Changed in another window meanwhile.
  order.address = '江边路 8 号'
  // The dialog was filled before the address changed, so it still holds the old one. Saving the
  // number must not write that old address back.
  await receiver.getByRole('button', { name: '保存' }).click()
  await expect(page.getByRole('region', { name: '联系人' })).toContainText('13800138000')
  // The new number and the address from the other window have to stand side by side in the row.
  expect(order).toMatchObject({ mobile: '13800138000', address: '江边路 8 号' })
  await expect(page.getByRole('region', { name: '配送订单' })).toContainText('江边路 8 号')

  await page.getByRole('region', { name: '订单日志' }).getByRole('button', { name: '报备' }).click()
  const report = page.getByRole('dialog', { name: '订单报备' })
  await report.getByLabel('报备内容').fill('电话无人接听')
  await report.getByRole('button', { name: '提交' }).click()
  await expect(page.getByRole('region', { name: '订单日志' })).toContainText('电话无人接听')

  // `exact` is needed because the button for the receiver's details begins with the same word.
  await page.getByRole('button', { name: '修改', exact: true }).click()
  const times = page.getByRole('dialog', { name: '修改预计时间' })
  await times.getByRole('button', { name: '保存' }).click()
  await expect(notice(page, '预计送达时间/取餐时间不能为空')).toBeVisible()
  // The times are in seconds, so this is ten minutes before the scheduled one: 1,700,000,400 gives
  // 1,699,999,800. The reload brings it into the page.
  order.estimate_get_at = order.scheduled_time - 600
  await page.reload()
  await page.getByRole('button', { name: '修改', exact: true }).click()
  // A digit in the field shows that the stored time has arrived. Saving sooner could send an empty
  // one.
  await expect(times.getByPlaceholder('请选择取餐时间')).toHaveValue(/\d/)
  await times.getByRole('button', { name: '保存' }).click()
  await expect(notice(page, '修改成功')).toBeVisible()
  // Saving an untouched time must return the same second, with nothing lost between the number,
  // the field and the request.
  expect(order.estimate_get_at).toBe(order.scheduled_time - 600)
})

test('a shop sees neither the customers nor the shares that are not for it', async ({ demo, open }) => {
  const order = find(demo, (one) => one.status === 4 && one.merchant_id === 1 && one.deliverer_id > 0)
  // The settings are in place before the page opens, so its first reading already follows them.
  demo.platform.settings.set('config/merchantPermission:0', {
    hide_mobile_time_for_merchant: 1,
    hide_deliverer_mobile_time_for_merchant: 1,
  })
  const page = await open(`/business/order/detail?order_id=${order.id}`, {
    as: 'merchant',
    saved: { merchant: { merchantId: 1 } },
  })
  const log = page.getByRole('region', { name: '订单日志' })
  await expect(log).toContainText(/操作人：\s*已隐藏/)
  // The rider's details stand in a tooltip that appears on hovering, so the pointer has to rest on
  // the name first.
  await log
    .getByText(/^配送员 /)
    .first()
    .hover()
  await expect(page.getByRole('tooltip').filter({ hasText: '配送员信息' })).not.toContainText('电话')
  // The shop's own share is awaited first. Otherwise the missing agent's share could merely mean
  // that the region was not filled yet.
  await expect(page.getByRole('region', { name: '费用与结算' })).toContainText('商户收入')
  await expect(page.getByRole('region', { name: '费用与结算' })).not.toContainText('代理收入')
})

test('a failed reading can be repeated', async ({ demo, open }) => {
  const order = find(demo, (one) => one.status === 3)
  // With `times: 1` the first reading fails and the one behind the reload button gets through.
  demo.platform.troubles.push({ path: 'order/order', status: 500, times: 1 })
  const page = await open(addressOf(order), { as: 'admin' })
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(head(page)).toContainText(order.order_number)
})

test('an order that cannot be read after a change is marked as the earlier state', async ({ demo, open }) => {
  const order = find(demo, (one) => one.status === 3 && !one.refund_status)
  const page = await open(addressOf(order), { as: 'admin' })
  // The page must have finished its first reading, or that would use up one of the two failures
  // set next.
  await page.getByRole('button', { name: '报备' }).waitFor()
  // Before the meal is reported, and after it.
  demo.platform.troubles.push({ path: 'order/order', status: 500, times: 2 })
  await head(page).getByRole('button', { name: '出餐' }).click()
  // The earlier state stays on the page under this alert, so the order remains legible although it
  // could not be read again.
  const failure = page.getByRole('alert').filter({ hasText: '订单加载失败，以下为之前的数据' })
  await failure.getByRole('button', { name: '重新加载' }).click()
  await expect(failure).toBeHidden()
  // The report of the meal did reach the platform although both readings failed, so the fresh
  // state no longer offers it.
  await expect(head(page).getByRole('button', { name: '出餐' })).toHaveCount(0)
})

test('ticked goods print on the printers that are ticked', async ({ demo, open }) => {
  const order = find(demo, (one) => one.status === 4 && one.merchant_id === 1 && one.goods.length > 1)
  const page = await open(`/business/order/detail?order_id=${order.id}`, {
    as: 'merchant',
    saved: { merchant: { merchantId: 1 } },
  })
  const sent = heard(page, '/order/print')
  await page
    .getByRole('region', { name: /^商品/ })
    .getByRole('row', { name: order.goods[0]!.title })
    .locator('label')
    .click()
  // The button carries the print count in its name, so it is found by how the name begins.
  await head(page).getByRole('button', { name: /^打印/ }).click()
  const dialog = page.getByRole('dialog', { name: '打印订单' })
  await expect(dialog).toContainText('所选 1 种商品')
  await dialog.getByRole('group', { name: '云打印机' }).locator('label').first().click()
  await dialog.getByRole('button', { name: '打印', exact: true }).click()
  await expect(notice(page, '打印成功')).toBeVisible()
  // The row is read after the success notice, so the expected label holds the platform's new count
  // and not the one from before printing.
  await expect(head(page).getByRole('button', { name: `打印(${order.print_num})` })).toBeVisible()
  expect(sent).toHaveLength(1)
  // One ticked line gives a `goods_list` of a single id, as a string. Further fields of the
  // request are left open.
  expect(sent[0]).toMatchObject({ order_id: String(order.id), goods_list: String(order.goods[0]!.id) })
})

test('after delivery the money goes back with a word on who bears it, and the split can be ended', async ({
  demo,
  open,
}) => {
  // The split must still be open and no refund begun, since the test ends the first and then
  // starts the second.
  const order = find(demo, (one) => one.status === 8 && one.types === 1 && !one.is_split_success && !one.refund_status)
  const page = await open(addressOf(order), { as: 'admin' })
  await page.getByRole('button', { name: '完结分账' }).click()
  await confirm(page)
  await expect(page.getByRole('region', { name: '费用与结算' })).toContainText('完结时间')

  const sent = heard(page, '/order/refundBySuccess')
  await head(page).getByRole('button', { name: '售后退款' }).click()
  const dialog = page.getByRole('dialog', { name: '售后退款' })
  await dialog.getByPlaceholder('请输入退款说明').fill('汤洒了')
  await dialog.getByText('配送员', { exact: true }).click()
  await dialog.getByRole('button', { name: '退款', exact: true }).click()
  await expect(notice(page, '退款成功')).toBeVisible()
  await expect(page.getByRole('region', { name: '退款' })).toContainText('退款承担方 配送员')
  // The chosen rider arrives as source 5, while the cancellation tested further up sends 3 without
  // a choice.
  expect(sent).toEqual([{ id: String(order.id), reason: '汤洒了', refund_source: '5' }])
})

test('a completed order that was not promoted says so, and can be refunded', async ({ demo, open }) => {
  const order = find(demo, (one) => one.status === 8 && one.types === 1 && !one.refund_status && !one.distribute_status)
  const page = await open(addressOf(order), { as: 'admin' })
  await expect(head(page)).toContainText(/非.+订单/)
  await head(page).getByRole('button', { name: '退款', exact: true }).click()
  await page.getByPlaceholder('请输入退款说明').fill('洒了')
  await page.getByRole('dialog').getByRole('button', { name: '退款', exact: true }).click()
  await expect(notice(page, '操作成功')).toBeVisible()
  // The refund leaves the completed order at status 8 and shows in `refund_status` alone.
  expect(order).toMatchObject({ status: 8, refund_status: 2 })
})

test('a partial refund needs every quantity, and goes once though its drawer is reopened', async ({ demo, open }) => {
  const order = find(
    demo,
    (one) => one.merchant_id === 1 && one.status === 8 && one.types === 1 && one.goods.length > 1 && !one.refund_status,
  )
  // The number in the address narrows the list to this order, so its card is in sight without
  // paging.
  const page = await open(`/business/order/list?order_number=${order.order_number}`, {
    as: 'merchant',
    saved: { merchant: { merchantId: 1 } },
  })
  const drawer = page.getByRole('dialog', { name: '订单详细' })
  const refund = drawer.getByRole('button', { name: '退所选商品' })
  // Closing the drawer means opening and ticking again. The locators look the elements up anew at
  // each use, so they also fit the reopened drawer.
  async function openAndTick() {
    await page.getByRole('article', { name: order.order_number }).getByRole('button', { name: '查看详细' }).click()
    await drawer.getByRole('checkbox', { name: '全选商品' }).locator('..').click()
  }
  const sent = heard(page, '/order/partRefund')
  await openAndTick()
  const quantity = drawer.getByLabel(/的退款数量/).first()
  // An emptied quantity must not pass for zero or for the whole line. It is refused after the
  // confirmation, with nothing sent.
  await quantity.fill('')
  await refund.click()
  await confirm(page)
  await expect(notice(page, '的退款数量')).toBeVisible()
  expect(sent).toEqual([])

  // The resolver is carried out of the promise so that the test decides when the request goes on.
  // The `!` is needed because the compiler cannot see that the executor runs at once.
  let answer!: () => void
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/order/partRefund', (route) => held.then(() => route.continue()))
  await quantity.fill('1')
  await refund.click()
  await confirm(page)
  // The drawer is closed while its refund is still held back, which is the moment at which a
  // reopened drawer could offer it again.
  await drawer.locator('.el-drawer__close-btn').click()
  await expect(drawer).toBeHidden()
  await openAndTick()
  // The goods are ticked again, yet the button stays disabled because the first refund has not
  // been answered.
  await expect(refund).toBeDisabled()
  answer()
  await expect(drawer.locator('.goods-table')).toContainText('-￥')
  expect(sent).toHaveLength(1)
})

test('the tab of an order never keeps the number of the one before', async ({ demo, open }) => {
  const [first, second] = demo.platform.records.orders.rows.slice(-2) as [OrderRow, OrderRow]
  const page = await open(addressOf(first), { as: 'admin' })
  await expect(page.getByRole('link', { name: `订单详情-${first.order_number}` })).toBeVisible()
  // The failures begin after the first tab has its number, so the second order can never be read
  // and its own number stays unknown.
  demo.platform.troubles.push({ path: 'order/order', times: Infinity, code: 50000 })
  await goTo(page, addressOf(second))
  // `exact` matters here, since the bare title is also the beginning of a title with a number.
  await expect(page.getByRole('link', { name: '订单详情', exact: true })).toBeVisible()
})
