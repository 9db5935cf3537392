/*
 * Tests what the platform does with shop accounts: adjusting, transferring and zeroing balances,
 * changing the mobile number, and approving applications. The tests keep hold of the live account
 * record, which lets them change it while a dialog is open and see what the page's request makes
 * of it. A shop and its account have separate ids, and the checks on the sent bodies tell which of
 * the two a request goes by.
 */
import { accountOf } from '../../demo/domains/merchants/merchantRecords'
import { expect, goTo, test } from '../fixtures'
import { button, confirm, notice, queryOf, row, sentBy } from '../page'
import type { Demo } from '../signIn'
import { answerSpeeds, expectOneAction } from '../twoClicks'
import { tick } from './helpers'

const address = '/takeout/merchant/base/account'

/** Shop 2, with an account id that is no shop's. */
function shopTwo({ platform: { records } }: Demo) {
  // Changes the stored record itself and returns it, so the platform and the test share one
  // object. It has to run before the page opens for the list to show these balances. With 2 for
  // the shop and 502 for the account, a mixed-up id can't go unnoticed.
  const account = Object.assign(accountOf(records, 2), { id: 502, balance: 100, delivery_balance: 0 })
  return { account, title: records.merchants.get(2).title }
}

test('after a refused system adjustment the delivery balance of the same shop changes', async ({ open, demo }) => {
  const { account, title } = shopTwo(demo)
  const page = await open(address, { as: 'admin' })
  await button(row(page, title), '系统余额').click()
  const drawer = page.getByRole('dialog', { name: '调整余额' })
  // Hides the imported `confirm` within this test: it presses the button of this drawer.
  const confirm = () => button(drawer, '确认').click()
  await confirm()
  await expect(page.getByRole('alert').getByText('请输入金额')).toBeVisible()

  await drawer.getByPlaceholder('请输入金额').fill('12.5')
  demo.platform.troubles.push({ path: 'merchant/adjustMerchantBalance', times: 1, code: 50000 })
  // The request is sent and refused, so the drawer stays open with its 12.5, and the next step
  // needs no typing.
  expect(await sentBy(page, 'adjustMerchantBalance', confirm)).toMatchObject({ id: 502, balance: 12.5, types: 1 })
  await drawer.getByText('配送余额').click()
  // The system balance goes by the account's id 502, the delivery balance by the shop's id 2.
  expect(await sentBy(page, 'deliveryBalance', confirm)).toMatchObject({ id: 2, is_platform: 1, account_types: 2 })
  await expect(drawer).toBeHidden()
  // The refused adjustment left the 100 alone; the delivery balance went from 0 to 12.5.
  expect(account).toMatchObject({ balance: 100, delivery_balance: 12.5 })

  await button(row(page, title), '系统余额').click()
  await drawer.getByText('运营账户').click()
  await drawer.getByPlaceholder('请输入金额').fill('3')
  expect(await sentBy(page, 'abilityBalance', confirm)).toEqual({ user_id: 2, source: 3, balance: 3, types: 1 })
})

test('transfer and zeroing ask first; one goes by shop ids, the other by account ids', async ({ open, demo }) => {
  const { account, title } = shopTwo(demo)
  const page = await open(address, { as: 'admin' })
  const clear = () => button(page, '清零').click()
  await button(page, '余额划转').click()
  await expect(page.getByText('请选择商户账户')).toBeVisible()

  await tick(page, title)
  await button(page, '余额划转').click()
  await page.getByPlaceholder('请输入金额').fill('20')
  await button(page, '确认').click()
  // `toEqual` checks the whole body, so an extra field would fail too. The 20 are added to the
  // stored 100, which gives the 120.00 below.
  expect(await sentBy(page, 'transferMerchantBalance', () => button(page, '确定').click())).toEqual({
    ids: [2],
    balance: 20,
    types: 1,
    remark: '',
  })
  await expect(row(page, title).getByText('120.00')).toBeVisible()

  // `tick` toggles the box, so this selects the shop only because the transfer has cleared the
  // earlier tick.
  await tick(page, title)
  await button(page, '余额清零').click()
  await expect(page.getByText('共 ￥120.00')).toBeVisible()
  // An order is settled while the question stands.
  account.balance = 130
  // The question named 120 but 130 are stored by now, so the zeroing is refused and the money
  // stays.
  await clear()
  await expect(page.getByText('余额已有变动，请核对后再清零')).toBeVisible()
  expect(account.balance).toBe(130)
  await tick(page, title)
  await button(page, '余额清零').click()
  await expect(page.getByText('共 ￥130.00')).toBeVisible()
  expect(await sentBy(page, 'clearMerchantBalance', clear)).toEqual({ ids: [502] })
  // The exact match is needed because 0.00 is also the end of 130.00.
  await expect(row(page, title).getByText('0.00', { exact: true })).toBeVisible()
})

test('changing the mobile number keeps what the shop has earned meanwhile', async ({ open, demo }) => {
  const { account, title } = shopTwo(demo)
  const page = await open(address, { as: 'admin' })
  await button(row(page, title), '修改手机号码').click()
  // Money comes in after the dialog was opened. Writing back the balance read earlier would set it
  // to 100 again.
  account.balance = 135
  const mobile = page.getByRole('dialog').getByLabel('手机号码')
  await mobile.fill('123')
  await button(page, '确认').click()
  await expect(page.getByText('手机号码格式错误')).toBeVisible()
  await mobile.fill('13912345678')
  await button(page, '确认').click()
  await expect(row(page, title).getByText('13912345678')).toBeVisible()
  expect(account.balance).toBe(135)
})

test('an application shows its on-boarding, except at the delivery service', async ({ open, demo }) => {
  const page = await open('/takeout/merchant/settled/list', { as: 'admin' })
  // The button for the withdrawal is reached by hovering over the balance.
  await page.getByText('余额 58.5').hover()
  await button(page, '提现').click()
  await page.getByRole('dialog').filter({ hasText: '￥58.50' }).getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('已成功提现 请等待微信处理')).toBeVisible()
  await expect(page.getByText('余额 58.5')).toHaveCount(0)
  expect(accountOf(demo.platform.records, 103).wx_balance?.available_amount).toBe(0)

  await goTo(page, '/sv/merchant/checkList')
  await tick(page, '晚风糖水')
  await tick(page, demo.platform.records.applicants.get(103).title)
  // The two rows ticked above show that the list has loaded, so the text is really absent here.
  await expect(page.getByText('进件信息')).toHaveCount(0)
  // A colleague approves one of them meanwhile.
  accountOf(demo.platform.records, 103).status = 3
  await button(page, '批量审核').click()
  await confirm(page)
  // Two were ticked and one was approved elsewhere, so the message counts one success and one that
  // was already handled.
  await expect(notice(page, '1条操作成功，另外1条此前已处理')).toBeVisible()
  await expect(row(page, '晚风糖水')).toBeHidden()
  expect(accountOf(demo.platform.records, 102).status).toBe(3)
})

for (const speed of answerSpeeds)
  test(`two clicks approve one application (${speed})`, async ({ open, demo }) => {
    const page = await open('/takeout/merchant/settled/list', { as: 'admin' })
    await expect(page.getByText('余额 58.5')).toBeVisible()
    await expectOneAction(demo, button(page, '通过').first(), ['merchant/checkMerchantAccount'], speed)
  })

test("the settings drawer opens by the shop's id", async ({ open, demo }) => {
  const { title } = shopTwo(demo)
  const page = await open(address, { as: 'admin' })
  const asked = await queryOf(page, 'fetchMerchantAccountConfig', () => button(row(page, title), '账户设置').click())
  // Values in a query are text, hence '2' and not 2; it is the shop's id, not the 502 of the
  // account.
  expect(asked).toEqual({ id: '2' })
  await expect(page.getByRole('dialog', { name: '商户账户设置' })).toContainText(title)
})
