/*
 * Covers the lists and forms around the page designer: applying, copying and deleting pages, the
 * tab bar, the theme and the built-in pictures. The tests work through the screens and then
 * compare them with the demo platform's settings and stored pages. Settings written into
 * `demo.platform.settings` before the page opens are its starting point; written later, they play
 * another window. Requests that matter are awaited from before the click that sends them.
 */
import { readFileSync } from 'node:fs'
import { chooseOption, expect, test } from '../fixtures'
import { button, row } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'
import { formItem, outwaitPreview, phone, storedPage } from './helpers'

const app = '/takeout/app/takeout_diy'

test('an applied page fills its card, and a page is copied into an area once', async ({ open, demo }) => {
  const page = await open(`${app}/pages`, { as: 'admin' })
  const card = page.getByRole('article', { name: '签到/积分' })
  await expect(card).toContainText('系统默认')
  await button(row(page, '签到有礼'), '应用').click()
  await expect(card).toContainText('签到有礼')
  await expect(button(row(page, '签到有礼'), '删除')).toBeHidden()

  await button(row(page, '夏日奶茶节'), '复制').click()
  const drawer = page.getByRole('dialog', { name: '复制页面' })
  // The same button name appears on two levels. The first choice leads one level down, and waiting
  // for the way back makes sure that the second click hits the new level and not the old rows.
  await drawer.getByRole('button', { name: '选择', disabled: false }).first().click()
  await expect(button(drawer, '返回平台')).toBeVisible()
  await expect(drawer.getByText('是否直接应用此页面')).toBeHidden()
  await drawer.getByRole('button', { name: '选择', disabled: false }).first().click()
  await expectOneAction(demo, button(drawer, '确认'), ['diy/copyDiyPage'], 'slow')
  // The copy is stored unapplied, with status 0, although its area was chosen in the same step.
  expect(storedPage(demo, '夏日奶茶节（复制）')).toMatchObject({ status: 0, source: 2 })
  expect(storedPage(demo, '夏日奶茶节（复制）').area_id).toBeGreaterThan(0)
})

test('a shop withdraws its home page and begins a new one of its own kind', async ({ open, page }) => {
  await outwaitPreview(page)
  await open('/business/config/pageConfig/diy?mid=1', { as: 'merchant' })
  await button(row(page, '老街牛肉面主页'), '取消发布').click()
  await button(page, '确定').click()
  // A list of one pattern demands exactly one card, so the withdrawn page's card must have turned
  // into the default and not stand beside it.
  await expect(page.getByRole('article')).toHaveText([/系统默认/])
  await button(page, '添加页面').click()
  // The address carries the kind of page and the shop, so the new page belongs to shop 1 from the
  // start.
  await expect(page).toHaveURL(/diy\/index\?type=3&mid=1$/)
  await expect(button(page, '保存')).toBeEnabled()
})

test('a shop deletes its own scene', async ({ open, demo }) => {
  const page = await open('/business/config/pageConfig/scene?mid=1', { as: 'merchant' })
  await button(row(page, '老街代取送'), '删除').click()
  await button(page, '确定').click()
  await expect(row(page, '老街代取送')).toBeHidden()
  expect(storedPage(demo, '老街代取送')).toBeUndefined()
})

test('the tab bar is stored before it is checked, and relayed with full addresses', async ({ open, demo }) => {
  const page = await open(`${app}/tabbar`, { as: 'admin' })
  await expect(phone(page).locator('.tab')).toHaveText(['首页', '订单', '我的'])
  await button(page, '添加Tab').click()
  await button(page, '保存').click()
  await expect(page.getByText('请填写完整的信息')).toBeVisible()
  // The message comes after the storing: the unfinished fourth tab is already in the settings.
  // What the check prevents is the relay, so `system/cli` must not have been called.
  expect(demo.platform.settings.get('diy/diyTabbar')!.list).toHaveLength(4)
  expect(demo.platform.seen.map(({ path }) => path)).not.toContain('system/cli')

  await button(page, '编辑').last().click()
  const drawer = page.getByRole('dialog', { name: '编辑Tab' })
  await drawer.getByLabel('文字').fill('签到')
  await chooseOption(drawer, '跳转链接', '签到')
  await button(drawer, '确认').click()
  await expect(page.getByText('请选择图标')).toBeVisible()
  await formItem(drawer, '未激活图标').getByRole('textbox').fill('assets/takeout/point.png')
  await outwaitClickGuard(page)
  await button(drawer, '确认').click()
  await expect(phone(page).locator('.tab')).toHaveText(['首页', '订单', '我的', '签到'])

  await page.getByRole('tab', { name: '配送端' }).click()
  await formItem(page, '订单 激活图标').getByRole('textbox').fill('assets/takeout/vip.png')
  const relayed = page.waitForRequest(/system\/cli/)
  await button(page, '保存').click()
  // A typed path such as assets/takeout/point.png has to be relayed as a full address, whereas the
  // built-in /static path stays as it is. The empty objects in the list stand for tabs that aren't
  // looked at.
  const address = expect.stringMatching(/^http/)
  expect((await relayed).postDataJSON()).toMatchObject({
    url: '/app/tabbar',
    channel: 'user',
    list: [{ iconPath: '/static/tabbar/index.png' }, {}, {}, { iconPath: address, selectedIconPath: '' }],
    delivery: { orderSel: address },
  })
  await expect(page.getByText('保存成功')).toBeVisible()
})

test('a tab that is edited while the bar is saved keeps what was typed, also where another window has moved it', async ({
  open,
  demo,
}) => {
  const { settings, troubles } = demo.platform
  const list = ['首页', '订单', '我的'].map((text) => ({ text, pagePath: 'pages/index/index', iconPath: '/a.png' }))
  settings.set('diy/diyTabbar', { list })
  const page = await open(`${app}/tabbar`, { as: 'admin' })
  await formItem(page, '图标尺寸').getByRole('textbox').fill('30')
  // The order is reversed in a copy, since `reverse` works in place and would turn the array that
  // was handed over first.
  settings.set('diy/diyTabbar', { list: [...list].reverse() })
  // The delay holds the save open long enough to open a tab's editor while it runs.
  troubles.push({ path: 'diy/diyTabbar', times: 1, delay: 1500 })
  await button(page, '保存').click()
  await outwaitClickGuard(page)
  // The first tab is still 首页 here, because the other window's order hasn't arrived yet.
  await button(page, '编辑').first().click()
  const drawer = page.getByRole('dialog', { name: '编辑Tab' })
  await drawer.getByLabel('文字').fill('新首页')
  await expect(phone(page).locator('.tab')).toHaveText(['我的', '订单', '首页'])
  // The edited tab has moved from first to third place meanwhile. Written back by its old
  // position, the new text would replace 我的 instead.
  await button(drawer, '确认').click()
  await expect(phone(page).locator('.tab')).toHaveText(['我的', '订单', '新首页'])
})

test('the theme keeps fields that the screen does not know', async ({ open, demo }) => {
  demo.platform.settings.set('diy/diyLayout', { laterField: 7, mNavBackground: '#fead00' })
  const page = await open(`${app}/theme`, { as: 'admin' })
  await button(page, '添加颜色').click()
  await button(page, '保存').click()
  await expect(page.getByText('保存配置成功')).toBeVisible()
  // The field unknown to the screen has to survive the save, so the form must send back more than
  // it shows. The single colour stored for `mNavBackground` is expected to come out as a gradient
  // of two.
  expect(demo.platform.settings.get('diy/diyLayout')).toMatchObject({
    laterField: 7,
    navBackground: 'linear-gradient(45deg, #fed000, #fead00, #fff)',
    mNavBackground: 'linear-gradient(45deg, #4B95FE, #5669F9)',
  })
})

test('the colour that a field shows is the one that is saved; Escape takes it back', async ({ open, demo }) => {
  const page = await open(`${app}/theme`, { as: 'admin' })
  const field = formItem(page, '主题色').getByRole('button')
  const panel = page.locator('.el-color-picker__panel')
  // Waits for the answer to the PUT before reading the settings; right after the click they could
  // still hold the old colour.
  async function expectSaved(color: string) {
    await outwaitClickGuard(page)
    const saved = page.waitForResponse((response) => response.request().method() === 'PUT')
    await button(page, '保存').click()
    await saved
    expect(demo.platform.settings.get('diy/diyLayout')).toMatchObject({ background: color })
  }
  await field.click()
  await panel.getByRole('textbox').fill('#16a34a')
  // The panel is still open and nothing in it was confirmed: the typed colour counts as soon as
  // the field shows it.
  await expectSaved('#16a34a')

  const shown = field.locator('.el-color-picker__color-inner')
  await field.click()
  await panel.locator('.el-color-predefine__color-selector').nth(3).click()
  await expect(shown).toHaveCSS('background-color', 'rgb(41, 121, 255)')
  await page.keyboard.press('Escape')
  // Escape returns to the colour from before this opening of the panel: #16a34a is 22, 163, 74 in
  // decimal.
  await expect(shown).toHaveCSS('background-color', 'rgb(22, 163, 74)')
  await expectSaved('#16a34a')
})

test('a built-in picture is replaced by one of its format, and restored', async ({ open }) => {
  const page = await open(`${app}/assets`, { as: 'admin' })
  const card = page.getByRole('article', { name: 'assets/activity/coupon.png' })
  const buffer = readFileSync('demo/assets/takeout/vip.png')
  // The same PNG bytes are sent each time and just the name and type differ, so the two refusals
  // below rest on what the file claims to be.
  const choose = (name: string, mimeType: string) => card.locator('input').setInputFiles({ name, mimeType, buffer })
  await expect(card).toContainText(/PNG · \d+ x \d+/)
  await choose('a.txt', 'text/plain')
  await expect(page.getByText('请选择图片文件')).toBeVisible()
  await choose('a.jpg', 'image/jpeg')
  await expect(page.getByText('原图为 PNG 格式，请上传相同格式图片')).toBeVisible()
  // The ending is in capitals, so the format must be recognised regardless of case.
  await choose('A.PNG', 'image/png')
  await expect(card).toContainText('已覆盖')
  await expect(card.locator('img')).toHaveCount(2)

  await button(card, '恢复').click()
  await button(page, '确定').click()
  await expect(card).toContainText('默认')
  // A replaced picture's card holds two images. This check needs a single one, so it also shows
  // that the second is gone.
  await expect(card.locator('img')).toHaveAttribute('src', /zozadize\/assets\/def\/activity\/coupon\.png/)
})
