/*
 * Drives the member pages in a browser through Playwright: lists, bills, recharges, addresses,
 * levels and points. The tests open a page in a given role, act on it through roles and visible
 * texts, then check the page, the requests it sends or the demo platform's records. Those records
 * are read and changed straight from the test, so they show what was stored and not just what is
 * displayed. Some tests queue a refusal or hold a request back before acting, which has to happen
 * before the step that sends it.
 */
import type { Page } from '@playwright/test'
import ExcelJS from 'exceljs'
import { chooseOption, expect, goTo, test } from '../fixtures'
import { button } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

/**
 * Looks inside the table body, so a header row outside it doesn't shift the indexes: `nth(0)` is
 * the first line of data.
 */
const rows = (page: Page) => page.locator('.el-table__body').getByRole('row')
/**
 * The saved id has to agree with the `merchant_id` of 1 that the ban test looks for in the
 * records.
 */
const inShop = { as: 'merchant', saved: { merchant: { merchantId: 1 } } } as const

async function exported(page: Page, name: string) {
  // The wait starts before the click and is awaited after it, because a download that began
  // earlier than the wait would be missed.
  const download = page.waitForEvent('download')
  await button(page, name).click()
  const workbook = new ExcelJS.Workbook()
  await workbook.xlsx.readFile(await (await download).path())
  // ExcelJS counts rows and columns from 1, so index 0 is a hole in both arrays. `flatMap` skips
  // the missing row, and `slice(1)` drops the missing cell, which puts column A at index 0. The
  // extra brackets matter: `flatMap` flattens one level, and without them the rows would run
  // together into one list of cells.
  return workbook.worksheets[0]!.getSheetValues().flatMap((row) => [(row as unknown[]).slice(1)])
}

test('a list that was opened in a narrow window has its row buttons when that widens', async ({ open, page }) => {
  // The narrow size is set before the page opens, so the list is first laid out without room and
  // has to recover later.
  await page.setViewportSize({ width: 760, height: 900 })
  await open('/dashboard', { as: 'admin' })
  await expect(button(page, '展开菜单')).toBeVisible()
  await goTo(page, '/member/list')
  // Being in the document is enough here, because at 760 pixels the button may lie outside the
  // visible part.
  await expect(button(rows(page).first(), '删除')).toBeAttached()
  await page.setViewportSize({ width: 1024, height: 600 })
  await expect(page.getByRole('columnheader', { name: '注册时间' })).toHaveCount(0)
  // A ratio of 1 asks for the whole header cell in view, so a column that is cut off at the edge
  // fails.
  await expect(page.getByRole('columnheader', { name: '操作' })).toBeInViewport({ ratio: 1 })
})

test('ticked members are exported with their names, and moved into a group', async ({ open, demo }) => {
  const page = await open('/member/list', { as: 'admin' })
  const { members } = demo.platform.records
  for (const index of [0, 1]) await rows(page).nth(index).locator('.el-checkbox').click()
  const [header, first] = await exported(page, '导出')
  expect(header).toEqual(['ID', '用户名', '手机号', '注册时间', '余额', '膨胀金', '积分'])
  // The list starts with the highest id: the first ticked row is member 500 and the second 499,
  // the two that are checked for their group below.
  expect(first!.slice(0, 2)).toEqual([500, members.get(500).user_name])

  await button(page, '选择分组').click()
  await page.getByRole('menuitem', { name: '企业团餐' }).click()
  await button(page, '添加到 企业团餐').click()
  // The comparison of the records below doesn't retry, so the page is waited for first.
  await expect(button(page, '查找')).toBeVisible()
  expect([members.get(500).group_id, members.get(499).group_id]).toEqual([5, 5])
})

test('in a narrow window columns leave whole, and the chosen one comes back', async ({ open, page }) => {
  await page.setViewportSize({ width: 1024, height: 800 })
  await open('/member/list', { as: 'admin' })
  // Returns a locator and not a result, so each check looks the column up afresh after the layout
  // has changed.
  const column = (name: string) => page.getByRole('columnheader', { name })
  await expect(column('余额')).toBeVisible()
  // `toBeHidden` also passes for a column that is not in the document, so it holds whether the
  // column is hidden or taken out.
  await expect(column('注册时间')).toBeHidden()
  await page.getByRole('button', { name: '列未显示' }).click()
  await page.getByLabel('显示的字段').getByText('注册时间').click()
  await expect(column('注册时间')).toBeVisible()
})

test('a shop bans by the member’s id and deletes by the membership’s', async ({ open, demo }) => {
  const { memberships } = demo.platform.records
  // The last stored membership of shop 1 is the one expected in the first row. It is the record
  // itself and no copy, so the ban shows in `newest.status` without another lookup.
  const newest = memberships.rows.filter((one) => one.merchant_id === 1).at(-1)!
  const page = await open('/business/member/list', inShop)
  await expect(page.getByRole('checkbox')).toHaveCount(0)
  await rows(page).first().getByRole('button', { name: '禁用' }).click()
  await expect(rows(page).first()).toContainText('解禁')
  expect(newest.status).toBe(2)
  await rows(page).first().getByRole('button', { name: '删除' }).click()
  await button(page, '确定').click()
  // Once the banned row is gone another membership moves up to first place, and that one isn't
  // banned.
  await expect(rows(page).first()).not.toContainText('解禁')
  // Looking up by the membership's own id shows that this very record was removed.
  expect(memberships.find(newest.id)).toBeUndefined()
})

test('while the list is read again after a ban, the next row answers clicks', async ({ open }) => {
  const page = await open('/business/member/list', inShop)
  await expect(rows(page)).toHaveCount(10)
  let answer = () => {}
  // A promise runs its function at once, so `answer` is already the real resolver when the route
  // is set up. Once it is called the promise stays resolved, and later requests on this route pass
  // without waiting.
  const answered = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/member/modMember?**', (route) => answered.then(() => route.continue()))
  await rows(page).first().getByRole('button', { name: '禁用' }).click()
  // The text of the first cell is kept because positions can shift; it identifies the second row
  // after the deletion.
  const next = await rows(page).nth(1).getByRole('cell').first().innerText()
  await rows(page).nth(1).getByRole('button', { name: '删除' }).click()
  // The question has to appear while the held request is still unanswered, so this check must stay
  // ahead of `answer()`.
  await expect(page.getByText('确定要删除吗？')).toBeVisible()
  answer()
  await expect(rows(page).first()).toContainText('解禁')
  await button(page, '确定').click()
  // The remembered row must be the one that vanishes. An exact match keeps a longer text that
  // contains the same characters from counting.
  await expect(page.getByRole('cell', { name: next, exact: true })).toHaveCount(0)
})

test('bills: pages follow the last search, and the export takes every page', async ({ open }) => {
  const page = await open('/takeout/member/bill', { as: 'admin' })
  await chooseOption(page, '账单类型', '用户支付')
  await page.getByPlaceholder('开始日期').click()
  await button(page, '最近三个月').click()
  // Each call starts a new wait, so one request can't satisfy both the paging and the search.
  const asked = () => page.waitForRequest(/member\/logFilter/).then((request) => request.url())
  // `Promise.all` begins the wait before the click, so a quickly sent request isn't missed.
  const [byPage] = await Promise.all([asked(), page.getByRole('listitem', { name: '第 2 页' }).click()])
  const [bySearch] = await Promise.all([asked(), page.getByPlaceholder('请输入用户ID').press('Enter')])
  // The dates were picked but not yet searched for. Going to page 2 therefore leaves `start_at`
  // out, and pressing Enter in the search field sends it.
  expect([byPage.includes('start_at'), bySearch.includes('start_at')]).toEqual([false, true])

  const [header, ...lines] = await exported(page, '导出所筛选数据')
  expect(header).toHaveLength(11)
  // The line count of the file is held against the total on the page. As the list has a second
  // page, an export of the visible page alone would come out too short.
  await expect(page.getByText(`共 ${lines.length} 条`)).toBeVisible()
  // Index 6 is the column with the bill type. A set drops repeats, so one stray type among the
  // lines would make it larger and fail the test.
  expect(new Set(lines.map((line) => line[6]))).toEqual(new Set(['用户支付']))
})

// Makes one test per answer speed, so that a failure names the speed it happened at.
for (const speed of answerSpeeds)
  test(`two clicks refund a recharge once (${speed} answer)`, async ({ open, demo }) => {
    const page = await open('/takeout/member/recharge', { as: 'admin' })
    await rows(page).filter({ hasText: '充值成功' }).first().getByRole('button', { name: '退款' }).click()
    await expectOneAction(demo, button(page, '确定'), ['order/refundRecharge'], speed)
    await expect(rows(page).filter({ hasText: '充值退款' })).toHaveCount(2)
  })

test('the payment check tells paid from unpaid', async ({ open }) => {
  const page = await open('/takeout/member/recharge', { as: 'admin' })
  // The first payment isn't found and its recharge stays as it was; the second is found and turns
  // into a successful one.
  for (const [amount, notice, state] of [
    ['30.00', '未查询到支付记录', '支付中'],
    ['20.00', '确认支付', '充值成功'],
  ] as const) {
    // The amount stays the same while the state changes, so the locator still finds its row
    // afterwards. Without the exact match, 30.00 would also be found in 130.00.
    const row = rows(page).filter({ has: page.getByText(amount, { exact: true }) })
    await row.getByRole('button', { name: '确认支付' }).click()
    await button(page, '确定').click()
    await expect(page.getByRole('alert').filter({ hasText: notice })).toBeVisible()
    await expect(row).toContainText(state)
  }
})

test('an address is edited on a copy, and a floor must be chosen anew', async ({ open, demo }) => {
  const page = await open('/takeout/member/detail/1', { as: 'admin' })
  await page.getByRole('tab', { name: '收货地址' }).click()
  await rows(page).filter({ hasText: '创新大厦' }).getByRole('button', { name: '编辑' }).click()
  const editor = page.getByRole('dialog', { name: '编辑地址' })
  await editor.getByRole('button', { name: '选择' }).click()
  const floors = page.getByRole('dialog', { name: '选择楼层' })
  // Confirming straight after opening must be refused: the floor has to be picked in this dialog
  // before it can be confirmed.
  await floors.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('请选择楼层')).toBeVisible()
  // Cancelling the floor dialog leaves the address editor open, and the rest of the address can
  // still be saved.
  await floors.getByRole('button', { name: '取消' }).click()
  await editor.getByLabel('详细地址').fill('前台')
  await editor.getByRole('button', { name: '保存' }).click()
  await expect(rows(page).filter({ hasText: '创新大厦' })).toContainText('前台')
  expect(demo.platform.records.addresses.rows[0]).toMatchObject({ address: '前台', uid: 1 })
})

test('a level is added under a free rank; unread settings can’t be saved', async ({ open, demo }) => {
  // The refusal is used up by the first reading of the score settings, so the reload near the end
  // gets through. It is queued before the page opens, as the reading may begin at once.
  demo.platform.troubles.push({ path: 'merchant/fetchMemberScoreConfig', times: 1, code: 50000, msg: '稍后再试' })
  const page = await open('/member/level', { as: 'admin' })
  await expect(rows(page)).toHaveCount(4)
  await button(page, '添加').click()
  const drawer = page.getByRole('dialog', { name: '添加' })
  await drawer.getByRole('switch', { name: '生效周期' }).locator('..').click()
  await drawer.getByRole('button', { name: '保存' }).click()
  // Both faults must show after one attempt to save, not one after the other.
  for (const fault of ['请输入等级名称', '请选择星期']) await expect(drawer.getByText(fault)).toBeVisible()
  await drawer.getByText('周六').click()
  await drawer.getByLabel('名称').fill('钻石会员')
  await drawer.getByRole('button', { name: '保存' }).click()
  // The rank that the form offers by itself is already taken, so the save is refused until rank 5
  // is chosen.
  await expect(page.getByText('该用户等级已存在')).toBeVisible()
  await chooseOption(drawer, '等级', '5级')
  await drawer.getByRole('button', { name: '保存' }).click()
  await expect(rows(page).filter({ hasText: '钻石会员' })).toContainText('启用')
  expect(demo.platform.records.memberLevels.rows.at(-1)).toMatchObject({ level: 5, disabled: 0, scene: [1] })

  await page.getByRole('tab', { name: '等级成长设置' }).click()
  // Without the stored settings there is no save button, so an unread form can't overwrite them.
  await expect(button(page, '保存')).toHaveCount(0)
  await button(page, '重新加载').click()
  await button(page, '保存').click()
  await expect(page.getByText('保存成功')).toBeVisible()
})

test('an address takes a place only from its own opening of the map', async ({ open, demo }) => {
  const page = await open('/takeout/member/address', { as: 'admin' })
  const editor = page.getByRole('dialog', { name: '编辑地址' })
  const map = page.getByRole('dialog', { name: '地图选点' })
  const save = async () => {
    // The map's buttons stood at the same place.
    await outwaitClickGuard(page)
    // Started before the click for the same reason as a download: the request may leave at once.
    // It matches on the method alone, so the next PUT of the page is the one that counts.
    const sent = page.waitForRequest((request) => request.method() === 'PUT')
    await editor.getByRole('button', { name: '保存' }).click()
    await expect(editor).toBeHidden()
    return (await sent).postDataJSON()
  }
  // Saving changes the records in place, so a deep copy taken beforehand is what the sent values
  // are compared with.
  const stored = structuredClone(demo.platform.records.addresses.rows)
  // Finds the old address by the id in the sent body, so the test needn't know which address
  // stands in which row.
  const storedAs = ({ id }: { id: number }) => stored.find((address) => address.id === id)!

  await rows(page).nth(1).getByRole('button', { name: '编辑' }).click()
  await editor.getByRole('button', { name: '定位' }).click()
  await map.getByRole('button', { name: '确认' }).click()
  const located = await save()
  expect(located.poi_address).not.toBe(storedAs(located).poi_address)
  // Four digits allow a difference below 0.00005. The described place changes while the point
  // stays practically the same; `Number` makes the comparison work for text as well.
  expect(Number(located.latitude)).toBeCloseTo(Number(storedAs(located).latitude), 4)

  // From here on the map reports nothing.
  await page.evaluate('AMapUI.loadUI = () => {}')
  await rows(page).nth(2).getByRole('button', { name: '编辑' }).click()
  await editor.getByRole('button', { name: '定位' }).click()
  // The place confirmed for the previous address must not count here: nothing was reported in this
  // opening, so there is nothing to confirm.
  await expect(map.getByRole('button', { name: '确认' })).toBeDisabled()
  await map.getByRole('button', { name: '取消' }).click()
  const untouched = await save()
  const { poi_address, latitude, longitude } = storedAs(untouched)
  // After the cancelled map the address goes out with the place it had before.
  expect(untouched).toMatchObject({ poi_address, latitude, longitude })
})

test('the module filter narrows the platform’s members', async ({ open, demo }) => {
  // The expected total is worked out from the records: a member counts when `inviter_id` is set,
  // and 0 or a missing value doesn't count.
  const invited = demo.platform.records.members.rows.filter((one) => one.inviter_id).length
  const page = await open('/member/list', { as: 'admin' })
  await chooseOption(page, '模块', 'SCRM')
  await button(page, '查找').click()
  await expect(page.getByText(`共 ${invited} 条`)).toBeVisible()
})

for (const [address, account] of [
  ['/takeout/member/score', { as: 'agent', saved: { agent: { areaId: 1 } } }],
  ['/business/member/score', inShop],
] as const)
  test(`points lead to their order at ${address}`, async ({ open }) => {
    const page = await open(address, account)
    // Asking for an enabled button leaves out the rows whose order button is disabled.
    const link = page.getByRole('button', { name: '查看订单', disabled: false })
    const row = rows(page).filter({ has: link }).first()
    await expect(row).toContainText(/\+\d+/)
    const orderNumber = await row.getByRole('cell').nth(1).innerText()
    // Playwright refuses a click that matches several elements, so this also requires the row to
    // have a single button.
    await row.getByRole('button').click()
    await expect(page.getByRole('dialog', { name: '订单详细' })).toContainText(orderNumber)
  })
