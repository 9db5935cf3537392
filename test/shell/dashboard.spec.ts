/*
 * Follows the start page through the roles: what an operator sees, how an agent picks an area and
 * a shop owner a shop, and where someone without a choice ends up. It also covers a shop's home
 * and the pages that replace a screen. Failures are queued in demo.platform.troubles before the
 * request they are meant for, and demo.platform.seen tells which requests were made.
 */
import type { Page } from '@playwright/test'
import { expect, goTo, test } from '../fixtures'
import { outwaitClickGuard } from '../twoClicks'

/**
 * hasText matches any part of the card's text, so a title must be distinct enough to leave one
 * card, or a click on its button fails.
 */
const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title })
/**
 * Reads the stored state and not the screen. It throws when nothing is stored yet, because
 * JSON.parse(null) gives null.
 */
const defaultPoint = (page: Page) =>
  page.evaluate(
    () =>
      (JSON.parse(localStorage.getItem('Zozadize-Console-Persisted')!) as { dispatch?: { defaultAddress?: object } })
        .dispatch?.defaultAddress,
  )

test('an operator with full rights sees modules, updates, server and domains', async ({ open, demo }) => {
  const page = await open('/dashboard', { as: 'admin' })
  // A name given as text matches in part, so this finds the button whatever version follows the v.
  await expect(card(page, '主系统').getByRole('button', { name: '更新v' })).toBeVisible()
  const server = page.getByRole('region', { name: '网关状态' })
  await expect(server.getByText(/^\d+ 核心$/)).not.toHaveText('0 核心')
  await expect(card(page, '移动端')).toContainText('证书状态')
  // Polled, since the point is written to storage on its own time and no element shows when that
  // is done.
  await expect.poll(() => defaultPoint(page)).toMatchObject({ source: 'ip' })

  // Only the version request fails after the reload, so the cards must still be drawn, just
  // without their update buttons.
  demo.platform.troubles.push({ path: 'system/cli', times: 1, code: 50000, msg: '版本服务暂不可用' })
  await page.reload()
  await expect(page.getByText('版本服务暂不可用')).toBeVisible()
  await expect(card(page, '主系统')).toBeVisible()
  await expect(page.getByRole('button', { name: '更新v' })).toHaveCount(0)
})

test('a chosen default point is left alone', async ({ open }) => {
  const saved = { dispatch: { defaultAddress: { lat: 30.1, lng: 120.2, source: 'frontend' } } }
  const page = await open('/dashboard', { as: 'merchant', saved })
  // Nothing is supposed to change here, so there is nothing to poll for. The visible card is the
  // sign that the page has loaded before the point is compared.
  await expect(card(page, '半日闲茶饮')).toBeVisible()
  expect(await defaultPoint(page)).toEqual(saved.dispatch.defaultAddress)
})

test('a domain is verified by a small file', async ({ open }) => {
  const page = await open('/dashboard', { as: 'admin' })
  await page.getByRole('button', { name: '验证域名' }).click()
  const drawer = page.getByRole('dialog', { name: '验证域名' })
  const choose = (name: string, size: number) =>
    drawer.getByLabel('校验文件').setInputFiles({ name, mimeType: 'text/plain', buffer: Buffer.alloc(size, 'a') })

  // The limit is 12 × 1024 = 12288 bytes. One byte more is refused and leaves the upload button in
  // place; exactly 12288, chosen next, is accepted.
  await choose('MP_verify.txt', 12289)
  await expect(page.getByText('文件大小不能超过12kb')).toBeVisible()
  await expect(drawer.getByRole('button', { name: '点击上传' })).toBeVisible()
  await choose('verify.html', 12288)
  await expect(drawer.getByText('location /verify.html')).toBeVisible()
  // Choosing another file replaces the earlier one, and the location hint of verify.html has to go
  // with it.
  await choose('MP_verify.txt', 20)
  await expect(drawer.getByText('location /')).toHaveCount(0)
  await drawer.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('验证成功')).toBeVisible()
  await expect(drawer.getByText('MP_verify.txt')).toBeVisible()
})

test('an agent chooses an area, then one of its modules', async ({ open, demo }) => {
  // Starts with area 1 stored, so that the 2 expected in the header below can come only from the
  // choice made here.
  const page = await open('/dashboard', { as: 'agent', saved: { agent: { areaId: 1 } } })
  await card(page, '青禾城东').getByRole('button').click()
  await expect(page.getByRole('heading', { name: '青禾城东' })).toBeVisible()
  await expect(card(page, '外卖')).toBeVisible()
  await expect(card(page, '代理')).toHaveCount(0)
  // Looks at the latest modList request, and gives undefined until there is one. Headers are text,
  // hence '2' and not 2.
  await expect
    .poll(() => demo.platform.seen.filter(({ path }) => path === 'mod/modList').at(-1)?.headers['x-area'])
    .toBe('2')
  await goTo(page, '/permission/role')
  await page.reload()
  // A role begun but not saved makes leaving the area ask first, which the 不保存，离开 below answers.
  await page.getByRole('button', { name: '新增角色' }).click()
  await page.getByRole('dialog').getByRole('textbox').first().fill('店长')
  await goTo(page, '/dashboard')
  await page.getByRole('button', { name: '重新选择' }).click()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '不保存，离开' }).click()
  await expect(card(page, '青禾城西')).toBeVisible()
})

test('a shop owner opens a shop, or a branch of the chain', async ({ open }) => {
  const page = await open('/dashboard', { as: 'merchant' })
  await card(page, '半日闲茶饮').getByRole('button').click()
  await expect(page).toHaveURL(/#\/business\/index\?mid=2$/)
  await page.goBack()
  // A chain does not open at once like the shop before: its branches take the place of the shop
  // list, and 进入主店 opens the main one.
  await card(page, '老街牛肉面（总店）').getByRole('button').click()
  await expect(page.getByRole('button', { name: '进入主店' })).toBeVisible()
  await expect(card(page, '半日闲茶饮')).toHaveCount(0)
  await page.getByRole('button', { name: '重新选择' }).click()
  await card(page, '老街牛肉面（总店）').getByRole('button').click()
  await page.getByRole('button', { name: '进入主店' }).click()
  await expect(page).toHaveURL(/#\/business\/index\?mid=1$/)
})

test('whoever has one shop is led to it', async ({ open }) => {
  const page = await open('/dashboard', { as: 'clerk' })
  await expect(page).toHaveURL(/#\/business\/index\?mid=1$/)
})

for (const [as, path, words] of [
  ['agent', 'agent/areaList', '您的账号还没有区域'],
  ['merchant', 'merchant/fetchAccountMerchantList', '您的账号还没有门店'],
] as const) {
  test(`${as}: whoever has nothing to choose is told so`, async ({ open, demo }) => {
    // The answer succeeds but carries null in place of a list, which the page must take as nothing
    // to choose. Nine times covers a page that asks more than once.
    demo.platform.troubles.push({ path, times: 9, data: { code: 20000, data: { items: null } } })
    const page = await open('/dashboard', { as })
    await expect(page.getByText(words)).toBeVisible()
  })
}

test("a shop's home shows the day, also when a part of it is refused", async ({ open, demo }) => {
  demo.platform.troubles.push({ path: 'order/survey', times: 1, code: 50000, msg: '统计繁忙' })
  const page = await open('/business/index?mid=1', { as: 'merchant' })
  const today = page.getByRole('region', { name: '今日数据' })
  // The first digit must be 1 to 9, so ￥1,234.50 passes and ￥0.00 does not. The refused survey may
  // not empty this region.
  await expect(today.getByRole('article').filter({ hasText: '营业总额' })).toContainText(/￥[1-9][\d,]*\.\d\d/)
  await expect(page.getByRole('region', { name: '配送员概况' })).toContainText('工作中')
  await expect(page.getByRole('region', { name: '店铺分' }).getByRole('row').nth(1)).toContainText('去设置')
  await today.getByRole('article').first().hover()
  await expect(page.getByRole('tooltip').filter({ hasText: '自取单' })).toBeVisible()
})

test.describe('pages in place of a screen', () => {
  test('from an address that nobody knows the way leads into the console', async ({ open }) => {
    const page = await open('/member/group', { as: 'admin' })
    await expect(page.getByRole('button', { name: '添加' })).toBeVisible()
    // Changing the hash keeps the application loaded, so its own router meets the unknown address.
    await page.evaluate(() => {
      location.hash = '#/no/such/page'
    })
    await expect(page.getByRole('heading', { name: '这个页面找不到...' })).toBeVisible()
    await page.getByRole('button', { name: '返回控制台' }).click()
    await expect(page).toHaveURL(/#\/dashboard$/)
  })

  test('a window of its own leads to the workbench', async ({ open }) => {
    const page = await open('/404?noGoBack=1', { as: 'admin' })
    await page.getByRole('button', { name: '返回控制台' }).click()
    await expect(page).toHaveURL(/#\/dashboard$/)
  })

  test('a forbidden request ends on its page', async ({ open, demo }) => {
    demo.platform.troubles.push({ path: 'member/groupList', times: 1, code: 40003, msg: '没有权限' })
    const page = await open('/member/group', { as: 'admin' })
    await expect(page.getByRole('heading', { name: '您没有权限访问这里' })).toBeVisible()
    await page.getByRole('button', { name: '返回控制台' }).click()
    await expect(page).toHaveURL(/#\/dashboard$/)
  })

  test('an outside sign-in hands its query over', async ({ demo, page }) => {
    // Has to be added before goto, as it runs when a page loads. A window that closed itself could
    // not be asked for its storage afterwards.
    await page.addInitScript(() => {
      window.close = () => {}
    })
    await page.goto(`${demo.origin}/?code=a%20b&state=1#/auth-redirect`)
    // The query is kept as it was sent: %20 stays encoded and the leading question mark is gone.
    await expect.poll(() => page.evaluate(() => localStorage.getItem('x-admin-oauth-code'))).toBe('code=a%20b&state=1')
  })
})
