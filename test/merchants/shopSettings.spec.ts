/*
 * Works through the account settings of shops as an admin, and checks them on two levels: what the
 * page shows, and what reaches the demo platform as a request or a stored record. The tests also
 * change records or inject failing and empty reads behind the page's back, to see that a save
 * neither invents values nor carries them over from another shop. Some buttons act at once and
 * others only fill the form until 保存 is clicked, so several checks compare the records before and
 * after that click.
 */
import { receiverNumber } from '../../demo/domains/merchants/suixing'
import { expect, goTo, test } from '../fixtures'
import { button, notice, row, sentBy } from '../page'
import { clickCorners } from '../agents/drawing'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'

const editor = '/takeout/merchant/base/accountConfig'

test('nothing is saved before the read, and nothing typed reaches another shop', async ({ open, demo }) => {
  const { merchantConfigs } = demo.platform.records
  // Fails one read only, so that the click on 重新加载 below gets a proper answer.
  demo.platform.troubles.push({ path: 'merchant/fetchMerchantAccountConfig', times: 1, status: 500 })
  const page = await open(`${editor}/4`, { as: 'admin' })
  const save = page.getByRole('button', { name: '保存', exact: true })
  await expect(page.getByRole('button', { name: '重新加载' })).toBeVisible()
  // Saving now would send a form that was never filled from the stored settings.
  await expect(save).toHaveCount(0)
  await page.getByRole('button', { name: '重新加载' }).click()
  // Shop 4 is edited and then left without saving. The checks at the end look for these two values
  // in both shops: ks_mch_id must still be empty and rake_type still 3.
  await page.getByLabel('快手商家ID').fill('four')
  await page.getByRole('group', { name: '外卖订单抽成' }).getByText('阶梯抽成').click()

  // The hash names a section, which must be scrolled into view although the page changes to
  // another shop at the same time.
  await goTo(page, `${editor}/3#deliveryConfig`)
  await expect(page.getByText('ID 3')).toBeAttached()
  await expect(page.locator('#deliveryConfig')).toBeInViewport()
  // The spaces around the word are there to be trimmed: 'three' is stored.
  await page.getByLabel('快手门店ID').fill('  three ')
  await page.getByRole('region', { name: '快手' }).getByRole('button', { name: '授权' }).click()
  await expect(page.getByAltText('二维码')).toBeVisible()
  // Delivery within zones can't be saved without a zone. Going back to 默认范围 lifts that demand, so
  // the next refusal is about the commission alone.
  await page.getByText('仅配送区域内', { exact: true }).click()
  await save.click()
  await expect(page.getByText('请设置区域')).toBeVisible()
  await page.getByText('默认范围').click()
  // A method chosen here needs its figure, or the platform earns nothing.
  const pickUp = page.getByRole('group', { name: '自取订单抽成' })
  await pickUp.getByText('商户订单实付抽成').click()
  await save.click()
  await expect(page.getByText('请输入抽成比例')).toBeVisible()
  await pickUp.getByLabel('抽成比例').fill('5')
  // Changed after the form was read. The save must leave 88 standing instead of writing back the
  // older figure it loaded.
  merchantConfigs.get(3).withdraw_min = 88
  await save.click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(merchantConfigs.get(3)).toMatchObject({ ks_mch_id: '', ks_shop_id: 'three', rake_type: 3, withdraw_min: 88 })
  // The two fives are unrelated: rake_method follows from the option chosen, rake_pay_percent is
  // the figure typed.
  expect(merchantConfigs.get(3).pick_up_rake).toMatchObject({ rake_method: 5, rake_pay_percent: 5 })
  expect(merchantConfigs.get(4)).toMatchObject({ ks_mch_id: '', rake_type: 3 })
})

test('a brand store is picked, covers the shop but for its name, and is stored by saving', async ({
  open,
  demo,
  page,
}) => {
  const { merchants, merchantConfigs } = demo.platform.records
  // The real values are kept before the next line overwrites the position with 0, which the page
  // treats as not set. They are put back later to play the other window.
  const { title, lat, lng } = merchants.get(2)
  Object.assign(merchants.get(2), { lat: 0, lng: 0 })
  // Waiting starts before the page is opened, or the response could pass unnoticed.
  const shop = page.waitForResponse(/fetchMerchantInfo\?/)
  await open(`${editor}/2`, { as: 'admin' })
  await expect(page.getByRole('button', { name: '去授权' })).toBeVisible()
  await shop
  // The shop's place is set in another window.
  const tip = page.getByText('当前商户未设置经纬度')
  await expect(tip).toBeVisible()
  Object.assign(merchants.get(2), { lat, lng })
  // This tab was never really hidden, so the event is sent by hand. It makes the page read the
  // shop again, and the tip goes once the position is found.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(tip).toBeHidden()
  await page.getByRole('button', { name: '选择门店' }).click()
  const picker = page.getByRole('dialog', { name: '选择品牌门店' })
  // A search without a brand is refused, which also shows that the picker doesn't start with one
  // chosen.
  await picker.getByRole('button', { name: '查找' }).click()
  await expect(page.getByText('请先选择品牌')).toBeVisible()
  await picker.getByText('麦当劳').click()
  await picker.getByRole('row', { name: '学府路店' }).getByRole('button', { name: '选择' }).click()
  await expect(page.getByRole('region', { name: '大牌餐饮代购' })).toContainText('07:00 ~ 23:00')
  await expect(page.getByRole('region', { name: /快手|Sorvina/ })).toHaveCount(0)

  await page.getByRole('button', { name: '覆盖商户设置' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('修改成功')).toBeVisible()
  // Covering writes to the shop at once: address and hours now come from the store, while the
  // title is still the one read at the start.
  expect(merchants.get(2)).toMatchObject({
    title,
    address: expect.stringContaining('钟楼街22号'),
    work_at: [{ s: '07:00', e: '23:00' }],
  })
  // The link to the store belongs to the settings, so it stays unset until 保存 is clicked.
  expect(merchantConfigs.get(2).cps_mch_id).toBeUndefined()
  await page.getByRole('button', { name: '保存', exact: true }).click()
  // Polled, because the click returns before the request has changed the record.
  await expect.poll(() => merchantConfigs.get(2)).toMatchObject({ cps_mch_id: 22, is_separate: 1 })
})

test('a number is authenticated and signed; its application needs a known receiver and three papers', async ({
  open,
  demo,
}) => {
  const page = await open(`${editor}/1`, { as: 'admin' })
  const card = page.getByRole('region', { name: '随行付商户 3991' })
  await card.getByText('（经办人）').click()
  const realName = page.waitForRequest(/applySuixingRealName/)
  await card.getByRole('button', { name: '实名认证' }).click()
  // The badge would look the same for another contact, so the request itself is checked for the
  // person chosen above.
  expect((await realName).postDataJSON()).toMatchObject({ reqType: 'wx', contactType: '1', contactName: '周雨桐' })
  await expect(card.getByText('已认证')).toBeVisible()

  await card.getByRole('button', { name: '分账签约' }).click()
  const dialog = page.getByRole('dialog', { name: '分账签约' })
  await dialog.getByText('短信签约').click()
  await dialog.getByRole('button', { name: '发起签约' }).click()
  const submit = dialog.getByRole('button', { name: '提交申请' })
  await dialog.getByLabel('接收方商户号').fill('399000000000888')
  // Click and check are repeated together, so a click that comes too early is followed by another.
  // The short timeout ends a fruitless round after a second.
  await expect(async () => {
    await submit.click()
    await expect(dialog.getByText('未获取到分账接收方的资料')).toBeVisible({ timeout: 1000 })
  }).toPass()

  // The number comes from the demo's own module, so it is one the demo can look up; the company
  // name two lines below proves that it did.
  await dialog.getByLabel('接收方商户号').fill(receiverNumber)
  await dialog.getByLabel('备注').fill('急')
  await expect(dialog.getByText('青禾云配科技有限公司')).toBeVisible()
  const papers = dialog.getByRole('group', { name: '分账情况说明' })
  // Counting from 1 skips the first file of the list and picks a different one in each round. With
  // count 2 the third entry is double-clicked, and 文件2 must appear before the next round opens the
  // list again.
  for (const count of [1, 2, 3]) {
    await papers.getByRole('button', { name: '添加' }).click()
    await page.getByRole('list', { name: '文件', exact: true }).getByRole('listitem').nth(count).dblclick()
    await expect(papers.getByLabel(`文件${count}`)).toBeVisible()
  }
  // 95 lies above the limit of 90 and is refused in the dialog, which stays open for the second
  // try with 40.
  await dialog.getByLabel('最大分账比例').fill('95')
  await submit.click()
  await expect(dialog.getByText('分账比例不能超过90%')).toBeVisible()
  await dialog.getByLabel('最大分账比例').fill('40')
  // The same button was clicked a moment ago, and the guard against double clicks would swallow
  // this click.
  await outwaitClickGuard(page)
  await submit.click()
  await expect(page.getByText('提交申请成功')).toBeVisible()
  // The stored remark is longer than the typed 急: a suffix in brackets is added on the way.
  expect(demo.platform.settings.get('suixingSplit:399100000000001')).toMatchObject({
    id: 1,
    split_ratio: 40,
    remark: '急[07296653]',
  })
})

test('the Alipay application, the banners and a team switch are sent without saving', async ({ open, demo }) => {
  const page = await open(`${editor}/1`, { as: 'admin' })
  await button(page, '申请门店').click()
  const application = page.getByRole('dialog', { name: '申请支付宝门店' })
  await application.locator('.el-cascader').click()
  await page.getByRole('menuitem', { name: '餐饮' }).click()
  await page.getByRole('menuitem', { name: '火锅' }).click()
  // The expected values are read from the record, so the check holds for whatever name and
  // position the demo gives shop 1. The latitude is a number there but travels as text.
  const { title, lat } = demo.platform.records.merchants.get(1)
  expect(await sentBy(page, 'createAlipayShop', () => button(application, '提交申请').click())).toMatchObject({
    id: 1,
    values: { merchant_shortname: title, shop_category: 'B0199', business_license_info: { latitude: String(lat) } },
  })
  await expect(application).toBeHidden()

  await button(page, '同步门店图片到轮播图').first().dblclick()
  await expect(page.getByText('同步成功')).toBeVisible()
  // If the second click of the double click ran the action again, there would be more than two.
  expect(demo.platform.seen.filter(({ path }) => /banner/i.test(path))).toHaveLength(2)

  await page.getByRole('radiogroup', { name: '配送方式' }).getByText('聚合配送').click()
  const team = page.getByRole('switch', { name: '启用闪送' })
  // The clicks go to the parent element, not to the one with the switch role. Exactly one
  // bindTeamStatus request may result, even while the answer is slow.
  await expectOneAction(demo, team.locator('..'), ['delivery/bindTeamStatus'], 'slow')
  await expect(team).not.toBeChecked()
})

test('the zone map stays under the save bar', async ({ open }) => {
  const page = await open(`${editor}/1`, { as: 'admin' })
  await page.getByText('仅配送区域内', { exact: true }).click()
  const search = page.getByPlaceholder('搜索地点')
  // Brings the lower edge of the field to 12 pixels above the lower edge of the window, where the
  // save bar lies. With the field's bottom at 1000 and a window 800 high, it scrolls by 212, and
  // the bottom ends at 788.
  await search.evaluate((field) => scrollBy(0, field.getBoundingClientRect().bottom - innerHeight + 12))
  const isCovered = await search.evaluate((field) => {
    const { x, y, width, height } = field.getBoundingClientRect()
    // Asks which element is on top at the centre of the field. It counts as covered if that
    // element is the save bar or lies within it; no element at that point gives false.
    return !!document.elementFromPoint(x + width / 2, y + height / 2)?.closest('.record-form-save')
  })
  expect(isCovered).toBe(true)
})

test('unfinished zones survive a look at the default range and at another shop', async ({ open }) => {
  const page = await open('/takeout/config/merchant/delivery', { as: 'admin' })
  const choose = (shop: string) => page.getByRole('row').filter({ hasText: shop }).getByRole('button').click()
  const zones = page.locator('.zone-board aside').getByRole('listitem')
  await choose('半日闲茶饮')
  await page.getByText('仅配送区域内', { exact: true }).click()
  await button(page, '添加区域').click()
  // Counted after the new zone was added but before it is drawn. The comparison at the end thus
  // shows that drawing fills this entry instead of adding another.
  const count = await zones.count()
  await clickCorners(page, [
    [300, 150],
    [400, 150],
    [400, 250],
  ])
  await button(page, '完成绘制').click()
  await expect(zones.last()).toContainText('配送费未设置')
  // The texts as displayed are the yardstick for both returns below. Comparing needs useInnerText
  // there, since the default is textContent, which can differ in white space.
  const drawn = await zones.allInnerTexts()

  await page.getByText('默认范围', { exact: true }).click()
  await page.getByText('仅配送区域内', { exact: true }).click()
  await expect(zones).toHaveText(drawn, { useInnerText: true })

  await button(page, '更换商户').click()
  await choose('邻里鲜生超市')
  await page.getByText('仅配送区域内', { exact: true }).click()
  // The button becomes usable before the list is judged, so the hint below belongs to this shop
  // and not to a moment in between.
  await expect(button(page, '添加区域')).toBeEnabled()
  // A single string demands a single list item, so this also proves that no zone of the other shop
  // is left.
  await expect(zones).toHaveText('还木有设置区域哦~')
  await button(page, '更换商户').click()
  await choose('半日闲茶饮')
  await expect(zones).toHaveText(drawn, { useInnerText: true })
  expect(drawn).toHaveLength(count)
})

test('a shop whose settings were never stored gets them', async ({ open, demo }) => {
  // A successful answer without any content, unlike a failed read. It is given up to nine times,
  // which covers both pages that this test opens.
  const data = { code: 20000, data: { item: null, area_list: null } }
  demo.platform.troubles.push({ path: 'merchant/fetchMerchantAccountConfig', times: 9, data })
  const page = await open('/takeout/config/merchant/delivery', { as: 'admin' })
  await row(page, '半日闲茶饮').getByRole('button').click()
  await page.getByPlaceholder('开始时间').fill('08:00')
  // The request is compared with toEqual, so a further key with a value would fail the test. The
  // rest of it consists of defaults, such as an empty area_list in place of null.
  await page.getByPlaceholder('结束时间').fill('21:00')
  // Terms that this form doesn't show aren't made up.
  expect(await sentBy(page, 'updateMerchantAccountConfig', () => button(page, '保存配置').click())).toEqual({
    id: 2,
    deliver_type: 1,
    delivery_method: 1,
    area_list: [],
    delivery_work_at: [{ s: '08:00', e: '21:00', week_list: [] }],
  })

  // The full editor does show the fees, and for the same empty settings it asks for them instead
  // of saving.
  await goTo(page, `${editor}/2`)
  await button(page, '保存').click()
  await expect(notice(page, '请输入固定金额')).toBeVisible()
})

test('settlements come newest first and are exported', async ({ open }) => {
  const page = await open(`${editor}/3`, { as: 'admin' })
  await page.getByRole('button', { name: '结算记录' }).click()
  const serials = page.getByText(/^JS\d+$/)
  await expect(serials).toHaveCount(30)
  const shown = await serials.allInnerTexts()
  // The list is copied first, because sort changes an array in place. Sorting compares the serials
  // as text, so the test relies on later ones being greater in that order.
  expect(shown).toEqual([...shown].sort().reverse())
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: '导出' }).click()
  expect((await download).suggestedFilename()).toMatch(/^结算记录\w+\.xlsx$/)
})

test('the account list opens the settings of its row and shows what was saved', async ({ open }) => {
  const page = await open('/takeout/merchant/base/account', { as: 'admin' })
  // Hides the imported helper of the same name within this test.
  const row = page.getByRole('row', { name: '半日闲茶饮' }).first()
  await row.getByRole('button', { name: '账户设置' }).click()
  const drawer = page.getByRole('dialog', { name: '商户账户设置' })
  await drawer.getByRole('group', { name: '外卖订单抽成' }).getByLabel('抽成比例').fill('12.5')
  await drawer.getByRole('button', { name: '保存', exact: true }).click()
  await expect(page.getByText('保存成功')).toBeVisible()
  // Closes the drawer. The page isn't reloaded, so the list has to learn of the new rate by
  // itself.
  await page.keyboard.press('Escape')
  await expect(row).toContainText('12.5%')
})
