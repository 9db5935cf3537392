/*
 * Browser tests that run several windows of one browser context side by side and check that none
 * takes over the account, area or shop of another. Pages of a context share their storage, so a
 * sign-in or reload in one window puts the others to the test. Much of the proof comes from
 * `watchSenders`, which gathers the headers of a page's requests from the moment it is attached;
 * where it is attached therefore decides which steps are judged. Other checks read the address,
 * the menus and the requests that the demo platform has seen.
 */
import type { Page } from '@playwright/test'
import { expect, goTo, test } from '../fixtures'
import { counterOf } from '../instore/counter'

/** In whose name, and for which area and shop, a window's requests went out. */
function watchSenders(page: Page) {
  // A set folds equal senders, so a single entry at the end means that the requests agreed.
  const senders = new Set<string>()
  page.on('request', (request) => {
    if (!new URL(request.url()).pathname.startsWith('/sys/')) return
    const headers = request.headers()
    // An absent header becomes `-`, which keeps the positions: an agent in area 1 without a shop
    // gives `AGENT 1 -`.
    const [token, ...others] = ['x-token', 'x-source', 'x-area', 'merchant-id'].map((name) => headers[name] ?? '-')
    // Eight characters of the token and a space make nine, which is why the tests cut with
    // `slice(9)`. A request without a token would start as `- AGENT 1 -`, be cut to ` -` and fail
    // the comparison.
    senders.add([token!.slice(0, 8), ...others].join(' '))
  })
  return senders
}
const frame = (page: Page) => page.getByRole('button', { name: '账户' })
/**
 * A screen that is on its way out carries `data-leaving` and is passed over, so the locator does
 * not match two during a change.
 */
const screen = (page: Page) => page.locator('.app-main > :not([data-leaving])')

async function signInAt(page: Page, account: string) {
  await page.getByRole('textbox', { name: '请输入用户名' }).fill(account)
  await page.getByRole('textbox', { name: '请输入密码' }).fill('lumaro')
  await page.keyboard.press('Enter')
}

test('windows with different accounts, shops and areas each keep their own in every module, also when reloaded', async ({
  open,
  context,
}) => {
  const openWindow = async (address: string) => open(address, { page: await context.newPage() })
  const north = await open('/takeout?area=1', { as: 'agent' })
  await expect(frame(north)).toBeVisible()
  const south = await openWindow('/takeout?area=2')
  await expect(frame(south)).toBeVisible()
  const owner = await openWindow('/merchant')
  await signInAt(owner, 'merchant')
  await expect(owner).toHaveURL(/dashboard$/)
  await goTo(owner, '/business/index?mid=2')
  const operator = await openWindow('/login')
  await signInAt(operator, 'admin')
  await expect(operator).toHaveURL(/dashboard$/)

  // The watchers are attached after the sign-ins, whose requests would otherwise count as further
  // senders.
  const windows = [
    { page: north, scope: 'area=1', places: ['/takeout', '/store', '/scrm', '/sv', '/im'], sender: 'AGENT 1 -' },
    { page: owner, scope: 'mid=2', places: ['/business/order', '/business/store', '/message'], sender: 'MERCHANT - 2' },
    { page: south, scope: 'area=2', places: ['/takeout', '/operation'], sender: 'AGENT 2 -' },
    { page: operator, scope: '', places: ['/member', '/agent', '/takeout', '/scrm'], sender: 'SYS - -' },
  ].map((one) => ({ ...one, senders: watchSenders(one.page) }))

  // The first window has the longest list, five places, so its indexes serve for the others too.
  // At step 3 `north` goes to `/sv` and `operator` to `/scrm`, while `owner` and `south` have run
  // out and are skipped.
  for (const step of windows[0]!.places.keys()) {
    for (const { page, places, scope } of windows) {
      const place = places[step]
      if (!place) continue
      expect(await goTo(page, place)).toContain(place)
      await page.reload()
      await expect(screen(page)).toBeVisible()
      await expect(page).toHaveURL(new RegExp(`${place}.*${scope}$`))
    }
  }
  for (const { senders, sender } of windows) expect([...senders].map((one) => one.slice(9))).toEqual([sender])
  // Four windows, three tokens: both agent windows share one sign-in.
  expect(new Set(windows.flatMap(({ senders }) => [...senders].map((one) => one.slice(0, 8)))).size).toBe(3)
})

test('on the way into a shop the old menu stays until the navigation has arrived', async ({ open, demo }) => {
  const page = await open('/dashboard', { as: 'merchant' })
  const menu = page.getByRole('navigation', { name: '主菜单' })
  await expect(menu.getByRole('link').first()).toBeVisible()
  // The observer notes a changed text only while the old menu is still in the document; what
  // happens after it is removed was not visible.
  await menu.evaluate((element) => {
    const shown = element.textContent
    new MutationObserver(() => {
      if (element.isConnected && element.textContent !== shown)
        document.body.dataset.flashed = element.textContent ?? ''
    }).observe(element, { subtree: true, childList: true, characterData: true })
  })
  // Holding the account's answer back for 1.5 seconds gives an early change of the menu time to
  // show.
  demo.platform.troubles.push({ path: 'admin/info', times: 1, delay: 1500 })
  await goTo(page, '/business/index?mid=2')
  await expect(page.getByRole('navigation', { name: '模块菜单' })).toBeVisible()
  await expect(page.locator('body')).not.toHaveAttribute('data-flashed')
})

test('a module that the chosen area switches on can be entered from the dashboard', async ({ open }) => {
  const page = await open('/dashboard', { as: 'agent' })
  await page.getByRole('article').first().getByRole('button').click()
  await page.getByRole('article').filter({ hasText: 'Sorvina' }).getByRole('link').click()
  await expect(page).toHaveURL(/#\/sv\/index\?area=1$/)
})

test('a window opened from another goes on in its account, whoever has signed in since', async ({ open, context }) => {
  const operator = await open('/takeout/merchant/base/list', { as: 'admin' })
  await expect(screen(operator)).toBeVisible()
  const owner = await open('/merchant', { page: await context.newPage() })
  // The merchant is now the latest sign-in of the browser, which the windows opened below must not
  // pick up.
  await signInAt(owner, 'merchant')
  await expect(owner).toHaveURL(/dashboard$/)

  for (const openWindow of [
    () => operator.getByRole('button', { name: '管理', exact: true }).first().click(),
    () =>
      operator
        .getByRole('navigation', { name: '模块菜单' })
        .getByRole('link')
        .first()
        .click({ modifiers: ['Control'] }),
  ]) {
    const opening = context.waitForEvent('page')
    await openWindow()
    const opened = await opening
    await expect(frame(opened)).toBeVisible()
    const senders = watchSenders(opened)
    // The watcher came too late for the first load, so the page is loaded again under its eyes.
    await opened.reload()
    await expect(frame(opened)).toBeVisible()
    expect([...senders].every((sender) => sender.slice(9).startsWith('SYS'))).toBe(true)
  }
})

test('a copied link opens the same shop and area, and asks for no other', async ({ open, context, demo }) => {
  const shop = demo.platform.records.merchants.rows.find(({ area_id }) => area_id === 2)!
  const first = await open('/business/order/list?area=1&mid=1', { as: 'agent' })
  await expect(screen(first)).toBeVisible()
  const page = await context.newPage()
  const senders = watchSenders(page)
  await open(`/business/order/list?area=2&mid=${shop.id}`, { page })
  await expect(screen(page)).toBeVisible()
  // Looks at the latest request to the path, since `seen` also holds those of the first window.
  const askedFor = (path: string) =>
    demo.platform.seen.filter((one) => one.path === path).at(-1)?.headers['merchant-id']
  await expect.poll(() => askedFor('merchant/storeConfig')).toBe(String(shop.id))
  // One sender for the whole load: nothing went out for area 1, for shop 1 or without a shop.
  expect([...senders].map((sender) => sender.slice(9))).toEqual([`AGENT 2 ${shop.id}`])

  await goTo(page, '/message/index')
  await expect(page.getByRole('banner')).toContainText(shop.title)
})

test('a link opened in a new window keeps the area of its window', async ({ open, context }) => {
  const north = await open('/takeout/order/list?area=1', { as: 'agent' })
  await expect(screen(north)).toBeVisible()
  const south = await open('/takeout/order/list?area=2', { page: await context.newPage() })
  const link = north.getByRole('navigation', { name: '模块菜单' }).getByRole('link').nth(2)
  for (const openWindow of [
    () => link.click({ button: 'middle' }),
    async () => {
      await link.focus()
      await north.keyboard.press('Control+Enter')
    },
  ]) {
    // Reloading `south` before both openings makes area 2 the last one loaded, so area 1 has to
    // come from `north`.
    await south.reload()
    await expect(screen(south)).toBeVisible()
    await north.bringToFront()
    const opening = context.waitForEvent('page')
    await openWindow()
    const opened = await opening
    await expect(screen(opened)).toBeVisible()
    await expect(opened).toHaveURL(/area=1$/)
  }
})

test('a window that is signed out, or whose sign-in has ended, does not become that of another account', async ({
  open,
  context,
  demo,
}) => {
  const operator = await open('/member/group', { as: 'admin' })
  await expect(screen(operator)).toBeVisible()
  const second = await open('/member/group', { page: await context.newPage() })
  await expect(screen(second)).toBeVisible()
  const owner = await open('/merchant', { page: await context.newPage() })
  await signInAt(owner, 'merchant')
  await expect(owner).toHaveURL(/dashboard$/)

  await frame(operator).click()
  await operator.getByRole('menuitem', { name: '注销' }).click()
  await expect(operator).toHaveURL(/login$/)
  await operator.goto(`${demo.origin}/#/member/group`)
  // Going to an address that differs in its hash does not load the document anew; the reload does.
  await operator.reload()
  await expect(operator).toHaveURL(/login\?redirect=\/member\/group$/)

  // The same sign-in has ended here too.
  await expect(second).toHaveURL(/login\?redirect=\/member\/group$/)
  await signInAt(second, 'admin')
  await expect(screen(second)).toBeVisible()
  // The new sign-in of the same account lets this window in as well, which the merchant's sign-in
  // did not.
  await operator.reload()
  await expect(operator).toHaveURL(/#\/member\/group$/)
  await owner.reload()
  await expect(owner).toHaveURL(/dashboard$/)
  await expect(frame(owner)).toBeVisible()
})

test('a link to an area or a shop that is refused leads back to the console, signed in', async ({ open, demo }) => {
  // `times` counts the refused answers; they are queued right before the navigation that should
  // meet them.
  const refuse = (times: number) =>
    demo.platform.troubles.push({ path: 'admin/info', times, data: { code: 40003, msg: '没有权限' } })
  refuse(1)
  const page = await open('/business/order/list?area=7&mid=7', { as: 'agent' })
  const back = page.getByRole('button', { name: '返回控制台' })
  await back.click()
  await expect(page.getByRole('article').first()).toContainText('青禾城')
  await goTo(page, '/takeout/order/list?area=1')
  await expect(screen(page)).toBeVisible()
  refuse(1)
  await goTo(page, '/takeout/order/list?area=7').catch(() => {})
  // Attached after the refused navigation, so the list holds the way back alone, which must name
  // neither area 7 nor a shop.
  const senders = watchSenders(page)
  await back.click()
  await expect(page.getByRole('article').first()).toContainText('青禾城')
  expect([...senders].map((sender) => sender.slice(9))).toEqual(['AGENT - -'])
})

test("a customer's display keeps its account, and follows the cashier of its own shop only", async ({
  open,
  context,
  demo,
}) => {
  const cashier = await open('/business/store/cashier/order/0?mid=1', { as: 'merchant' })
  const display = await open('/business/store/secondaryScreen?type=1&mid=1', { page: await context.newPage() })
  await expect(display.getByText('当前还未点单哦~')).toBeVisible()
  await cashier.bringToFront()
  await counterOf(cashier, demo).touch('酱香鸭脖')
  await expect(display.getByText('酱香鸭脖')).toBeVisible()

  const operator = await open('/login', { page: await context.newPage() })
  await signInAt(operator, 'admin')
  await expect(operator).toHaveURL(/dashboard$/)
  // This cashier runs in the same browser but for shop 2, and the display of shop 1 has to ignore
  // it.
  expect(await goTo(operator, '/business/store/cashier/order/0?mid=2')).toContain('cashier')
  await expect(operator.getByText('点选商品，或扫描商品条码')).toBeVisible()
  const senders = watchSenders(display)
  // The first look leaves the display as it is, the second loads it again, so the goods have to
  // outlast a reload too.
  for (const look of [() => undefined, () => display.reload()]) {
    await look()
    await expect(display.getByText('酱香鸭脖')).toBeVisible()
  }
  expect([...senders].map((sender) => sender.slice(9))).toEqual(['MERCHANT - 1'])
})
