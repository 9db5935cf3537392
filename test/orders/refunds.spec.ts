/*
 * Tests the refund list of the store: single decisions, batches, filters and the fit into a narrow
 * window. Several tests write to the rows of demo.platform.records directly, which stands for
 * somebody else's doing that the page does not know of until it asks or until tell() sends word.
 * Their order of steps follows from that: open the page, note the rows, change a record, act, then
 * compare both the page and the records.
 */
import { tell } from '../../demo/domains/orders/orderStates'
import { expect, goTo, test } from '../fixtures'
import { confirm } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const address = '/store/order/refundList'

test('refunds are decided one by one and together', async ({ demo, open }) => {
  const { refunds, orders } = demo.platform.records
  const waiting = () => refunds.rows.filter(({ status }) => status === 1).length
  const page = await open(`${address}?status=1&noGoBack=true`, { as: 'admin' })
  const rows = page.locator('.el-table__row')
  await expect(rows).toHaveCount(Math.min(10, waiting()))
  const before = waiting()
  const tick = (place: number) => rows.nth(place).locator('.el-checkbox').click()

  // This tick is set so that the single approval has one to take away; the missing batch button
  // further down shows that it is gone.
  await tick(0)
  const first = (await rows.nth(0).locator('.order small').last().textContent())!.trim()
  const order = orders.rows.find(({ order_number }) => order_number === first)!
  // Changes the order behind the page's back. The first approval then merely reports the new
  // state, and the same step has to be repeated to go through.
  Object.assign(order, { status: 5, delivery_status: 5 })
  await rows.nth(0).getByRole('button', { name: '通过' }).click()
  await confirm(page)
  await expect(page.getByText('订单状态已变为“已送达”，请核对后再操作')).toBeVisible()
  await outwaitClickGuard(page)
  await rows.nth(0).getByRole('button', { name: '通过' }).click()
  await confirm(page)
  await expect(rows.nth(0)).toContainText('审核通过')
  // Nothing is left to be done with it.
  await expect(page.getByRole('button', { name: '批量通过' })).toHaveCount(0)

  await tick(1)
  await tick(2)
  await page.getByRole('button', { name: '批量驳回' }).click()
  await confirm(page)
  await expect(page.getByRole('button', { name: '查找' })).toBeVisible()
  // One approved and two rejected: with 12 waiting at the start, 9 rows remain.
  await expect(rows).toHaveCount(Math.min(10, before - 3))
  expect(waiting()).toBe(before - 3)

  // A customer asks for his money back.
  const asked = refunds.rows.find(({ status }) => status === 4)!
  asked.status = 1
  // Writing the record changes nothing on the page by itself; this message makes the list take the
  // refund in, one more than before.
  tell(demo.platform, 'order', orders.get(asked.order_id))
  await expect(rows).toHaveCount(Math.min(10, before - 2))

  await page.getByPlaceholder('请输入订单号').fill('1'.repeat(23))
  await page.getByRole('button', { name: '查找' }).click()
  await expect(page.getByText('请输入正确的订单号')).toBeVisible()
})

test('a batch pays back no meal that has arrived since the list was read without a word', async ({ demo, open }) => {
  const { refunds, orders } = demo.platform.records
  const waiting = () => refunds.rows.filter(({ status }) => status === 1).length
  const before = waiting()
  const page = await open(`${address}?status=1`, { as: 'admin' })
  const rows = page.locator('.el-table__row')
  for (const place of [0, 1]) await rows.nth(place).locator('.el-checkbox').click()
  const number = (await rows.nth(1).locator('.order small').last().textContent())!.trim()
  const order = orders.rows.find(({ order_number }) => order_number === number)!
  Object.assign(order, { status: 5, delivery_status: 5 })
  const approve = async () => {
    await page.getByRole('button', { name: '批量通过' }).click()
    await confirm(page)
  }
  await approve()
  await expect(page.getByText('1个订单的状态已变化，请核对后再操作')).toBeVisible()
  await expect(rows.nth(1)).toContainText('已送达')
  // One changed order holds back the whole batch, so the unchanged row at 0 is not paid back
  // either. The warning has brought the new state into the list, and the second attempt takes
  // both.
  expect(waiting()).toBe(before)
  await outwaitClickGuard(page)
  await approve()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(waiting()).toBe(before - 2)
})

test('a batch leaves out what a colleague has decided on, and says so', async ({ demo, open }) => {
  const { refunds, orders } = demo.platform.records
  const page = await open(`${address}?status=1`, { as: 'admin' })
  const rows = page.locator('.el-table__row')
  for (const place of [0, 1, 2]) await rows.nth(place).locator('.el-checkbox').click()
  // The numbers come in the order of the rows, so the first three belong to the ticked ones. Each
  // leads from order number to order id to the refund with that order_id.
  const numbers = await rows.locator('.order small:last-child').allTextContents()
  const ticked = numbers.slice(0, 3).map((number) => {
    const { id } = orders.rows.find(({ order_number }) => order_number === number.trim())!
    return refunds.rows.find(({ order_id }) => order_id === id)!
  })
  ticked[1]!.status = 4
  await page.getByRole('button', { name: '批量通过' }).click()
  await confirm(page)
  await expect(page.getByText('2条操作成功，另外1条此前已处理')).toBeVisible()
  expect(ticked.map(({ status }) => status)).toEqual([2, 4, 2])
})

test('a review keeps the other ticks, and a row under review stays out of the batch', async ({ demo, open }) => {
  const page = await open(`${address}?status=1`, { as: 'admin' })
  const rows = page.locator('.el-table__row')
  for (const place of [0, 1, 2]) await rows.nth(place).locator('.el-checkbox').click()
  await rows.nth(0).getByRole('button', { name: '通过' }).click()
  await confirm(page)
  await expect(rows.nth(0)).toContainText('审核通过')
  await expect(rows.getByRole('checkbox', { checked: true })).toHaveCount(2)

  // Takes the path from the review just made, the last call that was not a GET, so the next review
  // of a single row is the one that hangs.
  const { path } = demo.platform.seen.filter(({ method }) => method !== 'GET').at(-1)!
  demo.platform.troubles.push({ path, times: 1, delay: 8000 })
  await rows.nth(1).getByRole('button', { name: '驳回' }).click()
  await confirm(page)
  const batch = page.waitForRequest((request) => !!request.postData()?.includes('"ids"'))
  await page.getByRole('button', { name: '批量通过' }).click()
  await confirm(page)
  // Three were ticked, one is decided and one is still being rejected, which leaves one id. The
  // delay of 8000 keeps that rejection open while the batch goes out.
  expect((await batch).postDataJSON().ids).toHaveLength(1)
})

test('a new refund unticks no row that it pushes off the page', async ({ demo, open }) => {
  const { refunds, orders } = demo.platform.records
  // Twelve refunds are set waiting and the newest is taken out again, which leaves at least
  // eleven: a full page of ten, with its last row about to be pushed off when the newest returns.
  for (const refund of refunds.rows.slice(-12)) refund.status = 1
  const newest = refunds.rows.at(-1)!
  newest.status = 4
  const page = await open(`${address}?status=1`, { as: 'admin' })
  const rows = page.locator('.el-table__row')
  await expect(rows).toHaveCount(10)
  const last = (await rows.last().locator('.order small').last().textContent())!.trim()
  await rows.last().locator('.el-checkbox').click()
  await page.mouse.move(0, 0)

  newest.status = 1
  const order = orders.get(newest.order_id)
  tell(demo.platform, 'order', order)
  await expect(rows.first()).toContainText(order.order_number)
  await expect(rows.filter({ hasText: last }).getByRole('checkbox')).toBeChecked()
  await expect(page.getByText('已选 1 项')).toBeVisible()
})

test('every filter of a link shows in a control, and goes when that is cleared', async ({ open }) => {
  const page = await open(`${address}?mobile=13800000000&status=1`, { as: 'admin' })
  async function queryOf(act: () => Promise<unknown>) {
    // The listener is set up before act() runs, as the entries of the array are evaluated from
    // left to right.
    const [request] = await Promise.all([page.waitForRequest(/refund.*page=/i), act()])
    return Object.fromEntries(new URL(request.url()).searchParams)
  }
  await expect(page.getByText('没有符合条件的记录')).toBeVisible()
  await expect(page.getByPlaceholder('请输入手机号')).toHaveValue('13800000000')
  await page.getByPlaceholder('请输入手机号').clear()
  await page.locator('.keyword-input .el-select').click()
  await page.getByRole('option', { name: '昵称' }).click()
  const first = { page: '1', limit: '10' }
  // toEqual compares the whole query, so a leftover mobile would fail here; the empty keyword goes
  // out as names because 昵称 is chosen.
  expect(await queryOf(() => page.getByRole('button', { name: '查找' }).click())).toEqual({
    ...first,
    status: '1',
    names: '',
  })

  expect(await queryOf(() => goTo(page, `${address}?status=2`))).toEqual({ ...first, status: '2', order_number: '' })
  await expect(page.locator('.filter-bar')).toContainText('审核通过')
})

test('amount and both states are in sight at 1024, and a search scrolls to the first row', async ({ open, page }) => {
  await page.setViewportSize({ width: 1024, height: 600 })
  await open(address, { as: 'admin' })
  const firstRow = page.locator('.el-table__row').first()
  await expect(firstRow).toBeVisible()
  const header = async (name: string) => (await page.getByRole('columnheader', { name }).boundingBox())!
  for (const name of ['退款金额', '审核状态', '订单状态']) {
    const { x, width } = await header(name)
    // No column may reach under 操作: with a left edge at 700 and a width of 90 it ends at 790,
    // which fits if 操作 starts at 789 or later. The 1 allows for rounding.
    expect(x + width, name).toBeLessThanOrEqual((await header('操作')).x + 1)
  }

  await page.locator('.page-bar').scrollIntoViewIfNeeded()
  // Makes sure the first row was really out of sight, or the check after the search would prove
  // nothing.
  await expect(firstRow).not.toBeInViewport()
  await page.getByPlaceholder('请输入订单号').press('Enter')
  await expect(firstRow).toBeInViewport({ ratio: 0.4 })
})
