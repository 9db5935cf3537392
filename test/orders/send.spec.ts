/*
 * Tests how the trips of an order are sent to teams or riders, handed on and called off from the
 * order's detail page. A test picks a fitting order from the records, opens its detail, and mostly
 * lets openDrawer() open the drawer and collect the bodies of the requests to one path. Several
 * tests change a trip's record while the page is open: the first attempt must then end in a notice
 * without taking effect, and a repeated one goes through. So those records are changed after the
 * page has read them, and faults are pushed before the step they are to hit.
 */
import type { Page } from '@playwright/test'
import type { Fields } from '../../demo/kit'
import { expect, test } from '../fixtures'
import { holdAnswer, notice } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

/**
 * Parameters reads the last call signature of test, which is title, details and body; the body is
 * at 2, and its first argument holds the fixtures, demo among them.
 */
type Demo = Parameters<Parameters<typeof test>[2]>[0]['demo']
type OrderRow = Demo['platform']['records']['orders']['rows'][number]

const find = (demo: Demo, fits: (order: OrderRow) => boolean) => {
  // Searches from the newest order backwards. The copy is needed because reverse() turns an array
  // round in place and would reorder the platform's records.
  const order = [...demo.platform.records.orders.rows].reverse().find(fits)
  if (!order) throw new Error('the town has no such order')
  return order
}
/**
 * Returns the platform's own rows, not copies, so writing to a trip found here changes what the
 * page reads next.
 */
const tripsOf = (demo: Demo, order: OrderRow) =>
  demo.platform.records.deliveryOrders.rows.filter((one) => one.order_id === order.id)

/** The drawer over the detail of an order, and what is sent from it. */
async function openDrawer(page: Page, title: string, path: string) {
  // Collects from the opening on and keeps growing, so a test can hold on to the array and look
  // into it later. The path is compared with the end of the address, which keeps billingOrder
  // apart from billingOrderDeliverer.
  const sent: Fields[] = []
  page.on('request', (request) => {
    if (request.url().endsWith(path)) sent.push(request.postDataJSON() as Fields)
  })
  await page.getByRole('region', { name: '配送订单' }).getByRole('button', { name: title }).click()
  const drawer = page.getByRole('dialog', { name: title })
  const confirm = async () => {
    await drawer.getByRole('button', { name: `确认${title}` }).click()
    const agree = page.getByRole('tooltip').getByRole('button', { name: '确定' })
    // Agreeing with a double click lets the checks on sent also show that the second click sends
    // nothing more.
    await agree.dblclick()
    // Clicked before the question is gone, its button closes it instead of asking again.
    await expect(agree).toHaveCount(0)
  }
  return { sent, drawer, confirm }
}
// The map beside the trips has tests of its own, and is slow to draw.
test.beforeEach(({ page }) => page.route('**/map/**', (route) => route.abort()))
const detail = ({ id }: OrderRow) => `/takeout/order/detail?order_id=${id}`

test('an order in two parts: the chosen part goes to the chosen teams, once', async ({ demo, open }) => {
  const order = find(demo, (one) => one.delivery_status === 1 && tripsOf(demo, one).length === 2)
  const page = await open(detail(order), { as: 'admin' })
  const { sent, drawer, confirm } = await openDrawer(page, '发单', '/delivery/billingOrder')
  await expect(drawer.getByRole('button', { name: '选择' }).first()).toBeVisible()
  await confirm()
  await expect(notice(page, '请选择配送订单')).toBeVisible()
  await drawer.locator('article').nth(1).click()

  const team = (name: string) => drawer.getByRole('row', { name }).locator('label')
  await drawer.getByText('配送团队', { exact: true }).click()
  await team('平台配送').click()
  await team('达达快送').click()
  await expect(drawer.getByRole('checkbox', { name: '平台配送' })).not.toBeChecked()

  // Whoever looks at the riders in between begins again with the teams.
  await drawer.getByText('配送员', { exact: true }).click()
  await drawer.getByText('配送团队', { exact: true }).click()
  await expect(drawer.getByRole('checkbox', { name: '达达快送' })).not.toBeChecked()
  await confirm()
  await expect(notice(page, '请选择团队')).toBeVisible()
  expect(sent).toEqual([])

  await team('UU跑腿').click()
  demo.platform.troubles.push({ path: 'delivery/billingOrder', delay: 400, times: 1 })
  await confirm()
  await expect(notice(page, '发单成功')).toBeVisible()
  await expect(drawer).toBeHidden()
  // The second article was clicked, so the id is that of the trip at index 1. A list of one entry
  // shows that the double click made one request, although the answer was held back.
  expect(sent).toEqual([{ id: tripsOf(demo, order)[1]!.id, team_ids: [expect.any(Number)], is_platform: 0 }])
})

test('a rider hands his order to another one, who may refuse it', async ({ demo, open }) => {
  const order = find(demo, (one) => one.delivery_status === 2 && one.delivery_method === 1)
  const page = await open(detail(order), { as: 'admin' })
  const { sent, drawer, confirm } = await openDrawer(page, '转单', '/delivery/transferOrder')
  await expect(drawer.getByText('配送团队')).toHaveCount(0)
  await expect(drawer).toContainText(`原配送员${demo.platform.records.deliverers.get(order.deliverer_id).names}`)
  await confirm()
  await expect(notice(page, '请选择配送员')).toBeVisible()
  await drawer.getByRole('switch', { name: '是否强制指派' }).locator('..').click()
  await drawer.getByLabel('原配送员收益').fill('1.5')
  const next = demo.platform.records.deliverers.rows.find((one) => one.is_rest === 2 && one.id !== order.deliverer_id)!
  await drawer.getByPlaceholder('请输入配送员姓名').fill(next.real_name)
  await drawer.getByRole('button', { name: '搜索' }).click()
  await expect(drawer.locator('tbody tr')).toHaveCount(1)
  await drawer.getByRole('row', { name: next.mobile }).getByRole('button', { name: '选择' }).click()
  // Another window has given it to somebody else, whom the first one's share isn't meant for.
  const other = demo.platform.records.deliverers.rows.find(({ id }) => ![next.id, order.deliverer_id].includes(id))!
  tripsOf(demo, order)[0]!.deliverer_id = other.id
  // The question about a share of 0.00 comes before the rider is checked. Declining it leaves the
  // drawer as it was; agreeing to it further down leads to the notice about the new rider.
  await confirm()
  const question = page.getByRole('dialog', { name: '转单收益' })
  await expect(question).toContainText('后配送员收益为￥0.00')
  await question.getByRole('button', { name: '不用了' }).click()
  await expect(question).toBeHidden()
  await expect(drawer.getByLabel('原配送员收益')).toHaveValue('1.50')
  await confirm()
  await question.getByRole('button', { name: '确定' }).click()
  await expect(notice(page, `配送员已变为${other.names}，请核对后再操作`)).toBeVisible()
  expect(sent).toEqual([])
  // With a share above zero the question is left out, and confirming goes straight to the sending.
  await drawer.getByLabel('后配送员收益').fill('0.5')
  await confirm()
  await expect(notice(page, '转单成功')).toBeVisible()
  expect(sent).toEqual([
    {
      id: tripsOf(demo, order)[0]!.id,
      deliverer_id: next.id,
      could_refuse: 1,
      price: 0.5,
      before_price: 1.5,
      remark: '',
    },
  ])
  await expect(page.getByRole('region', { name: '订单日志' })).toContainText(next.names)

  // He gives it back while it is handed on: nobody is left to share with.
  const last = await openDrawer(page, '转单', '/delivery/transferOrder')
  await last.drawer.getByLabel('原配送员收益').fill('1.5')
  await last.drawer.getByRole('row', { name: '在线' }).last().getByRole('button', { name: '选择' }).click()
  tripsOf(demo, order)[0]!.deliverer_id = 0
  await last.confirm()
  await question.getByRole('button', { name: '确定' }).click()
  await expect(notice(page, '配送员已变为无，请核对后再操作')).toBeVisible()
  await last.confirm()
  // No notice is awaited before this check, so it polls the array until the listener has filled
  // it. With nobody to take the order over from, the 1.5 entered above goes out as 0.
  await expect.poll(() => last.sent).toMatchObject([{ price: 0, before_price: 0 }])
})

test('a rider who took the order over meanwhile loses it only to somebody who has seen him', async ({ demo, open }) => {
  const order = find(demo, (one) => one.delivery_status === 2 && one.delivery_method === 1)
  const [trip] = tripsOf(demo, order)
  const page = await open(detail(order), { as: 'admin' })
  const trips = page.getByRole('region', { name: '配送订单' })
  // The page must have read the first rider before the record is changed, or it would start out
  // with the new one and have nothing to tell.
  await expect(trips).toContainText(demo.platform.records.deliverers.get(order.deliverer_id).names)
  const other = demo.platform.records.deliverers.rows.find(({ id }) => id !== order.deliverer_id)!
  trip!.deliverer_id = other.id
  async function stop() {
    await trips.getByRole('button', { name: '取消配送' }).click()
    await page.getByRole('tooltip').getByRole('button', { name: '确定' }).click()
  }
  await stop()
  await expect(notice(page, `配送员已变为${other.names}，请核对后再操作`)).toBeVisible()
  await expect(trips).toContainText(other.names)
  expect(trip!.deliverer_id).toBe(other.id)
  await stop()
  await expect(notice(page, '操作成功')).toBeVisible()
  expect(trip!.deliverer_id).toBe(0)
})

test('an order that a colleague has sent to a team is sent to a rider only after that was told', async ({
  demo,
  open,
}) => {
  const order = find(
    demo,
    (one) => one.delivery_status === 1 && one.delivery_method === 1 && tripsOf(demo, one).length === 1,
  )
  const page = await open(detail(order), { as: 'admin' })
  const { sent, drawer, confirm } = await openDrawer(page, '发单', '/delivery/billingOrderDeliverer')
  await drawer.getByRole('row', { name: '在线' }).first().getByRole('button', { name: '选择' }).click()
  // Status 9 marks a trip that is with a team, as the notice below says. The rider stays chosen
  // after that notice, so confirming again is enough.
  tripsOf(demo, order)[0]!.status = 9
  await confirm()
  await expect(notice(page, '订单已发给配送团队，请核对后再操作')).toBeVisible()
  expect(sent).toEqual([])
  await confirm()
  await expect(notice(page, '发单成功')).toBeVisible()
  expect(sent).toHaveLength(1)
})

test('a team that was asked elsewhere is called off only after that was told', async ({ demo, open }) => {
  // waitsForRider is a const declared further down. That works because the body of a test runs
  // after the whole module has been evaluated; a call at the top level here would come too early.
  const order = waitsForRider(demo)
  const [trip] = tripsOf(demo, order)
  const page = await open(detail(order), { as: 'admin' })
  const trips = page.getByRole('region', { name: '配送订单' })
  await expect(trips).toContainText('配送员收益')
  trip!.status = 9
  // The same two clicks are made twice: the first round tells of the team, the second calls it
  // off.
  for (const told of ['订单已发给配送团队，请核对后再操作', '操作成功']) {
    await trips.getByRole('button', { name: '取消配送' }).click()
    await page.getByRole('tooltip').getByRole('button', { name: '确定' }).click()
    await expect(notice(page, told)).toBeVisible()
  }
})

test('of an order in two parts only those to be delivered are sent, and shares need a first rider', async ({
  demo,
  open,
}) => {
  const order = find(demo, (one) => one.delivery_status === 1 && tripsOf(demo, one).length === 2)
  const [first, second] = tripsOf(demo, order)
  // Gives the first part a rider and leaves the second without one, which decides whether a share
  // for the previous rider is asked for. The order's own delivery_status is kept in step by hand.
  Object.assign(first!, { status: 2, deliverer_id: 2 })
  order.delivery_status = 2
  const page = await open(detail(order), { as: 'admin' })
  const { drawer } = await openDrawer(page, '转单', '/delivery/transferOrder')
  const parts = drawer.locator('article')
  await parts.first().click()
  await expect(drawer.getByLabel('原配送员收益')).toBeVisible()
  await parts.nth(1).click()
  await expect(drawer.getByLabel('原配送员收益')).toBeHidden()
  await drawer.getByRole('button', { name: '取消' }).click()

  first!.status = 5
  order.delivery_status = second!.status
  // The records were changed without word to the page, so it is loaded again before 发单 is looked
  // for.
  await page.reload()
  const next = await openDrawer(page, '发单', '/delivery/billingOrderDeliverer')
  const choices = next.drawer.locator('article').getByRole('button', { name: '选择' })
  await expect(choices.first()).toBeDisabled()
  await choices.nth(1).click()
  await expect(choices.nth(1)).toHaveAttribute('aria-pressed', 'true')
})

test('a team that closes after it was ticked is not asked again', async ({ demo, open }) => {
  const order = find(demo, (one) => one.delivery_status === 1 && tripsOf(demo, one).length === 2)
  const page = await open(detail(order), { as: 'admin' })
  const { sent, drawer, confirm } = await openDrawer(page, '发单', '/delivery/billingOrder')
  await drawer.locator('article').nth(1).click()
  await drawer.getByText('配送团队', { exact: true }).click()
  const [dada, uu] = ['达达快送', 'UU跑腿'].map((name) => drawer.getByRole('row', { name }))
  for (const team of [dada!, uu!]) await team.locator('label').click()
  // Set up after the ticks, so the list of teams first came in with 达达快送 open. Later readings get
  // the platform's real answer with that one team marked as not working.
  await page.route('**/delivery/teamBaseList?*', async (route) => {
    const response = await route.fetch()
    const answer = (await response.json()) as { data: { items: Fields[] } }
    for (const team of answer.data.items) if (team.title === '达达快送') team.is_not_work = 1
    await route.fulfill({ response, json: answer })
  })
  demo.platform.troubles.push({ path: 'delivery/billingOrder', code: 50000, msg: '达达快送已停止接单', times: 1 })
  await confirm()
  await expect(dada!.getByRole('checkbox')).toBeDisabled()
  await expect(dada!.getByRole('checkbox')).not.toBeChecked()
  await confirm()
  await expect(notice(page, '发单成功')).toBeVisible()
  // The first request named both teams and was refused. After the refusal the closed team has lost
  // its tick, so the second request names one.
  expect(sent.map(({ team_ids }) => (team_ids as number[]).length)).toEqual([2, 1])
})

test('a shop without money for deliveries can send nothing', async ({ demo, open }) => {
  const order = find(demo, (one) => one.delivery_method === 4 && one.delivery_status === 1)
  // The limit is put far above what the account holds, so the test need not know the balance
  // itself.
  demo.platform.settings.set('config/order:0', { disable_delivery_merchant: 1_000_000 })
  const page = await open(detail(order), { as: 'admin' })
  const { drawer } = await openDrawer(page, '发单', '/delivery/billingOrder')
  await expect(drawer.getByRole('alert')).toContainText('当前商户配送账户余额低于1000000元，无法发单～')
  await expect(drawer.getByRole('button', { name: '确认发单' })).toBeDisabled()
})

test("sending waits for the shop's delivery account, and goes on where that can't be read", async ({ demo, open }) => {
  const order = find(demo, (one) => one.delivery_method === 4 && tripsOf(demo, one).length === 1 && !one.deliverer_id)
  demo.platform.settings.set('config/order:0', { disable_delivery_merchant: 1_000_000 })
  const page = await open(detail(order), { as: 'admin' })
  // Has to be in place before the drawer opens, so that the balance is still unknown when the
  // sending is confirmed. The function it returns lets the answer through.
  const answer = await holdAnswer(page, 'merchant/fetchDeliveryAccountBalance')
  const first = await openDrawer(page, '发单', '/delivery/billingOrderDeliverer')
  // Serves the second drawer as well: the locator looks for the dialog by its title at the moment
  // of the click, not for the one that was open first.
  const chooseRider = () =>
    first.drawer.getByRole('row', { name: '在线' }).first().getByRole('button', { name: '选择' }).click()
  await chooseRider()
  await first.confirm()
  answer()
  await expect(notice(page, '无法发单')).toBeVisible()
  expect(first.sent).toEqual([])

  await first.drawer.getByRole('button', { name: '取消', exact: true }).click()
  demo.platform.troubles.push({ path: 'merchant/fetchDeliveryAccountBalance', times: 1, code: 50000, msg: '稍后再试' })
  const { confirm, sent } = await openDrawer(page, '发单', '/delivery/billingOrderDeliverer')
  await chooseRider()
  await confirm()
  await expect(notice(page, '发单成功')).toBeVisible()
  expect(sent).toHaveLength(1)
})

const waitsForRider = (demo: Demo) =>
  find(demo, (one) => one.delivery_status === 1 && one.delivery_method === 1 && tripsOf(demo, one).length === 1)

test('nothing is sent after a failed read, and offline riders are marked', async ({ demo, open }) => {
  const order = waitsForRider(demo)
  const page = await open(detail(order), { as: 'admin' })
  // Waits until the page has read its trips, so that the failure pushed next hits the reading of
  // the drawer.
  await expect(page.getByRole('region', { name: '配送订单' }).getByRole('article')).toBeVisible()
  demo.platform.troubles.push({ path: 'delivery/orderListById', times: 1, code: 50000, msg: '稍后再试' })
  const { sent, drawer, confirm } = await openDrawer(page, '发单', '/delivery/billingOrderDeliverer')
  await expect(drawer.getByRole('row', { name: '离线' }).first()).toBeVisible()
  await drawer.getByRole('row', { name: '在线' }).first().getByRole('button', { name: '选择' }).click()
  await confirm()
  await expect(notice(page, '配送订单加载失败')).toBeVisible()
  expect(sent).toEqual([])
  await drawer.getByRole('button', { name: '重新加载' }).click()
  await confirm()
  await expect(notice(page, '发单成功')).toBeVisible()
  expect(sent).toMatchObject([{ id: tripsOf(demo, order)[0]!.id }])
})

for (const speed of answerSpeeds) {
  test(`two clicks, ${speed} answer: an order is sent once`, async ({ demo, open }) => {
    const page = await open(detail(waitsForRider(demo)), { as: 'admin' })
    const { drawer } = await openDrawer(page, '发单', '/delivery/billingOrderDeliverer')
    await drawer.getByRole('row', { name: '在线' }).first().getByRole('button', { name: '选择' }).click()
    await drawer.getByRole('button', { name: '确认发单' }).click()
    // The button is fetched here instead of through confirm(), which would click it twice by
    // itself and leave expectOneAction nothing to measure.
    const agree = page.getByRole('tooltip').getByRole('button', { name: '确定' })
    await expectOneAction(demo, agree, ['delivery/billingOrderDeliverer'], speed)
  })
}

test('a drawer that was closed before the answer is not opened for a second sending', async ({ demo, open }) => {
  const page = await open(detail(waitsForRider(demo)), { as: 'admin' })
  let answer!: () => void
  // The function passed to Promise runs at once, so answer is set before anything can call it.
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/delivery/billingOrderDeliverer', (route) => held.then(() => route.continue()))
  const { drawer, confirm } = await openDrawer(page, '发单', '/delivery/billingOrderDeliverer')
  await drawer.getByRole('row', { name: '在线' }).first().getByRole('button', { name: '选择' }).click()
  await confirm()
  await drawer.getByRole('button', { name: '取消', exact: true }).click()
  const trips = page.getByRole('region', { name: '配送订单' })
  // While the request is held, 发单 stays locked outside the drawer too, so closing the drawer opens
  // no way to a second sending.
  await expect(trips.getByRole('button', { name: '发单' })).toBeDisabled()
  answer()
  await expect(trips.getByRole('button', { name: '转单' })).toBeEnabled()
})

test('an order that a team may have taken goes to a rider only after a question', async ({ demo, open }) => {
  const page = await open(detail(waitsForRider(demo)), { as: 'admin' })
  // The request breaks off without an answer, so the page can't know whether the team has the
  // order. The pattern has to match the whole address and so leaves billingOrderDeliverer alone.
  await page.route('**/delivery/billingOrder', (route) => route.abort())
  const { sent, drawer, confirm } = await openDrawer(page, '发单', '/delivery/billingOrderDeliverer')
  await drawer.getByText('配送团队', { exact: true }).click()
  await drawer.getByRole('row', { name: 'UU跑腿' }).locator('label').click()
  await confirm()
  await expect(notice(page, '未收到结果')).toBeVisible()
  await drawer.getByText('配送员', { exact: true }).click()
  await drawer.getByRole('row', { name: '在线' }).first().getByRole('button', { name: '选择' }).click()
  await confirm()
  const question = page.getByRole('dialog', { name: '再次发单' })
  await expect(question).toBeVisible()
  // sent listens to billingOrderDeliverer, so the attempt with the team isn't in it; it is empty
  // because the question is still open.
  expect(sent).toEqual([])
  await outwaitClickGuard(page)
  await question.getByRole('button', { name: '仍要发单' }).click()
  await expect(notice(page, '发单成功')).toBeVisible()
  expect(sent).toHaveLength(1)
})
