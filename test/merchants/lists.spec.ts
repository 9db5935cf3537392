/*
 * Tests the platform's lists of shops and what hangs on them: queries, changes in a row or in
 * batches, take-downs, the way of a new shop from review to recycling, areas, categories, tags and
 * entrance links. A step is checked by the query or body it sends, by the row it changes, or by
 * the demo's record. Records are prepared before the page opens, or changed under it to check that
 * a save keeps them. Since `tick` and `turn` toggle, their effect depends on the state they find.
 */
import { chooseOption, expect, goTo, test } from '../fixtures'
import { button, queryOf, row, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { tick, turn } from './helpers'

const base = '/takeout/merchant/base'

test('each merchant list has its own query', async ({ open }) => {
  const page = await open(`${base}/list`, { as: 'admin' })
  // Runs the action and gives back the query of the list request it sets off, so the action has to
  // cause one.
  const listed = (cause: () => Promise<unknown>) => queryOf(page, 'fetchMerchantList', cause)
  const search = () => button(page, '查找').click()

  await chooseOption(page, '搜索类型', '商户ID')
  await page.getByPlaceholder('请输入商户ID').fill('12a')
  await search()
  await expect(page.getByText('商户ID应为整数')).toBeVisible()
  await page.getByPlaceholder('请输入商户ID').fill('12')
  await page.getByPlaceholder('商户分类').click()
  await page.getByRole('menuitem', { name: '美食' }).hover()
  await page.getByRole('menuitem', { name: '粉面馆' }).click()
  // This click asks for the list by itself, without the search button, and takes the filters set
  // above along.
  const filtered = await listed(() => page.getByText('仅平台').click())
  // The chosen category goes out under two names, so both are compared with each other and no
  // fixed id is needed.
  expect(filtered).toMatchObject({ ids: '12', is_platform: '1', second_type: filtered.type })
  expect(Number(filtered.type)).toBeGreaterThan(1)

  // What the lists have in common. The comparisons below are exact, so a filter left over from the
  // list before, such as the id 12, would fail them.
  const first = { page: '1', limit: '10', status: '3' }
  expect(await listed(() => goTo(page, `${base}/purchaseList`))).toEqual({ ...first, is_purchase: '2' })
  const compliance = { ...first, ban_status: '2', sort_by: 'license_time' }
  expect(await listed(() => goTo(page, `${base}/complianceList`))).toEqual({ ...compliance, sort_mode: '2' })
  await expect(page.getByText(/^证件过期/)).toBeVisible()
  // A click on the header turns the order round, from mode 2 to 1, and leaves the rest of the
  // query as it was.
  expect(await listed(() => page.getByText('合规信息').click())).toEqual({ ...compliance, sort_mode: '1' })
  expect(await listed(() => goTo(page, '/store/merchant/base/list'))).toEqual(first)
})

test('shops are changed in their row and in batches', async ({ open, demo: { platform } }) => {
  const shop = platform.records.merchants.get(2)
  const page = await open(`${base}/list`, { as: 'admin' })

  platform.troubles.push({ path: 'merchant/updateMerchant', times: 1, code: 50000 })
  await turn(page, `显示${shop.title}`)
  await expect(page.getByText('演示平台按要求拒绝了这个请求')).toBeVisible()
  // After the refusal the switch must go back to what is stored.
  await expect(page.getByRole('switch', { name: `显示${shop.title}` })).toBeChecked()

  // The second save sends the whole row, and must not undo the first.
  await turn(page, `启用${shop.title}`)
  await expect(page.getByText('操作成功')).toBeVisible()
  Object.assign(shop, { ban_status: 1, remark: '在另一个窗口下架' })
  await button(page, `修改${shop.title}的排序`).click()
  // An emptied field is stored as 0.
  await row(page, shop.title).getByLabel('排序', { exact: true }).fill('')
  await page.keyboard.press('Enter')
  await expect.poll(() => shop).toMatchObject({ sort: 0, status: 1, display_status: 2, ban_status: 1 })

  const { y } = (await row(page, shop.title).boundingBox())!
  await tick(page, shop.title)
  // Ticking a shop must not move the table, or the next click would hit another row.
  expect((await row(page, shop.title).boundingBox())!.y).toBe(y)
  await chooseOption(page, '批量状态', '打烊')
  await button(page, '设置').click()
  await expect(row(page, shop.title).getByText('打烊')).toBeVisible()

  // The batch before has cleared the selection, so the shop is ticked again for the next one.
  await tick(page, shop.title)
  await button(page, '添加标签').click()
  await button(page.getByRole('dialog').getByRole('row').filter({ hasText: '品牌' }), '选择').click()
  await expect(row(page, shop.title).getByText('品牌')).toBeVisible()
  await tick(page, shop.title)
  await button(page, '解绑区域').click()
  await button(page, '确定').click()
  await expect(page.getByText('解绑成功')).toBeVisible()
  // An `area_id` of 0 stands for a shop without an area.
  expect(shop.area_id).toBe(0)
})

test('a forced take-down needs its reason', async ({ open, demo: { platform } }) => {
  const shop = platform.records.merchants.get(25)
  // An old reason is stored, but the dialog must start empty, so that it isn't reused unnoticed.
  shop.remark = '去年的原因'
  const page = await open(`${base}/complianceList`, { as: 'admin' })
  await turn(page, `${shop.title}上架`)
  await expect(page.getByLabel('下架原因')).toHaveValue('')
  await button(page, '取消').click()
  // Cancelling the dialog leaves the shop up, and the switch must show that.
  await expect(page.getByRole('switch', { name: `${shop.title}上架` })).toBeChecked()
  await button(row(page, shop.title), '强制下架').click()
  await button(page, '确认').click()
  await expect(page.getByRole('alert').getByText('请输入强制下架原因')).toBeVisible()
  await page.getByLabel('下架原因').fill('执照过期')
  await button(page, '确认').click()
  await expect(row(page, shop.title).getByText('执照过期')).toBeVisible()
  expect(shop).toMatchObject({ ban_status: 1, remark: '执照过期' })
})

test('an added shop is reviewed, copied, deleted and restored', async ({ open, demo: { platform } }) => {
  const page = await open(`${base}/list`, { as: 'admin' })
  await button(page, '添加商户').click()
  const form = page.getByRole('dialog')
  await form.getByLabel('商户名称').fill('巷口早点')
  await button(form, '添加商户').click()
  await expect(form.getByText('请输入一级分类')).toBeVisible()
  await form.getByLabel('主营分类').click()
  await page.getByRole('menuitem', { name: '美食' }).hover()
  await expect(page.getByRole('menuitem', { name: '生活服务' })).toBeHidden()
  await page.getByRole('menuitem', { name: '美食' }).click()
  await expect(form.getByText('请输入一级分类')).toBeHidden()
  await button(form, '添加商户').click()

  const shop = row(page, '巷口早点')
  await expect(shop.getByText('平台添加')).toBeVisible()
  // A rejected application isn't final: it can be taken up again and then passed.
  await button(shop, '驳回').click()
  await button(page, '确定').click()
  await expect(shop.getByText('已拒绝')).toBeVisible()
  await button(shop, '复审').click()
  // The button to pass follows right after another click in the same row, so the guard against
  // double clicks is waited out.
  await outwaitClickGuard(page)
  await button(shop, '通过').click()
  await expect(shop).toBeHidden()

  await goTo(page, `${base}/list`)
  await page.getByPlaceholder('请输入商户名').fill('巷口早点')
  await button(page, '查找').click()
  await button(shop, '复制').click()
  const copy = await sentBy(page, 'copyMerchant', () => button(page, '确认').click())
  // The new shop is the last one in the records, which gives its id without reading it from the
  // page.
  expect(copy).toEqual({ id: platform.records.merchants.rows.at(-1)!.id, import_info: 2 })
  await button(shop, '删除').click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect(shop).toBeHidden()

  await goTo(page, `${base}/recycle`)
  await button(shop, '恢复').click()
  await expect(page.getByText('恢复成功')).toBeVisible()
  expect(platform.records.merchants.rows.at(-1)!.title).toBe('巷口早点')
})

test('the binding form binds shops to an area and creates none', async ({ open, demo: { platform } }) => {
  const shop = platform.records.merchants.get(2)
  // Cleared before the page opens, so that the shop starts unbound and a later area can only come
  // from this form.
  shop.area_id = 0
  const page = await open(`${base}/bind`, { as: 'admin' })
  await button(page, '选择').first().click()
  // Once the area is chosen its button has a new name. Waiting for that keeps the next click from
  // opening the choice of area again.
  await expect(button(page, '重新选择')).toBeVisible()
  await button(page, '选择').first().click()
  await tick(page, shop.title)
  await button(page, '确认').click()
  await expect(page.getByText('绑定成功')).toBeVisible()
  expect(shop.area_id).toBeGreaterThan(0)
  // `seen` holds the requests that reached the platform, so this shows that no shop was created on
  // the way.
  expect(platform.seen.some(({ path }) => path.endsWith('createMerchant'))).toBe(false)
})

test('an edited category is checked, and survives a refusal', async ({ open, demo: { platform } }) => {
  const page = await open(`${base}/merchantTypes`, { as: 'admin' })
  await expect(button(row(page, '美食'), '编辑')).toBeDisabled()
  await button(row(page, '生活服务'), '编辑').click()
  const name = page.getByLabel('分类名称')
  await name.fill('')
  await button(page, '确认').click()
  await expect(page.getByText('请输入分类名称')).toBeVisible()
  await name.fill('家政')
  platform.troubles.push({ path: 'merchant/updateMerchantType', times: 1, code: 50000 })
  await button(page, '确认').click()
  await expect(page.getByText('演示平台按要求拒绝了这个请求')).toBeVisible()
  // The dialog has kept the new name through the refusal, so confirming again is enough.
  await button(page, '确认').click()

  await button(row(page, '家政'), '新增分类').click()
  await name.fill('保洁')
  await button(page, '确认').click()
  await expect(page.getByText('添加成功')).toBeVisible()
  // The edited category was the last one stored and the new one is added after it, so the last two
  // are parent and child.
  const [parent, child] = platform.records.merchantTypes.rows.slice(-2)
  expect(child).toMatchObject({ title: '保洁', pid: parent!.id })
})

// Pairs of a stored background and what a save without touching it must give. In the first,
// `rgb(255, 0, 0)` comes back as `#ff0000` with the angle kept; in the second, the direction, the
// transparency, the 10% and the colour name all stay as they were.
for (const [stored, saved] of [
  ['linear-gradient(90deg, rgb(255, 0, 0), #00ff00)', 'linear-gradient(90deg, #ff0000, #00ff00)'],
  ['linear-gradient(to right, rgba(0, 0, 0, 0.5) 10%, red)', 'linear-gradient(to right, rgba(0, 0, 0, 0.5) 10%, red)'],
] as const)
  test(`a tag keeps the look of ${stored}`, async ({ open, demo: { platform } }) => {
    platform.records.merchantTags.get(2).bg_color = stored
    const page = await open(`${base}/merchantTags`, { as: 'admin' })
    await button(row(page, '品牌'), '编辑').click()
    await page.getByLabel('标签名称').fill('大牌')
    await button(page, '确认').click()
    // The renamed row shows that the save has arrived before the record is read.
    await expect(row(page, '大牌')).toBeVisible()
    expect(platform.records.merchantTags.get(2).bg_color).toBe(saved)
  })

test('entrances carry the area and the shop', async ({ open, demo }) => {
  const page = await open('/takeout/merchant/merchantEntrance', { as: 'admin' })
  const card = (name: string) => page.getByRole('button', { name })
  const app = `${demo.origin}/app`
  // The card's title holds its address and is compared as a whole, including a question mark at
  // the end.
  await expect(card('zur登录')).toHaveAttribute('title', `${demo.origin}/#/merchant`)
  await expect(card('入驻申请(有账号)')).toHaveAttribute('title', `${app}/merchant/#/pages/auth/settleIn?`)
  await expect(card('店员注册')).toHaveAttribute('title', `${app}/#/pages/auth/joinClerk?area_id=0`)
  await goTo(page, '/business/config/clerk/entrance?mid=2')
  // The shop in the page's address, `mid=2`, must turn up as `merchant_id=2` in the link.
  await expect(card('绑定店铺')).toHaveAttribute('title', `${app}/merchant/#/pages/auth/bindMerchant?merchant_id=2`)
})
