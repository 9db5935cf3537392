/*
 * Checks how an activity's cost is split between platform, agent and merchant, in percent. The
 * first two are entered, the merchant gets what is left of 100, and a sum above 100 is refused.
 * Rows are edited in the list itself, while new merchants are added in a drawer that takes its
 * first shares from the address. The tests compare the screen with the live records in the demo
 * platform.
 */
import { expect, test } from '../fixtures'
import { outwaitClickGuard } from '../twoClicks'

const address = '/takeout/marketing/platform/merchantSubsidy'
const tooMuch = '总补贴比例不能超过100%哦~'

test('shares above the whole are refused, the rest is left to the merchant, and the switch sends nothing that is being typed', async ({
  open,
  demo,
}) => {
  const stored = demo.platform.records.subsidySplits.rows[0]!
  // A misleading stored share: the row must show 30%, worked out as 100 - 50 - 20, and not this 1.
  stored.merchant_subsidy = 1
  const page = await open(`${address}?activityId=1`, { as: 'admin' })
  const row = page.getByRole('row').filter({ hasText: stored.merchant.title })
  await expect(row).toContainText(/50%.*20%.*30%/)

  await row.getByRole('button', { name: '编辑' }).click()
  // With the agent's 20 this makes 110, so the save is refused and the 90 stays in the field.
  await row.getByRole('textbox', { name: '平台补贴' }).fill('90')
  await row.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText(tooMuch)).toBeVisible()
  // The switch is pressed through its parent element. It is saved at once, and the unsaved 90 must
  // not go with it: the stored platform share remains 50.
  await row.getByRole('switch').locator('..').click()
  await expect.poll(() => stored).toMatchObject({ platform_subsidy: 50, is_join: 2 })
  await expect(page.getByText('保存成功')).toBeVisible()

  await row.getByRole('textbox', { name: '平台补贴' }).fill('60')
  // 100 - 60 - 20 leaves 20, recalculated while typing.
  await expect(row.getByRole('textbox', { name: '商户补贴' })).toHaveValue('20')
  await row.getByRole('textbox', { name: '平台补贴' }).press('Enter')
  await expect(row).toContainText(/60%.*20%.*20%/)
  expect(stored).toMatchObject({ platform_subsidy: 60, merchant_subsidy: 20, is_join: 2 })

  // A shop that was stored with more than the whole can be taken out, not in.
  Object.assign(stored, { platform_subsidy: 150, is_join: 1 })
  // Searching again reads the changed record into the list.
  await page.getByRole('button', { name: '查找' }).click()
  await expect(row).toContainText('150%')
  await outwaitClickGuard(page)
  await row.getByRole('switch').locator('..').click()
  await expect.poll(() => stored.is_join).toBe(2)
})

test('a double click on "编辑" leaves the row open and saves nothing', async ({ open, demo }) => {
  const page = await open(`${address}?activityId=1`, { as: 'admin' })
  // Once a row is open it offers a button that saves, so the second click must neither save nor
  // close it.
  await page.getByRole('button', { name: '编辑' }).first().dblclick()
  await outwaitClickGuard(page)
  await expect(page.getByRole('textbox', { name: '平台补贴' })).toBeVisible()
  expect(demo.platform.seen.map(({ path }) => path)).not.toContain('merchant/activitySubsidy')
})

test('picked merchants start with the shares of the address, and never get a negative one', async ({ open, demo }) => {
  const page = await open(`${address}?activityId=2&platformSubsidy=10.5&agentSubsidy=5`, { as: 'admin' })
  await page.getByRole('button', { name: '添加商户' }).click()
  const drawer = page.getByRole('dialog', { name: '选择商户' })
  const share = (name: string) => drawer.getByRole('textbox', { name, exact: true })
  const save = drawer.getByRole('button', { name: '保存' })
  await save.click()
  await expect(page.getByText('请选择商户', { exact: true })).toBeVisible()

  await drawer.getByRole('row').nth(1).locator('label').click()
  await drawer.getByRole('button', { name: '确认选择' }).click()
  await expect(share('商户')).toHaveValue('85.00')
  // The extra digit is dropped, giving 99 and not 100. With the agent's 5 that makes 104, which is
  // refused; an emptied agent share counts as 0 and leaves 1 for the merchant.
  await share('平台').fill('990')
  await share('平台').blur()
  await expect(page.getByText('数值不能大于100')).toBeVisible()
  await expect(share('平台')).toHaveValue('99.00')
  await outwaitClickGuard(page)
  await save.click()
  await expect(page.getByText(tooMuch)).toBeVisible()

  await share('代理').fill('')
  await outwaitClickGuard(page)
  // Makes the next save fail once. The drawer has to keep its entries for a second try, and the
  // single record expected below shows that nothing was added twice.
  demo.platform.troubles.push({ path: 'merchant/activitySubsidyList', times: 1, code: 50000 })
  await save.click()
  await expect(page.getByText('错误', { exact: true })).toBeVisible()
  await outwaitClickGuard(page)
  await save.click()
  await expect(page.getByText('添加成功')).toBeVisible()
  expect(demo.platform.records.subsidySplits.rows.filter((row) => row.activity_id === 2)).toMatchObject([
    { platform_subsidy: 99, agent_subsidy: 0, merchant_subsidy: 1, is_join: 1 },
  ])
})

test('the address hides the shares; a merchant can still be removed', async ({ open }) => {
  const page = await open(`${address}?activityId=1&subsidy=false`, { as: 'agent', saved: { agent: { areaId: 1 } } })
  await expect(page.getByRole('columnheader')).toHaveText(['商户信息', '是否参加活动', '操作'])
  await page.getByRole('button', { name: '删除' }).first().click()
  await page.getByRole('button', { name: '确定' }).click()
  // One of five merchants is gone. Without shares there is nothing to edit, so that button is
  // missing altogether.
  await expect(page.getByRole('button', { name: '删除' })).toHaveCount(4)
  await expect(page.getByRole('button', { name: '编辑' })).toHaveCount(0)
})
