/*
 * Plays shop and platform staff in a real browser and checks that money leaves, arrives and
 * returns in the amounts the pages show. Most tests read a card with amountOn first, act, and then
 * compare against that figure, so they don't depend on the demo's starting balances. Request
 * bodies are caught with sentBy, and failures are laid in beforehand through
 * demo.platform.troubles or a page route. Staff work in a second page with its own context, while
 * the shop's page stays open beside it.
 */
import type { Page } from '@playwright/test'
import { payRecharge } from '../../demo/domains/finance/payments'
import { chooseOption, expect, test } from '../fixtures'
import { button, queryOf, row, sentBy } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'
import { bodyRows, exported, inShop } from './financePage'

const wallet = '/business/finance/wallet'
const review = '/takeout/finance/review/merchantWithdraw'
const card = (page: Page, name: string) => page.getByRole('article', { name, exact: true })
/**
 * Takes the one element in the card whose text starts with ￥, cuts off that sign and converts the
 * rest: "￥120.50" becomes 120.5. It reads once and doesn't wait for a change, so after an action a
 * retrying expectation has to come first.
 */
const amountOn = async (page: Page, name: string) =>
  Number((await card(page, name).getByText(/^￥/).textContent())!.slice(1))
/**
 * The two fixed decimals also round away what floating-point subtraction leaves behind: 80 becomes
 * "￥80.00", and a difference like before - 33.33 is compared as the page prints it.
 */
const cents = (amount: number) => `￥${amount.toFixed(2)}`

test('a withdrawal shows in the wallet, the review and the ledger, and comes back when rejected', async ({
  open,
  browser,
}) => {
  const page = await open(wallet, inShop)
  const before = await amountOn(page, '余额')
  await button(page, '提现').click()
  await page.getByPlaceholder('请输入提现金额').fill('33.33')
  // The fee of 1 is taken out of the amount: 33.33 - 1 = 32.33. The same three numbers have to
  // turn up in the request below.
  await expect(page.getByText('实际到账 ￥32.33')).toBeVisible()
  await button(page, '确认提现').click()
  // Confirming without a payout method is refused with a message, and the dialog stays open for
  // the choice that follows.
  await expect(page.getByText('请选择提现方式')).toBeVisible()
  await expect(page.getByRole('radio', { name: '抖音' })).toBeDisabled()
  await page.getByRole('dialog').getByText('银行卡', { exact: true }).click()
  const sent = await sentBy(page, 'withdrawMerchantBalance', () => button(page, '确认提现').click())
  // An exact comparison: a further field in the request would break it as much as a wrong fee.
  expect(sent).toEqual({ money: 33.33, source: 3, actual: 32.33, fee: 1, fee_percent: 0.6 })
  await expect(card(page, '余额')).toContainText(cents(before - 33.33))
  await page.getByRole('tab', { name: '提现历史' }).click()
  await expect(row(page, '￥33.33')).toContainText('待审核')

  // A page from browser.newPage() has its own context and storage. In the shop's context the saved
  // state would already exist, and open doesn't overwrite it, so the admin's token would not be
  // laid in.
  const desk = await open(review, { as: 'admin', page: await browser.newPage() })
  await row(desk, '￥33.33').getByRole('button', { name: '通过' }).click()
  await expect(desk.getByRole('tooltip', { name: '确定通过吗？' })).toContainText('￥33.33')
  // Cancelling leaves the withdrawal undecided, which the rejection below depends on.
  await button(desk, '取消').click()
  await row(desk, '￥33.33').getByRole('button', { name: '驳回' }).click()
  await desk.getByLabel('驳回理由').fill('卡号有误')
  // Scoped to the dialog, since the row behind it has a button with the same name.
  const reject = button(desk.getByRole('dialog', { name: '驳回' }), '驳回')
  const decision = await sentBy(desk, 'checkMerchantWithdraw', () => reject.click())
  expect(decision).toEqual({ list: expect.any(Number), status: 4, reject_remark: '卡号有误' })
  await expect(row(desk, '￥33.33')).toContainText('已驳回')

  await open('/business/finance/withdrawLog', inShop)
  await row(page, '￥33.33').getByText('查看理由').hover()
  await expect(page.getByText('卡号有误')).toBeVisible()
  await expect(row(page, '￥14.50')).toContainText('待确认审核通过')
  await open('/business/finance/logList', inShop)
  await expect(row(page, '-33.33')).toContainText('银行卡')
  // The returning entry shows the balance from before the withdrawal. String drops trailing zeros,
  // which still matches: "120.5" is contained in "120.50".
  await expect(row(page, '+33.33')).toContainText(String(before))
})

test('the platform sees whether an approved payout arrived, also in the export, and what a rejection risks', async ({
  open,
}) => {
  const page = await open(review, { as: 'admin' })
  const failed = row(page, '提现金额 ￥15.50')
  await expect(failed).toContainText('提现失败审核通过')
  // This drawer is opened for its warning and closed again, so nothing is rejected here.
  await button(row(page, '提现金额 ￥13.50'), '驳回').click()
  const drawer = page.getByRole('dialog', { name: '驳回' })
  await expect(drawer.getByRole('alert')).toContainText('打款仍在进行')
  await button(drawer, '取 消').click()

  await failed.locator('.el-checkbox').click()
  const { cells } = await exported(page, '导出')
  // Row 1 holds the headings, so row 2 is the ticked withdrawal. Its last two cells are 提现状态 and
  // 打款状态: approved, yet the payout failed.
  expect(cells(2).slice(-2)).toEqual(['审核通过', '提现失败'])
})

test('the fee of another amount or of earlier terms never travels with a withdrawal', async ({ open, demo }) => {
  const page = await open(wallet, inShop)
  await button(page, '提现').click()
  // Accepts whichever label is there. If both matched, the click would fail because it wants
  // exactly one element.
  await page.getByRole('dialog').getByText('微信支付').or(page.getByText('电商收付通')).click()
  const amount = page.getByPlaceholder('请输入提现金额')
  await amount.fill('20')
  await expect(page.getByText('实际到账 ￥19')).toBeVisible()
  await button(page, '取消').click()
  // The minimum fee rises while the dialog is closed. On reopening, the amount is still 20, so the
  // page must show 20 - 5 = 15 and not the 19 worked out under the earlier terms.
  demo.platform.settings.set('merchantWithdraw:1', { withdraw_fee_min: 5 })
  await outwaitClickGuard(page)
  await button(page, '提现').click()
  await expect(page.getByText('实际到账 ￥15')).toBeVisible()
  const path = 'merchant/prepareMerchantWithdraw'
  // Each trouble spoils one request. This one is refused with a message of the platform, which the
  // page passes on; the next is a bare status 500, for which the page has its own words.
  demo.platform.troubles.push({ path, times: 1, code: 50000, msg: '最低提现金额10元' })
  await amount.fill('5')
  await expect(page.getByText('最低提现金额10元')).toBeVisible()
  demo.platform.troubles.push({ path, times: 1, status: 500 })
  await amount.fill('30')
  await expect(page.getByText('实际到账 ￥15')).toHaveCount(0)
  await expect(page.getByText('手续费加载失败')).toBeVisible()
  // With no fee known for 30, the request carries none: no actual, fee or fee_percent left over
  // from the 20 before.
  expect(await sentBy(page, 'withdrawMerchantBalance', () => button(page, '确认提现').click())).toEqual({
    money: 30,
    source: 2,
  })
})

test('a withdrawal through 收付通 takes the money held there, and a rejection puts it back', async ({
  open,
  browser,
}) => {
  const page = await open(wallet, inShop)
  const [balance, held] = [await amountOn(page, '余额'), await amountOn(page, '收付通')]
  await button(page, '提现').click()
  await page.getByRole('dialog').getByText('电商收付通').click()
  await page.getByPlaceholder('请输入提现金额').fill('44.44')
  // Before the fee shows.
  await button(page, '确认提现').click()
  // 44.44 - 1.00 = 43.44. Since confirming came before the fee was on show, the page states it
  // here and asks once more.
  await expect(page.getByText('手续费 ￥1.00，实际到账 ￥43.44，确定要提现吗？')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect(card(page, '收付通')).toContainText(cents(held - 44.44))
  // Read after the 收付通 card has changed, so the withdrawal is already reflected when the ordinary
  // balance is found untouched.
  expect(await amountOn(page, '余额')).toBe(balance)

  const desk = await open(review, { as: 'admin', page: await browser.newPage() })
  await button(row(desk, '￥44.44'), '驳回').click()
  // Sent without a reason this time, which is accepted too.
  await button(desk.getByRole('dialog', { name: '驳回' }), '驳回').click()
  await expect(row(desk, '￥44.44')).toContainText('已驳回')
  // The rejection happened in the other page, so this one loads its balances again before they are
  // compared.
  await page.reload()
  await expect(card(page, '收付通')).toContainText(cents(held))
})

test('a payout account bound in the other window counts on return', async ({ open }) => {
  const page = await open(wallet, inShop)
  await button(page, '提现').click()
  await page.getByRole('dialog').getByText('支付宝', { exact: true }).click()
  const bind = page.getByRole('dialog').getByRole('button', { name: /绑定|修改/ })
  // Listening starts together with the click; begun afterwards, it could miss a window that had
  // already opened.
  const [profile] = await Promise.all([page.waitForEvent('popup'), bind.click()])
  await profile.getByLabel('支付宝账号').fill('shop@example.com')
  await button(profile, '保存').click()
  // The success message is awaited before closing, or the window could go while the save is still
  // under way.
  await expect(profile.getByText('操作成功')).toBeVisible()
  await profile.close()
  // Under test every page keeps the focus all the time.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')))
  // The wallet was neither reloaded nor left, so the new account can only have come in with the
  // focus event.
  await expect(page.getByText('支付宝账号 shop@example.com')).toBeVisible()
})

test('nothing is transferred out of a delivery balance that was not read', async ({ open, demo }) => {
  // Laid in before the page opens, because the balance is asked for on loading. It spoils one
  // request, so 重新加载 succeeds.
  demo.platform.troubles.push({ path: 'merchant/fetchDeliveryAccountBalance', times: 1, code: 50000 })
  const page = await open(wallet, inShop)
  await expect(button(page, '转出到余额')).toBeDisabled()
  await button(card(page, '配送余额'), '重新加载').click()
  await expect(button(page, '转出到余额')).toBeEnabled()

  // Orders change the balance while the page is open.
  demo.platform.records.merchantAccounts.rows.find((account) => account.merchant_id === 1)!.delivery_balance = 80
  // The record was changed behind the page's back, so showing 80 means that opening the dialog
  // reads the balance afresh.
  await button(page, '转出到余额').click()
  const transfer = page.getByRole('dialog', { name: '提现' })
  await expect(transfer).toContainText('80')
  await transfer.getByRole('textbox').fill('5')
  // The money moves, and nobody hears of it.
  await page.route(/transferDeliveryBalance/, (route) => route.fetch().then(() => route.abort()))
  await outwaitClickGuard(page)
  await button(page, '确认转出').click()
  // 80 - 5 = 75: although the answer was lost, the page has looked up what really became of the
  // balance.
  await expect(transfer).toContainText('75')
  await transfer.getByRole('textbox').fill('6')
  await outwaitClickGuard(page)
  await button(page, '确认转出').click()
  // After a transfer whose answer was lost, the next one isn't simply carried out; the page wants
  // it confirmed again.
  await expect(button(page, '仍要转出')).toBeVisible()
})

// Makes one test for each pairing of speed and account. The last value is the change on the named
// account, and the main balance moves the other way: +5 on 运营账户 takes 5 from it, -5 on 配送余额 adds
// 5. Had both clicks counted, the cards would be off by another 5.
for (const speed of answerSpeeds)
  for (const [account, opener, confirm, path, change] of [
    ['运营账户', '充值', '确认转入', 'mod/rechargeAbility', 5],
    ['配送余额', '转出到余额', '确认转出', 'merchant/transferDeliveryBalance', -5],
  ] as const)
    test(`two clicks move money once: ${account} (${speed} answer)`, async ({ open, demo }) => {
      const page = await open(wallet, inShop)
      const [balance, other] = [await amountOn(page, '余额'), await amountOn(page, account)]
      await button(card(page, account), opener).click()
      await page.getByRole('dialog').getByRole('textbox').fill('5')
      await expectOneAction(demo, button(page, confirm), [path], speed)
      await expect(card(page, account)).toContainText(cents(other + change))
      await expect(card(page, '余额')).toContainText(cents(balance - change))
    })

test('an unpaid recharge opens again with its amount, and a paid one shows when it has arrived', async ({
  open,
  demo,
}) => {
  const page = await open(wallet, inShop)
  const before = await amountOn(page, '余额')
  await button(card(page, '余额'), '充值').click()
  await page.getByPlaceholder('请输入充值金额').fill('88')
  await button(page, '确认充值').click()
  const payment = page.getByRole('dialog', { name: '扫码支付' })
  await expect(payment).toContainText('推荐使用支付宝 请扫码支付 ￥88')
  await expect(payment.getByRole('img', { name: '二维码' })).toBeVisible()
  await button(payment, '未支付').click()
  await expect(page.getByPlaceholder('请输入充值金额')).toHaveValue('88.00')

  await outwaitClickGuard(page)
  await button(page, '确认充值').click()
  await expect(payment).toBeVisible()
  // Installed before 已支付 is clicked, so that the timers this click starts obey the test's clock.
  await page.clock.install()
  await button(payment, '已支付').click()
  await expect(payment).toBeHidden()
  const { records } = demo.platform
  // The last row is the order of the second confirmation. It is paid after the shop has said so,
  // which leaves the page to find out by itself.
  payRecharge(records, records.merchantRecharges.rows.at(-1)!.order_number)
  // Lets eleven seconds of page time pass at once in place of a real wait.
  await page.clock.runFor(11_000)
  await expect(card(page, '余额')).toContainText(cents(before + 88))
})

test('the review confirms a receipt, searches by clerk, and exports deleted payees', async ({ open }) => {
  const page = await open(`${review}?start_at=1000000`, { as: 'admin' })
  await row(page, '提现金额 ￥13.50').getByRole('button', { name: '确认到账' }).click()
  await button(page, '确定').click()
  await expect(row(page, '提现金额 ￥13.50')).toContainText('已到账')
  await outwaitClickGuard(page)

  const { sheet, cells } = await exported(page, '导出所筛选数据')
  // Joined into one string, so the order and number of the columns are checked along with their
  // names. Columns count from 1: the third is 商户名称.
  expect(cells(1).join(' ')).toBe(
    '提现编号 商户ID 商户名称 姓名 手机号 申请时间 提现金额 手续费 实际到账 提现方式 提现账户 提现状态 打款状态',
  )
  expect(sheet.getColumn(3).values).toContain('商户已删除')
  expect(sheet.getColumn(10).values).toContain('店员已删除')

  await chooseOption(page, '搜索类型', '店员ID')
  await page.getByPlaceholder('请输入店员ID').fill('abc')
  await button(page, '查找').click()
  await expect(page.getByText('请输入数字')).toBeVisible()
  // Input without a digit was refused above; here the letters are dropped and the search goes out
  // with cid "12".
  await page.getByPlaceholder('请输入店员ID').fill('12abc')
  expect(await queryOf(page, 'BalanceOrderList', () => button(page, '查找').press('Enter'))).toMatchObject({
    cid: '12',
  })
})

test('the delivery ledger exports what its keyword found, and opens an order', async ({ open, demo }) => {
  const page = await open('/takeout/finance/account/deliveryLog', { as: 'admin' })
  const { title } = demo.platform.records.merchants.get(1)
  await chooseOption(page, '搜索类型', '商户ID')
  await page.getByPlaceholder('请输入商户ID').fill('1')
  await button(page, '查找').click()
  // An empty table would pass as well; the export below, which must contain the title, rules that
  // out.
  await expect(bodyRows(page).filter({ hasNotText: title })).toHaveCount(0)
  const { sheet } = await exported(page, '导出所筛选数据')
  // The column's values start with an empty place at 0 and the heading at 1, so the data begins at
  // 2. The set folds repeated titles into one.
  expect(new Set(sheet.getColumn(3).values.slice(2))).toEqual(new Set([title]))

  await expect(button(row(page, '配送保险'), '详情')).toBeDisabled()
  await button(row(page, 'App服务费'), '详情').click()
  await expect(page.getByRole('dialog', { name: '订单详细' })).toContainText('实付')
})

test('the shops’ account list leads to one shop’s ledger', async ({ open }) => {
  const page = await open('/takeout/merchant/base/account', { as: 'admin' })
  const query = await queryOf(page, 'AccountLogList', () => button(page, '账户明细').first().click())
  expect(Number(query.mid)).toBeGreaterThan(0)
  // 86,400,000 milliseconds are one day, so the link has to span more than thirty days.
  expect(Number(query.end) - Number(query.start)).toBeGreaterThan(30 * 86_400_000)
})
