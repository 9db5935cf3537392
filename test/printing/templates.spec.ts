/*
 * Edits printed and spoken templates in the browser and compares what the platform then holds. A
 * test puts a template into the platform's settings, opens the page, which loads it, and works in
 * the lines' editors while the preview shows the result. Saving a ticket writes its lines back as
 * one text, joined by `@@@`. Keys run from the owner (a shop's number, `area1`, or 0 for the
 * platform) to the plan, where 1 is 方案A and 2 is 方案B. A saved text is read back after the PUT is
 * answered, since the click alone does not mean that it arrived.
 */
import type { Locator, Page } from '@playwright/test'
import { systemTemplate } from '../../demo/domains/merchants/ticketTemplates'
import { formItem, properties } from '../designer/helpers'
import { chooseOption, goTo } from '../fixtures'
import { button } from '../page'
import type { Demo } from '../signIn'
import { outwaitClickGuard } from '../twoClicks'
import { expect, labels, narrow, placeOrder, test } from './fixtures'

const address = '/business/config/printer/template'
const asShop = { as: 'merchant', saved: { merchant: { merchantId: 1 } } } as const

const stored = (demo: Demo, key: string) => demo.platform.settings.get(`ticket:${key}`)?.tmpl as string | undefined
const store = (demo: Demo, key: string, ...lines: string[]) =>
  demo.platform.settings.set(`ticket:${key}`, { tmpl: lines.join('@@@') })

/**
 * A line goes by its present place, so the same number means another line after a deletion or a
 * move.
 */
const line = (page: Page, number: number) => page.getByRole('group', { name: `第${number}行`, exact: true })
const textOf = (block: Locator) => block.frameLocator('iframe').locator('body')
const rows = (page: Page) => page.getByRole('region', { name: '预览' }).getByRole('listitem')
const choosePlan = (page: Page, title: string) => page.locator('.filter-bar').getByText(title, { exact: true }).click()

async function save(scope: Page | Locator) {
  const page = 'page' in scope ? scope.page() : scope
  // Listening starts before the click, or a quick answer would be missed. Any PUT counts, whatever
  // its status.
  const answered = page.waitForResponse((response) => response.request().method() === 'PUT')
  await button(scope, '保存').click()
  await answered
}

test('a ticket and a label that were saved here are printed from the next order on', async ({
  demo,
  service,
  openShop,
}) => {
  // Saving must keep this line to the letter, even the unknown value that the preview leaves
  // empty, because nobody edits it.
  const untouched = '<W><C>{{ .Merchant.Title }}{{ .Unknown }}</C></W>'
  store(demo, '1:ticket:order:0', untouched, '单号', '多余的一行', '<QR>旧</QR>')
  const page = await openShop([narrow, labels])
  await goTo(page, address)
  await expect(rows(page)).toHaveText(['演示店铺', '单号', '多余的一行', '旧'])

  await textOf(line(page, 1)).getByText('[店铺名称]').click()
  await expect(textOf(line(page, 2))).toHaveText('单号')
  await rows(page).nth(1).click()
  await page.keyboard.press('End')
  await page.keyboard.type(' <A&B> ')
  await button(line(page, 2), '数据信息').click()
  await page.getByRole('menuitem', { name: '通用信息' }).press('ArrowRight')
  await page.getByRole('menuitem', { name: '分类日单号' }).click()
  await button(line(page, 2), '加粗').click()
  await button(line(page, 3), '删除此行').click()
  await chooseOption(line(page, 3), '二维码内容', '取餐码二维码')
  await button(page, '添加一行').click()
  // The new editor takes the focus once it is ready; what was typed before would be lost.
  await expect(textOf(line(page, 4))).toBeFocused()
  await page.keyboard.type('欢迎再来')
  await expect(rows(page).last()).toHaveText('欢迎再来')
  await rows(page).last().dragTo(rows(page).first())
  await expect(textOf(line(page, 1))).toHaveText('欢迎再来')
  await expect(textOf(line(page, 2))).toHaveText('[店铺名称]')
  await save(page)
  expect(stored(demo, '1:ticket:order:0')?.split('@@@')).toEqual([
    '欢迎再来',
    untouched,
    '<BOLD>单号 <A&B> {{ .TypeNumber }}</BOLD>',
    '<QR>{{ .PickUpCode }}</QR>',
  ])

  await page.getByRole('tab', { name: '标签打印机' }).click()
  const canvas = page.locator('#poster-canvas')
  await expect(canvas).toContainText('杨枝甘露')
  // 403 is not kept as typed: the saved width below is 400.
  await formItem(properties(page), '纸张宽').getByRole('textbox').fill('403')
  await button(page, '文本').click()
  await page.getByPlaceholder('请输入文本内容').fill('趁热吃')
  await formItem(properties(page), '距画布顶端').getByRole('textbox').fill('88')
  await button(page, '条码').click()
  await formItem(properties(page), '组件大小').getByRole('textbox').fill('7')
  await page.getByPlaceholder('请输入条码内容').fill('{{ $.PickUpCode }}')
  await save(page)
  const { layout, component } = JSON.parse(stored(demo, '1:label:order:0')!)
  expect(layout).toMatchObject({ width: 400, height: 240 })
  // New components stand at the end, in the order they were added. Size 7 is saved as `w` and as a
  // width and height of 70.
  expect(component.slice(-2)).toMatchObject([
    { text: '趁热吃', top: 88 },
    { data: 'qrcode', w: 7, width: 70, height: 70 },
  ])

  placeOrder(demo.platform, { type_number: 'W027', pick_up_code: '424242' })
  await expect.poll(() => service.jobs.length).toBe(2)
  await page.goto(`${service.origin}/jobs/1`)
  await expect(page.locator('section')).toHaveText(/^欢迎再来老街牛肉面（总店）单号.*W027$/)
  await expect(page.getByRole('img', { name: '424242' })).toBeVisible()
  await page.goto(`${service.origin}/jobs/2`)
  await expect(page.locator('section').first()).toContainText('趁热吃')
})

test("a value typed into a chip's form is saved with the template, unless Escape dropped it", async ({
  demo,
  open,
}) => {
  const text = '下单和打印的时间，两者之间隔着一行里的许多字'
  // Both chips read [下单时间], so the test tells them apart by `first` and `last` on the page and by
  // their formats in the saved text.
  store(demo, '1:ticket:order:0', `{{ formatTime .OrderTime "15:04" }}${text}{{ formatTime .OrderTime "05" }}`, '谢谢')
  const page = await open(address, asShop)
  const value = page.getByRole('textbox', { name: '数据' })
  const chips = textOf(line(page, 1)).getByText('[下单时间]')
  await chips.last().click()
  await value.fill('04:05')
  // Going to the other chip must keep 04:05, though nothing confirmed it.
  await chips.first().click()
  // Until then the other chip's form is there.
  await expect(value).toHaveValue('15:04')
  await value.fill('01-02')
  await value.press('Escape')
  await expect(value).toHaveValue('15:04')
  await value.fill('01-02 15:04')
  // A click outside closes the form and keeps its value, unlike Escape above.
  await page.getByRole('region', { name: '预览' }).click({ position: { x: 5, y: 5 } })
  await expect(value).toBeHidden()
  const answered = page.waitForResponse((response) => response.request().method() === 'PUT')
  await button(page, '保存').click()
  await answered
  expect(stored(demo, '1:ticket:order:0')).toMatch(/"01-02 15:04".*"04:05"/)
})

test('what is typed on a clicked value goes behind it, and Enter leaves it', async ({ demo, open }) => {
  store(demo, '1:ticket:order:0', '{{ .Merchant.Title }}')
  const page = await open(address, asShop)
  const token = textOf(line(page, 1)).getByText('[店铺名称]')
  await token.click()
  await page.keyboard.type('tel')
  await expect(rows(page)).toHaveText(['演示店铺tel'])
  await token.click()
  // The clicked value is still chosen, so Enter breaks the line right behind it and `tel` gets a
  // line of its own.
  await page.keyboard.press('Enter')
  await expect(rows(page)).toHaveText(['演示店铺', 'tel'])
})

test('a template that only its printer understands is saved after a question, and an unreadable label opens blank', async ({
  demo,
  open,
}) => {
  // This line is there when the template is loaded, and saving asks first. In the next test the
  // same text is typed in, and saving is refused.
  store(demo, '1:ticket:order:0', '{{ x(1) }}')
  store(demo, '1:label:order:0', '<C>旧标签</C>')
  const page = await open(address, asShop)
  await expect(page.getByText('模板有误，无法预览')).toBeVisible()
  await button(page, '添加一行').click()
  await expect(textOf(line(page, 2))).toBeFocused()
  await page.keyboard.type('谢谢')
  await button(page, '保存').click()
  const question = page.getByRole('dialog', { name: '提示' })
  await expect(question).toContainText('仍要保存吗')
  await outwaitClickGuard(page)
  // Scoped to the dialog, since the page has a 保存 button of its own. The PUT goes out with this
  // second click.
  await save(question)
  expect(stored(demo, '1:ticket:order:0')).toBe('{{ x(1) }}@@@谢谢')

  await page.getByRole('tab', { name: '标签打印机' }).click()
  await expect(page.getByText('已保存的标签模板无法识别')).toBeVisible()
  await expect(page.locator('#poster-canvas')).not.toContainText('旧标签')
  await expect(button(page, '保存')).toBeEnabled()
})

test('a late or refused answer is never saved under another plan', async ({ demo, open, page }) => {
  store(demo, '1:ticket:order:0', '默认的')
  store(demo, '1:ticket:order:1', '甲的')
  await open(address, asShop)
  await expect(rows(page)).toHaveText(['默认的'])
  // The only line left cannot be deleted; a notice appears instead.
  await button(line(page, 1), '删除此行').click()
  await expect(page.getByText('至少需要存在一条内容')).toBeVisible()

  // Enter opens the next line, with what stood behind the cursor.
  await textOf(line(page, 1)).click()
  await page.keyboard.press('End')
  // The cursor now stands before 的, so Enter cuts 默认的 into 默认 and 的.
  await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('Enter')
  await expect(rows(page)).toHaveText(['默认', '的'])
  await expect(textOf(line(page, 2))).toBeFocused()
  await page.keyboard.type('{{ x(1) }}')
  await expect(page.getByText('模板有误，无法预览')).toBeVisible()
  await button(page, '保存').click()
  await expect(page.getByText('模板有误，无法打印，请修改后再保存')).toBeVisible()
  expect(stored(demo, '1:ticket:order:0')).toBe('默认的')
  await textOf(line(page, 2)).fill('小票')
  await page.keyboard.press('End')
  await page.keyboard.press('Enter')
  await expect(textOf(line(page, 3))).toBeFocused()
  await button(line(page, 3), '删除此行').click()
  await outwaitClickGuard(page)
  await save(page)
  expect(stored(demo, '1:ticket:order:0')).toBe('默认@@@小票')

  let release = () => {}
  const held = new Promise<void>((resolve) => (release = resolve))
  await page.route(/order\/tmpl\?.*plan=1/, (route) => held.then(() => route.continue()))
  // The refusal is a code inside an ordinary 200 answer. It is given once, so that the reload
  // below gets through.
  await page.route(/order\/tmpl\?.*plan=2/, (route) => route.fulfill({ json: { code: 50000, msg: '繁忙' } }), {
    times: 1,
  })
  await choosePlan(page, '方案A')
  await expect(button(page, '保存')).toBeDisabled()
  await choosePlan(page, '方案B')
  await expect(page.getByText('模板加载失败')).toBeVisible()
  // Waiting begins before the release, or the answer might pass unseen. It belongs to 方案A but
  // arrives while 方案B is chosen, and must not make that plan ready to save.
  const late = page.waitForResponse(/plan=1/)
  release()
  await late
  await expect(button(page, '保存')).toBeDisabled()

  // A plan without a template of its own begins with the shop's.
  await button(page, '重新加载').click()
  await save(page)
  expect([stored(demo, '1:ticket:order:1'), stored(demo, '1:ticket:order:2')]).toEqual(['甲的', '默认@@@小票'])
})

test("the platform's announcement is shortened, and restored to the system's", async ({ demo, open }) => {
  store(demo, '0:ticket:order:0', '平台的小票')
  const page = await open('/takeout/config/printer', { as: 'admin' })
  await page.getByRole('tab', { name: '语音/云音箱' }).click()
  await choosePlan(page, '方案B')
  await expect(button(page, '保存')).toBeEnabled()
  await expect(button(page, '添加一行')).toHaveCount(0)
  await button(line(page, 2), '删除此行').click()
  await save(page)
  expect(stored(demo, '0:voice:order:2')?.split('@@@')).toEqual(
    systemTemplate('voice', 'order')
      .split('@@@')
      .filter((_, index) => index !== 1),
  )

  await button(page, '恢复').click()
  await button(page, '确定').click()
  await expect(rows(page)).toHaveText(['平台的小票'])
  await expect(page.getByRole('radio', { name: '默认' })).toBeChecked()
  // Restoring removes the setting instead of writing the system's text into it. The page has also
  // gone back to the ticket and the default plan.
  expect(stored(demo, '0:voice:order:2')).toBeUndefined()
})

test("an agent edits the area's template and a shop's, each under its own owner", async ({ demo, open }) => {
  store(demo, 'area1:ticket:order:0', 'a<b', '区域的')
  const page = await open('/takeout/config/printer', { as: 'agent', saved: { agent: { areaId: 1 } } })
  await expect(rows(page)).toHaveText(['a<b', '区域的'])
  await expect(textOf(line(page, 1))).toHaveText('a<b')
  // `@@@` separates lines in the stored text, so it is dropped from what is typed; kept, it would
  // turn this line into two.
  await textOf(line(page, 1)).fill('上@@@下')
  await expect(rows(page)).toHaveText(['上下', '区域的'])

  // What was typed for the area stays behind; the shop has no template of its own yet.
  const leaving = goTo(page, `${address}?mid=1`)
  await button(page, '不保存，离开').click()
  await leaving
  await expect(rows(page)).toHaveText(['a<b', '区域的'])
  await expect(textOf(line(page, 2))).toHaveText('区域的')
  await textOf(line(page, 2)).fill('本店的')
  await save(page)
  // The shop now has a full template of its own, including the line it took over from the area,
  // whose text is as before.
  expect(['area1', '1'].map((owner) => stored(demo, `${owner}:ticket:order:0`))).toEqual([
    'a<b@@@区域的',
    'a<b@@@本店的',
  ])
})
