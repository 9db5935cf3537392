/*
 * Builds a stepped commission and saves it, watching the limits on the number of steps and the
 * request that goes out. The takeout group ends on a fixed amount, so its half-typed ladder must
 * not be sent, while the in-store ladder must be complete.
 */
import { expect, test } from '../fixtures'

test('a ladder has one to three whole steps, and a half-typed one stays out of the record', async ({ open }) => {
  const page = await open('/takeout/config/merchant/percent', { as: 'admin' })
  const takeout = page.getByRole('group', { name: '外卖订单抽成' })
  const inStore = page.getByRole('group', { name: '店内订单抽成' })
  const save = page.getByRole('button', { name: '保存配置' })

  await takeout.getByText('阶梯抽成').click()
  await expect(takeout.getByRole('button', { name: '删除' })).toBeDisabled()
  await takeout.getByLabel('订单满').pressSequentially('25')
  await takeout.getByRole('button', { name: '添加' }).click()
  await takeout.getByRole('button', { name: '添加' }).click()
  await expect(takeout.getByRole('button', { name: '添加' })).toBeDisabled()
  // The unfinished ladder survives a change of method and is there again on return. It is sent as
  // an empty `rake_balance` as long as the fixed amount is chosen.
  await takeout.getByText('固定金额').click()
  await takeout.getByText('阶梯抽成').click()
  await expect(takeout.getByLabel('订单满').first()).toHaveValue('25.00')
  await takeout.getByText('固定金额').click()
  await takeout.getByRole('textbox', { name: '固定金额' }).fill('2')

  await inStore.getByText('阶梯抽成').click()
  await save.click()
  await expect(page.getByText('抽成不能为空')).toBeVisible()
  // Zero is a valid figure for both fields; an empty one was refused above.
  await inStore.getByLabel('订单满').fill('0')
  await inStore.getByLabel('抽成', { exact: true }).fill('0')
  await page.getByRole('switch', { name: '是否设为默认' }).press('Space')
  // The wait is set up before the click, or a quick request could be missed.
  const sent = page.waitForRequest(/updateTakeoutSettleConfig/)
  await save.click()
  expect((await sent).postDataJSON()).toMatchObject({
    rake_method: 1,
    rake_balance: [],
    store_rake: { rake_method: 2, rake_balance: [{ price: 0, percent: 0 }] },
  })
  await expect(page.getByText('保存配置成功')).toBeVisible()
})
