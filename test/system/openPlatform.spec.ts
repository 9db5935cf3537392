/*
 * Buys and bills abilities on the open platform: top-ups, third-party payments, pricing
 * strategies, bills by period and vouchers. The payment tests press a button under slow, failing
 * or doubled conditions and then check that one request, or one order, came of it. Delays and odd
 * answers are queued in demo.platform.troubles just before the press they concern. The other tests
 * compare the body, query or exported sheet with the demo's records or with the values typed.
 */
import { bodyRows, exported } from '../finance/financePage'
import { expect, test } from '../fixtures'
import { button, chooseRadio, field, queryOf, row, sentBy } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

const admin = { as: 'admin' } as const

// Registers one test for each speed, with the speed in its title so that the names differ.
for (const speed of answerSpeeds)
  test(`an ability is topped up once (${speed})`, async ({ open, demo }) => {
    const page = await open('/takeout/delivery/insurance/index', admin)
    const card = page.getByRole('article', { name: '华泰财险', exact: true })
    await button(card, '充值').click()
    // Opened from an insurance card, the payment doesn't offer the SMS ability.
    await expect(page.getByRole('article', { name: '短信业务' })).toHaveCount(0)
    await page.getByText('5000元', { exact: true }).click()
    await page.keyboard.press('Escape')
    await outwaitClickGuard(page)
    await button(card, '充值').click()
    // The 5000 chosen before the dialog was closed is forgotten; opened again, it starts at
    // 100.00.
    await expect(page.getByText('应付金额')).toContainText('100.00')
    await expectOneAction(demo, button(page, '立即支付'), ['open/pay'], speed)
    await expect(card).toContainText('余额 225')
  })

test('a third party pays only once its application is named, at the first press', async ({ open, demo }) => {
  const page = await open('/system/open', admin)
  await button(page.getByRole('article', { name: '短信业务' }), '充值').click()
  await page.getByText('三方账户').click()
  await button(page, '立即支付').click()
  await expect(page.getByText('请输入付款方的应用ID')).toBeVisible()

  await outwaitClickGuard(page)
  await page.getByPlaceholder('请输入付款方的应用ID').fill('stranger')
  await expect(page.getByText('应付金额')).toBeVisible()
  // Clearing the application has to take its amount away too, or a price worked out for "stranger"
  // would stand there with nobody to pay it.
  await page.getByPlaceholder('请输入付款方的应用ID').fill('')
  await button(page, '立即支付').click()
  await expect(page.getByText('应付金额')).toHaveCount(0)

  await outwaitClickGuard(page)
  // Slows the price down so that the button is pressed before it is known. The first press still
  // has to lead to the payment; nine times leaves room for repeated price requests.
  demo.platform.troubles.push({ path: 'open/prePay', times: 9, delay: 300 })
  await page.getByPlaceholder('请输入付款方的应用ID').fill('partner')
  const sent = await sentBy(page, 'open/pay', () => button(page, '立即支付').click())
  expect(sent).toMatchObject({ payType: 100, appId: 'partner', abilityId: 40 })
})

test('a payment address that is no web page is not followed', async ({ open, demo }) => {
  // Replaces one answer with an address that would run as a script. The second press below gets
  // the demo's usual answer and is paid.
  demo.platform.troubles.push({
    path: 'open/pay',
    times: 1,
    data: { code: 20000, data: { url: 'javascript:alert(1)' } },
  })
  const page = await open('/system/open', admin)
  await button(page.getByRole('article', { name: '短信业务' }), '充值').click()
  await page.getByText('支付宝转账').click()
  await button(page, '立即支付').click()
  await expect(page.getByText('支付地址无效')).toBeVisible()

  await outwaitClickGuard(page)
  const sent = await sentBy(page, 'open/pay', () => button(page, '立即支付').click())
  // After the refused address the same choice is sent again in full, with the demo's own origin as
  // the place to return to.
  expect(sent).toMatchObject({ payType: 1, mode: 'aliTrans', abilityId: 40, returnUrl: demo.origin })
  await button(page, '确认付款').click()
  await expect(page.getByText('付款成功')).toBeVisible()
})

test('a pricing strategy keeps its special values and what the form doesn’t show', async ({ open, demo }) => {
  const { abilityAccounts, areas } = demo.platform.records
  const account = abilityAccounts.rows.find(({ source }) => source === 2)!
  // Three kinds of value at once: a special one stored as text, a ratio with three decimals, and a
  // key beside the abilities that the form has no field for.
  Object.assign(account, { values: { ability: { 77: '-1', 40: 1.239 }, other: 'kept' } })
  const page = await open('/system/abilityAccount', admin)
  await button(row(page, areas.get(account.user_id).title).first(), '策略').click()
  // -1 is not a ratio, so the field stays empty instead of showing it as a number to edit.
  await expect(page.getByLabel('能力 77溢价比例')).toHaveValue('')
  await page.getByLabel('短信业务溢价比例').fill('-15')
  await button(page, '确认').click()
  await expect(page.getByText('短信业务的溢价比例不能小于0')).toBeVisible()
  await page.getByLabel('短信业务溢价比例').fill('1.24')
  await row(page.getByRole('dialog'), '语音业务').getByText('禁用').click()
  await outwaitClickGuard(page)
  const sent = await sentBy(page, 'mod/abilityAccount', () => button(page, '确认').click())
  // The typed 1.24 replaces 1.239, disabling 语音业务 writes -2 under 41, and the untouched "-1" of
  // ability 77 goes out as a number. The key other comes back as it was, since saving replaces the
  // whole of values.
  expect(sent).toEqual({ id: account.id, values: { ability: { 40: 1.24, 41: -2, 77: -1 }, other: 'kept' } })
})

test('bills by period have their own query and columns', async ({ open }) => {
  const page = await open('/system/abilityAccountBill', admin)
  await expect(bodyRows(page).first()).toContainText('开放平台')
  const query = await queryOf(page, 'abilityStatistics', () => chooseRadio(page, '按账期'))
  // The bills by period come from another address than the single bills and ask for sums.
  expect(query.is_sum).toBe('1')
  await expect(bodyRows(page).first()).toContainText(/\d{4}-\d\d-\d\d/)
  const { cells } = await exported(page, '导出所筛选')
  expect(cells(1)).toEqual(['账期', '账户ID', '能力', '区域ID', '区域名称', '总收入', '平台收入', '代理收入', '订单数'])
  // Index 5 is 总收入 in the header above. The comparison needs a real number, so an amount exported
  // as text would fail.
  expect(cells(2)[5]).toBeGreaterThan(0)
})

test('a voucher is bought once, at the price of its option', async ({ open, demo }) => {
  const page = await open('/system/cps', admin)
  await expect(button(page, '200元话费 已售罄')).toBeDisabled()
  await chooseRadio(page, '卡券')
  await page.getByRole('button', { name: '会员月卡' }).click()
  await page.getByText('加量版').click()
  await expect(page.getByText('应付金额')).toContainText('28.80')
  await field(page, '账号').fill('13900000001')
  const { cpsOrders } = demo.platform.records
  // The orders already there are counted first, so that the last check looks at the new ones
  // alone.
  const before = cpsOrders.rows.length
  // The delay keeps the answers open while the double clicks land, which is when a second order
  // could slip in.
  demo.platform.troubles.push({ path: 'open/cli', times: 2, delay: 400 })
  await button(page, '支付').dblclick()
  await expect(page.getByText('确定为账号“13900000001”购买')).toContainText('￥28.80')
  await outwaitClickGuard(page)
  await button(page, '确认支付').dblclick()
  await expect(page.getByText('下单成功，请通过历史订单查看～')).toBeVisible()
  await outwaitClickGuard(page)
  // The form is empty again after the purchase, so another press asks for an account and doesn't
  // repeat the order.
  await button(page, '支付').click()
  await expect(page.getByText('请输入充值账号')).toBeVisible()
  // An array has to match in length as well: two orders from the double click would fail, even
  // with the right price in both.
  expect(cpsOrders.rows.slice(before)).toMatchObject([{ pay_price: 28.8, remark: '13900000001' }])
})
