/*
 * Takes the delivery team screens through adding, editing, authorising, binding shops, drawing
 * zones, figures and reviews, as admin and as an area's agent. Most steps happen in a drawer
 * opened from a list row, and the outcome is judged by what the page shows, by the outgoing
 * request or by the demo platform's record. Waits for requests, popups and downloads are started
 * before the click that causes them and awaited after it. An entry in `demo.platform.troubles`
 * makes a coming call to its path fail, and presses that follow one another closely wait out the
 * click guard.
 */
import type { Page } from '@playwright/test'
import { chooseOption, expect, test } from '../fixtures'
import { button, confirm, drawer, notice, row } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'

const teamList = '/takeout/delivery/team/teamList'
/**
 * Call this before the action, since requests that have already gone out aren't found. The path is
 * compared with the end of the address, so `delivery/team` doesn't match `delivery/teamList`.
 */
const sent = (page: Page, method: string, path: string) =>
  page.waitForRequest((request) => request.method() === method && new URL(request.url()).pathname.endsWith(path))

/**
 * All values come out as strings, so numbers are compared as '8' and not 8. Of a name that occurs
 * twice, the last value counts.
 */
const searchOf = (request: { url(): string }) => Object.fromEntries(new URL(request.url()).searchParams)

/**
 * The drawer can be open before its team has been read, so this waits until the name stands in the
 * field. The returned locator is looked up anew at each use and therefore still works after the
 * drawer was closed and opened again.
 */
async function edit(page: Page, name: string) {
  await row(page, name).getByRole('button', { name: '团队编辑' }).click()
  const editor = drawer(page, '编辑团队')
  await expect(editor.getByLabel('团队名称')).toHaveValue(name)
  return editor
}

test('a new Shansong team is authorised at the carrier, and then gets its city', async ({ open, demo }) => {
  const page = await open(teamList, { as: 'admin' })
  await page.getByRole('button', { name: '添加' }).click()
  const blank = drawer(page, '添加团队')
  await expect(blank.getByRole('radio', { name: '按第三方计算' })).toBeHidden()
  await blank.getByRole('radiogroup', { name: '团队类型' }).getByText('闪送').click()
  await expect(blank.getByText('按第三方计算')).toBeVisible()
  await blank.getByLabel('团队名称').fill('夜间闪送')
  await blank.getByLabel('AppKey').fill('key')
  await button(blank, '提交并授权').click()
  await expect(page.getByText('请填写“每单固定”')).toBeVisible()
  await blank.getByLabel('每单固定').fill('6')
  // The carrier's page opens in a new window. Waiting for it after the click could miss the event.
  const opened = page.context().waitForEvent('page')
  await blank.getByRole('button', { name: '提交并授权' }).click()
  const carrier = await opened
  await carrier.getByRole('button', { name: '同意授权' }).click()
  await expect(carrier.getByText('授权成功')).toBeVisible()
  await carrier.close()
  await expect(blank).toBeHidden()

  await page.getByPlaceholder('请输入团队名称').first().fill('夜间')
  await page.getByRole('button', { name: '查找' }).click()
  const editor = await edit(page, '夜间闪送')
  await editor.getByRole('combobox', { name: '发单城市' }).click()
  await page.getByRole('option', { name: '昆明市' }).click()
  // Choosing a city doesn't store it: the city has its own save button, and submitting before that
  // is refused.
  await button(editor, '提交').click()
  await expect(notice(page, '请点击“保存城市”')).toBeVisible()
  await outwaitClickGuard(page)
  await editor.getByRole('button', { name: '保存城市' }).click()
  await expect(page.getByText('城市已保存，记得提交哦')).toBeVisible()
  await outwaitClickGuard(page)
  await editor.getByRole('button', { name: '提交', exact: true }).click()
  await expect(editor).toBeHidden()
  // Arrays must agree in length here, so this also proves that authorising and the later submit
  // left one team, not two.
  expect(demo.platform.records.deliveryTeams.rows.filter(({ title }) => title === '夜间闪送')).toMatchObject([
    { types: 5, shansong_values: { app_key: 'key', city_name: '昆明市' } },
  ])
  // The first press, without a fee, was stopped before the carrier's address was asked for; just
  // the second one counts.
  expect(demo.platform.seen.filter(({ path }) => path === 'delivery/shansongUrl')).toHaveLength(1)
})

test("unsubmitted input is dropped only on purpose, and a team that wasn't read can't be saved", async ({
  open,
  demo,
}) => {
  const page = await open(teamList, { as: 'admin' })
  const editor = await edit(page, '顺丰同城')
  const close = () => editor.locator('.el-drawer__close-btn').click()
  await editor.getByLabel('负责人').fill('未提交')
  await close()
  await page.getByRole('button', { name: '继续填写' }).click()
  await expect(editor.getByLabel('负责人')).toHaveValue('未提交')
  // The same close button is about to be pressed again, which the guard would swallow if it came
  // too soon.
  await outwaitClickGuard(page)
  await close()
  await page.getByRole('button', { name: '不保存，离开' }).click()
  await edit(page, '顺丰同城')
  await expect(editor.getByLabel('负责人')).not.toHaveValue('未提交')
  await close()

  // One failure is enough: the drawer's first read fails, and the reload button's read succeeds.
  demo.platform.troubles.push({ path: 'delivery/team', times: 1, code: 50000 })
  await row(page, '达达快送').getByRole('button', { name: '团队编辑' }).click()
  await expect(editor.getByRole('button', { name: '重新加载' })).toBeVisible()
  await expect(editor.getByRole('button', { name: '提交' })).toBeHidden()
  await editor.getByRole('button', { name: '重新加载' }).click()
  await expect(editor.getByLabel('负责人')).toHaveValue('')
})

test('two clicks save a team once, and it gains no colours by that', async ({ open, demo }) => {
  const team = demo.platform.records.deliveryTeams.get(3)
  // The team is stored without colours, so a default that the form's colour fields might add would
  // show up in the record after the save.
  Object.assign(team, { color: undefined, bg_color: undefined })
  const editor = await edit(await open(teamList, { as: 'admin' }), '顺丰同城')
  await expectOneAction(demo, editor.getByRole('button', { name: '提交' }), ['PUT delivery/team'], 'quick')
  expect(team).toMatchObject({ color: '', bg_color: '' })
})

test('the status switch keeps the credentials, and goes back when refused', async ({ open, demo }) => {
  const page = await open(`${teamList}?types=2`, { as: 'admin' })
  const status = row(page, '顺丰同城').locator('.el-switch')
  await expect(page.getByRole('button', { name: '团队成员' })).toBeDisabled()
  // Another window has changed the fee since the list was read.
  const team = demo.platform.records.deliveryTeams.get(3)
  // The record is changed behind the page's back, so the list still holds the old fee. If the
  // switch sent the whole row that the list knows, 7.5 would be overwritten and the credentials
  // could go missing.
  team.type_fix_money = 7.5
  await status.click()
  await expect(page.getByText('修改成功')).toBeVisible()
  expect(team).toMatchObject({ status: 2, type_fix_money: 7.5, sf_values: { dev_id: '1500032' } })

  await outwaitClickGuard(page)
  demo.platform.troubles.push({ path: 'delivery/team', times: 1, code: 50000, msg: '不能修改' })
  await status.click()
  await expect(page.getByText('不能修改')).toBeVisible()
  // The first click had switched the team off. The refused second click must return to that state,
  // so unchecked is right here.
  await expect(status.getByRole('switch')).not.toBeChecked()
})

test('a Caocao account is authorised with its login, and revoked without a question', async ({ open }) => {
  const page = await open(teamList, { as: 'agent', saved: { agent: { areaId: 1 } } })
  const editor = await edit(page, '曹操跑腿')
  const key = editor.getByLabel('appKey')
  const storedKey = await key.inputValue()
  // The strategy is left unsubmitted on purpose. It doesn't stand in the way of authorising,
  // whereas the changed key below does, because the carrier is asked with the stored key.
  await editor.getByText('按订单金额计算').click()
  await key.fill('another')
  await editor.getByRole('button', { name: '授权', exact: true }).click()
  await expect(page.getByText('对接信息有修改，请先提交再授权')).toBeVisible()
  // Typing the stored value again counts as no change, so the comparison is by value and not by
  // whether the field was touched.
  await key.fill(storedKey)
  await editor.getByRole('button', { name: '授权', exact: true }).click()
  const login = drawer(page, '曹操授权')
  await login.getByRole('button', { name: '确认授权' }).click()
  await expect(page.getByText('请先输入手机号和密码')).toBeVisible()
  await login.getByLabel('手机号').fill('13800000000')
  await login.getByLabel('密码').fill(' secret1 ')
  await outwaitClickGuard(page)
  const bound = sent(page, 'POST', 'ccBind')
  await login.getByRole('button', { name: '确认授权' }).click()
  // The spaces typed around the password are gone in the query. `toEqual` also rules out further
  // parameters.
  expect(searchOf(await bound)).toEqual({ id: '8', mobile: '13800000000', password: 'secret1' })
  await expect(editor.getByText('已授权')).toBeVisible()

  await outwaitClickGuard(page)
  // No dialog is answered between this click and the new state; a confirmation would leave the
  // check below waiting.
  await editor.getByRole('button', { name: '取消授权' }).click()
  await expect(editor.getByText('未授权')).toBeVisible()
  // The team was read again, but its new strategy still lacks a figure.
  await editor.getByRole('button', { name: '提交' }).click()
  // Reading the team again after authorising and revoking must not drop the unsubmitted strategy.
  // The demand for its percentage shows that the choice made before all this is still there.
  await expect(page.getByText('请填写“百分比”')).toBeVisible()
})

test("Sorvina's server, the area and the app type are stored as chosen last", async ({ open }) => {
  const page = await open(teamList, { as: 'admin' })
  const editor = await edit(page, 'Sorvina聚合配送')
  await editor.getByText('合作服务商').click()
  // An exact name is needed because the server field's label contains the same words.
  await editor.getByText('自建系统', { exact: true }).click()
  await expect(editor.getByLabel('自建系统的服务器地址')).toHaveValue('')
  await editor.getByLabel('自建系统的服务器地址').fill('https://own.example.com')
  await editor.getByRole('button', { name: '解除绑定' }).click()
  const apps = editor.getByRole('radiogroup', { name: 'APP类型' })
  await apps.getByText('达达快送').click()
  await expect(editor.getByText('达达快送对接')).toBeVisible()
  await editor.getByRole('radiogroup', { name: '团队类型' }).getByText('闪送').click()
  // Changing the team's type clears the app choice, so no radio is left checked. The platform's
  // own delivery has to be chosen anew and ends up as type 1 in the request, in place of the two
  // types clicked before it.
  await expect(apps.getByRole('radio', { checked: true })).toHaveCount(0)
  await apps.getByText('平台配送').click()

  const update = sent(page, 'PUT', 'delivery/team')
  await editor.getByRole('button', { name: '提交' }).click()
  // A changed team is sent with its fields at the top level, whereas a new one is sent inside
  // `item`.
  expect((await update).postDataJSON()).toMatchObject({
    types: 1,
    area_id: 0,
    app_bind_area_id: 0,
    qx_values: { server_host: 'https://own.example.com' },
  })
})

test('a shop is bound to a team and given its own fee', async ({ open, demo }) => {
  const page = await open(teamList, { as: 'admin' })
  await row(page, '曹操跑腿').getByRole('button', { name: '签约商户' }).click()
  const shops = drawer(page, '签约商户')
  await shops.getByRole('button', { name: '绑定商户' }).click()
  const picker = drawer(page, '选择绑定的商户')
  await picker.locator('tbody .el-checkbox').first().click()
  await picker.getByRole('button', { name: '确认选择' }).click()
  await picker.getByRole('button', { name: '提交绑定' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(shops.getByText('平台结算')).toBeVisible()

  await shops.getByRole('button', { name: '编辑' }).click()
  const config = drawer(page, '签约商户编辑')
  await config.getByText('按区域计算').click()
  // Pricing by zone without a zone is refused, so the shop's settings stay as they were and the
  // next strategy can be tried in the same drawer.
  await config.getByRole('button', { name: '保存配置' }).click()
  await expect(page.getByText('请先添加配送区域')).toBeVisible()
  await config.getByText('按实付百分比').click()
  // A percentage may be at most 100, so 125 must be refused with the field's name in the message.
  await config.getByLabel('百分比', { exact: true }).fill('125')
  await outwaitClickGuard(page)
  await config.getByRole('button', { name: '保存配置' }).click()
  await expect(page.getByText('“百分比”不能大于100')).toBeVisible()
  // Nobody typed the 0 that was stored while another strategy was in use.
  await config.getByText('固定金额').click()
  await outwaitClickGuard(page)
  await config.getByRole('button', { name: '保存配置' }).click()
  await expect(page.getByText('请填写“每单固定”')).toBeVisible()
  await config.getByLabel('每单固定').fill('6.5')
  await config.getByLabel('商户溢价').fill('1')
  await config.getByRole('button', { name: '保存配置' }).click()
  await expect(config).toBeHidden()
  // A new row is appended, so the binding just made is the last one. The typed texts '6.5' and '1'
  // must have arrived as numbers.
  const binding = demo.platform.records.teamMerchants.rows.at(-1)!
  expect(binding).toMatchObject({ team_id: 8, delivery_type: 1, type_fix_money: 6.5, add_price: 1, tip_percent: 100 })
})

test('team figures: one sort at a time, a sticky is_refresh, and a recompute of the period', async ({ open }) => {
  const page = await open('/takeout/data/delivery/team', { as: 'admin' })
  await expect(row(page, '专送队').first()).toBeVisible()
  // Returns the query of the first matching request that follows the click. The wait begins before
  // the click, or a quick request would be missed.
  async function queryAfter(click: () => Promise<void>, path = 'teamStatistic') {
    const request = sent(page, 'GET', `/${path}`)
    await click()
    return searchOf(await request)
  }
  const week = await queryAfter(() => page.getByText('最近一周').click())
  expect(week).toMatchObject({ sort_order_num: '1', is_refresh: '2' })
  // Both ends are in seconds and belong to the period: eight whole days, from the first second of
  // one to the last second of another, make 8 * 86400 - 1 = 691199.
  expect(Number(week.end_at) - Number(week.start_at)).toBe(8 * 86400 - 1)

  const sorted = await queryAfter(() => page.getByText('配送里程').click())
  // The clicked column replaces the sort by order count from the query before; the two must not be
  // sent together.
  expect(Object.keys(sorted).filter((key) => key.startsWith('sort_'))).toEqual(['sort_delivery_km'])
  const recomputed = () => row(page, '专送队').first().getByRole('button', { name: '刷新数据' }).click()
  // The recompute takes the period alone: `toEqual` would fail if a sort or a page number came
  // along.
  expect(await queryAfter(recomputed, 'refreshTeamStatistic')).toEqual({ start_at: week.start_at, end_at: week.end_at })
  expect(await queryAfter(() => page.getByText('今天').click())).toMatchObject({ is_refresh: '2' })

  // A range that is chosen, but not searched for yet: list and file ask for the same one.
  await page.getByText('选择日期').click()
  await page.getByRole('combobox', { name: '开始日期' }).click()
  await page.getByRole('button', { name: '昨天' }).click()
  // The export first asks for the list and then for the file, and both addresses contain the same
  // name, so the order of arrival tells them apart. The listener has to be in place before the
  // click.
  const asked: Record<string, string>[] = []
  page.on('request', (request) => request.url().includes('/teamStatistic') && asked.push(searchOf(request)))
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: '导出所选日期' }).click()
  expect((await download).suggestedFilename()).toMatch(/^团队统计/)
  const [listed, exported] = asked
  // The week ended with today and the new range ends with yesterday, so the ends are one day of
  // 86400 seconds apart.
  expect(Number(week.end_at) - Number(listed!.end_at)).toBe(86400)
  expect([exported!.start_at, exported!.end_at]).toEqual([listed!.start_at, listed!.end_at])
  // `start` is the same moment in milliseconds: 1700000000 becomes '1700000000000'.
  expect(exported!.start).toBe(`${listed!.start_at}000`)

  // The emptied picker leaves the list as it is, and the file is the same.
  await page.locator('.date-range-input').hover()
  // The icon that empties the range appears while the pointer is over the field, hence the `hover`
  // before it.
  await page.locator('.el-range__close-icon').click()
  // The first request after the click must already equal the earlier file's query, with the range
  // that was last searched for.
  expect(await queryAfter(() => page.getByRole('button', { name: '导出所选日期' }).click())).toEqual(exported)
})

test("a review's keyword is checked by its kind, and its order opens", async ({ open }) => {
  const page = await open('/takeout/delivery/account/appraiseList', { as: 'admin' })
  const search = async (text: string) => {
    await page.getByPlaceholder('请输入配送员ID').fill(text)
    await page.keyboard.press('Enter')
  }
  // A name of digits alone picks the order number out of the row's other buttons.
  await page.locator('tbody').getByRole('button', { name: /^\d+$/ }).first().click()
  await drawer(page, '订单详细').locator('.el-drawer__close-btn').click()

  await chooseOption(page, '搜索类型', '配送员ID')
  // 'a2' doesn't begin with a number and is refused, while '2号' does and is searched for as 2. The
  // wait is set between the two, so it can only catch the second search.
  await search('a2')
  await expect(page.getByText('配送员ID应为整数')).toBeVisible()
  const request = sent(page, 'GET', 'delivererAppraiseList')
  await search('2号')
  expect(searchOf(await request)).toMatchObject({ deliverer_id: '2', pic: 'false', no_sys: 'true' })
})

test("an agent's new team is his area's", async ({ open }) => {
  const page = await open(teamList, { as: 'agent', saved: { agent: { areaId: 1 } } })
  await button(page, '添加').click()
  const form = drawer(page, '添加团队')
  await form.getByLabel('团队名称').fill('夜宵专送队')
  await form.getByLabel('每单固定').fill('6')
  const adding = sent(page, 'POST', 'delivery/team')
  await button(form, '提交').click()
  // The form was given no area; the 1 comes from the agent's stored choice.
  expect((await adding).postDataJSON().item).toMatchObject({ title: '夜宵专送队', area_id: 1 })
})

test("an agent sees the platform's team without its keys, and can't change it", async ({ open, demo }) => {
  // Area 0 makes these two the platform's, and `is_open` offers them to agents. The other teams in
  // the list remain the agent's own and serve as the contrast.
  for (const id of [2, 3]) Object.assign(demo.platform.records.deliveryTeams.get(id), { is_open: 1, area_id: 0 })
  const page = await open(teamList, { as: 'agent', saved: { agent: { areaId: 1 } } })
  const own = row(page, '曹操跑腿')
  await expect(own.getByRole('switch')).toBeEnabled()
  await expect(button(row(page, '城西专送队'), '团队成员')).toBeEnabled()
  await expect(button(row(page, '城东专送队'), '团队成员')).toBeDisabled()
  const platforms = row(page, '顺丰同城')
  await expect(platforms).toContainText('正常')
  await expect(platforms.getByRole('switch')).toHaveCount(0)
  await expect(button(platforms, '删除团队')).toHaveCount(0)

  // The question mark keeps the list's address, which begins the same way, from being taken for
  // the single team's answer.
  const answer = page.waitForResponse((response) => response.url().includes('/delivery/team?'))
  await button(platforms, '查看').click()
  // The raw text is searched because hiding the fields on the screen wouldn't be enough. The
  // carriers' credential objects share this ending, as in `sf_values` and `qx_values`, so one
  // check covers them.
  expect(await (await answer).text()).not.toContain('_values')
  const info = drawer(page, '团队信息 - 顺丰同城')
  await expect(info.getByLabel('团队名称')).toBeDisabled()
  await expect(info.getByLabel('开发者ID')).toHaveCount(0)
  await expect(button(info, '提交')).toHaveCount(0)
})

test("a team's zones are saved with it, but not a half-drawn one, one without a fee, or none", async ({
  open,
  demo,
}) => {
  const team = demo.platform.records.deliveryTeams.get(2)
  // The team starts with a fixed fee and no zones, so what is stored at the end can only come from
  // the drawing.
  Object.assign(team, { delivery_type: 1, area_list: [] })
  const page = await open(teamList, { as: 'admin' })
  const editor = await edit(page, team.title)
  await editor.getByText('按区域计算').click()
  // The test submits five times in one drawer, so the guard is waited out before each press.
  const submit = async () => {
    await outwaitClickGuard(page)
    await button(editor, '提交').click()
  }
  await button(editor, '添加区域').click()
  const map = editor.locator('.amap-container')
  const click = (x: number, y: number) => map.click({ position: { x, y } })
  await click(200, 200)
  await click(300, 200)
  await submit()
  await expect(page.getByText('绘制要至少三个点才可以形成多边形哦~')).toBeVisible()
  // The refused submit has kept the two corners, so this third one completes a triangle.
  await click(300, 300)
  await button(editor, '完成绘制').click()
  // The zone is closed but has no fee, so submitting opens the zone's settings and saves nothing
  // yet.
  await submit()
  const fees = drawer(page, '区域设置')
  await fees.getByLabel('固定配送费').fill('4')
  await outwaitClickGuard(page)
  await button(fees, '确定').click()
  await submit()
  await expect(editor).toBeHidden()
  // An empty object matches any corner, while the array's length still counts: one zone with
  // exactly three corners.
  expect(team.area_list).toMatchObject([{ deliver_fee: 4, area: [{}, {}, {}] }])

  await edit(page, team.title)
  await button(editor, '删除区域1').click()
  await confirm(page)
  await submit()
  await expect(page.getByText('请先添加配送区域')).toBeVisible()
  // The removal existed in the form alone. Since the submit was refused, the stored team keeps its
  // zone.
  expect(team.area_list).toHaveLength(1)
})
