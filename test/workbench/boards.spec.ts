/*
 * The tests drive the merchant's table board, queue board and wall display in a browser and check
 * them against the demo platform's records. Each opens a page under a role, acts through
 * accessible names, and then looks at the page, its URL or the rows themselves. Changing a row
 * directly plays the part of something that happened elsewhere. Where a step relies on a pushed
 * message, the test first waits until the '/merchant' sockets number as many as the open pages.
 */
import { QueueNumberStatus } from '../../src/api/codes/merchant'
import { OrderType } from '../../src/api/codes/order'
import { expect, test } from '../fixtures'
import { scan } from '../instore/scan'
import { confirm, withoutRegularReads } from '../page'
import { placeOrder } from '../printing/fixtures'
import { expectOneAction } from '../twoClicks'

test('a table is opened, previewed and cleared', async ({ open, page: window, demo }) => {
  // An init script runs only in documents loaded after it was added, so this has to come before
  // open.
  await window.addInitScript(withoutRegularReads)
  const table = demo.platform.records.diningTables.rows.find((one) => one.merchant_id === 1 && one.title === 'A07')!
  table.table_status = 2
  const page = await open('/business/store/table/board?mid=1', { as: 'merchant' })
  const paid = page.getByText(/已支付 \d+单/)
  // The new order reaches the board through the socket. Placed before the socket is there, its
  // message could be missed and the count would stay as it was.
  await expect.poll(() => demo.realtime.of('/merchant').sockets.size).toBe(1)
  // The count is read before the order is placed, so the check rests on the increase and not on
  // the demo data: 4 becomes 5.
  const before = Number((await paid.innerText()).match(/\d+/)![0])
  placeOrder(demo.platform, { types: OrderType.inStore, table: { id: table.id, title: table.title } })
  await expect(paid).toHaveText(`已支付 ${before + 1}单`)
  await page.getByRole('button', { name: /A03/ }).click()
  await expect(page.getByRole('dialog').getByText(/￥\d/).first()).toBeVisible()
  await page.getByRole('button', { name: '关闭', exact: true }).click()

  await page.getByRole('button', { name: /B04/ }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: /B04/ })).toContainText('空闲中')
  await page.getByRole('button', { name: /A07/ }).click()
  const question = page.getByRole('dialog').filter({ hasText: '确定该桌台已清台完成吗' })
  await expect(question).toBeVisible()
  // The next guests sit there by now.
  table.table_status = 3
  // The question was asked while the row had status 2 and is answered when it has 3. The clearing
  // must be refused and the row must keep its 3.
  await question.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('桌台状态已变化，请核对后再清台')).toBeVisible()
  expect(table.table_status).toBe(3)

  await page.getByRole('button', { name: /A01/ }).click()
  const dialog = page.getByRole('dialog', { name: /开台/ })
  // The leading zero is dropped: '0' and then '2' give 2. Without exact, '2' would match each
  // button whose name contains that digit.
  for (const name of ['0', '2']) await dialog.getByRole('button', { name, exact: true }).click()
  // The scanned text consists of digits too, yet none of them may end up in the number of guests,
  // which stays 2.
  await scan(page, '02123')
  await expect(page.getByText('请扫描正确的会员码～')).toBeVisible()
  await expect(dialog.getByLabel('就餐人数')).toHaveText('2')
  // As quick as a scanner, but no code.
  await page.keyboard.type('12')
  // Typed digits are appended to the 2 already entered, which gives 212, the number the row must
  // hold after opening.
  await expect(dialog.getByLabel('就餐人数')).toHaveText('212')
  await dialog.getByRole('button', { name: '开台' }).click()
  await expect
    .poll(() => demo.platform.records.diningTables.rows.find((one) => one.merchant_id === 1 && one.title === 'A01'))
    .toMatchObject({ table_status: 3, people_num: 212 })
})

test('an order is accepted, and a called number reaches the wall display', async ({ open, demo }) => {
  const refunded = demo.platform.records.orders.rows.find(
    ({ merchant_id, status, types }) => merchant_id === 1 && status === 3 && types === 1,
  )!
  // The refund is set before the board opens, so it's already part of what the board first loads.
  refunded.refund_status = 1
  const page = await open('/business/store/queue/board?mid=1', { as: 'merchant' })
  await page.getByRole('tab', { name: /备餐中/ }).click()
  const card = page.getByRole('article', { name: refunded.type_number })
  await expect(card).toContainText('退款待审核')
  // A count of 0 would also hold for a card that isn't there. The text check before it proves that
  // the card is shown.
  await expect(card.getByRole('button')).toHaveCount(0)
  await page.getByRole('tab', { name: /待接单/ }).click()
  await page.getByRole('button', { name: '确认接单' }).first().click()
  await expect(page.getByText('接单成功')).toBeVisible()

  // A rider takes what the board still shows as waiting: it isn't given to another one.
  await page.getByRole('tab', { name: /待配送/ }).click()
  const sending = page.getByRole('button', { name: '发起配送' }).first()
  await expect(sending).toBeVisible()
  const { deliverers, deliveryOrders } = demo.platform.records
  const taker = deliverers.rows[0]!
  // All trips with status 1 get the rider, so it doesn't matter which order the first button on
  // the board belongs to.
  for (const trip of deliveryOrders.rows) if (trip.status === 1) trip.deliverer_id = taker.id
  await sending.click()
  const drawer = page.getByRole('dialog', { name: '发单' })
  await drawer.getByRole('row', { name: '在线' }).first().getByRole('button', { name: '选择' }).click()
  await drawer.getByRole('button', { name: '确认发单' }).click()
  await confirm(page)
  await expect(page.getByText(`配送员已变为${taker.names}`)).toBeVisible()
  await drawer.getByRole('button', { name: '取消', exact: true }).click()

  await scan(page, 'nothing')
  await expect(page.getByText('未能识别到二维码，请重试')).toBeVisible()

  // The display is a second page in the same browser context, so it shares cookies and local
  // storage with the board.
  const display = await open('/business/store/queue/process?type=1&mid=1', { page: await page.context().newPage() })
  await expect(display.getByText('004')).toBeVisible()
  // Board and display hold a socket each. The next number is called only once both are connected,
  // or the display could miss it.
  await expect.poll(() => demo.realtime.of('/merchant').sockets.size).toBe(2)
  await page.getByRole('button', { name: '桌台模式' }).click()
  await page.getByRole('article', { name: '小桌004' }).getByRole('button', { name: '下一位' }).click()
  await expect(display.getByRole('alert').filter({ hasText: '小桌005' })).toBeVisible()
  await expect(page.getByRole('article', { name: '小桌005' })).toBeVisible()
})

test('a clerk sees how many orders wait', async ({ open }) => {
  const page = await open('/business/store/queue/board?mid=1', { as: 'clerk' })
  await expect(page.getByRole('tab', { name: /待接单 \d/ })).toBeVisible()
})

test('of two numbers called at once the wall shows one after the other', async ({ open, demo }) => {
  const page = await open('/business/store/queue/process?type=1&mid=1', { as: 'merchant' })
  await expect(page.getByText('004')).toBeVisible()
  await expect.poll(() => demo.realtime.of('/merchant').sockets.size).toBe(1)
  const called = { merchant_id: 1, types: OrderType.queue, status: QueueNumberStatus.called }
  // Both calls are pushed without a pause. The checks below retry, so they wait for 小桌005 to give
  // way to 大桌002, and a second alert shown beside the first would fail them.
  for (const [id, type_number] of [
    [1, '小桌005'],
    [2, '大桌002'],
  ])
    demo.platform.push({ event: 'order', payload: { ...called, id, type_number }, merchantId: 1 })
  await expect(page.getByRole('alert')).toHaveText('小桌005')
  await expect(page.getByRole('alert')).toHaveText('大桌002')
  await expect(page.getByRole('alert')).toBeHidden()
})

test('the status filter shows its tables, and a shared table lists its orders', async ({ open }) => {
  const page = await open('/business/store/table/board?mid=1', { as: 'merchant' })
  const cards = page.locator('.floor').getByRole('button')
  const filters = page.getByRole('group', { name: '桌台状态' })
  for (const title of ['待下单', '已预付', '服务中']) {
    // The pattern asks for a count that doesn't start with 0. With no tables, the list expected
    // below would be empty and prove nothing.
    const filter = filters.getByRole('button', { name: new RegExp(`${title} [1-9]`) })
    await filter.click()
    const count = Number((await filter.innerText()).match(/\d+/)![0])
    // An array demands as many cards as it has entries: a count of 3 needs exactly three cards,
    // each with the status in its text.
    await expect(cards).toHaveText(Array.from({ length: count }, () => new RegExp(title)))
  }
  await cards.filter({ hasText: '单处理中' }).first().click()
  await expect(page.getByRole('dialog')).toContainText(/待付 \d+\.\d\d/)
  await page.getByRole('dialog').getByRole('button', { name: '收银' }).click()
  // An existing order has a number as its order_id, while a newly started one has 'new'.
  await expect(page).toHaveURL(/cashier\/order\/\d+\?.*order_id=[1-9]/)
  await page.goBack()
  await cards.filter({ hasText: '单处理中' }).first().click()
  await page.getByRole('dialog').getByRole('button', { name: '新开一单' }).click()
  await expect(page).toHaveURL(/order_id=new/)
})

test('a double click on a shared table lists its orders, and opens the bill of a party', async ({ open }) => {
  const page = await open('/business/store/table/board?mid=1', { as: 'merchant' })
  const cards = page.locator('.floor').getByRole('button')
  await cards.filter({ hasText: '单处理中' }).first().dblclick()
  await expect(page.getByRole('dialog', { name: /的订单/ })).toContainText('新开一单')
  await page.getByRole('dialog').getByRole('button', { name: '关闭' }).last().click()
  // A table of one party goes straight to its bill, so shared tables are filtered out here.
  await cards.filter({ hasText: '服务中' }).filter({ hasNotText: '单处理中' }).first().dblclick()
  await expect(page).toHaveURL(/cashier\/order\/[1-9]/)
})

test('a table is opened once, for the member whose code was scanned', async ({ open, demo }) => {
  const member = demo.platform.records.members.rows.find(({ code }) => code)!
  const page = await open('/business/store/table/board?mid=1', { as: 'merchant' })
  await page.getByRole('button', { name: /A01/ }).click()
  const dialog = page.getByRole('dialog', { name: /开台/ })
  await dialog.getByRole('button', { name: '3', exact: true }).click()
  await scan(page, member.code!)
  // The remove button shows that the member has been taken over. Opening the table earlier could
  // leave the member out of the row.
  await expect(dialog.getByRole('button', { name: '移除' })).toBeVisible()
  await expectOneAction(demo, dialog.getByRole('button', { name: '开台' }), ['merchant/startTable'], 'slow')
  await expect(page).toHaveURL(/cashier\/order/)
  const table = demo.platform.records.diningTables.rows.find((one) => one.merchant_id === 1 && one.title === 'A01')
  expect(table).toMatchObject({ people_num: 3, member_id: member.id })
})

test('a scanned order opens its detail on the queue board', async ({ open, demo }) => {
  const { order_number } = demo.platform.records.orders.rows.filter(({ merchant_id }) => merchant_id === 1).at(-1)!
  const page = await open('/business/store/queue/board?mid=1', { as: 'merchant' })
  // The scan waits for the first card, so that the board is there to receive it.
  await expect(page.getByRole('article').first()).toBeVisible()
  // Only the query matters: the order is found although 'x' stands where an address would.
  await scan(page, `x?order_number=${order_number}`)
  await expect(page.getByRole('dialog', { name: '订单详细' }).getByText(order_number).first()).toBeVisible()
})

test('the board keeps its area after a trip to the cashier, and offers no disabled table', async ({ open, demo }) => {
  const { rows } = demo.platform.records.diningTables
  const disabled = rows.find(({ merchant_id, title }) => merchant_id === 1 && title === 'B01')!
  disabled.status = 2
  const page = await open('/business/store/table/board?mid=1', { as: 'merchant' })
  const card = (name: RegExp) => page.locator('.floor').getByRole('button', { name })
  await page.getByRole('radiogroup', { name: '区域' }).getByText('二楼包间').click()
  await expect(card(/A01/)).toHaveCount(0)
  await expect(card(/B01/)).toContainText('已禁用')
  await card(/B01/).click()
  await expect(page.getByText('该桌台已禁用')).toBeVisible()
  await card(/B02/).click()
  await expect(page).toHaveURL(/cashier/)
  await page.goBack()
  await expect(card(/B02/)).toBeVisible()
  // B02 is awaited first, since A01 would also be absent while the board is still loading.
  await expect(card(/A01/)).toHaveCount(0)
  // The disabled B01 isn't counted as free, so the filter shows 0 and leads to an empty board.
  await page.getByRole('group', { name: '桌台状态' }).getByRole('button', { name: '空闲中 0' }).click()
  await expect(page.getByText('暂无桌台')).toBeVisible()
})
