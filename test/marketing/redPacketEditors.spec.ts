/*
 * Fills in the editors for red packets, member packets and sign-ins, and checks what they send and
 * store. `sentBy` performs an action and hands back the body of the request it causes, which is
 * compared with the typed values and the defaults. Tests that start from a particular stored state
 * change the demo's rows, or queue a failure, before the page opens. `fillRange` fills the date
 * ranges by their position on the page, and its last day decides whether a range is accepted.
 */
import { expect, goTo, leaveFor, test } from '../fixtures'
import { button, chooseRadio, confirm, field, sentBy } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'
import { fillRange } from './packetSteps'

const platform = '/takeout/marketing/platform/'
const shop = '/business/marketing/merchant/'

test('a red packet is created, put into a package, and opens again locked', async ({ open, demo }) => {
  const page = await open(`${platform}red_packet/addRedPacket`, { as: 'admin' })
  await button(page, '提交').click()
  await expect(page.getByText('请输入红包金额')).toBeVisible()
  await field(page, '红包名称').fill('五月红包')
  await field(page, '红包金额').fill('6.5')
  await chooseRadio(page, '有门槛', '使用门槛')
  // The first range is for receiving and ends on the 10th, the second is for using and ends on the
  // 9th. A packet can't expire before the last day it can be received, so this is refused until
  // the second range is extended to the 20th. The missing threshold is reported first, which is
  // why the dates only come up after 30 is filled in.
  await fillRange(page, 0)
  await fillRange(page, 1, '09')
  await button(page, '提交').click()
  await expect(page.getByText('“订单满”必须大于0')).toBeVisible()
  await field(page, '订单满').fill('30')
  await button(page, '提交').click()
  await expect(page.getByText('使用截止时间不能早于领取截止时间')).toBeVisible()
  await fillRange(page, 1, '20')
  await page.getByRole('tab', { name: '分享设置' }).click()
  await page.getByRole('radiogroup').getByText('选择膨胀红包', { exact: true }).click()
  await button(page.getByRole('dialog', { name: '选择膨胀红包' }), '确认')
    .first()
    .click()

  // The body is kept because it is needed twice: the package must take over its `start_at`, and
  // the packet opened again at the end must send all of it back.
  const body = await sentBy(page, 'redActivity', () => button(page, '保存并创建券包').click())
  expect(body).toMatchObject({
    types: 4,
    limit_num: 1000,
    limit_type: 0,
    limit_times: 0,
    is_all: 2,
    red_id: expect.any(Number),
    values: { fixed_money: 6.5, requirement_money: 30, page_bg_img: 'assets/takeout/redBg.png' },
  })
  await expect(field(page, '活动名称')).toHaveValue('五月红包')
  await expect(field(page, '原价')).toHaveValue('6.50')
  // The newest row is the packet just created. It is read after the package form has appeared,
  // when the save is known to be finished.
  const { id } = demo.platform.records.activities.rows.at(-1)!
  await field(page, '现价').fill('1.9')
  await field(page, '库存').fill('100')
  await page.getByRole('radiogroup').getByText('选择红包', { exact: true }).click()
  const picker = page.getByRole('dialog', { name: '选择红包' })
  // The new packet is already chosen in the picker, so its button offers to cancel. Only the
  // second packet has to be picked.
  await expect(button(picker.getByRole('row', { name: '五月红包' }), '取消')).toBeVisible()
  await button(picker.getByRole('row', { name: '周末红包雨' }), '选择').click()
  await button(picker, '确认').click()
  const { item } = await sentBy(page, 'redCombo', () => button(page, '保存').click())
  // Only the current price was typed. The prices for new users and for VIPs take over the same
  // 1.9.
  expect(item).toMatchObject({
    pay_price: 1.9,
    new_user_price: 1.9,
    vip_price: 1.9,
    limit_times: 0,
    start_at: body.start_at,
  })
  // The order counts here: the new packet comes first, then the one picked, one of each.
  expect(item.list).toEqual([
    { id, num: 1 },
    { id: expect.any(Number), num: 1 },
  ])
  await expect(page.getByRole('row', { name: '五月红包x 1' })).toBeVisible()

  await goTo(page, `${platform}red_packet/getRedPacket/${id}`)
  await expect(field(page, '红包金额')).toBeDisabled()
  await expect(field(page, '订单满')).toHaveValue('30.00')
  await outwaitClickGuard(page)
  // Sending the form unchanged must give the same body as at creation, plus the `id`. A default or
  // an amount that changed on its way through storage, such as 30 shown as 30.00, would show up
  // here.
  expect(await sentBy(page, 'redActivity', () => button(page, '提交').click())).toMatchObject({ ...body, id })
})

test("an agent's shared packet keeps the WeChat channels, also from a preset", async ({ open }) => {
  const page = await open(`${platform}red_packet/addRedPacket?types=7`, {
    as: 'agent',
    saved: { agent: { areaId: 1 } },
  })
  await expect(field(page, '规则说明').first()).toHaveValue(/^1、领取红包方法/)
  await field(page, '红包名称').fill('邀请有礼')
  await button(page, '添加到预设').click()
  await field(page, '预设名称').fill('常用')
  await button(page, '保存').click()
  // The name is changed after the preset was stored, so finding the old name again proves that the
  // preset was applied.
  await field(page, '红包名称').fill('别的')
  await button(page, '常用').click()
  await confirm(page)
  await expect(field(page, '红包名称')).toHaveValue('邀请有礼')
  await page.getByRole('tab', { name: '活动限制' }).click()
  const channel = page.getByRole('checkbox', { name: '微信小程序' })
  // Checked after the preset was applied, since that overwrites the form: the channel must still
  // be ticked and must still not be removable.
  await expect(channel).toBeChecked()
  await expect(channel).toBeDisabled()

  // The preset was stored while editing type 7, so the editor for type 5 must not offer it.
  await leaveFor(page, `${platform}red_packet/addRedPacket?types=5`)
  await expect(page.getByText('首单红包', { exact: true })).toBeVisible()
  await expect(button(page, '常用')).toBeHidden()
})

test("a preset brings no areas or subsidies that the account can't see", async ({ open }) => {
  // These are settings that a shop's own form must not pass on. They are placed in the shop's
  // saved presets, as if the preset had come from an account with wider rights.
  const unseen = { select: 3, is_all: 1, area_ids: [2], is_merchant: 1, platform_subsidy: 100 }
  const values = { red_money_types: 1, fixed_money: 2 }
  const redPacket = [{ presetsTitle: '平台的', types: 4, title: '回馈红包', values, ...unseen }]
  const activityPresets = { redPacket, bargainPrice: [], luckyDraw: [], combo: [] }
  const page = await open(`${shop}red_packet/addRedPacket?mid=1`, {
    as: 'merchant',
    saved: { merchant: { activityPresets } },
  })
  await fillRange(page, 0)
  await fillRange(page, 1)
  await button(page, '平台的').click()
  await confirm(page)
  await expect(field(page, '红包名称')).toHaveValue('回馈红包')
  const body = await sentBy(page, 'redActivity', () => button(page, '提交').click())
  // `select` falls from 3 to 2 and `is_merchant` changes from 1 to 2, while the other three must
  // be absent altogether. `toMatchObject` ignores extra keys, hence the separate check for each
  // name.
  expect(body).toMatchObject({ title: '回馈红包', select: 2, is_merchant: 2 })
  for (const name of ['is_all', 'area_ids', 'platform_subsidy']) expect(body).not.toHaveProperty(name)
})

test("a shop's first member packet starts without a scene that the platform's lacks", async ({ open, demo }) => {
  // Restricts the packets of type 10 to scene 2 before the form is opened. Delivery is then
  // neither ticked in advance nor available to tick.
  for (const activity of demo.platform.records.activities.rows) if (activity.types === 10) activity.scene = [2]
  const page = await open(`${shop}vip_order_merchant/updateVipOrderMerchant?mid=2`, { as: 'admin' })
  await expect(page.getByRole('checkbox', { name: '外卖' })).toBeDisabled()
  await expect(page.getByRole('checkbox', { name: '外卖' })).not.toBeChecked()
})

test('a packet stored without scenes is saved without, and can leave its chosen areas', async ({ open, demo }) => {
  const { records, troubles } = demo.platform
  const stored = records.activities.rows.find((one) => one.title === '首单立减红包')!
  Object.assign(stored, { scene: null, is_all: 2, area_ids: [1, 2] })
  // An area that can't be read leaves the other its name.
  troubles.push({ path: 'agent/area', times: 1, code: 40000, msg: '读取失败' })
  // The packet is opened with no scenes at all and two chosen areas, one of which fails to load.
  // The form has to cope with both.
  const page = await open(`${platform}red_packet/getRedPacket/${stored.id}`, { as: 'admin' })
  await page.getByRole('tab', { name: '活动限制' }).click()
  const [one, other] = [1, 2].map((id) => records.areas.get(id).title)
  // Either of the two area requests may meet the single failure, so both outcomes are accepted. If
  // area 1 fails, the text reads 区域1 followed by the real name of area 2.
  await expect(page.getByText(new RegExp(`已选区域 (区域1、${other}|${one}、区域2)`))).toBeVisible()
  await chooseRadio(page, '仅平台', '生效区域')
  await button(page, '提交').click()
  await expect(page.getByText('活动保存成功')).toBeVisible()
  // The missing scenes are stored as an empty list, and the areas are gone instead of lingering
  // beside the new choice.
  expect([stored.scene, stored.area_ids]).toEqual([[], undefined])
})

test("a shop's packet is limited to the goods that were picked", async ({ open }) => {
  const page = await open(`${shop}red_packet/addRedPacket?types=4&mid=1`, { as: 'admin' })
  await field(page, '红包名称').fill('招牌面红包')
  await field(page, '红包金额').fill('2')
  await fillRange(page, 0)
  await fillRange(page, 1)
  await page.getByRole('tab', { name: '活动限制' }).click()
  await chooseRadio(page, '指定商品', '适用商品')
  await button(page, '提交').click()
  await expect(page.getByText('请选择适用商品')).toBeVisible()
  await page.getByRole('button', { name: '选择商品' }).click()
  // Row 0 is the table's header, so `nth(1)` is the first product.
  await page.getByRole('dialog').getByRole('row').nth(1).locator('.el-checkbox').click()
  await button(page.getByRole('dialog'), '确定').click()
  const body = await sentBy(page, 'redActivity', () => button(page, '提交').click())
  // An array inside `toMatchObject` must match in length too, so exactly one product is sent.
  expect(body).toMatchObject({ goods_types: 2, values: { goods_list: [expect.any(Number)] } })
})

test("a shop's member packet opens on its stored record, in the platform's scenes", async ({ open, demo }) => {
  // This is the shop's own record, stored with scenes 1 and 3. Unticking 店内 below removes the 3,
  // which leaves the `[1]` expected in the request.
  demo.platform.records.activities.rows.find(({ types }) => types === 12)!.scene = [1, 3]
  demo.platform.troubles.push({ path: 'merchant/vipOrderMerchant', times: 1, code: 50000 })
  const page = await open(`${shop}vip_order_merchant/updateVipOrderMerchant?mid=1`, { as: 'admin' })
  // After the failed read there is nothing to edit, so the form can't be submitted until it has
  // loaded. Otherwise a save could replace the stored record with defaults.
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(button(page, '提交')).toBeHidden()
  await button(page, '重新加载').click()
  // Waits for the form to be filled from the record before a scene is changed.
  await expect(page.getByRole('checkbox', { name: '自取' })).toBeEnabled()
  // The platform's packet doesn't cover this one, which can only be taken back.
  await page.getByRole('group', { name: '使用场景' }).getByText('店内').click()
  await expect(page.getByRole('checkbox', { name: '店内' })).toBeDisabled()
  const body = await sentBy(page, 'vipOrderMerchant', () => button(page, '提交').click())
  expect(body).toMatchObject({ id: expect.any(Number), types: 12, scene: [1], values: { use_num: 30, fixed_money: 9 } })
  await expect(page.getByText('保存配置成功')).toBeVisible()
})

for (const speed of answerSpeeds)
  test(`a sign-in needs as many days as it has rewards, and is created once (${speed})`, async ({ open, demo }) => {
    const page = await open(`${platform}sign_in/addSignIn`, { as: 'admin' })
    await field(page, '活动名称').fill('五月签到')
    // Adds a second day, and `last()` aims at the amount of that new day. Two days of rewards need
    // a range of at least two: 1 May alone is refused, 1 to 2 May is accepted.
    await button(page, '添加').click()
    await field(page, '金额(元)').last().fill('2')
    await fillRange(page, 0, '01')
    await button(page, '提交').click()
    await expect(page.getByText('领取时间间隔天数应大于等于签到天数')).toBeVisible()
    await fillRange(page, 0, '02')
    await outwaitClickGuard(page)
    await expectOneAction(demo, button(page, '提交'), ['merchant/redActivity'], speed)
    // The ladder is stored by day number, starting at 1. Day 1 was left without a reward and has
    // `get` 0; day 2 pays 2 and has `get` 1.
    expect(demo.platform.records.activities.rows.at(-1)!.values.ladder_list).toEqual({
      1: { day: 1, price: 0, score: 0, get: 0 },
      2: { day: 2, price: 2, score: 0, get: 1 },
    })
  })
