import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { row, sentBy } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

const balanceLink = (page: Page, index = 0) => row(page, '罗启明').getByRole('button', { name: /余额/ }).nth(index)

test('a balance is set to 0 only by a typed 0, and nothing carries over to another account', async ({ open, demo }) => {
  const page = await open('/agent/list', { as: 'admin' })
  const drawer = page.getByRole('dialog', { name: '充值' })
  const confirm = drawer.getByRole('button', { name: '确认' })
  await balanceLink(page).click()
  await drawer.getByText('最终').click()
  await confirm.click()
  await expect(page.getByText('请输入金额')).toBeVisible()
  expect(demo.platform.seen.filter(({ path }) => path === 'agent/balance')).toEqual([])

  await drawer.getByLabel('金额').fill('88')
  await drawer.getByRole('button', { name: '取消' }).click()
  await balanceLink(page).click()
  await expect(drawer.getByLabel('金额')).toHaveValue('')
  await expect(drawer.getByRole('radio', { name: '增加' })).toBeChecked()
  await drawer.getByRole('button', { name: '取消' }).click()

  await expect(balanceLink(page)).not.toContainText('￥0.00')
  await balanceLink(page).click()
  await drawer.getByText('最终').click()
  await drawer.getByLabel('金额').fill('0')
  await expect(drawer.getByRole('alert')).toContainText('余额将改为 ￥0.00，比现在少')
  demo.platform.troubles.push({ path: 'agent/balance', times: 1, code: 50000, msg: '稍后再试' })
  await confirm.click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await confirm.click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(balanceLink(page)).toContainText('￥0.00')
})

for (const speed of answerSpeeds)
  test(`two clicks pay once (${speed} answer)`, async ({ open, demo }) => {
    const page = await open('/agent/list', { as: 'admin' })
    await balanceLink(page, 1).click()
    await page.getByLabel('金额').fill('12。5')
    await expectOneAction(demo, page.getByRole('button', { name: '确认' }), ['agent/balance'], speed)
    await expect(balanceLink(page, 1)).toContainText('￥12.50')
  })

test('a refused switch goes back; an agent is deleted only with the code', async ({ open, demo }) => {
  const page = await open('/agent/list', { as: 'admin' })
  await expect(row(page, '平台管理员').getByRole('button', { name: '删除' })).toBeDisabled()
  demo.platform.troubles.push({ path: 'agent/agentBase', times: 1, code: 50000, msg: '稍后再试' })
  await row(page, '韩冬').getByText('禁用').click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(row(page, '韩冬').getByRole('switch')).not.toBeChecked()

  // Another window has changed the payout account since the list was read.
  const agent = demo.platform.records.agents.get(4)
  Object.assign(agent, { bank_account: '6222', password: 'digest' })
  await outwaitClickGuard(page)
  const sent = await sentBy(page, 'agent/agentBase', () => row(page, '韩冬').getByText('禁用').click())
  expect(sent).not.toHaveProperty('password')
  await expect(page.getByText('修改成功')).toBeVisible()
  expect(agent).toMatchObject({ status: 1, bank_account: '6222' })

  await row(page, '韩冬').getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  const dialog = page.getByRole('dialog', { name: '验证码' })
  await expect(dialog).toBeVisible()
  await outwaitClickGuard(page)
  expect(await dialog.evaluate((element) => element.contains(document.activeElement))).toBe(true)
  await dialog.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('请输入验证码')).toBeVisible()
  await dialog.getByLabel('验证码').fill('123456')
  await dialog.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(row(page, '韩冬')).toHaveCount(0)
})
