/*
 * Drives the screens that add and edit a delivery station, placing things on the map by pixel
 * clicks and then comparing the demo platform's stored hub records. A test opens the add or edit
 * address as admin, changes the ring, marker, services or teams, submits, and reads the outcome
 * from the record or from the requests noted on the way. Records taken from
 * `demo.platform.records` are live objects: changing one before the page opens sets the scene, and
 * changing it afterwards plays another window. Where a repeated press would come too soon, the
 * click guard is waited out first.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, drawer, row } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { watchSent } from './helpers'

const address = '/takeout/delivery/station'

/**
 * The position is in pixels from the frame's top left corner. While a ring is being drawn, a left
 * click adds a corner and a right click tries to finish it.
 */
const clickMap = (page: Page, x: number, y: number, mouseButton: 'left' | 'right' = 'left') =>
  page.locator('.map-frame').click({ position: { x, y }, button: mouseButton })
const service = (page: Page, name: string) => page.locator('.el-checkbox').filter({ hasText: name })

test('a new station is drawn, placed and saved while its ring is being adjusted', async ({ open, demo }) => {
  const page = await open(`${address}/add`, { as: 'admin' })
  await page.getByLabel('中转站名称').fill('西站中转站')
  await expect(button(page, '将当前位置设置为默认地址')).toBeVisible()
  await clickMap(page, 120, 90)
  await clickMap(page, 420, 90)
  await button(page, '提交').click()
  await expect(page.getByText('绘制要至少三个点才可以形成多边形哦~')).toBeVisible()
  // Two corners are too few, so this must not produce a ring, and the four clicks below begin
  // anew. If the two were kept, the ring would have more than the four corners expected at the
  // end.
  await clickMap(page, 560, 200, 'right')
  await expect(button(page, '完成调整')).toBeHidden()

  for (const [x, y] of [
    [120, 90],
    [420, 90],
    [420, 290],
    [120, 290],
  ] as const)
    await clickMap(page, x, y)
  await clickMap(page, 560, 200, 'right')
  await expect(button(page, '完成调整')).toBeVisible()

  // The segmented service is the only one chosen so far, so this click tries to switch off the
  // last service and is refused. Adding the second one is still possible, which gives `loc_type`
  // its two entries.
  await service(page, '分段服务').click()
  await expect(page.getByText('至少存在一个服务，无法全部取消')).toBeVisible()
  await expect(page.getByRole('checkbox', { name: '分段服务' })).toBeChecked()
  await service(page, '取货柜').click()
  await button(page, '选择取货柜').click()
  await button(row(drawer(page, '选择取货柜'), '市民中心'), '选择').click()
  // The button that ends the adjusting hasn't been pressed, so submitting has to take the corners
  // as they stand.
  await button(page, '提交').click()

  await expect(row(page, '西站中转站')).toBeVisible()
  const saved = demo.platform.records.hubs.rows.at(-1)!
  expect(saved).toMatchObject({ loc_type: [1, 2], box_id: 4, area_id: 0, work_at: [] })
  expect(saved.area).toHaveLength(4)
  // Its marker was never placed, so it stands in the middle of the ring.
  const middle = (values: number[]) => (Math.min(...values) + Math.max(...values)) / 2
  // The middle is halfway between the extremes, not the average of the corners: longitudes from
  // 102.70 to 102.74 give 102.72.
  expect(saved.loc.lng).toBeCloseTo(middle(saved.area.map(({ lng }) => lng)), 5)
  expect(saved.loc.lat).toBeCloseTo(middle(saved.area.map(({ lat }) => lat)), 5)
  expect(saved.address).not.toBe('')
})

test('a new station needs a ring, not only a place', async ({ open }) => {
  const page = await open(`${address}/add`, { as: 'admin' })
  await page.getByLabel('中转站名称').fill('西站中转站')
  await button(page, '中转站移到地图中心').click()
  await expect(page.getByText('中转站位置：')).toBeVisible()
  await button(page, '提交').click()
  await expect(page.getByText('您还未划分区域')).toBeVisible()
})

test('moving a station finds its address, and a period must be complete', async ({ open, page }) => {
  const sent = watchSent(page, 'delivery/hub')
  await open(`${address}/edit/1`, { as: 'admin' })
  await expect(page.getByText('圈内楼宇(2)')).toBeVisible()
  await clickMap(page, 450, 200)
  const done = button(page, '完成调整')
  const { width, height } = (await done.boundingBox())!
  // The first click hides the button, so the second may fall on the map beneath it. The old
  // address, still shown afterwards, tells that the station wasn't moved by that.
  await done.dblclick({ position: { x: width - 20, y: height / 2 } })
  await expect(done).toBeHidden()
  await expect(page.getByText('中转站位置：科创中心中转站')).toBeVisible()
  await button(page, '中转站移到地图中心').click()
  // `getByText` matches parts of a text, so the bare label would match the old address too. Once
  // the old one is gone, the next check can only mean a newly found address.
  await expect(page.getByText('中转站位置：科创中心中转站')).toBeHidden()
  await expect(page.getByText('中转站位置：')).toBeVisible()
  // An address that can't be looked up isn't the one of the place before.
  await page.evaluate(() => {
    const service = (window as unknown as { AMap: { Geocoder: { prototype: object } } }).AMap
    // A method replaced on the prototype also reaches geocoders that the page has already created,
    // unless they carry their own.
    Object.assign(service.Geocoder.prototype, {
      getAddress: (_point: unknown, reply: (status: string) => void) => reply('error'),
    })
  })
  await outwaitClickGuard(page)
  await button(page, '中转站移到地图中心').click()
  await expect(page.getByText('中转站位置：')).toBeHidden()
  await page.getByRole('button', { name: /添加/ }).click()
  await button(page, '提交').click()
  await expect(page.getByText('生效时间格式不正确')).toBeVisible()
  // Reads of the same endpoint are noted as well, with their query; a save is told apart by its
  // `item`.
  expect(sent.filter(({ item }) => item)).toEqual([])
})

for (const hasRing of [true, false])
  test(`a station ${hasRing ? 'with' : 'without'} a ring is saved where its marker was dropped`, async ({
    open,
    demo,
  }) => {
    const station = demo.platform.records.hubs.get(1)
    if (!hasRing) station.area = []
    // The save changes this same record, so the comparison needs a deep copy. It is taken after
    // the ring was emptied, so the last check expects an empty ring in that variant.
    const before = structuredClone(station)
    const page = await open(`${address}/edit/1`, { as: 'admin' })
    await expect(button(page, '中转站移到地图中心')).toBeVisible()
    if (!hasRing) {
      await clickMap(page, 120, 90)
      await clickMap(page, 420, 90)
    }
    const marker = page.locator('.amap-marker[title="中转站"]')
    await marker.hover()
    const { x, y } = (await marker.boundingBox())!
    await page.mouse.down()
    // The button went down at the marker's middle, where `hover` left the pointer. Right is east
    // and down is south on the map, hence the greater longitude and the smaller latitude below.
    await page.mouse.move(x + 110, y + 80, { steps: 4 })
    await page.mouse.up()
    if (!hasRing) {
      // Two corners make no ring: the drawing starts again.
      await clickMap(page, 560, 200, 'right')
      await expect(page.getByText('绘制要至少三个点才可以形成多边形哦~')).toBeVisible()
    }
    await button(page, '提交').click()
    await expect(page).toHaveURL(/station\/list/)
    expect(station.loc.lng).toBeGreaterThan(before.loc.lng)
    expect(station.loc.lat).toBeLessThan(before.loc.lat)
    expect(station.address).not.toBe(before.address)
    expect(station.area).toEqual(before.area)
  })

test('a ring that another window has drawn meanwhile is shown before the next save', async ({ open, demo }) => {
  const station = demo.platform.records.hubs.get(1)
  const drawnElsewhere = station.area
  station.area = []
  const page = await open(`${address}/edit/1`, { as: 'admin' })
  await expect(button(page, '中转站移到地图中心')).toBeVisible()
  await clickMap(page, 120, 90)
  await clickMap(page, 420, 90)
  await clickMap(page, 420, 290)
  // The page has already read the station without a ring, so its three new corners rest on an
  // outdated state. The first submit must end in the warning and show the other ring; the second
  // saves that ring, not the three corners.
  station.area = drawnElsewhere
  await button(page, '提交').click()
  await expect(page.getByText('其他窗口刚修改了同一内容')).toBeVisible()
  await expect(page.getByText('圈内楼宇(2)')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '提交').click()
  await expect(page).toHaveURL(/station\/list/)
  expect(station.area).toEqual(drawnElsewhere)
})

test('the graph switches services and sides, and explains its links', async ({ open, page, demo }) => {
  // Listening starts before the page opens, or the first request, for area 2, would be missed.
  const asked = watchSent(page, 'delivery/teamList')
  await open(`${address}/edit/1`, { as: 'admin' })
  const graph = page.getByRole('img', { name: '服务流程图' })
  await expect(graph.locator('canvas')).toBeVisible()
  const { width, height } = (await graph.boundingBox())!
  // The nodes span 800 by 230 of the graph's own units, fitted between its margins.
  const scale = Math.min((width - 168) / 800, (height - 96) / 230)
  // The graph's point 500, 335 lies in the middle of the element. At 968 by 556 pixels the scale
  // is min(800 / 800, 460 / 230) = 1, so 540, 300 is clicked at 484 + 40 = 524 and 278 - 35 = 243.
  const clickAt = (x: number, y: number) =>
    graph.click({ position: { x: width / 2 + (x - 500) * scale, y: height / 2 + (y - 335) * scale } })

  await clickAt(540, 300)
  await expect(page.getByText('后段骑手配送，您可以在下方设置后段骑手相关内容')).toBeVisible()
  await clickAt(500, 450)
  await expect(page.getByRole('checkbox', { name: '直送服务' })).toBeChecked()
  await clickAt(400, 300)
  await expect(page.getByRole('radio', { name: '商户侧中转站' })).toBeChecked()
  await expect(page.getByText(/圈内商户/)).toBeVisible()

  await page.getByRole('checkbox', { name: '分段服务' }).press('Space')
  await expect(page.getByRole('region', { name: '前段配送' })).toBeHidden()

  // Another area has other teams.
  await page.getByText('重新选择').click()
  const areas = drawer(page, '选择代理/区域')
  await row(areas, '陈嘉禾').getByRole('button').click()
  await button(row(areas, demo.platform.records.areas.get(1).title), '选择').click()
  await expect.poll(() => asked.map(({ area_id }) => area_id)).toEqual(['2', '1'])
})

for (const teamsFail of [false, true])
  test(`a station keeps its paused team${teamsFail ? ' while the teams are unread' : ', by name, until it is removed'}`, async ({
    open,
    demo,
  }) => {
    const { hubs, deliveryTeams } = demo.platform.records
    const station = hubs.get(1)
    station.before_deliverer = { ...station.before_deliverer, team_ids: [2] }
    // Status 2 pauses the team while the station still refers to it.
    deliveryTeams.get(2).status = 2
    if (teamsFail) demo.platform.troubles.push({ path: 'delivery/teamList', times: 1, code: 50000, msg: '稍后再试' })
    const page = await open(`${address}/edit/1`, { as: 'admin' })
    await expect(page.getByText('圈内楼宇(2)')).toBeVisible()
    const teams = page.getByRole('region', { name: '前段配送' })
    await expect(teams).toContainText(teamsFail ? '重新加载' : '城东专送队（停用）')
    await page.getByLabel('中转站名称').fill('东站')
    await button(page, '提交').click()
    await expect(page).toHaveURL(/station\/list/)
    expect(station).toMatchObject({ title: '东站', address: '科创中心中转站', area_id: 2 })
    // The form has to hand back ids that it can't show by name. A list rebuilt from the teams it
    // managed to read would lose team 2 here.
    expect(station.before_deliverer.team_ids).toEqual([2])
    if (teamsFail) return

    await button(row(page, '东站'), '编辑').click()
    await teams.locator('.el-tag__close').click()
    await button(page, '提交').click()
    await expect(page).toHaveURL(/station\/list/)
    expect(station.before_deliverer.team_ids).toEqual([])
  })
