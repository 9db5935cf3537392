/*
 * Goes through the login pages of platform, agent and merchant by password, by SMS code and by
 * keyboard, including refusals and missing configuration. The locators at the top find fields by
 * their labels, so they serve whichever login address is open. What was sent is read from the demo
 * platform's list of seen requests, and failures are put in through its `troubles`. A sign-in is
 * judged by the greeting, the address or the screen that it leads to.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'

const account = (page: Page) => page.getByRole('textbox', { name: '请输入用户名' })
const password = (page: Page) => page.getByRole('textbox', { name: '请输入密码' })
const mobile = (page: Page) => page.getByRole('textbox', { name: '请输入手机号' })
const code = (page: Page) => page.getByRole('textbox', { name: '请输入验证码' })
/**
 * `exact` is needed because 验证码登录 contains 登录 too; a loose match would find two buttons and the
 * click would fail.
 */
const signIn = (page: Page) => page.getByRole('button', { name: '登录', exact: true })

for (const [path, name, heading] of [
  ['/login', 'admin', '登录'],
  ['/agentLogin', 'agent', '登录'],
  ['/merchant', 'merchant', '商户登录'],
] as const) {
  test(`${path} signs ${name} in from the keyboard`, async ({ open }) => {
    const page = await open(path)
    await expect(page.getByRole('heading', { name: heading, exact: true })).toBeVisible()
    // The name is typed without a click, so the field must have the focus before the first key is
    // pressed.
    await expect(account(page)).toBeFocused()
    await page.keyboard.type(name)
    // One Tab has to reach the password; a further stop between the two fields would swallow what
    // is typed next.
    await page.keyboard.press('Tab')
    await page.keyboard.type('lumaro')
    await page.keyboard.press('Enter')
    await expect(page.getByText(`欢迎回来，${name}`)).toBeVisible()
    await expect(page).toHaveURL(/#\/dashboard$/)
  })
}

test('whoever was sent here goes on to where he wanted, with the rest of the address', async ({ open }) => {
  // The saved source decides which login page a stranger gets: with MERCHANT it is /merchant, and
  // `mid=2` has to survive the detour.
  const page = await open('/business/index?mid=2', { saved: { app: { source: 'MERCHANT' } } })
  await expect(page).toHaveURL(/#\/merchant\?/)
  await account(page).fill('merchant')
  await password(page).fill('lumaro')
  await signIn(page).click()
  await expect(page).toHaveURL(/#\/business\/index\?mid=2$/)
})

test('whoever signs in again goes on in a module that only an account has', async ({ open, context }) => {
  // The platform tells a stranger of no module.
  await context.route('**/sys/mod/modList*', (route) =>
    route.request().headers()['x-token'] ? route.fallback() : route.fulfill({ json: { code: 20000, data: {} } }),
  )
  // The module list is empty at this moment, so the address belongs to no known module. It must
  // still be kept until the list has been asked for with a token.
  const page = await open('/agent/list')
  await account(page).fill('admin')
  await password(page).fill('lumaro')
  await signIn(page).click()
  await expect(page).toHaveURL(/#\/agent\/list$/)
})

test('what is wrong stands under its field, and nothing is sent', async ({ open, demo }) => {
  const page = await open('/login')
  // Five characters, one below the minimum of six, while the name stays empty: both complaints
  // appear in the order of the fields, and the focus goes to the first.
  await password(page).fill('12345')
  await signIn(page).click()
  await expect(page.getByRole('alert')).toHaveText(['请输入用户名', '密码不得少于6位'])
  await expect(account(page)).toBeFocused()

  await page.getByRole('button', { name: '验证码登录' }).click()
  // Ten digits, where a full number has eleven. The code is left empty at first, so that both
  // complaints of this form come up in turn.
  await mobile(page).fill('1380000000')
  await signIn(page).click()
  await expect(page.getByRole('alert').filter({ hasText: '请输入验证码' })).toBeVisible()
  await code(page).fill('123456')
  await signIn(page).click()
  await expect(page.getByRole('alert').filter({ hasText: '请输入正确的手机号' })).toBeVisible()
  await expect(mobile(page)).toBeFocused()
  // Neither form got as far as the platform: the checks ran in the browser.
  expect(demo.platform.seen.filter(({ path }) => path === 'admin/login')).toEqual([])
})

test('a refused sign-in is told, and the form stays as it was', async ({ open }) => {
  const page = await open('/login')
  await account(page).fill('admin')
  await password(page).fill('not this one')
  await signIn(page).click()
  await expect(page.getByText('账号或密码错误')).toBeVisible()
  await expect(account(page)).toHaveValue('admin')
  // The name isn't filled again, so this second try also proves that it was kept.
  await password(page).fill('lumaro')
  await signIn(page).click()
  await expect(page).toHaveURL(/#\/dashboard$/)
})

test('blanks around the password count, except for platform operators', async ({ open }) => {
  const page = await open('/merchant')
  await account(page).fill('merchant')
  // The trailing blank is sent as part of a merchant's password, which therefore doesn't match. On
  // /login below, the same password passes, as do the blanks around the name.
  await password(page).fill('lumaro ')
  await signIn(page).click()
  await expect(page.getByText('账号或密码错误')).toBeVisible()
  // Only the part behind # changes, which loads no new document. The heading is awaited so that
  // the fields filled next belong to the other login page.
  await page.goto(page.url().replace('/merchant', '/login'))
  await expect(page.getByRole('heading', { name: '登录', exact: true })).toBeVisible()
  await account(page).fill(' admin ')
  await password(page).fill('lumaro ')
  await signIn(page).click()
  await expect(page.getByText('欢迎回来，admin')).toBeVisible()
})

test('an SMS code signs in; the next one can be asked for after 61 seconds', async ({ open, page }) => {
  // Installed before the page opens, so that its countdown runs on the test's clock from the
  // start. The clock still ticks by itself until it is paused, and it can only be moved forwards,
  // hence a point some seconds ahead.
  await page.clock.install()
  await open('/merchant?mobile=13800000003')
  await expect(mobile(page)).toHaveValue('13800000003')
  // From here on time passes only in `runFor`.
  await page.clock.pauseAt(Date.now() + 10_000)
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(page.getByText('验证码已发送')).toBeVisible()
  // Found by the part of its text that stays the same while the seconds in front of it count down.
  const waiting = page.getByRole('button', { name: '秒后重发' })
  await expect(waiting).toBeDisabled()
  // After 60 seconds the count stands at 0 and the button still waits; second 61 brings the first
  // label back.
  await page.clock.runFor(60_000)
  await expect(waiting).toHaveText('0秒后重发')
  await page.clock.runFor(1000)
  await expect(page.getByRole('button', { name: '获取验证码' })).toBeEnabled()

  await code(page).fill('123456')
  await signIn(page).click()
  await expect(page.getByText('欢迎回来，13800000003')).toBeVisible()
})

test('a code is not asked for without a number, and can be asked for again after a refusal', async ({ open, demo }) => {
  const page = await open('/login')
  await page.getByRole('button', { name: '验证码登录' }).click()
  const send = page.getByRole('button', { name: '获取验证码' })
  await send.click()
  await expect(page.getByRole('alert').filter({ hasText: '请输入手机号' })).toBeVisible()
  expect(demo.platform.seen.filter(({ path }) => path === 'admin/sms')).toEqual([])

  // `times: 1` lets the refusal hit a single request, so the second click gets an ordinary answer.
  // It comes at once, which shows that a refusal starts no countdown.
  demo.platform.troubles.push({ path: 'admin/sms', times: 1, code: 50000, msg: '发送过于频繁' })
  // A number this short is sent all the same: here the form insists on a number, not on its
  // length.
  await mobile(page).fill('13800')
  await send.click()
  await expect(page.getByText('发送过于频繁')).toBeVisible()
  await send.click()
  await expect(page.getByText('验证码已发送')).toBeVisible()
})

test('caps lock is hinted at while it shows', async ({ open }) => {
  const page = await open('/login')
  const hint = page.getByText('大写锁定已打开')
  // A capital without Shift, or a small letter with it, gives caps lock away. A digit tells
  // nothing and takes the hint down, and so does the CapsLock key itself. The rows run on one
  // page, so each starts from the state that the row before it left.
  for (const [key, shiftKey, isShown] of [
    ['A', false, true],
    ['1', false, false],
    ['a', true, true],
    ['CapsLock', false, false],
    ['a', false, false],
    ['A', true, false],
    ['A', false, true],
  ] as const) {
    // The events are made by hand, so that key and Shift can contradict each other as they do
    // under caps lock.
    await password(page).dispatchEvent('keyup', { key, shiftKey })
    await expect(hint, `${key}, Shift ${shiftKey}`).toHaveCount(isShown ? 1 : 0)
  }
  // The last row left the hint showing, so its absence below comes from leaving the field.
  await password(page).focus()
  await account(page).focus()
  await expect(hint).toHaveCount(0)
})

test('the password can be shown', async ({ open }) => {
  const page = await open('/login')
  await password(page).fill('lumaro')
  await expect(password(page)).toHaveAttribute('type', 'password')
  await page.getByRole('button', { name: '显示密码' }).click()
  await expect(password(page)).toHaveAttribute('type', 'text')
  // The click on the button must not cost the field its focus, or typing on would go nowhere.
  await expect(password(page)).toBeFocused()
})

test("another role's page leaves whoever is signed in alone, until somebody signs in there", async ({ open, demo }) => {
  const page = await open('/member/group', { as: 'admin', saved: { settings: { showScreenCompanion: true } } })
  const panel = page.locator('.app-root.has-screen-companion')
  await expect(panel).toBeVisible()
  // Setting the hash keeps the document and whatever it holds of the session; the reload further
  // down checks that what was stored is intact as well.
  await page.evaluate(() => (location.hash = '/agentLogin'))
  await expect(account(page)).toBeVisible()
  await expect(panel).toHaveCount(0)
  await page.evaluate(() => (location.hash = '/member/group'))
  await expect(page.getByRole('button', { name: '添加' })).toBeVisible()
  await page.reload()
  await expect(page.getByRole('button', { name: '添加' })).toBeVisible()

  await page.evaluate(() => (location.hash = '/agentLogin'))
  await account(page).fill('agent')
  await password(page).fill('lumaro')
  await signIn(page).click()
  await expect(page.getByText('选择区域')).toBeVisible()
  // The latest request carries the agent's source, so the admin's has been replaced and not merely
  // hidden.
  expect(demo.platform.seen.at(-1)!.headers['x-source']).toBe('AGENT')
})

test('without the system configuration the form still works', async ({ open, demo }) => {
  demo.platform.troubles.push({ path: 'config/baseConfig', times: 9, status: 500 })
  const page = await open('/login')
  await account(page).fill('admin')
  await password(page).fill('lumaro')
  await signIn(page).click()
  await expect(page).toHaveURL(/#\/dashboard$/)
})

test('a phone shows the form alone', async ({ open, page }) => {
  // Set before opening, so that the page is a narrow one from its first rendering.
  await page.setViewportSize({ width: 360, height: 640 })
  await open('/login')
  await expect(signIn(page)).toBeInViewport()
  await expect(page.locator('video')).toHaveCount(0)
  await expect(page.getByText('网上有害信息举报')).toHaveCount(0)
  // A document as wide as the window has nothing sticking out sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(360)
})
