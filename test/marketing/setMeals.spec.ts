/*
 * Drives the set-meal list, its editor and its sync drawer in a browser, plus the list of
 * promotion bills, against a demo back end whose records the tests can read and change. The
 * pattern is to open a page as the merchant, act through visible labels, then judge the request
 * body, the stored row or the page itself. A wait for a request has to be registered before the
 * step that sends it. Several tests change or look up the seeded meal 双人牛肉面套餐, so they depend on
 * that title being in the demo data.
 */
import type { Page } from '@playwright/test'
import { chooseOption, expect, test } from '../fixtures'
import { button } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'

const list = '/business/marketing/combo?mid=1'
const edit = (page: Page, title: string) => button(page.getByRole('row', { name: title }), '编辑').click()
const syncDrawer = (page: Page) => page.getByRole('dialog', { name: '同步套餐' })

async function chooseCategory(page: Page, ...path: string[]) {
  // The :visible filter leaves out hidden elements of the same class, because click() refuses a
  // locator that matches more than one.
  await syncDrawer(page).locator('.sync-category:visible').click()
  // The names go from the outermost level to the innermost. Each click waits for its item to
  // appear, so a submenu that opens late needs no wait of its own.
  for (const name of path) await page.getByRole('menuitem', { name }).click()
}
async function sync(page: Page) {
  // This is left without await on purpose: awaiting here would block before the click, and
  // registering after the click could miss the request.
  const sent = page.waitForRequest('**/saveGoodsToOther')
  await button(syncDrawer(page), '同步').click()
  // What comes back is the body that was sent, not the answer, so a caller learns nothing here
  // about whether the sync was accepted.
  return (await sent).postDataJSON()
}

test('a group-buy is checked step by step and created once', async ({ open, demo }) => {
  const { goods, combos } = demo.platform.records
  const dish = goods.rows.find(({ merchant_id, is_type }) => merchant_id === 1 && is_type === 2)!
  const page = await open(list, { as: 'merchant' })
  await button(page, '添加套餐').click()
  const editor = page.getByRole('dialog', { name: '编辑套餐' })
  async function expectRefusal(text: string) {
    await button(editor, '保存').click()
    await expect(page.getByText(text)).toBeVisible()
  }
  await expectRefusal('请输入正确的折扣（0~9.99）')
  await expect(editor.getByRole('tab', { name: '补贴设置' })).toBeHidden()
  await editor.getByLabel('团购活动名称').fill('冬日暖胃餐')
  await editor.getByRole('textbox', { name: '每份' }).fill('8')
  await editor.getByLabel('最大人数').fill('2')
  await editor.getByPlaceholder('开始日期').fill('2030-05-01 00:00:00')
  await editor.getByPlaceholder('结束日期').fill('2030-05-09 23:59:59')
  // fill() leaves the focus in the end date, so Enter goes to that field.
  await page.keyboard.press('Enter')
  await expectRefusal('请填写第1分组名称')

  await editor.getByPlaceholder('请输入分组名称').fill('主食')
  await button(editor, '添加商品').click()
  const picker = page.getByRole('dialog', { name: '选择商品' })
  await picker.getByRole('row', { name: dish.title }).getByRole('button', { name: '选择' }).click()
  await picker.getByRole('button', { name: /^确[认定]/ }).click()
  // The chosen dish has several specifications, so picking the product alone isn't enough to save.
  await expectRefusal('第1分组中多规格商品未选择规格')
  await button(editor, '选择规格').click()
  const specs = page.getByRole('dialog', { name: '选择规格' })
  await expect(specs.getByText('请选择商品规格')).toBeVisible()
  // all() takes the groups present at that moment without waiting, hence the visibility check
  // before it. Choosing the last label in each group is what makes the last entry of sku_list the
  // expected one below.
  for (const group of await specs.getByRole('radiogroup').all()) await group.locator('label').last().click()
  await button(specs, '确认').click()
  await expect(specs).toBeHidden()

  await editor.getByText('次卡', { exact: true }).click()
  await editor.getByLabel('使用次数').fill('3')
  // Each sale type keeps its own price. The 8 typed for 团购 isn't carried into 次卡, whose amount
  // starts empty and is refused, and it is back as 8.00 after the switch.
  await expect(editor.getByRole('textbox', { name: '金额' })).toHaveValue('')
  await expectRefusal('请输入金额')
  await editor.getByText('团购', { exact: true }).click()
  await expect(editor.getByRole('textbox', { name: '每份' })).toHaveValue('8.00')

  await expectOneAction(demo, button(editor, '保存'), ['merchant/createActivitySetMeal'], 'slow')
  await expect(editor).toBeHidden()
  // toMatchObject ignores fields that aren't named, but arrays must agree in length, so this also
  // proves that there is one group with one product in it.
  expect(combos.rows.at(-1)).toMatchObject({
    set_meal_title: '冬日暖胃餐',
    max_number: 1,
    order_limit_types: 1,
    set_meal: [{ is_select: 2, goods_list: [{ goods_id: dish.id, sku_id: dish.sku_list!.at(-1)!.id, num: 1 }] }],
  })
})

test("a running set meal keeps its time, and takes the outside platforms' ids", async ({ open, demo }) => {
  const page = await open(list, { as: 'merchant' })
  await edit(page, '双人牛肉面套餐')
  await expect(page.getByRole('tabpanel').getByPlaceholder('结束日期')).toBeDisabled()

  await page.getByRole('button', { name: '同步至快手' }).click()
  await button(syncDrawer(page), '同步').click()
  await expect(page.getByText('请先选择品类')).toBeVisible()
  await chooseCategory(page, '美食', '小吃快餐', '双人餐')
  // biz_line must be absent from this body altogether; a null value would fail as well.
  expect(await sync(page)).not.toHaveProperty('biz_line')
  await expect(page.getByLabel('快手团购ID')).toHaveValue(/^KS/)

  await page.getByRole('button', { name: '同步至抖音' }).click()
  await chooseCategory(page, '美食', '中式正餐', '双人餐')
  await button(page, '下一步').click()
  // 下一步 and 同步 are clicked in quick succession, and without this pause the second click could be
  // taken for a double click.
  await outwaitClickGuard(page)
  await button(syncDrawer(page), '同步').click()
  await expect(page.getByText('请输入商品描述')).toBeVisible()
  await page.getByPlaceholder('请输入商品描述').fill('现煮现卖')
  await syncDrawer(page).getByText('平台配送').click()
  await syncDrawer(page).getByText('启用限购').click()
  await chooseOption(syncDrawer(page), '选择结算方式', '分店结算')
  const { product_attrs, sku_attrs } = await sync(page)
  // Both lists hold key and value pairs, so they are merged into one object for the comparison.
  // Should a key occur in both, the one from sku_attrs wins because it is spread last.
  const values = Object.fromEntries([...product_attrs, ...sku_attrs].map(({ key, value }) => [key, value]))
  // Every value is a string, even the boolean and the purchase limit, which is JSON inside a
  // string. The limit of 1 was not typed by the test: it comes with switching 启用限购 on.
  expect(values).toMatchObject({
    Description: '现煮现卖',
    delivery_method: '1,7',
    rec_person_num: '2',
    settle_type: '2',
    limit_rule: '{"is_limit":true,"total_buy_num":1}',
    is_holiday_priced: 'false',
  })

  await expect(syncDrawer(page)).toBeHidden()
  await button(page, '保存').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  // The row is found by the id from the first sync, so this shows that one record ends up with the
  // ids of both platforms.
  expect(demo.platform.records.combos.rows.find((one) => one.ks_id)!.tt_id).toMatch(/^DY/)
})

test('a category without a template is sent at once, and may be refused', async ({ open }) => {
  const page = await open(list, { as: 'merchant' })
  await edit(page, '双人牛肉面套餐')
  await page.getByRole('button', { name: '同步至抖音' }).click()
  await chooseCategory(page, '休闲娱乐', '生活美容', '医疗美容')
  await button(page, '下一步').click()
  await expect(page.getByText('同步失败')).toBeVisible()
  // After a refusal the step button must still be there, so that the merchant can choose another
  // category and try again.
  await expect(button(page, '下一步')).toBeVisible()
})

test("today's promotion bills are asked for in whole seconds, a page at a time", async ({ open, page }) => {
  // The request goes out while the page loads, so the wait is put on the page fixture before
  // open() is called.
  const asked = page.waitForRequest('**/promotionMerchantLogFilter?*')
  await open('/business/promotion/logList?today=true&mid=1', { as: 'merchant' })
  const query = new URL((await asked).url()).searchParams
  // A day from 00:00:00 to 23:59:59 spans 24 × 3600 − 1 = 86399 seconds. Times in milliseconds
  // would give a difference a thousand times as large.
  expect(Number(query.get('end_at')) - Number(query.get('start_at'))).toBe(86399)
  // The today flag in the address is turned into the two times and must not be passed on; get()
  // gives null for a parameter that is absent.
  expect([query.get('is_all'), query.get('limit'), query.get('today')]).toEqual(['1', '10', null])
  await expect(page.getByRole('columnheader', { name: '用户信息' })).toBeVisible()
  // toBeHidden() also passes while nothing has been drawn, so the visible column is checked first.
  await expect(page.getByRole('columnheader', { name: '商户信息' })).toBeHidden()
})

test('a set meal that another window took off sale stays off', async ({ open, demo }) => {
  const { combos } = demo.platform.records
  const { id } = combos.rows.find(({ set_meal_title }) => set_meal_title === '双人牛肉面套餐')!
  const page = await open(list, { as: 'merchant' })
  await edit(page, '双人牛肉面套餐')
  await page.getByLabel('团购活动名称').fill('改个名字')
  // The editor has already read the old status by now. Saving must send the new name without
  // writing that outdated status back.
  combos.get(id).status = 3
  await button(page, '保存').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(combos.get(id)).toMatchObject({ set_meal_title: '改个名字', status: 3 })
})
