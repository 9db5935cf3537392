/*
 * Tests a chain from both ends: the platform sets its size and adds or releases a branch, and the
 * main store's owner sets commissions and copies settings to branches. Shop 1 is the main store
 * throughout. The records are changed while the page is open, to check that a save keeps what was
 * altered elsewhere.
 */
import { expect, test } from '../fixtures'
import { button, row } from '../page'
import { tick, turn } from './helpers'

const address = '/business/config/index/chain?mid=1'

test('the platform builds a chain', async ({ open, demo: { platform } }) => {
  const { merchants } = platform.records
  const shop = merchants.get(6)
  const page = await open(address, { as: 'admin' })
  const confirm = () => button(page, '确定').click()

  await button(page, '修改').click()
  await page.getByLabel('请输入最大门店数，0为不限').fill('1.5')
  await expect(page.getByText('请输入正整数或0')).toBeVisible()
  // A leading plus sign is accepted and stored as the number 5, while 1.5 was refused above.
  await page.getByLabel('请输入最大门店数，0为不限').fill('+5')
  // Another window has changed the kind, which travels with the number.
  merchants.get(1).chain_type = 1
  await confirm()
  await expect(page.getByRole('dialog')).toBeHidden()
  expect(merchants.get(1)).toMatchObject({ chain_num: 5, chain_type: 1 })

  await button(page, '添加分店').click()
  await confirm()
  await expect(page.getByRole('alert').getByText('请选择商户')).toBeVisible()
  await tick(page, shop.title)
  // Choosing takes two steps: this button hands the ticked shop to the first dialog, and `confirm`
  // then adds it.
  await button(page, '确认选择').click()
  await confirm()
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(row(page, shop.title), '直营店').click()
  // Waits for the page to show the new kind, because the check of the record below doesn't retry.
  await expect(button(row(page, shop.title), '直营店')).toHaveAttribute('aria-pressed', 'true')
  expect(shop).toMatchObject({ pid: 1, chain_type: 2 })

  await button(row(page, shop.title), '解绑').click()
  await confirm()
  await expect(row(page, shop.title)).toBeHidden()
})

test("the main store's owner sets commissions and batch settings", async ({ open, demo: { platform } }) => {
  const { merchants } = platform.records
  const branch = merchants.get(4)
  const ladder = [{ price: 10, percent: 3 }]
  // Only one of the commission parts is stored. Saving must keep this ladder and fill in the parts
  // that are missing.
  branch.chain_rake = { store_rake: { rake_method: 1, rake_balance: ladder } }
  const page = await open(address, { as: 'merchant' })
  await expect(button(row(page, branch.title), '加盟店')).toBeDisabled()

  // Set after the list was read, so the page still knows the old kind; the save must leave the 1
  // in place.
  branch.chain_type = 1
  await button(row(page, branch.title), '编辑').click()
  await page.getByText('阶梯抽成').first().click()
  await button(page, '确认').click()
  // A ladder without any rung is refused.
  await expect(page.getByText('抽成不能为空')).toBeVisible()
  await page.getByLabel('订单满').fill('30')
  await page.getByLabel('抽成', { exact: true }).fill('4')
  await turn(page, '连锁余额')
  await button(page, '确认').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  // The kind set behind the page is kept, and no `store_chain_rake` ends up on the shop's record.
  expect([branch.is_chain_balance, branch.store_chain_rake, branch.chain_type]).toEqual([1, undefined, 1])
  expect(branch.chain_rake).toMatchObject({
    takeout_rake: { rake_method: 2, rake_balance: [{ price: 30, percent: 4 }] },
    store_rake: { rake_balance: ladder },
    fpay_rake: { rake_percent_types: [] },
  })

  await button(page, '批量设置').click()
  await button(page, '确定').click()
  await expect(page.getByText('请选择设置内容')).toBeVisible()
  await button(page, '使用本店的门店LOGO').click()
  await button(page, '确定').click()
  await button(page.getByRole('dialog', { name: '提示' }), '确定').click()
  await expect(page.getByText('批量设置成功')).toBeVisible()
  expect(merchants.get(5).thumb).toBe(merchants.get(1).thumb)
  // Copying the logo must not blank settings that weren't chosen, such as the title.
  expect(merchants.get(5).title).not.toBe('')

  await button(page, '批量设置').click()
  // The choice from the last batch must not be carried over into a new one.
  await expect(page.getByRole('checkbox', { name: '门店LOGO' })).not.toBeChecked()
})
