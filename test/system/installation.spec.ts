/*
 * Walks through the settings of an installation: updates and restarts, containers and images, SMS
 * templates, privacy numbers, a migration and the storage address. The update tests share
 * acceptAndUpgrade, which gets past the agreements and returns the drawer whose status they then
 * follow through success, a lost answer or a refusal. The settings tests fill in a form and
 * compare the request, caught by sentBy or queryOf, with what was typed. Several begin with an
 * incomplete form, so that its message is seen before the valid attempt.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, field, queryOf, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const admin = { as: 'admin' } as const

/**
 * Expects a page whose agreements are still unticked, since a click on a ticked box would clear
 * it. The drawer is returned as a locator and hasn't been waited for.
 */
async function acceptAndUpgrade(page: Page) {
  // all() takes the boxes that exist at that moment and doesn't wait, so the button has to be
  // there first.
  await expect(button(page, '升级v3.7.0')).toBeVisible()
  for (const box of await page.locator('.agreements .el-checkbox__input').all()) await box.click()
  await outwaitClickGuard(page)
  await button(page, '升级v3.7.0').click()
  return page.getByRole('dialog', { name: '服务状态' })
}

test('an update follows the services until all were replaced', async ({ open }) => {
  const page = await open('/system/info', admin)
  await button(page, '升级v3.7.0').click()
  await expect(page.getByText('请先仔细阅读用户协议')).toBeVisible()
  // Closes the message about the agreements before the test goes on to the server.
  await page.locator('.el-notification__closeBtn').click()
  // Restarted services run on new nodes, too, but they are not updated.
  await button(page, '10.20.0.11').click()
  await button(page, '重启所有服务').click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect(page.getByText('重启成功').first()).toBeVisible()
  await page.keyboard.press('Escape')
  const drawer = await acceptAndUpgrade(page)
  await expect(drawer.getByText('正在下载新版本镜像').first()).toBeVisible()
  await page.keyboard.press('Escape')
  // The drawer was closed in the middle of the update; opened again, it has to pick up the
  // progress and not start anew.
  await button(page, '查看更新进度').click()
  // Matches 1% to 99% but neither 0% nor 100%, so a step in between has to be seen before the
  // success.
  await expect(drawer.getByRole('status')).toHaveText(/[1-9]\d?%/)
  await expect(drawer.getByRole('status')).toHaveText('成功')
  await expect(page.getByText('当前版本 v3.7.0')).toBeAttached()
})

test('an update whose answer is lost while its services restart is followed to its end', async ({ open, page }) => {
  await open('/system/info', admin)
  await expect(button(page, '升级v3.7.0')).toBeVisible()
  await page.route('**/system/cli*', async (route) => {
    // Other commands use the same address. They go through untouched, and just the one that
    // changes the version loses its answer.
    if (!route.request().postData()?.includes('changeVersion')) return route.fallback()
    // The request does reach the demo and starts the update; the abort after it drops the answer.
    // Aborting at once would mean that no update had begun.
    await route.fetch()
    await route.abort()
  })
  const drawer = await acceptAndUpgrade(page)
  await expect(drawer.getByRole('status')).toHaveText(/[1-9]\d?%/)
  await expect(drawer.getByRole('status')).toHaveText('成功')
})

test('a refused update says so and polls no further', async ({ open, demo }) => {
  const page = await open('/system/info', admin)
  await expect(button(page, '升级v3.7.0')).toBeVisible()
  // Wait for the page's own reads to show first. They may use the same path as the update, and one
  // of them would use up the single failure set below.
  await expect(page.getByText('更新期间服务会短暂中断')).toBeVisible()
  await page.clock.install()
  demo.platform.troubles.push({ path: 'system/cli', times: 1, code: 50000 })
  const drawer = await acceptAndUpgrade(page)
  await expect(drawer.getByRole('status')).toHaveText('更新失败')
  // Fires the timers due within seven seconds without waiting for them. A poll still running would
  // get its turn here and could replace the failed status.
  await page.clock.runFor(7000)
  await expect(drawer.getByRole('status')).toHaveText('更新失败')
})

test('a server shows its logs and loses only unused images', async ({ open }) => {
  const page = await open('/system/info', admin)
  await button(page, '10.20.0.11').click()
  await button(page.getByRole('article', { name: 'lumaro/api' }), '容器信息').click()
  const log = page.getByRole('region', { name: '容器日志' })
  // The angle brackets have to appear as text; read as markup, the name would vanish from the log.
  await expect(log).toContainText('<orders.created_at>')
  await expect(log.getByText('200', { exact: true }).first()).toHaveCSS('background-color', 'rgb(19, 206, 102)')
  await page.keyboard.press('Escape')
  await page.getByRole('tab', { name: '镜像管理' }).click()
  await expect(page.getByText('未使用')).toHaveCount(3)
  await button(page, '清理镜像').click()
  await button(page, '确定').click()
  await expect(page.getByText('未使用')).toHaveCount(0)
  // The images in use are counted as well, since a clean-up that removed too much would also leave
  // no unused ones. The server's own figure has to drop to the same 10.
  await expect(page.getByText('使用中')).toHaveCount(10)
  await expect(page.getByRole('dialog').getByTitle('镜像数量')).toHaveText('10')
})

test('a filed SMS template joins the list, and carries no other settings', async ({ open }) => {
  const page = await open('/system/sms', admin)
  await button(page, '模板列表').click()
  await button(page, '创建模板').click()
  const drawer = page.getByRole('dialog', { name: '创建模板' })
  // In single quotes ${name} is plain text and not a template expression, so the form gets it as
  // typed. The list shows it as ${参数1} afterwards.
  await field(drawer, '模板内容').fill('尊敬的${name}')
  await button(drawer, '确认').click()
  await expect(drawer.locator('.el-form-item__error')).toHaveText('请选择签名')
  await drawer.locator('.el-select__wrapper').click()
  await page.getByRole('option', { name: 'Lumaro外卖' }).click()
  await outwaitClickGuard(page)
  const sent = await sentBy(page, 'kovraSmsTmpl', () => button(drawer, '确认').click())
  expect(sent).toMatchObject({ SignId: '1', kovra_mch_id: '100086' })
  // The templates open from the page of the SMS settings, but a field of those settings mustn't
  // travel with a template.
  expect(sent).not.toHaveProperty('code_template')
  await expect(page.getByRole('cell', { name: '尊敬的${参数1}' })).toBeVisible()
})

test('the privacy numbers save the open tab with every provider’s fields', async ({ open }) => {
  const page = await open('/takeout/config/axn', admin)
  await page.getByRole('tab', { name: '不使用隐私号' }).click()
  const { item } = await sentBy(page, 'config/axn', () => button(page, '保存配置').click())
  // The chosen tab decides types, here 0, while pool_key from another tab is still sent. Switching
  // the numbers off thus doesn't lose a provider's data.
  expect(item).toMatchObject({ types: 0, pool_key: 'FC100000000001' })
})

test('a migration sends the connection as it was typed', async ({ open }) => {
  const page = await open('/system/migration/nerith', admin)
  // Passed to queryOf as the action below, so it contains the whole way from the button to the
  // confirmation.
  const start = async () => {
    await button(page, '开始迁移').click()
    await outwaitClickGuard(page)
    await button(page, '确定').click()
    // Until then, the first button would only close the question.
    await expect(button(page, '确定')).toBeHidden()
  }
  await start()
  await expect(page.getByText('请填写正确数据库信息')).toBeVisible()
  // The password is made of characters with a meaning in addresses: unescaped, & would end the
  // parameter and # the query. It also contains the @, : and ( that separate the parts of the
  // connection.
  const typed = { 主机: 'db', 端口: '3306', 用户名: 'root', 密码: 'p@&#:(', 数据库名: 'old' }
  for (const [label, value] of Object.entries(typed)) await page.getByLabel(label).fill(value)
  expect(await queryOf(page, 'nerithMigration', start)).toEqual({
    db: 'root:p@&#:(@(db:3306)/old',
    uni_id: '0',
    is_v2: '2',
  })
})

test("the pictures' address is completed, or none of them would show", async ({ open }) => {
  const page = await open('/system/storage', admin)
  for (const [kind, typed, url] of [
    ['图片代理', 'https://img.example.com/', 'img.example.com'],
    ['腾讯云COS', 'files.example.com/', 'https://files.example.com'],
    ['腾讯云COS', 'http://files.example.com/a//', 'http://files.example.com/a'],
  ] as const) {
    await page.getByText(kind).click()
    await field(page, '访问域名').fill(typed)
    expect(await sentBy(page, 'config/storage', () => button(page, '保存配置').click())).toMatchObject({ url })
    // The field has to show the completed address too, so that the user sees what was saved.
    await expect(field(page, '访问域名')).toHaveValue(url)
  }
})
