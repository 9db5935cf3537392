import type { Page } from '@playwright/test'
import { chooseOption, expect, test } from '../fixtures'
import { chooseRadio, holdAnswer } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

const editor = '/takeout/marketing/platform/full_reduction/addFullReduction'
const tab = (page: Page, name: string) => page.getByRole('tab', { name })

async function fillTier(page: Page) {
  await page.getByPlaceholder('门槛金额').fill('30')
  await page.getByPlaceholder('优惠金额').fill('5')
}
async function submit(page: Page) {
  const sent = page.waitForRequest((request) => request.method() === 'PUT' && request.url().endsWith('/fullReduction'))
  await page.getByRole('button', { name: '提交' }).click()
  return (await sent).postDataJSON()
}

test('from the centre through the editor to its special merchants', async ({ open, demo }) => {
  const page = await open('/takeout/marketing/platform/allActivity', { as: 'admin' })
  await page.getByRole('article', { name: '满减活动' }).getByRole('button', { name: '创建' }).click()
  await fillTier(page)
  await page.getByRole('textbox', { name: '平台补贴' }).fill('2')
  await page.getByPlaceholder('开始日期').first().fill('2030-05-01 00:00:00')
  await page.getByPlaceholder('结束日期').first().fill('2030-05-01 23:59:59')
  await page.keyboard.press('Enter')
  await tab(page, '活动限制').click()
  await chooseOption(page, '等级限制', '金卡会员')
  await tab(page, '活动报名').click()
  await chooseRadio(page, '是', '特殊商户设置')
  await chooseRadio(page, '是', '是否报名参加')
  await page.getByRole('button', { name: '选择标签' }).click()
  await page
    .getByRole('dialog', { name: '选择标签' })
    .getByRole('button', { name: '选择', exact: true })
    .first()
    .click()
  await expect(page.getByRole('button', { name: '提交后去设置商户补贴' })).toBeVisible()

  const answer = await holdAnswer(page, 'merchant/fullReduction')
  const { start_at, end_at, ...body } = await submit(page)
  // The page leaves with the answer, and what is typed until then would be lost.
  await expect(page.locator('form[inert]')).toBeVisible()
  answer()
  expect(end_at - start_at).toBe(86399)
  expect(body).toEqual({
    items: [{ fulfill: 30, reduction: 5, platform_subsidy: 2 }],
    select: 2,
    is_all: 2,
    is_week: 2,
    week_list: [],
    period_at: [{ s: '00:00', e: '23:59' }],
    scene: [1],
    level_id: 3,
    goods_share: 1,
    agent_subsidy: 0,
    agent_subsidy_max: 0,
    is_merchant: 1,
    is_join: 1,
    tag_id: expect.any(Number),
  })
  await expect(page.getByText('还没有添加商户')).toBeVisible()
  const { id } = demo.platform.records.activities.rows.at(-1)!
  await expect(page).toHaveURL(new RegExp(`merchantSubsidy\\?activityId=${id}&platformSubsidy=0&agentSubsidy=0$`))
})

test('checks run in order and open the tab at fault', async ({ open, demo }) => {
  const page = await open(editor, { as: 'admin' })
  const save = page.getByRole('button', { name: '提交' })
  await fillTier(page)
  await page.getByRole('textbox', { name: '平台补贴' }).fill('6')
  await save.click()
  await expect(page.getByRole('alert').getByText('平台和代理补贴合计不能超过优惠金额5.00元')).toBeVisible()
  await page.getByRole('textbox', { name: '平台补贴' }).fill('5')
  await page.getByRole('group', { name: '使用场景' }).getByText('外卖').click()
  await page.getByRole('switch', { name: '活动时间段' }).locator('..').click()
  await page.getByRole('button', { name: '添加', exact: true }).last().click()
  await tab(page, '活动报名').click()
  await chooseRadio(page, '是', '特殊商户设置')
  await tab(page, '活动限制').click()
  await chooseRadio(page, '指定区域', '生效区域')
  await expect(save).toHaveText('提交')

  await save.click()
  await expect(page.getByText('请选择区域', { exact: true })).toBeVisible()
  await chooseRadio(page, '所有', '生效区域')
  await outwaitClickGuard(page)
  await save.click()
  await expect(page.getByText('活动时间段格式不正确')).toBeVisible()
  // Switched off, the periods are sent all the same.
  await page.getByRole('switch', { name: '活动时间段' }).locator('..').click()
  await page.getByPlaceholder('门槛金额').fill('3')
  await outwaitClickGuard(page)
  await save.click()
  await expect(page.getByRole('alert').getByText('优惠金额不能大于门槛金额')).toBeVisible()
  await page.getByPlaceholder('门槛金额').fill('30')
  await save.click()
  await expect(page.locator('.el-form-item[data-refused]')).toContainText('活动时间段')
  await page.getByRole('switch', { name: '活动时间段' }).locator('..').click()
  await page.getByRole('button', { name: '删除' }).last().click()
  await outwaitClickGuard(page)
  await save.click()
  await expect(page.getByText('请至少选择一个使用场景')).toBeVisible()
  expect(demo.platform.seen.map(({ path }) => path)).not.toContain('merchant/fullReduction')
})

test('a shop sets no subsidies and stays on its side', async ({ open }) => {
  const page = await open('/business/marketing/merchant/full_reduction/addFullReduction', {
    as: 'merchant',
    saved: { merchant: { merchantId: 1 } },
  })
  await fillTier(page)
  await expect(page.getByText('不填默认由商户承担')).toHaveCount(0)
  const body = await submit(page)
  expect(body).toMatchObject({ is_merchant: 2, is_join: 2 })
  expect(body).not.toHaveProperty('is_all')
  await expect(page).toHaveURL(/#\/business\/(?!.*addFullReduction)/)
})

for (const speed of answerSpeeds)
  test(`two clicks create one activity (${speed} answer)`, async ({ open, demo }) => {
    const page = await open(editor, { as: 'agent', saved: { agent: { areaId: 1 } } })
    await fillTier(page)
    await expect(page.getByRole('textbox', { name: '平台补贴' })).toHaveCount(0)
    await page.getByRole('textbox', { name: '代理补贴' }).fill('1')
    await expectOneAction(demo, page.getByRole('button', { name: '提交' }), ['merchant/fullReduction'], speed)
    await expect(page).toHaveURL(/#\/takeout\/marketing\/(?!.*addFullReduction)/)
  })
