/*
 * Checks the profile page for each kind of account: which fields it shows, how saving merges with
 * changes made elsewhere, and what a new password requires. The stored account row is changed
 * during a test to play another window, and read again after saving to see what arrived. Server
 * troubles and the enterprise WeChat answers are planned for a single request each.
 */
import type { Page } from '@playwright/test'
import { expect, signIn, test } from '../fixtures'
import { field } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const save = (page: Page) => page.getByRole('button', { name: '保存' }).click()

for (const [as, shown, hidden] of [
  ['admin', [], ['企微账号', '开户银行', '银行卡号']],
  ['agent', ['企微账号'], ['开户银行', '银行卡号']],
  ['merchant', ['开户银行', '银行卡号'], ['企微账号']],
] as const) {
  test(`${as} finds the fields of an account of its kind`, async ({ open }) => {
    const page = await open('/profile/index', { as })
    // This field is there for all three roles, so waiting for it proves the form is drawn before
    // the absent fields are counted.
    await expect(field(page, '手机号')).toBeDisabled()
    for (const label of shown) await expect(page.getByLabel(label)).toBeVisible()
    for (const label of hidden) await expect(page.getByLabel(label)).toHaveCount(0)
  })
}

test('a new name is saved without signing out, and leaves what was changed elsewhere', async ({ open, demo }) => {
  const page = await open('/profile/index', { as: 'merchant' })
  await field(page, '名字').fill('林小峰')
  // What is typed before the session ends is saved after the next sign-in.
  demo.platform.troubles.push({ path: 'admin/info', times: 1, code: 50008, msg: '登录已过期' })
  // Meets the planned 50008, which is used up by it, and leads to the login fields instead of
  // storing the name.
  await save(page)
  await page.getByPlaceholder('请输入用户名').fill('merchant')
  await page.getByPlaceholder('请输入密码').fill('lumaro')
  await page.keyboard.press('Enter')
  await expect(field(page, '名字')).toHaveValue('林小峰')

  // This is the stored row itself, not a copy: writing to it plays another window, and reading it
  // later shows what was saved.
  const account = demo.platform.records.accounts.rows.find((one) => one.account === 'merchant')!
  Object.assign(account, { bank_code: 0, bank_account: '6222000000000000001' })
  // A password typed and emptied again has to count as untouched, or this save would ask for the
  // old one.
  await field(page, '新密码').fill('typed and')
  await field(page, '新密码').fill('')
  await save(page)
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(account).toMatchObject({ names: '林小峰', bank_account: '6222000000000000001' })

  // A number belongs to its bank.
  Object.assign(account, { bank_code: 4001, bank_account: '6222000000000000002' })
  // Here the same number was changed on both sides. The save is refused, the field takes over the
  // stored number ending in 2, and the typed one ending in 3 is dropped.
  await page.getByLabel('银行卡号').fill('6222000000000000003')
  await save(page)
  await expect(page.getByText('其他窗口刚修改了同一内容')).toBeVisible()
  await expect(page.getByLabel('银行卡号')).toHaveValue('6222000000000000002')
  expect(account.bank_account).toBe('6222000000000000002')
})

test('a cleared bank is stored as none', async ({ open, demo }) => {
  const account = demo.platform.records.accounts.rows.find((one) => one.account === 'merchant')!
  // Without a bank at the start, the 0 expected at the end would prove nothing.
  expect(account.bank_code).toBeTruthy()
  const page = await open('/profile/index', { as: 'merchant' })
  // The icon that clears an Element select appears while the pointer is over it.
  await page.locator('.el-select').hover()
  await page.locator('.el-select__clear').click()
  await expect(page.getByText('请选择开户银行')).toBeVisible()
  await save(page)
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(account.bank_code).toBe(0)
})

test('a new password needs the old one, and signs out', async ({ open, demo }) => {
  const page = await open('/profile/index', { as: 'agent' })
  await field(page, '新密码').fill('lumaro-2')
  await field(page, '确认密码').fill('lumaro-3')
  await save(page)
  await expect(page.getByText('两次密码输入不一致')).toBeVisible()
  await field(page, '确认密码').fill('lumaro-2')
  await save(page)
  await expect(page.getByText('请输入旧密码').last()).toBeVisible()
  // Both refusals came from the form itself: no change has reached the platform so far.
  expect(demo.platform.seen.filter(({ method, path }) => method === 'PUT' && path === 'admin/info')).toEqual([])

  await field(page, '旧密码').fill('wrong')
  await save(page)
  await expect(page.getByText('原密码错误')).toBeVisible()
  await field(page, '旧密码').fill('lumaro')
  await save(page)
  await expect(page).toHaveURL(/#\/agentLogin/)
  // signIn is given no password here, so its rejection shows that the one it uses no longer fits.
  await expect(signIn(demo, 'agent')).rejects.toThrow()
})

test("a robot's address leaves its key, and an agent is bound on enterprise WeChat", async ({ open }) => {
  const page = await open('/profile/index', { as: 'agent' })
  const key = '6c2f9a1e-7b0d-4c55-9e21-0f3a8d1b7c64'
  await field(page, 'Hook地址').fill(`https://qyapi.weixin.qq.com/cgi-bin/webhook/send?key=${key}`)
  // Leaving the field is what cuts the address down to the part behind key=.
  await field(page, 'Hook地址').press('Tab')
  await expect(field(page, 'Hook地址')).toHaveValue(key)
  await expect(page.getByText('企微', { exact: true })).toBeVisible()

  // Each stub answers one request: the first 获取 receives an address to scan, the second, under its
  // own stub, the user's id.
  await page.route(
    '**/scrm/getWxWorkId*',
    (route) => route.fulfill({ json: { code: 20000, data: { url: 'https://a.cn/scan' } } }),
    { times: 1 },
  )
  await page.getByRole('button', { name: '获取' }).click()
  await expect(page.getByAltText('二维码')).toBeVisible()
  await outwaitClickGuard(page)
  await page.route(
    '**/scrm/getWxWorkId*',
    (route) => route.fulfill({ json: { code: 20000, data: { user_id: 'ChenJiaHe' } } }),
    { times: 1 },
  )
  await page.getByRole('button', { name: '获取' }).click()
  await expect(field(page, '企微账号')).toHaveValue('ChenJiaHe')
  await expect(page.getByAltText('二维码')).toBeHidden()
})
