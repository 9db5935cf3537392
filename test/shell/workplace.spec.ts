/*
 * Browser tests of the console's frame: which screens are kept behind their tabs, when they are
 * created anew, and what a change of shop, area or permissions must drop or ask again. The tests
 * compare two kinds of trace. `mark` puts an attribute on the shown element, which lasts as long
 * as that element does, and `sent` lists a header of the requests in `demo.platform.seen`, often
 * from a length noted before the step. Failing, late or altered answers are queued in
 * `demo.platform.troubles` ahead of the navigation that meets them. Some steps call the router or
 * store of the running app directly.
 */
import type { Page } from '@playwright/test'
import type { Router } from 'vue-router'
import { expect, goTo, test } from '../fixtures'
import { holdAnswer, menu } from '../page'
import type { Demo } from '../signIn'

interface Globals {
  $router: Router
  $store: {
    dispatch: (action: string, payload: unknown) => Promise<unknown>
    state: { merchant: { merchantInfo: { id: number }; awaitOrderList: { remark: string }[] } }
  }
}
/**
 * Vue leaves the app on the element it was mounted on, which gives the tests a way to its router
 * and store.
 */
type AppRoot = HTMLElement & { __vue_app__: { config: { globalProperties: Globals } } }

const devices = '/business/config/printer/list'
const lockers = '/takeout/delivery/station/locker'

/**
 * A successful body for `troubles`, with 20000 as its code. The first test below has a local
 * `answer` of its own, which releases a held request instead.
 */
const answer = (data: object) => ({ code: 20000, data })
const tabs = (page: Page) => page.locator('#tags-view-container').getByRole('link')
const screen = (page: Page) => page.locator('.app-main > :not([data-leaving])')
const keyword = (page: Page) => page.getByPlaceholder('请输入设备名称')
/** Marks the shown screen's element: the mark is gone when the screen was created anew. */
const mark = (page: Page, text = 'kept') =>
  screen(page).evaluate((element, value) => element.setAttribute('data-mark', value), text)
const expectKept = (page: Page, text = 'kept') => expect(screen(page)).toHaveAttribute('data-mark', text)
const expectNew = (page: Page) => expect(screen(page)).not.toHaveAttribute('data-mark')

/** The values of a header in the matching requests since `from`. */
const sent = ({ platform }: Demo, path: RegExp, header: string, from = 0) =>
  platform.seen
    .slice(from)
    .filter((request) => request.method === 'GET' && path.test(request.path))
    .map(({ headers }) => headers[header])

/** Adds a route that shows the screen of `like`, in its frame or without one. */
const addRoute = (page: Page, path: string, like: string, { framed = true } = {}) =>
  page.locator('#app').evaluate(
    (root, { path, like, framed }) => {
      // This runs in the browser, where variables of the test do not exist; path and options are
      // therefore handed over as an argument.
      const { $router } = (root as AppRoot).__vue_app__.config.globalProperties
      // `matched` runs from the outermost record to the innermost, so the first is the frame and
      // the last the screen.
      const { matched } = $router.resolve(like)
      const top = matched[0]!
      // Vue Router keeps one route per name, so a second call on the same page would remove the
      // route added before.
      const leaf = { path, name: 'Added', component: matched.at(-1)!.components!.default! }
      if (!framed) $router.addRoute({ ...leaf, meta: { ...top.meta, frame: undefined } })
      else $router.addRoute({ path: '/added', component: top.components!.default, meta: top.meta, children: [leaf] })
    },
    { path, like, framed },
  )

test.describe('an address that brings another shop', () => {
  test('replaces the screen before it asks, and closes the tabs of the last shop', async ({ open, demo }) => {
    const page = await open('/business/order/list?mid=1', { as: 'merchant' })
    await mark(page)
    await goTo(page, devices)
    await expect(page.getByRole('button', { name: '删除' }).first()).toBeVisible()
    await keyword(page).fill('前台')

    const from = demo.platform.seen.length
    const answer = await holdAnswer(page, 'admin/info')
    const arrival = goTo(page, `${devices}?mid=2`)
    // While the codes are read, nothing of the last shop can be clicked.
    await expect(screen(page)).toHaveCount(0)
    answer()
    await arrival
    await expect(keyword(page)).toHaveValue('')
    await expect(tabs(page)).toHaveText(['工作台', '云设备'])
    // Waiting for a request of shop 2 comes first; the check below would also pass if nothing had
    // been sent yet.
    await expect.poll(() => sent(demo, /device|printerList/i, 'merchant-id', from)).toContain('2')
    expect(sent(demo, /./, 'merchant-id', from)).not.toContain('1')

    await goTo(page, '/business/order/list')
    await expectNew(page)
  })

  test('reads the shop, its modules, apps and ticket templates once', async ({ open, demo }) => {
    const page = await open('/dashboard', { as: 'merchant' })
    const from = demo.platform.seen.length
    await goTo(page, '/business/order/handle?mid=1')
    await expect(page.locator('.shop')).toBeVisible()
    await expect(page.getByRole('button', { name: '确认接单' }).first()).toBeVisible()
    // Four paths read once give four entries; a second read of one of them would make it five.
    // `filter(Boolean)` leaves out requests sent without a shop.
    const read = /^(merchant\/fetchMerchantInfo|mod\/modList|mod\/modAppList|order\/tmplList)$/
    await expect.poll(() => sent(demo, read, 'merchant-id', from).filter(Boolean)).toEqual(['1', '1', '1', '1'])
  })

  test('replaces a display that has no frame', async ({ open, demo }) => {
    const page = await open(`${devices}?mid=1`, { as: 'merchant' })
    await expect(keyword(page)).toBeVisible()
    await addRoute(page, '/business/display', devices, { framed: false })
    await goTo(page, '/business/display')
    await keyword(page).fill('前台')
    const from = demo.platform.seen.length
    await goTo(page, '/business/display?mid=2')
    await expect(keyword(page)).toHaveValue('')
    await expect.poll(() => sent(demo, /device|printerList/i, 'merchant-id', from)).toContain('2')
  })

  test('opens what the codes of that shop permit, and no more', async ({ open, demo }) => {
    const orders = '/business/order/list'
    const { troubles } = demo.platform
    // The account may be read more than once: each answer is the same while the shop is open.
    const answerWithoutOrders = () =>
      troubles.push({ path: 'admin/info', times: 9, data: answer({ info: { roles: ['takeout'] } }) })
    answerWithoutOrders()
    const page = await open('/business/index?mid=1', { as: 'merchant', saved: { merchant: { merchantId: 1 } } })
    await expect(screen(page)).toBeVisible()
    // The codes for shop 1 lack the order list, so its address ends at `/404`.
    expect(await goTo(page, `${orders}?mid=1`)).toBe('/404')
    // Emptied in place, since `troubles` is the platform's own array; a new array would not reach
    // it.
    troubles.length = 0
    expect(await goTo(page, `${orders}?mid=2`)).toBe(orders)
    // Queued again, so that going back to shop 1 has to drop what shop 2 permitted.
    answerWithoutOrders()
    expect(await goTo(page, `${orders}?mid=1`)).toBe('/404')
  })

  test('returns to the shown shop when the new screen cannot be loaded', async ({ open, demo }) => {
    const page = await open('/business/index?mid=1', { as: 'merchant' })
    await mark(page)
    // Stops the code of the new screen from loading, so the navigation to shop 2 fails on its way.
    await page.route(/MerchantDeviceList/, (route) => route.abort())
    await goTo(page, `${devices}?mid=2`).catch(() => {})
    await expect(page.getByText('页面加载失败')).toBeVisible()
    // The screen of shop 1 is back, but as a new element: the old one had been removed on the way
    // to shop 2.
    await expectNew(page)
    await expect(page).toHaveURL(/index\?mid=1$/)
    // The account was last read for shop 1 again, so the codes of shop 2 do not stay in force.
    expect(sent(demo, /^admin\/info/, 'merchant-id').at(-1)).toBe('1')
  })

  test('is given up for the shown address at any moment', async ({ open }) => {
    const page = await open(`${devices}?mid=1`, { as: 'merchant' })
    await expect(keyword(page)).toBeVisible()
    for (let turns = 0; turns < 10; turns++) {
      await page.locator('#app').evaluate(async (root, turns) => {
        const { $router } = (root as AppRoot).__vue_app__.config.globalProperties
        const shown = $router.currentRoute.value.fullPath
        const leaving = $router.push('/business/index?mid=2')
        // One `await undefined` yields one microtask turn. With 0 to 9 of them, the return hits
        // the first navigation at ten different points.
        for (let turn = 0; turn < turns; turn++) await undefined
        await $router.push(shown)
        // A superseded push resolves with a navigation failure instead of rejecting, so awaiting
        // it does not end the test.
        await leaving
      }, turns)
      await expect(keyword(page)).toBeVisible()
    }
  })

  test('still opens when the codes cannot be read, and asks again at the next screen', async ({ open, demo }) => {
    const page = await open('/business/index?mid=1', { as: 'merchant' })
    await expect(screen(page)).toBeVisible()
    const from = demo.platform.seen.length
    demo.platform.troubles.push({ path: 'admin/info', times: 1, code: 50000 })
    expect(await goTo(page, `${devices}?mid=2`)).toBe(devices)
    await goTo(page, '/business/order/list?mid=2')
    // The first `2` is the failed read, the second the repeat at the next screen.
    expect(sent(demo, /^admin\/info/, 'merchant-id', from)).toEqual(['2', '2'])
  })
})

test('two windows on two shops each keep their own settings and held orders', async ({ open, demo, context }) => {
  const shopState = (page: Page) =>
    page.locator('#app').evaluate((root) => {
      const { merchant } = (root as AppRoot).__vue_app__.config.globalProperties.$store.state
      return { shop: merchant.merchantInfo.id, held: merchant.awaitOrderList.map(({ remark }) => remark) }
    })
  const hold = (page: Page, remark: string) =>
    page.locator('#app').evaluate((root, remark) => {
      const { $store } = (root as AppRoot).__vue_app__.config.globalProperties
      return $store.dispatch('merchant/setAwaitOrderList', [{ remark }])
    }, remark)
  const first = await open(`${devices}?mid=1`, { as: 'merchant' })
  await expect(keyword(first)).toBeVisible()
  const second = await open(`${devices}?mid=2`, { page: await context.newPage() })
  await expect(keyword(second)).toBeVisible()
  await hold(second, '二号店')
  // The windows are processes of their own: each learns a little later what the other has saved.
  await expect.poll(() => first.evaluate(() => JSON.stringify(localStorage))).toContain('二号店')
  // Saved after the other shop's orders have reached this window's storage, so that this later
  // save would overwrite them if shops were not kept apart.
  await hold(first, '一号店')

  const dashboard = await open('/dashboard', { page: await context.newPage() })
  await expect(screen(dashboard)).toBeVisible()
  for (const [page, shop, remark] of [
    [second, 2, '二号店'],
    [first, 1, '一号店'],
  ] as const) {
    const from = demo.platform.seen.length
    // The reload empties the memory, so shop and held orders have to come from the address and the
    // storage.
    await page.reload()
    await expect(keyword(page)).toBeVisible()
    await expect.poll(() => shopState(page)).toEqual({ shop, held: [remark] })
    await expect.poll(() => sent(demo, /device|printerList/i, 'merchant-id', from)).toEqual([String(shop)])
  }
})

test("leaving a shop's console drops the shop before the next screen asks", async ({ open, demo }) => {
  const page = await open('/business/order/list?mid=1', { as: 'admin' })
  await mark(page)
  await goTo(page, lockers)
  await expect(tabs(page)).toHaveText(['工作台', '取货柜'])
  // It is read once more if the connection, which names the module, is renewed only then.
  await expect.poll(() => [...new Set(sent(demo, /box/i, 'merchant-id'))]).toStrictEqual([undefined])
})

test.describe('another area', () => {
  test('whose modules cannot be read once asks for them again at the next step', async ({ open, demo }) => {
    const page = await open('/dashboard', { as: 'agent' })
    await expect(page.getByRole('article').first()).toBeVisible()
    // Ninety-nine failures outlast repeated attempts during this step, and emptying the list
    // afterwards lets the next one succeed.
    demo.platform.troubles.push({ path: 'mod/modList', times: 99, status: 502 })
    await goTo(page, `${lockers}?area=1`)
    demo.platform.troubles.length = 0
    const from = demo.platform.seen.length
    await goTo(page, '/sv/index?area=1')
    await expect.poll(() => sent(demo, /modList/, 'x-area', from)).toEqual(['1'])
  })

  test('in the address replaces the screen', async ({ open, demo }) => {
    const page = await open(`${lockers}?area=1`, { as: 'agent' })
    await mark(page)
    await goTo(page, `${lockers}?area=2`)
    await expectNew(page)
    // No `from` here, so this covers the whole test: one read per area, in the order they were
    // opened.
    await expect.poll(() => sent(demo, /box/i, 'x-area')).toEqual(['1', '2'])
  })

  test("brought with one of its shops shows that shop's name", async ({ open }) => {
    const page = await open(`${devices}?mid=1&area=1`, { as: 'agent' })
    await expect(page.getByRole('banner')).toContainText('老街牛肉面')
    await goTo(page, `${devices}?mid=3&area=2`)
    await expect(page.getByRole('banner')).toContainText('邻里鲜生超市')
    await page.goBack()
    await expect(page.getByRole('banner')).toContainText('老街牛肉面')
  })

  test('chosen in a screen leaves that screen, and drops the other kept ones', async ({ open }) => {
    const page = await open('/takeout/order/list?area=1', { as: 'agent' })
    await mark(page)
    await goTo(page, lockers)
    await mark(page, 'chooser')
    // As the link selector does.
    await page
      .locator('#app')
      .evaluate((root) => (root as AppRoot).__vue_app__.config.globalProperties.$store.dispatch('agent/setAreaId', 2))
    await expect(page).toHaveURL(/locker\?area=2$/)
    // The screen in which the area was chosen keeps its element, unlike one whose address brings a
    // new area.
    await expectKept(page, 'chooser')
    await goTo(page, '/takeout/order/list')
    await expectNew(page)
    await tabs(page).getByText('取货柜').click()
    await expectKept(page, 'chooser')
  })
})

test.describe('kept screens', () => {
  test('a list keeps its state under any route name, and reads its page again', async ({ open, demo }) => {
    const page = await open('/business/order/list?mid=1', { as: 'merchant' })
    await mark(page)
    await goTo(page, devices)
    await keyword(page).fill('前台')
    // The first rows have to be there before `from` is noted, or their request could be counted
    // with the later one.
    await expect(page.getByRole('button', { name: '删除' }).first()).toBeVisible()
    await tabs(page).getByText('订单列表').click()
    await expectKept(page)
    const from = demo.platform.seen.length
    await tabs(page).getByText('云设备').click()
    await expect(keyword(page)).toHaveValue('前台')
    // The text stays, yet the list is read once more: one request after the return.
    await expect.poll(() => sent(demo, /device|printerList/i, 'merchant-id', from)).toEqual(['1'])
  })

  test('"刷新" creates one screen anew, which is kept again, and leaves the others', async ({ open }) => {
    const page = await open('/business/order/list?mid=1', { as: 'merchant' })
    const refreshTab = async (title: string) => {
      await tabs(page).getByText(title).click({ button: 'right' })
      await page.locator('#tags-view-container').getByText('刷新').click()
    }
    await mark(page, 'orders')
    await goTo(page, devices)
    for (const refresh of [() => page.getByRole('button', { name: '刷新' }).click(), () => refreshTab('云设备')]) {
      await mark(page)
      await refresh()
      await expectNew(page)
      await expect(page).toHaveURL(/#\/business\/config\/printer\/list\?mid=1$/)
      await mark(page, 'refreshed')
      await tabs(page).getByText('订单列表').click()
      await expectKept(page, 'orders')
      await tabs(page).getByText('云设备').click()
      await expectKept(page, 'refreshed')
    }
    // This tab is not the shown one; refreshing it also leads to it.
    await refreshTab('订单列表')
    await expect(page).toHaveURL(/#\/business\/order\/list\?mid=1$/)
    await expectNew(page)
  })

  test('each id has its own, a query has not, and at most 30 are kept', async ({ open }) => {
    const page = await open('/member/group', { as: 'admin' })
    await expect(screen(page)).toBeVisible()
    await addRoute(page, '/added/:id', '/member/group')
    for (const id of ['1', '2', '3']) {
      await goTo(page, `/added/${id}`)
      await expectNew(page)
      await mark(page, id)
    }
    await page.locator('#tags-view-container').getByRole('button').last().click()
    await expectKept(page, '2')
    // This visit also makes 1 more recent than 2, which decides below which of them is dropped.
    await goTo(page, '/added/1?tab=2')
    await expectKept(page, '1')

    // Already kept are the group page, 2 and 1, in order of last visit. Ids 3 to 31 bring 29 more,
    // 32 in all; the limit of 30 drops the two oldest, so 1 is still there and 2 is created anew.
    for (let id = 3; id <= 31; id++) await goTo(page, `/added/${id}`)
    await goTo(page, '/added/1')
    await expectKept(page, '1')
    await goTo(page, '/added/2')
    await expectNew(page)
  })

  test('a form on the page is kept until it has saved', async ({ open }) => {
    const settings = '/takeout/config/order/delivery'
    const page = await open(settings, { as: 'admin' })
    const save = page.getByRole('button', { name: /^(保存|提交)/ })
    await expect(save).toBeVisible()
    await mark(page)
    const amount = page.locator('.record-form .number-input input').first()
    await amount.fill('4')
    await amount.blur()
    await addRoute(page, '/added/:id', lockers)
    // Thirty-one other screens exceed the limit, yet the form with unsaved input has to stay.
    for (let id = 1; id <= 31; id++) await goTo(page, `/added/${id}`)
    // Another app was switched on.
    await page
      .locator('#app')
      .evaluate((root) =>
        (root as AppRoot).__vue_app__.config.globalProperties.$store.dispatch('admin/changeRoles', {}),
      )
    // Of the added screens one tab is left, whose title does not matter; the form has kept its
    // own.
    await expect(tabs(page)).toHaveText(['工作台', '区域配送', /./])
    await goTo(page, settings)
    await expectKept(page)
    await expect(amount).toHaveValue('4')
    await save.click()
    await expect(page.getByRole('alert').filter({ hasText: '成功' })).toBeVisible()
    // Saving does not replace the shown screen; it just ends its protection, so the form is new
    // after leaving and coming back.
    await expectKept(page)
    await goTo(page, lockers)
    await goTo(page, settings)
    await expectNew(page)
  })
})

test("a shop's menu leads to the in-store pages and back, while that module is on", async ({ open }) => {
  const page = await open('/business/index?mid=1', { as: 'merchant' })
  const menu = page.getByRole('navigation', { name: '模块菜单' })
  await menu.getByRole('link', { name: '店内' }).click()
  await expect(page).toHaveURL(/#\/business\/store\/.+mid=1$/)
  await page.getByRole('link', { name: '返回后台' }).click()
  await expect(page).toHaveURL(/#\/business\/index\?mid=1$/)

  // Shop 3 has no in-store module.
  await goTo(page, '/business/index?mid=3')
  await expect(menu.getByRole('link', { name: '订单' })).toBeVisible()
  // Checked after 订单 has appeared, because a menu that is not loaded yet has no 店内 either.
  await expect(menu.getByRole('link', { name: '店内' })).toHaveCount(0)
})

test('an app that was switched off leaves the menu, also when the account cannot be read again', async ({
  open,
  demo,
}) => {
  const page = await open('/business/store/table/board?mid=2', { as: 'merchant' })
  await expect(menu(page, '店内菜单')).toBeVisible()
  // The apps come back empty while the account fails once, so the menu has to be shortened without
  // the account's answer.
  demo.platform.troubles.push(
    { path: 'mod/modAppList', times: 9, data: answer({ items: [] }) },
    { path: 'admin/info', times: 1, status: 502 },
  )
  await goTo(page, '/business/config/index/baseConfig')
  await expect(menu(page, '模块菜单').getByRole('link', { name: '营销' })).toBeVisible()
  await expect(menu(page, '模块菜单').getByRole('link', { name: '推广' })).toHaveCount(0)
})

test('a middle click closes a tab, and does nothing on the dashboard', async ({ open, context }) => {
  const page = await open('/member/group', { as: 'admin' })
  await tabs(page).getByText('工作台').click({ button: 'middle' })
  await tabs(page).getByText('会员分组').click({ button: 'middle' })
  await expect(tabs(page)).toHaveText(['工作台'])
  await expect(page).toHaveURL(/#\/dashboard$/)
  // The tabs are links, and a middle click on a link would normally open a new window; there must
  // still be one page.
  expect(context.pages()).toHaveLength(1)
})

test('an address changed while the account is still being read is the one that opens', async ({ open, demo }) => {
  demo.platform.troubles.push({ path: 'admin/info', times: 1, delay: 1500 })
  const page = await open('/dashboard', { as: 'admin' })
  // Waits until the account request is out, so that the address changes within its delay of 1.5
  // seconds.
  await expect.poll(() => sent(demo, /^admin\/info/, 'x-source')).not.toEqual([])
  await page.evaluate(() => (location.hash = '/member/group'))
  await expect(tabs(page)).toHaveText(['工作台', '会员分组'])
  await expect(page).toHaveURL(/#\/member\/group$/)
})

test('advice that names no permission offers its settings to everybody', async ({ open, demo }) => {
  // An empty `roles` list must be read as no restriction, so the button stays enabled.
  const point = { title: '店铺评分', score: 50, router: '/business/order/list', roles: [] }
  demo.platform.troubles.push({
    path: 'merchant/fetchShopPoints',
    times: 9,
    data: answer({ score: 50, points: [point] }),
  })
  const page = await open('/business/index?mid=1', { as: 'merchant' })
  await expect(page.getByRole('button', { name: '去设置' })).toBeEnabled()
})
