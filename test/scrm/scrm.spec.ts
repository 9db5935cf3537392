/*
 * Walks through the SCRM pages of platform, area agent and shop: chat selection, departments,
 * promoters and their withdrawals, fee settings, paid renewals and exports. The tests hold live
 * records of the demo platform, change them behind the page's back to stand for a second window,
 * and read them again after a save. Where an answer has to fail or lack something, it is queued in
 * `troubles` with the number of times it applies. Waits for requests start before the click that
 * causes them.
 */
import { exported } from '../finance/financePage'
import { chooseOption, expect, test } from '../fixtures'
import { button, notice, row, sentBy } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

test('saving keeps a chosen chat of an unread page, which counts among the five', async ({ open, demo }) => {
  const stored = demo.platform.records.scrmChats.rows[0]!
  // Adds a chat that the first page of the list does not show, before the form is opened. It takes
  // one of the five places, so not all three names below fit.
  stored.values!.chat_id_list!.push('wr53090000000012')
  const page = await open('/scrm/index', { as: 'admin' })
  for (const name of ['海棠苑', '文昌小区', '江畔雅居']) await page.getByText(`${name}外卖福利群`).click()
  await expect(page.getByText('最多选择5个客户群哦～')).toBeVisible()
  await button(page, '保存').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  // The last two digits stand for a chat: an id ending in 12 gives 12, the one from the unread
  // page.
  expect(stored.values!.chat_id_list!.map((id) => Number(id.slice(-2)))).toEqual([1, 2, 3, 4, 12])
  await button(page, '加载更多').click()
  await expect(page.getByRole('checkbox', { name: '枫林国际' })).toBeChecked()

  // Another window takes a chat out.
  stored.values!.chat_id_list!.splice(3, 1)
  await page.getByLabel('备注').fill('加群')
  await outwaitClickGuard(page)
  await button(page, '保存').click()
  // Polls the record, as the success message of the first save could still be on the screen.
  await expect.poll(() => stored.values!.remark).toBe('加群')
  // `splice(3, 1)` took out the fourth, 4. This save changed the remark alone, so it must not put
  // 4 back from what the page had loaded earlier.
  expect(stored.values!.chat_id_list!.map((id) => Number(id.slice(-2)))).toEqual([1, 2, 3, 12])
  await expect(page.getByRole('checkbox', { name: '文昌小区' })).not.toBeChecked()

  await page.getByLabel('备注').fill('周末加群')
  await page.getByRole('link', { name: '部门' }).first().click()
  await button(page, '关闭SCRM工作台').click()
  await expect(page.getByText('填写的内容还没有保存，确定离开吗？')).toBeVisible()
})

for (const speed of answerSpeeds) {
  test(`an area renews once for two clicks (${speed})`, async ({ open, demo }) => {
    const stored = demo.platform.records.scrmChats.rows.find((one) => one.area_id === 1)!
    const before = stored.expiration_time
    const page = await open('/scrm/index', { as: 'agent', saved: { agent: { areaId: 1 } } })
    await button(page, '立即续费').click()
    await expectOneAction(demo, button(page, '确认支付 ￥69.00'), ['agent/scrmRecharge'], speed)
    await expect(page.getByText('SCRM续费成功')).toBeVisible()
    // Times are in seconds: 30 days are 2592000. A second click that counted would give 5184000.
    expect(stored.expiration_time - before).toBe(30 * 86400)
    expect(stored.is_auto_renew).toBe(1)
  })
}

test("an area's departments start empty, grow with the first choice, and are saved under that area", async ({
  open,
  demo,
}) => {
  const page = await open('/scrm/department/index', { as: 'admin' })
  const area = demo.platform.records.areas.get(2)
  await button(row(page, area.title), '编辑').click()
  const drawer = page.getByRole('dialog', { name: '部门信息' })
  await expect(drawer.getByLabel('Hook地址')).toHaveCount(1)
  await button(drawer, '选择').click()
  await page.getByText('管理中心').click()
  await expect(drawer.getByLabel('Hook地址')).toHaveCount(4)
  // The second of these buttons leads to the customer service accounts, whose choice ends up as
  // `kf_id`.
  await button(drawer, '选择').nth(1).click()
  await button(row(page, '平台客服小禾'), '选择').click()
  const key = '6c2f9a1e-7b0d-4c55-9e21-0f3a8d1b7c64'
  await drawer.getByLabel('Hook地址').first().fill(`https://qyapi.weixin.qq.com/cgi-bin/webhook/send?key=${key}`)
  await button(drawer, '保存设置').click()
  await expect(drawer).toBeHidden()
  // A function, so that each call reads the setting anew after a save. The number in the setting's
  // name is the area's id.
  const saved = () => (demo.platform.settings.get('scrmDepartment:2') as { info: object[] }).info[0]
  // The whole address was typed, yet `webhook` holds nothing but its key.
  expect(saved()).toEqual({ area_id: 2, party_id: 2, webhook: key, kf_id: 'wkDEMO1000' })

  await outwaitClickGuard(page)
  await button(row(page, area.title), '编辑').click()
  await button(drawer, '解绑').click()
  await expect(drawer.getByLabel('Hook地址')).toHaveCount(1)
  await button(drawer, '保存设置').click()
  await expect(drawer).toBeHidden()
  // Unbinding clears department and service account but keeps the webhook.
  expect(saved()).toEqual({ area_id: 2, party_id: null, webhook: key, kf_id: '' })
})

test("a promoter's level goes first and stops the save when refused; a picked user is the inviter at once", async ({
  open,
  demo,
}) => {
  const page = await open('/scrm/promotion/distributor/list', { as: 'admin' })
  await button(row(page, '普通推广员').first(), '编辑').click()
  const drawer = page.getByRole('dialog', { name: '编辑' })
  const inviter = demo.platform.records.members.get(5)
  await button(drawer, '选择用户').click()
  await expect(page.getByText('所选用户将成为邀请人')).toBeVisible()
  await page.getByPlaceholder('请输入用户昵称/手机号/ID').fill(inviter.mobile)
  await page.keyboard.press('Enter')
  await button(page, '选择').click()
  await expect(drawer).toContainText(`[5]${inviter.user_name}`)

  const sent: unknown[] = []
  // Collects saves of the promoter from here on. The level goes to a path with another ending, so
  // it is not counted.
  page.on('request', (request) => request.url().endsWith('member/distributor') && sent.push(request.postDataJSON()))
  await chooseOption(drawer, '等级', '金牌推广员')
  demo.platform.troubles.push({ path: 'member/setDistributorLevel', times: 1, code: 50000, msg: '稍后再试' })
  await button(drawer, '确认').click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  // The refused level has to stop the second request. It is checked after the message, when the
  // refusal has reached the page.
  expect(sent).toEqual([])
  await outwaitClickGuard(page)
  await button(drawer, '确认').click()
  await expect(drawer).toBeHidden()
  // Just one entry after two confirmations, carrying the new level and the inviter picked earlier.
  expect(sent).toMatchObject([{ item: { level: { title: '金牌推广员' }, inviter_info: { id: 5 } } }])
})

test('a new promoter is enabled from the start, and gets no inviter here', async ({ open, demo }) => {
  const page = await open('/scrm/promotion/distributor/list', { as: 'admin' })
  await button(page, '添加').click()
  const drawer = page.getByRole('dialog', { name: '新增' })
  await expect(drawer.getByRole('switch')).toBeChecked()
  await expect(button(drawer, '修改')).toHaveCount(0)
  await button(drawer, '选择用户').click()
  await page.getByPlaceholder('请输入用户昵称/手机号/ID').fill(demo.platform.records.members.get(77).mobile)
  await page.keyboard.press('Enter')
  await button(page, '选择').click()
  await drawer.getByPlaceholder('请输入真实姓名').fill('林小满')
  const body = await sentBy(page, 'member/distributor', () => button(drawer, '确认').click())
  expect(body).toMatchObject({ member_id: 77, status: 1 })
})

test('a new level needs conditions of different kinds', async ({ open }) => {
  const page = await open('/scrm/promotion/level', { as: 'admin' })
  await button(page, '添加').click()
  const drawer = page.getByRole('dialog', { name: '新增' })
  await drawer.getByPlaceholder('请输入等级名称').fill('钻石')
  // Used three times in a row: two are refused, for a missing value and then a missing type, and
  // the third saves.
  const confirm = async () => {
    await outwaitClickGuard(page)
    await button(drawer, '确认').click()
  }
  await confirm()
  await expect(page.getByText('请输入满足条件')).toBeVisible()
  await drawer.getByLabel('满足条件').fill('10')
  await confirm()
  await expect(page.getByText('有未选择条件类型的升级条件')).toBeVisible()
  await chooseOption(drawer, '条件类型', '下线人数')
  await confirm()
  await expect(row(page, '钻石')).toContainText('2级')
})

test("a rejected withdrawal comes back in that promoter's ledger", async ({ open, demo }) => {
  const request = demo.platform.records.distributorWithdrawals.rows.find((one) => one.status === 1)!
  const page = await open('/scrm/promotion/withdrawList?status=1', { as: 'admin' })
  await button(row(page, request.order_number), '驳回').click()
  // The row and the dialog both have a 驳回 button, so the dialog's is found within it.
  await button(page.getByRole('dialog', { name: '驳回' }), '驳回').click()
  // The list is filtered by status 1, so a rejected request must leave it.
  await expect(row(page, request.order_number)).toHaveCount(0)
  await open(`/scrm/promotion/logList?mid=${request.mid}`)
  await expect(page.getByText(`推广员用户ID ${request.mid}`)).toBeVisible()
  await expect(row(page, request.order_number).first()).toContainText(`+${request.balance}`)
})

test('the batch settings send the whole answer, and reach chosen areas for one save only', async ({ open, demo }) => {
  // `extra` stands outside `item` and must come back too, as the save sends the whole answer with
  // the choice added.
  const answer = { item: { merchant_fix: 10, rake_fix: 5 }, extra: 1 }
  // Read by the form, and again before the save.
  demo.platform.troubles.push({ path: 'config/scrmRake', times: 2, data: { code: 20000, data: answer } })
  const area = demo.platform.records.areas.get(1)
  const page = await open('/scrm/config/fee/vipConfigList', { as: 'admin' })
  await page.getByText('指定区域').click()
  await button(page, '保存').click()
  await expect(notice(page, '请选择区域')).toBeVisible()
  await button(page, '选择').first().click()
  await outwaitClickGuard(page)
  await button(row(page, area.title), '选择').click()
  // Not awaited yet: the request goes out after the second click, on 确定.
  const saving = page.waitForRequest((request) => request.method() === 'PUT')
  await outwaitClickGuard(page)
  await button(page, '保存').click()
  await button(page, '确定').click()
  expect((await saving).postDataJSON()).toEqual({ ...answer, select: 2, is_default: 2, area_ids: [area.id] })
  await expect(page.getByText('保存成功')).toBeVisible()
  // The choice of areas must be gone after one save, or the next would silently go to the same
  // areas.
  await expect(page.getByRole('radio', { name: '指定区域' })).not.toBeChecked()

  // What all areas get is the platform's own, too.
  await page.getByText('所有区域').click()
  const everywhere = await sentBy(page, 'config/scrmRake', async () => {
    await button(page, '保存').click()
    await outwaitClickGuard(page)
    await button(page, '确定').click()
  })
  expect(everywhere).toMatchObject({ select: 1, is_default: 1 })
})

test('a shop renews its own service from its wallet', async ({ open, demo }) => {
  const stored = demo.platform.records.scrmChats.rows.find((one) => one.merchant_id === 1)!
  const before = stored.expiration_time
  const page = await open('/business/member/list?mid=1', { as: 'merchant' })
  await page.getByRole('link', { name: 'SCRM工作台' }).click()
  await expect(button(page, '取消自动续费')).toBeVisible()
  // In another window.
  stored.is_auto_renew = 2
  await button(page, '立即续费').click()
  // The pattern spans the whole group, so any other means of payment in it would fail.
  await expect(page.getByRole('radiogroup', { name: '支付方式' })).toHaveText(/^钱包 ￥[\d.,]+\s*$/)
  await page.getByText('180天').click()
  await expectOneAction(demo, button(page, '确认支付 ￥359.40'), ['scrm/scrmMerchantRecharge'], 'slow')
  await expect(page.getByText('SCRM续费成功')).toBeVisible()
  expect(stored.expiration_time - before).toBe(180 * 86400)
  // Still 2, though the page was loaded with the renewal on: paying must not send that old state
  // back.
  expect(stored.is_auto_renew).toBe(2)
  expect(demo.platform.records.merchantLogs.rows.at(-1)).toMatchObject({ merchant_id: 1, balance: -359.4 })
})

test('nothing is bought without a price', async ({ open, demo }) => {
  // Plants a price answer with a cycle but no price, once. The button then has no amount and stays
  // disabled until the reload gets the regular answer.
  demo.platform.troubles.push({
    path: 'config/scrmRake',
    times: 1,
    data: { code: 20000, data: { item: { cycle: 30 } } },
  })
  const page = await open('/scrm/index', { as: 'agent', saved: { agent: { areaId: 1 } } })
  await button(page, '立即续费').click()
  await expect(page.getByRole('radiogroup', { name: '支付方式' })).toBeVisible()
  await expect(button(page, '确认支付')).toBeDisabled()
  await button(page, '重新加载').click()
  await expect(button(page, '确认支付 ￥69.00')).toBeEnabled()
})

test('the order export takes the picked days without a search', async ({ open }) => {
  const page = await open('/scrm/promotion/orderList', { as: 'admin' })
  const number = /\d{8,}/.exec(await page.locator('.el-table__body tr').first().innerText())![0]
  await page.getByPlaceholder('开始日期').fill('2020-01-01')
  await page.getByPlaceholder('结束日期').fill('2099-01-01')
  await page.keyboard.press('Enter')
  // `limit=100` picks the export's request, as the list itself may ask the same path.
  const asked = page.waitForRequest(/distributorOrderList.*limit=100/)
  const { name, cells } = await exported(page, '导出所筛选数据')
  // Without a zone these texts are read as local time. The end day counts up to 23:59:59, and
  // `start_at` is `start` in seconds.
  const start = Date.parse('2020-01-01T00:00:00')
  const query = Object.fromEntries(new URL((await asked).url()).searchParams)
  const end = Date.parse('2099-01-01T23:59:59')
  expect(query).toMatchObject({ start: String(start), start_at: String(start / 1000), end: String(end) })
  expect(name).toMatch(/^推广订单\w+\.xlsx$/)
  expect(cells(2)[0]).toContain(number)
})

test('ticked withdrawals are exported with their amounts as numbers', async ({ open, demo }) => {
  const request = demo.platform.records.distributorWithdrawals.rows.filter((one) => one.status === 1).at(-1)!
  const page = await open('/scrm/promotion/withdrawList', { as: 'admin' })
  await row(page, request.order_number).locator('.el-checkbox').click()
  const { sheet, cells } = await exported(page, '导出')
  // One ticked row and the header make two. `request.balance` is a number, so an amount exported
  // as text would not match.
  expect(sheet.rowCount).toBe(2)
  expect(cells(2)).toEqual(expect.arrayContaining([request.order_number, request.balance, '待审核']))
})
