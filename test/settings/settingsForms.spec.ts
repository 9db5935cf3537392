/*
 * Walks through longer settings forms and compares the request with what was edited. An edit ticks
 * its setting together with the fields tied to it, and `keys` tells which values of the body are
 * meant, as the body carries others too. Further tests follow the choice of scope from one save to
 * the next, including half-made and withdrawn choices. The last two deal with stored gradients
 * that the form may not be able to read, and with a banner from adding to deletion. Several checks
 * read the demo platform's records to see whom a save really reached.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, notice, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const takeoutAddress = '/takeout/config/merchant/takeout'
/**
 * The text filter matches part of the content, so `first()` settles on the earliest item that
 * contains the label.
 */
const formItem = (page: Page, label: string) => page.locator('.el-form-item').filter({ hasText: label }).first()

test('edits tick their settings with the tied fields, and only those reach the picked shop', async ({ open, demo }) => {
  const page = await open(takeoutAddress, { as: 'admin' })
  await page.getByLabel('商户包装费金额').fill('2.5')
  await page.getByLabel('平台包装费金额').fill('9')
  // Typing 9 ticked this setting, and the click on its label takes the tick back. The body still
  // holds `platform_package_fee: 9`, but `keys` doesn't name it, so no shop receives it.
  await page.getByText('平台包装费', { exact: true }).click()

  const hours = formItem(page, '营业时间')
  // The last remaining period can't be deleted. A new one is added first, and the old one can go
  // further down.
  await expect(button(hours, '删除')).toBeDisabled()
  await button(hours, '添加').click()
  // The added period has no times yet, which is what the save objects to.
  await button(page, '保存配置').click()
  await expect(page.getByText('营业时间格式不正确')).toBeVisible()
  await hours.getByPlaceholder('开始时间').last().click()
  await page.getByRole('option', { name: '23 : 00' }).click()
  // The time picked from the list is replaced by the typed one: the period starts at 22:00, not
  // 23:00.
  await page.keyboard.type('22:00')
  const end = hours.getByPlaceholder('结束时间').last()
  // The colon is a full-width one, as a Chinese keyboard types it.
  await end.pressSequentially('1：15')
  // 25:00 is no time of day and 2:45 is one, so the field ends at 02 : 45. The end lies before the
  // start of 22:00, and the form accepts that as a period running past midnight.
  for (const typed of ['25:00', '2:45']) {
    await page.keyboard.press('Tab')
    await end.click()
    await page.keyboard.type(typed)
  }
  await page.keyboard.press('Tab')
  await expect(end).toHaveValue('02 : 45')
  await button(hours, '特殊时段').last().click()
  // Six days are ticked, and the seventh is then locked. `week_list` becomes 1 to 6.
  for (const day of '一二三四五六') await page.getByText(`周${day}`).click()
  await expect(page.getByRole('checkbox', { name: '周日' })).toBeDisabled()
  await page.getByText('营业设置').click()
  // Deletes the original period, which leaves the new one as the sole entry of `work_at`.
  await button(hours, '删除').first().click()

  // The point on the map fills the address and both coordinates, which is why three `pick_up_`
  // keys are sent together.
  await button(page, '地图选点').click()
  await button(page.getByRole('dialog', { name: '地图选点' }), '确认').click()
  await expect(page.getByLabel('取餐地址')).not.toHaveValue('')

  await page.getByText('指定商户', { exact: true }).click()
  await page.getByRole('row', { name: '半日闲茶饮' }).locator('.el-checkbox').click()
  await button(page, '确认选择').click()
  await button(page, '保存配置').click()
  // A shop that charges for each order would charge for each dish.
  await expect(page.getByRole('dialog', { name: '提示' })).toContainText('商户包装费：按商品份数收取')
  await outwaitClickGuard(page)
  const body = await sentBy(page, 'updateTakeoutConfig', () => button(page, '确定').click())
  await expect(page.getByText('保存配置成功')).toBeVisible()
  // The times are sent without the spaces that the fields show around the colon.
  const work_at = [{ s: '22:00', e: '02:45', week_list: [1, 2, 3, 4, 5, 6] }]
  expect(body).toMatchObject({
    keys: ['package_portion', 'package_fee', 'work_at', 'pick_up_address', 'pick_up_lat', 'pick_up_lng'],
    select: 4,
    work_at,
    platform_package_fee: 9,
    scheduled_max_day: 7,
  })
  // No other shop may close at 02:45, so this filter finds those the save has reached. Comparing
  // their ids with `merchant_ids`, and counting one, shows that it stayed with the picked shop.
  const changed = demo.platform.records.merchants.rows.filter((shop) => shop.work_at[0]?.e === '02:45')
  expect(changed.map((shop) => shop.id)).toEqual(body.merchant_ids)
  expect(changed).toHaveLength(1)
})

test('ticked shops are taken along by the save, unless the choice was given up', async ({ open }) => {
  const page = await open('/takeout/config/merchant/percent', { as: 'admin' })
  const tick = (shop: number) => page.getByRole('row').nth(shop).locator('.el-checkbox').click()
  await page.getByText('指定商户', { exact: true }).click()
  await expect(page.getByText('请选择商户')).toBeVisible()
  await tick(1)
  await button(page, '确认选择').click()
  await expect(page.getByText('请选择商户')).toBeHidden()
  // These two are ticked but not confirmed. The save takes them along with the confirmed one,
  // which makes three ids.
  await tick(2)
  await tick(3)
  const { merchant_ids } = await sentBy(page, 'updateTakeoutSettleConfig', () => button(page, '保存配置').click())
  expect(merchant_ids).toHaveLength(3)
  await expect(page.getByText('保存配置成功')).toBeVisible()

  // The reach belongs to one save: it is chosen anew, and a second click takes it back.
  await expect(page.getByText('请选择同步范围')).toBeVisible()
  await page.getByText('指定商户', { exact: true }).click()
  // This tick is given up by the switch to all shops, so the save asks about everybody and goes
  // out with `select: 3`.
  await tick(3)
  await page.getByText('全部商户').click()
  await button(page, '保存配置').click()
  await expect(page.getByText('全部商户单独设置过的内容将被覆盖')).toBeVisible()
  await outwaitClickGuard(page)
  expect(await sentBy(page, 'updateTakeoutSettleConfig', () => button(page, '确定').click())).toMatchObject({
    select: 3,
  })
  await expect(page.getByText('请选择同步范围')).toBeVisible()
  // The second click on the same scope clears it, and the prompt to choose one is back.
  await page.getByText('全部商户', { exact: true }).click()
  await page.getByText('全部商户', { exact: true }).click()
  await expect(page.getByText('请选择同步范围')).toBeVisible()
})

test('each scope sends its own choice, and no area is asked about first', async ({ open }) => {
  const page = await open(takeoutAddress, { as: 'admin' })
  await page.getByLabel('商户包装费金额').fill('2.5')
  // The scope alone isn't enough: without a tag the save is refused. The choice is then dropped
  // for another scope, and `tag_id` must be absent from the final request.
  await page.getByText('指定商户标签').click()
  await button(page, '保存配置').click()
  await expect(notice(page, '请选择商户标签')).toBeVisible()
  await outwaitClickGuard(page)

  // An agent without one of his areas isn't taken for all areas of the platform.
  await page.getByText('指定区域').click()
  await button(page, '选择').first().click()
  await outwaitClickGuard(page)
  await button(page, '保存配置').click()
  await expect(notice(page, '请选择区域')).toBeVisible()
  // Choosing again removes the agent. With no area at all the save means everywhere, which has to
  // be confirmed and is sent as `select: 5` with empty lists.
  await button(page, '重新选择').click()
  await outwaitClickGuard(page)
  await button(page, '保存配置').click()
  await expect(page.getByText('未选择区域时，该设置将生效于所有区域，确认提交吗？')).toBeVisible()
  const everywhere = await sentBy(page, 'updateTakeoutConfig', () => button(page, '确定').click())
  expect(everywhere).toMatchObject({ select: 5, area_ids: [], merchant_ids: [] })
  expect(everywhere).not.toHaveProperty('tag_id')
})

test('a gradient is rewritten when readable, and otherwise kept until it is edited', async ({ open, demo }) => {
  // A direction in words, a transparent colour and a position in per cent are more than the form
  // can take apart, so this string has to pass through untouched.
  const unreadable = 'linear-gradient(to right, rgba(0, 0, 0, 0.5) 10%, #fff)'
  demo.platform.settings.set('config/deliveryStyle', {
    platform_bg_color: 'linear-gradient(90deg,rgb(255, 0, 0),#0f0)',
    team_bg_color: unreadable,
    merchant_title: '',
  })
  const page = await open('/takeout/config/config/style', { as: 'admin' })
  await page.getByText('渐变', { exact: true }).last().click()
  await page.getByLabel('平台配送费设置').fill('15.1')
  // The readable gradient is normalised: rgb(255, 0, 0) becomes #ff0000, and #0f0 stays as it is.
  // The unreadable one is sent back character by character, although another field of the form was
  // edited.
  expect((await sentBy(page, 'deliveryStyle', () => button(page, '保存').click())).item).toMatchObject({
    platform_bg_color: 'linear-gradient(90deg, #ff0000, #0f0)',
    team_bg_color: unreadable,
    merchant_bg_color: '#13ce66',
    fee_percent: 15.1,
  })

  // A gradient needs two colours, so the second one can't be reduced further.
  await expect(button(page, '减少颜色').nth(1)).toBeDisabled()
  await button(page, '添加颜色').nth(1).click()
  await page.getByRole('button', { name: '颜色2' }).nth(1).click()
  await page.locator('.el-color-predefine__color-selector').first().click()
  await button(page, '确定').click()
  const { item } = await sentBy(page, 'deliveryStyle', () => button(page, '保存').click())
  // Once edited, the unreadable text gives way to the form's own gradient: the added colour makes
  // three, and the picked #fead00 stands second.
  expect(item.team_bg_color).toBe('linear-gradient(45deg, #fff, #fead00, #fff)')
})

test('a banner is added with a free sort number and a link, then edited and deleted in place', async ({ open }) => {
  const page = await open('/takeout/config/page/banner', { as: 'admin' })
  // The pattern matches the drawer under both of its titles, so one locator serves for adding and
  // editing.
  const drawer = page.getByRole('dialog', { name: /^(添加|编辑)$/ })
  const lastRow = page.getByRole('row').last()
  await button(page, '添加').click()
  await drawer.getByLabel('标题').fill('冬至汤圆')
  // The leading zero doesn't make it a new number: 02 is refused as taken, while 9 is free.
  await drawer.getByLabel('排序').fill('02')
  await button(drawer, '确认').click()
  await expect(page.getByText('该排序已存在')).toBeVisible()

  await drawer.getByLabel('排序').fill('9')
  await button(drawer, '选择链接').click()
  const links = page.getByRole('dialog', { name: '选择链接' })
  await links.getByRole('button', { name: '个人中心' }).click()
  // Matching the first character accepts the confirm button whether or not its label has a space
  // inside.
  await links.getByRole('button', { name: /^确/ }).click()
  await expect(links).toBeHidden()
  await outwaitClickGuard(page)
  await button(drawer, '确认').click()
  // A new banner starts out disabled; the switch in the edit below turns it on.
  await expect(lastRow).toContainText(/冬至汤圆.*9.*个人中心 pages\/index\/mine.*禁用/)

  await button(lastRow, '编辑').click()
  await drawer.getByLabel('排序').fill('2')
  await drawer.locator('.el-switch').click()
  await button(drawer, '确认').click()
  // The sort number has changed from 9 to 2 and the banner is still in the last row, so the edit
  // doesn't move it.
  await expect(lastRow).toContainText(/冬至汤圆.*2.*正常/)

  await button(lastRow, '删除').click()
  await button(page, '确定').click()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(page.getByText('冬至汤圆')).toHaveCount(0)
})
