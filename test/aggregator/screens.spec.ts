/*
 * Walks through the admin screens for teams, capacity types, apps, ISVs and shops, and the drawers
 * that lead from one to another. Some tests assert on the request that leaves the browser, others
 * on the demo platform's records or on the list behind a drawer. Where a record is read directly,
 * a visible sign that the save has ended is awaited first.
 */
import { expect, test } from '../fixtures'
import { button, confirm } from '../page'
import { outwaitClickGuard } from '../twoClicks'

test('a new team travels with its type, credentials and work periods', async ({ open }) => {
  const page = await open('/sv/delivery/add', { as: 'admin' })
  await page.getByLabel('团队名称').fill('曹操二队')
  // A name alone isn't enough: without a type the form is refused.
  await button(page, '提交').click()
  await expect(page.getByText('请选择团队类型')).toBeVisible()
  await button(page, '更多类型').click()
  await page.getByText('曹操', { exact: true }).click()
  await page.getByLabel('appKey').fill('key')
  await outwaitClickGuard(page)
  // The method is checked as well, so that reading the same address doesn't count as the save. The
  // ending also rules out addresses with a query.
  const sent = page.waitForRequest((request) => request.method() === 'POST' && request.url().endsWith('merchant/team'))
  await button(page, '提交').click()
  // No work period was entered, so the whole day from 00:00 to 23:59 has to come from the form's
  // defaults.
  expect((await sent).postDataJSON().item).toMatchObject({
    types: 12,
    cc_values: { client_id: 'key' },
    work_at: [{ s: '00:00', e: '23:59' }],
  })
  await expect(page.getByLabel('团队名称')).toHaveValue('')
})

test('a team of a capacity type is edited in a drawer, and keeps its type', async ({ open }) => {
  const page = await open('/sv/isv/typeList', { as: 'admin' })
  await button(page.getByRole('row', { name: /顺丰同城/ }), '列表').click()
  const teams = page.getByRole('dialog', { name: '团队绑定列表' })
  await button(teams, '编辑').click()
  const editor = page.getByRole('dialog', { name: '设置' })
  // Another type is pressed on purpose: the editor answers with a message, and the team must still
  // be found in the list of its old type.
  await editor.getByText('闪送', { exact: true }).click()
  await expect(page.getByText('您无法修改APP类型')).toBeVisible()
  await editor.getByLabel('团队名称').fill('顺丰一队')
  await button(editor, '提交').click()
  await expect(teams.getByRole('row', { name: /顺丰一队/ })).toBeVisible()
})

test("a type's teams lead to the full team editor", async ({ open }) => {
  const page = await open('/sv/isv/typeList', { as: 'admin' })
  await button(page.getByRole('row', { name: /顺丰同城/ }), '列表').click()
  await button(page.getByRole('dialog', { name: '团队绑定列表' }), '编辑').click()
  await button(page, '完整编辑页').click()
  await expect(page).toHaveURL(/sv\/delivery\/edit\/\d+/)
  // The list and the editor were both open as dialogs; neither may stay on top of the full page.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByRole('textbox', { name: '团队名称' })).toHaveValue(/顺丰/)
})

test("the switch of a team's merchant names the team, not the row", async ({ open, demo }) => {
  // A binding whose own id equals its team_id would hide a mix-up of the two, so one where they
  // differ is picked. It starts at status 1, which makes the change to 2 visible.
  const binding = demo.platform.records.teamMerchants.rows.find(
    ({ id, team_id, status }) => id !== team_id && status === 1,
  )!
  const page = await open(`/sv/delivery/merchantList?team_id=${binding.team_id}&merchant_id=${binding.merchant_id}`, {
    as: 'admin',
  })
  // The locator has to match exactly one switch, so both ids in the address are needed to narrow
  // the list to this binding.
  await page.locator('.el-table .el-switch').click()
  await expect(page.getByText('修改成功')).toBeVisible()
  expect(binding.status).toBe(2)
})

test("a type's rake is saved only with that type's own rule", async ({ open }) => {
  const page = await open('/sv/config/agent/pushRake', { as: 'admin' })
  await expect(page.getByText('请选择应用类型')).toBeVisible()
  await button(page, '顺丰同城').click()
  await page.getByLabel('抽成比例').fill('9')
  // The answer is a normal HTTP success whose body carries a failure code. It is given once, so
  // the reload further down reaches the demo platform. The route is set after the first type was
  // loaded, which leaves that one untouched.
  await page.route('**/developer/appType?*', (route) => route.fulfill({ json: { code: 40000, msg: '繁忙' } }), {
    times: 1,
  })
  await button(page, '达达快送').click()
  await expect(button(page, '重新加载')).toBeVisible()
  // While the second type's rule is unread there is nothing to save; otherwise the 9 typed for the
  // first type could end up under the second.
  await expect(button(page, '保存配置')).toHaveCount(0)
  await outwaitClickGuard(page)
  await button(page, '重新加载').click()
  await page.getByLabel('抽成比例').fill('5')

  // What was typed for each type waits for it.
  await button(page, '顺丰同城').click()
  // The field shows two decimals, so the typed 9 comes back as 9.00.
  await expect(page.getByLabel('抽成比例')).toHaveValue('9.00')
  await button(page, '达达快送').click()
  await expect(page.getByLabel('抽成比例')).toHaveValue('5.00')
  await page.getByText('所有区域').click()
  const sent = page.waitForRequest('**/developer/appBindList')
  await button(page, '保存配置').click()
  await button(page, '确定').click()
  // The whole body is compared, so no other key may travel along. The 5 belongs to the type chosen
  // last, although 9 is still kept for the other one.
  expect((await sent).postDataJSON()).toEqual({
    is_default: 2,
    platform_push_rake: expect.objectContaining({ rake_delivery_percent: 5 }),
    keys: ['platform_push_rake'],
    app_type_id: expect.any(Number),
    select: 1,
  })
})

test("a shop's app and team bindings open from the account list", async ({ open }) => {
  const page = await open('/takeout/merchant/base/account', { as: 'admin' })
  await button(page, '平台管理').first().click()
  const apps = page.getByRole('dialog', { name: '平台管理' })
  await button(apps, '编辑').first().click()
  const editor = page.getByRole('dialog', { name: 'APP绑定设置' })
  await editor.locator('.el-switch').click()
  await button(editor, '保存设置').click()
  // The switch in the list behind has to follow the save without the drawer being opened again.
  await expect(apps.getByRole('switch').first()).not.toBeChecked()
  await expect(editor).toBeHidden()
  await apps.locator('.el-drawer__close-btn').click()

  await button(page, '团队绑定').first().click()
  await button(page.getByRole('dialog', { name: '团队绑定' }), '编辑')
    .first()
    .click()
  await expect(page.getByText('配送策略', { exact: true })).toBeVisible()
})

test("an app's order is edited in its row, and its bills name the app and its area", async ({ open, demo }) => {
  const app = demo.platform.records.appBinds.rows[0]!
  const page = await open('/sv/app/appList', { as: 'admin' })
  // Row 0 is the heading, so this is the first app listed, which has to be the first record as
  // well.
  const row = page.getByRole('row').nth(1)
  await button(row, '修改排序').click()
  await row.getByLabel('排序').fill('300')
  await button(row, '保存排序').click()
  // The row's other button is usable again once the save has ended; only then is the record worth
  // reading.
  await expect(button(row, '编辑APP')).toBeEnabled()
  // 300 was typed, yet 127 is stored: a larger order is cut down to that limit.
  expect(app.sort).toBe(127)

  await outwaitClickGuard(page)
  const asked = page.waitForRequest(/orderStatistics/)
  await button(row, '账单历史').click()
  const query = Object.fromEntries(new URL((await asked).url()).searchParams)
  // Values from a query are strings, hence the ids are turned into text before they are compared.
  expect(query).toMatchObject({ app_id: `${app.id}`, area_id: `${app.area_id}`, types: '2' })
})

test('an ISV keeps its password when the field stays empty', async ({ open, demo }) => {
  // A known password is stored first, so that both an emptied and a replaced one would show.
  const developer = Object.assign(demo.platform.records.developers.get(1), { password: 'digest' })
  const page = await open('/sv/isv/list', { as: 'admin' })
  await button(page, '编辑').first().click()
  await page.getByLabel('真实姓名').fill('沈二鸣')
  await button(page, '保存').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(developer).toMatchObject({ real_name: '沈二鸣', password: 'digest' })
  // The partial match above says nothing about additional fields, so this one is ruled out
  // separately.
  expect(developer).not.toHaveProperty('roles')
})

test('a wrongly deleted shop gets its app back, and the drawer of its commission names it', async ({ open, demo }) => {
  const { svAppBindings, merchants } = demo.platform.records
  const page = await open('/sv/app/appList', { as: 'admin' })
  await button(page, '签约商户').first().click()
  // The dot after the dash demands at least one character, so a title without a name fails.
  const signed = page.getByRole('dialog', { name: /^签约商户 - ./ })
  const shop = merchants.get(svAppBindings.rows[0]!.merchant_id).title
  await button(signed.getByRole('row', { name: shop }), '编辑').click()
  const settings = page.getByRole('dialog', { name: `签约商户编辑 - ${shop}` })
  await expect(settings).toContainText('订单拉取抽成')
  await settings.locator('.el-drawer__close-btn').click()
  await button(signed.getByRole('row', { name: shop }), '删除').click()
  await confirm(page)
  // The row must be gone before the shop is bound again, or the old binding could be mistaken for
  // the new one.
  await expect(signed.getByRole('row', { name: shop })).toHaveCount(0)

  await button(signed, '绑定商户').click()
  const picker = page.getByRole('dialog', { name: '选择绑定的商户' })
  await picker.getByRole('row', { name: shop }).locator('.el-checkbox').click()
  await button(picker, '确认选择').click()
  await button(picker, '提交绑定').click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect(page.getByText('绑定成功')).toBeVisible()
  // A new binding is appended, so the last row is the one just made. The id is looked up by title
  // because the picker was used by title too.
  expect(svAppBindings.rows.at(-1)).toMatchObject({
    merchant_id: merchants.rows.find(({ title }) => title === shop)!.id,
  })
})

test("what one shop pays for pushed orders is reached from its team's list", async ({ open }) => {
  const page = await open('/sv/delivery/teamList', { as: 'admin' })
  await button(page.getByRole('row', { name: /顺丰同城/ }), '推单抽成').click()
  await button(page.locator('tbody tr').first(), '编辑').click()
  await expect(page.getByRole('main')).toContainText('配送团队：顺丰同城')
  const binding = page.getByRole('dialog', { name: /签约商户编辑 - ./ })
  await expect(binding).toContainText('订单推送抽成')
  await expect(binding).toContainText('独立第三方ID')
})
