/*
 * Checks forms that save one set of settings to many shops, riders or agents at once. The tests
 * change a field, choose a scope, save, and then compare the request body or the demo platform's
 * records. They pin down which settings a batch carries (`keys`), whom it reaches (`select` and
 * the ids) and whether it becomes the default (`is_default`). They also cover the question that is
 * asked before individual terms are overwritten, and the refusals when a scope or a value is
 * lacking. Records and troubles are mostly prepared before the page opens, because the form shows
 * what it read then.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, chooseRadio, field, notice, row, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

/**
 * The scope has to be chosen first, because the table of shops belongs to it. The tick counts once
 * the choice is confirmed.
 */
async function pickShop(page: Page, title: string) {
  await chooseRadio(page, '指定商户')
  await row(page, title).locator('.el-checkbox').click()
  await button(page, '确认选择').click()
}
/** A save that reaches everybody asks first. */
async function confirmSave(page: Page, name = '保存配置') {
  // The question opens on the first click and is answered by the second. The wait between them
  // keeps the answer from being taken for a hasty double click.
  await button(page, name).click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
}

test("one shop's special terms stay its own", async ({ open, demo }) => {
  const { merchantConfigs, merchants } = demo.platform.records
  // The first shop gets terms of its own, and the second one shows later what a save for everybody
  // does.
  const [shop, other] = merchants.rows
  const page = await open('/takeout/config/merchant/percent', { as: 'admin' })
  const takeout = page.getByRole('group', { name: '外卖订单抽成' }).getByLabel('抽成比例', { exact: true })
  const inStore = page.getByRole('group', { name: '店内订单抽成' }).getByLabel('抽成比例', { exact: true })
  await expect(page.getByRole('switch', { name: '是否设为默认' })).not.toBeChecked()
  await takeout.fill('1')
  await pickShop(page, shop!.title)
  // The shop has the page's other terms already.
  await button(page, '保存配置').click()
  await expect(notice(page, '保存配置成功')).toBeVisible()
  // The 1% went to one shop and wasn't made the default, so the form returns to the general 8%.
  await expect(takeout).toHaveValue('8.00')

  // The whole form reaches each shop, so a second save would take back the first one: it says so.
  await inStore.fill('2')
  await pickShop(page, shop!.title)
  await button(page, '保存配置').click()
  const question = page.getByRole('dialog', { name: '提示' })
  await expect(question).toContainText('所选1个商户单独设置过的内容将被覆盖。本次没有修改的设置也将变为：')
  // The shop stands at 1% and the form at 8%, so saving would turn 1 into 8 although nobody
  // touched that field here. The in-store share was edited on purpose and is therefore not listed.
  await expect(question).toContainText('外卖订单抽成：8%')
  await expect(question).not.toContainText('店内订单抽成')
  await outwaitClickGuard(page)
  await button(question, '取消').click()
  // Cancelling must leave the shop's own 1% in place.
  expect(merchantConfigs.get(shop!.id)).toMatchObject({ rake_percent: 1 })

  await inStore.fill('3')
  await page.getByRole('switch', { name: '是否设为默认' }).press('Space')
  await chooseRadio(page, '全部商户')
  await confirmSave(page)
  // This time the value was saved as the default too, so it stays in the form, while the switch
  // itself goes off again.
  await expect(inStore).toHaveValue('3.00')
  await expect(page.getByRole('switch', { name: '是否设为默认' })).not.toBeChecked()
  // The record lives outside the page, where no locator waits for it, hence the poll. The second
  // shop receives the untouched 8% along with the new 3%, since the whole form is applied.
  await expect
    .poll(() => merchantConfigs.get(other!.id))
    .toMatchObject({ rake_percent: 8, store_rake: { rake_percent: 3 } })
})

async function pickRider(page: Page, name: string) {
  await row(page, name).locator('.el-checkbox').click()
  await button(page, '确认选择').click()
}

test("correcting one figure of a rider's pay names those that would go back, and needs no others", async ({
  open,
  demo,
}) => {
  // The record is changed in place and the same object is compared at the end, so `rider` shows
  // what the save wrote.
  const rider = demo.platform.records.deliverers.get(2)
  const pay = { delivery_type: 2, type_distance_min: 7, type_distance_km: 3, type_distance_km_money: 1 }
  Object.assign(rider, pay, { type_distance_max: 20, now_limit: 3 })
  // Later spreads win: the default takes its distances from `pay`, but its basic fee is 4 where
  // the rider has 7. The empty `withdraw_percent` is there to show that a figure missing from the
  // form doesn't hold up the save.
  demo.platform.settings.set('delivererConfig:0', {
    ...demo.platform.settings.get('delivererConfig:0'),
    ...pay,
    ...{ type_distance_min: 4, type_distance_max: 20, withdraw_percent: null, now_limit: 8 },
  })
  const page = await open('/takeout/delivery/config/index', { as: 'admin' })
  await field(page, '封顶').fill('30')
  // It stands so already, and is meant all the same.
  await field(page, '背单数限制').fill('8')
  await pickRider(page, rider.mobile)
  await button(page, '保存').click()
  const question = page.getByRole('dialog', { name: '提示' })
  await expect(question).toContainText('所选1名骑手单独设置过的内容将被覆盖。本次没有修改的设置也将变为：')
  // Of the settings not edited here, the basic fee is the one that differs: the rider's 7 would
  // fall back to 4. The distance terms are equal on both sides, so the question doesn't mention
  // them.
  await expect(question).toContainText('配送收入规则：每单基本配送费 4元')
  await expect(question).not.toContainText('超过')
  await outwaitClickGuard(page)
  await button(question, '取消').click()
  // With 7 typed, no unedited setting differs from the rider's any more, and the save goes through
  // without a question.
  await field(page, '每单基本配送费').fill('7')
  await button(page, '保存').click()
  await expect(notice(page, '保存成功')).toBeVisible()
  expect(rider).toMatchObject({ ...pay, type_distance_max: 30, now_limit: 8 })
})

test('a choice that is clicked as it stands is applied', async ({ open }) => {
  const page = await open('/takeout/config/merchant/store', { as: 'admin' })
  const table = page.getByRole('radiogroup', { name: '允许无桌台下单' })
  // Clicking the option that is already chosen changes no value. It still has to tick the setting,
  // or an existing choice could never be sent to the shops.
  await table
    .locator('label')
    .filter({ has: page.getByRole('radio', { checked: true }) })
    .click()
  await expect(page.getByRole('checkbox', { name: '允许无桌台下单' })).toBeChecked()
})

test('a commission above its limit is refused, as it was typed, and forgotten with its method', async ({
  open,
  demo,
}) => {
  const page = await open('/takeout/config/merchant/percent', { as: 'admin' })
  const commission = page.getByRole('group', { name: '外卖订单抽成' })
  const takeout = commission.getByLabel('抽成比例', { exact: true })
  // Read before anything is typed, to compare with once the refused figure has been dropped.
  const stored = await takeout.inputValue()
  await takeout.fill('105')
  // Leaving the method drops the 105 with a notice, and coming back shows the stored figure.
  await chooseRadio(commission, '固定金额')
  await expect(notice(page, '填写的105没有生效')).toBeVisible()
  await chooseRadio(commission, '百分比抽成')
  await expect(takeout).toHaveValue(stored)

  // Here the method stays, so the save itself refuses. The field keeps 105.00 and isn't quietly
  // cut to 100, which lets the user see what was wrong.
  await takeout.fill('105')
  await chooseRadio(page, '全部商户')
  await button(page, '保存配置').click()
  await expect(notice(page, '抽成比例不能大于100')).toBeVisible()
  await expect(takeout).toHaveValue('105.00')
  await takeout.fill('10.5')
  await outwaitClickGuard(page)
  await confirmSave(page)
  await expect.poll(() => demo.platform.records.merchantConfigs.get(1).rake_percent).toBe(10.5)
})

for (const { address, save, pick } of [
  { address: '/takeout/config/merchant/withdraw', save: '保存配置', pick: (page: Page) => pickShop(page, '巷口') },
  {
    address: '/takeout/delivery/config/index',
    save: '保存',
    async pick(page: Page) {
      await page.getByRole('row').nth(1).locator('.el-checkbox').click()
      await button(page, '确认选择').click()
    },
  },
])
  test(`a batch applies only what was ticked for it: ${address}`, async ({ open }) => {
    const page = await open(address, { as: 'admin' })
    const ticks = page.locator('.batch-field .el-form-item__label').getByRole('checkbox', { checked: true })
    // Waiting for this prompt first gives the zero below a meaning, as a page that is still
    // loading has no ticks either.
    await expect(page.getByText('请勾选要同步的设置')).toBeVisible()
    await expect(ticks).toHaveCount(0)
    // Typing into the field ticks its setting, so the batch names `withdraw_min` and nothing else.
    // After the save the ticks are gone, and the next batch starts empty.
    await page.getByLabel('最低提现金额').last().fill('50')
    await pick(page)
    expect(await sentBy(page, '', () => button(page, save).click())).toMatchObject({ keys: ['withdraw_min'] })
    await expect(ticks).toHaveCount(0)
  })

test('a setting that is ticked and has no choice is not emptied at every shop', async ({ open, demo }) => {
  // The settings come back as an empty item, so the form has no stored choice to fall back on. The
  // trouble is repeated to outlast further reads.
  demo.platform.troubles.push({ path: 'config/storeConfig', times: 9, data: { code: 20000, data: { item: {} } } })
  const page = await open('/takeout/config/merchant/store', { as: 'admin' })
  await chooseRadio(page, '全部商户')
  for (const [setting, refusal] of [
    ['结账方式', '请选择“结账方式”'],
    ['清台时间', '请输入清台时间'],
  ] as const) {
    const tick = page.getByRole('checkbox', { name: setting })
    await tick.press('Space')
    await button(page, '保存配置').click()
    await expect(notice(page, refusal)).toBeVisible()
    // A second press takes the tick back. Otherwise the next round, and the final save, would
    // carry this setting too.
    await tick.press('Space')
    await outwaitClickGuard(page)
  }
  // Choosing an option ticks the setting by itself, so `keys` holds just this one.
  await chooseRadio(page, '后结账')
  expect(await sentBy(page, 'storeConfigList', () => confirmSave(page))).toMatchObject({
    keys: ['settle_mode'],
    settle_mode: 2,
  })
})

/** Where a save without a scope reaches nobody. */
const batches = [
  '/takeout/config/merchant/percent',
  '/takeout/config/surchargeTipList',
  '/takeout/config/surchargeList',
]
for (const address of batches)
  test(`a save that reaches nobody is refused: ${address}`, async ({ open }) => {
    const page = await open(address, { as: 'admin' })
    // The pages name their button differently; the anchored pattern accepts both names and nothing
    // longer.
    const save = page.getByRole('button', { name: /^保存(配置|设置)$/ })
    await save.click()
    await expect(notice(page, '请选择同步范围')).toBeVisible()
    await expect(page.getByText('设置同步')).toBeInViewport()
    // The default switch makes a save without shops meaningful: it goes out with an empty
    // `merchant_ids` and `is_default: 1`, and applies to new shops.
    await page.getByRole('switch', { name: '是否设为默认' }).press('Space')
    await outwaitClickGuard(page)
    const body = await sentBy(page, '', () => save.click())
    expect(body).toMatchObject({ select: 4, merchant_ids: [], is_default: 1 })
    await expect(notice(page, '成功，仅新商户使用')).toBeVisible()
    await expect(page.getByRole('switch', { name: '是否设为默认' })).not.toBeChecked()
  })

// Unlike on the shops' pages the switch starts on here, and choosing all agents must not turn it
// off.
for (const address of ['/agent/config/rake/rake', '/agent/config/rake/withdraw'])
  test(`what is synchronised to all agents stays the default of new ones: ${address}`, async ({ open }) => {
    const page = await open(address, { as: 'admin' })
    await expect(page.getByRole('switch', { name: '是否设为默认' })).toBeChecked()
    await chooseRadio(page, '全部代理')
    const body = await sentBy(page, '', () => confirmSave(page))
    expect(body).toMatchObject({ select: 1, is_default: 1 })
  })

test("a product's share needs a scope, also as the default", async ({ open, demo }) => {
  const page = await open('/takeout/app/takeout_recommend/products', { as: 'admin' })
  await page.getByRole('switch', { name: '是否设为默认' }).press('Space')
  await button(page, '保存设置').click()
  await expect(notice(page, '请选择同步范围')).toBeVisible()
  // The refusal has to come before anything is sent, so the platform must not have seen a single
  // PUT.
  expect(demo.platform.seen.filter(({ method }) => method === 'PUT')).toEqual([])
})

test('after an ended session a batch has its values, ticks and scope again', async ({ open, demo }) => {
  const page = await open('/takeout/config/merchant/withdraw', { as: 'admin' })
  await page.getByLabel('提现费率').last().fill('2')
  await chooseRadio(page, '指定商户标签')
  await button(page, '选择').first().click()
  // The card's text is remembered to recognise the same tag after the login.
  const tag = await page.locator('.chosen-card b').textContent()
  // The save itself meets the ended session. With `times: 1` the second save, after the login, is
  // accepted.
  demo.platform.troubles.push({
    path: 'merchant/updateMerchantWithdrawConfig',
    times: 1,
    code: 50008,
    msg: '登录已过期',
  })
  await confirmSave(page)
  await page.getByPlaceholder('请输入用户名').fill('admin')
  await page.getByPlaceholder('请输入密码').fill('lumaro')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('提现费率').last()).toHaveValue('2.00')
  await expect(page.getByRole('radio', { name: '指定商户标签' })).toBeChecked()
  await expect(page.locator('.chosen-card b')).toHaveText(tag!)
  // Nothing is entered again before this save, so the tick, the tag and the 2% must all come from
  // what was kept across the login.
  expect(await sentBy(page, 'updateMerchantWithdrawConfig', () => confirmSave(page))).toMatchObject({
    keys: ['withdraw_percent'],
    select: 7,
    tag_id: expect.any(Number),
    withdraw_percent: 2,
  })
})
