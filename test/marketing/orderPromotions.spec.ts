/*
 * Takes order and goods promotions through their lists and forms and checks, above all, the bodies
 * that are sent on saving. Usually a test opens an address, fills the fields, and has bodyOf press
 * the button and return the parsed request, which is compared with what was typed and what was
 * left alone. Several tests change the platform's live records in between, as another window
 * would, or make a request fail. Others provoke a refusal first and then correct the value in the
 * same form.
 */
import type { Page } from '@playwright/test'
import { GoodsActivityKind } from '../../src/api/codes/marketing'
import { connected } from '../connection'
import { chooseOption, expect, goTo, test } from '../fixtures'
import { button, field, notice } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { fillRange } from './packetSteps'

const P = '/takeout/marketing/platform/'
/**
 * Addresses built on this prefix name their shop with mid; those on the platform's prefix have
 * none.
 */
const B = '/business/marketing/merchant/'

/**
 * Presses a button and returns the JSON body of the request it causes. The wait is set up before
 * the press, so a quick answer isn't missed. Reads are skipped, and the path must be the end of
 * the URL, so pass its last part without a query.
 */
async function bodyOf(page: Page, path: string, press: string) {
  await outwaitClickGuard(page)
  // Once it is answered, what the test changes next in the stored record stays.
  const answered = page.waitForResponse((one) => one.request().method() !== 'GET' && one.url().endsWith(path))
  // Several buttons can share a name, for instance one on the page and one in a dialog. The last
  // in the document is pressed.
  await button(page, press).last().click()
  return (await answered).request().postDataJSON()
}

test('the list changes subsidies in a row, shows claims and revokes', async ({ open }) => {
  const page = await open('/takeout/marketing/list?types=4', { as: 'admin' })
  const row = page.getByRole('row', { name: '周末红包雨' })
  await button(row, '修改平台补贴').click()
  // The agent's share is 20, so 90 would bring the total to 110. The later 45.5 fits.
  await field(row, '平台补贴').fill('90')
  await button(row, '确认').click()
  await expect(page.getByText('总补贴比例不能超过100%哦~')).toBeVisible()
  await field(row, '平台补贴').fill('45.5')
  // What is typed stays in sight: its column doesn't leave the narrower list.
  await page.setViewportSize({ width: 1024, height: 700 })
  await expect(field(row, '代理补贴')).toHaveValue('20.00')
  await page.setViewportSize({ width: 1280, height: 720 })
  // The agent's field shows 20.00, but the body has to carry the number 20 and not the text.
  expect(await bodyOf(page, 'subsidyByPlatform', '确认')).toMatchObject({ platform_subsidy: 45.5, agent_subsidy: 20 })
  await expect(row).toContainText('45.5%')

  await row.getByRole('button', { name: '领取记录' }).click()
  await expect(page.getByRole('dialog', { name: '领取记录' }).getByText('周末红包雨').first()).toBeVisible()
  await page.keyboard.press('Escape')
  await button(row, '撤销').click()
  await button(page, '确定').click()
  await expect(row).toHaveCount(0)
  // A revoked activity leaves the list as it is first shown and comes back when its state is
  // searched for.
  await chooseOption(page, '活动状态', '已撤销')
  await button(page, '查找').click()
  await expect(row).toContainText('已撤销')

  await goTo(page, '/takeout/marketing/list?types=9')
  const offer = page.getByRole('row', { name: '平台新人礼' })
  await button(offer, '修改平台补贴').click()
  // The limit here is an amount and not a percentage: 9 yuan and the agent's stored share together
  // exceed the discount of 10.00.
  await field(offer, '平台补贴').fill('9')
  await button(offer, '确认').click()
  await expect(page.getByText('平台和代理补贴合计不能超过优惠金额10.00元')).toBeVisible()
})

test('a main store sends activities to its branches, and a branch fetches them', async ({ open, demo }) => {
  const { merchants, activities } = demo.platform.records
  // A branch is a merchant whose pid is the id of its main store, here 1.
  const branch = merchants.rows.find((one) => one.pid === 1)!
  // A function and not a list, so that polling reads the activities afresh until the copy has
  // arrived.
  const titlesOfBranch = () => activities.rows.filter((one) => one.merchant_id === branch.id).map(({ title }) => title)
  const page = await open('/business/marketing/list?mid=1&types=2', { as: 'admin' })
  await button(page, '同步活动到门店').click()
  await expect(page.getByText('请选择活动')).toBeVisible()
  await page.getByRole('row', { name: '开业满减' }).locator('.el-checkbox').click()
  await button(page, '同步活动到门店').click()
  await button(page, '同步到所有门店').click()
  await bodyOf(page, 'copyMerchantChainActivity', '确定')
  await expect.poll(titlesOfBranch).toContain('开业满减')

  await goTo(page, `/business/marketing/list?mid=${branch.id}`)
  await button(page, '从总店同步活动').click()
  await button(page.getByRole('dialog').getByRole('row', { name: '门店新客立减' }), '选择').click()
  // Both directions use the same request. Fetching from the main store must leave out
  // merchant_ids, the field for a choice of receivers.
  expect(await bodyOf(page, 'copyMerchantChainActivity', '同步')).not.toHaveProperty('merchant_ids')
  // Restricted to the main area because the dialog contains the same title and could satisfy the
  // check before the copy is listed.
  await expect(page.getByRole('main').getByText('门店新客立减')).toBeVisible()
})

test('the running full reduction is changed and revoked under its own id', async ({ open, demo }) => {
  const { id } = demo.platform.records.activities.rows.find((one) => one.title === '工作餐满减')!
  // The address ends in 0 instead of an id. The form has to find the running activity by itself,
  // and the body must carry the real id; a 0 there would not point to the stored reduction.
  const page = await open(`${P}full_reduction/getFullReduction/0`, { as: 'admin' })
  const tier = page.getByRole('row', { name: '满35减5' })
  await expect(tier).toContainText('3.7元')
  await button(tier, '编辑').click()
  await field(tier, '代理补贴').fill('99')
  await button(tier, '确认').click()
  await expect(page.getByText('平台和代理补贴合计不能超过优惠金额5.00元')).toBeVisible()
  await field(tier, '代理补贴').fill('1')
  const body = await bodyOf(page, 'merchant/subsidy', '确认')
  expect(body.id).toBe(id)
  // Compared in full, so nothing else may be sent with the tier. The platform's 1.1 was not
  // touched, the agent's 1 was typed, and together they stay below the reduction of 5.
  expect(body.items[0]).toEqual({ fulfill: 35, reduction: 5, platform_subsidy: 1.1, agent_subsidy: 1 })
  // Waits until the tier has left its editing state. After the revocation the same button must be
  // disabled.
  await expect(button(tier, '编辑')).toBeEnabled()
  await button(page, '撤销').click()
  await button(page, '确定').click()
  await expect(page.getByRole('group', { name: '活动状态' })).toContainText('已撤销')
  await expect(button(tier, '编辑')).toBeDisabled()
})

test('offers for new users give something, and send other empty amounts as null', async ({ open }) => {
  const page = await open(`${P}new_user/addNewUser`, { as: 'admin' })
  await button(page, '保存配置').click()
  await expect(page.getByText('请输入优惠金额')).toBeVisible()
  await field(page, '优惠金额').fill('3')
  const body = await bodyOf(page, 'merchant/newUser', '保存配置')
  // In this form the amounts left empty are expected as 0. The platform's form below sends null
  // for its empty subsidies, so the two can't share one expectation.
  expect(body).toMatchObject({ sub_min: 0, sub_price: 3, platform_subsidy_max: 0, compete_activity: [] })
  expect(body).not.toHaveProperty('is_all')
  await expect(page).toHaveURL(/marketing\/list/)

  await goTo(page, `${P}new_user_platform/addNewUser`)
  await field(page, '名称').fill('首单立减')
  await field(page, '优惠金额').fill('8')
  const platformBody = await bodyOf(page, 'newUserPlatform', '提交')
  expect(platformBody).toMatchObject({
    sub_price: 8,
    is_share: 1,
    is_all: 2,
    platform_subsidy: null,
    agent_subsidy_max: null,
  })
  // The offer isn't open to everybody by default, but as nothing was selected, the field for a
  // selection must be absent and not empty.
  expect(platformBody).not.toHaveProperty('select')
  await button(page.getByRole('row', { name: /首单立减 平台新用户/ }), '详情').click()
  await expect(page.getByText('新用户下单立减8元')).toBeVisible()
})

test('a present of goods opens again as it was saved, locked', async ({ open }) => {
  const page = await open(`${B}full_present/addFullPresent?mid=1`, { as: 'admin' })
  await field(page, '活动标题').fill('满额送菜')
  await fillRange(page, 0)
  await field(page, '门槛金额').fill('80')
  await page.getByRole('main').getByText('商品', { exact: true }).click()
  await button(page, '添加商品').click()
  await button(page.getByRole('dialog'), '选择').first().click()
  await button(page.getByRole('dialog'), '确认').click()
  await page.getByRole('textbox', { name: '的数量' }).fill('2')
  const { items } = await bodyOf(page, 'fullSend', '保存')
  // Goods and quantities are two parallel lists, so the 2 belongs to the one chosen dish. These
  // items are kept for the comparison at the end.
  expect(items).toMatchObject([{ fulfill: 80, full_type: 2, goods_ids: [expect.any(Number)], quantity_list: [2] }])

  await button(page.getByRole('row', { name: '满额送菜' }), '详情').click()
  await expect(page.getByRole('textbox', { name: '的数量' })).toHaveValue('2')
  await expect(field(page, '门槛金额')).toBeDisabled()
  // Left out of the request, the stored time would stay after a notice of success.
  const time = page.locator('.el-range-editor')
  // The icon that clears the range appears while the pointer is over it, so hovering has to come
  // first.
  await time.hover()
  await time.locator('.el-range__close-icon').click()
  await button(page, '保存').click()
  await expect(page.getByText('请选择活动时间')).toBeVisible()
  await fillRange(page, 0)
  // The goods and the threshold went through loading, locking and saving. Equality with the first
  // request shows that none of this altered them.
  expect((await bodyOf(page, 'fullSend', '保存')).items).toEqual(items)
})

test('a reduction for business districts leads to its merchants', async ({ open }) => {
  const page = await open(`${P}delivery_reduction/addDeliveryReduction`, { as: 'admin' })
  await field(page, '门槛金额').fill('20')
  await field(page, '优惠比例').fill('50')
  await field(page, '平台补贴').fill('3')
  // The platform's 3 is more than the largest possible discount of 2, so the form refuses.
  // Emptying the cap further down lifts this limit while the 3 stays.
  await field(page, '最大优惠金额').fill('2')
  await button(page, '提交').click()
  await expect(page.getByRole('alert').getByText('平台和代理补贴合计不能超过优惠金额2.00元')).toBeVisible()
  // A share of an unknown fee has no bound.
  await field(page, '最大优惠金额').fill('')
  await page.getByRole('switch', { name: '仅商圈可用' }).locator('..').click()
  await page.getByRole('tab', { name: '活动限制' }).click()
  await page.getByText('所有', { exact: true }).click()
  const body = await bodyOf(page, 'deliveryReduction', '提交后去设置商户补贴')
  // The test itself sets neither is_merchant nor is_join, yet both have to be sent so that
  // merchants can be added on the screen that follows.
  expect(body).toMatchObject({ items: [{ reduction_percent: 50 }], is_hub: 1, is_merchant: 1, is_join: 1, is_all: 1 })
  expect(body).not.toHaveProperty('chat_list')
  await expect(page.getByText('还没有添加商户')).toBeVisible()
})

test("another activity's merchants replace the screen, with its search", async ({ open }) => {
  const page = await open(`${P}merchantSubsidy?activityId=2`, { as: 'admin' })
  await field(page, '请输入商户名称').fill('没有这家店')
  // The path stays the same and just the query changes. The screen must nevertheless start over:
  // five merchants of the other activity, and no leftover search text.
  await goTo(page, `${P}merchantSubsidy?activityId=1`)
  await expect(page.getByRole('switch', { name: '是否参加活动' })).toHaveCount(5)
  await expect(field(page, '请输入商户名称').last()).toHaveValue('')
})

test('the thresholds of a points deduction must rise', async ({ open, demo }) => {
  const { id } = demo.platform.records.activities.rows.find((one) => one.types === 18)!
  const page = await open(`${P}scoreExchange/detail/${id}`, { as: 'admin' })
  await button(page, '添加').click()
  // The first tier already stands at 20, as the body below shows. An equal threshold is refused,
  // so tiers have to rise strictly; 50 is accepted.
  await field(page, '门槛金额').last().fill('20')
  await button(page, '提交').click()
  await expect(page.getByText('第2段的门槛金额必须大于第1段的值')).toBeVisible()
  // One field is marked, although two tiers are on the screen.
  await expect(page.locator('.el-form-item.is-error .el-input')).toHaveCount(1)
  await field(page, '门槛金额').last().fill('50')
  await field(page, '订单金额百分比').last().fill('5')
  const { item } = await bodyOf(page, 'merchant/score', '提交')
  expect(item).toMatchObject({ id, score: { unit: 100, items: [{ fulfill: 20 }, { fulfill: 50 }] } })
})

test('a goods activity is made from a preset, with values for each specification', async ({ open, demo }) => {
  const { goods, bargainPrices } = demo.platform.records
  // Needs a dish on sale with specifications and without an offer so far. A dish that had one
  // would add rows of its own to the count at the end.
  const dish = goods.rows.find(
    (one) => one.is_type === 2 && one.is_up === 1 && !bargainPrices.rows.some(({ goods_id }) => goods_id === one.id),
  )!
  const page = await open(`${B}bargain_price/addBargainPrice?mid=${dish.merchant_id}`, { as: 'admin' })
  await button(page, '下一步，选择商品').click()
  await expect(page.getByText('请输入正确的折扣（0~9.99）')).toBeVisible()
  // Just the first broken rule is reported, so the missing time isn't mentioned together with the
  // missing discount.
  await expect(page.getByText('请输入活动时间')).toHaveCount(0)
  await page.getByPlaceholder('开始日期').first().fill('2030-05-01 00:00:00')
  await page.getByPlaceholder('结束日期').first().fill('2030-05-01 23:59:59')
  await page.keyboard.press('Enter')
  await button(page, '第二份半价').click()
  // The calendar, which has such a button too, may still be closing.
  await button(page.locator('.el-popconfirm'), '确定').click()
  await expect(page.getByText('每满2份，其中1份享5折')).toBeVisible()
  await button(page, '添加到预设').click()
  await field(page, '预设名称').fill('五一')
  await page.keyboard.press('Enter')
  await expect(button(page, '删除预设五一')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '下一步，选择商品').click()

  await button(page, '选择商品').click()
  await field(page, '请输入商品名称').fill(dish.title)
  await page.keyboard.press('Enter')
  const drawer = page.getByRole('dialog', { name: '选择商品' })
  // The dish is ticked after the search has narrowed the list to one entry. Ticked earlier, the
  // row could be replaced under the click.
  await expect(drawer.getByText('共 1 条')).toBeVisible()
  await drawer.getByRole('row', { name: dish.title }).locator('.el-checkbox').click()
  // Seeing the first specification proves that they are loaded. The choice is confirmed afterwards
  // so that it covers them.
  await expect(drawer.getByText(dish.sku_list![0]!.standard!, { exact: true })).toBeVisible()
  await button(drawer, '确定').click()
  // 72 is above the limit and loses its last digit. The body at the end expects 7 for all
  // specifications, although just the last one is typed by hand.
  await page.getByPlaceholder('批量设置折扣').fill('72')
  await page.keyboard.press('Tab')
  await expect(page.getByText('数值不能大于10')).toBeVisible()
  // Emptied, it leaves the specifications as they are; each of these needs its own.
  await page.getByPlaceholder('批量设置折扣').fill('')
  await field(page, '折扣').last().fill('')
  await button(page, '保存配置').click()
  await expect(page.getByText(`请输入“${dish.title} - ${dish.sku_list!.at(-1)!.standard}”的折扣`)).toBeVisible()
  await field(page, '折扣').last().fill('7')
  // Corrected rules reach what nobody typed.
  await outwaitClickGuard(page)
  await button(page, '上一步').click()
  await page.getByRole('textbox', { name: '每日库存' }).first().fill('60')
  await outwaitClickGuard(page)
  await button(page, '下一步，选择商品').click()
  // The same cut applies here: 200 becomes 20 as soon as it is typed, and 20 is what has to
  // arrive.
  await field(page, '排序').last().fill('200')
  await expect(field(page, '排序').last()).toHaveValue('20')

  const { list, ...rules } = await bodyOf(page, 'goodsActivity', '保存配置')
  expect(rules).toMatchObject({ types: 1, limit_type: 2, limit_num: 2, max_number: 0, order_limit_types: 1 })
  // One entry for each specification, in the order of the dish. The stock of 60 was typed once,
  // after the goods had been chosen, and must still reach them all.
  expect(list).toMatchObject(
    dish.sku_list!.map(({ id }) => ({ goods_id: dish.id, sku_id: id, discount: 7, inventory: 60 })),
  )
  expect(list.at(-1).sort).toBe(20)
  await expect(page.getByRole('row', { name: `${dish.title} - ` })).toHaveCount(dish.sku_list!.length)
})

test('a stored goods entry keeps what was not touched', async ({ open, demo }) => {
  const entry = demo.platform.records.bargainPrices.rows.find((one) => one.item.crowd === 10)!
  // A sort of 0 is a real value. Treated as empty, it would be lost from the request, which the
  // expected body rules out.
  Object.assign(entry.item, { sort: 0, types: GoodsActivityKind.discount })
  const page = await open(`${B}bargain_price/getBargainPrice?mid=${entry.merchant_id}`, { as: 'admin' })
  const row = page.getByRole('row', { name: entry.title })
  await button(row, '修改平台补贴').click()
  await field(row, '平台补贴').fill('12')
  // Another window has changed the offer since the list was read.
  entry.item.discount = 3
  // Three origins in one body: the 12 was typed, the discount of 3 comes from the record as it is
  // now, and the 0 was already there. A save built from the older list would set the discount
  // back.
  const changes = { id: entry.id, sort: 0, platform_subsidy: 12, discount: 3 }
  expect(await bodyOf(page, 'goodsActivity', '确认')).toMatchObject(changes)

  // Subsidies that were stored too high don't hold up another index.
  entry.item.platform_subsidy = 150
  await button(row, '修改推荐指数').click()
  await field(row, '推荐指数').fill('5')
  // 150 is far above the whole, but this edit concerns the index alone, so the subsidy is passed
  // on unchanged and not checked.
  expect(await bodyOf(page, 'goodsActivity', '确认')).toMatchObject({ sort: 5, platform_subsidy: 150 })

  await button(row, '详情').click()
  await button(page, '修改').click()
  await page.getByRole('textbox', { name: '每日库存' }).fill('50')
  // What was typed as tenths of the price would be yuan by now.
  await field(page, '折扣').fill('7')
  Object.assign(entry.item, { types: GoodsActivityKind.specialPrice, discount: 9 })
  await button(page, '保存配置').click()
  // The first press ends in this notice and not in a save. The second then sends the stored
  // discount of 9 instead of the typed 7, while the stock of 50, which doesn't depend on the kind
  // of offer, survives.
  await expect(notice(page, '其他窗口刚修改了同一内容')).toBeVisible()
  const body = await bodyOf(page, 'goodsActivity', '保存配置')
  expect(body).toMatchObject({
    id: entry.id,
    discount: 9,
    inventory: 50,
    max_number: 2,
    limit_types: 3,
    chat_list: ['1'],
  })

  await button(page, '修改').click()
  await page.getByRole('menuitem', { name: '自定义' }).click()
  await button(page, '确 定').click()
  await expect(page.getByText('请输入正确的限购份数（1~10000）')).toBeVisible()
  await field(page, '整单限购份数').fill('3')
  // The limit has a request of its own, so nothing from the goods entry may be in it.
  expect(await bodyOf(page, 'goodsLimit', '确 定')).toEqual({ order_limit: 3 })
  await expect(page).toHaveURL(/getBargainPrice\?/)
})

test('"修改" in the detail of an offer opens its form, and a cut leaves one in it', async ({ open, demo }) => {
  const entry = demo.platform.records.bargainPrices.rows.find((one) => one.merchant_id === 1 && one.item.status === 1)!
  // Opened directly by its address first, later through the list. Both ways have to lead to the
  // form, and the detail must start without editable fields.
  const page = await open(`${B}bargain_price/getBargainPriceDetail/${entry.id}?mid=1`, { as: 'merchant' })
  await button(page, '修改').click()
  await expect(field(page, '折扣')).toBeVisible()

  await goTo(page, `${B}bargain_price/getBargainPrice?mid=1`)
  await button(page.getByRole('row', { name: entry.title }), '详情').click()
  await expect(field(page, '折扣')).toHaveCount(0)
  await button(page, '修改').click()
  await expect(field(page, '折扣')).toBeVisible()
  // Listening starts before the connection is cut. Started afterwards, it might miss the new
  // connection.
  const again = connected(page)
  demo.platform.cut(1)
  await again
  // The form has to be open still after the reconnection, without another press, and the save must
  // carry the id of the stored entry.
  await field(page, '折扣').fill('7')
  expect(await bodyOf(page, 'goodsActivity', '保存配置')).toMatchObject({ id: entry.id, discount: 7 })
})

test("a red packet keeps its goods while they can't be read", async ({ open, demo }) => {
  const { activities, goods } = demo.platform.records
  const packet = activities.rows.find((one) => one.types === 4 && one.merchant_id === 1)!
  const dish = goods.rows.find((one) => one.merchant_id === 1)!
  Object.assign(packet, { goods_types: 2, values: { ...packet.values, goods_list: [dish.id] } })
  // Fails the first read of the chosen goods, so the form knows their ids but not their details.
  demo.platform.troubles.push({ path: 'merchant/fetchGoodsSelectListByIds', times: 1, code: 40000, msg: '读取失败' })
  const page = await open(`${B}red_packet/getRedPacket/${packet.id}?mid=1`, { as: 'admin' })
  await page.getByRole('tab', { name: '活动限制' }).click()
  // The button to load again is the sign that reading has failed. Saved before that, the form
  // might not have been in the state this test is about.
  await expect(button(page, '重新加载')).toBeVisible()
  const sent = page.waitForRequest((request) => request.method() === 'PUT')
  await page
    .getByRole('button', { name: /^(提交|保存)/ })
    .first()
    .click()
  // An unread list must not be sent as an empty one, which would take the goods out of the red
  // packet.
  expect((await sent).postDataJSON().values.goods_list).toEqual([dish.id])
})

test("a shop doesn't send the unseen subsidies of the platform's preset", async ({ open }) => {
  // The two subsidies have no field in the shop's form. The shop couldn't see them in the preset,
  // let alone correct them.
  const preset = { presetsTitle: '平台补', discount: 8, platform_subsidy: 50, agent_subsidy_max: 3 }
  const page = await open(`${B}bargain_price/addBargainPrice?mid=1`, {
    as: 'merchant',
    saved: { merchant: { activityPresets: { bargainPrice: [preset], redPacket: [], combo: [], luckyDraw: [] } } },
  })
  await page.getByPlaceholder('开始日期').first().fill('2030-05-01 00:00:00')
  await page.getByPlaceholder('结束日期').first().fill('2030-05-01 23:59:59')
  await page.keyboard.press('Enter')
  await button(page, '平台补').click()
  await button(page.locator('.el-popconfirm'), '确定').click()
  await outwaitClickGuard(page)
  await button(page, '下一步，选择商品').click()
  await button(page, '保存配置').click()
  // Goods are required as well: without a chosen dish the save stops here.
  await expect(notice(page, '请选择商品')).toBeVisible()
  await button(page, '选择商品').click()
  const drawer = page.getByRole('dialog', { name: '选择商品' })
  await drawer.getByRole('row').nth(1).locator('.el-checkbox').click()
  await button(drawer, '确定').click()
  // The preset's discount of 8 is handed down to the chosen dish.
  await expect(field(page, '折扣').last()).toHaveValue('8.00')
  // An offer of another kind starts anew for the chosen goods.
  await outwaitClickGuard(page)
  await button(page, '上一步').click()
  await page.getByText('立减', { exact: true }).first().click()
  await field(page, '立减金额').first().fill('1')
  await outwaitClickGuard(page)
  await button(page, '下一步，选择商品').click()
  // The dish had 8.00 as a discount. Under the new kind it takes the 1 from the first step, since
  // 8 would now mean 8 yuan off.
  await expect(field(page, '立减金额').last()).toHaveValue('1.00')
  const body = await bodyOf(page, 'goodsActivity', '保存配置')
  expect(body).toMatchObject({ types: 3, discount: 1 })
  expect(body.list[0].discount).toBe(1)
  // The pattern catches both platform_subsidy and agent_subsidy_max. It looks at the names of the
  // fields, so a subsidy sent as null or 0 would fail too.
  expect(Object.keys(body).filter((name) => /_subsidy/.test(name))).toEqual([])
})
