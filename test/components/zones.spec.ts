/*
 * Draws, reshapes, copies and saves delivery zones on the demo pages of DrawArea and MapArea. A
 * save shows up in the card's event list as 'update ' followed by the zones as JSON, and saved
 * turns the newest one back into objects. Since it takes whatever entry is there, a test first
 * waits for the number of entries or for another sign that the save has happened. Points are given
 * in pixels of the map, while results are checked in degrees and areas.
 */
import type { Locator } from '@playwright/test'
import type { DeliveryZone } from '../../src/api/DeliveryApi'
import { expect, test } from '../fixtures'
import { button } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const piece = (name: string) => `/demo/components/?as=admin#/zones/${name}`
const told = (card: Locator) => card.getByRole('list', { name: '事件' }).getByRole('listitem')
/**
 * Waits for an entry to exist, but not for a newer one: called too early, it returns the save
 * before.
 */
const saved = async (card: Locator) =>
  JSON.parse((await told(card).first().textContent())!.replace('update ', '')) as DeliveryZone[]
/**
 * The text is looked up afresh at each use, so a renamed zone is no longer found under its old
 * name.
 */
const zoneRow = (card: Locator, name: string) => card.locator('aside').getByRole('listitem').filter({ hasText: name })

test('zones are drawn, snap to each other, are changed and saved', async ({ open }) => {
  const page = await open(piece('DrawArea'))
  const card = page.getByRole('region', { name: 'DrawArea' })
  const map = card.locator('.amap-container')
  const click = (x: number, y: number, button?: 'right') => map.click({ position: { x, y }, button })

  await button(card, '添加区域').click()
  await click(300, 200)
  await click(500, 200)
  await button(card, '完成绘制').click()
  await expect(page.getByText('绘制要至少三个点才可以形成多边形哦~')).toBeVisible()
  await expect(button(card, '保存区域')).toBeDisabled()
  // The refused drawing is still open, so this adds a third point to the first two; the saved area
  // has three corners.
  await click(500, 400)
  await button(card, '完成绘制').click()

  await button(card, '添加区域').click()
  // Five pixels right of and four above the first zone's corner at 500, 200: near enough to snap,
  // so both zones store the very same point.
  await click(505, 196)
  await click(700, 200)
  await click(600, 300)
  await button(card, '完成绘制').click()
  await button(card, '保存区域').click()
  await expect(told(card)).toHaveCount(1)
  const [first, second] = await saved(card)
  expect(first!.area).toHaveLength(3)
  expect(second!.area[0]).toEqual(first!.area[1])

  // Inside the first triangle only, since the second begins at x = 500.
  await click(470, 230)
  await expect(zoneRow(card, '区域1').getByRole('button').first()).toHaveAttribute('aria-current', 'true')
  // page.mouse counts from the window's corner, unlike map.click, so the map's offset is added.
  const box = (await map.boundingBox())!
  await page.mouse.move(box.x + 300, box.y + 200)
  await page.mouse.down()
  // Pulls the corner from 300, 200 to 200, 150. On screen the triangle grows from 20000 to 30000
  // square pixels, hence the larger ringArea.
  await page.mouse.move(box.x + 200, box.y + 150, { steps: 4 })
  await page.mouse.up()
  // The right click ends the reshaping without saving it, which the reminder says.
  await click(400, 500, 'right')
  await expect(page.getByText('记得画好区域后要保存区域哦~')).toBeVisible()
  await button(card, '保存区域').click()
  await expect(told(card)).toHaveCount(2)
  const [changed] = await saved(card)
  expect(changed!.ringArea).toBeGreaterThan(first!.ringArea!)
  expect(changed!.area.slice(1)).toEqual(first!.area.slice(1))
})

test("a shop's zone becomes a circle, and its fees are entered", async ({ open }) => {
  const page = await open(piece('MapArea'))
  const card = page.getByRole('region', { name: 'MapArea' })
  await zoneRow(card, '区域2').getByRole('button').first().click()
  await button(card, '画成圆形').click()
  await page.getByLabel('半径').fill('1')
  await button(page, '确定').click()
  await button(card, '完成调整').click()
  await expect(card.locator('.el-step__head.is-success')).toHaveCount(5)
  await button(zoneRow(card, '区域2'), '编辑').click()
  const form = page.getByRole('dialog', { name: '区域设置' })
  await form.getByLabel('区域名称').fill('河对岸')
  // The list follows the form while it is being typed in; 取消 has to bring the old name back.
  await expect(zoneRow(card, '河对岸')).toBeVisible()
  await button(form, '取消').click()
  await expect(zoneRow(card, '河对岸')).toHaveCount(0)

  await button(zoneRow(card, '区域2'), '编辑').click()
  await form.getByLabel('区域名称').fill('一公里')
  await form.getByLabel('起送价').fill('-5')
  await button(form, '确定').click()
  await expect(form.getByText('价格输入错误')).toBeVisible()
  await form.getByLabel('起送价').fill('')
  await outwaitClickGuard(page)
  await button(form, '确定').click()
  await expect(form.getByText('请输入价格')).toBeVisible()
  await form.getByLabel('起送价').fill('25')
  await form.getByText('按订单金额计算').click()
  await button(form, '确定').click()
  await expect(page.getByText('请输入订单金额的比例')).toBeVisible()
  await form.getByLabel('订单金额的').fill('105')
  await outwaitClickGuard(page)
  await button(form, '确定').click()
  await expect(page.getByText('订单金额的比例不能大于100')).toBeVisible()
  // The 105 stays behind in a field that no longer counts, and must not hold up a fixed fee.
  await form.getByText('固定金额').click()
  await outwaitClickGuard(page)
  await button(form, '确定').click()
  await expect(form).toBeHidden()
  const [, circle] = await saved(card)
  expect(circle).toMatchObject({ id: 12, title: '一公里', start_fee: 25 })
  expect(circle!.area).toHaveLength(18)
  // The first point shares the centre's longitude and lies due south of it.
  expect(circle!.area[0]!.lng).toBeCloseTo(106.674, 5)
  // A degree of latitude is about 111.2 km, so a radius of 1 km is about 0.009 degrees.
  expect((26.445 - circle!.area[0]!.lat) * 111.2).toBeCloseTo(1, 1)
  // Eighteen corners on a radius of 1 enclose 9 × sin 20° ≈ 3.08, a little less than a full
  // circle's 3.14.
  expect(circle!.ringArea).toBeCloseTo(3.08, 1)
})

test('a new zone has no fee until somebody sets one', async ({ open }) => {
  const page = await open(piece('MapArea'))
  const card = page.getByRole('region', { name: 'MapArea' })
  await button(card, '添加区域').click()
  const map = card.locator('.amap-container')
  for (const [x, y] of [
    [300, 300],
    [400, 300],
    [400, 400],
  ] as const)
    await map.click({ position: { x, y } })
  await button(card, '完成绘制').click()
  await expect(zoneRow(card, '区域3')).toContainText('配送费未设置')
  // Finishing the drawing must not save a zone whose fee is still unset.
  await expect(told(card)).toHaveCount(0)
  await button(zoneRow(card, '区域3'), '编辑').click()
  const form = page.getByRole('dialog', { name: '区域设置' })
  await expect(form.getByLabel('固定配送费')).toHaveValue('')
  await button(form, '确定').click()
  await expect(form.getByText('请输入价格')).toBeVisible()
  // Zero is a valid fee once it is entered; only the empty field is refused.
  await form.getByLabel('固定配送费').fill('0')
  await outwaitClickGuard(page)
  await button(form, '确定').click()
  await expect(told(card)).toHaveCount(1)
  // The new zone follows the two stored ones, and its id is 0 until it is stored.
  expect((await saved(card))[2]).toMatchObject({ id: 0, deliver_fee: 0 })
})

test('zones of another shop are taken over as new ones', async ({ open, demo }) => {
  const page = await open(piece('MapArea'))
  const card = page.getByRole('region', { name: 'MapArea' })
  await expect(zoneRow(card, '老城区')).toBeVisible()
  async function copy(shop: string) {
    await button(card, '复制其他商户').click()
    const dialog = page.getByRole('dialog', { name: '复制其他商户的区域' })
    await dialog.getByRole('row').filter({ hasText: shop }).getByRole('button').click()
    await button(dialog, '复制').click()
    // The next call opens the dialog again, so this one must be gone first.
    await expect(dialog).toBeHidden()
  }
  // Fails one reading only: the first copy must leave the zones as they are, and the second
  // succeeds.
  demo.platform.troubles.push({ path: 'merchant/fetchMerchantAccountConfig', times: 1, status: 500 })
  await copy('半日闲茶饮')
  await expect(zoneRow(card, '老城区')).toBeVisible()
  await copy('半日闲茶饮')
  await expect(zoneRow(card, '远一些')).toBeVisible()
  // The copies replace the shop's own zones. Their ids are 0, since the other shop's ids would
  // point at its zones.
  expect((await saved(card)).map(({ id, title }) => [id, title])).toEqual([
    [0, '附近'],
    [0, '远一些'],
  ])
  await copy('邻里鲜生超市')
  await expect(page.getByText('该店铺没有设置配送区域')).toBeVisible()
  await expect(zoneRow(card, '远一些')).toBeVisible()
  // Still one save after three attempts: neither the failed copy nor the one from a shop without
  // zones may write anything.
  await expect(told(card)).toHaveCount(1)
})

test("a circle lies around the shop's present place", async ({ open }) => {
  const page = await open(piece('MapArea'))
  const card = page.getByRole('region', { name: 'MapArea' })
  await zoneRow(card, '老城区').getByRole('button').first().click()
  // The move comes after the zone was stored, so a circle around the old place would give another
  // mean below.
  await button(card, '商户搬家').click()
  await button(card, '画成圆形').click()
  await page.getByRole('textbox', { name: '半径' }).fill('1')
  await button(page.getByRole('dialog', { name: '画成圆形' }), '确定').click()
  await expect(told(card)).toHaveCount(1)
  const { area } = (await saved(card))[0]!
  // The corners lie evenly around the centre, so their mean longitude is the centre's own.
  expect(area.reduce((sum, { lng }) => sum + lng, 0) / area.length).toBeCloseTo(106.7, 3)
})

test('stored zones are not denied when the map fails to load', async ({ open, page }) => {
  // Must be in place before the page opens, as the map's script is asked for while it loads.
  await page.route('**/map/maps*', (route) => route.abort())
  const card = (await open(piece('MapArea'))).getByRole('region', { name: 'MapArea' })
  await expect(card.getByText('地图加载失败')).toBeVisible()
  // The number comes from the stored zones, which don't depend on the map.
  await expect(card.getByText('已设置2个区域')).toBeVisible()
  await expect(card.getByText('还木有设置区域哦~')).toHaveCount(0)
  await expect(button(card, '复制其他商户')).toBeDisabled()
})
