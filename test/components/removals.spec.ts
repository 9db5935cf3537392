import { expect, test } from '../fixtures'
import { button, row } from '../page'
import { outwaitClickGuard } from '../twoClicks'

for (const [what, address, name, remove] of [
  ['a team', '/takeout/delivery/team/teamList', '城西专送队', '删除团队'],
  ['an app', '/sv/app/appList', '美团', '删除APP'],
] as const)
  test(`the question before ${what} is deleted counts its shops, where these can be read`, async ({ open, demo }) => {
    const page = await open(address, { as: 'admin' })
    const question = page.getByRole('dialog', { name: '提示' })
    const listed = row(page, name).first()
    await button(listed, remove).click()
    await expect(question).toContainText(/将一并失去：签约商户 \d+ 家/)
    await outwaitClickGuard(page)
    await button(question, '不用了').click()
    await expect(question).toBeHidden()

    for (const path of ['delivery/teamMerchantList', 'developer/appBindMerchantList'])
      demo.platform.troubles.push({ path, times: 1, code: 40003, msg: '没有权限' })
    await outwaitClickGuard(page)
    await button(listed, remove).click()
    await expect(question).toContainText(/吗？确定/)
    expect(await page.getByText('没有权限').count()).toBe(0)
  })

test('a promoter and an agent are not deleted without a word about their money', async ({ open, demo }) => {
  const { distributors, distributorWithdrawals, members } = demo.platform.records
  const { mid, balance } = distributorWithdrawals.rows.find(({ status }) => status === 1)!
  distributors.rows.find(({ member_id }) => member_id === mid)!.balance = 12.5
  const page = await open('/scrm/promotion/distributor/list', { as: 'admin' })
  await page.getByPlaceholder('请输入用户名称/手机号/用户ID').fill(members.get(mid).mobile)
  await page.keyboard.press('Enter')
  await expect(page.locator('.el-table__body tr')).toHaveCount(1)
  await button(page, '删除').click()
  const losses = `推广余额 ￥12.50，待审核提现 ￥${Number(balance).toFixed(2)}`
  await expect(page.getByRole('dialog', { name: '删除推广员' })).toContainText(losses)

  await open('/agent/list')
  await button(row(page, '罗启明'), '删除').click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect(page.getByRole('dialog', { name: '验证码' })).toContainText(/「罗启明」。将一并失去：区域 .+，余额 ￥/)
})
