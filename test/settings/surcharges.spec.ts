/*
 * Drives the settings screens for surcharges, withdrawal and delivery in the browser, then checks
 * either the body that saving sends or the row that the demo platform holds afterwards. Data of
 * another window, or a restriction, is written straight into demo.platform. Where a button is
 * clicked soon after another click, outwaitClickGuard has to run in between.
 */
import { expect, test } from '../fixtures'
import { button, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

test('a new service stays in the document until that is saved', async ({ open }) => {
  const page = await open('/takeout/config/surchargeList', { as: 'admin' })
  await button(page, '新增服务').click()
  const drawer = page.getByRole('dialog', { name: '新增' })
  await drawer.getByLabel('标题').fill('夜间服务')
  await drawer.getByText('商户服务', { exact: true }).click()
  await drawer.getByText('人数', { exact: true }).click()
  // Refused: 人数 is chosen but has no steps yet. The drawer stays open with what was typed, so the
  // next attempts go on from there.
  await button(drawer, '确认').click()
  await expect(page.getByText('阶梯设置不能为空')).toBeVisible()
  await drawer.getByText('配送服务', { exact: true }).click()
  await outwaitClickGuard(page)
  await button(drawer, '确认').click()
  await expect(page.getByText('请输入服务费')).toBeVisible()
  await drawer.getByRole('textbox', { name: '服务费', exact: true }).fill('2')
  await outwaitClickGuard(page)
  await button(drawer, '确认').click()
  await expect(drawer).toBeHidden()
  await outwaitClickGuard(page)

  await page.getByText('全部商户').click()
  await button(page, '保存配置').click()
  // The change is sent by the 确定 of the question, not by 保存配置, so the listening wraps this second
  // click.
  const body = await sentBy(page, 'updateAttachFeeConfig', () => button(page, '确定').click())
  expect(body).toMatchObject({ is_tip: 2, select: 3, merchant_ids: [] })
  // The new service stands at the end of the list, and the text '2' from the field has become the
  // number 2.
  expect(body.list.at(-1)).toMatchObject({ title: '夜间服务', attach_types: 0, fee: 2, platform_percent: 100 })
})

test('a shop that may not change its surcharges only looks at them', async ({ open, demo }) => {
  demo.platform.settings.set('config/merchantPermission:0', { is_forbid_alter_attach_fee: 1 })
  const page = await open('/business/config/surcharge/tip?mid=1', { as: 'merchant' })
  await button(page, '查看').last().click()
  const drawer = page.getByRole('dialog', { name: '查看' })
  await expect(drawer.getByLabel('标题')).toBeDisabled()
  // A count of 0 also holds while nothing is drawn. The disabled title before it shows that the
  // drawer has its content.
  await expect(drawer.getByText('小费承担')).toHaveCount(0)
  await expect(drawer.getByRole('button', { name: /保存|取消/ })).toHaveCount(0)
  await expect(button(page, '新增小费')).toBeDisabled()
})

test('switching a rule off keeps the price that another window has set', async ({ open, demo }) => {
  const page = await open('/business/config/surcharge/service?mid=1', { as: 'merchant' })
  const row = page.getByRole('row', { name: '大件搬运' })
  await expect(row).toContainText('￥5.00')
  const isShown = (fee: { merchant_id: number; title: string }) => fee.merchant_id === 1 && fee.title === '大件搬运'
  // Plays the other window: the page still holds 5 when the switch is clicked. A save that sent
  // the whole stale row would put 5 back.
  demo.platform.records.attachFees.rows.find(isShown)!.fee = 9
  await row.locator('.el-switch').click()
  await expect(row).toContainText('￥9.00')
  expect(demo.platform.records.attachFees.rows.find(isShown)).toMatchObject({ fee: 9, status: 2 })
})

test('the highest withdrawal fee ticks both bounds', async ({ open }) => {
  const page = await open('/takeout/config/merchant/withdraw', { as: 'admin' })
  await page.getByRole('textbox', { name: '最高手续费' }).fill('30')
  await page.getByRole('switch', { name: '是否设为默认' }).press('Space')
  // Just the upper bound was typed, yet both keys are expected, because the two bounds are ticked
  // as a pair.
  expect(await sentBy(page, 'updateMerchantWithdrawConfig', () => button(page, '保存配置').click())).toMatchObject({
    keys: ['withdraw_fee_min', 'withdraw_fee_max'],
    withdraw_min: 10,
  })
})

test("saving a shop's delivery leaves its other settings alone", async ({ open }) => {
  const page = await open('/takeout/config/merchant/delivery', { as: 'admin' })
  // Listening begins before the click, since waitForResponse misses an answer that has already
  // come.
  const read = page.waitForResponse(/fetchMerchantAccountConfig/)
  await button(page, '选择').first().click()
  const { rake_type, pick_up_rake, withdraw_min } = (await (await read).json()).data.item
  await expect(page.getByText('配送方式')).toBeVisible()
  await outwaitClickGuard(page)
  const body = await sentBy(page, 'updateMerchantAccountConfig', () => button(page, '保存配置').click())
  expect(body).toMatchObject({ rake_type, pick_up_rake, withdraw_min })
})
