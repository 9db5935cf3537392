/*
 * Drives the ad settings through the browser and checks what the drawer sends when it is
 * confirmed. An ad's content travels as a JSON string in `values`, so the tests parse it before
 * they compare ids, mode or styles. Expected ids come from the demo platform's records, and two
 * tests make the goods lookup fail to see that unread goods do no harm. The last test repeats the
 * adding of an ad from a shop's own page. Most steps depend on the one before, because a drawer
 * has to be open, and sometimes its goods loaded, before it is used.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

/**
 * The returned locator is looked up anew at each use. A caller can therefore keep it, open the
 * drawer a second time and go on with the same variable.
 */
async function edit(page: Page, title: string) {
  await page.getByRole('row', { name: title }).getByRole('button', { name: '编辑' }).click()
  return page.getByRole('dialog', { name: '编辑' })
}

test('a stored promotion ad keeps its goods, also when they cannot be read back', async ({ open, demo }) => {
  const { ids } = JSON.parse(demo.platform.records.advertisements.rows.find((ad) => ad.title === '招牌三件套')!.values)
  const page = await open('/takeout/config/advertise/list', { as: 'admin' })
  await expect(page.getByRole('row', { name: '旧版活动入口' })).toContainText('-')
  // With `times: 1` the first lookup of the goods fails and the later ones are answered normally,
  // so one test covers both the unread and the loaded drawer.
  await page.route(/fetchGoodsListByIds/, (route) => route.fulfill({ json: { code: 50000, msg: '繁忙' } }), {
    times: 1,
  })

  const drawer = await edit(page, '招牌三件套')
  await expect(button(drawer, '重新加载')).toBeVisible()
  // While the goods are unread there is nothing to choose from either, as a new choice would
  // replace ids that nobody has seen.
  await expect(button(drawer, '选择商品')).toHaveCount(0)
  // Saving in this state must send the stored ids unchanged. An empty list here would strip the ad
  // of its goods.
  expect(
    JSON.parse((await sentBy(page, 'advertise/advertise', () => button(drawer, '确认').click())).values).ids,
  ).toEqual(ids)
  await expect(drawer).toBeHidden()

  await edit(page, '招牌三件套')
  await expect(button(drawer, '删除')).toHaveCount(3)
  await outwaitClickGuard(page)
  await button(drawer, '选择商品').click()
  // Confirming the picker with nothing changed in it must leave the three goods as they are.
  await button(page.getByRole('dialog', { name: '选择商品' }), '确认').click()
  await expect(button(drawer, '删除')).toHaveCount(3)
  await outwaitClickGuard(page)
  // Index 1 is the second of three goods, so stored ids [a, b, c] are saved as [a, c].
  await button(drawer, '删除').nth(1).click()
  await outwaitClickGuard(page)
  const saved = await sentBy(page, 'advertise/advertise', () => button(drawer, '确认').click())
  expect(JSON.parse(saved.values)).toMatchObject({ ids: [ids[0], ids[2]], merchant_id: null, title: '每日神价' })
  await expect(drawer).toBeHidden()

  // Goods never join the set meals that another window has chosen meanwhile.
  await edit(page, '招牌三件套')
  await expect(button(drawer, '删除')).toHaveCount(2)
  await outwaitClickGuard(page)
  await button(drawer, '删除').first().click()
  const ad = demo.platform.records.advertisements.rows.find(({ title }) => title === '招牌三件套')!
  // The record changes while the drawer is open, and the new string is kept. The save below has to
  // be refused, leaving exactly this string behind.
  const elsewhere = (ad.values = JSON.stringify({ ...JSON.parse(ad.values), mode: 'mealGroup' }))
  await outwaitClickGuard(page)
  await button(drawer, '确认').click()
  await expect(page.getByText('其他窗口刚修改了同一内容')).toBeVisible()
  expect(ad.values).toBe(elsewhere)
})

test('an ad whose goods are unread survives a visit to another placement', async ({ open }) => {
  const page = await open('/takeout/config/advertise/list', { as: 'admin' })
  // Without `times` the lookup keeps failing for the whole test.
  await page.route(/fetchGoodsListByIds/, (route) => route.fulfill({ json: { code: 50000, msg: '繁忙' } }))
  const drawer = await edit(page, '招牌三件套')
  await expect(button(drawer, '重新加载')).toBeVisible()
  await drawer.getByText('订单详细').click()
  await drawer.getByText('钻石展位').click()
  await expect(button(drawer, '选择商户')).toBeVisible()
})

test('the placement decides between a card and a picture', async ({ open }) => {
  const page = await open('/takeout/config/advertise/list', { as: 'admin' })
  await button(page, '添加广告').click()
  const drawer = page.getByRole('dialog', { name: '添加' })
  await drawer.getByLabel('广告名称').fill('下单页广告')
  await drawer.getByText('钻石展位').click()
  await expect(drawer.getByLabel('标题文字')).toHaveValue('超级发布')
  await drawer.getByText('券包组').click()
  await drawer.getByText('指定券包').click()
  await button(drawer, '选择券包').click()
  const picker = page.getByRole('dialog', { name: '选择券包' })
  await button(picker, '选择').first().click()
  await button(picker, '确 认').click()
  await expect(button(drawer, '删除')).toHaveCount(1)
  // The coupon pack chosen above belongs to the other placement. After the switch the ad is a
  // third-party one, and nothing of the card, such as `cardBg`, may be sent.
  await drawer.getByText('订单详细').click()
  await drawer.getByText('第三方广告').click()
  await drawer.getByRole('textbox', { name: 'H5广告ID' }).fill('77')

  const values = JSON.parse((await sentBy(page, 'advertise/advertise', () => button(drawer, '确认').click())).values)
  expect(values).toMatchObject({ mode: 'ad', data: { h5Id: '77', height: 240 }, styles: { paddingTop: 0 } })
  expect(values).not.toHaveProperty('cardBg')
})

test('a shop makes its own ad in the promotion centre', async ({ open }) => {
  const page = await open('/business/promotion/index?mid=1', { as: 'merchant' })
  await page.getByRole('tab', { name: '钻石展位' }).click()
  await expect(page.getByRole('row', { name: '招牌三件套' })).toBeVisible()
  // This check comes after a row has been seen, since a count of zero would also hold for a list
  // that hasn't loaded yet.
  await expect(page.getByText('本周人气商户')).toHaveCount(0)
  await button(page, '添加广告').click()
  const drawer = page.getByRole('dialog', { name: '添加' })
  await drawer.getByLabel('广告名称').fill('双人套餐')
  await drawer.getByText('套餐组').click()
  await expect(drawer.getByText('数据来源')).toHaveCount(0)
  await button(drawer, '选择套餐').click()
  const picker = page.getByRole('dialog', { name: '选择套餐' })
  await button(picker, '选择').first().click()
  await button(picker, '确 认').click()
  await outwaitClickGuard(page)

  // `first()` keeps the click unambiguous, as Playwright refuses a locator that matches several
  // buttons.
  const ad = await sentBy(page, 'advertise/advertise', () => button(drawer, '确认').first().click())
  expect(ad).toMatchObject({ types: 6, is_promotion: 1, status: 2 })
  expect(JSON.parse(ad.values)).toMatchObject({ mode: 'mealGroup', ids: [expect.any(Number)], merchant_id: null })
})
