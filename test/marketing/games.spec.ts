/*
 * Plays through the lucky draw and point card screens in a browser, as an admin and as a shop, and
 * checks what reaches the demo platform. Typically a test opens an address, fills the form, saves,
 * and then reads the platform's records, where a new one is expected at the end of its rows. These
 * rows are live objects, so a test can also change one behind the screen's back and watch how the
 * editor copes. Along the way the phone preview, a separate frame, has to follow what the form
 * holds.
 */
import type { Page } from '@playwright/test'
import { expect, goTo, test } from '../fixtures'
import { button, confirm } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const draws = '/takeout/marketing/luckyDraw'
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
/**
 * The preview runs in an iframe, which ordinary page locators don't look into, so its text has to
 * be reached through a frame locator.
 */
const phone = (page: Page) => page.frameLocator('iframe[title="手机预览"]').locator('#game')
/**
 * Looked for twice in the silent preview test, first as absent and then as present. Sharing the
 * text keeps the first check from passing merely because of a different spelling.
 */
const slowPage = '检测到长时间加载DIY页面'

/**
 * Looks inside the tab panel, so the tab with the dates has to be in front when this is called.
 * Enter commits the typed range; the two fills alone would leave the calendar open.
 */
async function pickTime(page: Page) {
  await page.getByRole('tabpanel').getByPlaceholder('开始日期').fill('2030-05-01 00:00:00')
  await page.getByRole('tabpanel').getByPlaceholder('结束日期').fill('2030-05-09 23:59:59')
  await page.keyboard.press('Enter')
}
/**
 * The title is matched as a part of the row's name. The default suits the admin tests; the shop
 * test passes the title of another packet.
 */
async function pickRedPacket(page: Page, title = '周末红包雨') {
  await page.getByText('选择红包', { exact: true }).first().click()
  await page.getByRole('row', { name: title }).getByRole('button', { name: '确认' }).click()
}

test('a grid game is checked, previewed and saved', async ({ open, demo }) => {
  const page = await open(`${draws}/add`, { as: 'admin' })
  await page.getByPlaceholder('请输入活动名称').fill('冬日九宫格')
  await page.getByText('九宫格', { exact: true }).click()
  // Saving too early is deliberate. The missing time is reported first, and once it is filled in,
  // the next attempt gets as far as the name of prize 1, so the checks are met one after another.
  await button(page, '保存').click()
  await expect(page.getByText('请选择活动时间')).toBeVisible()
  await pickTime(page)
  await button(page, '保存').click()
  await expect(page.getByText('请填写第 1 个奖品名称')).toBeVisible()

  await page.getByPlaceholder('请输入奖品名称').fill('热豆浆')
  await page.getByLabel('中奖概率').fill('40')
  await button(page, '添加奖品').click()
  // The same placeholder now leads to the second prize. A fill needs exactly one match, so this
  // also relies on the first prize's form being out of reach after the new one was added.
  await page.getByPlaceholder('请输入奖品名称').fill('小红包')
  await page.getByRole('radiogroup', { name: '类型', exact: true }).getByText('红包').click()
  await pickRedPacket(page)
  // The names are expected without a gap, which shows that both prizes are in the preview and in
  // the order they were added.
  await expect(phone(page)).toContainText('热豆浆小红包')

  await tab(page, '游戏样式').click()
  await page.getByPlaceholder('请输入按钮文字').fill('试试手气')
  // Y at 0 puts the button in the way of the prizes. The warning is no refusal: Y is still 0 when
  // the draw is saved below, and the save goes through.
  await page.getByRole('textbox', { name: 'Y' }).fill('0')
  await expect(page.getByText('当前按钮位置与奖品位置冲突')).toBeVisible()
  await expect(phone(page)).toContainText('试试手气')

  await button(page, '保存').click()
  await expect(page.getByRole('row', { name: '冬日九宫格' })).toContainText('九宫格')
  const saved = demo.platform.records.luckyDraws.rows.at(-1)!
  // An array in a subset match must have the same length, so this also proves that exactly two
  // prizes were stored, while each may carry further fields.
  expect(saved.prizes).toMatchObject([{ odds: 40 }, { types: 1, prize_id: 1, redSelect: 3 }])
  // The layout is stored as a JSON string and has to be parsed first. The two prizes took columns
  // 0 and 1, the second in row 0.
  expect(JSON.parse(saved.values)).toMatchObject({ paddingTop: 640, prizes: [{ x: 0 }, { x: 1, y: 0 }] })
})

test('a preset of a stored draw makes a new one with prizes of its own', async ({ open, demo }) => {
  const { luckyDraws } = demo.platform.records
  // Status 3 is what the withdrawal test further down sets on a draw. The copy is expected with
  // status 1, so the preset must not hand on the state of its model.
  const model = luckyDraws.rows.find(({ status }) => status === 3)!
  const page = await open(`${draws}/detail/${model.id}`, { as: 'admin' })
  await tab(page, '奖品设置').click()
  await expect(page.getByRole('radio', { name: '周末红包雨' })).toBeChecked()
  await button(page, '添加到预设').click()
  await page.getByPlaceholder('请输入预设名称').fill('常用')
  await page.keyboard.press('Enter')

  await goTo(page, `${draws}/add`)
  await button(page, '常用').click()
  await confirm(page)
  // Waiting for a prize of the preset makes sure that it has been applied before the time is typed
  // and the draw saved.
  await expect(phone(page)).toContainText('定制保温杯')
  await pickTime(page)
  await button(page, '保存').click()
  await expect(page.getByText('活动保存成功')).toBeVisible()
  // Matching on length counts the prizes without listing them. Together with the differing id it
  // shows a full copy instead of a change to the model.
  expect(luckyDraws.rows.at(-1)).toMatchObject({ title: model.title, status: 1, prizes: { length: 4 } })
  expect(luckyDraws.rows.at(-1)!.id).not.toBe(model.id)
})

test("a shop's draw runs on the WeChat channels and draws from its own dishes", async ({ open, demo }) => {
  const page = await open('/business/marketing/merchant/lucky/add?mid=1', { as: 'merchant' })
  await page.getByText('今日吃什么').click()
  // The dish is looked up under merchant 1, the shop named by mid in the address, so a dish of
  // another shop in the preview would not satisfy the check.
  const dish = demo.platform.records.goods.rows.find(({ merchant_id }) => merchant_id === 1)!
  await expect(phone(page)).toContainText(dish.title)
  await tab(page, '活动限制').click()
  await expect(page.getByRole('checkbox', { name: '微信小程序' })).toBeChecked()
  await expect(page.getByRole('checkbox', { name: '微信小程序' })).toBeDisabled()
})

test('chosen shops are removed and added without doubles', async ({ open, demo }) => {
  const draw = demo.platform.records.luckyDraws.rows.find(({ select }) => select === 2)!
  // Taken apart before anything is clicked, because the record itself changes on saving. With ids
  // 1, 2, 3 the removal leaves 2, 3; picking 1 and 2 again must give 2, 3, 1, with the known 2
  // staying single and the returned 1 going to the end.
  const [first, ...others] = draw.select_ids!
  const page = await open(`${draws}/detail/${draw.id}`, { as: 'admin' })
  await tab(page, '抽取范围').click()
  await button(page, '移除').first().click()
  await expect(button(page, '移除')).toHaveCount(others.length)
  await button(page, '选择商户').click()
  for (const id of [first, others[0]]) {
    const { title } = demo.platform.records.merchants.get(id)
    await page.getByRole('dialog').getByRole('row', { name: title }).first().locator('.el-checkbox').click()
  }
  await button(page, '确认选择').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(page, '保存').click()
  // The click on save returns before the request has been handled, so the record is read
  // repeatedly until the new order shows up.
  await expect.poll(() => draw.select_ids).toEqual([...others, first])
})

test('a silent preview is reported, but not after the editor was left', async ({ open, page }) => {
  // The clock and the route must be in place before the page loads. Otherwise the page's timers
  // would run on real time, and the real preview script could already have arrived.
  await page.clock.install()
  // An empty script is delivered successfully, so the preview loads without an error but has no
  // code that could report back.
  await page.route('**/app/games.js', (route) => route.fulfill({ contentType: 'text/javascript', body: '' }))
  await open(`${draws}/add`, { as: 'admin' })
  await expect(page.getByPlaceholder('请输入活动名称')).toBeVisible()
  await goTo(page, `${draws}/list`)
  await expect(button(page, '添加抽奖活动')).toBeVisible()
  // Longer than the 6000 ms that bring up the notice below, so a timer that had outlived the
  // editor would have fired by now.
  await page.clock.runFor(7000)
  await expect(page.getByText(slowPage)).toBeHidden()

  await button(page, '添加抽奖活动').click()
  await expect(page.getByPlaceholder('请输入活动名称')).toBeVisible()
  // This message comes from the editor's own window and not from the preview. It must not pass for
  // a sign of life, so the notice is still due.
  await page.evaluate(() => window.postMessage({ msg: 'ok' }))
  await page.clock.runFor(6000)
  await expect(page.getByText(slowPage)).toBeVisible()
})

test('prizes are handed out and exported, and a draw is taken off', async ({ open }) => {
  const page = await open(`${draws}/list?today=true`, { as: 'admin' })
  // The query in the address starts the list with a filter, shown as a tag. Closing the tag lifts
  // the filter before the row is used.
  await page.locator('.el-tag', { hasText: '从现在起' }).locator('.el-tag__close').click()
  await expect(page.getByText('从现在起')).toBeHidden()
  const row = page.getByRole('row', { name: '积分大转盘' })
  await row.getByRole('button', { name: '中奖记录' }).click()
  const records = page.getByRole('dialog', { name: '中奖记录' })
  await expect(records.getByRole('button', { name: '发放中' })).toHaveCount(2)
  await records.getByRole('button', { name: '发放中' }).first().click()
  await button(page, '确定').click()
  await expect(records.getByRole('button', { name: '发放中' })).toHaveCount(1)

  await records.getByPlaceholder('开始日期').click()
  await button(page, '最近一个月').click()
  // The wait begins before the click and is awaited after it. Awaited here, it would block the
  // very click that starts the download; begun later, it could miss the event.
  const download = page.waitForEvent('download')
  await button(page, '导出所选日期').click()
  await expect(page.getByText('数据超出1000条，请耐心等待')).toBeVisible()
  expect((await download).suggestedFilename()).toMatch(/^中奖记录\w+\.xlsx$/)

  await page.keyboard.press('Escape')
  await outwaitClickGuard(page)
  // Opening the records a second time has to fetch them again. If the dialog showed what it had
  // kept from the first time, this wait would run out.
  const readAnew = page.waitForResponse(/luckyDrawLogList/)
  await row.getByRole('button', { name: '中奖记录' }).click()
  await readAnew
  await page.keyboard.press('Escape')
  await outwaitClickGuard(page)
  await row.getByRole('button', { name: '撤销' }).click()
  await button(page, '确定').click()
  await expect(row).toBeHidden()
})

test('a link leads to a draw that was picked from the list', async ({ open }) => {
  const page = await open(`${draws}/add`, { as: 'admin' })
  await tab(page, '奖品设置').click()
  await button(page, '选择链接').click()
  const links = page.getByRole('dialog', { name: '选择链接' })
  await links.getByRole('tab', { name: '外卖' }).click()
  await button(page, '抽奖').click()
  await button(page, '选择活动').click()
  await page.getByRole('row', { name: '积分大转盘' }).getByRole('button', { name: '选择' }).click()
  await links.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('抽奖 pages/activity/lucky?lucky_id=1')).toBeVisible()
})

test('a point card needs its reward, and leads on to its special merchants', async ({ open, demo }) => {
  const page = await open('/takeout/marketing/platform/pointCard/add', { as: 'admin' })
  await page.getByPlaceholder('请输入集点卡名称').fill('早餐卡')
  await button(page, '保存').click()
  await expect(page.getByText('请选择奖励红包')).toBeVisible()
  await pickRedPacket(page)
  await tab(page, '页面样式').click()
  await page.getByLabel('点数单位').fill('杯')
  // Three sources meet in this sentence: the 12 that the form started with, the unit just typed
  // and the title of the chosen red packet.
  await expect(phone(page)).toContainText('集满 12 杯可得周末红包雨')
  await tab(page, '活动报名').click()
  await page.getByRole('radiogroup', { name: '特殊商户设置' }).getByText('是', { exact: true }).click()
  await button(page, '保存后去设置商户补贴').click()

  // The new activity's id travels in the address along with zero shares. With subsidy=false the
  // next screen hides its share columns, as the tests of that screen show.
  await expect(page).toHaveURL(/merchantSubsidy\?activityId=\d+&platformSubsidy=0&agentSubsidy=0&subsidy=false/)
  expect(demo.platform.records.activities.rows.at(-1)).toMatchObject({
    title: '早餐卡',
    point_card: { times: 12, bonus: { bonus_id: 1 }, values: expect.stringContaining('"unit":"杯"') },
  })
})

test("a shop's card takes no sign-up from the platform's preset", async ({ open, demo }) => {
  // Presets for point cards lie among those for red packets and are told apart by types 17. This
  // one asks for a sign-up, which the saved card must have turned off, while its harmless crowd of
  // 2 is kept.
  const redPacket = [{ presetsTitle: '要报名', types: 17, crowd: 2, is_merchant: 1, is_join: 1, tag_id: 2 }]
  const page = await open('/business/marketing/merchant/point_card/add?mid=1', {
    as: 'merchant',
    saved: { merchant: { activityPresets: { bargainPrice: [], redPacket, combo: [], luckyDraw: [] } } },
  })
  await page.getByPlaceholder('请输入集点卡名称').fill('早餐卡')
  await pickRedPacket(page, '老街回头客红包')
  await button(page, '要报名').click()
  await button(page, '确定').click()
  await outwaitClickGuard(page)
  await button(page, '保存').click()
  await expect(page.getByText('活动保存成功')).toBeVisible()
  const card = demo.platform.records.activities.rows.at(-1)
  expect(card).toMatchObject({ title: '早餐卡', crowd: 2, is_merchant: 2, is_join: 2 })
  // A subset match can't say that a field is missing, so the absent tag is checked separately.
  expect(card).not.toHaveProperty('tag_id')
})

test('a shop opens its stored point card', async ({ open, demo }) => {
  const card = demo.platform.records.activities.rows.find(({ types }) => types === 17)!
  // Handed to shop 1 before the page opens, so that the shop's list, asked for with mid=1,
  // contains the card.
  card.merchant_id = 1
  const page = await open('/business/marketing/list?mid=1&types=17', { as: 'merchant' })
  await page.getByRole('row', { name: card.title }).getByRole('button', { name: '详情' }).click()
  await expect(page).toHaveURL(/#\/business\/marketing\/merchant\/point_card\/detail\//)
  await expect(page.getByPlaceholder('请输入集点卡名称')).toHaveValue(card.title)
  await expect(page.getByLabel('集满点数')).toBeDisabled()
})

test("a shop takes no gifts from the platform's preset, and no ninth prize onto the grid", async ({ open, demo }) => {
  // Titles run from 奖0 to 奖8, so 奖8 is the ninth prize. The gift arrives as types 2 and has to
  // leave as types 3.
  const prizes = Array.from({ length: 9 }, (_, index) => ({ title: `奖${index}`, odds: 5, types: 2, balance: 8 }))
  const luckyDraw = [{ presetsTitle: '送余额', title: '送余额', types: 1, prizes }]
  const page = await open('/business/marketing/merchant/lucky/add?mid=1', {
    as: 'merchant',
    saved: { merchant: { activityPresets: { bargainPrice: [], redPacket: [], combo: [], luckyDraw } } },
  })
  await pickTime(page)
  await button(page, '送余额').click()
  // The calendar, which has such a button too, may still be closing.
  await confirm(page)
  // The switch to the grid comes after the preset, which brings nine prizes for a draw of types 1.
  // That puts one prize too many on a grid that takes 8.
  await page.getByText('九宫格', { exact: true }).click()
  await outwaitClickGuard(page)
  await button(page, '保存').click()
  await expect(page.getByText('九宫格最多8个奖品')).toBeVisible()

  // Delete on a focused tab closes it, which removes that prize and brings the number down to 8.
  await tab(page, '奖8').press('Delete')
  await outwaitClickGuard(page)
  await button(page, '保存').click()
  await expect(page.getByText('活动保存成功')).toBeVisible()
  expect(demo.platform.records.luckyDraws.rows.at(-1)!.prizes).toMatchObject(Array(8).fill({ types: 3 }))
})

test('a draw that was withdrawn while its editor was open stays withdrawn', async ({ open, demo }) => {
  const { luckyDraws } = demo.platform.records
  const { id } = luckyDraws.rows.find(({ merchant_id, status }) => merchant_id === 1 && status === 1)!
  const page = await open(`/business/marketing/merchant/lucky/detail/${id}?mid=1`, { as: 'merchant' })
  await page.getByPlaceholder('请输入活动名称').fill('改个名字')
  // Changed while the editor still holds the draw as it was read, with status 1. Sending that
  // status back would put the withdrawn draw into operation again, so the save may carry the new
  // title but must leave the 3 alone.
  luckyDraws.get(id).status = 3
  await button(page, '保存').click()
  await expect(page.getByText('活动保存成功')).toBeVisible()
  expect(luckyDraws.get(id)).toMatchObject({ title: '改个名字', status: 3 })
})
