/*
 * Checks that unsaved work in the designers is not lost without a question. A table describes how
 * to open, change and leave seven designers, and one test is made from each entry. The other tests
 * cover a design that was saved elsewhere in the meantime and a session that ends during a save.
 * They play the other person by writing straight into the demo's stored record, so what is stored
 * can be compared with what the page shows.
 */
import type { Page } from '@playwright/test'
import { expect, goTo, test } from '../fixtures'
import { button } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { add, formItem, outwaitPreview, phone, ready, storedPage } from './helpers'

const question = '填写的内容还没有保存，确定离开吗？'
const followMenu = (page: Page, name: string) => page.locator('.frame-sidebar').getByText(name, { exact: true }).click()
const close = (page: Page) => button(page, '关闭').click()
/**
 * Returns a function, so that the label is fixed in the table and the page is passed in when the
 * test runs.
 */
const typeTitle = (label: string) => (page: Page) => page.getByLabel(label).first().fill('还没保存')

/** How each designer is opened, changed in one thing, and left. */
const designers: Record<string, [address: string, change: (page: Page) => Promise<void>, leave: typeof close]> = {
  page: ['/takeout/diy/index?type=4', typeTitle('页面标题'), close],
  scene: ['/takeout/scene/index', typeTitle('标题'), close],
  poster: [
    '/takeout/poster/index',
    async (page) => {
      await button(page, '设置').first().click()
      await formItem(page, '画布高').getByRole('textbox').fill('1200')
    },
    close,
  ],
  'print template': [
    '/takeout/config/printer',
    (page) => button(page, '添加一行').click(),
    (page) => followMenu(page, '隐私保护'),
  ],
  label: [
    '/takeout/config/printer',
    async (page) => {
      await page.getByRole('tab', { name: '标签打印机' }).click()
      await button(page, '文本').click()
    },
    (page) => followMenu(page, '隐私保护'),
  ],
  'tab bar': [
    '/takeout/app/takeout_diy/tabbar',
    (page) => button(page, '添加Tab').click(),
    (page) => followMenu(page, '静态素材'),
  ],
  theme: [
    '/takeout/app/takeout_diy/theme',
    (page) => button(page, '添加颜色').first().click(),
    (page) => followMenu(page, '静态素材'),
  ],
}

for (const [name, [address, change, leave]] of Object.entries(designers)) {
  test(`a ${name} asks before its changes go`, async ({ open, page }) => {
    await outwaitPreview(page)
    await open(address, { as: 'admin' })
    await change(page)
    await leave(page)
    await expect(page.getByText(question)).toBeVisible()
    await outwaitClickGuard(page)
    await button(page, '继续填写').click()
    // The query is cut off because its `?` would act as a quantifier in the pattern:
    // `/takeout/diy/index?type=4` is checked as `/takeout/diy/index`.
    await expect(page).toHaveURL(new RegExp(address.split('?')[0]!))
  })
}

test('a design that was changed elsewhere asks which one stays', async ({ open, demo }) => {
  const poster = storedPage(demo, '招牌菜海报')
  // Acts as a save by somebody else. The name is changed both in the layout and in the title, and
  // the rest of the layout is kept.
  const saveElsewhere = (name: string) =>
    Object.assign(poster, { layout: JSON.stringify({ ...JSON.parse(poster.layout), name }), title: name })
  const page = await open(`/takeout/poster/index?id=${poster.id}`, { as: 'admin' })
  await button(page, '设置').first().click()
  const name = formItem(page, '名称').getByRole('textbox')
  const save = async () => {
    await outwaitClickGuard(page)
    await button(page, '保存海报').click()
  }
  await name.fill('我的海报')
  await save()
  // The click returns before the server has stored anything, hence the polling.
  await expect.poll(() => poster.title).toBe('我的海报')

  // Stored, but the answer is lost: nobody else has changed it.
  await page.route(/diy\/diyPages$/, async (route) => {
    // The request really reaches the demo server, which stores it; aborting afterwards gives the
    // page a network failure.
    await route.fetch()
    await route.abort()
  })
  await name.fill('没有答复')
  await save()
  await expect(page.getByText('网络连接失败')).toBeVisible()
  expect(poster.title).toBe('没有答复')
  await page.unrouteAll()
  // The page does not know that its last save arrived. What is stored is still its own text, so
  // this save must go through without a question about another version.
  await name.fill('再保存一次')
  await save()
  await expect.poll(() => poster.title).toBe('再保存一次')

  saveElsewhere('别处的海报')
  await name.fill('我的新海报')
  await save()
  await outwaitClickGuard(page)
  // Escape closes the question and decides nothing: the typed name stays, and the next save has to
  // ask again.
  await page.keyboard.press('Escape')
  await expect(name).toHaveValue('我的新海报')
  await save()
  await outwaitClickGuard(page)
  // Taking the latest version drops the typed name and must not write to the store.
  await button(page, '打开最新的').click()
  await expect(name).toHaveValue('别处的海报')
  expect(poster.title).toBe('别处的海报')

  saveElsewhere('别处又改')
  await name.fill('还是我的')
  await save()
  await outwaitClickGuard(page)
  // The opposite choice: the page's own name replaces the one saved elsewhere.
  await button(page, '保存我的').click()
  await expect.poll(() => poster.title).toBe('还是我的')
})

test('a design whose session ended is there again after the next sign-in, and covers nothing saved meanwhile', async ({
  open,
  page,
  demo,
}) => {
  await outwaitPreview(page)
  const stored = storedPage(demo, '签到有礼')
  await open(`/takeout/diy/index?id=${stored.id}`, { as: 'admin' })
  await ready(page)
  await add(page, '标题栏')
  // Set after the design has loaded, so that it hits the save. It is used up after one request,
  // and saving works again after the sign-in.
  demo.platform.troubles.push({ path: 'diy/diyPages', times: 1, code: 50008, msg: '登录已过期' })
  await button(page, '保存').click()
  await page.getByPlaceholder('请输入用户名').fill('admin')
  // Changed while the sign-in form is open, as if somebody else had saved an empty design
  // meanwhile.
  stored.component = '[]'
  await page.locator('input[type=password]').fill('lumaro')
  await page.keyboard.press('Enter')
  await expect(page.getByText('已恢复登录失效前填写的内容')).toBeVisible()
  // The stored design is empty by now, so this text can come just from the restored draft.
  await expect(phone(page).getByText('附近商户')).toBeVisible()

  await ready(page)
  await button(page, '保存').click()
  await expect(page.getByText('保留哪一份？')).toBeVisible()
  await outwaitClickGuard(page)
  await page.keyboard.press('Escape')
  await expect(page.getByText('保留哪一份？')).toBeHidden()
  // Closing the question without an answer must leave the other person's version in place.
  expect(stored.component).toBe('[]')

  // Not awaited here, because the question has to be answered while the navigation is still
  // pending.
  const leaving = goTo(page, '/takeout/diy/index?type=2')
  await expect(page.getByText(question)).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '继续填写').click()
  await leaving
  await expect(page).toHaveURL(new RegExp(`id=${stored.id}$`))
})
