/*
 * Drives the home pages, the order statistics, the goods sales, the customer flow and the to-do
 * list in a browser, and compares what they show with each other, with the queries they send and
 * with the demo's records. Tests get a page from open, then choose presets on it; queryOf runs
 * such an action and yields the query of the request it sets off. Answers are bent in two ways:
 * page.route holds or replaces them in the browser, while demo.platform.troubles makes the demo
 * itself fail. Both have to be in place before the action whose request they are meant for.
 */
import type { Page } from '@playwright/test'
import { chooseOption, expect, goTo, test } from '../fixtures'
import { exported } from '../finance/financePage'
import { chooseRadio, queryOf } from '../page'

/**
 * The name has to match in full: a substring match for "UV" would also find the cards "日活/UV" and
 * "周活/UV" on the customer flow page.
 */
const card = (page: Page, name: string) => page.getByRole('article', { name, exact: true })
const figure = (page: Page, name: string) => card(page, name).locator('.count-up-value')
/**
 * Found by its text and not by its position, so it works whatever the number of rows in the chosen
 * period.
 */
const totalsRow = (page: Page) => page.getByRole('row').filter({ hasText: '合计' })

test("the home, the operation figures and the payments agree on today's orders", async ({ open }) => {
  const page = await open('/takeout/index', { as: 'admin' })
  const orders = (await figure(page, '今日订单').textContent())!
  // Two pages that both show zero would agree without proving anything, so the count has to be
  // positive before it is compared.
  expect(Number(orders)).toBeGreaterThan(0)
  await card(page, '业务收入').hover()
  await expect(page.getByRole('tooltip')).toContainText('代理抽成')
  await expect(page.getByRole('region', { name: '微信支付余额' })).toContainText('￥1260.40')

  const ranking = page.getByRole('region', { name: '商户排行' })
  await ranking.getByText('订单量').click()
  await chooseOption(ranking, '时间', '最近一个月')
  await expect(ranking.getByRole('listitem')).toHaveCount(10)
  await expect(ranking.getByRole('listitem').first()).toContainText(/\d+\s*单/)

  await goTo(page, '/takeout/data/operation/index')
  await expect(figure(page, '有效订单')).toHaveText(orders)
  await goTo(page, '/takeout/data/operation/payType')
  // The anchor ties the number to the start of the cell: for 12 orders the pattern is "^12 ￥",
  // which a cell beginning with "112 ￥" doesn't match.
  await expect(page.getByRole('cell', { name: new RegExp(`^${orders} ￥`) }).first()).toBeVisible()
})

test("an agent's home shows the area's balance and the platform's rake", async ({ open }) => {
  const page = await open('/takeout/index', { as: 'agent', saved: { agent: { areaId: 1 } } })
  await expect(page.getByRole('region', { name: '代理账户' })).toContainText(/账户余额\s*￥\d/)
  await card(page, '业务收入').hover()
  await expect(page.getByRole('tooltip')).toContainText('平台抽成')
  // toBeHidden also passes while an element doesn't exist yet. It comes last, when the account and
  // the tooltip have shown that the page is drawn.
  await expect(page.getByRole('region', { name: '微信支付余额' })).toBeHidden()
})

test("an agent's employee neither sees nor withdraws the area's balance", async ({ open, demo }) => {
  // An employee is told from the agent by a rid that is set; both have the source AGENT.
  const employee = demo.platform.records.accounts.rows.find(({ rid, source }) => rid && source === 'AGENT')!
  // No login takes place. The token is a key put straight into the demo's sessions, and the token
  // saved for the page below has to be the same string.
  demo.platform.sessions.set('employee', { accountId: employee.id })
  const page = await open(`/takeout/index?area=${employee.area_ids[0]}`, {
    saved: { admin: { token: 'employee' }, app: { source: 'AGENT' } },
  })
  const account = page.getByRole('region', { name: '代理账户' })
  // The mobile number proves that the region has its data; the two checks for absence after it
  // would pass at once on an empty region.
  await expect(account).toContainText(employee.mobile)
  await expect(account).not.toContainText('账户余额')
  await expect(account.getByRole('button')).toHaveCount(0)
})

test('a period is summed and paged, an empty picker reads nothing, and a late answer is dropped', async ({ open }) => {
  const page = await open('/takeout/data/operation/index', { as: 'admin' })
  await expect(card(page, '有效订单')).toContainText('比昨日')
  const today = (await figure(page, '有效订单').textContent())!

  await chooseRadio(page, '最近一周')
  await expect(card(page, '有效订单')).not.toContainText('比昨日')
  // nth counts from zero, so this is the seventh cell of the totals row, which has to equal the
  // card for the same week.
  await expect(totalsRow(page).getByRole('cell').nth(6)).toHaveText((await figure(page, '有效订单').textContent())!)
  await chooseRadio(page, '最近一个月')
  await expect(page.getByText('共 31 条')).toBeVisible()
  await chooseRadio(page, '选择日期')
  await page.getByRole('button', { name: '查找' }).click()
  await expect(page.getByText('请选择时间段')).toBeVisible()
  // The month's 31 rows are still there after the refused search, so the empty picker didn't
  // replace them.
  await expect(page.getByText('共 31 条')).toBeVisible()

  // The promise's resolver is kept outside so that the test decides when the held answer may go
  // on.
  let release = () => {}
  const held = new Promise<void>((resolve) => {
    release = resolve
  })
  // With times: 1 the handler takes just the next matching request, the month's. The one for today
  // passes it by and is answered first, which puts the two answers in the wrong order.
  await page.route(/platformStatistic/, (route) => held.then(() => route.continue()), { times: 1 })
  await chooseRadio(page, '最近一个月')
  await chooseRadio(page, '今天')
  await expect(figure(page, '有效订单')).toHaveText(today)
  // The listener is set up before the release; a request that finished in between would otherwise
  // be missed and the wait would time out.
  const late = page.waitForEvent('requestfinished', (request) => request.url().includes('platformStatistic'))
  release()
  await late
  await card(page, '营业总额').getByRole('button').click()
  await expect(page.getByText('共 8 条')).toBeVisible()
})

test('a loss below one yuan keeps its sign', async ({ open, page }) => {
  // 4 - 4.5 is -0.5. Its whole part is zero, which has no sign of its own, so a format that treats
  // yuan and cents apart could show 0.50.
  const items = [{ time: '2020-01-01', delivery_fee_income: 4, delivery_fee_expand: 4.5 }]
  // Set before the page is opened, so that the first read already gets this single day.
  await page.route(/platformStatistic/, (route) => route.fulfill({ json: { code: 20000, data: { items } } }))
  await open('/takeout/data/operation/index', { as: 'admin' })
  await chooseRadio(page, '最近一周')
  await expect(figure(page, '配送收支')).toHaveText('￥-0.50')
})

test('the head of a chain looks at the chain or at one branch', async ({ open }) => {
  const page = await open('/business/data/index?mid=1', { as: 'merchant' })
  await expect(figure(page, '有效订单')).toBeAttached()
  // Takes the action as a function because listening has to begin before the click that sends the
  // request.
  const asked = (action: () => Promise<unknown>) => queryOf(page, 'merchantOrderStatistic', action)
  const drawer = page.getByRole('dialog', { name: '选择门店' })

  expect(await asked(() => chooseRadio(page, '门店总计'))).toMatchObject({ is_chain: '1' })
  await chooseRadio(page, '选择门店')
  // Waits until the drawer offers a branch, so that Escape closes an open drawer and isn't pressed
  // too early.
  await drawer.getByRole('button', { name: '选择', exact: true }).first().waitFor()
  await page.keyboard.press('Escape')
  // Leaving without a choice puts the radio back to the chain's total, the last selection that
  // took effect.
  await expect(page.getByRole('radio', { name: '门店总计' })).toBeChecked()
  await expect(drawer).toBeHidden()

  await chooseRadio(page, '选择门店')
  const branch = await asked(() => drawer.getByRole('button', { name: '选择', exact: true }).first().click())
  expect(branch).toMatchObject({ is_chain: '1', merchant_id: expect.stringMatching(/\d/) })
  // Compares the full set of keys, since is_chain and merchant_id have to be gone and not merely
  // empty. Sorting makes the order of the parameters irrelevant.
  expect(Object.keys(await asked(() => chooseRadio(page, '本店'))).sort()).toEqual(['end_at', 'is_sum', 'start_at'])
  await expect(page.getByRole('radio', { name: '重新选择' })).toBeAttached()
})

test('goods sales have no shares without their totals, and are recalculated and exported', async ({ open, demo }) => {
  // Fails the totals once while the rows still arrive, so the page has sales but nothing to divide
  // them by.
  demo.platform.troubles.push({ path: 'admin/goodsSalesStatisticCount', times: 1, code: 50000, msg: '统计繁忙' })
  const page = await open('/business/data/goods?mid=1', { as: 'merchant' })
  const first = page.getByRole('row').nth(1)
  // Three dashes in a row stand in place of the shares; row 0 is the header, hence nth(1).
  await expect(first).toContainText(/-\s*-\s*-/)
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(first).not.toContainText(/-\s*-\s*-/)

  // This time the failure follows a good answer. The dashes have to come back, or the month's
  // sales would be divided by the totals of the period before.
  demo.platform.troubles.push({ path: 'admin/goodsSalesStatisticCount', times: 1, code: 50000, msg: '统计繁忙' })
  await chooseRadio(page, '最近一个月')
  await expect(page.getByRole('button', { name: '重新加载' })).toBeVisible()
  await expect(first).toContainText(/-\s*-\s*-/)
  // The file doesn't need them: it reads its own, and again where their answer is lost.
  demo.platform.troubles.push({ path: 'admin/goodsSalesStatisticCount', times: 1, status: 502 })
  const { name, cells } = await exported(page, '导出')
  expect(name).toMatch(/^商品数据[0-9a-v]+\.xlsx$/)
  // The lookahead refuses a share that begins with 0.00, and the percent sign rules out a dash:
  // "12.50%" passes, "0.00%" and "-" don't.
  expect(cells(2)[8]).toMatch(/^(?!0\.00).+%$/)

  expect(await queryOf(page, 'goodsSalesStatisticCount', () => chooseRadio(page, '门店总计'))).toMatchObject({
    is_chain: '1',
  })
  await chooseRadio(page, '选择日期')
  await page.locator('.date-range-input').click()
  // The same first free day is clicked twice, once as the start and once as the end, which gives a
  // range of one day.
  for (const _ of ['from', 'to']) await page.locator('.date-range-panel td.available').first().click()
  const typed = await queryOf(page, 'goodsSalesStatistic', async () => {
    await page.locator('.goods-type-filter').click()
    await page.getByRole('option').first().click()
  })
  expect(typed).toMatchObject({ is_chain: '1', type_id: expect.stringMatching(/\d/) })
  // The times are in seconds and the end is inclusive: 24 × 3600 - 1 = 86399, from 00:00:00 to
  // 23:59:59 of that day.
  expect(Number(typed.end_at) - Number(typed.start_at)).toBe(86399)
  await page.getByRole('button', { name: '批量核算' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
})

test('the customer flow follows its preset, and "仅平台" cuts only the customers', async ({ open }) => {
  const page = await open('/takeout/data/member/flow', { as: 'admin' })
  await expect(card(page, 'UV')).toContainText('比昨日同时间')
  expect(await queryOf(page, 'basicStat', () => chooseRadio(page, '最近一周'))).toMatchObject({ stat_type: '1' })
  await expect(card(page, '周活/UV')).toContainText('比上周')
  // Hours can't be chosen for a week, so the test returns to today before it picks them.
  await expect(page.getByRole('radio', { name: '按时' })).toBeDisabled()
  await chooseRadio(page, '今天')
  await expect(card(page, '日活/UV')).toContainText('比前日')
  expect(await queryOf(page, 'basicStat', () => chooseRadio(page, '按时'))).toMatchObject({ stat_type: '3' })
  expect(await queryOf(page, 'basicStat', () => chooseRadio(page, 'APP'))).toMatchObject({ channel: '4' })

  // One click sends two requests. The inner queryOf runs as the action of the outer one, so both
  // are listening when the radio is pressed; waiting for them in turn would need a second click.
  const customers = await queryOf(page, 'platformStatistic', async () => {
    expect(await queryOf(page, 'basicStat', () => chooseRadio(page, '仅平台'))).not.toHaveProperty('is_platform')
  })
  expect(customers).toMatchObject({ is_platform: '1' })
})

test('a city on the map tells its visitors under the pointer', async ({ open, page }) => {
  await page.route(/cityStat/, (route) =>
    route.fulfill({ json: { code: 20000, data: { items: { 武威市: { uv: 8000 } } } } }),
  )
  await open('/takeout/data/member/flow', { as: 'admin' })
  const map = page.locator('.city-stat')
  // The whole block is repeated until the map reacts. The pointer first leaves the map, so that
  // each try is a new movement onto the city, and the box is measured afresh.
  await expect(async () => {
    await page.mouse.move(0, 0)
    // The city lies a little to the north-west of the map's centre.
    const { width, height } = (await map.boundingBox())!
    // Counted from the top left corner: on a map of 600 by 400 the pointer goes to 283, 195.
    await map.hover({ position: { x: width / 2 - 17, y: height / 2 - 5 } })
    // The short timeout ends a failed try after a second and leaves time for the next one.
    await expect(map.getByText('8,000')).toBeVisible({ timeout: 1000 })
  }).toPass()
})

test('a to-do is shown cleaned, marked as read, and handled', async ({ open, demo }) => {
  const todo = demo.platform.records.todos.rows.find(({ source }) => source === 'MERCHANT')!
  // The image can't be decoded, so its onerror would run if the attribute got into the page.
  todo.desc = '<b>售罄</b><img src="data:," onerror="throw new Error(\'ran\')">'
  todo.solution = '说明：\nhttps://help.example.com/stock\n<script>throw new Error("ran")</script>'
  const page = await open('/business/index?mid=1', { as: 'merchant' })
  const list = page.getByRole('region', { name: '待办事项' })
  const drawer = page.getByRole('dialog', { name: '待办事项' })

  await list.getByText(todo.title).dblclick()
  // The exact name shows that the link ends at the line break and takes in nothing of the line
  // after it.
  await expect(drawer.getByRole('link', { name: 'https://help.example.com/stock', exact: true })).toHaveAttribute(
    'rel',
    /noopener/,
  )
  await expect(drawer.locator('[onerror], script')).toHaveCount(0)
  // Opening the to-do marks it as read by a request of its own, so the record is polled until that
  // has arrived.
  await expect.poll(() => todo.status).toBe(1)
  await drawer.getByRole('button', { name: '已处理' }).click()
  await expect(drawer).toBeHidden()
  // Read once, without polling: this counts on the drawer closing after the change was stored.
  expect(todo.status).toBe(2)

  // They arrive late.
  await page.route(/config\/todo/, async (route) => {
    // Slows down the changes and not the reads. A list read again before the changes were done
    // would still contain the to-dos, and the empty text wouldn't appear.
    if (route.request().method() === 'PUT') await page.waitForTimeout(400)
    await route.fallback()
  })
  await list.getByRole('button', { name: '一键批量处理' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(list).toContainText('暂无待办事项~')
})
