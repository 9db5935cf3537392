/*
 * Tests what surrounds the screens: menus, tabs, search, appearance, sign-out, narrow windows and
 * the console of a single shop. Most tests open a page under a role, move on with goTo or the
 * menu, and compare the visible frame with the stored state or the running store. Marks put on an
 * element tell a kept screen from a rebuilt one. Changes made elsewhere are played by writing to
 * demo.platform, after which the page must reload or let time pass to learn of them.
 */
import type { Page } from '@playwright/test'
import { expect, goTo, test } from '../fixtures'
import { menu } from '../page'

/**
 * Gives what would survive a reload. It reads once without waiting, so callers poll it when the
 * write may still be under way.
 */
const persisted = (page: Page) =>
  page.evaluate(
    () =>
      JSON.parse(localStorage.getItem('Zozadize-Console-Persisted')!) as {
        merchant?: { merchantId?: number }
        settings?: { themeDef?: string }
      },
  )
/**
 * Reads the live store through the Vue application that hangs on #app, so it shows what the
 * cashier would work with now and not what is stored.
 */
const heldOrders = (page: Page) =>
  page.evaluate(() => {
    const app = document.querySelector('#app') as Element & {
      __vue_app__: { config: { globalProperties: { $store: { state: { merchant: { awaitOrderList: unknown[] } } } } } }
    }
    return app.__vue_app__.config.globalProperties.$store.state.merchant.awaitOrderList
  })
/** A group of which one page is built stands in the menu as that page. */
async function followMenu(page: Page, group: string, title: string) {
  const entry = menu(page, '主菜单').getByRole('link', { name: title })
  // isVisible answers at once without waiting. Were the menu not drawn yet, the entry would count
  // as hidden and the click would go to a group that may not exist as a button.
  await expect(menu(page, '主菜单').getByRole('link', { name: '工作台' })).toBeVisible()
  if (!(await entry.isVisible())) await menu(page, '主菜单').getByRole('button', { name: group }).click()
  await entry.click()
}
const tabs = (page: Page) => page.locator('#tags-view-container')
const heldOrder = { await_id: 7, table_id: 3, order_id: 0, goods_list: [], created_at: 1, total_price: 20 }

test.describe('platform frame', () => {
  test('the menu leads to screens, each with its tab; closing the shown one returns to the last', async ({ open }) => {
    const page = await open('/dashboard', { as: 'admin' })
    await followMenu(page, '会员管理', '会员分组')
    await expect(page).toHaveURL(/#\/member\/group$/)
    await expect(menu(page, '主菜单').getByRole('link', { name: '会员分组' })).toHaveAttribute('aria-current', 'page')
    // The crumbs are compared as one text, so 会员管理 and 会员分组 stand together without a separator.
    await expect(page.getByRole('navigation', { name: '当前位置' })).toHaveText('会员管理会员分组')

    await expect(tabs(page).getByRole('link')).toHaveText(['工作台', '会员分组'])
    // The workbench tab cannot be closed, which leaves a screen to return to when the others are
    // gone.
    await expect(tabs(page).getByRole('button', { name: '关闭工作台' })).toHaveCount(0)
    await tabs(page).getByRole('button', { name: '关闭会员分组' }).click()
    await expect(page).toHaveURL(/#\/dashboard$/)
    await expect(tabs(page).getByRole('link')).toHaveText(['工作台'])
  })

  test("a module's folded menu stays in sight when the screen changes", async ({ open }) => {
    const page = await open('/takeout/delivery/account/list', { as: 'admin' })
    await page.getByRole('button', { name: '收起菜单' }).click()
    // A module's menu folds to 100px, while the platform's menu in the next test folds to 54px.
    // Waiting for the width also waits for the folding to end.
    await expect(page.locator('.frame-sidebar')).toHaveCSS('width', '100px')
    await goTo(page, '/takeout/delivery/account/logList')
    await expect(page.getByText('发生额(元)')).toBeVisible()
    await expect(menu(page, '模块菜单')).toBeInViewport({ ratio: 0.9 })
  })

  test('a folded menu shows its groups beside it, and stays folded after a reload', async ({ open }) => {
    const page = await open('/member/group', { as: 'admin' })
    await expect(page.locator('.frame-sidebar')).toHaveCSS('width', '220px')
    await page.getByRole('button', { name: '收起菜单' }).click()
    await expect(page.locator('.frame-sidebar')).toHaveCSS('width', '54px')
    await page.reload()
    await expect(page.locator('.frame-sidebar')).toHaveCSS('width', '54px')
    // The link is still hidden here and a search by role would skip it, hence the plain selectors.
    // Nested items that contain the link match as well; first() takes the outermost, which opens
    // the group on hover.
    await menu(page, '主菜单')
      .locator('li', { has: page.locator('a', { hasText: '会员分组' }) })
      .first()
      .hover()
    await expect(menu(page, '主菜单').getByRole('link', { name: '会员分组' })).toBeVisible()
  })

  test("a module's home, which has one column, neither folds nor unfolds the menu", async ({ open }) => {
    const page = await open('/takeout/index', { as: 'admin' })
    // In the first round the menu is unfolded before and after the module's home, then gets folded
    // by the click. In the second it must still be folded, so the button reads 展开菜单.
    for (const choice of ['收起菜单', '展开菜单']) {
      await goTo(page, '/takeout/index')
      await expect(page.getByRole('button', { name: '展开菜单' })).toBeDisabled()
      await goTo(page, '/member/group')
      await expect(page.getByRole('button', { name: choice })).toBeEnabled()
      if (choice === '收起菜单') await page.getByRole('button', { name: choice }).click()
    }
  })

  test('a screen stays as it was left behind its tab; refreshing begins it anew', async ({ open }) => {
    const page = await open('/member/group', { as: 'admin' })
    const screen = page.locator('.app-main > *')
    const mark = () => screen.evaluate((element) => (element as HTMLElement).dataset.mark)
    // The mark lives on the element alone. It is still there if the tab brings back the same
    // element, and missing if the screen was built anew.
    await screen.evaluate((element) => {
      ;(element as HTMLElement).dataset.mark = 'left'
    })
    await tabs(page).getByRole('link', { name: '工作台' }).click()
    await expect(page).toHaveURL(/#\/dashboard$/)
    await tabs(page).getByRole('link', { name: '会员分组' }).click()
    await expect(page).toHaveURL(/#\/member\/group$/)
    // evaluate reads once and does not retry, so the mark is polled until the change of screen is
    // through.
    await expect.poll(mark).toBe('left')
    await page.getByRole('button', { name: '刷新' }).click()
    await expect.poll(mark).toBeUndefined()
    await expect(tabs(page).getByRole('link')).toHaveText(['工作台', '会员分组'])
  })

  test('the workbench leaves the tabs of the modules open', async ({ open }) => {
    const page = await open('/takeout/delivery/station/list', { as: 'admin' })
    await tabs(page).getByRole('link', { name: '工作台' }).click()
    await expect(menu(page, '主菜单')).toBeVisible()
    await expect(tabs(page).getByRole('link')).toHaveText(['工作台', '中转站列表'])
  })

  test('the shown tab stays in sight when the menu unfolds, and after a page without tabs', async ({ open, page }) => {
    // Ten screens opened one after another in a window this wide crowd the row of tabs, so the
    // last one has to be scrolled into sight.
    await page.setViewportSize({ width: 1024, height: 700 })
    await open('/business/member/list?mid=2', { as: 'merchant' })
    for (const address of ['level', 'bill', 'score', 'recharge', 'storedValue'])
      await goTo(page, `/business/member/${address}`)
    for (const address of ['wallet', 'daily', 'business', 'logList']) await goTo(page, `/business/finance/${address}`)
    const shown = tabs(page).getByRole('link', { name: '账户明细' })
    await expect(shown).toBeInViewport({ ratio: 1 })
    await page.getByRole('button', { name: '收起菜单' }).click()
    await expect(page.locator('.frame-sidebar')).toHaveCSS('width', '100px')
    await page.getByRole('button', { name: '展开菜单' }).click()
    // Unfolding takes 140px from the row, from 100px to 240px. The tab is checked after the full
    // width is reached, as it could still be pushed out before that.
    await expect(page.locator('.frame-sidebar')).toHaveCSS('width', '240px')
    await expect(shown).toBeInViewport({ ratio: 1 })

    await goTo(page, '/profile/index')
    // The profile page shows no tabs, so going back draws the row afresh and it has to find the
    // shown tab again.
    await expect(shown).toHaveCount(0)
    await page.goBack()
    await expect(shown).toBeInViewport({ ratio: 1 })
  })

  test('the tab menu opens where the pointer is and works from the keyboard', async ({ open }) => {
    const page = await open('/member/group', { as: 'admin' })
    await tabs(page).getByRole('link', { name: '会员分组' }).click({ button: 'right' })
    // The menu takes the focus on opening, which is why the arrow and Escape keys below work
    // without a click.
    await expect(tabs(page).getByRole('button', { name: '刷新当前页' })).toBeFocused()
    await page.keyboard.press('ArrowDown')
    await expect(tabs(page).getByRole('button', { name: '关闭当前页' })).toBeFocused()
    await page.keyboard.press('Escape')
    await expect(tabs(page).getByRole('button', { name: '关闭当前页' })).toHaveCount(0)

    await tabs(page).getByRole('link', { name: '工作台' }).click({ button: 'right' })
    // The workbench tab offers no closing of itself. Closing the others from its menu also closes
    // the screen on show, so the address moves to the workbench.
    await expect(tabs(page).getByRole('button', { name: '关闭当前页' })).toHaveCount(0)
    await tabs(page).getByRole('button', { name: '关闭其它标签页' }).click()
    await expect(page).toHaveURL(/#\/dashboard$/)
    await expect(tabs(page).getByRole('link')).toHaveText(['工作台'])
  })

  test('search leads to a screen by its title', async ({ open }) => {
    const page = await open('/dashboard', { as: 'admin' })
    await page.getByRole('button', { name: '搜索' }).click()
    // In one piece: typed, each character is a search of its own.
    await page.keyboard.insertText('分组')
    await expect(page.getByRole('option', { name: '会员管理 > 会员分组' })).toBeVisible()
    await page.keyboard.press('Enter')
    await expect(page).toHaveURL(/#\/member\/group$/)
  })

  test('the appearance goes from automatic to light, dark and back', async ({ open }) => {
    const page = await open('/dashboard', { as: 'admin' })
    await page.emulateMedia({ colorScheme: 'dark' })
    // Each row names the choice before the click and the theme after it: 自动 to light, 浅色 to dark,
    // 深色 back to automatic. With a dark system the last step still shows dark, so only the stored
    // 'auto' below tells it from the step before.
    for (const [before, theme] of [
      ['自动', 'light'],
      ['浅色', 'dark'],
      ['深色', 'dark'],
    ] as const) {
      await page.getByRole('button', { name: '账户' }).click()
      await page.getByRole('menuitem', { name: `外观${before}` }).click()
      await expect(page.locator('html')).toHaveAttribute('data-theme', theme)
    }
    await expect.poll(async () => (await persisted(page)).settings?.themeDef).toBe('auto')
  })

  test('a refused sign-out leaves everything as it is; the next one ends at the login page', async ({ open, demo }) => {
    const page = await open('/dashboard', { as: 'admin' })
    const signOut = async () => {
      await page.getByRole('button', { name: '账户' }).click()
      await page.getByRole('menuitem', { name: '注销' }).click()
    }
    // Only the first sign-out is refused. The second one, through the same menu, finds the
    // platform willing again.
    demo.platform.troubles.push({ path: 'admin/logout', times: 1, code: 50000, msg: '稍后再试' })
    await signOut()
    await expect(page.getByText('稍后再试')).toBeVisible()
    await expect(page).toHaveURL(/#\/dashboard$/)
    await signOut()
    await expect(page).toHaveURL(/#\/login/)
  })
})

test.describe('narrow window', () => {
  // The two widths lie on both sides of the limit: 980 px still counts as narrow, 981 px no longer
  // does.
  for (const [width, isNarrow] of [
    [980, true],
    [981, false],
  ] as const) {
    test(`${width} px wide`, async ({ open, page }) => {
      await page.setViewportSize({ width, height: 800 })
      await open('/dashboard', { as: 'admin' })
      await expect(page.getByRole('button', { name: isNarrow ? '展开菜单' : '收起菜单' })).toBeVisible()
      await expect(page.getByRole('button', { name: '搜索' })).toHaveCount(isNarrow ? 0 : 1)
      // A menu out of the viewport may still be in the document, so its position is checked and
      // not its visibility.
      await (isNarrow
        ? expect(menu(page, '主菜单')).not.toBeInViewport()
        : expect(menu(page, '主菜单')).toBeInViewport())
    })
  }

  test('the menu slides over the screen and makes way for the chosen one', async ({ open, page }) => {
    await page.setViewportSize({ width: 360, height: 700 })
    await open('/dashboard', { as: 'admin' })
    await page.getByRole('button', { name: '展开菜单' }).click()
    await followMenu(page, '会员管理', '会员分组')
    await expect(menu(page, '主菜单')).not.toBeInViewport()
    await page.getByRole('button', { name: '展开菜单' }).click()
    // The point lies 20px from the right edge of the 360px window, beside the menu, so the click
    // reaches the backdrop and not an entry.
    await page.locator('.frame-backdrop').click({ position: { x: 340, y: 300 } })
    await expect(menu(page, '主菜单')).not.toBeInViewport()
    // Equal to the window's width, so nothing sticks out sideways, not even the menu that has slid
    // away.
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(360)
  })

  test('is noticed in every frame that follows the first one', async ({ open }) => {
    const page = await open('/dashboard', { as: 'admin' })
    // Moves from the platform's frame to a module's frame before the window shrinks, so the frame
    // that came second has to react to the new width.
    await goTo(page, '/takeout/index')
    await expect(menu(page, '模块菜单')).toBeInViewport()
    await page.setViewportSize({ width: 700, height: 800 })
    await expect(menu(page, '模块菜单')).not.toBeInViewport()
  })
})

test.describe("a shop's console", () => {
  test('takes the shop from the address, and no text for one', async ({ open }) => {
    const page = await open('/business/index?mid=2', { as: 'merchant' })
    await expect.poll(async () => (await persisted(page)).merchant?.merchantId).toBe(2)
    // Only the part behind the # differs, so the browser does not load the page again and the
    // running application must take over shop 1 itself.
    await page.goto(page.url().replace('mid=2', 'mid=1'))
    await expect.poll(async () => (await persisted(page)).merchant?.merchantId).toBe(1)
    await goTo(page, '/business/index?mid=all')
    // 'all' is no shop number: the shop stays 1 and the address is set back to it.
    await expect(page).toHaveURL(/mid=1$/)
    expect((await persisted(page)).merchant?.merchantId).toBe(1)
  })

  test('refreshing keeps the shop and the orders held at the cashier; the workbench closes the shop', async ({
    open,
  }) => {
    // The held order is stored under the number of its shop, and must turn up in the store once
    // shop 1 is open.
    const page = await open('/business/index?mid=1', {
      as: 'merchant',
      saved: { merchant: { merchantId: 1 }, shops: { 1: { awaitOrderList: [heldOrder] } } },
    })
    const screen = page.locator('.app-main > *')
    await screen.evaluate((element) => element.setAttribute('data-mark', 'left'))
    await page.getByRole('button', { name: '刷新' }).click()
    // The missing mark proves that the screen was rebuilt. Tabs, shop and held orders must have
    // outlived that.
    await expect(screen).not.toHaveAttribute('data-mark')
    await expect(page).toHaveURL(/#\/business\/index\?mid=1$/)
    await expect(tabs(page).getByRole('link')).toHaveText(['工作台', '首页'])
    expect((await persisted(page)).merchant).toMatchObject({ merchantId: 1 })
    expect(await heldOrders(page)).toEqual([heldOrder])

    await tabs(page).getByRole('link', { name: '工作台' }).click()
    // 0 stands for no open shop. The held orders leave the store together with it.
    await expect.poll(async () => (await persisted(page)).merchant).toMatchObject({ merchantId: 0 })
    expect(await heldOrders(page)).toEqual([])
    await expect(tabs(page).getByRole('link')).toHaveText(['工作台'])
  })

  test('pauses after a question, and stays open when that is refused', async ({ open, demo }) => {
    const page = await open('/business/index?mid=1', { as: 'merchant' })
    const pause = async () => {
      await page.getByRole('button', { name: /^暂停营业\(/ }).click()
      await page.getByRole('button', { name: '是的' }).click()
      // Waits until the question is gone, so that a second call cannot answer the old one.
      await expect(page.getByRole('button', { name: '是的' })).toBeHidden()
    }
    await page.locator('.shop').click()
    // Planned without a message, so the text expected below is the page's own.
    demo.platform.troubles.push({ path: 'merchant/updateMerchantOpenStatus', times: 1, code: 50000 })
    await pause()
    await expect(page.getByText('暂停营业失败')).toBeVisible()
    await expect(page.getByRole('button', { name: '营业中' })).toBeVisible()
    await pause()
    await expect(page.getByText('暂停营业成功')).toBeVisible()
    await expect(page.getByRole('button', { name: /^恢复营业/ })).toBeVisible()

    // Somebody else opens it while this window is closed.
    demo.platform.records.merchants.get(1).open_status = 2
    // Status 2 means open. The reload makes the page read the shop again, as the change came from
    // outside.
    await page.reload()
    await expect(page.locator('.shop i')).toHaveClass('isOpen')
  })

  test('is shown as closed soon after somebody paused it elsewhere or the platform took it down', async ({
    open,
    demo,
    page,
  }) => {
    // The clock must be replaced before the page loads, or its timers would run on real time and
    // runFor could not drive them.
    await page.clock.install()
    await open('/business/order/handle?mid=1', { as: 'merchant' })
    const shop = page.locator('.shop')
    await expect(shop.locator('i')).toHaveClass('isOpen')
    // The screen has to be ready before the data changes, so that the news can come only from its
    // later requests.
    await page.getByPlaceholder('请输入日单号').waitFor()
    const stored = demo.platform.records.merchants.get(1)
    stored.open_status = 1
    // Hands the orders to shop 2. Shop 1 is left without any, the state in which the page is
    // expected to say 本店暂停营业.
    for (const order of demo.platform.records.orders.rows) order.merchant_id = 2
    // Fires the page's timers due within a minute without waiting for one, so the change must be
    // noticed within that time.
    await page.clock.runFor(60_000)
    await expect(shop).toContainText('暂停营业')
    await expect(shop.locator('i')).not.toHaveClass('isOpen')
    await expect(page.getByText('本店暂停营业')).toBeVisible()

    // The shop's own status is open again, but the ban outranks it: the frame must say 已下架 and
    // nowhere 营业中.
    Object.assign(stored, { open_status: 2, ban_status: 1, remark: '执照过期' })
    await page.clock.runFor(60_000)
    await expect(shop).toContainText('已下架')
    await expect(shop.locator('i')).not.toHaveClass('isOpen')
    await shop.click()
    await expect(page.getByText('原因：执照过期')).toBeVisible()
    await expect(page.getByText('营业中')).toHaveCount(0)
  })

  test('a clerk without the permission can neither open nor pause it', async ({ open }) => {
    const page = await open('/business/index?mid=1', { as: 'clerk' })
    await page.locator('.shop').click()
    // Both buttons are still shown to the clerk, who can see the state of the shop but not change
    // it.
    await expect(page.getByRole('button', { name: '营业中' })).toBeDisabled()
    await expect(page.getByRole('button', { name: /^暂停营业/ })).toBeDisabled()
  })
})

test('in the desktop application, closing a page of its own leads to the workbench and not out of the program', async ({
  open,
  page,
}) => {
  // Runs before the page's own code, which therefore finds electronAPI from the start. The
  // replaced close only marks the title, so a call to it can be noticed without losing the window.
  await page.addInitScript(() => {
    Object.assign(window, {
      electronAPI: { updateSecondaryScreen() {} },
      close: () => {
        document.title = 'closed'
      },
    })
  })
  await open('/profile/index?noGoBack=1', { as: 'admin' })
  await page.getByRole('button', { name: '关闭' }).click()
  await expect(page).toHaveURL(/#\/dashboard$/)
  // Checked after the address has changed, when a call to close would already have left its mark.
  await expect(page).not.toHaveTitle('closed')
})
