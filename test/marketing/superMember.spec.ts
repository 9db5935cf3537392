/*
 * Covers the super membership: its settings for the platform and for an area, the packets bound to
 * them, and the purchases with refunds and memberships given by hand. Most checks compare the item
 * that a save sends with what was entered or with the demo records. A packet is first created in a
 * drawer and then bound by choosing it from a list, and the settings have to be saved after that.
 * Changing a record while the page is open stands for a second window.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, field, sentBy } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'
import { fillRange, pickMember } from './packetSteps'

const pages = '/takeout/app/takeout_vip/'
/**
 * Clicks the page's save button and hands back the item from the request body, so tests can check
 * what was sent without looking into the back end.
 */
const save = async (page: Page) => (await sentBy(page, 'vip', () => button(page, '保存').click())).item

test('a packet made in the drawer is bound, and the upgrading pack follows it', async ({ open }) => {
  const page = await open(`${pages}base`, { as: 'admin' })
  await expect(page.getByRole('checkbox', { name: '升级' })).toBeChecked()
  await button(page, '添加活动').first().click()
  const drawer = page.getByRole('dialog', { name: '添加会员红包' })
  await field(drawer, '红包名称').fill('八元会员红包')
  await field(drawer, '红包金额').fill('8')
  await button(drawer, '提交').click()
  // The packet has two time ranges, filled as 0 and 1 below, so the message can appear more than
  // once; first() keeps the locator to one element.
  await expect(drawer.getByText('时间不能为空').first()).toBeVisible()
  await fillRange(drawer, 0)
  await fillRange(drawer, 1)
  const packet = await sentBy(page, 'vipOrderPlatform', () => button(drawer, '提交').click())
  // The test typed just the name, the amount and the times. The values checked here are supplied
  // by the drawer itself.
  expect(packet).toMatchObject({ types: 10, is_vip: 1, limit_times: 0, values: { use_num: 30 } })
  await expect(drawer).toBeHidden()

  await page.getByText('重新选择').first().click()
  await button(page.getByRole('row', { name: '八元会员红包' }), '确认').click()
  await expect(field(page, '面值')).toHaveValue('8.00')
  const item = await save(page)
  // Both ids must be the same: binding the new packet also moves the upgrading pack onto it, with
  // the packet's 8 as its fixed_money.
  expect(item).toMatchObject({
    platform_percent: 100,
    add_items: [{ fixed_money: 8, add_activity_id: item.order_activity_id }],
  })
})

test('an incomplete pack stops the save unless the packs are unbound', async ({ open }) => {
  const page = await open(`${pages}base`, { as: 'admin' })
  await button(page, '新增').click()
  await button(page, '保存').click()
  await expect(page.getByText('请检查加量包数据是否填写正确')).toBeVisible()
  // Unbinding the packs takes the unfinished row out of play: the save goes through with
  // add_activity_id 0 and no add_items at all.
  await page.getByText('不绑定').last().click()
  // Without a term the back end takes its usual one.
  await field(page, '超级会员有效期').fill('')
  const item = await save(page)
  // The emptied term must be sent as null. Neither 0 nor a missing field would match.
  expect(item).toMatchObject({ add_activity_id: 0, use_time: null })
  expect(item).not.toHaveProperty('add_items')
})

test('a packet that another window has bound is shown', async ({ open, demo }) => {
  const { vips, activities } = demo.platform.records
  const vip = vips.rows.find(({ area_id }) => area_id === 0)!
  const page = await open(`${pages}base`, { as: 'admin' })
  const packet = page.locator('.el-form-item', { has: page.getByText('会员红包', { exact: true }) }).first()
  await expect(packet).toContainText('超级会员红包')
  const other = activities.rows.find(({ title }) => title === '本地会员红包')!
  // The page has already shown the old packet, so the save must not write the old id back, and the
  // new title can come only from the back end.
  vip.order_activity_id = other.id
  await field(page, '超级会员活动名称').fill('冬季会员')
  await button(page, '保存').click()
  await expect(packet).toContainText(other.title)
})

test("an area's settings replace the platform's whole, and bind a packet made for it", async ({ open, demo }) => {
  const page = await open(`${pages}base`, { as: 'admin' })
  await page.getByText('选择区域').click()
  const drawer = page.getByRole('dialog', { name: '选择代理/区域' })
  await button(drawer, '选择').first().click()
  await expect(drawer.getByText('区域信息')).toBeVisible()
  // The drawer asks twice, and the second 选择 is clicked right after the first, so the click guard
  // has to run out in between.
  await outwaitClickGuard(page)
  await button(drawer, '选择').first().click()
  await expect(field(page, '超级会员活动名称')).toHaveValue('本地超级会员')
  await expect(page.getByText('该红包已结束/已撤销，请重新绑定!')).toBeVisible()
  await button(page, '添加活动').first().click()
  const editor = page.getByRole('dialog', { name: '添加会员红包' })
  await field(editor, '红包名称').fill('本地九元红包')
  await field(editor, '红包金额').fill('9')
  await fillRange(editor, 0)
  await fillRange(editor, 1)
  await button(editor, '提交').click()
  await expect(editor).toBeHidden()
  // nth() counts from 0, so this is the second 重新选择 on the page.
  await page.getByText('重新选择').nth(1).click()
  await button(page.getByRole('row', { name: '本地九元红包' }), '确认').click()
  const item = await save(page)
  // New rows are appended, so the last activity is the packet just made in the drawer.
  const { id } = demo.platform.records.activities.rows.at(-1)!
  expect(item).toMatchObject({ area_id: 1, platform_percent: 40, order_activity_id: id })
  // An area's settings aren't filled up from the platform's: the percentage is the area's own 40,
  // and no packs are sent along with it.
  expect(item).not.toHaveProperty('add_items')
})

for (const speed of answerSpeeds)
  test(`a purchase is refunded once, with a reason (${speed})`, async ({ open, demo }) => {
    const page = await open(`${pages}orderList`, { as: 'admin' })
    await button(page, '退款').first().click()
    const dialog = page.getByRole('dialog', { name: '退款' })
    await button(dialog, '确定').click()
    await expect(page.getByRole('alert').getByText('请输入退款说明')).toBeVisible()
    await field(dialog, '退款说明').fill('误购')
    // The same button was clicked a moment ago and refused for the missing reason, so the next
    // click must not count as its repetition.
    await outwaitClickGuard(page)
    await expectOneAction(demo, button(dialog, '确定'), ['order/refundVip'], speed)
    await expect(dialog).toBeHidden()
  })

test('a link opens the pending purchases, and a membership is given by hand', async ({ open, demo }) => {
  const page = await open(`${pages}orderList?status=2`, { as: 'admin' })
  await expect(button(page, '确认支付').first()).toBeVisible()
  await button(page, '发放会员').click()
  const drawer = await pickMember(page, '发放超级会员')
  // The member picked isn't known beforehand, so his id is taken from the request and then used to
  // look up the stored flag.
  const { uid } = await sentBy(page, 'addMerchantVip', () => button(drawer, '确定').click())
  await expect(page.getByText('超级会员发放成功')).toBeVisible()
  expect(demo.platform.records.members.get(uid).is_vip).toBe(1)
})
