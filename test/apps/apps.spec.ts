/*
 * Covers the screens on which client apps are configured, built and submitted for review. The demo
 * platform plays the server: its settings and records are seeded or changed behind the page's
 * back, queued troubles make chosen requests fail a set number of times, and a build leaves its
 * body where the tests can read it. Many cases hinge on order: settings are saved first, then
 * checked, and only then may a build start.
 */
import type { Page } from '@playwright/test'
import { inShop } from '../finance/financePage'
import { expect, goTo, test } from '../fixtures'
import { button, field, row, sentBy } from '../page'
import type { Demo } from '../signIn'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'

const admin = { as: 'admin' } as const
/**
 * Gives the body of the last build stored under this key, or undefined as long as none was made,
 * which is how the tests prove that nothing was uploaded.
 */
const built = (demo: Demo, key: string) => demo.platform.settings.get(`build:${key}`)?.body
/**
 * For actions that ask before they run. The pause lies between the two presses, since the
 * confirmation follows right after the button that opened it.
 */
async function pressAndConfirm(page: Page, name: string) {
  await button(page, name).click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
}

test('a channel’s icon opens its own app, and the card the first one', async ({ open }) => {
  const page = await open('/takeout/app/list', admin)
  for (const [channel, address] of [
    ['QQ小程序', /takeout_mp_qq_user\/base/],
    ['马甲APP', /takeout_mag_user\/base/],
  ] as const) {
    await button(page.getByRole('article', { name: '用户端' }), channel).click()
    await expect(page).toHaveURL(address)
    // The icons exist on the list only, so each round has to return there.
    await page.goBack()
  }
  await button(page, '页面装修').click()
  await expect(page).toHaveURL(/takeout_diy\/pages/)
})

test('settings are saved before their icon is refused, and a lost answer offers no second key', async ({
  open,
  demo,
}) => {
  // Queued before the page opens, because the signature is asked for while it loads. Only the
  // first request gets the 502.
  demo.platform.troubles.push({ path: 'system/cli', times: 1, status: 502 })
  demo.platform.settings.set('takeout/baseConfig', { privacy: '', user_protocol: 6, merchant_protocol: 7 })
  const page = await open('/takeout/app/takeout_app_merchant/base', admin)
  await expect(page.getByText('签名获取失败')).toBeVisible()
  // A lost answer doesn't mean that there is no key, so the button that would make one must stay
  // away.
  await expect(button(page, '生成签名')).toHaveCount(0)

  const { settings } = demo.platform
  const privacy = 'https://example.com/privacy'
  // By another window: the link was empty when this one opened.
  settings.set('takeout/appConfig:2', { ...settings.get('takeout/appConfig:2'), privacy })
  // This path is refused as a logo, but only after the settings were stored: the record below
  // already holds it while no build exists.
  await page.getByPlaceholder('请选择图标').fill('/logo.svg')
  await button(page, '保存配置').click()
  await expect(page.getByText('请选择图片作为您的LOGO，勿填写完整路径')).toBeVisible()
  // The privacy link comes from the other window and must not be overwritten by the empty value
  // this page loaded. The protocol link is derived from merchant_protocol, so it ends in id=7; a 6
  // would mean that the user protocol was taken.
  expect(demo.platform.settings.get('takeout/appConfig:2')).toMatchObject({
    app_icon: '/logo.svg',
    privacy,
    protocol: `${demo.origin}/app/#/pages/index/article?id=7`,
  })
  expect(built(demo, 'merchant')).toBeUndefined()

  await page.getByPlaceholder('请选择图标').fill('demo/dish-01.webp')
  await outwaitClickGuard(page)
  await button(page, '保存配置').click()
  await expect(page.getByText('保存配置成功')).toBeVisible()
  // $size is literal text here, a placeholder that goes out unreplaced in both width and height.
  // The form itself keeps the short path, as the next check shows.
  expect(built(demo, 'merchant')).toMatchObject({ app_icon: expect.stringContaining('w_$size,h_$size'), audio: {} })
  await expect(page.getByPlaceholder('请选择图标')).toHaveValue('demo/dish-01.webp')

  const protocol = page.locator('.el-form-item', { hasText: '服务协议链接' }).getByRole('textbox')
  // Once cleared by hand, the link has to remain empty and not be filled from merchant_protocol
  // again.
  await protocol.fill('')
  await outwaitClickGuard(page)
  await sentBy(page, 'appConfig', () => button(page, '保存配置').click())
  await expect.poll(() => demo.platform.settings.get('takeout/appConfig:2')).toMatchObject({ protocol: '' })
  await expect(protocol).toHaveValue('')
})

test('a build adds the newest version, and only that one is built again', async ({ open, demo }) => {
  const page = await open('/takeout/app/takeout_app_user/version', admin)
  await button(row(page, '未发布'), '详细').click()
  // Pressed on an existing version while a newer one can be built, this only points to the newer
  // one, so the dialog is cancelled and a new build is requested.
  await button(page, '重新编译').click()
  await expect(page.getByText('您有新的可编译版本，可直接申请编译')).toBeVisible()
  await button(page, '取 消').click()
  await button(page, '申请编译').click()
  await outwaitClickGuard(page)
  await button(page, '确 定').click()
  await expect(row(page, 'v3.7.0')).toContainText('未发布')
  expect(built(demo, 'takeout_app_user')).toMatchObject({ transaction_pwd: 'demo-password' })

  // The open drawer follows the build to its end.
  await button(row(page, 'v3.7.0'), '详细').click()
  await expect(page.getByRole('region', { name: '编译状态' }).getByRole('link')).toContainText('app.apk')
  await expectOneAction(demo, button(page, '重新编译'), ['takeout/appConfig'], 'slow')
  await expect.poll(() => built(demo, 'takeout_app_user')).toMatchObject({ ext: { repack: { info: 1 } } })
  // The second build reuses the record of 3.7.0; a new row would make this 2.
  expect(demo.platform.records.appVersions.rows.filter(({ version }) => version === '3.7.0')).toHaveLength(1)
})

test('no code is uploaded after a refused save, nor without the theme', async ({ open, demo }) => {
  const page = await open('/takeout/app/takeout_mp_qq_user/base', admin)
  // Waits until the stored settings have arrived, so that the upload doesn't start from an empty
  // form.
  await expect(field(page, 'AppID')).toHaveValue('1100000001')
  demo.platform.troubles.push({ path: 'config/qqConfig', times: 1, code: 50000, msg: '不能保存' })
  await pressAndConfirm(page, '上传代码')
  await expect(page.getByText('不能保存')).toBeVisible()
  await outwaitClickGuard(page)
  demo.platform.troubles.push({ path: 'diy/diyLayout', times: 1, code: 50000, msg: '主题繁忙' })
  await pressAndConfirm(page, '上传代码')
  await expect(page.getByText('主题繁忙')).toBeVisible()
  // Checked after both failures: the first attempt stopped at the save, the second at the theme.
  // Each trouble was good for one request, so the third attempt goes through.
  expect(built(demo, 'takeout_mp_qq_user')).toBeUndefined()
  await outwaitClickGuard(page)
  await pressAndConfirm(page, '上传代码')
  await expect(page.getByText('请稍后QQ开放平台查看')).toBeVisible()
  expect(built(demo, 'takeout_mp_qq_user')).toMatchObject({ mp_qq_appid: '1100000001', api: demo.origin })
})

test('an Alipay version goes through its review while the screen is open, and what was typed stays', async ({
  open,
}) => {
  const page = await open('/takeout/app/takeout_mp_ali_user/base', admin)
  // Typed but never saved. The review changes the row below while the screen stays open, and that
  // refresh must leave this field alone.
  await field(page, '工具ID（ToolId）').fill('tool')
  await button(row(page, '3.6.7'), '提交审核').click()
  await outwaitClickGuard(page)
  const sent = await sentBy(page, 'aliAppHandle', () => button(page, '确认').click())
  expect(sent).toMatchObject({ handle_type: 'apply', app_version: '3.6.7', speed_up: 'true' })
  await expect(row(page, '3.6.7')).toContainText('待上架')
  await expect(field(page, '工具ID（ToolId）')).toHaveValue('tool')
})

test('the official account’s menu is sent with plain lists', async ({ open }) => {
  const page = await open('/takeout/app/takeout_h5_wx_user/menu', admin)
  const preview = page.getByRole('navigation', { name: '菜单预览' })
  await button(preview, '添加菜单').click()
  // The new entry has a name but no address, which blocks the save of the whole menu until it is
  // filled in or removed.
  await button(page, '保存配置').click()
  await expect(page.getByText('请填写菜单“菜单名称”的页面地址')).toBeVisible()
  await button(preview, '菜单名称').click()
  await pressAndConfirm(page, '删除菜单')
  await button(preview, '我的').click()
  await button(page, '我的红包').click()
  // One step up puts the new entry first, so moving further has to be impossible.
  await button(page, '排序上移').click()
  await expect(button(page, '排序上移')).toBeDisabled()
  // The menu travels as a JSON string inside the body and has to be parsed a second time.
  const { info } = await sentBy(page, 'wxMenu', () => button(page, '保存配置').click())
  // Arrays are matched by length too: exactly two menus may be left, which shows that the deleted
  // one is gone. An entry without children still carries an empty list.
  expect(JSON.parse(info).button).toMatchObject([
    { sub_button: [] },
    { sub_button: [{ name: '我的红包', sub_button: [] }, { name: '我的订单' }] },
  ])
})

test('a shop’s Douyin shell is not built with an incomplete tab', async ({ open, demo }) => {
  const page = await open('/business/config/index/webview?mid=1', inShop)
  await page.getByRole('tab', { name: '抖音小程序' }).click()
  await field(page, '抖音AppID').fill('tt1')
  await button(page, '添加Tab').click()
  await pressAndConfirm(page, '带导航上传')
  await expect(page.getByText('请填写完整的Tabbar信息')).toBeVisible()
  // The refusal comes after the save, so the AppID is stored although nothing was built.
  expect(demo.platform.settings.get('webview:1')).toMatchObject({ tt_app_id: 'tt1' })
  expect(built(demo, 'takeout_mp_tt_userWebview')).toBeUndefined()
})

test('no code is uploaded while a certificate is on its way', async ({ open, demo }) => {
  const page = await open('/takeout/app/takeout_mp_ali_user/open', admin)
  // The handler neither answers nor passes the request on, so the upload stays pending for the
  // rest of the test.
  await page.route('**/file/uploadLoc', () => {})
  const certificate = { name: 'app.crt', mimeType: 'text/plain', buffer: Buffer.from('certificate') }
  await page.locator('input[type=file]').first().setInputFiles(certificate)
  await pressAndConfirm(page, '上传代码')
  await expect(page.getByText('文件正在上传，请稍候')).toBeVisible()
  expect(built(demo, 'takeout_mp_ali_webview')).toBeUndefined()
})

test('a web client’s tab keeps what another client’s tab has saved', async ({ open, demo }) => {
  const page = await open('/takeout/app/takeout_h5_user/base', admin)
  await expect(field(page, '应用名称')).toHaveValue('Lumaro外卖')
  await goTo(page, '/takeout/app/takeout_h5_merchant/base')
  await expect(page.getByText('商户端H5设置')).toBeVisible()
  await field(page, '应用名称').fill('掌柜')
  await field(page, '服务器地址').fill('sftp.example.com')
  await button(page, '保存配置').click()
  await expect(page.getByText('保存配置成功')).toBeVisible()

  await goTo(page, '/takeout/app/takeout_h5_user/base')
  // Both tabs have a field of the same name, so the heading is awaited first; otherwise the
  // previous tab's field could be read.
  await expect(page.getByText('用户端H5设置')).toBeVisible()
  await expect(field(page, '服务器地址')).toHaveValue('sftp.example.com')
  await pressAndConfirm(page, '上传代码')
  await expect(page.getByText('请耐心等待代码更新')).toBeVisible()
  // Both titles have to be in the build: the one stored before and the one saved from the
  // merchant's tab. A tab that wrote back its own old copy of the shared settings would lose the
  // second.
  expect(built(demo, 'takeout_h5_user')).toMatchObject({ app_title: 'Lumaro外卖', app_merchant_title: '掌柜' })

  // Its keys may write to the bucket, but not list it.
  const { settings, troubles } = demo.platform
  const stored = settings.get('config/takeoutH5Base')
  settings.set('config/takeoutH5Base', { ...stored, api_type: 'Ali', api_id: 'a', api_key: 'k', oss_bucket: 'web' })
  troubles.push({ path: 'config/buckets', times: 9, empty: true })
  // Waiting starts together with the reload, since the bucket list may arrive before the reload
  // itself is over.
  await Promise.all([page.waitForResponse(/buckets/), page.reload()])
  await field(page, '应用名称').fill('外卖')
  const sent = await sentBy(page, 'takeoutH5Base', () => button(page, '保存配置').click())
  // The bucket is missing from the empty list, yet the stored choice has to survive a save that
  // only changed the title.
  expect(sent).toMatchObject({ app_user_title: '外卖', oss_bucket: 'web' })
})

test('saving keeps what another window has saved meanwhile', async ({ open, demo }) => {
  const { records, settings } = demo.platform
  const page = await open('/takeout/app/takeout_app_user/version', admin)
  await expect(row(page, 'v3.6.0')).toContainText('未发布')
  const version = records.appVersions.rows.find((one) => one.keys === 'takeout_app_user' && one.version === '3.6.0')!
  // Changed in the record after the list was read, so the page still holds the old description
  // when it publishes.
  version.desc = '另一个窗口的描述'
  await button(row(page, 'v3.6.0'), '发布').click()
  await button(page, '确定').click()
  await expect(row(page, 'v3.6.0')).toContainText('另一个窗口的描述')
  await expect(row(page, 'v3.6.0')).toContainText('已发布')

  await goTo(page, '/takeout/app/takeout_mp_qq_user/base')
  await field(page, 'AppID').fill('1100000002')
  // The other window leaves app_id as it was and changes the title, while this page has typed a
  // new AppID. The save has to combine them: 1100000002 from here, 新名称 from there.
  settings.set('config/qqConfig', { ...settings.get('config/qqConfig'), app_id: '1100000001', app_title: '新名称' })
  await pressAndConfirm(page, '上传代码')
  await expect(page.getByText('请稍后QQ开放平台查看')).toBeVisible()
  await expect(field(page, '应用名称')).toHaveValue('新名称')
  expect(built(demo, 'takeout_mp_qq_user')).toMatchObject({ app_title: '新名称', mp_qq_appid: '1100000002' })
})

test('Douyin reviews a version only for a chosen host app', async ({ open }) => {
  const page = await open('/takeout/app/takeout_mp_tt_user/base', admin)
  await button(page, '提交审核').click()
  // No host is ticked yet, so confirming only brings up the reminder and the dialog stays open for
  // the choice.
  await button(page, '确认').click()
  await expect(page.getByText('请先选择提审宿主端~')).toBeVisible()
  await expect(page.getByRole('checkbox', { name: '西瓜视频' })).toBeDisabled()
  await page.getByText('抖音lite').click()
  const sent = await sentBy(page, 'ttAppHandle', () => button(page, '确认').click())
  expect(sent).toMatchObject({ handle_type: 'audit', host_names: ['douyin_lite'] })
  await expect(page.getByText('已通过', { exact: true })).toBeVisible()
})
