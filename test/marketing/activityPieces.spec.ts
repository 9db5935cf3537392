import type { Locator, Page } from '@playwright/test'
import { expect, selectBox, test } from '../fixtures'
import { button, chooseRadio, notice, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const sample = (page: Page, name: string) => page.getByRole('region', { name })
const lastTold = (card: Locator) => card.getByRole('list', { name: '事件' }).getByRole('listitem').first()
const samples = '/demo/components/?as=admin#'

test("several of one shop's activities are chosen, in the order of choosing", async ({ open }) => {
  const card = sample(await open(`${samples}/activities/ActivitySelect`), 'ActivitySelect')
  await expect(card).toContainText(/共[1-9]\d*个营销活动/)
  await expect(card.getByRole('button', { name: '查找' })).toHaveCount(0)
  for (const name of ['门店新客立减', '开业满减', '老街回头客红包', '门店新客立减'])
    await card.getByRole('row', { name }).getByRole('button').click()
  await card.getByRole('button', { name: '同步' }).click()
  await expect(lastTold(card)).toHaveText('getActivityList [12,14]')
})

test('each crowd keeps its own ids', async ({ open }) => {
  const card = sample(await open(`${samples}/activities/CrowdFields`), 'CrowdFields')
  await expect(card.getByText('学生', { exact: true })).toBeVisible()
  await card.getByText('粉丝群', { exact: true }).click()
  await expect(lastTold(card)).toHaveText('ids []')
  await card.getByRole('radiogroup').getByText('会员组').click()
  await expect(lastTold(card)).toHaveText('ids [2]')
})

test('a fan group that is typed but not picked holds up the promotion; Enter picks it', async ({ open }) => {
  const page = await open('/takeout/marketing/platform/delivery_reduction/addDeliveryReduction', { as: 'admin' })
  await page.getByPlaceholder('门槛金额').fill('20')
  await page.getByPlaceholder('优惠比例').fill('10')
  await page.getByPlaceholder('最大优惠金额').fill('3')
  await page.getByRole('tab', { name: '活动限制' }).click()
  await chooseRadio(page, '粉丝群', '适用人群')
  const groups = selectBox(page, '选择粉丝群')
  await groups.click()
  await expect(page.getByRole('option', { name: '学府路' })).toBeVisible()
  const type = async (name: string, ...keys: string[]) => {
    await groups.getByRole('combobox').fill(name)
    for (const key of keys) await page.keyboard.press(key)
  }
  // The list covers the button.
  await type('梧桐里', 'Tab')
  await button(page, '提交').click()
  await expect(notice(page, '请从列表中选择')).toBeVisible()
  await type('梧桐里', 'Enter', 'Tab')
  await outwaitClickGuard(page)
  const sent = await sentBy(page, 'deliveryReduction', () => button(page, '提交').click())
  expect(sent).toMatchObject({ crowd: 7, chat_list: ['wr53090000000006'] })
})

test('the single mode shows the given shop and picks by a click on a row', async ({ open, demo }) => {
  const card = sample(await open(`${samples}/activities/MerchantSelectSubsidy`), 'MerchantSelectSubsidy')
  await expect(card.locator('.chosen-card')).toContainText(demo.platform.records.merchants.get(2).title)
  await card.getByRole('cell').first().click()
  await expect(lastTold(card)).toHaveText(/^merchant \d+$/)
})

test('the link selector picks a shared red packet', async ({ open }) => {
  const page = await open('/takeout/marketing/platform/full_reduction/addFullReduction', { as: 'admin' })
  await page.getByRole('tab', { name: '活动限制' }).click()
  await page.getByRole('button', { name: '选择链接' }).click()
  const kind = page.getByText('红包领取', { exact: true })
  await page.getByRole('dialog').getByText('外卖').first().click()
  await kind.click()
  await page.getByRole('button', { name: '选择活动' }).click()
  await page.getByRole('row', { name: '分享有礼' }).getByRole('button', { name: '确认' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('group', { name: '活动引导' })).toContainText('红包领取')
})
