/*
 * Walks an admin through deletions and checks that the question names what would be lost along
 * with the record. Where exact sums are expected, a test plants or reads them in
 * demo.platform.records, then opens the screen and compares the dialog's text with them. The
 * planting has to come before the screen is opened, or the page may show older figures.
 * outwaitClickGuard stands between clicks where the second lands on something the first brought
 * up.
 */
import { expect, goTo, test } from '../fixtures'
import { button, row } from '../page'
import { outwaitClickGuard } from '../twoClicks'

for (const [what, address, name, remove] of [
  ['a team', '/takeout/delivery/team/teamList', '城西专送队', '删除团队'],
  ['an app', '/sv/app/appList', '美团', '删除APP'],
] as const)
  test(`the question before ${what} is deleted counts its shops, or says that these can't be read`, async ({
    open,
    demo,
  }) => {
    const page = await open(address, { as: 'admin' })
    const question = page.getByRole('dialog', { name: '提示' })
    const listed = row(page, name).first()
    await button(listed, remove).click()
    // \d+ demands a real count, so the wording for an unreadable count can't pass here.
    await expect(question).toContainText(/将一并失去：签约商户 \d+ 家/)
    await outwaitClickGuard(page)
    await button(question, '不用了').click()
    // The same locator finds the next question too, so this one must be gone before the text is
    // checked again.
    await expect(question).toBeHidden()

    // Both paths are refused in both runs, so the body needn't know which screen reads which.
    for (const path of ['delivery/teamMerchantList', 'developer/appBindMerchantList'])
      demo.platform.troubles.push({ path, times: 1, code: 40003, msg: '没有权限' })
    await outwaitClickGuard(page)
    await button(listed, remove).click()
    await expect(question).toContainText('将一并失去：签约商户（未能读取）')
    // count() doesn't wait, so it runs only once the question is up: the refusal belongs in the
    // question, not in a message of its own.
    expect(await page.getByText('没有权限').count()).toBe(0)
  })

test('a promoter and an agent are not deleted without a word about their money', async ({ open, demo }) => {
  const { distributors, distributorWithdrawals, members } = demo.platform.records
  // Status 1 is what the question calls 待审核提现; mid ties the withdrawal to the distributor's
  // member_id.
  const { mid, balance } = distributorWithdrawals.rows.find(({ status }) => status === 1)!
  distributors.rows.find(({ member_id }) => member_id === mid)!.balance = 12.5
  const page = await open('/scrm/promotion/distributor/list', { as: 'admin' })
  await page.getByPlaceholder('请输入用户名称/手机号/用户ID').fill(members.get(mid).mobile)
  await page.keyboard.press('Enter')
  // One row has to be left before the click, as 删除 is looked for in the whole page.
  await expect(page.locator('.el-table__body tr')).toHaveCount(1)
  await button(page, '删除').click()
  const losses = `推广余额 ￥12.50，待审核提现 ￥${Number(balance).toFixed(2)}`
  await expect(page.getByRole('dialog', { name: '删除推广员' })).toContainText(losses)

  await open('/agent/list')
  await button(row(page, '罗启明'), '删除').click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  // The loss is told at the second step, beside the code, not in the first confirmation.
  await expect(page.getByRole('dialog', { name: '验证码' })).toContainText(/「罗启明」。将一并失去：区域 .+，余额 ￥/)
})

test('a shop is not deleted without a word about its orders, nor for good without one about its money', async ({
  open,
  demo,
}) => {
  const { merchantAccounts, merchantWithdrawals } = demo.platform.records
  const page = await open('/takeout/merchant/base/list', { as: 'admin' })
  const shop = row(page, '老街牛肉面（总店）')
  await button(shop, '删除').click()
  // The loose pattern fits the question in the list and the one in the recycle bin alike.
  const question = page.getByRole('dialog', { name: /删除/ })
  await expect(question).toContainText(/将一并失去：未完成订单 \d+ 单/)
  await outwaitClickGuard(page)
  await button(question, '确定').click()
  await expect(shop).toHaveCount(0)

  Object.assign(
    merchantAccounts.rows.find(({ merchant_id }) => merchant_id === 1)!,
    { balance: 12.5, delivery_balance: 0 },
  )
  // Only this shop's withdrawals with status 1 count: 20 and 5.5 would be expected as ￥25.50. The
  // delivery balance of 0 gets no words between the two sums.
  const own = merchantWithdrawals.rows.filter(({ merchant_id, status }) => merchant_id === 1 && status === 1)
  const pending = own.reduce((sum, { money }) => sum + Number(money), 0)
  await goTo(page, '/store/merchant/base/recycle')
  await button(shop, '彻底删除').click()
  await expect(question).toContainText(`将一并失去：余额 ￥12.50，待审核提现 ￥${pending.toFixed(2)}`)
})

test('an agent loses neither an area nor a module without a word about its money', async ({ open, demo }) => {
  const [first, second] = [demo.platform.records.areas.get(1), demo.platform.records.areas.get(2)]
  first.mod_list![1]!.balance = 7.5
  second.mod_list![0]!.balance = 30
  const page = await open('/agent/edit/1', { as: 'admin' })
  await button(page, `转让${second.title}`).click()
  await button(row(page, '罗启明'), '选择').click()
  await button(page, '确认转让').click()
  const handover = page.getByRole('dialog', { name: '转让区域', exact: true })
  await expect(handover).toContainText(/将一并失去：余额 ￥\d+/)
  await outwaitClickGuard(page)
  // The transfer is called off, so the second area is still there to be deleted below.
  await button(handover, '取消').click()
  await page.keyboard.press('Escape')

  await button(page, `编辑${first.title}`).click()
  // Unticking the module asks nothing yet; its balance turns up in the question at 保存设置, together
  // with the deleted area.
  await page.getByRole('dialog').getByRole('checkbox', { name: first.mod_list![1]!.title }).click()
  await button(page, '完成').click()
  await button(page, `删除${second.title}`).click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  const question = page.getByRole('dialog', { name: '提示' })
  await expect(question).toContainText(`${first.title}的${first.mod_list![1]!.title}余额 ￥7.50`)
  await expect(question).toContainText(`${second.title}（余额 ￥`)
  await outwaitClickGuard(page)
  await button(question, '取消').click()
  // Confirming the area's deletion changed only the form: with the save cancelled, the record must
  // still exist.
  expect(demo.platform.records.areas.find(2)).toBeDefined()
})
