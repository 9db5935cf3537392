/*
 * Drives the page designer in a browser and compares its controls, the preview in its frame and
 * the row stored in the demo platform. Many tests write a row's component or layout as JSON, open
 * it by id, wait until saving is enabled, act, save and parse the row again. The row has to be
 * written before the designer opens, since that is when it is read. Failures are arranged by
 * pushing an entry with a path and a number of times onto the platform's troubles.
 */
import type { Page } from '@playwright/test'
import { componentsList } from '../../src/screens/designer/page/pagePalette'
import { widgetOf } from '../../src/screens/designer/shared/diyPage'
import { expect, goTo, test } from '../fixtures'
import { button, notice, row } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'
import { add, formItem, outwaitPreview, phone, properties, ready, save, storedPage } from './helpers'

const address = '/takeout/diy/index'
const layers = (page: Page) => page.getByRole('list', { name: '图层' }).getByRole('listitem')

// An init script reaches only documents that load after it is added, so it has to be in place
// before a test opens its page.
test.beforeEach(({ page }) => outwaitPreview(page))

test('a new page is built, follows in the preview, and is saved once under one id', async ({ open, demo }) => {
  const page = await open(`${address}?type=4`, { as: 'admin' })
  await ready(page)
  // A custom page takes no other page's place.
  await expect(button(page, '保存并发布')).toBeHidden()
  await page.getByLabel('页面标题').fill('周末专场')
  await add(page, '标题栏')
  await page.getByLabel('标题内容', { exact: true }).fill('限时好价')
  // Nothing has been saved yet, so the text can only come from the edit itself.
  await expect(phone(page).getByText('限时好价')).toBeVisible()

  await add(page, '标签组')
  await button(properties(page), '编辑').last().click()
  await page.getByRole('dialog').getByLabel('名称').fill('咖啡')
  await button(page, '确认').click()
  // The tag just renamed is the last one. One ArrowUp on its handle puts it before 特价活动, and the
  // preview has to follow.
  await properties(page).getByRole('row', { name: /咖啡/ }).getByLabel('拖动或按上下键排序').press('ArrowUp')
  await expect(phone(page).locator('.tag')).toHaveText(['咖啡', '特价活动'])

  await page.getByRole('tab', { name: '图层' }).click()
  // The tags were added second and are dropped on the title bar, so they come first here and in
  // the stored component below.
  await layers(page).last().dragTo(layers(page).first())
  await expect(layers(page)).toHaveText([/标签组/, /标题栏/])

  await button(page, '关闭').click()
  await expect(page.getByText('填写的内容还没有保存，确定离开吗？')).toBeVisible()
  await outwaitClickGuard(page)
  // Staying has to keep the whole design, because the saves below store what was built before the
  // question.
  await button(page, '继续填写').click()

  // Counted before the first save. That save puts the new id in the address, and the second one
  // has to update the same row, so two saves add one.
  const before = demo.platform.records.diyPages.rows.length
  await expectOneAction(demo, button(page, '保存'), ['diy/diyPages'], 'slow')
  const saved = storedPage(demo, '周末专场')
  await expect(page).toHaveURL(new RegExp(`type=4&id=${saved.id}$`))
  await expect(layers(page)).toHaveCount(2)
  await save(page)
  expect(demo.platform.records.diyPages.rows).toHaveLength(before + 1)
  expect(JSON.parse(saved.component)).toMatchObject([{ key: 'tags' }, { key: 'titleBar', data: { title: '限时好价' } }])
  expect(saved).toMatchObject({ types: 4, status: 0 })
})

test('every widget is drawn, and opening them all a second time changes nothing', async ({ open, demo }) => {
  const stored = storedPage(demo, '夏日奶茶节')
  // One widget of each kind in the palette goes into a single page, so the number of layers must
  // equal the length of the palette.
  stored.component = JSON.stringify(componentsList.map(widgetOf))
  const page = await open(`${address}?id=${stored.id}&type=4`, { as: 'admin' })
  await ready(page)
  // A list of shops and a document have nothing to show before something is chosen.
  const blocks = page.getByRole('group', { name: '页面中的组件' }).getByRole('button', { includeHidden: true })
  // Lists the names of the blocks without height. A block that was drawn gives an empty array,
  // which flatMap drops.
  const emptyBlocks = () =>
    blocks.evaluateAll((all) => all.flatMap((one) => (one.clientHeight ? [] : one.textContent!.trim())))
  await expect.poll(emptyBlocks).toEqual(['富文本', '商户组'])

  await page.getByRole('tab', { name: '图层' }).click()
  await expect(layers(page)).toHaveCount(componentsList.length)
  async function openAll() {
    // Each section is opened for every layer before the next section begins, so each widget is
    // visited three times in a round.
    for (const section of ['内容', '样式', '布局']) {
      for (const layer of await layers(page).all()) {
        await layer.locator('button').click()
        await properties(page).getByRole('radiogroup', { name: '组件设置' }).getByText(section).click()
        // One editor is loaded only now, and each completes its record when it opens.
        await expect(properties(page).locator('.editor')).not.toBeEmpty()
      }
    }
    await save(page)
    // Returning undefined from the reviver removes the guid, so two rounds can be compared without
    // it.
    return JSON.parse(stored.component, (name, value) => (name === 'guid' ? undefined : value))
  }
  const first = await openAll()
  // The first round may add fields to what the palette gives, so this is a partial match. For the
  // search box the empty object asks only that data is an object.
  expect(first).toMatchObject(componentsList.map(({ key, data }) => ({ key, data: key === 'search' ? {} : data })))
  // By now the records are complete, so a second round has to give exactly the same result.
  expect(await openAll()).toEqual(first)
})

test('boxes are stored as the apps read them, and a template replaces the page only when confirmed', async ({
  open,
  demo,
}) => {
  const stored = storedPage(demo, '夏日奶茶节')
  stored.component = JSON.stringify([
    { key: 'gap', data: {}, styles: { height: '80rpx', borderRadius: '10rpx', background: 'demo/area-01.webp' } },
  ])
  const page = await open(`${address}?id=${stored.id}`, { as: 'admin' })
  await ready(page)
  await button(page.getByRole('group', { name: '页面中的组件' }), '分隔符').click()
  await page.getByText('样式', { exact: true }).click()
  // The third box is the left margin: -20 is stored as marginLeft '-20rpx', while the untouched
  // top margin is stored as the number 0.
  await formItem(page, '外边距').getByRole('textbox').nth(2).fill('-20')
  await expect(page.getByText('部分组件 左/右外边距可能导致页面左右拖动，')).toBeVisible()
  // The second box is the second corner. With 8 in it the stored value is '0rpx 8rpx 0rpx 0rpx',
  // so the single 10rpx of the seed does not stay on the other corners.
  await formItem(page, '圆角幅度').getByRole('textbox').nth(1).fill('8')

  await page.getByRole('tab', { name: '模板' }).click()
  await button(page, '外卖首页').click()
  // Refusing the template has to leave the separator as the first widget, since its styles are
  // read from index 0 after the save.
  await button(page, '取消').click()
  // The address names no kind.
  expect(await save(page)).toMatchObject({ types: 4 })
  expect(JSON.parse(stored.component)[0].styles).toMatchObject({
    marginLeft: '-20rpx',
    marginTop: 0,
    borderRadius: '0rpx 8rpx 0rpx 0rpx',
    background: expect.stringMatching(/^url\("http.*area-01\.webp/),
    backgroundSize: 'contain',
  })

  await button(page, '外卖首页').click()
  await button(page, '确认').click()
  await expect(phone(page).getByText('天天特价')).toBeVisible()
  // The confirmed template brings a search box with it. Its count of 1/1 is then full, so no
  // second one can be added.
  await expect(page.getByRole('button', { name: '搜索框 1/1' })).toBeDisabled()
})

test('all parts of the settings open, and a popup keeps its picture through a change of header', async ({
  open,
  demo,
}) => {
  const stored = storedPage(demo, '平台首页')
  // All these parts are switched on beforehand. The popup gets only a mode and a picture, which
  // leaves its other fields for the designer to fill in.
  const on = { tabs: true, popup: true, suspen: true, tabbar: true, copyright: true, copyrightData: '青禾外卖' }
  stored.layout = JSON.stringify({
    ...on,
    title: stored.title,
    popupData: { mode: 'single', data: { src: 'demo/area-01.webp' } },
  })
  const page = await open(`${address}?id=${stored.id}&type=1`, { as: 'admin' })
  await ready(page)
  // Pairs the start of each section's button with a text that has to be visible once that section
  // has been opened.
  const parts = {
    导航栏: '沉浸式',
    选项卡: '添加选项',
    商户列表: '添加快捷筛选',
    悬浮按钮: '单图内容',
    返回顶部: '按钮形状',
    底部导航: '凸起按钮',
    版权信息: '版权内容',
    弹窗: '弹窗方向',
  }
  for (const [part, text] of Object.entries(parts)) {
    await properties(page)
      .getByRole('button', { name: new RegExp(`^${part}`) })
      .click()
    await expect(properties(page).getByText(text, { exact: true })).toBeVisible()
  }
  await page.getByRole('tab', { name: '组件设置' }).click()
  await page.getByRole('tab', { name: '页面设置' }).click()
  await formItem(page, '头部显示').getByText('轮播').click()
  await formItem(page, '弹窗宽度').getByRole('textbox').fill('30')
  await save(page)
  await expect(notice(page, '保存页面成功，顾客现在就能看到')).toBeVisible()
  // The picture comes from the seed and has to survive the new header. The typed 30 is stored as
  // '30%', and the hours, the empty lists and the styles were not in the seed at all.
  expect(JSON.parse(stored.layout)).toMatchObject({
    popupData: {
      width: '30%',
      time: [0, 24],
      data: { src: 'demo/area-01.webp', list: [] },
      styles: { marginTop: 0 },
      closeStyle: { color: '' },
    },
    tabsData: { scroll: 1, list: [] },
  })
})

test("the platform adds a shop's own goods to its page, also while the stored ones are unread; ticked shops are listed", async ({
  open,
  demo,
}) => {
  const stored = storedPage(demo, '老街牛肉面主页')
  // The two stored goods belong to shop 2, so they can't be confused with the goods picked later
  // for shop 1.
  const ids = demo.platform.records.goods.rows
    .filter(({ merchant_id }) => merchant_id === 2)
    .slice(0, 2)
    .map(({ id }) => id)
  stored.component = JSON.stringify([{ key: 'goodsGroup', data: { ids, mode: 'ids', thumbHeight: 100 } }])
  // The first read of the stored goods fails, so the drawer is used while only their ids are
  // known. Choosing another one must not drop them.
  demo.platform.troubles.push({ path: 'merchant/fetchGoodsListByIds', times: 1, code: 50000, msg: '稍后再试' })
  const page = await open(`${address}?id=${stored.id}&type=3`, { as: 'admin' })
  await ready(page)
  await button(page.getByRole('group', { name: '页面中的组件' }), '商品组').click()
  await button(page, '选择商品').click()
  const drawer = page.getByRole('dialog', { name: '选择商品' })
  await button(drawer, '选择').first().click()
  await drawer.getByRole('button', { name: /^确/ }).click()
  await expect(drawer).toBeHidden()
  await add(page, '商品组')
  await add(page, '商户组')
  await button(page, '选择商户').click()
  const shops = page.getByRole('dialog', { name: '选择商户' })
  for (const index of [0, 1]) await shops.locator('.el-table__body .el-checkbox').nth(index).click()
  await button(shops, '确认选择').click()
  await outwaitClickGuard(page)
  // One of the two is taken back before the drawer closes.
  await button(shops, '取消').first().click()
  await outwaitClickGuard(page)
  await button(shops, '取消').last().click()
  // One row is the heading and the other is the shop that is still ticked.
  await expect(properties(page).getByRole('row')).toHaveCount(2)
  await save(page)
  const [group, newGroup, shopGroup] = JSON.parse(stored.component)
  // Both old ids stay in front, the picked one follows, and the group now names shop 1.
  expect(group.data).toMatchObject({ ids: [...ids, expect.any(Number)], merchant_id: [1] })
  expect(newGroup.data).toMatchObject({ mode: 'merchant', merchant_id: [1] })
  expect(shopGroup.data.ids).toHaveLength(1)
})

test('chosen shops are all listed, whatever category was chosen before them', async ({ open, demo }) => {
  const stored = storedPage(demo, '夏日奶茶节')
  const [first, second] = demo.platform.records.merchants.rows
  // The mode says that the ids count, so the left over type_id of 999 must not narrow the list.
  const data = { mode: 'ids', ids: [first!.id, second!.id], type_id: 999 }
  stored.component = JSON.stringify([{ key: 'merchantGroup', data }])
  const page = await open(`${address}?id=${stored.id}&type=4`, { as: 'admin' })
  await ready(page)
  await page.getByRole('tab', { name: '图层' }).click()
  await layers(page).locator('button').click()
  // An array asks for exactly these rows in this order: the heading, then both shops as they stand
  // in ids.
  await expect(properties(page).getByRole('row')).toHaveText([/商户信息/, RegExp(first!.title), RegExp(second!.title)])
})

test('a page that could not be read is not saved, until it is read again', async ({ open, demo }) => {
  // The trouble lasts for one request, so the first read fails and the one after 重新加载 succeeds.
  demo.platform.troubles.push({ path: 'diy/diyPages', times: 1, code: 50000, msg: '稍后再试' })
  const page = await open(`${address}?id=${storedPage(demo, '平台首页').id}&type=1`, { as: 'admin' })
  await expect(button(page, '重新加载')).toBeVisible()
  // Were saving possible here, a design that was never read could replace the stored one.
  await expect(button(page, '保存')).toBeDisabled()
  await button(page, '重新加载').click()
  await expect(phone(page).getByText('天天特价')).toBeVisible()
  await ready(page)

  // Going straight from one design to another has to show the second one, not keep the first.
  await goTo(page, `${address}?id=${storedPage(demo, '签到有礼').id}&type=7`)
  await expect(phone(page).getByText('立即签到')).toBeVisible()
})

test('a silent app leads to the question, which leaves with the screen', async ({ open, page }) => {
  // This runs in every frame, and reading localStorage throws in one with an opaque origin, whose
  // origin is 'null'. The entry also lets the timers held by outwaitPreview run, so the question
  // can come while the app stays silent.
  await page.addInitScript(() => window.origin !== 'null' && localStorage.setItem('demo-page-ready', 'never'))
  await open(address, { as: 'admin' })
  // The designer itself waits six seconds, counted from when it stands.
  await expect(button(page, '保存')).toBeVisible()
  await expect(page.getByText('检测到长时间加载DIY页面')).toBeVisible()
  await expect(button(page, '保存')).toBeDisabled()
  // A full page load would lose this mark. Finding it at the end shows that the question went away
  // with the screen and not through a reload.
  await page.evaluate(() => Object.assign(window, { notReloaded: true }))
  await goTo(page, '/takeout/app/takeout_diy/pages')
  await expect(page.getByText('检测到长时间加载DIY页面')).toBeHidden()
  await expect(page.getByText('应用中的页面')).toBeVisible()
  expect(await page.evaluate(() => 'notReloaded' in window)).toBe(true)
})

test('a template on a shop page shows only that shop, and a click returns to the active widget', async ({
  open,
  demo,
}) => {
  const page = await open(`${address}?type=3&mid=1`, { as: 'merchant' })
  await ready(page)
  // The row is looked up by this title after the save, so neither template may replace it.
  await page.getByLabel('页面标题').fill('本店新首页')
  // No question is answered between the two, so a template that nobody has changed has to give way
  // to the next one.
  for (const template of ['活动专题', '店铺主页']) {
    await page.getByRole('tab', { name: '模板' }).click()
    await button(page, template).click()
  }
  await save(page)
  const widgets = JSON.parse(storedPage(demo, '本店新首页').component)
  expect(widgets.at(-1)).toMatchObject({ key: 'goodsGroup', data: { mode: 'merchant', merchant_id: [1] } })

  const titleBar = page.getByRole('group', { name: '页面中的组件' }).getByRole('button', { name: '标题栏' })
  await titleBar.click()
  await page.getByRole('tab', { name: '页面设置' }).click()
  // The title bar is already the active widget, so this click changes no selection. It still has
  // to bring its settings back in place of the page's.
  await titleBar.click()
  await expect(page.getByLabel('标题内容', { exact: true })).toHaveValue('店长推荐')
})

test("a shop's page that was copied to another shop sells that one's goods, and opening it changes nothing", async ({
  open,
  demo,
}) => {
  const original = storedPage(demo, '老街牛肉面主页')
  // The goods group holds its shop in an array and the card holds it as a plain number. Copying
  // has to change both forms from 1 to 2.
  const data = { mode: 'ids', ids: [demo.platform.records.goods.rows[0]!.id], merchant_id: [1] }
  const card = { key: 'card', data: { mode: 'merchant', merchant_id: 1, list: [] } }
  original.component = JSON.stringify([{ key: 'goodsGroup', data }, card])
  const page = await open('/business/config/pageConfig/diy?mid=1', { as: 'admin' })
  await button(row(page, '老街牛肉面主页'), '复制').click()
  const drawer = page.getByRole('dialog', { name: '复制页面' })
  await button(row(drawer, '半日闲茶饮'), '选择').click()
  await button(drawer, '确认').click()
  // The copy appears some time after the click. Until then storedPage finds nothing, which the
  // optional access allows for.
  await expect.poll(() => storedPage(demo, '老街牛肉面主页（复制）')?.merchant_id).toBe(2)
  const copy = storedPage(demo, '老街牛肉面主页（复制）')
  expect(JSON.parse(copy.component)).toMatchObject([
    { data: { mode: 'merchant', merchant_id: [2] } },
    { data: { merchant_id: 2 } },
  ])

  // As copies were stored before.
  copy.component = original.component
  await goTo(page, `${address}?id=${copy.id}&type=3&mid=2`)
  await ready(page)
  // Leaving brings no question, so the change of shop made on opening does not count as something
  // the user filled in.
  await goTo(page, '/business/config/pageConfig/diy?mid=2')
  await expect(row(page, '老街牛肉面主页（复制）')).toBeVisible()
  await goTo(page, `${address}?id=${copy.id}&type=3&mid=2`)
  await ready(page)
  await page.getByRole('tab', { name: '页面设置' }).click()
  // A real change is made here so that the design can be saved, and the corrected shop has to be
  // stored along with it.
  await page.getByLabel('页面标题').fill('茶饮主页')
  await save(page)
  const [goods] = JSON.parse(storedPage(demo, '茶饮主页').component)
  expect(goods.data).toMatchObject({ mode: 'merchant', merchant_id: [2] })
  // Shop 2 can't sell goods picked from shop 1, so the ids have to be gone and the group falls
  // back to the shop's own goods.
  expect(goods.data.ids).toBeUndefined()
})

test('each tab shows its own goods in the drawer', async ({ open, demo }) => {
  const stored = storedPage(demo, '夏日奶茶节')
  const goods = demo.platform.records.goods.rows.slice(0, 2)
  // Each tab holds one id of its own, so a drawer that kept the previous tab's goods would show
  // the wrong title.
  const list = goods.map(({ id }) => ({ title: '推荐', filterForm: { type: 'goods', mode: 'ids', ids: [id] } }))
  stored.layout = JSON.stringify({ tabs: true, tabsData: { list } })
  const page = await open(`${address}?id=${stored.id}&type=4`, { as: 'admin' })
  await ready(page)
  await properties(page)
    .getByRole('button', { name: /^选项卡/ })
    .click()
  const drawer = page.getByRole('dialog', { name: '编辑选项' })
  for (const [index, { title }] of goods.entries()) {
    await button(properties(page), '编辑').nth(index).click()
    // The price sign picks out the rows with goods and passes over the heading. The array of one
    // title also demands a single such row.
    await expect(drawer.getByRole('row').filter({ hasText: '￥' })).toContainText([title])
    await button(drawer, '取消').click()
    await expect(drawer).toBeHidden()
  }
})

test("an empty answer for the app's address ends the mask and can be read again", async ({ open, demo }) => {
  // With 99 times the answer stays empty through repeated requests, until the list is emptied
  // below.
  demo.platform.troubles.push({ path: 'config/domain', times: 99, empty: true })
  const page = await open(`${address}?type=4`, { as: 'admin' })
  await expect(page.getByText('预览加载失败')).toBeVisible()
  // A mask left standing would cover the button that reads the address again.
  await expect(page.locator('.el-loading-mask:visible')).toHaveCount(0)
  demo.platform.troubles.length = 0
  await button(page, '重新加载').click()
  await ready(page)
})

const longPage = () => {
  // Twelve groups of title, picture and title give 36 widgets, at indexes 0 to 35. Index 9 is the
  // first title of the fourth group.
  const [title, picture] = ['titleBar', 'single'].map((key) => widgetOf(componentsList.find((one) => one.key === key)!))
  return JSON.stringify(Array.from({ length: 12 }, () => [title, picture, title]).flat())
}

// Under a bar that lies over the page, the chosen widget is the one that the app's browser tries to keep in sight.
for (const immersive of [false, true])
  test(`the frame stays on its widget when others have gone (bar over the page: ${immersive})`, async ({
    open,
    demo,
  }) => {
    const stored = storedPage(demo, '夏日奶茶节')
    stored.component = longPage()
    stored.layout = JSON.stringify({ ...JSON.parse(stored.layout), immersive })
    const page = await open(`${address}?id=${stored.id}&type=4`, { as: 'admin' })
    await ready(page)
    await page.getByRole('tab', { name: '图层' }).click()
    const frame = page.getByRole('group', { name: '页面中的组件' }).locator('[aria-pressed=true]')
    const drawn = phone(page).locator('#component-9')
    // Both boxes are measured from the main page's viewport, also the one inside the frame, so
    // their tops can be subtracted directly.
    const distance = async () => Math.abs((await frame.boundingBox())!.y - (await drawn.boundingBox())!.y)
    // Choosing the last widget first moves the preview to its end, so it has to scroll back a long
    // way for index 9.
    for (const index of [35, 9]) await layers(page).nth(index).locator('button').click()
    await expect.poll(distance).toBeLessThan(2)
    if (!immersive) {
      // Without the immersive setting the bar takes up room of its own, so the widget has to start
      // below it, give or take two pixels.
      const bar = (await phone(page).locator('.nav').boundingBox())!
      expect((await drawn.boundingBox())!.y).toBeGreaterThan(bar.y + bar.height - 2)
    }
    await button(properties(page), '删除').click()
    await expect(layers(page)).toHaveCount(35)
    // Waits until the preview has taken in the deletion. Measured earlier, the distance could
    // still be that of the old drawing.
    await expect(phone(page).locator('#component-35')).toBeHidden()
    await expect.poll(distance).toBeLessThan(2)
  })

test('a widget that somebody has filled in asks before it goes', async ({ open }) => {
  const page = await open(`${address}?type=4`, { as: 'admin' })
  await ready(page)
  for (const _ of [1, 2]) await add(page, '标题栏')
  await page.getByRole('tab', { name: '图层' }).click()
  // Neither title bar has been touched, so the first one goes without a question and the layers
  // drop from two to one.
  await button(properties(page), '删除').click()
  await expect(layers(page)).toHaveCount(1)
  // The remaining title bar is selected by itself, so its field can be filled in without a click
  // on its layer.
  await page.getByLabel('标题内容', { exact: true }).fill('限时好价')
  await outwaitClickGuard(page)
  await button(properties(page), '删除').click()
  await button(page, '不用了').click()
  // The next question has the same buttons.
  await expect(button(page, '不用了')).toBeHidden()
  await expect(layers(page)).toHaveCount(1)
  await button(properties(page), '删除').click()
  await button(page, '确定').click()
  await expect(layers(page)).toHaveCount(0)
})
