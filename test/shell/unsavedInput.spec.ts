/*
 * Browser tests for input that was typed but not saved: when leaving asks about it, when it is
 * kept behind its tab or over a new sign-in, and when it is given up. A test opens a page, types,
 * and then moves the tab, frame, window or dialog away. The helpers at the top answer what comes
 * up: `keepWindow` turns down the browser's own dialog, `stay` the page's question. Navigations
 * that end in that question are started without being awaited, since `stay` has to answer first.
 */
import type { Page } from '@playwright/test'
import { expect, goTo, test } from '../fixtures'
import { button, drawer, field, holdAnswer, notice, row, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const question = '填写的内容还没有保存，确定离开吗？'
const settings = '/takeout/config/order/delivery'
const lockers = '/takeout/delivery/station/locker'
const amount = (page: Page) => page.locator('.record-form .number-input input').first()

async function type(page: Page, text: string) {
  await amount(page).fill(text)
  await amount(page).blur()
}
/** The window asks before it is loaded anew, and stays. */
async function keepWindow(page: Page) {
  // The listener has to be there before the reload, or the dialog could open unnoticed.
  const asked = page.waitForEvent('dialog')
  // Not awaited, because the reload hangs until the dialog is answered; dismissing it calls the
  // reload off, and that rejection is swallowed here.
  void page.reload().catch(() => {})
  await (await asked).dismiss()
}
async function stay(page: Page) {
  await expect(page.getByText(question)).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '继续填写').click()
  await expect(page.getByText(question)).toBeHidden()
}

test('what is typed after a save is kept behind its tab, and asked about when tab, frame or window go', async ({
  open,
}) => {
  const page = await open(settings, { as: 'admin' })
  await type(page, '5')
  const answer = await holdAnswer(page, 'config/deliveryOrder')
  await page.getByRole('button', { name: /^(保存|提交)/ }).click()
  // The save is still unanswered here, so 5 counts as unsaved and the browser asks.
  await keepWindow(page)
  answer()
  await expect(page.getByRole('alert').filter({ hasText: '成功' })).toBeVisible()
  // From now on the platform holds 5 and the form 4, which lets the end of the test tell kept
  // input from reloaded data.
  await type(page, '4')
  await goTo(page, lockers)
  void goTo(page, '/dashboard')
  // Another screen is shown by now, so the question names the page that holds the input.
  await expect(page.getByText(`“设置 > 流程设置 > 区域配送”中${question}`)).toBeVisible()
  await stay(page)
  await goTo(page, settings)
  await expect(amount(page)).toHaveValue('4')

  await page.getByRole('button', { name: '关闭区域配送' }).click()
  await stay(page)
  void goTo(page, '/dashboard')
  await stay(page)
  await expect(page).toHaveTitle(/区域配送/)
  await keepWindow(page)
  await expect(amount(page)).toHaveValue('4')

  await page.getByRole('button', { name: '关闭区域配送' }).click()
  await outwaitClickGuard(page)
  await button(page, '不保存，离开').click()
  await expect(page).not.toHaveURL(new RegExp(settings))
  await goTo(page, settings)
  // The 4 was given up with the tab, and the form shows the saved 5 again.
  await expect(amount(page)).toHaveValue('5')
})

test('a glance at messages and account leaves all tabs, searches and input as they were', async ({ open, demo }) => {
  const page = await open('/takeout/member/list', { as: 'admin' })
  const keyword = page.getByPlaceholder(/^请输入/).first()
  const { mobile } = demo.platform.records.members.get(12)
  await keyword.fill(mobile)
  await keyword.press('Enter')
  await expect(page.getByText('共 1 条')).toBeVisible()
  await goTo(page, settings)
  await type(page, '5')

  await button(page, '消息中心').click()
  await expect(page).toHaveTitle(/消息中心/)
  await button(page, '关闭').click()
  await expect(amount(page)).toHaveValue('5')
  await goTo(page, '/profile/index')
  // The same frame comes back with another of its tabs.
  await goTo(page, '/takeout/member/list')
  await expect(keyword).toHaveValue(mobile)
  await expect(page.getByText('共 1 条')).toBeVisible()

  await goTo(page, '/message/index')
  // It is the 5 behind the settings tab that is asked about, although messages are shown.
  void goTo(page, '/dashboard')
  await stay(page)
  await expect(page).toHaveTitle(/消息中心/)
  await goTo(page, settings)
  await expect(amount(page)).toHaveValue('5')
})

test('input of an ended session is there again for the same account, but no password or key', async ({
  open,
  demo,
}) => {
  const page = await open('/takeout/app/takeout_h5_wx_user/base', { as: 'admin' })
  const [appId, secret] = [page.getByLabel('AppID', { exact: true }), page.getByLabel('AppSecret')]
  // The value as loaded; after the new sign-in the field has to show this and not `geheim`.
  const before = await secret.inputValue()
  await appId.fill('wx123')
  await secret.fill('geheim')
  // The save is answered once with an ended session, which leads to the login page while both
  // fields are unsaved.
  demo.platform.troubles.push({ path: 'config/takeoutWxUserBase', times: 1, code: 50008, msg: '登录已过期' })
  await button(page, '保存配置').click()

  await expect(page).toHaveURL(/login/)
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('geheim')
  await page.getByPlaceholder('请输入用户名').fill('admin')
  await page.getByPlaceholder('请输入密码').fill('lumaro')
  await page.keyboard.press('Enter')
  await expect(appId).toHaveValue('wx123')
  await expect(secret).toHaveValue(before)
})

test('another record in its place costs a form nothing, and Escape in a dialog asks', async ({ open }) => {
  const page = await open('/takeout/config/pay/config', { as: 'admin' })
  const appId = page.getByLabel('APPID', { exact: true })
  await page.getByRole('tab', { name: '支付宝' }).click()
  await appId.fill('abc')
  await page.getByRole('tab', { name: '数字人民币' }).click()
  await expect(page.getByPlaceholder('请输入数字人民币商户号')).toBeVisible()
  // The tabs share one page, so `abc` has to outlast the record shown in between.
  await page.getByRole('tab', { name: '支付宝' }).click()
  await expect(appId).toHaveValue('abc')

  void goTo(page, '/takeout/merchant/base/list')
  await page.getByRole('button', { name: /^添加/ }).first().click()
  const name = page.getByRole('dialog').locator('input:not([readonly])').first()
  await name.fill('新店')
  await name.press('Escape')
  await stay(page)
  await expect(name).toHaveValue('新店')
})

test('ticks that nobody confirmed are taken along by a drawer whose footer saves', async ({ open }) => {
  const page = await open('/sv/delivery/merchantList?team_id=1', { as: 'admin' })
  await page
    .locator('.filter-bar')
    .getByRole('button', { name: /绑定|添加/ })
    .first()
    .click()
  await button(page, '提交绑定').click()
  await expect(notice(page, '请选择商户')).toBeVisible()
  await page.getByRole('dialog').locator('.el-table__body .el-checkbox').first().click()
  await outwaitClickGuard(page)
  await button(page, '提交绑定').click()
  await outwaitClickGuard(page)
  // The request goes out with 确定, so the body is caught around that click; one tick has to give
  // one id.
  const body = await sentBy(page, '', () => button(page, '确定').click())
  expect(body.merchant_ids).toHaveLength(1)
})

test('a drawer waits for the answer to its save: Escape neither closes it nor asks, and a refusal leaves the input', async ({
  open,
  demo,
}) => {
  const rider = demo.platform.records.deliverers.get(20)
  const page = await open('/takeout/delivery/account/list', { as: 'admin' })
  await button(row(page, rider.mobile), '编辑').click()
  const editor = drawer(page, /编辑配送员/)
  await field(editor, '昵称').fill('飞毛腿')
  // The first round is refused with 50000; the second has no `msg`, queues nothing and so is
  // saved.
  for (const refusal of [{ code: 50000, msg: '稍后再试' }, {}]) {
    if (refusal.msg) demo.platform.troubles.push({ path: 'delivery/delivererAccount', times: 1, ...refusal })
    const answer = await holdAnswer(page, 'delivery/delivererAccount')
    const sent = page.waitForRequest(/delivererAccount$/)
    await outwaitClickGuard(page)
    await button(editor, '保存').click()
    // Escape has to fall between the request and `answer()`; before the request it would be an
    // ordinary attempt to leave changed input.
    await sent
    await page.keyboard.press('Escape')
    answer()
    await expect(notice(page, refusal.msg ?? '修改成功')).toBeVisible()
    await expect(page.getByText(question)).toBeHidden()
    // After the refusal the drawer is still open with what was typed; after the success it closes,
    // so there is nothing to look up.
    if (refusal.msg) await expect(field(editor, '昵称')).toHaveValue('飞毛腿')
  }
  await expect(editor).toBeHidden()
  await expect(row(page, rider.mobile)).toContainText('飞毛腿')
})
