/*
 * Drives the pickers for shops, riders, members, areas, goods, groups, floors and files on their
 * demo pages. A test clicks through a picker and then reads the demo's list of events, newest
 * first, to see what was handed out and in which order. The simulated server behind
 * `demo.platform` is the other half: `records` gives ids and names to expect and can be changed,
 * `troubles` makes answers to a path late or failing, and `seen` tells what was asked. Whatever
 * should affect a request must be set before the step that sends it.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, row } from '../page'

const piece = (name: string, as = 'admin') => `/demo/components/?as=${as}#/pickers/${name}`
const sample = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
/**
 * The newest event stands on top, so `first()` reads the latest one and a full list reads
 * backwards in time.
 */
const told = (card: Locator) => card.getByRole('list', { name: '事件' }).getByRole('listitem')
/**
 * The scope must hold a single search box, so a picker with two lists hands in one section. An
 * empty word brings the whole list back.
 */
async function search(scope: Locator, word: string) {
  await scope.getByRole('textbox', { name: /^请输入/ }).fill(word)
  await button(scope, '搜索').click()
}

test.describe('several shops', () => {
  test('stay ticked and chosen over pages and searches, each once and in the order chosen', async ({ open }) => {
    const card = sample(await open(piece('MerchantSelect')), 'MerchantSelect 多选')
    // The first section offers shops, the last one shows those already chosen. Both can hold a row
    // of the same name, so rows are looked up within one of them.
    const [offered, chosen] = [card.locator('section').first(), card.locator('section').last()]
    const tick = (title: string) => row(offered, title).getByRole('checkbox')

    await expect(button(card, '确认选择')).toBeDisabled()

    await row(offered, '川味小馆').locator('label').click()
    await row(offered, '半日闲茶饮').locator('label').click()
    await button(card, '确认选择').click()
    // The ids follow the order of ticking: 川味小馆 is 7 and 半日闲茶饮 is 2.
    await expect(told(card).first()).toHaveText('merchantIdList {"ids":[7,2]}')

    await row(offered, '巷口麻辣烫').locator('label').click()
    await offered.getByRole('listitem', { name: '第 2 页' }).click()
    // Waits until the second page has replaced the first. Otherwise the ticks below could be read
    // from rows that had never left.
    await expect(row(offered, '川味小馆')).toHaveCount(0)
    await offered.getByRole('listitem', { name: '第 1 页' }).click()
    await expect(tick('川味小馆')).toBeChecked()
    await expect(tick('巷口麻辣烫')).toBeChecked()

    await search(offered, '牛肉面')
    await expect(row(offered, '川味小馆')).toHaveCount(0)
    // The first row is the head of the table, and its label ticks all rows shown. The line above
    // waits for the search, so that these are its three hits and not the whole list.
    await offered.getByRole('row').first().locator('label').click()
    // 巷口麻辣烫, ticked before the search, and the three hits make 4. The shops 7 and 2 are already
    // confirmed and not counted.
    await expect(offered.getByRole('status')).toHaveText('已勾选4个商户，请点击“确认选择”')
    await button(card, '确认选择').click()
    await expect(told(card).first()).toHaveText('merchantIdList {"ids":[7,2,8,1,4,5]}')

    // Brings 半日闲茶饮 back into the offered rows, where its tick is checked below.
    await search(offered, '')
    await button(row(chosen, '半日闲茶饮'), '取消').click()
    await expect(told(card).first()).toHaveText('merchantIdList {"ids":[7,8,1,4,5]}')
    await expect(chosen.getByText('共 5 条')).toBeVisible()
    await expect(tick('半日闲茶饮')).not.toBeChecked()
    await expect(button(card, '确认选择')).toBeDisabled()
  })
})

test('only the newest search is shown, whatever arrives last', async ({ open, demo }) => {
  const page = await open(piece('MerchantSelect'))
  const card = sample(page, 'MerchantSelect 单选')
  await expect(row(card, '川味小馆')).toBeVisible()
  // Added after the first list has arrived, so that its single use falls on the next request, the
  // search for 牛肉面. With 800 ms of delay it is overtaken by the search for 麻辣烫.
  demo.platform.troubles.push({ path: 'merchant/fetchMerchantList', times: 1, delay: 800 })
  // The waiting begins before the search, so the answer can't be missed, but is awaited only after
  // the second search. The checks then run with the older answer already in.
  const late = page.waitForResponse((answer) => answer.url().includes(`keyword=${encodeURIComponent('牛肉面')}`))
  await search(card, '牛肉面')
  await search(card, '麻辣烫')
  await late
  await expect(card.getByRole('row')).toHaveCount(1)
  await expect(row(card, '巷口麻辣烫')).toBeVisible()
})

test('a search from a later page starts at the first', async ({ open, demo }) => {
  const card = sample(await open(piece('DelivererSelect')), 'DelivererSelect 单选')
  const rider = demo.platform.records.deliverers.get(1)
  await card.getByRole('listitem', { name: '第 3 页' }).click()
  await expect(row(card, rider.mobile)).toHaveCount(0)
  // The number fits one rider, so there is no third page of results. A search that kept the page
  // number would come back empty.
  await search(card, rider.mobile)
  await button(row(card, rider.mobile), '选择').click()
  await expect(card.getByText(`联系电话 ${rider.mobile}`)).toBeVisible()
  await expect(told(card).first()).toHaveText('deliverer 1')
})

test('taking out the chosen riders of a page shows those behind them', async ({ open }) => {
  const card = sample(await open(piece('DelivererSelect')), 'DelivererSelect 多选')
  const [offered, chosen] = [card.locator('section').first(), card.locator('section').last()]
  for (const page of [1, 2]) {
    await offered.getByRole('listitem', { name: `第 ${page} 页` }).click()
    // The last row of each page of ten carries 10 or 20. Finding it shows that the right page is
    // drawn before the head of the table ticks all its rows.
    await expect(offered.getByRole('checkbox', { name: `勾选 ${page * 10}` })).not.toBeChecked()
    await offered.getByRole('row').first().locator('label').click()
    await button(card, '确认选择').click()
  }
  await expect(chosen.getByText('共 20 条')).toBeVisible()
  // Each click waits for the count to fall by one, so that the next doesn't hit a row about to
  // vanish. The page isn't filled up from behind while it still has rows.
  for (let left = 9; left >= 1; left--) {
    await button(chosen, '取消').last().click()
    await expect(button(chosen, '取消')).toHaveCount(left)
  }
  await button(chosen, '取消').last().click()
  // With the tenth removal the page is empty and the next ten riders take its place; 11 to 20 are
  // what remains of the 20 ids.
  await expect(button(chosen, '取消')).toHaveCount(10)
  await expect(told(card).first()).toHaveText(
    `delivererList {"ids":[${Array.from({ length: 10 }, (_, index) => index + 11).join()}]}`,
  )
})

test('members: a keyword is wanted, and a second click takes the choice back', async ({ open, demo }) => {
  const page = await open(piece('SelectMember'))
  const card = sample(page, 'SelectMember 单选')
  await button(card, '搜索').click()
  await expect(page.getByRole('alert').filter({ hasText: '请输入搜索关键词' })).toBeVisible()
  // An empty keyword is stopped in the browser: the notice is there and the server was not asked.
  expect(demo.platform.seen.some(({ path }) => path === 'member/selectMember')).toBe(false)

  const member = demo.platform.records.members.get(12)
  await search(card, member.mobile)
  await button(row(card, member.mobile), '选择').click()
  await expect(told(card).first()).toHaveText('select 12')
  await button(row(card, member.mobile), '取消').click()
  await expect(told(card).first()).toHaveText('select null')
})

test('a choice that the host reads keeps its order', async ({ open }) => {
  const card = sample(await open(piece('DataSelector')), 'DataSelector 多选，由宿主读取')
  // 普通会员 is chosen between the other two and then taken back. The remaining ids close up in the
  // order of choosing, 3 before 2, and not in numerical order.
  for (const level of ['金卡会员', '普通会员', '银卡会员']) await button(row(card, level), '选择').click()
  await button(row(card, '普通会员'), '取消').click()
  await button(card, '读取所选').click()
  await expect(told(card).first()).toHaveText('sendData [3,2]')
})

test.describe('service areas', () => {
  test('one area is found through its agent; the picker is then as new', async ({ open }) => {
    const card = sample(await open(piece('AreaSelect')), 'AreaSelect')
    await search(card, 'nanhu')
    await expect(row(card, '陈嘉禾')).toHaveCount(0)
    await button(row(card, 'nanhu'), '选择').click()
    // Row 0 is the head of the table, so row 1 holds the first area of the agent.
    await button(card.getByRole('row').nth(1), '选择').click()
    await expect(told(card).first()).toHaveText('selectArea 3')
    await expect(row(card, '陈嘉禾')).toBeVisible()
    await expect(card.getByRole('textbox', { name: /^请输入/ })).toHaveValue('')
  })

  test('a binding asks first, and a disabled area can not be chosen', async ({ open, demo }) => {
    // The record is changed before the page is opened, so the list already arrives with the area
    // disabled.
    demo.platform.records.areas.get(2).status = 2
    const page = await open(piece('AreaSelect'))
    const card = sample(page, 'AreaSelect 固定代理，先询问')
    await expect(button(card, '绑定').last()).toBeDisabled()
    await button(card, '绑定').first().click()
    await expect(page.getByText('确定选择该区域吗？')).toBeVisible()
    await page.getByRole('button', { name: '取消' }).click()
    // While the question goes, a click on its button only closes it again.
    await expect(page.getByRole('button', { name: '取消' })).toBeHidden()
    await expect(told(card)).toHaveCount(0)
    await button(card, '绑定').first().click()
    await page.getByRole('button', { name: '确定' }).click()
    await expect(told(card).first()).toHaveText('selectArea 1')
  })

  test('areas of several agents are gathered', async ({ open }) => {
    const card = sample(await open(piece('AgentSelect')), 'AgentSelect 多个区域')
    // The cell must match the id exactly, or 1 would also find 10. It is made from the page and
    // not from the card, because `has` looks for it inside each row.
    const toggle = (id: number, name: string) =>
      button(
        card.getByRole('row').filter({ has: card.page().getByRole('cell', { name: String(id), exact: true }) }),
        name,
      ).click()
    // The first click opens agent 1, the next two choose its areas 2 and 1. After 重新选择 the click
    // on 2 opens agent 2 and 3 is its area. The five clicks therefore give three events, each with
    // all the ids gathered so far.
    await toggle(1, '选择')
    await toggle(2, '选择')
    await toggle(1, '选择')
    await button(card, '重新选择').click()
    await toggle(2, '选择')
    await toggle(3, '选择')
    await expect(told(card)).toHaveText(['areaIds {"ids":[2,1,3]}', 'areaIds {"ids":[2,1]}', 'areaIds {"ids":[2]}'])
  })

  test("the scope of a list: all, one area, or the platform's own", async ({ open }) => {
    const page = await open(piece('AreaScope'))
    const card = sample(page, 'AreaScope 含仅平台')
    // The state is read from the radio button but set through its label, and the two look a name
    // up differently: the radio by its exact name, the label by a part of its text.
    const scope = (name: string) => card.getByRole('radio', { name, exact: true })
    const choose = (name: string) => card.locator('label').filter({ hasText: name }).click()
    const drawer = page.getByRole('dialog', { name: '选择代理/区域' })

    await choose('选择区域')
    await page.keyboard.press('Escape')
    await expect(drawer).toBeHidden()
    // Leaving the drawer without a choice falls back to the scope that was in force before.
    await expect(scope('所有区域')).toBeChecked()

    await choose('选择区域')
    await button(row(drawer, '陈嘉禾'), '选择').click()
    await button(drawer.getByRole('row').nth(1), '选择').click()
    await expect(drawer).toBeHidden()
    await expect(told(card).first()).toHaveText('change {"area_id":1}')
    await choose('重新选择')
    await page.keyboard.press('Escape')
    // With an area chosen, the option is called 重新选择 and stays unchecked, also when the drawer is
    // opened again and left.
    await expect(scope('重新选择')).not.toBeChecked()
    await choose('仅平台')
    // The list is compared as a whole, so it also shows that leaving the drawer by Escape handed
    // out nothing.
    await expect(told(card)).toHaveText(['change {"is_platform":1}', 'change {"area_id":1}'])
    await expect(scope('重新选择')).not.toBeChecked()
    await choose('所有区域')
    // The option can be found by its first name again, so going back to all areas has dropped the
    // chosen one.
    await expect(scope('选择区域')).not.toBeChecked()
  })

  test("only the platform's people choose a scope", async ({ open }) => {
    const card = sample(await open(piece('AreaScope', 'agent')), 'AreaScope 含仅平台')
    // Waits for the card, since a page still loading has no radio buttons either.
    await expect(card).toBeVisible()
    await expect(card.getByRole('radio')).toHaveCount(0)
  })
})

test('goods of several shops are handed out together, but not too many', async ({ open }) => {
  const page = await open(piece('SelectGoodsList'))
  const card = sample(page, 'SelectGoodsList 最多3个')
  const drawer = page.getByRole('dialog', { name: '选择商户' })
  const goods = card.getByRole('tabpanel')
  for (const shop of ['半日闲茶饮', '川味小馆']) {
    await button(card, '选择商户').click()
    await button(row(drawer, shop), '选择').click()
    await expect(drawer).toBeHidden()
    await expect(card.getByText(shop)).toBeVisible()
    // A chosen row changes its button to 取消, so the first 选择 is a different one each time. Two
    // goods from each of two shops make 4, one more than allowed.
    for (const _ of [1, 2]) await button(goods, '选择').first().click()
  }
  await button(card, '确认').click()
  await expect(page.getByRole('alert').filter({ hasText: '单次最多选择3个商品哦~' })).toBeVisible()
  // Only goods of the shop opened last are on show, so this takes one from 川味小馆. That leaves two
  // of shop 2 and one of shop 7.
  await button(goods, '取消').first().click()
  await button(card, '确认').click()
  const handed = JSON.parse((await told(card).first().textContent())!.slice('goods '.length)) as {
    merchant_id: number
    is_type: number
  }[]
  expect(handed.map(({ merchant_id }) => merchant_id)).toEqual([2, 2, 7])
  // The goods are handed out with these fields alone, in this order.
  expect(Object.keys(handed[0]!)).toEqual(['id', 'title', 'thumb', 'price', 'merchant_id', 'is_type'])
  // Handing the goods out empties the choice.
  await expect(button(goods, '取消')).toHaveCount(0)
})

test.describe('chat groups', () => {
  test('the box begins with stored groups and takes typed ones', async ({ open }) => {
    const page = await open(piece('SelectChatGroup'))
    const card = sample(page, 'SelectChatGroup 下拉框')
    await expect(card.getByText('wrDEMO1')).toBeVisible()
    await card.getByRole('combobox').fill('wrTyped')
    await page.keyboard.press('Enter')
    await expect(told(card).first()).toHaveText('idList {"ids":["wrDEMO1","wrTyped"]}')
  })

  test('fan groups are asked for once, page after page', async ({ open, demo }) => {
    const page = await open(piece('SelectChatGroup'))
    const card = sample(page, 'SelectChatGroup 单选')
    await expect(card.getByRole('row')).toHaveCount(16)
    const asked = () => demo.platform.seen.filter(({ path }) => path === 'scrm/scrmGroupChatList').length
    // Counted once all 16 rows are there, that is after the pages have been fetched. From here on,
    // searching and choosing must work on what is loaded, so the number may not grow.
    const before = asked()
    await search(card, '推广')
    await button(row(card, '梧桐里'), '选择').click()
    await expect(told(card).first()).toContainText('chat')
    // After the choice the search is cleared and the full list is back.
    await expect(card.getByRole('row')).toHaveCount(16)
    expect(asked()).toBe(before)
  })
})

test.describe('buildings and floors', () => {
  test('a floor is told with its building and zone; a failed level is asked for again', async ({ open, demo }) => {
    const page = await open(piece('SelectFloor'))
    const card = sample(page, 'SelectFloor')
    const { floors } = demo.platform.records
    // Zones, buildings and floors share one table. `pid` leads from a floor to its building and
    // from there to the zone.
    const floor = floors.rows.find(({ level }) => level === 3)!
    const building = floors.get(floor.pid)
    const zone = floors.get(building.pid)
    const node = (title: string) => page.getByRole('menuitem').filter({ hasText: title }).first()

    await card.getByRole('textbox').click()
    await expect(node(zone.title)).toBeVisible()
    // Added after the zones are shown, so that it hits the request for the buildings. It is used
    // up by that one, and the second click on the zone succeeds.
    demo.platform.troubles.push({ path: 'delivery/floorList', times: 1, code: 50000, msg: '稍后再试' })
    await node(zone.title).click()
    await expect(page.getByText('稍后再试')).toBeVisible()
    await node(zone.title).click()
    await node(building.title).click()
    // A floor may have no title and is then listed by its number, such as 3层.
    await node(floor.title || `${floor.floor}层`)
      .locator('label')
      .click()
    await expect(told(card).first()).toHaveText(`getFloorId ${floor.id}`)
    await expect(told(card).nth(1)).toContainText(`"storey_title":"${zone.title}","building_title":"${building.title}"`)

    await page.keyboard.press('Escape')
    // The button for clearing belongs to the closed box and is reached by pointing at it, so the
    // list is closed first.
    await card.locator('.el-cascader').hover()
    await card.locator('.el-icon-circle-close, .icon-circle-close').click()
    await expect(told(card).first()).toHaveText('getFloorId ""')
    await expect(told(card).nth(1)).toHaveText('getFloor {}')
  })

  test('a floor becomes an address', async ({ open, demo }) => {
    const card = sample(await open(piece('StoreySelect')), 'StoreySelect')
    const { floors } = demo.platform.records
    const floor = floors.rows.find(({ level }) => level === 3)!
    const building = floors.get(floor.pid)
    const zone = floors.get(building.pid)
    await button(row(card, zone.title), '选择').click()
    await row(card, building.title).first().locator('.el-table__expand-icon').click()
    await button(card, '选择').first().click()
    await expect(told(card).first()).toContainText(`"poi_address":"${zone.title} ${building.title} `)
    // Taking the floor back hands out nothing, so the single event from choosing it remains.
    await button(card, '取消').click()
    await expect(told(card)).toHaveCount(1)
  })
})

test.describe('stored files', () => {
  const file = (card: Locator, index: number) => card.getByRole('listitem', { name: `文件${index}`, exact: true })

  test("one file is replaced by the library's and taken out by key", async ({ open }) => {
    const page = await open(piece('ImageList'))
    const card = sample(page, 'ImageList 一张')
    await file(card, 1).focus()
    await page.keyboard.press('Delete')
    // Newest first: the file is taken out, which empties the value, and `remove 0` follows with
    // its position.
    await expect(told(card)).toHaveText(['remove 0', 'change ""'])
    await button(card, '添加').click()
    await page.getByRole('list', { name: '文件', exact: true }).getByRole('listitem').first().click()
    await page.getByRole('button', { name: '确认' }).click()
    await expect(file(card, 1)).toBeVisible()
    // One file is the limit here, so the button for adding goes as soon as the place is taken.
    await expect(button(card, '添加')).toHaveCount(0)
  })

  test('several files: shown large, taken out by the host; a film opens by itself', async ({ open }) => {
    const page = await open(piece('ImageList'))
    const card = sample(page, 'ImageList 多张')
    await file(card, 2).hover()
    await button(file(card, 2), '预览').click()
    await expect(page.locator('.el-image-viewer__canvas img')).toHaveAttribute('src', /dish-02/)
    await page.keyboard.press('Escape')
    // The film opens in a page of its own, so its request is awaited on the context and before the
    // click. A navigation request means that the film's address itself was opened, not fetched for
    // a player inside a page.
    const film = page.context().waitForEvent('request', (request) => request.url().endsWith('/video/intro.mp4'))
    await file(card, 4).hover()
    await button(file(card, 4), '预览').click()
    expect((await film).isNavigationRequest()).toBe(true)
    await file(card, 1).hover()
    await button(file(card, 1), '删除').click()
    await expect(told(card).first()).toHaveText('remove 0')
    await expect(card.getByRole('listitem', { name: /^文件/ })).toHaveCount(3)

    const shown = sample(page, 'ImageList 只读')
    // The Delete key is tried as well, because a missing button alone would not show that the
    // files can't be removed.
    await file(shown, 1).focus()
    await page.keyboard.press('Delete')
    await expect(button(shown, '删除')).toHaveCount(0)
    await expect(shown.getByRole('listitem', { name: /^文件/ })).toHaveCount(3)
  })
})

test.describe('a bound choice of several', () => {
  test('is what the picker shows: at first, after a change, when shown again and after a reset', async ({ open }) => {
    const card = sample(await open(piece('MerchantSelect')), 'MerchantSelect 绑定')
    const [offered, chosen] = [card.locator('section').first(), card.locator('section').last()]
    await expect(button(chosen, '取消')).toHaveCount(2)
    await button(row(chosen, '川味小馆'), '取消').click()
    await expect(card.getByText('绑定值 [1]')).toBeVisible()
    // The same switch is clicked twice, first to take the picker away and then to bring it back.
    // The words in the array are only labels for these two steps.
    for (const _ of ['hide', 'show']) await card.getByText('显示', { exact: true }).click()
    await expect(row(chosen, '牛肉面')).toBeVisible()

    await button(card, '设为空').click()
    await expect(button(chosen, '取消')).toHaveCount(0)
    await row(offered, '半日闲茶饮').locator('label').click()
    await button(card, '确认选择').click()
    await expect(card.getByText('绑定值 [2]')).toBeVisible()
    await button(card, 'reset').click()
    await expect(card.getByText('绑定值 []')).toBeVisible()

    // Moves away from the first page, so that the return of 川味小馆 shows that `handleFilter` starts
    // the list over.
    await offered.getByRole('listitem', { name: '第 2 页' }).click()
    await expect(row(offered, '川味小馆')).toHaveCount(0)
    await button(card, 'handleFilter').click()
    await expect(row(offered, '川味小馆')).toBeVisible()
  })

  test('of areas names them, and can be emptied without finding their agents', async ({ open, demo }) => {
    const card = sample(await open(piece('AgentSelect')), 'AgentSelect 绑定')
    // Only ids are bound, so the name has to be looked up without an agent having been opened.
    await expect(card.getByText(`已选区域 ${demo.platform.records.areas.get(2).title}`)).toBeVisible()
    await button(card, '清空').click()
    await expect(card.getByText('绑定值 []')).toBeVisible()
  })

  for (const [how, trouble] of Object.entries({ slow: { delay: 2500 }, refused: { status: 502 } }))
    test(`of a chain keeps the stored shops when their lookup is ${how}`, async ({ open, demo }) => {
      // Set before the page is opened, so it falls on the first request for shops.
      demo.platform.troubles.push({ path: 'merchant/fetchMerchantList', times: 1, ...trouble })
      const card = sample(await open(piece('ChainMerchantSelect', 'merchant')), 'ChainMerchantSelect 多选')
      const [offered, chosen] = [card.locator('section').first(), card.locator('section').last()]
      await offered
        .getByRole('row')
        .filter({ has: card.page().getByLabel('勾选 5') })
        .locator('label')
        .click()
      await button(card, '确认选择').click()
      // Shop 4 was stored and shop 5 is ticked now. The stored one must be handed out as well,
      // even though its details are late or were refused.
      await expect(told(card).first()).toHaveText('merchantIdList {"ids":[4,5]}')
      await expect(row(chosen, demo.platform.records.merchants.get(4).title)).toBeVisible()
      await expect(button(chosen, '取消')).toHaveCount(2)
    })
})

test('the card of a given id that could not be read shows the id and reads again', async ({ open, demo }) => {
  // The trouble has no end, so the card can't recover by trying again on its own. It lasts until
  // the test removes it.
  demo.platform.troubles.push({ path: 'merchant/fetchMerchantDetail', times: Infinity, status: 502 })
  const card = sample(await open(piece('MerchantSelect')), 'MerchantSelect 单选').locator('.chosen-card')
  await expect(card.getByRole('alert')).toContainText('ID 2')
  // Empties the array in place, so the server sees the change in the list it already holds.
  demo.platform.troubles.length = 0
  await button(card, '重新加载').click()
  await expect(card).toContainText('半日闲茶饮')
})
