/*
 * Drives the poster designer with pointer, keys and menus, and checks the canvas, the undo history
 * and the row stored in the demo platform. Where distances matter the zoom is first set to 50%, so
 * that one pixel on the screen is two on the poster. The save used here gives back the posted
 * body, while the drawn widgets are parsed from the row's component. A disabled undo button serves
 * as proof that nothing has been added to the history.
 */
import type { Locator, Page } from '@playwright/test'
import type { PosterWidget } from '../../src/screens/designer/canvas/design'
import { expect, goTo, leaveFor, test } from '../fixtures'
import { button } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'
import { formItem, properties, storedPage } from './helpers'

const address = '/takeout/poster/index'
const canvas = (page: Page) => page.locator('#poster-canvas')
const widgets = (page: Page) => canvas(page).locator('[data-id]')
const input = (page: Page, label: string) => formItem(properties(page), label).getByRole('textbox').first()
const designMenu = (page: Page, name: string) => button(page.getByRole('navigation', { name: '设计菜单' }), name)
const layers = (page: Page) => page.getByRole('group', { name: '图层列表' }).getByRole('button')
const stored = ({ component }: { component: string }) => JSON.parse(component) as PosterWidget[]

async function save(page: Page, name = '保存海报') {
  await outwaitClickGuard(page)
  const sent = page.waitForResponse(
    (answer) => answer.request().method() === 'POST' && answer.url().endsWith('diyPages'),
  )
  await button(page, name).click()
  return (await sent).request().postDataJSON() as Record<string, unknown>
}
async function zoomToHalf(page: Page) {
  await button(page, '最佳尺寸').click()
  await page.getByRole('menuitemradio', { name: '50%', exact: true }).click()
  // Waits until the canvas has its new scale, since positions measured before that would be wrong
  // for a drag.
  await expect(canvas(page)).toHaveCSS('transform', /^matrix\(0\.5,/)
}
async function drag(target: Locator, x: number, y: number) {
  const { mouse } = target.page()
  const box = (await target.boundingBox())!
  const start = { x: Math.round(box.x + box.width / 2), y: Math.round(box.y + box.height / 2) }
  await mouse.move(start.x, start.y)
  await mouse.down()
  // Several moves are sent between press and release, as a hand would make them, and not one jump
  // to the end.
  await mouse.move(start.x + x, start.y + y, { steps: 4 })
  await mouse.up()
}

test('a new poster is drawn with pointer and keys, and saved once under one id', async ({ open, demo }) => {
  // Another window has chosen another shop.
  const page = await open(`${address}?type=3&mid=1`, { as: 'merchant', saved: { merchant: { merchantId: 2 } } })
  await zoomToHalf(page)
  await input(page, '名称').fill('周末海报')
  await button(page, '矩形').click()
  // At half size this moves the rectangle by 40 and -60 on the poster. The handle dragged next
  // adds 20 to its width and height.
  await drag(widgets(page), 20, -30)
  await drag(page.locator('[data-handle=right-bottom]'), 10, 10)
  await page.keyboard.press('Shift+ArrowRight')
  // An arrow key with Shift moves by 10, from 215 to 225, and one undo takes back just that step.
  await expect(input(page, '距画布左端')).toHaveValue('225')
  await page.keyboard.press('Control+z')
  await expect(input(page, '距画布左端')).toHaveValue('215')

  await widgets(page).click({ button: 'right' })
  await page.getByRole('menuitem', { name: '复制' }).click()
  await page.keyboard.press('Control+v')
  await expect(widgets(page)).toHaveCount(2)
  // A second down without an up counts as a key held and repeating. Only one of the two widgets
  // may go.
  await page.keyboard.down('Delete')
  await page.keyboard.down('Delete')
  await page.keyboard.up('Delete')
  await expect(widgets(page)).toHaveCount(1)

  // What was typed goes to its own widget, though the next press selects another.
  await button(page, '文本').click()
  await input(page, '文本内容').fill('<b>半价</b>')
  // Inside a field the Delete key belongs to the text, so the widget has to stay. With the caret
  // at the end the text stays too.
  await input(page, '文本内容').press('Delete')
  await widgets(page).first().click()
  await button(page, '撤销').click()
  await expect(widgets(page).last()).toHaveText('在右侧输入文本内容')
  await button(page, '重做').click()
  // The tags are shown as typed, which means that the text is not read as markup.
  await expect(widgets(page).last()).toHaveText('<b>半价</b>')

  await button(page, '关闭').click()
  await expect(page.getByText('填写的内容还没有保存，确定离开吗？')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '继续填写').click()
  await expectOneAction(demo, button(page, '保存海报'), ['diy/diyPages'], 'slow')
  const saved = storedPage(demo, '周末海报')
  // The shop in the address wins over the one stored by the other window, also in the header sent
  // with the save.
  expect(demo.platform.seen.find(({ path }) => path === 'diy/diyPages')!.headers['merchant-id']).toBe('1')
  await expect(page).toHaveURL(new RegExp(`\\?id=${saved.id}$`))
  expect(stored(saved)).toMatchObject([{ left: 215, top: 300, width: 420, height: 260 }, { text: '<b>半价</b>' }])
  await page.reload()
  await expect(widgets(page)).toHaveCount(2)
  const sent = await save(page, '保存并发布页面')
  // The address holds only the id by now, so the type and the shop have to come from the stored
  // row. The same id shows that publishing makes no second poster.
  expect(sent).toMatchObject({ id: saved.id, types: 3, channel: 2, merchant_id: 1, publish: true, sort: 0 })
  await button(page, '关闭').click()
  await expect(canvas(page)).toBeHidden()
})

test('from best fit, the zoom buttons make the poster larger and smaller', async ({ open }) => {
  const page = await open(`${address}?type=1`, { as: 'admin' })
  const width = async () => (await canvas(page).boundingBox())!.width
  // Waits until the poster has been fitted to the window, because the width read next is the
  // measure for everything below.
  await expect.poll(width).toBeLessThan(500)
  const fitting = await width()
  await button(page, '缩小').click()
  await expect.poll(width).toBeLessThan(fitting)
  await page.locator('.zoom-control .current').click()
  await page.getByRole('menuitemradio', { name: '最佳尺寸' }).click()
  await expect.poll(width).toBe(fitting)
  await button(page, '放大').click()
  await expect.poll(width).toBeGreaterThan(fitting)
  // One step up stays below double the fitted width, so it starts from that size and doesn't leap
  // to a distant one.
  expect(await width()).toBeLessThan(fitting * 2)
})

test('an empty poster and an untouched template make room for a template without a question', async ({ open }) => {
  const page = await open(`${address}?type=1`, { as: 'admin' })
  // A name alone still leaves the poster empty in the sense of the question, and the template has
  // to keep it.
  await page.getByLabel('名称').fill('春节海报')
  await designMenu(page, '模板').click()
  await button(page, '每日一餐').click()
  await expect(canvas(page).getByText('今天也要好好吃饭')).toBeVisible()
  await designMenu(page, '设置').click()
  await expect(page.getByLabel('名称')).toHaveValue('春节海报')
  await page.getByLabel('名称').fill('新年海报')
  await designMenu(page, '模板').click()
  await button(page, '邀请有礼').click()
  await expect(canvas(page).getByText('今天也要好好吃饭')).toHaveCount(0)
  // Focus is on a menu button, so the keys reach the designer and not a text field. Undo must not
  // go back past the template to the earlier name.
  await designMenu(page, '设置').press('Control+z')
  await designMenu(page, '设置').click()
  await expect(page.getByLabel('名称')).toHaveValue('新年海报')

  // The added text makes this more than an untouched template, so the next one has to ask.
  await button(page, '文本').click()
  await designMenu(page, '模板').click()
  await outwaitClickGuard(page)
  await button(page, '每日一餐').click()
  await expect(page.getByText('模板将会覆盖您当前的设置')).toBeVisible()
})

test('selecting changes nothing; groups, colours and templates keep the history right', async ({ open, demo }) => {
  const record = storedPage(demo, '邀请好友海报')
  // Takes the record field out of the comparison, since toEqual treats an undefined property like
  // an absent one.
  const withoutMeasures = () => stored(record).map((widget) => ({ ...widget, record: undefined }))
  const before = withoutMeasures()
  const page = await open(`${address}?id=${record.id}`, { as: 'admin' })
  await zoomToHalf(page)
  await designMenu(page, '图层').click()
  await expect(layers(page)).toHaveCount(before.length + 1)
  for (const row of (await layers(page).all()).slice(1, 10)) await row.click()

  const code = canvas(page).getByAltText('二维码')
  // The first click on the code selects the group around it, and only the second reaches the code
  // itself.
  await code.click()
  await expect(input(page, '名称')).toHaveValue('扫码引导')
  await code.click()
  await expect(input(page, '名称')).toHaveValue('二维码')
  await canvas(page).getByText('请你吃顿好的').click()
  await formItem(properties(page), '字体颜色').getByRole('button').click()
  await expect(page.locator('.el-color-predefine')).toBeVisible()
  // Nine layers and three widgets may have been selected by now and a colour picker opened, yet
  // none of it may enter the history.
  await expect(button(page, '撤销')).toBeDisabled()
  // The canvas shows each colour as it is tried. The two trials count as one change, so a single
  // undo empties the history again.
  for (const index of [3, 4]) await page.locator('.el-color-predefine__color-selector').nth(index).click()
  await expect(canvas(page).getByText('请你吃顿好的')).toHaveCSS('color', 'rgb(25, 190, 107)')
  await button(page, '确定').click()
  await button(page, '撤销').click()
  await expect(button(page, '撤销')).toBeDisabled()
  await save(page)
  expect(withoutMeasures()).toEqual(before)

  // Brings the colour back so that the poster counts as changed and the template asks. Accepting
  // it then starts a new history.
  await button(page, '重做').click()
  await designMenu(page, '模板').click()
  await button(page, '每日一餐').click()
  await outwaitClickGuard(page)
  await button(page, '确认').click()
  await expect(canvas(page).getByText('今天也要好好吃饭')).toBeVisible()
  await expect(button(page, '撤销')).toBeDisabled()
})

test('the cover is a picture of the page without its aids, for the poster that asked', async ({ open, demo }) => {
  const record = storedPage(demo, '招牌菜海报')
  const page = await open(`${address}?id=${record.id}`, { as: 'admin' })
  await button(page, '网格').click()
  await page.getByRole('menuitemradio', { name: '10x10' }).click()
  await button(page, '点击生成').click()
  // The finished cover counts as a change, so an enabled undo is the sign that it can be saved.
  await expect(button(page, '撤销')).toBeEnabled()
  await save(page)
  const picture = await page.evaluate(async (key) => {
    const image = await createImageBitmap(await (await fetch(`/storage/${key}`)).blob())
    const drawing = new OffscreenCanvas(image.width, image.height).getContext('2d')!
    drawing.drawImage(image, 0, 0)
    // True only when a square of 12 by 12 pixels is fully opaque white. That is wider than one
    // step of the 10x10 grid, so a line left in the picture would cross it.
    const isWhite = (x: number, y: number) => drawing.getImageData(x, y, 12, 12).data.every((value) => value === 255)
    return { size: [image.width, image.height], dishIsMissing: isWhite(370, 300), marginIsClean: isWhite(5, 1060) }
  }, record.thumb)
  expect(picture).toEqual({ size: [750, 1080], dishIsMissing: false, marginIsClean: true })

  let release = () => {}
  const held = new Promise<void>((resolve) => (release = resolve))
  // Holds back the upload's token, so that the cover is still on its way when the designer moves
  // on to a new poster.
  await page.route('**/file/token*', (route) => held.then(() => route.continue()))
  const asked = page.waitForRequest('**/file/token*')
  await button(page, '点击生成').click()
  await asked
  await goTo(page, `${address}?type=2`)
  await expect(widgets(page)).toHaveCount(0)
  const uploaded = page.waitForResponse((answer) => answer.request().method() === 'POST' && answer.status() === 204)
  release()
  await uploaded
  // The late picture has been uploaded by now, but it belongs to the poster left behind, so the
  // new one stays without a cover.
  expect(await save(page)).toMatchObject({ thumb: '' })
})

test('undo takes back one change, also from a slider; a menu acts on its own widget; a template stays in its brochure', async ({
  open,
  demo,
}) => {
  const page = await open(`${address}?type=3`, { as: 'admin' })
  await zoomToHalf(page)
  await input(page, '画布高').fill('1200')
  await button(page, '矩形').click()
  const corner = properties(page).getByRole('group', { name: '左上' }).getByRole('slider')
  await corner.focus()
  // End takes the corner from 16px to the slider's limit of 120px. Undo has to work with the focus
  // still on the slider, and must leave the canvas height typed before it.
  await page.keyboard.press('End')
  await expect(widgets(page)).toHaveCSS('border-top-left-radius', '120px')
  await page.keyboard.press('Control+z')
  await expect(widgets(page)).toHaveCSS('border-top-left-radius', '16px')
  await expect(canvas(page)).toHaveCSS('height', '1200px')

  await button(page, '文本').click()
  const entry = page.getByRole('menuitem', { name: '删除' })
  await widgets(page)
    .first()
    .click({ button: 'right', position: { x: 5, y: 5 } })
  await expect(entry).toBeVisible()
  // At half size the canvas of 1200 is 600 high on the screen, so 595 lies just inside its lower
  // edge, away from the menu.
  await canvas(page).click({ position: { x: 5, y: 595 } })
  await expect(entry).toBeHidden()
  await widgets(page)
    .first()
    .click({ button: 'right', position: { x: 5, y: 5 } })
  await page.keyboard.press('Escape')
  await expect(entry).toBeHidden()
  // The text was added last, but the right click chose the rectangle. Delete therefore has to take
  // the rectangle and leave the text.
  await page.keyboard.press('Delete')
  await expect(widgets(page)).toHaveText(['在右侧输入文本内容'])

  const record = storedPage(demo, '招商宣传册')
  await leaveFor(page, `${address}?id=${record.id}`)
  await designMenu(page, '模板').click()
  await button(page, '年度账单 · 中间页').click()
  await outwaitClickGuard(page)
  await button(page, '确认').click()
  await expect(canvas(page).getByText('好好吃饭的一年')).toBeVisible()
  // The template replaces the drawing only: the page keeps its group_id of 1, and the cover of the
  // old drawing is not carried over.
  expect(await save(page)).toMatchObject({ group_id: 1, thumb: '' })
})

test("a late media id goes to the code that asked; a poster that wasn't read can't be saved", async ({
  open,
  demo,
}) => {
  const record = storedPage(demo, '招商宣传册')
  const page = await open('/dashboard', { as: 'admin' })
  // Added after the dashboard has opened, so that it is the designer's own first read that fails.
  demo.platform.troubles.push({ path: 'diy/diyPages', times: 1, code: 50000, msg: '服务繁忙' })
  await goTo(page, `${address}?id=${record.id}`)
  await expect(page.getByText('海报加载失败')).toBeVisible()
  await expect(button(page, '保存海报')).toHaveCount(0)
  await button(page, '重新加载').click()
  await expect(input(page, '画布宽')).toBeDisabled()

  await button(page, '二维码').click()
  await button(page, '授权数据').click()
  await button(page, '关注二维码（发送小程序）').click()
  await input(page, 'APPID').fill(' wx123 ')
  await input(page, '发送图片').pressSequentially('assets/tea.webp')
  // The answer takes 1.5 seconds, which leaves time to add a picture and so move the selection
  // away from the code.
  demo.platform.troubles.push({ path: 'file/uploadMp', times: 1, delay: 1500 })
  const answered = page.waitForResponse('**/file/uploadMp')
  await button(page, '点击生成').click()
  await button(page, '图片').click()
  await answered
  await save(page)
  // The code and the picture were added last, in that order. The id has to be on the code, and the
  // spaces typed around the APPID have to be gone.
  const [code, picture] = stored(record).slice(-2)
  expect(code).toMatchObject({
    qrAppid: 'wx123',
    link: '{ "type": "auth" }',
    qrThumb: expect.stringMatching(/^http.*\/assets\/tea\.webp/),
    qrMpThumb: expect.stringMatching(/^mp_/),
  })
  expect(picture).not.toHaveProperty('qrMpThumb')
})

test('an agent sizes a group without moving its widgets; two clicks remove one option', async ({ open, demo }) => {
  const page = await open(`${address}?type=2&area=1`, { as: 'agent' })
  await input(page, '名称').fill('城西邀请')
  await button(page, '扫码引导').click()
  const child = widgets(page).last()
  // The child's whole style is kept as text, so a shift or a new size caused by the wider group
  // would show.
  const place = await child.getAttribute('style')
  await input(page, '宽').fill('333')
  await expect(widgets(page).first()).toHaveCSS('width', '333px')
  await expect(child).toHaveAttribute('style', place!)

  await button(page, '文本').click()
  await button(page, '随机').click()
  const options = formItem(properties(page), '数据设置')
  for (const _ of [0, 1, 2]) await button(options, '添加').click()
  await outwaitClickGuard(page)
  // The second click of the pair must not take the option that moves up into the place of the
  // first. Just 1 and 2 may be left.
  await button(options, '删除').first().dblclick()
  await save(page)
  const saved = storedPage(demo, '城西邀请')
  // The area comes from the address, and a poster made for an area belongs to no shop, hence the
  // merchant_id of 0.
  expect(saved).toMatchObject({ area_id: 1, merchant_id: 0, types: 2 })
  expect(stored(saved).at(-1)!.formatOptions).toMatchObject([{ value: 1 }, { value: 2 }])
})
