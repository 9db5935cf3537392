/*
 * Exercises the payment pages: withdrawing a balance, saving a provider's settings, switching ways
 * to pay and filing applications. Records, settings and sessions of the demo platform are changed
 * while a page is open, to see that the page shows the present state without losing what the user
 * entered. Some reads are made to fail, because settings that weren't read must not be offered for
 * saving. The order of steps matters, as each test continues from the state its last save or
 * refusal left.
 */
import { expect, test } from '../fixtures'
import { button, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

test('a balance can be withdrawn to the cent, and not beyond', async ({ open, demo }) => {
  const page = await open('/takeout/config/pay/config', { as: 'admin' })
  const card = page.getByRole('region', { name: '子商户余额', exact: true })
  await expect(card).toContainText('￥5208.30')
  // Orders change it while the page is open.
  demo.platform.records.providerAccounts.get(2).available_amount = 6000.3
  await button(card, '提现').click()
  const drawer = page.getByRole('dialog', { name: '提现' })
  await expect(drawer).toContainText('￥6000.30')
  // One cent more than the 6000.30 available is enough to be refused.
  await drawer.getByRole('textbox').fill('6000.31')
  await button(drawer, '确认提现').click()
  await expect(page.getByText('请填写正确的提现金额')).toBeVisible()
  await button(drawer, '全部提现').click()
  // The new balance doesn't depend on the settings being read again.
  await page.route(/paymentConfig\?/, (route) => route.fulfill({ json: { code: 50000, msg: '繁忙' } }))
  await outwaitClickGuard(page)
  // `toEqual` allows no further fields. The amount is the fresh 6000.3 and not the 5208.30 that
  // the card showed at first.
  expect(await sentBy(page, 'withdrawSubMchBalance', () => button(drawer, '确认提现').click())).toEqual({
    mch_id: '1653090001',
    balance: 6000.3,
  })
  // The settings can't be read from here on, so the zero on the card has to come from the
  // withdrawal itself.
  await expect(card).toContainText('￥0.00')
})

test("WeChat's rules hold for WeChat only, and an unread provider can't be saved", async ({ open }) => {
  const page = await open('/takeout/config/pay/config', { as: 'admin' })
  await page.getByText('普通商户').click()
  await button(page, '保存配置').click()
  await expect(page.getByText('API密钥必填')).toBeVisible()
  await button(page, '随机生成').click()
  const certificate = { name: 'new_key.pem', mimeType: 'text/plain', buffer: Buffer.from('key') }
  await page.locator('.certificate-input input').first().setInputFiles(certificate)
  // The file name has to show up before the save, since `cert_path` is sent from it.
  await expect(page.getByText('new_key.pem')).toBeVisible()
  await outwaitClickGuard(page)
  // The generated key has 32 word characters. The account of area 1 wasn't touched in this test
  // and has to be sent along all the same.
  expect(await sentBy(page, 'paymentConfig', () => button(page, '保存配置').click())).toMatchObject({
    types: 1,
    values: {
      api_key: expect.stringMatching(/^\w{32}$/),
      cert_path: 'new_key.pem',
      params: { area: { 1: { mch_id: '1653090011' } } },
    },
  })

  await expect(button(page, '提现')).toHaveCount(0)

  // The saved provider is still being read again.
  const alipay = /paymentConfig\?types=2/
  // One failed read is enough: the tab shows the reload button, and the reload gets the real
  // answer.
  await page.route(alipay, (route) => route.fulfill({ json: { code: 50000, msg: '繁忙' } }), { times: 1 })
  await page.getByRole('tab', { name: '支付宝' }).click()
  await expect(button(page, '重新加载')).toBeVisible()
  // Without a save button, the empty form can't overwrite settings that were never shown.
  await expect(button(page, '保存配置')).toHaveCount(0)
  await button(page, '重新加载').click()
  await outwaitClickGuard(page)
  // Nothing was edited on this tab, so the request leaves `values` out altogether.
  expect(await sentBy(page, 'paymentConfig', () => button(page, '保存配置').click())).not.toHaveProperty('values')
})

test('after a refusal the ways to pay show their present state, and what was chosen here stays', async ({
  open,
  demo,
}) => {
  const page = await open('/takeout/config/pay/index', { as: 'admin' })
  const ways = page.getByRole('tabpanel').getByRole('radiogroup')
  await ways.nth(0).getByText('关闭').click()
  const path = 'config/paymentConfigList'
  // The second way is closed on the platform while the page still shows its older state, and the
  // next save is refused once.
  demo.platform.settings.set(path, { 2: 0 })
  demo.platform.troubles.push({ path, times: 1, code: 50000, msg: '状态已变化' })
  await button(page, '保存设置').click()
  // The second way is checked first on purpose. It turns off only through the new read, so the
  // first way is then known to have kept its local choice after that read, not just before it.
  for (const at of [1, 0]) await expect(ways.nth(at).getByRole('radio', { name: '关闭' })).toBeChecked()
  await outwaitClickGuard(page)
  const { items } = await sentBy(page, 'paymentConfigList', () => button(page, '保存设置').click())
  // The second entry carries the state that was read after the refusal, so saving again doesn't
  // reopen that way.
  expect(items.slice(0, 2)).toMatchObject([{ status: 0 }, { status: 0 }])
})

test('an application at Suixing carries the mark, and is found after filing', async ({ open, demo }) => {
  const page = await open('/takeout/config/pay/special', { as: 'admin' })
  await button(page, '分账签约').first().click()
  const signing = page.getByRole('dialog', { name: '分账签约' })
  await outwaitClickGuard(page)
  await button(signing, '提交签约').click()
  await expect(signing.getByRole('img', { name: '二维码' })).toBeVisible()
  await button(signing, '关闭').click()

  await button(page, '新增申请').click()
  await page.getByPlaceholder('399开头').fill('399100000000002')
  await button(page, '下一步').click()
  // A number with a failed application is recognised and leads on to the form, where the missing
  // picture is then refused.
  await expect(page.getByText('该商户号已有申请（未通过）')).toBeVisible()
  await expect(button(page, '下一步')).toBeHidden()
  await outwaitClickGuard(page)
  await button(page, '提交申请').click()
  await expect(page.getByText('分账情况说明需要上传')).toBeVisible()

  // The session ends over a half-filled application. What was typed belongs to its shop.
  const remark = page.getByRole('dialog').getByLabel('场景说明')
  await remark.fill('二号店的说明')
  // Dropping the sessions makes the next request, set off by the click below, end at the login.
  demo.platform.sessions.clear()
  await button(page, '分账签约').last().click()
  await page.getByPlaceholder('请输入用户名').fill('admin')
  await page.getByPlaceholder('请输入密码').fill('lumaro')
  await page.keyboard.press('Enter')
  // The other number comes first and must find an empty remark. The text then reappears under the
  // number it was typed for, which shows that drafts are kept by number.
  for (const [number, typed] of [
    ['399100000000003', ''],
    ['399100000000002', '二号店的说明'],
  ] as const) {
    await button(page, '新增申请').click()
    await page.getByPlaceholder('399开头').fill(number)
    await button(page, '下一步').click()
    await expect(remark).toHaveValue(typed)
    await expect(button(page, '下一步')).toBeHidden()
    await outwaitClickGuard(page)
    await button(page, '取消').click()
  }

  await page.getByRole('tab', { name: '重复信息进件申请' }).click()
  await expect(button(page, '详情')).toHaveCount(2)
  await button(page, '新增申请').click()
  const drawer = page.getByRole('dialog', { name: '重复信息进件申请' })
  await drawer.getByText('企业', { exact: true }).click()
  for (const label of ['执照号码', '注册名称', '结算户名', '结算账号'])
    await drawer.getByRole('textbox', { name: label }).fill(`新${label}`)
  await drawer.getByText('营业执照重复').click()
  await drawer.getByLabel('场景说明').fill('一二三四五六七八九十')
  // The remark was typed without the bracketed mark; the form appends it on filing. `ylSingleAmt`
  // wasn't entered in this test either.
  expect(await sentBy(page, 'config/suixing', () => button(drawer, '提交申请').click())).toMatchObject({
    url: '/applyInfo/create',
    remark: '一二三四五六七八九十[07296653]',
    applyReason: '营业执照重复',
    ylSingleAmt: '02',
  })
  await expect(button(page, '详情')).toHaveCount(1)
})
