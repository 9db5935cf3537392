/*
 * Checks that a failed read is shown as a failure and never as an empty or zero result. A table of
 * cases yields one test per refused path, which opens a page with the path broken, looks for the
 * alert, mends the path and presses reload. Two further tests cover a picker in a dialog and the
 * building filter, whose two reads fail independently. Failures are queued in the demo's
 * `troubles` and end when that list is emptied.
 */
import { expect, test } from '../fixtures'

/**
 * `what` begins the failure's text, as in 订单加载失败. `never` is what the page would show for an empty
 * answer or a plain value, and must not appear. `ORDER` is replaced by a real id when the test
 * runs.
 */
const cases = [
  { address: '/business/order/handle?mid=1', path: 'order/orderFilter', what: '订单', never: '没有等待接单的订单' },
  { address: '/business/order/handle?mid=1', path: 'order/survey', what: '各状态的订单数', never: '暂无订单' },
  { address: '/takeout/order/detail?order_id=ORDER', path: 'order/orderLog', what: '日志', never: '暂无日志' },
  {
    address: '/takeout/order/detail?order_id=ORDER',
    path: 'delivery/orderListById',
    what: '配送订单',
    never: '暂无配送订单',
  },
  { address: '/store/order/refundList', path: 'merchant/fetchRefundOrderList', what: '列表', never: '没有退款申请' },
  {
    address: '/business/config/printer/list?mid=1',
    path: 'merchant/fetchCloudPrinterList',
    what: '列表',
    never: '还没有云设备',
  },
  { address: '/business/index?mid=1', path: 'admin/merchantOrderStatistic', what: '今日数据', never: '营业总额' },
  { address: '/business/index?mid=1', path: 'merchant/fetchMerchantWallet', what: '钱包余额', never: '￥0.00' },
  { address: '/business/index?mid=1', path: 'merchant/fetchShopPoints', what: '店铺分', never: '计算中' },
]

for (const { address, path, what, never } of cases) {
  test(`a refused ${path} is no empty answer, and is read again`, async ({ open, demo: { platform } }) => {
    platform.troubles.push({ path, times: Infinity, status: 502 })
    // The detail page needs an existing order; the demo must hold one of this type and status, or
    // the test stops at `delivered.id`.
    const delivered = platform.records.orders.rows.find(({ types, status }) => types === 1 && status === 5)!
    const page = await open(address.replace('ORDER', String(delivered.id)), { as: 'admin' })
    const failure = page.getByRole('alert').filter({ hasText: `${what}加载失败` })
    await expect(failure).toBeVisible()
    await expect(page.getByText(never)).toHaveCount(0)

    platform.troubles.length = 0
    // The wait is set up before the click and ignores refused answers. Awaiting it ties the
    // vanished alert to a successful read and not just to a new attempt.
    const answer = page.waitForResponse((response) => response.url().includes(path) && response.ok())
    await failure.getByRole('button', { name: '重新加载' }).click()
    await answer
    await expect(failure).toBeHidden()
  })
}

test('a picker says that its read failed', async ({ open, demo: { platform } }) => {
  const page = await open('/takeout/delivery/station/locker', { as: 'admin' })
  // The page has to finish its own reads first, since the `*` that follows breaks every path, not
  // just the picker's.
  await expect(page.getByRole('button', { name: '复制ID' }).first()).toBeVisible()
  platform.troubles.push({ path: '*', times: Infinity, status: 502 })
  await page.getByText('选择区域').click()
  const picker = page.getByRole('dialog')
  await expect(picker.getByText('列表加载失败')).toBeVisible()
  platform.troubles.length = 0
  await picker.getByRole('button', { name: '重新加载' }).click()
  await expect(picker.locator('.el-table__row').first()).toBeVisible()
})

test('the building filter says that its settings or its zones were not read', async ({ open, demo: { platform } }) => {
  // The settings fail once, so pressing the failed filter reads them successfully. The zones go on
  // failing until the list is emptied, which brings up the second failure inside the opened
  // filter.
  platform.troubles.push(
    { path: 'config/floor', times: 1, status: 502 },
    { path: 'delivery/floorList', times: Infinity, status: 502 },
  )
  const page = await open('/takeout/member/address', { as: 'admin' })
  await page.getByRole('button', { name: '楼宇筛选加载失败' }).click()
  await page.getByPlaceholder('请选择楼宇').click()
  const failure = page.getByRole('alert').filter({ hasText: '楼宇加载失败' })
  await expect(failure).toBeVisible()
  platform.troubles.length = 0
  await failure.getByRole('button', { name: '重新加载' }).click()
  await expect(page.locator('.el-cascader-node').first()).toBeVisible()
  await expect(failure).toBeHidden()
})
