/*
 * Works the goods editor as merchant and as admin, and checks both what a form sends and what the
 * platform then holds. Most tests open an edit or add page as the shop's owner, change fields, and
 * pass through submit, which returns the request body; the records in demo.platform show what was
 * stored. Detail texts get special care, because unsaved ones outlive a reload or a closed window
 * and must come back in the right place. Going through goTo keeps the app running, whereas a
 * reload or about:blank starts it afresh, and several tests depend on that difference.
 */
import type { Page } from '@playwright/test'
import type { Goods } from '../../src/api/MerchantApi'
import { outsideHost } from '../../demo/outside/outsideHost'
import { sampleMenus } from '../../demo/outside/sampleMenus'
import { chooseOption, expect, goTo, selectBox, test } from '../fixtures'
import { button, drawer, field, notice } from '../page'
import { outwaitClickGuard } from '../twoClicks'

/**
 * The shop in mid has to fit the account: the tests that pass shop 3 sign in as owner(3) or as
 * admin.
 */
const editPage = (id: number, shop = 1) => `/business/goods/list/edit/${id}?mid=${shop}`
const addPage = '/business/goods/list/add?mid=1'
/**
 * The shop's number goes into the saved state that open lays into storage. Without "as const" the
 * account would be typed as any string, and open would not accept it.
 */
const owner = (merchantId = 1) => ({ as: 'merchant' as const, saved: { merchant: { merchantId } } })

/** The editor's text has a paragraph once it is ready: what is typed earlier is lost. */
const detailText = (page: Page) => page.frameLocator('.tox-edit-area iframe').locator('body:has(p)')

/** Submits, and gives the record that was sent. */
async function submit(page: Page) {
  // Waiting begins before the click, or a quick answer could slip by. As it resolves with the
  // answer, the platform has dealt with the request by the time a test looks into its records;
  // what is returned is still the body that was sent.
  const sent = page.waitForResponse(/updateGoodsDetails/)
  await button(page, '提交').click()
  return (await sent).request().postDataJSON() as Goods
}

test('a new goods is checked, saved once, and the next one starts empty', async ({ open, demo }) => {
  const page = await open(addPage, owner())
  // An untouched form is submitted first, to see that the empty title is caught.
  await button(page, '提交').click()
  await expect(page.getByRole('tabpanel').getByText('商品标题不能为空')).toBeVisible()

  await page.getByLabel('商品名称').fill('酸汤肥牛面')
  await chooseOption(page, '商品分类', demo.platform.records.goodsTypes.get(1).title)
  await field(page, '价格').fill('26.5')
  await page.getByRole('tab', { name: '商品详情' }).click()
  await expect(button(page, '下一步')).toBeHidden()
  await detailText(page).pressSequentially('酸爽开胃')
  // The preview is a frame with another inside: the title is in the outer one, the detail text in
  // the inner one.
  const preview = page.frameLocator('iframe[title=手机预览]')
  await expect(preview.getByRole('heading', { name: '酸汤肥牛面' })).toBeVisible()
  await expect(preview.frameLocator('iframe').getByText('酸爽开胃')).toBeVisible()

  // Two clicks in quick succession must store one goods. The list of rows compared below has to
  // have exactly one entry.
  await button(page, '提交').dblclick()
  await expect(page).toHaveURL(/add=true/)
  // Waits until a single form is on the page, so that the check for an empty name can't meet two
  // fields at once.
  await expect(page.getByLabel('商品名称')).toHaveCount(1)
  await expect(page.getByLabel('商品名称')).toHaveValue('')
  expect(demo.platform.records.goods.rows.filter(({ title }) => title === '酸汤肥牛面')).toMatchObject([
    { merchant_id: 1, type_id: 1, price: 26.5, is_up: 2, content: '<p>酸爽开胃</p>' },
  ])
  await page.getByRole('tab', { name: '商品详情' }).click()
  // The toolbar shows that the new form's editor has loaded before its text is found empty.
  await expect(page.getByRole('toolbar').first()).toBeVisible()
  await expect(detailText(page)).toHaveText('')
})

test('an unsaved detail text comes back, but only in its own shop, and not once it was discarded', async ({ open }) => {
  const page = await open(addPage, owner())
  // The browser may ask whether to leave with unsaved input; accepting lets the navigation go on.
  page.on('dialog', (dialog) => void dialog.accept())
  // The addresses differ only behind the #, so going straight from one to the other would not load
  // the app again. The stop at about:blank forces that. Signing in again isn't needed, since the
  // saved state stays in storage.
  const openAnew = async (address: string) => {
    await page.goto('about:blank')
    await open(address)
  }
  const openDetails = () => page.getByRole('tab', { name: '商品详情' }).click()
  await openDetails()
  await detailText(page).click()
  await page.keyboard.type('unfinished')
  // Shop 2 must not see what was typed for shop 1; back on the first address the text is there
  // again.
  await openAnew('/business/goods/list/add?mid=2')
  await openDetails()
  await expect(page.getByRole('toolbar').first()).toBeVisible()
  await expect(detailText(page)).toHaveText('')
  await openAnew(addPage)
  await openDetails()
  await expect(detailText(page)).toHaveText('unfinished')

  // Not awaited, because the navigation stays pending until the question about unsaved input is
  // answered two lines below.
  void goTo(page, '/dashboard')
  await outwaitClickGuard(page)
  await button(page, '不保存，离开').click()
  await expect(page).toHaveURL(/dashboard/)
  await goTo(page, addPage)
  await expect(page.getByLabel('商品名称')).toBeVisible()
  await openDetails()
  await expect(page.getByRole('toolbar').first()).toBeVisible()
  // Choosing to leave without saving has thrown the text away, so the same address now starts
  // empty.
  await expect(detailText(page)).toHaveText('')
})

test('a reloaded form says that an unsaved detail text lies there, which is saved once it was shown', async ({
  open,
}) => {
  const page = await open(editPage(1), owner())
  page.on('dialog', (dialog) => void dialog.accept())
  await page.getByRole('tab', { name: '商品详情' }).click()
  await detailText(page).click()
  await page.keyboard.type('typed')
  await page.reload()
  // After the reload the form shows the stored goods, and the text left behind is just announced.
  const left = notice(page, '输入的内容还没有提交')
  await expect(left).toBeVisible()
  await page.getByLabel('商品名称').fill('红烧牛肉面')
  // Until it has been looked at, the left text stays out of a submission: the new title is saved,
  // "typed" is not.
  expect((await submit(page)).form.content).not.toContain('typed')

  await goTo(page, '/dashboard')
  await goTo(page, editPage(1))
  // The notice has survived both the save and the way out and back. Showing the text puts it into
  // the form, and from then on it is submitted like other input.
  await button(left, '查看').click()
  await expect(detailText(page)).toContainText('typed')
  await expect(left).toBeHidden()
  expect((await submit(page)).form.content).toContain('typed')
  await goTo(page, '/dashboard')
  await goTo(page, editPage(1))
  await expect(page.getByLabel('商品名称')).toHaveValue('红烧牛肉面')
  await expect(left).toBeHidden()
})

test('a detail text that was only looked at leaves nothing behind', async ({ open, demo }) => {
  const dishes = demo.platform.records.goods
  // An empty text and two paragraphs without a line break between them are contents the editor may
  // hand back in slightly different form. Such a difference must not pass for something the user
  // typed.
  Object.assign(dishes.get(1), { content: '' })
  Object.assign(dishes.get(2), { content: '<p>酸爽</p><p>开胃</p>' })
  const page = await open(editPage(1), owner())
  for (const id of [1, 2]) {
    await goTo(page, editPage(id))
    await page.getByRole('tab', { name: '商品详情' }).click()
    await expect(detailText(page)).toBeVisible()
    await submit(page)
    // The save has to be through before the page is left and opened again.
    await expect(notice(page, '保存成功')).toBeVisible()
    await goTo(page, '/dashboard')
    await goTo(page, editPage(id))
    // The title is awaited first: on a form that hasn't loaded yet, the notice would be absent
    // anyway.
    await expect(page.getByLabel('商品名称')).toHaveValue(dishes.get(id).title)
    await expect(notice(page, '输入的内容还没有提交')).toBeHidden()
  }
})

test('each new dish has its own detail text; one left by a closed window is offered to the next that is begun', async ({
  open,
  context,
}) => {
  const listPage = '/business/goods/list/allGoods?mid=1'
  const beginDish = async (page: Page) => {
    await button(page, '添加商品').click()
    await expect(drawer(page, '添加商品').getByLabel('商品名称')).toBeVisible()
  }
  const openDetails = async (page: Page) => {
    await drawer(page, '添加商品').getByRole('tab', { name: '商品详情' }).click()
    await expect(page.getByRole('toolbar').first()).toBeVisible()
  }
  // Both windows belong to one context and so share storage, which is how a text typed in one can
  // reach the other. The second is a new page, so that it can be closed during the test.
  const other = await open(listPage, owner())
  const page = await open(addPage, { ...owner(), page: await context.newPage() })
  await page.getByRole('tab', { name: '商品详情' }).click()
  await detailText(page).pressSequentially('只属于第一个')
  await goTo(page, listPage)
  await beginDish(page)
  await openDetails(page)
  // The text typed on the add page belongs to that dish, so a dish begun in the same window starts
  // with an empty one.
  await expect(detailText(page)).toHaveText('')

  // The order matters: this dish is begun while the first window is still open, and closing that
  // window afterwards must not push its text into a dish already under way.
  await beginDish(other)
  await page.close()
  await openDetails(other)
  await expect(detailText(other)).toHaveText('')
  await other.keyboard.press('Escape')
  await expect(drawer(other, '添加商品')).toBeHidden()
  // Begun after the window was closed, this is the first dish to which the left text may be
  // offered.
  await beginDish(other)
  await expect(notice(other, '输入的内容还没有提交')).toBeVisible()
  await openDetails(other)
  await expect(detailText(other)).toHaveText('只属于第一个')
})

test('typed combinations survive a new value; a duplicate value is emptied and not saved', async ({ open }) => {
  const page = await open(editPage(1), owner())
  // A locator looks anew on each use, so nth(2) below finds the row that the added value brings.
  const prices = page.locator('.sku-table').getByLabel('价格')
  await prices.first().fill('19')
  await page.locator('.spec-card').getByRole('button', { name: '属性', exact: true }).click()
  await prices.nth(2).fill('30')
  const value = page.getByLabel('规格值').nth(2)
  await value.fill('大份')
  // The duplicate is noticed on leaving the field. It is emptied then, which is why the submission
  // below complains of an incomplete value.
  await value.blur()
  await expect(page.getByText('大份属性已存在，不允许重复')).toBeVisible()
  await button(page, '提交').click()
  await expect(page.getByText('请完善规格值内容')).toBeVisible()

  await value.fill('超大份')
  const batchPrice = page.locator('.batch-bar').getByLabel('价格')
  await batchPrice.fill('9')
  // A price typed into the batch bar but not applied holds up the submission, so that it isn't
  // lost unnoticed. Clearing the field lifts that.
  await button(page, '提交').click()
  await expect(notice(page, '请点击“批量设置”')).toBeVisible()
  await batchPrice.clear()
  const { form, sku_list, attr_list, level_list } = await submit(page)
  // 19 and 30 were typed and 23 is the row nobody touched; renaming the third value has not cost
  // its row the price.
  expect(sku_list.map(({ price }) => price)).toEqual([19, 23, 30])
  // With one specification, each row carries the id of one value, in the order of the values.
  expect(sku_list.map(({ ids }) => ids)).toEqual(attr_list[0]!.values.map(({ id }) => [id]))
  // The goods itself goes out with 19, which is both the first and the lowest of the three row
  // prices.
  expect(form).toMatchObject({ id: 1, price: 19, raw_material_list: ['牛腩', '手擀面', '香菜'] })
  expect(level_list).toMatchObject([{ goods_id: 1, discount: 9.5 }])
})

test('a library entry fills a specification, and the batch bar its rows', async ({ open }) => {
  const page = await open(addPage, owner())
  await page.getByLabel('商品名称').fill('阳春面')
  await page.getByText('多规格', { exact: true }).click()
  await page.getByPlaceholder('请输入如：份量、尺寸').fill('面')
  await page.getByRole('option', { name: '面的份量' }).click()
  await expect(page.getByRole('columnheader', { name: '份量', exact: true })).toBeVisible()
  // The third decimal is cut off, not rounded: 9.999 becomes 9.99, where rounding would give
  // 10.00.
  await page.locator('.batch-bar').getByLabel('价格').fill('9.999')
  await button(page, '批量设置').click()
  // Emptied after use, since a value still standing in the batch bar would hold up the submission.
  await page.locator('.batch-bar').getByLabel('价格').clear()
  await page.getByRole('tab', { name: '商品详情' }).click()
  await expect(page.frameLocator('iframe[title=手机预览]').getByText('￥9.99')).toBeVisible()
  expect((await submit(page)).sku_list).toMatchObject([{ price: '9.99', limit: 2 }, { price: '9.99' }])
})

test('a supply merchant only asks for prices; the platform sets them', async ({ open, demo, browser }) => {
  const { goods, goodsApplies } = demo.platform.records
  const page = await open(editPage(22, 3), owner(3))
  await button(page, '申请修改').click()
  await field(page, '平台售价').fill('12')
  await field(page, '供应价').fill('9')
  // The supplier's request lacks is_auth, so the stored price stays at 11.5 and the wanted 12 goes
  // into a new application.
  expect(await submit(page)).not.toHaveProperty('is_auth')
  expect(goods.get(22).price).toBe(11.5)
  expect(goodsApplies.rows.at(-1)).toMatchObject({ goods_id: 22, price: 12, status: 1 })

  // A context of its own keeps the admin's saved state apart from the supplier's.
  const platform = await open(editPage(23, 3), { as: 'admin', page: await (await browser.newContext()).newPage() })
  await field(platform, '平台售价').fill('16')
  // With is_auth the same form takes effect at once: the goods costs 16 as soon as the answer is
  // in.
  expect(await submit(platform)).toMatchObject({ is_auth: 1 })
  expect(goods.get(23).price).toBe(16)
})

test("a supplier's new dish isn't sold before its price is approved", async ({ open, demo }) => {
  const page = await open('/business/goods/list/add?mid=3', owner(3))
  await page.getByLabel('商品名称').fill('凉茶')
  await page.getByRole('switch', { name: '商品状态' }).press('Space')
  await button(page, '申请修改').click()
  await field(page, '平台售价').fill('6')
  // The switch was pressed, yet is_up goes out as 2, the value a new goods also had in the first
  // test, where nobody touched the switch. The price travels separately in item.
  expect((await submit(page)).form).toMatchObject({ is_up: 2, item: { status: 1, price: 6 } })
  await expect(notice(page, '价格审核通过后才能上架')).toBeVisible()

  await goTo(page, '/business/goods/list/allGoods?mid=3')
  const dish = page.getByRole('row').filter({ hasText: '凉茶' })
  await dish.getByRole('switch', { name: '是否上架' }).press('Space')
  await expect(notice(page, '价格审核通过后才能上架')).toBeVisible()
  await expect(dish.getByRole('switch', { name: '是否上架' })).not.toBeChecked()
  // Writing the price into the record plays the approval. The same key press then works without
  // the list being reloaded.
  demo.platform.records.goods.rows.at(-1)!.price = 6
  await dish.getByRole('switch', { name: '是否上架' }).press('Space')
  await expect(dish.getByRole('switch', { name: '是否上架' })).toBeChecked()
})

test('a dish that was saved with one price gets its sizes back', async ({ open, demo }) => {
  const page = await open(editPage(1), owner())
  const choose = (mode: string) => page.getByText(mode, { exact: true }).click()
  // Copied before the first submission, since that one empties the goods' rows on the platform.
  const before = demo.platform.records.goods.get(1).sku_list!.map(({ price }) => price)
  await choose('单规格')
  expect((await submit(page)).sku_list).toEqual([])
  await choose('多规格')
  // The submission before held no rows at all, so the prices must have been kept by the form while
  // it stood on 单规格.
  expect((await submit(page)).sku_list.map(({ price }) => price)).toEqual(before)
})

test('what is typed while a dish is being saved is still there after a look at the list', async ({ open, demo }) => {
  const page = await open(editPage(1), owner())
  const name = page.getByLabel('商品名称')
  await name.fill('红烧面')
  // The delay holds back the answer long enough to type and leave in the meantime.
  demo.platform.troubles.push({ path: 'merchant/updateGoodsDetails', times: 1, delay: 1200 })
  const asked = page.waitForRequest(/updateGoodsDetails/)
  const saved = submit(page)
  // The request is out at this point, so its body has the first name and the second is typed
  // during the save.
  await asked
  await name.fill('招牌红烧面')
  await goTo(page, '/business/goods/list/allGoods?mid=1')
  expect((await saved).form.title).toBe('红烧面')
  await expect(notice(page, '保存成功')).toBeVisible()
  await goTo(page, editPage(1))
  // The finished save must not take the later input for stored: the request held 红烧面, the form
  // still offers 招牌红烧面.
  await expect(name).toHaveValue('招牌红烧面')
})

test('what was typed before a session ended is laid over the goods as it is by then', async ({ open, demo }) => {
  const page = await open(editPage(7), { as: 'admin' })
  await page.getByLabel('商品名称').fill('招牌面')
  // This answer ends the session in the middle of a submission, and the page goes to the login.
  demo.platform.troubles.push({ path: 'merchant/updateGoodsDetails', times: 1, code: 50008, msg: '登录已过期' })
  await button(page, '提交').click()
  await expect(page).toHaveURL(/login/)
  // The stock changes while nobody is signed in. Afterwards the title has to come from the input
  // and the stock from the platform, so a whole form put back as it was would not do.
  demo.platform.records.goods.get(7).inventory = 3
  await page.getByPlaceholder('请输入用户名').fill('admin')
  await page.getByPlaceholder('请输入密码').fill('lumaro')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('商品名称')).toHaveValue('招牌面')
  expect((await submit(page)).form).toMatchObject({ title: '招牌面', inventory: 3 })
})

test('a goods in an activity is locked until it is withdrawn', async ({ open, demo }) => {
  // Puts goods 1 into an activity by redirecting an existing entry, before the editor reads it.
  Object.assign(demo.platform.records.bargainPrices.rows[0]!, { goods_id: 1, merchant_id: 1 })
  const page = await open(editPage(1), owner())
  const price = page.locator('.sku-table').getByLabel('价格').first()
  await expect(price).toBeDisabled()
  await expect(button(page, '规格')).toBeHidden()
  await expect(page.getByRole('button', { name: '导入淘宝闪购商品' })).toBeDisabled()
  // It runs out all the same, one size or all of them.
  await page.locator('.sku-table').getByLabel('库存').first().fill('0')
  // Setting the stock to 0 also turns that row's limit to 1, while the other row keeps its 2.
  expect((await submit(page)).sku_list).toMatchObject([{ inventory: 0, limit: 1 }, { limit: 2 }])
  const batchBar = page.locator('.batch-bar')
  await expect(batchBar.getByLabel('价格')).toBeDisabled()
  await field(batchBar, '库存').fill('0')
  await button(batchBar, '批量设置').click()
  // Through the batch bar both sizes run out together, although its price field is locked.
  expect((await submit(page)).sku_list).toMatchObject(Array(2).fill({ inventory: 0, limit: 1 }))
  await button(page, '撤销').click()
  await button(page, '确定').click()
  await expect(price).toBeEnabled()
  await expect(page.getByText('该商品正在参与商品活动')).toBeHidden()
})

test("the platform's limits bind a merchant field by field", async ({ open, page }) => {
  const item = { is_forbid_alter_goods: 1, is_forbid_alter_goods_items: ['box_fee'] }
  // Set up before open, so the page gets these limits when it first asks for them.
  await page.route(/config\/merchantPermission/, (route) => route.fulfill({ json: { code: 20000, data: { item } } }))
  await open(editPage(7), owner())
  await expect(page.getByText('平台已限制商品部分内容修改权限')).toBeVisible()
  // box_fee is the one field listed, yet the price and 推荐理由 are closed too, while the fields in
  // the next line stay open.
  for (const name of ['餐盒费', '价格', '推荐理由']) await expect(field(page, name)).toBeDisabled()
  for (const name of ['单位', '条形码', '附加信息']) await expect(field(page, name)).toBeEnabled()
})

test('unbinding a library group keeps what was typed, and is stored at once', async ({ open, demo }) => {
  const page = await open(editPage(6), owner())
  const title = page.getByLabel('商品名称')
  const stored = await title.inputValue()
  await title.fill('凉拌牛腱')
  await button(page, '解绑').click()
  await button(page, '确定').click()
  await expect(button(page, '解绑')).toBeHidden()
  await expect(title).toHaveValue('凉拌牛腱')
  // No submission has happened, so the empty list shows that unbinding was stored by itself,
  // without the typed title.
  expect(demo.platform.records.goods.get(6).libraries).toEqual([])
  // With the stored title back in place nothing is left unsaved. If the unbinding counted as a
  // change, the navigation below would wait for an answer to the question about unsaved input.
  await title.fill(stored)
  // Nobody is asked about unsaved input.
  expect(await goTo(page, '/business/index?mid=2')).toBe('/business/index')
})

test('raw materials are found by name, and imported ones are kept', async ({ open, demo }) => {
  demo.platform.records.goods.get(7).raw_material_list = ['鸡蛋', '秘制卤汁']
  const page = await open(editPage(7), owner())
  await page.locator('.el-cascader__search-input').fill('溏心')
  await page.locator('.el-cascader__suggestion-item', { hasText: '溏心蛋' }).click()
  // The picked 溏心蛋 is placed ahead of 秘制卤汁, and both materials that were there before remain.
  expect((await submit(page)).form.raw_material_list).toEqual(['鸡蛋', '溏心蛋', '秘制卤汁'])
})

test('a copy by id becomes a new goods; an unreadable paste changes nothing', async ({ open, demo }) => {
  const { goods } = demo.platform.records
  // Two different discounts make it possible to tell later whose level went out: 5 belongs to the
  // open goods, 8 to the copied one.
  for (const [id, discount] of [
    [7, 5],
    [10, 8],
  ] as const)
    goods.get(id).level_list = [{ ...goods.get(1).level_list![0]!, goods_id: id, discount }]
  const page = await open(editPage(7), owner())
  await page.getByRole('button', { name: '导入淘宝闪购商品' }).click()
  // Cut-off JSON is refused with a message, and the dialog stays open for the second way of
  // importing.
  await page.getByLabel('商品数据').fill('{"name":')
  await button(page, '确 定').click()
  await expect(page.getByText('请输入正确的数据内容')).toBeVisible()
  await page.getByRole('tab', { name: '导入平台商品' }).click()
  await page.getByLabel('商品ID').fill('10')
  await button(page, '确 定').click()
  await expect(page.getByLabel('商品名称')).toHaveValue('桂花乌龙奶茶')
  const { form, sku_list, level_list } = await submit(page)
  // Without an id the platform sees a new goods. The category isn't taken over either, while both
  // sizes are.
  expect([form.id, form.type_id, sku_list.length]).toEqual([undefined, undefined, 2])
  // The level comes from goods 10, as the 8 shows, and is detached from it by goods_id 0.
  expect(level_list).toMatchObject([{ goods_id: 0, discount: 8 }])
  expect(goods.get(7).title).toBe('溏心卤蛋')
})

test('a pasted item replaces the open goods, and an emptied fee is stored', async ({ open, demo }) => {
  const page = await open(editPage(7), owner())
  await page.getByRole('button', { name: '导入淘宝闪购商品' }).click()
  await page.getByLabel('商品数据').fill(sampleMenus(outsideHost(demo.origin)).pastes['ele-item-detail']!)
  await button(page, '确 定').click()
  await field(page, '餐盒费').fill('2')
  await submit(page)
  // Unlike the copy by id, a pasted item is stored under the goods that was open, number 7.
  expect(demo.platform.records.goods.get(7)).toMatchObject({ title: '番茄牛腩面', is_type: 2, box_fee: 2 })
  await page.reload()
  await field(page, '餐盒费').clear()
  await submit(page)
  // An emptied field has to arrive as 0. Were it left out of the request, the stored 2 could
  // remain.
  expect(demo.platform.records.goods.get(7).box_fee).toBe(0)
})

test('the main picture is processed; a refused upload says so and the drawer stays', async ({ open, demo }) => {
  // Laid into the saved state, so the picture settings are there when the drawer opens.
  const crawlerZip = { watermark: 'assets/ui/top1.png', w: 800, h: 800, q: 80 }
  const page = await open(editPage(7), { as: 'merchant', saved: { merchant: { merchantId: 1, crawlerZip } } })
  await page.getByRole('button', { name: '图片处理' }).click()
  // Uploads outside /sys get a page of HTML in place of a proper answer; fallback lets the
  // remaining requests go their usual way.
  await page.route(
    (url) => !url.pathname.startsWith('/sys'),
    (route) => (route.request().method() === 'POST' ? route.fulfill({ body: '<html></html>' }) : route.fallback()),
  )
  await button(page, '确 定').click()
  await expect(page.getByText('图片处理失败')).toBeVisible()
  // With the route gone the same drawer can be used again, so the failed attempt has not used it
  // up.
  await page.unrouteAll()
  await page.getByLabel('宽').fill('900')
  await button(page, '确 定').click()
  await expect(page.getByRole('dialog', { name: '商品操作' })).toBeHidden()
  // The goods isn't saved here, so the record still has the old picture and serves for comparison.
  await expect(page.getByLabel('商品主图')).not.toHaveValue(demo.platform.records.goods.get(7).thumb)
})

test("Kuaishou's product id is stored only with the goods", async ({ open, demo }) => {
  const page = await open(editPage(7), owner())
  await page.getByRole('button', { name: '同步至快手' }).click()
  await page.getByPlaceholder('请选择品类').click()
  await page.getByRole('menuitem').and(page.locator('.el-cascader-node:visible')).first().click()
  await page.getByText('小吃快餐').click()
  await page.getByText('单人餐').click()
  await button(page, '同步').click()
  await expect(page.getByText('同步成功，记得保存商品哦')).toBeVisible()
  // The sync has succeeded, but the product id is just in the form until the goods is submitted.
  expect(demo.platform.records.goods.get(7).ks_id).toBeUndefined()
  expect((await submit(page)).form.ks_id).toMatch(/^KS/)
})

test('a category beyond the first hundred has its name, and stays on offer after another was picked', async ({
  open,
  demo,
}) => {
  const { goods, goodsTypes } = demo.platform.records
  // A hundred further categories push the last one beyond a first page of that size. It is read
  // back from the rows because its id is needed for the goods.
  for (let more = 1; more <= 100; more++) goodsTypes.add({ ...goodsTypes.get(1), id: 0, title: `分类${more}` })
  const last = goodsTypes.rows.at(-1)!
  goods.get(1).type_id = last.id
  const page = await open(editPage(1), owner())
  await expect(selectBox(page, '商品分类')).toHaveText(last.title)
  await chooseOption(page, '商品分类', goodsTypes.get(1).title)
  // Picked again after another was chosen: it must still be on offer although the form no longer
  // holds it.
  await chooseOption(page, '商品分类', last.title)
  expect((await submit(page)).form.type_id).toBe(last.id)
})

test('levels are added once, and unread discounts are never overwritten', async ({ open, page }) => {
  // Fails the first request for the levels and lets the next one through, so 重新加载 works.
  await page.route(/fetchGoodsLevelList/, (route) => route.fulfill({ json: { code: 50000, msg: '系统繁忙' } }), {
    times: 1,
  })
  await open(editPage(1), owner())
  await button(page, '提交').click()
  // Submitting is refused while the discounts are unread, since the form could not tell which ones
  // it would replace.
  await expect(page.getByText('请重新加载后再提交')).toBeVisible()
  await button(page, '重新加载').click()
  await button(page, '添加等级').click()
  await button(page, '选择').first().click()
  await button(page, '确 定').click()
  // The added level gives a single entry with 9.5, the discount this goods already has in the test
  // of combinations, so a level that is there isn't doubled or reset.
  expect((await submit(page)).level_list).toMatchObject([{ level_id: 5, discount: 9.5 }])
})
