/*
 * Drives the promotion pages as a shop, an agent and the platform, checking both what the browser
 * displays and what reaches the demo's records. Tests open a page under a role with `open` and
 * work it through visible names. The tests that also take `demo` share state with the page through
 * `demo.platform`: they alter its records and settings before the page opens, queue a refusal just
 * before the click that should meet it, and read the records back afterwards. Where one button is
 * pressed twice in a row, the click guard is usually waited out in between.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, notice } from '../page'
import type { Demo } from '../signIn'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

const centre = '/business/promotion/index?mid=1'
const card = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
/**
 * Looks the row up anew on each call, so a test that needs the starting amount has to keep it
 * before moving any money.
 */
const operatingBalance = (demo: Demo) =>
  demo.platform.records.abilityAccounts.rows.find(({ source, user_id }) => source === 3 && user_id === 1)!.balance

test('money goes into the operating account and back, never more than there is', async ({ open, demo }) => {
  const page = await open(centre, { as: 'merchant' })
  const before = operatingBalance(demo)
  await button(page, '立即充值').click()
  await button(page, '确认转入').click()
  await expect(page.getByText('请输入充值金额')).toBeVisible()
  // The digit after the currency sign is required, so the label alone, without a loaded balance,
  // doesn't pass.
  await expect(page.getByRole('dialog')).toContainText(/店铺余额\s*￥\d/)
  await page.getByLabel('转入金额').fill('9999999')
  await button(page, '确认转入').click()
  await expect(page.getByText('已超出店铺余额')).toBeVisible()
  await page.getByLabel('转入金额').fill('10')
  await expectOneAction(demo, button(page, '确认转入'), ['config/rechargePromotionMerchant'], 'slow')
  await expect(card(page, '账户余额')).toContainText((before + 10).toFixed(2))

  // The limit is tested to the cent. With 5 in the account at the start, it now holds 15.00:
  // taking out 15.01 is refused, while 15.00 goes through and leaves exactly 0.00. `toFixed(2)`
  // keeps floating-point remainders out of the typed amounts.
  await button(page, '转出至余额').click()
  await page.getByLabel('转出金额').fill((before + 10.01).toFixed(2))
  await button(page, '确认转出').click()
  await expect(page.getByText('已超出推广余额')).toBeVisible()
  await page.getByLabel('转出金额').fill((before + 10).toFixed(2))
  await button(page, '确认转出').click()
  await expect(card(page, '账户余额')).toContainText('¥ 0.00')
  await expect(button(page, '转出至余额')).toBeHidden()
})

test('a booking keeps its periods, and a refused switch goes back', async ({ open, demo }) => {
  const page = await open(centre, { as: 'merchant' })
  // This is the stored row itself and not a copy of it, so the checks after each save below see
  // the new values without searching again.
  const booking = demo.platform.records.promotionBinds.rows.find(
    (one) => one.merchant_id === 1 && one.promotion_type === 2,
  )
  await page.getByRole('tab', { name: '斗金计划' }).click()
  await page.getByLabel('每日预算').fill('45')
  await button(page, '保存设置').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(booking).toMatchObject({ day_balance: 45, period_at: [] })

  // The save button was pressed a moment ago and is needed again, so its guard must run out first.
  await outwaitClickGuard(page)
  // Without a day it would never run.
  await page.locator('.el-form-item', { hasText: '投放周期' }).locator('.el-switch').click()
  await button(page, '保存设置').click()
  await expect(page.getByText('请选择投放周期')).toBeVisible()
  await page.getByRole('group', { name: '星期' }).getByText('周六').click()
  await page.locator('.el-form-item', { hasText: '投放时段' }).locator('.el-switch').click()
  await button(page, '保存设置').click()
  // Nothing on the page is awaited after this save, so the record is polled until the answer has
  // been handled. Saturday is stored as 6, and a period that is switched on without choosing times
  // covers 00:00 to 23:59.
  await expect
    .poll(() => booking)
    .toMatchObject({ week_list: [6], is_period: 1, period_at: [{ s: '00:00', e: '23:59' }] })

  // The refusal is queued for one request only. The first click therefore fails and the switch
  // must return to on; the second click reaches the platform and really turns the promotion off,
  // which also takes the save button away.
  const toggle = page.locator('header .el-switch')
  demo.platform.troubles.push({ path: 'config/promotionBindStatus', times: 1, code: 50000, msg: '稍后再试' })
  await toggle.click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(toggle.getByRole('switch')).toBeChecked()
  await outwaitClickGuard(page)
  await toggle.click()
  await expect(page.getByText('未开启推广')).toBeVisible()
  await expect(button(page, '保存设置')).toBeHidden()
})

// The speed is part of the title because Playwright refuses two tests with the same title in one
// file.
for (const speed of answerSpeeds)
  test(`a shop opens the ranking, bids once and then raises (${speed})`, async ({ open, demo }) => {
    // Has to happen before the page opens, since the page shows what is stored. The 9 set here is
    // the number of places counted in the list below; rows without `values` are left as they are.
    for (const { values } of demo.platform.records.promotions.rows)
      if (values) Object.assign(values, { end_time: 24, merchant_num: 9 })
    const page = await open(centre, { as: 'merchant' })
    await page.getByRole('tab', { name: '竞争排名' }).click()
    await button(page, '立即开通').click()
    await expect(page.getByText('您还未参与竞价')).toBeVisible()
    await expect(page.getByText('首次出价金额不可低于 ¥10')).toBeVisible()
    const places = page.getByRole('list', { name: '榜单' }).getByRole('listitem')
    await expect(places).toHaveCount(9)

    // 5 is below the minimum of 10. The same sentence already stands on the page as a hint, so the
    // refusal is looked for among the alerts only.
    await page.getByLabel('竞价出价').fill('5')
    await button(page, '参与竞价').click()
    await expect(page.getByRole('alert').filter({ hasText: '首次出价金额不可低于 ¥10' })).toBeVisible()
    await outwaitClickGuard(page)
    await page.getByLabel('竞价出价').fill('50')
    await expectOneAction(demo, button(page, '参与竞价'), ['config/competeBalance'], speed)
    await expect(places.first()).toContainText('本店')
    // The raise is added to the first bid and doesn't replace it: 50 + 2 gives the 52.00 expected
    // for today.
    await page.getByLabel('加价').fill('2')
    await button(page, '加价').click()
    await expect(card(page, '竞价排名')).toContainText('今日已出价 ¥ 52.00')

    await button(page, '切换到今日榜单').click()
    // This message has to be awaited first: a count of zero could otherwise be met before the list
    // has changed.
    await expect(page.getByText('您今日还未上榜哦～')).toBeVisible()
    await expect(page.getByText('虚位以待')).toHaveCount(0)
  })

test('an agent opens a product with the default share, which only the platform changes', async ({ open, demo }) => {
  const { promotions } = demo.platform.records
  // Drops only the areas' own rows of type 2. A row with area 1 and type 2 goes, while the
  // platform's row of type 2 and area 1's rows of other types stay.
  promotions.rows = promotions.rows.filter(({ area_id, types }) => !area_id || types !== 2)
  // The 35 comes back at the end of the test as the agent's share, in a field that is disabled for
  // the agent.
  demo.platform.settings.set('recommend:2', { is_default: 1, platform_rake: 35 })
  const page = await open('/takeout/app/takeout_recommend/types', { as: 'agent', saved: { agent: { areaId: 1 } } })
  const product = page.getByRole('article', { name: '斗金计划' })
  await button(page, '斗金计划').click()
  await expect(button(page, '保存设置')).toBeHidden()
  await product.getByRole('button', { name: '立即开通' }).click()
  await expect(product).toContainText('已启用')
  await button(page, '斗金计划').click()
  await expect(page.getByLabel('平台抽成')).toHaveValue('35')
  await expect(page.getByLabel('平台抽成')).toBeDisabled()
})

test("an area without a product of its own shows the platform's, which only looks", async ({ open, demo }) => {
  const { promotions } = demo.platform.records
  promotions.rows = promotions.rows.filter(({ area_id, types }) => !area_id || types !== 2)
  const page = await open('/takeout/app/takeout_recommend/types', { as: 'admin' })
  await button(page, '斗金计划').click()
  // Typed but deliberately not saved, so that the check further down can tell a stored value from
  // one left over in the form.
  await page.getByLabel('点击广告花费').fill('9')
  await page.getByText('选择区域').click()
  const drawer = page.getByRole('dialog', { name: '选择代理/区域' })
  // Choosing takes two steps in the same drawer: the first choice leads on to the area
  // information, and only the second closes it.
  await button(page, '选择').first().click()
  await expect(drawer.getByText('区域信息')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '选择').first().click()
  await expect(drawer).toBeHidden()
  await button(page, '斗金计划').click()
  await expect(page.getByText('该区域未开通，以下为平台设置')).toBeVisible()
  await expect(page.getByLabel('点击广告花费')).toBeDisabled()
  // What was typed for the platform isn't stored.
  await expect(page.getByLabel('点击广告花费')).not.toHaveValue('9.00')
  // Only rows of type 2 were removed, so another product of the same area can still be edited. The
  // lock belongs to the product, not to the area.
  await button(page, '钻石展位').click()
  await expect(page.getByLabel('点击广告花费')).toBeEnabled()
})

test('a share that could not be read is never saved under another product', async ({ open, demo }) => {
  const page = await open('/takeout/app/takeout_recommend/products', { as: 'admin' })
  // The 12 is left unsaved on the first product. After the failed switch and the reload, the field
  // must show the other product's own 20, not this 12.
  await page.getByLabel('平台抽成').fill('12')
  demo.platform.troubles.push({ path: 'config/recommendConfig', times: 1, code: 50000, msg: '稍后再试' })
  await button(page, '竞争排名').click()
  await expect(button(page, '保存设置')).toBeHidden()
  await button(page, '重新加载').click()
  await expect(page.getByLabel('平台抽成')).toHaveValue('20')
  await page.getByLabel('平台抽成').fill('')
  await button(page, '保存设置').click()
  await expect(page.getByText('请输入平台抽成', { exact: true })).toBeVisible()
  await page.getByLabel('平台抽成').fill('15')
  await page.getByText('指定区域').click()
  await button(page, '保存设置').click()
  await expect(notice(page, '请选择区域')).toBeVisible()

  // A later correction doesn't go to all areas again.
  const opened = demo.platform.records.promotions.rows.find(({ types, area_id }) => types === 3 && area_id > 0)!
  // `opened` is a row that belongs to an area, so finding 15 in it proves that saving for all
  // areas reached beyond the platform's own row. The next save, with 30, is stopped until a range
  // is chosen again, and the row keeps its 15.
  await page.getByText('所有区域').click()
  await button(page, '保存设置').click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect.poll(() => opened.platform_rake).toBe(15)
  await page.getByLabel('平台抽成').fill('30')
  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  await expect(notice(page, '请选择同步范围')).toBeVisible()
  expect(opened.platform_rake).toBe(15)
})

test("the platform reads all shops' bills, and narrows them to its own", async ({ open }) => {
  const page = await open('/takeout/app/takeout_recommend/logList', { as: 'admin' })
  await expect(page.getByText('该商户已删除').first()).toBeVisible()
  // The wait is set up before the click, as a request sent in between would be missed. Narrowing
  // means that the request carries neither `is_all` nor `area_id`.
  const asked = page.waitForRequest(/promotionMerchantLogFilter/)
  await page.getByText('仅平台').click()
  expect((await asked).url()).not.toMatch(/is_all|area_id/)
})

test('the showcase has its adverts beside the settings', async ({ open }) => {
  const page = await open(centre, { as: 'merchant' })
  await page.getByRole('tab', { name: '钻石展位' }).click()
  await expect(card(page, '广告管理').getByRole('button', { name: /添加/ })).toBeVisible()
  await expect(button(page, '保存设置')).toBeVisible()
})
