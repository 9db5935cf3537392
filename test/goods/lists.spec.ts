/*
 * Exercises the goods list, categories, specification library, price review and picture optimising
 * screens as a merchant or as the platform's admin. Tests act through the page and then read
 * demo.platform.records, whose rows are live: an object fetched before an action shows the stored
 * result afterwards, and changing it plays the part of somebody else editing meanwhile. Refusals,
 * delays and lost answers come from platform.troubles or page.route and have to be in place before
 * the request they are meant for. Tests that repeat a click on purpose wait out the click guard in
 * between.
 */
import type { Locator, Page, Route } from '@playwright/test'
import { chooseOption, expect, goTo, test } from '../fixtures'
import { button, confirm, drawer, field, notice } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

const atShop = { as: 'merchant', saved: { merchant: { merchantId: 1 } } } as const
/**
 * The shop in the address decides whose goods are listed: 1 is the main store, 3 the supply
 * merchant and 4 a branch.
 */
const goodsList = (shop = 1) => `/business/goods/list/allGoods?mid=${shop}`
const categories = '/business/goods/types/list?mid=1'
const priceReview = '/takeout/goods/priceReview'

const rowOf = (page: Page, title: string) => page.getByRole('row').filter({ hasText: title })
/**
 * The click goes to the parent of the element that carries the checkbox role, as toggle does for
 * switches.
 */
const tick = (row: Locator) => row.getByRole('checkbox').locator('..').click()
const toggle = (control: Locator) => control.locator('..').click()

test.describe('goods list', () => {
  test('each view has its own preset', async ({ open }) => {
    const page = await open('/business/goods/list/downGoods?mid=1', atShop)
    // The expected row is awaited first, because a count of zero also holds for a list that has
    // not loaded yet.
    await expect(rowOf(page, '炭烤羊肉串')).toBeVisible()
    await expect(rowOf(page, '清炖牛腩面')).toHaveCount(0)
    await goTo(page, '/business/goods/list/upGoods?mid=1')
    await expect(rowOf(page, '清炖牛腩面')).toBeVisible()
    await expect(rowOf(page, '炭烤羊肉串')).toHaveCount(0)
  })

  test('a row is edited in place; what is refused is not shown as stored', async ({ demo, open }) => {
    const stored = demo.platform.records.goods.rows.find(
      ({ title, merchant_id }) => title === '炭烤羊肉串' && merchant_id === 1,
    )!
    const page = await open(goodsList(), atShop)
    await page.getByPlaceholder('商品分类').click()
    await page.getByRole('menuitem', { name: '夜宵筹备' }).click()
    await button(page, '查找').click()
    // The row is identified by a button inside it that carries the title, not by any text the row
    // happens to contain.
    const row = page.getByRole('row').filter({ has: button(page, '打开炭烤羊肉串') })

    demo.platform.troubles.push({ path: 'merchant/updateGoodsBase', code: 50000, times: 1 })
    await toggle(row.getByRole('switch'))
    await expect(notice(page, '错误')).toBeVisible()
    // After the refusal the switch must fall back to the stored state instead of keeping the
    // clicked one.
    await expect(row.getByRole('switch')).not.toBeChecked()

    await button(row, '沽清').click()
    await expect(notice(page, '该商品已沽清')).toBeVisible()
    await button(row, '置满').click()
    await expect(row).toContainText('10000')

    await button(row, '修改价格').click()
    // An emptied price is rejected; it must not be taken for 0 and stored.
    await field(row, '价格').fill('')
    await button(row, '确认').click()
    await expect(notice(page, '价格不可小于0哦~')).toBeVisible()
    await field(row, '价格').fill('6。5')
    await button(row, '确认').click()
    await expect(row).toContainText('￥6.50')
    // is_up is still 2, off sale, so neither the refused switch nor the later edits of stock and
    // price put the goods on sale.
    expect(stored).toMatchObject({ price: 6.5, inventory: 10000, is_up: 2 })
  })

  test('what is typed into rows outlives a reload, and each sends only its own changes', async ({ demo, open }) => {
    const { goods, bargainPrices } = demo.platform.records
    // While a goods is in an activity, its price is locked.
    for (const { item } of bargainPrices.rows) item.status = 3
    const [first, second] = goods.rows.filter(
      ({ merchant_id, is_type, is_up }) => merchant_id === 1 && is_type === 1 && is_up === 1,
    )
    const page = await open(goodsList(), atShop)
    const row = (title: string) => page.getByRole('row').filter({ has: button(page, `打开${title}`) })
    const [mine, neighbour] = [row(first!.title), row(second!.title)]
    // The neighbour's stock is typed first and left unsent, so that saving the other row would
    // reveal any mixing of the two.
    await button(neighbour, '修改库存').click()
    await field(neighbour, '库存').fill('77')
    await button(mine, '修改价格').click()
    // The keys typed next go to whatever has the focus, so the price field must have received it.
    await expect(field(mine, '价格')).toBeFocused()
    await page.keyboard.type('6.5')

    // The platform's value changes after the list was read. If the row sent all its fields on
    // saving, the old in-store price would overwrite this 5.
    first!.store_price = 5
    const keyword = field(page, '请输入商品名称')
    // A search without a match removes both rows from the page; clearing it loads them again, and
    // the typed values must still be there.
    await keyword.fill('别的商品')
    await keyword.press('Enter')
    await expect(mine).toHaveCount(0)
    await keyword.fill('')
    await keyword.press('Enter')
    await field(mine, '价格').press('Enter')
    // Enter saves and Escape discards, and both hand the focus back to the button that opened the
    // field, so keyboard users keep their place.
    await expect(button(mine, '修改价格')).toBeFocused()
    expect(first).toMatchObject({ price: 6.5, store_price: 5 })

    await expect(field(neighbour, '库存')).toHaveValue('77')
    await field(neighbour, '库存').press('Escape')
    await expect(button(neighbour, '修改库存')).toBeFocused()
    // One request in total: the neighbour's typed 77 was never sent, either along with the first
    // row or by Escape.
    expect(demo.platform.seen.filter(({ path }) => path === 'merchant/updateGoodsBase')).toHaveLength(1)
  })

  test('sold out stops the sale of unlimited stock, and what the editor locks is locked here too', async ({
    demo,
    open,
    page,
  }) => {
    const { goods, bargainPrices } = demo.platform.records
    const [dish, promoted] = goods.rows.filter(({ merchant_id, is_type }) => merchant_id === 1 && is_type === 1)
    // With limit 2 the stock is unlimited and the number 0 means nothing. Selling out must
    // therefore change limit to 1, as the inventory is 0 already.
    Object.assign(dish!, { inventory: 0, limit: 2 })
    promoted!.limit = 2
    // Pointing an existing activity at this goods locks its price, while its stock and box fee
    // stay editable.
    Object.assign(bargainPrices.rows[0]!, { goods_id: promoted!.id, merchant_id: 1 })
    const price = promoted!.price
    const row = ({ title }: { title: string }) => page.getByRole('row').filter({ has: button(page, `打开${title}`) })
    await open(goodsList(), atShop)
    demo.platform.troubles.push({ path: 'merchant/updateGoodsBase', code: 50000, times: 1 })
    await button(row(dish!), '沽清').click()
    await expect(notice(page, '错误')).toBeVisible()
    // The refused attempt leaves the stock unlimited; only the second click may change it.
    expect(dish).toMatchObject({ limit: 2 })
    await button(row(dish!), '沽清').click()
    await expect(notice(page, '操作成功')).toBeVisible()
    expect(dish).toMatchObject({ inventory: 0, limit: 1 })

    await button(row(promoted!), '置满').click()
    await expect(row(promoted!)).toContainText('10000')
    // Two rows are open at once from here on. One button opens all the editable fields of its row,
    // so the price and the index can both be filled later.
    await button(row(dish!), '修改推荐指数').click()
    await button(row(promoted!), '修改餐盒费').click()
    await expect(field(row(promoted!), '餐盒费')).toBeVisible()
    await expect(field(row(promoted!), '价格')).toHaveCount(0)
    await expect(field(row(promoted!), '库存')).toHaveValue('10000')
    await field(row(promoted!), '库存').fill('5')
    await field(row(promoted!), '库存').press('Enter')
    await expect(field(row(promoted!), '库存')).toHaveCount(0)
    // Typing a stock turns unlimited into counted, limit 1, and the locked price is the one read
    // at the start.
    expect(promoted).toMatchObject({ price, inventory: 5, limit: 1 })

    // An activity that begins while a row is open takes back what was typed into its price, and nothing else.
    const dishPrice = dish!.price
    await field(row(dish!), '价格').fill('1')
    await field(row(dish!), '推荐指数').fill('77')
    // The activity moves to the open row behind the page's back, after its price has been typed.
    bargainPrices.rows[0]!.goods_id = dish!.id
    // The first confirmation only discovers the lock: the price field goes, and the row stays open
    // with the index still typed. The second one saves.
    await button(row(dish!), '确认').click()
    await expect(field(row(dish!), '价格')).toHaveCount(0)
    await outwaitClickGuard(page)
    await button(row(dish!), '确认').click()
    await expect(field(row(dish!), '推荐指数')).toHaveCount(0)
    // The index 77 arrives, while the typed price of 1 was dropped and the old price remains.
    expect(dish).toMatchObject({ sort: 77, price: dishPrice })

    const item = { is_forbid_alter_goods: 1 }
    // The restriction is answered by a route and the page reloaded, so that it is read afresh. It
    // removes the edit buttons but leaves the sale switch usable.
    await page.route(/config\/merchantPermission/, (route) => route.fulfill({ json: { code: 20000, data: { item } } }))
    await page.reload()
    await expect(page.getByText('平台已限制商品修改权限')).toBeVisible()
    await expect(page.getByRole('button', { name: /^修改/ })).toHaveCount(0)
    await expect(row(dish!).getByRole('switch')).toBeEnabled()
  })

  test("the platform changes a supply merchant's price as authorised", async ({ demo, open }) => {
    const stored = demo.platform.records.goods.rows.find(({ title }) => title === '本地上海青')!
    const page = await open(goodsList(3), { as: 'admin' })
    const row = page.getByRole('row').filter({ has: button(page, '打开本地上海青') })
    await expect(button(row, '修改店内价')).toBeVisible()
    await expect(button(row, '修改价格')).toHaveCount(0)
    // The price has no button of its own for this shop, yet its field appears once the row is
    // opened through the in-store price.
    await button(row, '修改店内价').click()
    await field(row, '价格').fill('5.2')
    await button(row, '确认').click()
    await expect(row).toContainText('￥5.20')
    expect(stored.price).toBe(5.2)
  })

  // Three ways of not knowing the account: an answer held back for a minute, an HTTP error, and a
  // refusal by code. In each the page must assume the strict case.
  const unreadAccounts = { late: { delay: 60_000 }, failed: { status: 500 }, refused: { code: 40003 } }
  for (const [how, trouble] of Object.entries(unreadAccounts))
    test(`a supplier's dish isn't sold for 0 while the shop's account is ${how}`, async ({ demo, open }) => {
      const stored = demo.platform.records.goods.rows.find(({ title }) => title === '本地上海青')!
      Object.assign(stored, { price: 0, is_up: 2 })
      // Nine times covers repeated reads, so no later attempt gets the account through during the
      // test.
      demo.platform.troubles.push({ path: 'merchant/fetchMerchantAccount', times: 9, ...trouble })
      const page = await open(goodsList(3), { as: 'merchant', saved: { merchant: { merchantId: 3 } } })
      const row = rowOf(page, stored.title)
      await toggle(row.getByRole('switch'))
      await expect(notice(page, '价格审核通过后才能上架')).toBeVisible()
      await expect(row.getByRole('switch')).not.toBeChecked()

      await tick(row)
      // The batch form is a second way to put goods on sale. It must refuse for the same reason,
      // naming the goods concerned.
      await button(page, '批量设置').click()
      const settings = drawer(page, '批量设置')
      await settings.getByRole('checkbox', { name: '商品状态' }).locator('..').click()
      await button(settings, '确认').click()
      await expect(notice(page, `“${stored.title}”价格审核通过后才能上架`)).toBeVisible()
      await button(settings, '取消').click()

      await button(row, '编辑').click()
      await expect(field(drawer(page, '编辑商品'), '供应价')).toBeVisible()
      // Neither the switch nor the batch form reached the record: it is still off sale.
      expect(stored.is_up).toBe(2)
    })

  test('a batch sets only the fields that were touched', async ({ demo, open }) => {
    const stored = demo.platform.records.goods.get(1)
    // The goods starts off sale, so a batch that also sent its untouched status field could be
    // noticed in the record.
    stored.is_up = 2
    const page = await open(goodsList(), atShop)
    await tick(rowOf(page, stored.title))
    await button(page, '批量设置').click()
    const settings = drawer(page, '批量设置')
    // Confirming with nothing touched is refused, which shows that displayed defaults do not count
    // as settings.
    await button(settings, '确认').click()
    await expect(notice(page, '请选择设置内容')).toBeVisible()
    const amount = settings.getByRole('textbox')
    await amount.click()
    // The second click meets selected text.
    await amount.click()
    await page.keyboard.type('2.5')
    await button(settings, '确认').click()
    await expect(notice(page, '批量设置成功')).toBeVisible()
    expect(stored).toMatchObject({ box_fee: 2.5, is_up: 2 })
  })

  test('a missing price opens its tab again', async ({ open }) => {
    const page = await open(goodsList(), atShop)
    await button(page, '添加商品').click()
    const editor = drawer(page, '添加商品')
    await editor.getByRole('textbox', { name: '商品名称' }).fill('酸梅汤')
    await editor.getByRole('tab', { name: '参数设置' }).click()
    // The empty price sits on a hidden tab now. Submitting has to bring that tab back, or the
    // message would point at a field nobody can see.
    await expect(field(editor, '价格')).toBeHidden()
    await button(editor, '提交').click()
    await expect(notice(page, '请输入价格')).toBeVisible()
    await expect(field(editor, '价格')).toBeVisible()
  })

  for (const speed of answerSpeeds)
    test(`a new goods is stored once and the next begins blank (${speed})`, async ({ demo, open }) => {
      const page = await open(goodsList(), atShop)
      await button(page, '添加商品').click()
      const editor = drawer(page, '添加商品')
      await editor.getByRole('textbox', { name: '商品名称' }).fill('酸梅汤')
      await field(editor, '价格').fill('6')
      // The list names the one write that may result, so a second click must not store the dish
      // twice.
      await expectOneAction(demo, button(editor, '提交'), ['merchant/updateGoodsDetails'], speed)
      // The drawer stays open for the next goods, and its fields must not keep the name just
      // stored.
      await expect(editor.getByRole('textbox', { name: '商品名称' })).toHaveValue('')
      expect(demo.platform.records.goods.rows.at(-1)).toMatchObject({ title: '酸梅汤', merchant_id: 1 })
    })

  test('a main store sends goods to its branches, and a branch takes them', async ({ demo, open }) => {
    const { rows } = demo.platform.records.goods
    const before = rows.length
    // Each copy becomes a short label of shop and title, such as "4 山药牛腩面", from the rows added
    // since the start.
    const copies = () => rows.slice(before).map(({ merchant_id, title }) => `${merchant_id} ${title}`)
    const known = (shop: number) => rows.find((one) => one.merchant_id === shop && one.title === '老街红烧牛肉面')!
    // The main store's price now differs from the branch's, so the pull at the end has a visible
    // effect.
    known(1).price = 19
    // The new title distinguishes this dish from goods the branches already have, so sending it
    // must create rows there.
    rows.find(({ title }) => title === '清炖牛腩面')!.title = '山药牛腩面'
    const page = await open(goodsList(), { as: 'admin' })
    await tick(rowOf(page, '山药牛腩面'))
    // The mark of a whole-list copy that was given up must not stay.
    await button(page, '同步至分店').click()
    await page.getByRole('menuitem', { name: '全部商品' }).last().click()
    await button(drawer(page, /商品至分店/), '取消').click()
    await button(page, '同步至分店').click()
    await page.getByRole('menuitem', { name: '已选商品' }).click()
    await button(page, '同步至所选分店').click()
    await expect(notice(page, '请选择商户')).toBeVisible()
    await drawer(page, /商品至分店/)
      .locator('tbody .el-checkbox')
      .first()
      .click()
    // The goods are copied, but the answer is lost: nobody copies them twice without a question.
    const loseAnswer = async (route: Route) => {
      // fetch lets the platform carry out the copy; abort then gives the page a failed request.
      // The route applies once, so the later attempt gets its answer.
      await route.fetch()
      await route.abort()
    }
    await page.route('**/copyMerchantChainGoods', loseAnswer, { times: 1 })
    // The first round sends and loses the answer. The second is stopped by a question before
    // anything is sent, because the page remembers the unknown outcome.
    for (const answer of ['未收到结果', '以免重复同步商品']) {
      await button(page, '同步至全部分店').click()
      await confirm(page)
      await expect(page.getByText(answer)).toBeVisible()
      await outwaitClickGuard(page)
    }
    await button(page, '仍要同步商品').click()
    await expect(notice(page, '同步成功')).toBeVisible()
    // The platform copied twice, once unheard and once confirmed, yet each branch holds a single
    // copy. Sorting makes the order of the branches irrelevant.
    expect(copies().sort()).toEqual(['4 山药牛腩面', '5 山药牛腩面'])

    await goTo(page, goodsList(4))
    await button(page, '从总店同步').click()
    await button(drawer(page, '从总店同步商品'), '选择').first().click()
    await button(page, '同步所选商品').click()
    // The branch already had this dish, so pulling it updates the price of the existing row. The
    // write follows the click, hence the poll.
    await expect.poll(() => known(4).price).toBe(19)
  })
})

test.describe('categories', () => {
  test('a new category keeps its periods; a dropped edit leaves the row as it was', async ({ demo, open }) => {
    const { goodsTypes } = demo.platform.records
    const page = await open(categories, atShop)
    await button(page, '添加分类').click()
    const form = drawer(page, '添加分类')
    await form.getByRole('textbox', { name: '名称' }).fill('早市')
    await expect(form.getByText('共享至分店')).toBeVisible()
    // Choosing periods without adding one is invalid, so the form must refuse to save until a
    // start and an end are given.
    await form.getByText('时间段', { exact: true }).click()
    await button(form, '确认').click()
    await expect(notice(page, '销售时间格式不正确')).toBeVisible()
    await button(form, '添加').click()
    await form.getByPlaceholder('开始时间').fill('6:00')
    await form.getByPlaceholder('结束时间').fill('9:30')
    await form.getByRole('textbox', { name: '推荐指数' }).fill('3')
    await button(form, '确认').click()
    await expect(rowOf(page, '早市')).toBeVisible()
    // Times are padded when stored: 6:00 becomes 06:00, and 9:30 becomes 09:30.
    expect(goodsTypes.rows.at(-1)).toMatchObject({ merchant_id: 1, sort: 3, work_at: [{ s: '06:00', e: '09:30' }] })

    await button(rowOf(page, '夜宵筹备'), '编辑').click()
    // Monday is changed and then cancelled. If the form edited the row itself, the switch below
    // would send the changed days; week_list must still be [5, 6].
    await drawer(page, '编辑分类').getByText('周一').click()
    await button(page, '取消').click()
    await toggle(rowOf(page, '夜宵筹备').getByRole('switch'))
    await expect(notice(page, '操作成功')).toBeVisible()
    expect(goodsTypes.rows.find(({ title }) => title === '夜宵筹备')).toMatchObject({ status: 1, week_list: [5, 6] })
  })

  // Both roles receive the same restrictions from the platform; only the merchant is held to them.
  for (const [as, isBound] of [
    ['merchant', true],
    ['admin', false],
  ] as const)
    test(`the platform's limits ${isBound ? 'bind' : "don't bind"} the ${as}`, async ({ open, page }) => {
      const item = { is_forbid_alter_goods_type: 1, is_forbid_delete_goods_type: 1 }
      // The route is installed before open, since the permissions may be read as soon as the page
      // loads.
      await page.route('**/config/merchantPermission*', (route) =>
        route.fulfill({ json: { code: 20000, data: { item } } }),
      )
      await open(categories, { ...atShop, as })
      const row = rowOf(page, '夜宵筹备')
      // With enabled set to false the assertion demands a disabled control, so one line serves
      // both roles.
      await expect(button(row, '删除')).toBeEnabled({ enabled: !isBound })
      await expect(row.getByRole('switch')).toBeEnabled({ enabled: !isBound })
      await expect(page.getByText('平台已限制商品分类修改及删除权限')).toBeVisible({ visible: isBound })
      // Editing still opens for a bound merchant, but only to look: the fields and the
      // confirmation are disabled.
      await button(row, '编辑').click()
      await expect(page.getByRole('textbox', { name: '描述' })).toBeEnabled({ enabled: !isBound })
      await expect(button(page, '确认')).toBeEnabled({ enabled: !isBound })
    })
})

test('a library entry saves the cards of its kind, is bound to goods and sold out by name', async ({ demo, open }) => {
  const { attrLibraries, goods } = demo.platform.records
  const page = await open('/business/goods/assistant/attrLibraryList?mid=1', atShop)
  await button(page, '添加').click()
  const form = drawer(page, '添加规格')
  await field(form, '名称').fill('配菜')
  await form.getByText('多规格').click()
  await button(form, '规格').click()
  await button(form, '属性').click()
  // Both cards get the same value, 大份, which the form reports as a duplicate across cards.
  for (const index of [0, 1]) await field(form, '规格值').nth(index).fill('大份')
  await form.getByRole('radiogroup').getByText('附加规格').click()
  await expect(notice(page, '大份属性已存在,不允许重复')).toBeVisible()
  await button(form, '附加规格').click()
  await form.getByPlaceholder('请输入如：加料、糖度').fill('小菜')
  await field(form, '属性名称').fill('酸豆角')
  await button(form, '确认').click()

  await button(rowOf(page, '小菜：酸豆角'), '同步').click()
  const entry = attrLibraries.rows.at(-1)!
  // The array must match in length, so attr holds only the 小菜 card. The two cards made before the
  // kind was switched are left out of the entry.
  expect(entry).toMatchObject({ types: 2, attr: [{ title: '小菜', min: 0, max: 9, values: [{ limit: 2 }] }] })
  const picker = drawer(page, '选择商品')
  await button(picker, '确认').click()
  await expect(notice(page, '请选择要同步的商品')).toBeVisible()
  await button(picker, '选择').first().click()
  await button(picker, '确认').click()
  await expect(notice(page, '同步成功')).toBeVisible()
  // Binding writes the entry's id into the chosen goods; the expected list contains that id and
  // nothing else.
  expect(goods.get(1).libraries).toEqual([entry.id])

  await button(page, '规格关联/库存').click()
  await button(drawer(page, '规格关联/库存'), '搜索').click()
  await expect(notice(page, '请输入搜索关键词')).toBeVisible()
  // Part of the name is enough to find the value, here 酸豆 for 酸豆角.
  await field(page, '请输入附加规格名称').fill('酸豆')
  await button(drawer(page, '规格关联/库存'), '搜索').click()
  await button(rowOf(page, '1个'), '售罄').click()
  await button(page, '确定').click()
  await expect(notice(page, '设置成功')).toBeVisible()
  // Selling out by name reaches the library entry itself: its value goes from limit 2 to limit 1.
  expect(entry.attr[0]!.values[0]).toMatchObject({ limit: 1 })
})

test.describe('price review', () => {
  test('an approval waits for the correction that was just typed', async ({ demo, open }) => {
    const { goodsApplies, goods } = demo.platform.records
    const stored = goods.get(goodsApplies.get(1).goods_id)
    const page = await open(priceReview, { as: 'admin' })
    const row = rowOf(page, stored.title)

    await field(row, '采购价').fill('-1')
    // Approving first saves what was typed. The negative price is refused at that step, so the
    // request must stay pending, status 1.
    await button(row, '通过').click()
    await expect(notice(page, '商品定价或采购价需大于等于0')).toBeVisible()
    await expect(row).toContainText('未保存')
    expect(goodsApplies.get(1).status).toBe(1)

    await button(row, '还原').click()
    // The shop has asked for another price since: it is shown before anybody approves it.
    goodsApplies.get(1).price = 70
    await button(row, '通过').click()
    await expect(notice(page, '申请已有变动，请核对后再审核')).toBeVisible()
    // The new price is put before the admin, and nothing is approved until they click once more.
    await expect(field(row, '销售价')).toHaveValue('70.00')
    expect(goodsApplies.get(1).status).toBe(1)

    // Saving the correction takes 600 ms here. An approval that did not wait for it would settle
    // the request at 70 instead of 7.77.
    demo.platform.troubles.push({ path: 'merchant/updateGoodsApply', delay: 600, times: 1 })
    await field(row, '销售价').fill('7.77')
    await button(row, '通过').click()
    await expect(row).toHaveCount(0)
    expect(stored).toMatchObject({ price: 7.77, purchase_price: 4.22 })
  })

  test('no price is approved that the shop has changed since, whatever becomes of the second read', async ({
    demo,
    open,
  }) => {
    const { goodsApplies, goods } = demo.platform.records
    // Two pending requests are needed: one whose price changes, and one that stays the same and
    // may be approved.
    const [changed, other] = goodsApplies.rows.filter(({ status }) => status === 1)
    const page = await open(priceReview, { as: 'admin' })
    const lineOf = ({ goods_id }: { goods_id: number }) => rowOf(page, goods.get(goods_id).title)
    const list = { path: 'merchant/fetchGoodsApplyList', times: 1 }
    await expect(lineOf(changed!)).toBeVisible()

    changed!.price = 70
    // The browser itself repeats a read while its kept connections break.
    demo.platform.troubles.push({ ...list, times: 9, drop: true })
    // When the second read fails, the approval must stop with an error rather than go ahead with
    // the price on the screen.
    await button(lineOf(changed!), '通过').click()
    await expect(page.getByRole('alert')).toBeVisible()
    // Unused entries of the nine would break the next reads too, so the queue is emptied first.
    demo.platform.troubles.length = 0
    // Another request's approval reads the list too: its answer must not stand in for this one's.
    demo.platform.troubles.push({ ...list, delay: 600 })
    // On a busy machine the notice may have gone before the other row has.
    const isWarned = expect(notice(page, '申请已有变动，请核对后再审核')).toBeVisible()
    // The first click's read is the slow one. The other request's read can finish earlier, and
    // each approval must judge by its own answer.
    await button(lineOf(changed!), '通过').click()
    await button(lineOf(other!), '通过').click()
    await expect(lineOf(other!)).toHaveCount(0)
    await isWarned
    expect(changed!.status).toBe(1)
  })

  test("the editor works on the row's goods with its shop's categories", async ({ demo, open }) => {
    const { goodsApplies, goods } = demo.platform.records
    const stored = goods.get(goodsApplies.get(1).goods_id)
    const page = await open(priceReview, { as: 'admin' })
    await button(rowOf(page, stored.title), '编辑').click()
    const editor = drawer(page, '编辑商品')
    // The admin opened this page without a shop of their own, so the categories have to come from
    // the shop that owns the goods.
    await expect(editor.getByText('时令蔬菜')).toBeVisible()
    await editor.getByRole('textbox', { name: '商品名称' }).fill('高山上海青')
    await button(editor, '提交').click()
    await expect(editor).toBeHidden()
    await expect(rowOf(page, '高山上海青')).toBeVisible()
    // Saving as admin must not move the goods to another shop; it still belongs to 3.
    expect(stored.merchant_id).toBe(3)
  })

  for (const speed of answerSpeeds)
    test(`two clicks approve one request (${speed})`, async ({ demo, open }) => {
      const page = await open(priceReview, { as: 'admin' })
      await expectOneAction(demo, button(page, '通过').first(), ['merchant/checkGoodsApply'], speed)
    })

  test('a batch takes only pending requests, and none without a tick', async ({ demo, open }) => {
    const statuses = () => demo.platform.records.goodsApplies.rows.map(({ status }) => status)
    const page = await open(priceReview, { as: 'admin' })
    await chooseOption(page, '通过/拒绝', '拒绝')
    // The verdict is chosen but no row is ticked, so nothing may be sent.
    await button(page, '批量审核').click()
    await expect(notice(page, '请选择待审核的申请')).toBeVisible()
    // The clear icon only appears while the pointer is over the select. Clearing this filter lists
    // settled requests as well, such as the withdrawn one awaited below.
    await page.locator('.filter-bar .el-select').last().hover()
    await page.locator('.filter-bar .el-select__clear').click()
    await button(page, '查找').click()
    await expect(rowOf(page, '商户撤销')).toBeVisible()
    // The first row is the table's header, so this ticks everything on the page, settled requests
    // included.
    await tick(page.getByRole('row').first())
    await button(page, '批量审核').click()
    // Refusing writes 3. The entries with 2 and 4 were settled before and keep their status
    // although they were ticked.
    await expect.poll(statuses).toEqual([3, 3, 3, 3, 2, 3, 4])
  })
})

test('goods without a unit get one; the picture job gets its template', async ({ open }) => {
  // The picture job's settings are restored from the saved state, including a watermark whose
  // upper-case extension the form will reject.
  const saved = { merchant: { merchantId: 1, crawlerZip: { w: 600, h: 500, q: 80, watermark: 'demo/mark.PNG' } } }
  const page = await open('/business/goods/assistant/optimize?mid=1', { as: 'merchant', saved })
  await expect(button(page, '外链图片转存')).toBeVisible()
  await chooseOption(page, '待优化内容', '单位未填写')
  await expect(rowOf(page, '炭烤羊肉串')).toBeVisible()
  await tick(rowOf(page, '炭烤羊肉串'))
  await chooseOption(page, '批量设置', '设置单位')
  await button(page, '确认设置').click()
  await expect(notice(page, '请选择输入设置内容')).toBeVisible()
  await page.getByPlaceholder('请输入商品单位').fill('串')
  await button(page, '确认设置').click()
  // The list shows goods without a unit, so a row that has just received one drops out of it.
  await expect(rowOf(page, '炭烤羊肉串')).toHaveCount(0)

  await chooseOption(page, '待优化内容', '图片处理')
  await button(page, '图片处理').click()
  await button(page, '确 定').click()
  await expect(notice(page, '水印不可是完整链接且必须是png格式')).toBeVisible()
  await page.getByRole('textbox', { name: '图片水印' }).fill('')
  await outwaitClickGuard(page)
  // Waiting begins before the click, otherwise a fast request could be over before anybody
  // listens.
  const sent = page.waitForRequest('**/merchant/uploadGoodsImages')
  await button(page, '确 定').click()
  // The template contains the $key placeholder followed by the saved width 600 and height 500.
  expect((await sent).postDataJSON()).toEqual({ optimize_type: 6, tmpl: expect.stringMatching(/\/\$key.*600.*500/) })
  await expect(notice(page, '正在处理图片')).toBeVisible()
})

test('the buttons of a row stay in place while one of them waits for its answer', async ({ open }) => {
  const page = await open(priceReview, { as: 'admin' })
  // The handler neither answers nor continues, so the approval stays pending for the rest of the
  // test.
  await page.route(/checkGoodsApply/, () => {})
  const edit = button(page, '编辑').first()
  await expect(edit).toBeVisible()
  await expect(page.locator('.el-loading-mask')).toBeHidden()
  // A trial click waits until the button is visible and at rest but does not press it, so the
  // position measured next is final.
  await edit.click({ trial: true })
  const before = await edit.boundingBox()
  // If the buttons shifted after the first click, the second could land on 编辑 and open the editor,
  // which is why the drawer is checked at the end.
  await button(page, '通过').first().dblclick()
  await expect(button(page, '拒绝').first()).toBeDisabled()
  expect(await edit.boundingBox()).toEqual(before)
  await expect(drawer(page, '编辑商品')).toBeHidden()
})
