/*
 * Drives a shop's configuration screens in the browser: base information, payment application,
 * page style and shop home. The tests share a pattern: they change the demo platform's records or
 * queue troubled answers, act on the page, and then compare what the page shows with what the
 * platform has stored. Changing a record while a page is open plays the part of another window.
 * Where a button is clicked again soon on purpose, `outwaitClickGuard` has to come first.
 */
import type { Locator } from '@playwright/test'
import { IncomingStatus } from '@/api/codes/merchant'
import { expect, goTo, test } from '../fixtures'
import { button, notice } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'

test('the base information is checked and saved', async ({ open, demo }) => {
  const shop = demo.platform.records.merchants.get(1)
  // Kept before saving, because the application filed below carries an older licence period,
  // ending 2024-01-01. Saving the base information must not copy that period over the shop's own.
  const renewed = shop.license_time
  // Filed before the licence was renewed.
  const values = { business_license_info: { business_time: ['2020-01-01', '2024-01-01'] } }
  demo.platform.settings.set('incoming:1', { status: 4, values })
  const page = await open('/business/config/index/baseConfig?mid=1', { as: 'merchant' })
  // Thirteen characters are too long, so the form refuses; the four typed next pass.
  await page.getByLabel('卖家说').fill('一二三四五六七八九十一二三')
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('卖家说太长啦')).toBeVisible()
  await page.getByLabel('卖家说').fill('现炒现卖')
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('保存配置成功')).toBeVisible()
  expect(shop).toMatchObject({ seller_said: '现炒现卖', license_time: renewed })
})

test('an application is filled from a picture and filed; opening it again keeps the corrections', async ({
  open,
  demo,
}) => {
  // The reason contains markup. The page has to show the tags as plain characters, or the text
  // looked for below would not be found.
  demo.platform.settings.set('incoming:1', { status: 2, reason: [{ reject_reason: '<b>照片不清</b>' }] })
  demo.platform.records.merchants.get(1).business_license = 'image/license.png'
  const page = await open('/business/config/index/baseConfig?active=2&mid=1', { as: 'merchant' })
  await expect(page.getByText('<b>照片不清</b>')).toBeVisible()
  await expect(page.getByLabel('身份证姓名')).toHaveValue('林晓峰')

  // The wait starts before the click, since the chooser may open at once and the event would be
  // missed. A screenshot of the page serves as a valid PNG to upload.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '上传人像面' }).click()
  await (await chooser).setFiles({ name: 'card.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await expect(page.getByLabel('管理员证件号')).toHaveValue('530900199005120016')

  await page.getByLabel('开户名称').fill('手填的户名')
  await page.getByLabel('商户名称').fill('改过的名称')
  // Changing the merchant's name carries over to the shop's name, which nobody typed.
  await expect(page.getByLabel('门店名称')).toHaveValue('改过的名称')
  await page.getByRole('button', { name: '提交进件资料' }).click()
  await expect(page.getByText('请填写结算账户的开户名称和银行账号')).toBeVisible()
  await page.getByLabel('银行账号').fill('6222020000000009999')
  // The first submit was stopped by the missing bank account number. The second click on the same
  // button is meant to act too, so it waits out the guard.
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '提交进件资料' }).click()
  await expect(page.getByText('平台初审中')).toBeVisible()

  // Reloading has the licence picture recognized again. The corrections are checked after that
  // answer has arrived, because before it nothing could have overwritten them and the check would
  // prove little.
  const recognized = page.waitForResponse(/recognizeLicenseImage/)
  await page.reload()
  await (await recognized).finished()
  await expect(page.getByLabel('开户名称')).toHaveValue('手填的户名')
  await expect(page.getByLabel('商户名称')).toHaveValue('改过的名称')
})

test('a shop that has never applied can do so, though nothing is answered for it', async ({ open, demo }) => {
  const path = 'merchant/fetchMerchantIncoming'
  // Every read of the application comes back empty, even after filing. The page must therefore
  // offer the form and reach the review state regardless, and the result is checked in the
  // platform's settings.
  demo.platform.troubles.push({ path, times: Infinity, empty: true })
  const page = await open('/business/config/index/baseConfig?active=2&mid=1', { as: 'merchant' })
  await expect(page.getByText('请填写下方资料')).toBeVisible()
  await page.getByText('个人卖家').click()
  await page.getByLabel('开户名称').fill('林晓峰')
  await page.getByLabel('银行账号').fill('6222020000000009999')
  await page.getByRole('button', { name: '提交进件资料' }).click()
  await expect(page.getByText('平台初审中')).toBeVisible()
  expect(demo.platform.settings.get('incoming:1')?.values).toMatchObject({ account_info: { account_name: '林晓峰' } })
})

test('an application is filed again only when it was changed, and as it stands by then', async ({ open, demo }) => {
  const page = await open('/business/config/index/baseConfig?active=2&mid=1', { as: 'merchant' })
  const submit = button(page, '提交进件资料')
  // Nothing was edited yet, so this click ends in a notice instead of a filing.
  await submit.click()
  await expect(notice(page, '进件资料没有修改，无需重新提交')).toBeVisible()
  await page.getByLabel('商户简称').fill('老街面馆')
  await outwaitClickGuard(page)
  // Queued once the page has loaded, so it hits the read that submitting makes first. When that
  // read fails, the button must become usable again and no confirmation may appear.
  demo.platform.troubles.push({ path: 'merchant/fetchMerchantIncoming', times: 1, code: 50000, msg: '服务繁忙' })
  await submit.click()
  await expect(notice(page, '服务繁忙')).toBeVisible()
  await expect(submit).toBeEnabled()
  await expect(page.getByRole('dialog', { name: '提示' })).toHaveCount(0)
  await outwaitClickGuard(page)
  await submit.click()
  await expect(page.getByText('账户已开通，重新提交后需要再次审核，确定提交吗？')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect(page.getByText('平台初审中')).toBeVisible()

  // The stored application moves on while the page still holds the earlier state. The next submit
  // must notice this, refuse, and put the stored short name back in place of the typed one.
  const stored = demo.platform.settings.get('incoming:1')!
  Object.assign(stored, { status: IncomingStatus.atWechat, applyment_state: 'CHECKING' })
  await page.getByLabel('商户简称').fill('没有提交的简称')
  await outwaitClickGuard(page)
  await submit.click()
  await expect(notice(page, '资料已提交给微信支付，暂时不能修改')).toBeVisible()
  await expect(page.getByLabel('商户简称')).toHaveValue('老街面馆')
  expect(stored).toMatchObject({ status: IncomingStatus.atWechat, values: { merchant_shortname: '老街面馆' } })
})

test('a changed settlement account is filed with the stored application only', async ({ open, demo }) => {
  const page = await open('/business/config/index/baseConfig?active=2&mid=1', { as: 'merchant' })
  // This edit is left unsubmitted in the main form. Filing the account from the drawer must not
  // take it along.
  await page.getByLabel('商户简称').fill('没有提交的简称')
  await page.getByRole('button', { name: '修改结算账户' }).click()
  const drawer = page.getByRole('dialog', { name: '修改结算账户' })
  await drawer.getByLabel('银行账号').fill('')
  await expect(drawer.getByText('请输入银行账号')).toBeVisible()
  await drawer.getByLabel('银行账号').fill('6222020000000009999')
  // Another window has filed a new name since.
  demo.platform.records.merchants.get(1).title = '老街面馆'
  const submit = drawer.getByRole('button', { name: '提交审核' })
  // The answer takes 900 ms and the clicks are 200 ms apart, so the second click falls while the
  // first request is still open. One request must result.
  await expectOneAction(demo, submit, ['merchant/updateMerchantIncoming'], 'slow')
  await expect(page.getByText('平台初审中')).toBeVisible()
  // The bank was not touched in the drawer and has to survive beside the new number.
  expect(demo.platform.settings.get('incoming:1')?.values).toMatchObject({
    merchant_shortname: '老街面馆',
    account_info: { account_bank: '工商银行', account_number: '6222020000000009999' },
  })
})

test('what is set is locked, but for the fields that stay open', async ({ open, page }) => {
  const item = { is_forbid_alter_merchant_info: 1, allow_alter_merchant_info_items: ['work_at'] }
  // Intercepted before the page opens, so that its first read already brings the lock. Of the
  // fields, `work_at` is named as staying open: the opening time can be edited while the shop's
  // name can't.
  await page.route(/config\/merchantPermission/, (route) => route.fulfill({ json: { code: 20000, data: { item } } }))
  await open('/business/config/index/baseConfig?mid=1', { as: 'merchant' })
  await expect(page.getByLabel('店铺名称')).toBeDisabled()
  await expect(page.getByPlaceholder('开始时间').first()).toBeEnabled()
  // `disabled: false` counts just the delete buttons that could be pressed; locked ones may
  // remain.
  await expect(page.getByRole('button', { name: /删除/, disabled: false })).toHaveCount(0)
})

test('a shop at Suixing sees its authentication and its settlements', async ({ open, demo, page }) => {
  demo.platform.records.merchantConfigs.get(1).mch_id = '399000000000001'
  await page.route(/fetchPayType/, (route) => route.fulfill({ json: { code: 20000, data: { pay_type: 5 } } }))
  await open('/business/config/index/baseConfig?mid=1', { as: 'merchant' })
  await page.getByRole('tab', { name: '随行付' }).click()
  await expect(page.getByText('未认证')).toBeVisible()
  await page.getByRole('button', { name: '结算记录' }).click()
  await expect(page.getByText('结算金额合计')).toBeVisible()
})

test('a style saved in another window outlasts the forms that were open before', async ({ open, demo }) => {
  const shop = demo.platform.records.merchants.get(1)
  const page = await open('/business/config/index/baseConfig?mid=1', { as: 'merchant' })
  await page.getByLabel('卖家说').fill('现炒现卖')
  await goTo(page, '/business/config/pageConfig/style')
  await page.getByText('客服', { exact: true }).last().click()

  // The style form was opened before this change. Saving the label from it must keep the new
  // `thumb_mode`, so the record ends with both `aspectFit` and 客服, and the form shows the other
  // window's choice as well.
  shop.styles = { ...shop.styles, thumb_mode: 'aspectFit' }
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByRole('radio', { name: '完整显示' })).toBeChecked()
  await expect.poll(() => shop.styles).toMatchObject({ thumb_mode: 'aspectFit', btn: { label: '客服' } })

  // Now the other direction: style and title change while the base form waits with an unsaved 卖家说.
  // Its save may write that draft, but must leave `aspectFill` and the new title alone.
  shop.styles = { ...shop.styles, thumb_mode: 'aspectFill' }
  shop.title = '平台改过的店名'
  await goTo(page, '/business/config/index/baseConfig')
  await expect(page.getByLabel('卖家说')).toHaveValue('现炒现卖')
  // The style screen's save button was clicked shortly before, and this click must count as well.
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('保存配置成功')).toBeVisible()
  expect(shop).toMatchObject({ title: '平台改过的店名', seller_said: '现炒现卖', styles: { thumb_mode: 'aspectFill' } })
})

test('the cards of the decoration and the help documents open their pages in a new window', async ({ open }) => {
  const page = await open('/business/config/pageConfig/index?mid=1', { as: 'merchant' })
  // Waiting and clicking start together, because the new window may open before a later wait would
  // begin. The result is the page that opened.
  const openedBy = async (control: Locator) => (await Promise.all([page.waitForEvent('popup'), control.click()]))[0]
  const album = page.getByRole('listitem').filter({ hasText: '轮播/相册' }).getByRole('button', { name: '设置' })
  await expect((await openedBy(album)).getByText('轮播/相册').first()).toBeVisible()

  await goTo(page, '/business/marketing/merchant/allActivity')
  const question = page.getByRole('button').filter({ has: page.locator('time') })
  await expect(await openedBy(question.first())).toHaveURL(/#\/article\/detail\/\d+/)
})

test("a shop's home is read again behind its tab, and leads to the orders that it counts", async ({ open, demo }) => {
  const page = await open('/business/index?mid=1', { as: 'merchant' })
  await expect(page.getByText('配送余额', { exact: true })).toBeVisible()
  await goTo(page, '/business/config/pageConfig/style')
  await expect(page.getByText('效果预览')).toBeVisible()
  // Applies to the next wallet read alone. The balance of 12.34 can thus appear only if the home
  // is read again on return, not if its earlier content is merely shown again.
  demo.platform.troubles.push({
    path: 'merchant/fetchMerchantWallet',
    times: 1,
    data: { code: 20000, data: { balance: 12.34 } },
  })
  await goTo(page, '/business/index')
  await expect(page.getByText('￥12.34')).toBeVisible()
  await page.getByRole('link', { name: /待取餐/ }).click()
  await expect(page.locator('.el-select').getByText('待用户取餐')).toBeVisible()
})

test("a shop's home stands for a clerk who may not recalculate the statistics", async ({ open, demo }) => {
  demo.platform.troubles.push(
    { path: 'order/survey', times: 9, data: { code: 20000, data: { today: 99 } } },
    { path: 'admin/refreshMerchantStatic', times: 1, code: 40003, msg: '没有权限' },
  )
  // Starting at the dashboard leaves time to set up the wait before the shop's home sends its
  // refresh.
  const page = await open('/dashboard', { as: 'merchant' })
  const refused = page.waitForResponse('**/refreshMerchantStatic')
  await goTo(page, '/business/index?mid=1')
  await (await refused).finished()
  await expect(page.getByText('今日订单').first()).toBeVisible()
  // `count()` looks once without retrying. That is sound here because the refusal has fully
  // arrived and the home is already drawn.
  expect(await page.getByText('没有权限').count()).toBe(0)
  await expect(page).toHaveURL(/business\/index/)
})

test('saving the base information keeps a style that was saved just before', async ({ open, demo }) => {
  const page = await open('/business/config/pageConfig/style?mid=1', { as: 'merchant' })
  await page.getByText('客服', { exact: true }).last().click()
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await goTo(page, '/business/config/index/baseConfig')
  await page.getByLabel('卖家说').fill('现炒现卖')
  // Picks out the saving request by the text typed just now, and is set up before the click that
  // sends it.
  const saving = page.waitForRequest((request) => !!request.postData()?.includes('现炒现卖'))
  await page.getByRole('button', { name: '保存' }).click()
  // The style saved a moment ago must travel in this request too; otherwise the base form would be
  // sending the style it knew earlier.
  expect((await saving).postData()).toContain('liaotian')
  expect(demo.platform.records.merchants.get(1).styles?.btn?.label).toBe('客服')
})
