/*
 * Goes through the decisions on riders' withdrawals: approving, rejecting and paying, one by one
 * or as a batch. Requests are found by their amount, both on the page and in the platform's
 * records. Several tests change a stored row after the page has loaded, which plays a colleague
 * who was faster, and then check that the page reports it and the stored decision stands.
 */
import type { Page } from '@playwright/test'
import ExcelJS from 'exceljs'
import { expect, test } from '../fixtures'
import { button, notice, row } from '../page'
import { answerSpeeds, expectOneAction } from '../twoClicks'

const address = '/takeout/finance/review/delivererWithdraw'
const tick = (page: Page, text: string) => row(page, text).locator('.el-checkbox').click()

test('a batch leaves out the requests that a colleague has handled', async ({ open, demo }) => {
  const page = await open(address, { as: 'admin' })
  // The first row with this amount is taken, so a test should use amounts that occur once.
  const stored = (money: number) => demo.platform.records.delivererWithdrawals.rows.find((one) => one.money === money)!
  await tick(page, '￥18.50')
  await button(page, '批量驳回').click()
  await expect(page.getByText('当前无可操作数据')).toBeVisible()

  await tick(page, '￥10.50')
  await tick(page, '￥11.50')
  await tick(page, '￥12.50')
  // The ￥18.50 ticked first still counts here: 18.5 + 10.5 + 11.5 + 12.5 = 53. Less the fee of 2,
  // that leaves 51.
  await expect(page.locator('.filter-bar')).toContainText('提现金额 ￥53手续费 ￥2实际到账 ￥51')
  await button(page, '批量驳回').click()
  const drawer = page.getByRole('dialog', { name: '驳回' })
  await drawer.getByLabel('驳回理由').fill('账户有误')
  // The drawer is already open, so the page still sends this request along with the other two. The
  // notice must then count 2 done and 1 handled before.
  stored(12.5).status = 2
  await drawer.getByRole('button', { name: '驳回' }).click()
  await expect(notice(page, '2条操作成功，另外1条此前已处理')).toBeVisible()
  await expect(row(page, '￥12.50')).not.toContainText('待审核')
  await expect(row(page, '￥11.50')).toContainText('已驳回')
  expect([stored(10.5), stored(11.5)]).toMatchObject(Array(2).fill({ status: 4, reject_remark: '账户有误' }))
  expect(stored(12.5).status).toBe(2)

  // A reason that nobody needs any more isn't kept, nor asked about.
  await row(page, '￥13.50').getByRole('button', { name: '驳回' }).click()
  // The reason typed for the batch must not turn up again for another request.
  await expect(drawer.getByLabel('驳回理由')).toHaveValue('')
  await drawer.getByLabel('驳回理由').fill('账户有误')
  // Again changed under the open drawer, this time for a single request: with nothing left to
  // reject, the drawer closes.
  stored(13.5).status = 4
  await drawer.getByRole('button', { name: '驳回' }).click()
  await expect(notice(page, '该提现申请已处理')).toBeVisible()
  await expect(drawer).toBeHidden()
})

test('a batch says how many of the ticked requests it decides on', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  for (const amount of ['￥10.50', '￥11.50', '￥18.50']) await tick(page, amount)
  await button(page, '批量驳回').click()
  const drawer = page.getByRole('dialog', { name: '驳回' })
  // 10.50 and 11.50 make 22; the ticked 18.50 isn't up for a decision and is left out of both
  // count and sum.
  await expect(drawer).toContainText('2项待审核，共￥22')
  await drawer.getByRole('button', { name: '取 消' }).click()
  await button(page, '批量通过').click()
  await expect(page.getByText('确定要通过吗？（2项待审核，共￥22')).toBeVisible()
})

test('ticks survive a single decision beside them, but not their own', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  for (const amount of ['￥10.50', '￥11.50', '￥12.50']) await tick(page, amount)
  await row(page, '￥12.50').getByRole('button', { name: '通过' }).click()
  await button(page, '确定').click()
  await expect(row(page, '￥12.50')).not.toContainText('待审核')
  // The decided row loses its tick, and the two others remain with 10.50 + 11.50 = 22.
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(2)
  await expect(page.locator('.filter-bar')).toContainText('提现金额 ￥22')
})

test('a payout that has arrived can no longer be rejected', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  // While the payout is under way, pointing at its state shows a code to scan.
  await row(page, '￥13.50').getByText('打款中').hover()
  await expect(page.getByRole('img', { name: '二维码' })).toBeVisible()
  await row(page, '￥13.50').getByRole('button', { name: '确认到账' }).click()
  await button(page, '确定').click()
  await expect(row(page, '￥13.50')).toContainText('已到账')
  await expect(row(page, '￥13.50').getByRole('button', { name: '驳回' })).toHaveCount(0)
})

test('an overdrawn area keeps its riders out of batches, and warns', async ({ open, demo }) => {
  // Every area is overdrawn, so it doesn't matter which rider's row is picked below.
  for (const area of demo.platform.records.areas.rows) area.mod_list![0]!.balance = -0.01
  const page = await open(address, { as: 'admin' })
  const risky = row(page, '￥-0.01').filter({ hasText: '待审核' }).first()
  await risky.getByRole('button', { name: '通过' }).click()
  await expect(page.getByText('配送员所属区域余额小于0，当前操作存在风险，确定要通过吗？')).toBeVisible()
  // A row without a checkbox can't get into a batch; the single approval stays possible, with the
  // warning.
  await expect(risky.getByRole('checkbox')).toHaveCount(0)
})

// Each speed gets a test of its own. It has to be part of the title, since Playwright refuses two
// tests with the same title in a file.
for (const speed of answerSpeeds)
  test(`two clicks pay once (${speed} answer)`, async ({ open, demo }) => {
    const page = await open(address, { as: 'admin' })
    await row(page, '￥10.50').getByRole('button', { name: '已打款' }).click()
    await expectOneAction(demo, button(page, '确定'), ['delivery/confirmWithdraw', 'delivery/checkWithdraw'], speed)
    await expect(row(page, '￥10.50')).toContainText('已打款')
  })

for (const speed of answerSpeeds)
  test(`two clicks approve a batch once (${speed} answer)`, async ({ open, demo }) => {
    const page = await open(address, { as: 'admin' })
    await tick(page, '￥10.50')
    await tick(page, '￥11.50')
    await button(page, '批量通过').click()
    await expectOneAction(demo, button(page, '确定'), ['delivery/checkWithdraw'], speed)
    await expect(row(page, '￥11.50')).not.toContainText('待审核')
    await expect(button(page, '查找')).toBeVisible()
  })

test('a request that somebody else has rejected meanwhile is not paid', async ({ open, demo }) => {
  const page = await open(address, { as: 'admin' })
  await row(page, '￥10.50').getByRole('button', { name: '通过' }).click()
  const stored = demo.platform.records.delivererWithdrawals.rows.find(({ money }) => money === 10.5)!
  // Rejected while the question is open, so the confirmation itself has to meet the refusal.
  stored.status = 4
  await button(page, '确定').click()
  await expect(page.getByRole('alert').filter({ hasText: '错误' })).toBeVisible()
  await expect(page.getByText('操作成功')).toHaveCount(0)
  // An error notice alone wouldn't prove that the rejection survived.
  expect(stored.status).toBe(4)
})

for (const [as, columns] of [
  ['admin', 15],
  ['agent', 12],
] as const)
  test(`the export of a period, as ${as}`, async ({ open }) => {
    // A start of 1000000 seconds lies in January 1970, so the period cuts off no request at its
    // beginning.
    const page = await open(`${address}?start_at=1000000`, { as, saved: { agent: { areaId: as === 'agent' ? 1 : 0 } } })
    // `match` gives an array with one string, which `Number` converts like the string itself:
    // ['37'] becomes 37.
    const total = Number((await page.getByText(/^共 \d+ 条$/).textContent())!.match(/\d+/))
    // Not awaited yet: the wait has to be in place before the click that starts the download.
    const download = page.waitForEvent('download')
    await button(page, '导出所筛选数据').click()
    const workbook = new ExcelJS.Workbook()
    await workbook.xlsx.readFile(await (await download).path())
    const sheet = workbook.worksheets[0]!
    // The header takes one row, so 37 requests would make 38 rows.
    expect([sheet.columnCount, sheet.rowCount]).toEqual([columns, total + 1])
    // A deleted rider belongs to no area any more.
    expect(sheet.getColumn(3).values.includes('已删除配送员')).toBe(as === 'admin')
  })
