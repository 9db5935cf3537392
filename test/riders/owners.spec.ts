/*
 * Follows the bond between riders and those they ride for: a team, an agent's area or a shop.
 * Riders are added, disabled, topped up, given settings one by one or in a batch, and unbound. The
 * recurring check is that a change reaches just what was chosen and that other values survive,
 * both in the request and in the demo records.
 */
import type { Locator, Page } from '@playwright/test'
import { chooseOption, expect, test } from '../fixtures'
import { button, field, queryOf, row, sentBy } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

const teamRiders = '/takeout/delivery/team/areaList?types=3&team_id=1'
const inArea = { agent: { areaId: 1 } }

/**
 * `form` is where the button stands, a dialog or the page itself, while the search dialog is
 * looked up on the whole page. Returns once the search is hidden, so that the next step works on
 * the form again.
 */
async function chooseRider(page: Page, form: Page | Locator, mobile: string) {
  await button(form, '选择配送员').click()
  const search = page.getByRole('dialog', { name: '选择配送员' })
  await search.getByRole('textbox').fill(mobile)
  await button(search, '搜索').click()
  await button(row(search, mobile), '选择').click()
  await expect(search).toBeHidden()
}

test('a batch disables riders within their team only', async ({ open, demo }) => {
  const { deliverers, delivererBindings } = demo.platform.records
  const page = await open(teamRiders, { as: 'admin' })
  const rider = row(page, deliverers.get(2).mobile)
  await expect(page.getByText('配送员所属：城西专送队')).toBeVisible()
  await rider.locator('.el-checkbox').click()
  await button(page, '批量设置').click()
  await expect(page.getByText('请选择配送员/选择设置选项')).toBeVisible()
  await chooseOption(page, '设置选项', '禁用')
  await button(page, '批量设置').click()
  await expect(rider).toContainText('禁用')
  // The list must hold exactly one entry, so disabling the rider in another team, area or shop too
  // would fail here.
  expect(delivererBindings.rows.filter((one) => one.deliverer_id === 2 && one.status === 2)).toMatchObject([
    { types: 3, team_id: 1 },
  ])
})

for (const speed of answerSpeeds)
  test(`two clicks top up once, and the rider's ledger shows it (${speed} answer)`, async ({ open, demo }) => {
    const page = await open(teamRiders, { as: 'admin' })
    const rider = row(page, demo.platform.records.deliverers.get(2).mobile)
    await button(rider, '充值').click()
    const drawer = page.getByRole('dialog', { name: '充值' })
    await field(drawer, '金额').fill('123.4')
    await expectOneAction(demo, button(drawer, '确认'), ['delivery/balance'], speed)
    const query = await queryOf(page, 'logList', () => button(rider, '账单').click())
    expect(query.deliverer_id).toBe('2')
    // A second top-up would leave a second +123.4 row.
    await expect(row(page.getByRole('dialog', { name: '骑手账单' }), '+123.4')).toHaveCount(1)
  })

test('an agent binds a rider to his area without withdrawal settings', async ({ open, demo }) => {
  // `Object.assign` changes the record itself and returns it, so the platform serves the 65 and
  // `rider` goes on showing what it holds.
  const rider = Object.assign(demo.platform.records.deliverers.get(20), { type_delivery_percent: 65 })
  const { mobile } = rider
  const page = await open('/takeout/delivery/team/areaList', { as: 'agent', saved: inArea })
  await button(page, '添加').click()
  const form = page.getByRole('dialog', { name: '添加配送员' })
  await button(form, '提交').click()
  await expect(page.getByRole('alert').filter({ hasText: '请选择配送员' })).toBeVisible()
  await expect(form.getByText('提现设置')).toHaveCount(0)

  // The waits are set up before the choice that triggers the answers, and finished before typing,
  // or a late answer could overwrite the limit. The escaped question mark keeps longer paths that
  // merely start with the same word from matching.
  const settings = [/delivery\/deliverer\?/, /config\/delivererConfig/].map((path) => page.waitForResponse(path))
  await chooseRider(page, form, mobile)
  await Promise.all(settings)
  await field(form, '每日接单限制').fill('')
  await button(form, '提交').click()
  await expect(form.locator('.el-form-item__error')).toHaveText(['请输入对应值'])
  await field(form, '每日接单限制').fill('40')
  const body = await sentBy(page, 'bindPlatformDeliverer', () => button(form, '提交').click())
  // He rides for others too, and keeps his other settings, his pay among them.
  const { delivery_type, withdraw_min, is_tip } = rider
  const kept = { delivery_type, type_delivery_percent: 65, withdraw_min, is_tip }
  expect(body).toMatchObject({ deliverer_id: 20, team_id: 1, types: 2, match_limit: 40, ...kept })
  await expect(form).toBeHidden()
  await expect(row(page, mobile)).toBeVisible()
})

test('a rider whose settings may not be read keeps them, but for what was typed', async ({ open, demo }) => {
  const page = await open('/takeout/delivery/team/areaList', { as: 'agent', saved: inArea })
  await button(page, '添加').click()
  const form = page.getByRole('dialog', { name: '添加配送员' })
  demo.platform.troubles.push({ path: 'delivery/deliverer', times: 9, code: 40003, msg: '没有权限' })
  await chooseRider(page, form, demo.platform.records.deliverers.get(20).mobile)
  await field(form, '每日接单限制').fill('40')
  const body = await sentBy(page, 'bindPlatformDeliverer', () => button(form, '提交').click())
  // The full list of keys is compared: of the settings `match_limit` alone is sent, as it was
  // typed. Sending values for the others would overwrite what the form could not read.
  expect(Object.keys(body).sort()).toEqual(['avatar', 'deliverer_id', 'match_limit', 'nick_name', 'team_id', 'types'])
  await expect(page.getByText('请在“编辑”中设置他的收入和提现')).toBeVisible()
  // `count()` does not retry, so it is read after the hint has appeared.
  expect(await page.getByText('没有权限').count()).toBe(0)
})

test('a rider whose fee rate and highest fee were emptied withdraws without them', async ({ open }) => {
  const page = await open(teamRiders, { as: 'admin' })
  await button(page, '编辑').first().click()
  const form = page.getByRole('dialog', { name: '配送员设置' })
  await expect(field(form, '最低提现金额')).toBeDisabled()
  await field(form, '提现费率').fill('')
  await field(form, '最高手续费').fill('')
  const body = await sentBy(page, 'deliverer', () => button(form, '保存').click())
  // An emptied field has to arrive as the number 0, not as an empty string.
  expect(body).toMatchObject({ withdraw_percent: 0, withdraw_fee_max: 0 })
})

test('a shop adds a disabled rider, and unbinds him', async ({ open, demo }) => {
  const { mobile } = demo.platform.records.deliverers.get(20)
  const page = await open('/business/config/delivery/list', { as: 'merchant', saved: { merchant: { merchantId: 1 } } })
  await button(page, '添加').click()
  await chooseRider(page, page, mobile)
  await page.getByText('启用').click()
  await button(page, '提交').click()
  // The emptied field tells that the submit went through; going back sooner could cut it off.
  await expect(page.getByPlaceholder('请选择配送员')).toHaveValue('')

  await page.goBack()
  await expect(row(page, mobile)).toContainText('禁用')
  await button(row(page, mobile), '解绑').click()
  await button(page, '确定').click()
  await expect(row(page, mobile)).toHaveCount(0)
  expect(demo.platform.records.delivererBindings.rows.filter((one) => one.types === 1)).toHaveLength(3)
})

test("a batch copies only what was edited, onto a team's riders", async ({ open, demo }) => {
  const { deliverers, deliveryTeams } = demo.platform.records
  // A limit of his own, there to show that settings outside `keys` survive the batch.
  deliverers.get(2).now_limit = 3
  const page = await open('/takeout/delivery/config/index', { as: 'admin' })
  await field(page, '最低提现金额').fill('0.5')
  await button(page, '保存').click()
  await expect(page.getByText('最低提现金额大于1')).toBeVisible()
  await field(page, '最低提现金额').fill('5')
  // Editing a field ticks its box. This click unticks it again, so the 5 typed above must not be
  // copied: `withdraw_min` stays 10 below.
  await page.locator('.el-checkbox', { hasText: '最低提现金额' }).click()
  await field(page, '最高手续费').fill('6')

  await expect(page.getByText('请选择骑手')).toBeVisible()
  await button(page, '保存').click()
  await expect(page.getByText('设置同步')).toBeInViewport()
  await page.getByText('指定团队').click()
  await expect(page.getByText('请选择团队')).toBeVisible()
  await row(page, deliveryTeams.get(1).title).locator('.el-checkbox').click()
  await page.getByRole('button', { name: /^(确定|确认)/ }).click()
  await button(page, '保存').click()
  await expect(page.getByText('所选1个团队的骑手单独设置过的内容将被覆盖，确认提交吗？')).toBeVisible()
  await outwaitClickGuard(page)
  const body = await sentBy(page, 'delivererConfigList', () => button(page, '确定').click())
  // Editing the highest fee brings in the lowest fee as well, so the two go as a pair of keys.
  expect(body).toMatchObject({ keys: ['withdraw_fee_min', 'withdraw_fee_max'], select: 4, team_ids: [1] })
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(deliverers.get(2)).toMatchObject({ withdraw_fee_max: 6, withdraw_min: 10, now_limit: 3 })
  // Rider 1 was not reached by the batch: his value would be 6 otherwise.
  expect(deliverers.get(1).withdraw_fee_max).toBe(0)
})
