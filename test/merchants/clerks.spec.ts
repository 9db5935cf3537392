/*
 * Tests the upkeep of shop clerks: editing an account, binding a user, naming the owner, and
 * unbinding or deleting. The pages are used in the role of the platform and of a shop, and the
 * live clerk records show what was stored. Where a save has no message of its own to wait for, the
 * record is polled until it changes.
 */
import { md5 } from 'js-md5'
import { expect, test } from '../fixtures'
import { outwaitClickGuard } from '../twoClicks'

test('an empty password stays empty, a new one is checked and digested', async ({ open, demo }) => {
  const page = await open('/store/merchant/clerk/edit?id=2', { as: 'admin' })
  const clerk = demo.platform.records.clerks.get(2)
  const submit = page.getByRole('button', { name: '提交' })
  const password = page.getByPlaceholder('请输入密码')
  await password.fill('12345')
  await submit.click()
  await expect(page.getByText('密码不能少于6位')).toBeVisible()
  // Five characters without a repetition break two rules at once, and both messages must show.
  await expect(page.getByText('两次密码不相同')).toBeVisible()

  // Changes the record while the form is open; the save below must not overwrite it with the older
  // value.
  clerk.h5_wx_openid = 'scanned'
  await password.fill('')
  await page.getByLabel('支付宝账号').fill('zhou@example.com')
  await outwaitClickGuard(page)
  await submit.click()
  await expect(page.getByText('修改成功')).toBeVisible()
  expect(clerk).toMatchObject({ ali_account: 'zhou@example.com', h5_wx_openid: 'scanned' })
  // An empty field means that the password isn't touched, so nothing is stored for it, not even a
  // digest of the empty text.
  expect(clerk.password).toBeUndefined()

  await outwaitClickGuard(page)
  await password.fill('secret6')
  await page.getByLabel('确认密码').fill('secret6')
  await submit.click()
  // The message of the first save may still be on the page and would prove nothing, so the record
  // itself is polled.
  await expect.poll(() => clerk.password).toBe(md5('secret6'))
  await expect(password).toHaveValue('')
})

test('a shop binds a user as its clerk and makes that clerk its only owner', async ({ open, demo }) => {
  const { members, clerks } = demo.platform.records
  // Looks for a user with a name and a mobile number who isn't a clerk yet, so the test doesn't
  // depend on a fixed id.
  const user = members.rows.find(
    ({ id, real_name, mobile }) => real_name && mobile && !clerks.rows.some((clerk) => clerk.member_id === id),
  )!
  const page = await open('/business/config/clerk/list?mid=1', { as: 'merchant' })
  // A list of texts demands exactly these buttons in this order, so a button to remove oneself
  // would fail.
  await expect(page.getByRole('row', { name: '林晓峰' }).getByRole('button')).toHaveText(['编辑店员', '设为管理'])
  await page.getByRole('button', { name: '添加' }).click()
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('请选择用户')).toBeVisible()

  async function choose(keyword: string) {
    await page.getByRole('button', { name: '选择店员' }).click()
    await page.getByPlaceholder('请输入店员昵称/手机号/用户ID').fill(keyword)
    await page.getByRole('dialog').getByRole('button', { name: '搜索' }).click()
    // Without the exact match, the button that opens the dialog would be found as well, as its
    // name contains the same word.
    await page.getByRole('button', { name: '选择', exact: true }).click()
  }
  // Someone else is chosen first, so that the bank card typed next belongs to the wrong person and
  // must be cleared with the second choice.
  await choose(String(members.rows.find(({ mobile }) => mobile && mobile !== user.mobile)!.mobile))
  await page.getByLabel('银行卡号').fill('6222 0001')
  // The blanks around the number must not spoil the search.
  await choose(` ${user.mobile} `)
  await expect(page.getByLabel('银行卡号')).toHaveValue('')
  await page.getByText('同步部门').click()
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('添加成功')).toBeVisible()
  await expect(page.getByPlaceholder('请选择店员')).toHaveValue('')
  await expect(page.getByRole('checkbox', { name: '同步部门' })).not.toBeChecked()

  await page.goBack()
  const row = page.getByRole('row', { name: user.mobile })
  await row.getByRole('button', { name: '设为店长' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(row.getByText('店长', { exact: true })).toBeVisible()
  // Counting over the whole page shows that the former owner has lost the title. The exact match
  // leaves out the button for naming an owner, whose text contains it.
  await expect(page.getByText('店长', { exact: true })).toHaveCount(1)
})

test('nobody shuts himself out of his shop', async ({ open, demo }) => {
  const { clerks } = demo.platform.records
  const page = await open('/business/config/clerk/list?mid=1', { as: 'merchant' })
  const ownRow = page.getByRole('row', { name: '林晓峰' })
  await ownRow.getByRole('button', { name: '编辑店员' }).click()
  const drawer = page.getByRole('dialog', { name: '编辑店员账号' })
  await drawer.locator('.el-switch').click()
  await drawer.getByRole('button', { name: '提交' }).click()
  // The refusal comes when the drawer is submitted; the switch alone changes nothing yet.
  await expect(page.getByText('不能停用自己的账号')).toBeVisible()
  await drawer.locator('.el-switch').click()
  await page.keyboard.press('Escape')
  await expect(drawer).toBeHidden()

  // The same attempt from the list, followed by unbinding; the check of the record below covers
  // both.
  await ownRow.locator('.el-switch').click()
  await ownRow.locator('.el-checkbox').click()
  await page.getByRole('button', { name: '批量删除' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('不能解绑自己的账号')).toBeVisible()
  expect(clerks.get(1)).toMatchObject({ status: 1, roles: { 1: 'superClerk' } })

  // Another clerk can be switched off in the same way, so the refusal concerns the own account
  // alone.
  await page.getByRole('row', { name: '周雨桐' }).locator('.el-switch').click()
  await expect.poll(() => clerks.get(2).status).toBe(2)
})

test('channels are stored only when confirmed, and a clerk can be deleted once unbound', async ({ open, demo }) => {
  const { clerks, merchants } = demo.platform.records
  const page = await open('/store/merchant/clerk/list', { as: 'admin' })
  const row = page.getByRole('row', { name: '13800000004' })
  await row.getByRole('button', { name: '修改通知方式' }).click()
  await row.getByText('语音/短信').click()
  // The switch saves at once while the channel ticked above is still unconfirmed, so the status
  // changes and 6 is not yet among the channels.
  await row.locator('.el-switch').click()
  await expect.poll(() => clerks.get(2)).toMatchObject({ status: 2, notify_channel: [1, 3] })
  await row.getByRole('button', { name: '确认' }).click()
  await expect.poll(() => clerks.get(2)).toMatchObject({ status: 2, notify_channel: [1, 3, 6] })

  // A clerk who is still bound to a shop can't be deleted; unbinding comes first.
  await expect(row.getByRole('button', { name: '删除' })).toBeDisabled()
  await row.getByRole('button', { name: `解绑${merchants.get(1).title}` }).click()
  await page.getByRole('button', { name: '确定' }).click()
  // The first question must be gone before the next one opens, or the click meant for the deletion
  // could hit the old button.
  await expect(page.getByRole('button', { name: '确定' })).toBeHidden()
  await row.getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(row).toHaveCount(0)
})
