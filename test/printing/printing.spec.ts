/*
 * Runs a shop's window against a demo platform and a print service, and checks what reaches the
 * paper. A test opens the window first, because it hears of orders by push, and then places an
 * order. The window sends jobs to the service and the platform's order record changes, so the
 * tests poll `order.status` and `service.jobs` directly. Status 3 is an accepted order, 2 one
 * still waiting. Finished jobs are read as pages under `/jobs/`, counted from 1.
 */
import type { Page } from '@playwright/test'
import type { Order } from '../../src/api/OrderApi'
import { expect, labels, narrow, placeOrder, test, wide } from './fixtures'

/** What stands on the paper, line by line. */
const textOf = async (page: Page, address: string) => {
  // This leaves whatever the page showed. Given the shop's window, it ends the shop, so checks
  // that need it live come first.
  await page.goto(address)
  // Non-breaking spaces become plain ones, so that the expected tickets can be typed normally. A
  // job with several sections, as labels have, would make the locator fail.
  return (await page.locator('section').innerText()).replaceAll('\u00a0', ' ').trimEnd()
}

/**
 * A time without an offset is local to the test process, so 12:30 comes out as 12:30 if it is
 * formatted in the same zone.
 */
const seconds = (time: string) => Date.parse(time) / 1000
/**
 * The sums agree: goods 44 + 3 + 128.5 = 175.5, charges 1.5 + 1 + 4 = 6.5, less 8 gives 174. The
 * weighed item prints its `total_price` as given.
 */
const known: Partial<Order> = {
  merchant_number: 27,
  type_number: 'W027',
  channel: 2,
  delivery_method: 1,
  is_scheduled: 1,
  scheduled_time: seconds('2026-03-08T12:30:00'),
  order_time: seconds('2026-03-08T11:05:00'),
  order_number: '2026030811050000000001',
  remark: '少辣 <b>不要</b>香菜',
  tableware_num: -1,
  name: '欧阳娜娜',
  mobile: '13812345678',
  address: '青云路12号 3栋501室',
  goods: [
    { id: 1, title: '老街红烧牛肉面', standard: '大份', price: 22, goods_count: 2, total_price: 44, status: 1 },
    { id: 2, title: '溏心卤蛋', price: 3, goods_count: 1, total_price: 3, status: 1 },
    { id: 3, title: '酱牛腱', price: 26, goods_count: 1, total_price: 128.5, pay_by_weight: 1, weight: 650, status: 1 },
  ],
  box_price: 1.5,
  package_price: 1,
  delivery_price: '4',
  discounted_price: 8,
  pay_price: 174,
  goods_num: 4,
}

/**
 * 32 columns, where a Chinese character takes two. Names of goods have 14 of them: the noodles
 * with their size need 21, so their figures move to the line below.
 */
const ticket58 = `外卖 #27
老街牛肉面（总店）
微信小程序 平台配送
--------------------------------
预约 03-08 12:30 送达
备注：少辣 <b>不要</b>香菜
无需餐具
--------------------------------
商品          单价    数量  金额
* 老街红烧牛肉面-大份
              22.00   x2   44.00
溏心卤蛋      3.00    x1    3.00
酱牛腱        26.00   x650g 128.50
--------------------------------
餐盒费 1.50
打包费 1.00
配送费 4.00
优惠 -8.00
实付 ￥174.00
--------------------------------
欧**娜 138****5678
青云路12号 3栋501室
--------------------------------
下单时间：2026-03-08 11:05
订单号：2026030811050000000001
骑手扫码取餐
谢谢惠顾，欢迎再来`

/**
 * At 44 columns the names have 22, so the noodles' 21 fit beside their figures. `[^]` also matches
 * line breaks, which lets one match span the whole table.
 */
const ticket80 = ticket58.replaceAll('-'.repeat(32), '-'.repeat(44)).replace(
  /商品 [^]*128\.50/,
  `商品                  单价     数量     金额
* 老街红烧牛肉面-大份 22.00    x2      44.00
溏心卤蛋              3.00     x1       3.00
酱牛腱                26.00    x650g  128.50`,
)

test("a new order is printed by the shop's templates in both paper widths, character by character, and accepted", async ({
  demo,
  service,
  openShop,
  page,
}) => {
  await openShop([narrow, wide, labels])
  const order = placeOrder(demo.platform, known)
  await expect(page.getByText('您有新的订单，系统已为您自动接单')).toBeVisible()
  expect(order.status).toBe(3)
  await expect.poll(() => order.print_num).toBe(3)
  expect(service.jobs.map(({ title }) => title)).toEqual([
    '58mm小票打印机 - W027',
    '80mm小票打印机 - W027',
    '标签打印机 - W027',
  ])
  expect(await textOf(page, `${service.origin}/jobs/1`)).toBe(ticket58)
  expect(await textOf(page, `${service.origin}/jobs/2`)).toBe(ticket80)
  // The page still shows job 2. CSS has 96 pixels to an inch of 25.4 mm, so 80 mm are about 302.4
  // pixels.
  expect(
    await page.locator('section').evaluate((paper) => (paper.getBoundingClientRect().width * 25.4) / 96),
  ).toBeCloseTo(80, 1)
  // The lines of goods take exactly the room that the paper has.
  expect(await page.locator('section').evaluate((paper) => paper.scrollWidth <= paper.clientWidth)).toBe(true)
  await page.goto(`${service.origin}/jobs/3`)
  await expect(page.locator('section')).toHaveCount(4)
  await expect(page.locator('section').last()).toContainText('4/4')
})

test('each new order prints once, however many windows show the shop', async ({
  demo,
  service,
  openShop,
  page,
  context,
}) => {
  await openShop([narrow])
  const second = await openShop([narrow], await context.newPage())
  const orders = [placeOrder(demo.platform), placeOrder(demo.platform)]
  await expect.poll(() => orders.map(({ status }) => status)).toEqual([3, 3])
  expect(service.jobs).toHaveLength(2)
  // The window that printed goes; the other takes over.
  await page.close()
  // Nothing pending means that this window's request for the lock was granted. Both pages share a
  // context, without which they would not share locks.
  await expect.poll(() => second.evaluate(async () => (await navigator.locks.query()).pending?.length)).toBe(0)
  const next = placeOrder(demo.platform)
  await expect.poll(() => next.status).toBe(3)
  expect(service.jobs).toHaveLength(3)
})

test('an order that nothing printed is not accepted, and the shop hears why', async ({
  demo,
  service,
  openShop,
  page,
}) => {
  await openShop([{ ...narrow, action_type: ['pickup'] }])
  const passedOver = placeOrder(demo.platform)
  await expect(page.getByText('没有可打印此订单的打印机，请手动确认订单')).toBeVisible()
  await service.close()
  // The same printer does take this order, so the message is now about the failed print.
  const lost = placeOrder(demo.platform, { types: 2 })
  await expect(page.getByText('打印错误 请确认打印机状态，请手动确认订单')).toBeVisible()
  expect([passedOver.status, lost.status, service.jobs.length]).toEqual([2, 2, 0])
})

test('what a template brings along is cleaned, and each code shows its own text', async ({
  demo,
  service,
  openShop,
  page,
}) => {
  // Each script here, and the one in the remark, would set the title to its own number, so the
  // check of the title below notices if one ran.
  demo.platform.settings.set('ticket:1:ticket:order:0', {
    tmpl: '<BOLD onclick="x()">好</BOLD><img/src="x"/onerror="document.title=1"><script>document.title=2</script><b>{{ .Remark }}</b>@@@<QR>A {{ .Remark }}</QR>@@@<QR>B</QR>',
  })
  await openShop([narrow])
  placeOrder(demo.platform, { type_number: 'W007', remark: '<img src=x onerror="document.title=3">' })
  await expect.poll(() => service.jobs.length).toBe(1)
  await page.goto(`${service.origin}/jobs/1`)
  await expect(page.locator('section')).toContainText('<img src=x onerror="document.title=3">')
  await expect(page).toHaveTitle('58mm小票打印机 - W007')
  const codes = page.locator('section img[alt]')
  expect(await codes.evaluateAll((pictures) => pictures.map((one) => (one as HTMLImageElement).alt))).toEqual([
    'A <img src=x onerror="document.title=3">',
    'B',
  ])
  expect(
    new Set(await codes.evaluateAll((pictures) => pictures.map((one) => (one as HTMLImageElement).src))).size,
  ).toBe(2)
})

test('a guest who takes a queue number gets it on paper', async ({ demo, service, openShop, page }) => {
  await openShop([narrow])
  const { records } = demo.platform
  const type = records.tableTypes.rows.find(({ merchant_id }) => merchant_id === 1)!
  const [token] = demo.platform.sessions.keys()
  await fetch(`${demo.origin}/sys/merchant/pushQueue?id=${type.id}`, {
    headers: { 'X-Token': token!, 'X-Source': 'MERCHANT', 'Merchant-ID': '1' },
  })
  await expect.poll(() => service.jobs.length).toBe(1)
  expect(await textOf(page, `${service.origin}/jobs/1`)).toContain(
    `${type.title}${String(records.queues.get(type.id).given).padStart(3, '0')}\n老街牛肉面（总店）`,
  )
})

test('a printer that is installed meanwhile gets no tickets, and one that is gone is a printer error', async ({
  demo,
  service,
  openShop,
  page,
}) => {
  await openShop([wide])
  // A job names its printer by index. The newcomer in front shifts the others by one, so an index
  // remembered from before would now miss.
  service.printers.unshift('另存为 PDF')
  const order = placeOrder(demo.platform)
  await expect.poll(() => order.status).toBe(3)
  expect(service.printers[service.jobs[0]!.printer]).toBe(wide.title)

  service.printers.splice(service.printers.indexOf(wide.title), 1)
  const next = placeOrder(demo.platform)
  await expect(page.getByText('打印错误 请确认打印机状态，请手动确认订单')).toBeVisible()
  expect([next.status, service.jobs.length]).toEqual([2, 1])
})
