/*
 * Follows addresses to where they lead: sign-in links with a token or a source, addresses without
 * area or shop, screens that a role may not open, and screens that fail to load or are still
 * fading. A test opens an address as some role, or as a stranger, moves on by hash within the same
 * document, and compares the address or screen that it ends at. Since such jumps share one
 * session, their order within a test matters. Broken downloads are imitated by routing the
 * requests for a screen's code.
 */
import { expect, goTo, signIn, test } from '../fixtures'

test('a token in the address signs a shop owner in once he agrees, and leaves address and history', async ({
  demo,
  open,
  page,
}) => {
  // Signed in at the demo platform alone: the browser opened below holds no session yet, so the
  // link has to bring it.
  const { token } = await signIn(demo, 'merchant')
  // base64url has no plus sign or slash, which would change their meaning within a query.
  const safeToken = Buffer.from(token).toString('base64url')
  const link = `/dashboard?safeToken=${safeToken}&source=MERCHANT&type=1`
  await open(link)
  const question = page.getByRole('dialog', { name: '提示' })
  await expect(question).toContainText(/以“.+”的身份登录？/)
  await question.getByRole('button', { name: '不用了' }).click()
  await expect(page).toHaveURL(/#\/merchant\?/)
  // The same link once more after a no: the question must come again, so a refusal isn't
  // remembered against it.
  await page.evaluate((address) => (location.hash = address), link)
  await question.getByRole('button', { name: '登录' }).click()
  await expect(page.getByRole('article').filter({ hasText: '半日闲茶饮' })).toBeVisible()
  await expect(page).toHaveURL(/#\/dashboard\?source=MERCHANT&type=1$/)
  // A window that is signed in drops it as well.
  await page.evaluate((text) => {
    location.hash = `/profile/index?safeToken=${text}&source=MERCHANT`
  }, safeToken)
  await expect(page).toHaveURL(/#\/profile\/index\?source=MERCHANT$/)
})

test('a link whose token is exchanged at its first use signs in all the same', async ({ demo, open, context }) => {
  const { token } = await signIn(demo, 'merchant')
  // The first answer moves the session to the token `fresh` and names it in the data; the old
  // token is dead from then on. In later calls `delete` finds nothing, so those answers pass
  // unchanged. A page that went on with the token from the link would be signed out.
  await context.route('**/sys/admin/info', async (route) => {
    const response = await route.fetch()
    const body = (await response.json()) as { data: object }
    const session = demo.platform.sessions.get(token)
    if (session) demo.platform.sessions.set('fresh', session)
    if (demo.platform.sessions.delete(token)) Object.assign(body.data, { token: 'fresh' })
    await route.fulfill({ response, json: body })
  })
  const page = await open(`/dashboard?safeToken=${Buffer.from(token).toString('base64url')}&source=MERCHANT`)
  await page.getByRole('dialog', { name: '提示' }).getByRole('button', { name: '登录' }).click()
  await expect(page.getByRole('article').filter({ hasText: '半日闲茶饮' })).toBeVisible()
})

test('a link with an unknown source changes nothing', async ({ open }) => {
  // `toString` is inherited by ordinary JavaScript objects, so a careless lookup in a table of
  // sources would find something under this name.
  const page = await open('/dashboard?changeSource=toString')
  await expect(page).toHaveURL(/#\/login\?/)
  // The reload shows that nothing unusable was stored on the way.
  await page.reload()
  await expect(page.getByRole('button', { name: '登录', exact: true })).toBeVisible()
})

// In the first row `changeSource` outweighs `source`: AGENT leads to /agentLogin although MERCHANT
// stands beside it. The landing addresses also fix that the token is dropped while the other
// parameters stay, and that the wanted screen goes into `redirect`.
for (const [query, landing] of [
  [
    'changeSource=AGENT&source=MERCHANT&safeToken=eA',
    /#\/agentLogin\?changeSource=AGENT&source=MERCHANT&redirect=\/dashboard$/,
  ],
  ['source=SYS&safeToken=eA', /#\/login\?source=SYS&redirect=\/dashboard$/],
  // What is no valid token is found out by the account.
  ['source=MERCHANT&safeToken=eA', /#\/merchant\?source=MERCHANT&redirect=\/dashboard$/],
] as const) {
  test(`"${query}" leads to the login page of its source`, async ({ open, page }) => {
    await open(`/dashboard?${query}`)
    await expect(page).toHaveURL(landing)
    await expect(page.getByRole('button', { name: '登录', exact: true })).toBeVisible()
  })
}

test('an address without area and shop is completed in one step, and going back leads to where one was', async ({
  open,
  page,
}) => {
  // Area 1 and shop 3 are saved from earlier use; they are what the incomplete addresses below get
  // filled up with.
  await open('/profile/index', { as: 'agent', saved: { agent: { areaId: 1 }, merchant: { merchantId: 3 } } })
  await expect(page.getByRole('button', { name: '账户' })).toBeVisible()
  await goTo(page, '/business/index?type=1')
  await expect(page).toHaveURL(/#\/business\/index\?type=1&area=1&mid=3$/)
  // One step back has to reach the profile. If the incomplete address had its own place in the
  // history, going back would land there and be completed forwards again.
  await page.goBack()
  await expect(page).toHaveURL(/#\/profile\/index\?area=1&mid=3$/)
})

test("without a shop to choose, a shop's console leads to the workbench", async ({ open, page }) => {
  await open('/business/index', { as: 'merchant' })
  await expect(page).toHaveURL(/#\/dashboard$/)
})

// Numbers that can't be ids, being negative or fractional, count as no choice of shop or area.
for (const [as, address] of [
  ['merchant', '/business/index?mid=-1'],
  ['merchant', '/business/index?mid=1.5'],
  ['agent', '/takeout/order/list?area=-1'],
] as const)
  test(`${as}: ${address} leads to the workbench`, async ({ open, page }) => {
    await open(address, { as })
    await expect(page).toHaveURL(/#\/dashboard(\?|$)/)
    await expect(page.getByRole('article').first()).toBeVisible()
  })

test("a shop's people find the screens of shops only, with the platform's codes too", async ({ open }) => {
  const page = await open('/dashboard', { as: 'merchant' })
  await expect(page.getByRole('article').first()).toBeVisible()
  await expect(page.getByRole('navigation', { name: '主菜单' }).getByRole('link')).toHaveText(['工作台'])
  await goTo(page, '/business/order/list?mid=2')
  // `goTo` returns the path where the jump ended; for these screens that is /404, as if they
  // didn't exist.
  for (const address of ['/member/list', '/file/index', '/takeout/order/list', '/scrm/contact/msg', '/im/session/list'])
    expect(await goTo(page, address)).toBe('/404')
  // Nor did they lose their shop on the way.
  await goTo(page, '/business/order/list')
  await expect(page).toHaveURL(/mid=2$/)
})

test("somebody else's shop doesn't open", async ({ open }) => {
  const page = await open('/business/index?mid=7', { as: 'merchant' })
  await expect(page).toHaveURL(/#\/401$/)
})

test('only holders of every permission read the audit log', async ({ open, page }) => {
  await open('/operation/req', { as: 'clerk' })
  await expect(page).toHaveURL(/#\/(401|404)$/)
})

test('a screen that cannot be loaded is told, and opens at the next try', async ({ open, page }) => {
  await open('/dashboard', { as: 'admin' })
  const entry = page.getByRole('navigation', { name: '主菜单' }).getByRole('link', { name: '会员分组' })
  const group = page.getByRole('navigation', { name: '主菜单' }).getByRole('button', { name: '会员管理' })
  // The link may stand in the menu openly or inside a closed group, so the test waits for either
  // and opens the group if there is one.
  await expect(entry.or(group)).toBeVisible()
  if (await group.isVisible()) await group.click()
  // An aborted request stands for a lost connection. Once the route is lifted, a click on the same
  // link must fetch the code again and not repeat the stored failure.
  await page.route(/MemberGroupList/, (route) => route.abort())
  await entry.click()
  await expect(page.getByText('页面加载失败')).toBeVisible()
  await page.unroute(/MemberGroupList/)
  await entry.click()
  await expect(page.getByRole('button', { name: '添加' })).toBeVisible()
})

test('a window that was open during an update says so, and is loaded anew by its own refresh', async ({
  open,
  page,
}) => {
  await open('/member/group', { as: 'admin' })
  await expect(page.getByRole('button', { name: '添加' })).toBeVisible()
  // After an update the old files are gone, so a window opened earlier gets a 404 for a screen it
  // hasn't loaded yet. The start page, routed next, names another script, which is how the update
  // can be told from a mere failure.
  await page.route(/MemberList/, (route) => route.fulfill({ status: 404 }))
  await page.route(/\/(\?.*)?$/, (route) =>
    route.fulfill({ body: '<script type="module" src="/assets/next.js"></script>' }),
  )
  // This jump can't arrive, so its failure is swallowed; the notice below is what counts.
  await goTo(page, '/member/list').catch(() => {})
  const notice = page.getByText('控制台已更新，请按 F5 刷新')
  await expect(notice).toBeVisible()
  // Both routes must be lifted before the refresh, which would otherwise load the made-up start
  // page.
  await page.unroute(/MemberList/)
  await page.unroute(/\/(\?.*)?$/)
  // Listening begins before the click, or a quick reload could be over before anybody waits for
  // it.
  const reloaded = page.waitForEvent('load')
  await page.getByRole('button', { name: '刷新', exact: true }).click()
  await reloaded
  await expect(page.getByRole('button', { name: '添加' })).toBeVisible()
  await expect(notice).toBeHidden()
})

test.describe('screens that fade into each other', () => {
  // Without motion there would be no fade to interrupt, and the test would prove nothing.
  test.use({ contextOptions: { reducedMotion: 'no-preference' } })

  test('leave a kept one in full sight when it is shown again', async ({ open }) => {
    const page = await open('/member/group', { as: 'admin' })
    // Passes once exactly one screen is left in the main area, fully opaque and with no animation
    // running. It polls because a fade takes a while, during which two screens may be present.
    const expectShown = (text: string) =>
      expect
        .poll(() =>
          page.locator('.app-main').evaluate((main) => ({
            texts: Array.from(main.children, (screen) => screen.textContent),
            opacity: getComputedStyle(main.lastElementChild!).opacity,
            moving: main.getAnimations({ subtree: true }).length,
          })),
        )
        .toEqual({ texts: [expect.stringContaining(text)], opacity: '1', moving: 0 })
    await goTo(page, '/member/list')
    await expectShown('会员等级')
    await goTo(page, '/member/group')
    await expectShown('上班族')
    // No wait follows this jump, unlike the ones before it, so that the return catches the screen
    // in the middle of its fade.
    await goTo(page, '/member/list')
    // This one is still fading out.
    await goTo(page, '/member/group')
    await expectShown('上班族')
  })
})
