/*
 * Checks that the application starts, or finds its way back, when what it starts from is spoiled:
 * the saved state, the sign-in, the list of modules or the first answers. A test spoils the
 * storage with an init script or pushes entries to `demo.platform.troubles`, mostly before the
 * page is opened, and then looks at what the user sees. `demo.platform.seen` tells which requests
 * were made and with which token.
 */
import type { Page } from '@playwright/test'
import { persistedKey } from '../../src/core/persistedKey'
import { expect, signIn, test, type AccountName } from '../fixtures'

/**
 * The callback runs in the browser, without this module's scope, so the key is handed over as an
 * argument. If nothing is saved the result is null, whatever the type says.
 */
const saved = (page: Page) =>
  page.evaluate(
    (key) => JSON.parse(localStorage.getItem(key)!) as { admin: { token: string }; app: object },
    persistedKey,
  )
const notices = (page: Page) => page.getByRole('alert').filter({ hasText: '错误' })

/**
 * These functions are sent to the page as source text, so they may use only their argument and
 * browser globals.
 */
const storages: Record<string, (key: string) => void> = {
  // The text breaks off and cannot be parsed at all, whereas the next one is valid JSON whose
  // fields have the wrong types.
  broken: (key) => localStorage.setItem(key, '{"admin":'),
  'of another kind': (key) =>
    localStorage.setItem(
      key,
      JSON.stringify({
        admin: [],
        app: { modList: {}, sidebar: 7, source: null },
        settings: 'dark',
        merchant: { orderChannel: 5, printerTmpl: null, merchantInfo: 3 },
      }),
    ),
  // Here merely reading `window.localStorage` throws. With `full`, by contrast, reading works and
  // only writing fails.
  forbidden: () =>
    Object.defineProperty(window, 'localStorage', {
      get() {
        throw new DOMException('denied', 'SecurityError')
      },
    }),
  full: () => {
    Storage.prototype.setItem = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  },
}
for (const [kind, prepare] of Object.entries(storages)) {
  test(`a saved state that is ${kind} stops nobody`, async ({ demo, page }) => {
    // Init scripts also run in blank documents, where touching the storage would throw; the check
    // of the protocol leaves those out.
    await page.addInitScript(`if (location.protocol === 'http:') (${prepare.toString()})('${persistedKey}')`)
    await page.goto(`${demo.origin}/#/merchant`)
    await page.getByRole('textbox', { name: '请输入用户名' }).fill('merchant')
    await page.getByRole('textbox', { name: '请输入密码' }).fill('lumaro')
    await page.keyboard.press('Enter')
    await page.getByRole('article').filter({ hasText: '半日闲茶饮' }).getByRole('button').click()
    await expect(page.getByRole('region', { name: '今日数据' })).toContainText('营业总额')
  })
}

test("the customer's display writes nothing and opens no connection", async ({ demo, open, page }) => {
  await open('/business/store/secondaryScreen?mid=1', {
    as: 'merchant',
    saved: { merchant: { merchantId: 1 }, settings: { showScreenCompanion: true } },
  })
  // Once this request is seen, modules have been asked for, so their absence below means they were
  // not saved rather than not yet loaded.
  await expect.poll(() => demo.platform.seen.some(({ path }) => path === 'mod/modAppList')).toBe(true)
  await page.waitForLoadState('networkidle')
  // Modules and apps, which every other window saves, are not there.
  expect(Object.keys((await saved(page)).app)).toEqual(['source'])
  expect(demo.realtime.of('/merchant').sockets.size).toBe(0)
  await expect(page.locator('.has-screen-companion')).toHaveCount(0)
})

test("a customer's display whose sign-in has ended asks once and waits at the login page", async ({
  demo,
  open,
  page,
}) => {
  // With 99 repeats a second question would be spoiled as well. The single entry in `seen`
  // therefore shows that the page did not ask again.
  demo.platform.troubles.push({ path: 'admin/info', times: 99, code: 50008 })
  await open('/business/store/secondaryScreen?mid=1', { as: 'merchant' })
  await expect(page.getByRole('heading', { name: '商户登录' })).toBeVisible()
  await page.waitForLoadState('networkidle')
  expect(demo.platform.seen.filter(({ path }) => path === 'admin/info')).toHaveLength(1)
})

test('a display whose account could not be read comes back by itself', async ({ demo, open, page }) => {
  await page.clock.install()
  // The first two answers fail, so the display has to ask a third time with nobody clicking;
  // running the clock spares the real wait of a minute.
  demo.platform.troubles.push({ path: 'admin/info', times: 2, status: 502 })
  await open('/business/store/secondaryScreen?mid=1', { as: 'merchant' })
  await expect(page.getByText('账户信息加载失败')).toBeVisible()
  await page.clock.runFor(61_000)
  await expect(page.getByText('当前还未点单哦~')).toBeVisible()
})

test.describe('the first answers', () => {
  const troubles = {
    refused: { code: 50000 },
    failed: { status: 502 },
    dropped: { drop: true, times: 9 },
    empty: { empty: true },
    'no envelope': { data: '<html>' },
    'without its record': { data: { code: 20000, data: {} } },
  }
  for (const [kind, trouble] of Object.entries(troubles)) {
    test(`an account that is ${kind} is told once and read again, and stays signed in`, async ({
      demo,
      open,
      page,
    }) => {
      // `trouble` is spread last, so `dropped` replaces the single failure with its own 9.
      demo.platform.troubles.push({ path: 'admin/info', times: 1, ...trouble })
      await open('/member/group?page=2', { as: 'admin' })
      // First the notice: it may be gone before the login page has loaded.
      await expect(notices(page)).toHaveCount(1)
      await expect(page.getByText('账户信息加载失败')).toBeVisible()
      // The notice may have vanished by now, so 0 and 1 are both right; 2 would mean that the
      // failure was told twice.
      expect(await notices(page).count()).toBeLessThan(2)
      // Clears what is left of a repeated trouble, without which reloading would fail again for
      // `dropped`.
      demo.platform.troubles.length = 0
      await page.getByRole('button', { name: '重新加载' }).click()
      await expect(page.getByRole('button', { name: '添加' })).toBeVisible()
      await expect(page).toHaveURL(/#\/member\/group\?page=2$/)
    })
  }

  test('a list of modules that is refused once is read again', async ({ demo, open, page }) => {
    demo.platform.troubles.push({ path: 'mod/modList', times: 1, status: 500 })
    await open('/takeout/delivery/station/locker', { as: 'admin' })
    await page.getByRole('button', { name: '重新加载' }).click()
    await expect(page).toHaveURL(/locker$/)
  })

  test('only a refused sign-in leads to the login page', async ({ demo, open, page }) => {
    demo.platform.troubles.push({ path: 'admin/info', times: 1, code: 50008 })
    await open('/member/group?page=2', { as: 'admin' })
    // The query of the wanted page stays in front and its path moves into `redirect`, so
    // `/member/group?page=2` becomes `page=2&redirect=/member/group`.
    await expect(page).toHaveURL(/#\/login\?page=2&redirect=\/member\/group$/)
  })

  test('whoever cannot be read after signing in may sign in anew', async ({ demo, open, page }) => {
    await open('/dashboard')
    await expect(page).toHaveURL(/login/)
    demo.platform.troubles.push({ path: 'admin/info', times: 1, status: 502 })
    // The first round meets the one spoiled answer and ends at the button that brings the form
    // back. The second signs in properly and reaches the account button of the frame.
    for (const next of ['重新登录', '账户']) {
      await page.getByRole('textbox', { name: '请输入用户名' }).fill('admin')
      await page.getByRole('textbox', { name: '请输入密码' }).fill('lumaro')
      await page.keyboard.press('Enter')
      await page.getByRole('button', { name: next }).click()
    }
    await expect(page).toHaveURL(/dashboard$/)
  })

  test('a late answer about an old sign-in leaves the new one alone', async ({ demo, open, page }) => {
    await open('/member/group', { as: 'admin' })
    await expect(page.getByRole('button', { name: '添加' })).toBeVisible()
    // In another window somebody signed in anew.
    const { token } = await signIn(demo, 'admin')
    const entry = await saved(page)
    // The old session ends on the server while the new token is put only into the storage. The
    // open page was started with the old token, so its next request tests whether the newer
    // sign-in survives.
    demo.platform.sessions.delete(entry.admin.token)
    entry.admin.token = token
    await page.evaluate(([key, text]) => localStorage.setItem(key!, text!), [persistedKey, JSON.stringify(entry)])
    await page.getByRole('button', { name: '刷新' }).click()
    // The last request has to carry the new token, which shows that the page took it over from the
    // storage.
    await expect.poll(() => demo.platform.seen.at(-1)?.headers['x-token']).toBe(token)
    await expect(page.getByRole('button', { name: '添加' })).toBeVisible()
    expect((await saved(page)).admin.token).toBe(token)
  })
})

const panels: Partial<Record<AccountName, string>> = {
  admin: '/dashboard',
  agent: '/dashboard',
  merchant: '/dashboard',
  clerk: '/business/index?mid=1',
}
for (const [account, address] of Object.entries(panels) as [AccountName, string][]) {
  test(`${account}: no answer breaks the first page`, async ({ demo, open, page }) => {
    const frame = page.getByRole('button', { name: '账户' })
    await open(address, { as: account })
    await expect(frame).toBeVisible()
    await page.waitForLoadState('networkidle')
    // The paths are gathered from an undisturbed first load, so the list follows what this
    // account's page really asks for. Sign-in and account are left out, as the tests above spoil
    // the account separately.
    const asked = [...new Set(demo.platform.seen.map(({ path }) => path))].filter(
      (path) => !/^admin\/(login|info)$/.test(path),
    )
    // A successful envelope whose usual fields are all null, as opposed to the failures and the
    // wrong types in the list below.
    const nothing = { code: 20000, data: { items: null, item: null, list: null, total: null } }
    for (const trouble of [
      { status: 500 },
      { empty: true },
      { data: nothing },
      { data: { code: 20000, data: 'text' } },
      { data: { code: 20000, data: [] } },
      { delay: 700 },
    ]) {
      await test.step(JSON.stringify(trouble), async () => {
        // `splice` replaces the whole list, so no trouble of the step before lingers. It has to
        // happen before the reload, whose requests are the ones to be spoiled.
        demo.platform.troubles.splice(0, Infinity, ...asked.map((path) => ({ path, times: 99, ...trouble })))
        await page.reload()
        await page.waitForLoadState('networkidle')
        // Either the frame or the login form will do, but not a blank page. Without `exact`, the
        // name would also match the longer `重新登录`.
        await expect(frame.or(page.getByRole('button', { name: '登录', exact: true }))).toBeVisible()
      })
    }
  })
}
