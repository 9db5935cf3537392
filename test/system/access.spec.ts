/*
 * Checks roles, administrators and logs from both ends: what the pages let a user do, and what
 * reaches the demo. Tests seed or alter demo.platform.records directly, act through the page, then
 * look at the rows, at the body caught by sentBy or at the record itself. A record changed after
 * the page has loaded plays the part of another window, so those tests first wait for a row to be
 * visible. outwaitClickGuard stands between one press and a later one where a test has to pause.
 */
import { chooseOption, expect, test } from '../fixtures'
import { button, field, row, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

/**
 * as const keeps the literal type "admin"; without it the property would widen to string.
 */
const admin = { as: 'admin' } as const

test('a role keeps its codes in unopened tabs and, until they are removed, those that no tree shows', async ({
  open,
  demo,
}) => {
  // Builds the tree of one module. The leaf code "Both" is the same in each module, so one code
  // belongs to two trees.
  const items = (module: string) => [
    {
      key: module,
      title: module,
      children: [
        { key: `${module}1`, title: '读', leaf: ['Both'] },
        { key: `${module}2`, title: '写' },
      ],
    },
  ]
  const power_list = { 1: { items: items('A') }, 2: { items: items('B') } }
  demo.platform.troubles.push({ path: 'role/powerList', times: 1, data: { code: 20000, data: { power_list } } })
  // B and B1 lie in the second tree, while "Gone" is in neither.
  demo.platform.records.roles.add({ names: '夜班', powers: ['B', 'B1', 'Gone'], initial: 2, agent_id: 0 })
  const page = await open('/permission/role', admin)
  await expect(button(row(page, 'admin'), '编辑')).toBeDisabled()

  await button(row(page, '夜班'), '编辑').click()
  const drawer = page.getByRole('dialog', { name: '编辑角色' })
  await drawer.getByRole('treeitem', { name: 'A' }).getByText('A', { exact: true }).click()
  await drawer.locator('.el-tree-node__content', { hasText: '读' }).locator('.el-checkbox').click()
  const sent = await sentBy(page, 'role/role', () => button(drawer, '保存').click())
  // Ticking 读 in the first tree gives A, A1 and Both. B and B1 come from the tab that wasn't
  // opened and Gone from no tab; without them, saving would take these rights away. The shared
  // code is sent once, and the order counts here.
  expect(sent.keys).toEqual(['A', 'A1', 'Both', 'B', 'B1', 'Gone'])
  await expect(drawer).toBeHidden()

  await button(row(page, '夜班'), '编辑').click()
  await expect(drawer).toContainText('另有 1 项权限不在以上列表中')
  await button(drawer, '移除').click()
  // The code goes when it is removed on purpose and the role is saved, not by merely opening the
  // editor.
  expect((await sentBy(page, 'role/role', () => button(drawer, '保存').click())).keys).not.toContain('Gone')
  await expect(drawer).toBeHidden()

  await button(page, '新增角色').click()
  await field(page, '角色名称').fill('访客')
  await outwaitClickGuard(page)
  // The exact comparison shows that nothing of the role edited before, neither its id nor its
  // keys, is left in the form for a new one.
  expect(await sentBy(page, 'role/role', () => button(page, '保存').click())).toEqual({
    names: '访客',
    keys: [],
  })
})

test('a role is not saved while its trees are missing', async ({ open, demo }) => {
  // Fails a single read of the trees, so that the reload button gets a proper answer.
  demo.platform.troubles.push({ path: 'role/powerList', times: 1, code: 50000 })
  const page = await open('/permission/role', admin)
  await button(row(page, '客服'), '编辑').click()
  await expect(button(page, '保存')).toBeDisabled()
  await button(page, '重新加载').click()
  await expect(button(page, '保存')).toBeEnabled()
})

test('a new administrator sees only what the role grants', async ({ open, browser, demo }) => {
  const page = await open('/permission/admin', admin)
  await button(page, '新增用户').click()
  await field(page, '用户账号').fill('yeban')
  await field(page, '手机号').fill('13800000099')
  await page.getByLabel('用户密码').fill('secret1')
  await page.getByLabel('确认密码').fill('secret1')
  await button(page, '确认').click()
  // The role is left out at first, to see that it is asked for and that choosing one clears the
  // message.
  await expect(page.getByText('请选择角色')).toBeVisible()
  await chooseOption(page, '角色', '客服')
  await expect(page.getByText('请选择角色')).toBeHidden()
  await outwaitClickGuard(page)
  await button(page, '确认').click()
  await expect(row(page, 'yeban')).toContainText('客服')

  // A new context has its own storage, so the administrator's login isn't carried over and the new
  // user really has to sign in.
  const other = await open('/login', { page: await (await browser.newContext()).newPage() })
  await other.getByRole('textbox').first().fill('yeban')
  await other.getByPlaceholder('请输入密码').fill('secret1')
  await other.getByPlaceholder('请输入密码').press('Enter')
  await expect(other).toHaveURL(/dashboard/)
  await expect(other.getByText('外卖', { exact: true }).first()).toBeVisible()
  // Checked after 外卖 is visible: before the menu is drawn, a count of zero would hold for any
  // user.
  await expect(other.getByText('系统设置', { exact: true })).toHaveCount(0)
  // Goes to the address directly, since the missing menu entry doesn't keep anybody from typing
  // it.
  await other.goto(`${demo.origin}/#/operation/list`)
  await expect(other.getByText('当前账号没有查看操作日志的权限')).toBeVisible()
  // The page has to stop before it asks for the log. The paths aren't told apart by user, so no
  // earlier step here may open that page.
  expect(demo.platform.seen.map(({ path }) => path)).not.toContain('admin/operateLogFilter')
})

test('an edit is held up by its passwords only', async ({ open, demo }) => {
  // An account without a mobile number has to remain editable, so the empty value goes out
  // unchanged below.
  demo.platform.records.accounts.rows.find(({ account }) => account === 'kefu')!.mobile = ''
  const page = await open('/permission/admin', admin)
  await button(row(page, 'kefu'), '编辑').click()
  await page.getByLabel('用户密码').fill('secret1')
  await button(page, '确认').click()
  await expect(page.locator('.el-notification')).toContainText('两次密码不相同')
  await page.getByLabel('确认密码').fill('secret1')
  await outwaitClickGuard(page)
  const sent = await sentBy(page, 'admin/admin', () => button(page, '确认').click())
  // 32 hexadecimal digits are the length of an MD5 digest, the form signIn sends too. The
  // confirmation has to be the same digest, not the typed text.
  expect(sent).toMatchObject({ mobile: '', password: expect.stringMatching(/^[\da-f]{32}$/), confirm: sent.password })
})

test('the audit log draws only the lines in sight', async ({ open, demo }) => {
  const logs = Array.from({ length: 5000 }, (_, index) => `line ${index}`)
  demo.platform.troubles.push({ path: 'system/logs', times: 1, data: { code: 20000, data: { logs } } })
  const page = await open('/operation/req', admin)
  const viewport = page.getByRole('region', { name: '审计日志内容' })
  // Scrolling to the end works only if the region is as high as its 5000 lines, though few of them
  // exist as elements.
  await viewport.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await expect(viewport.getByText('line 4999')).toBeVisible()
  // The limit is on the elements, not on the log: drawing each line would give 5000 of them.
  expect(await viewport.locator('pre').count()).toBeLessThanOrEqual(50)
  await page.getByRole('tab', { name: '接口异常' }).click()
  await expect(page.getByText('当前日志文件暂无内容')).toBeVisible()
})

test('a role made after the list was opened can be given to a user', async ({ open, demo }) => {
  const page = await open('/permission/admin', admin)
  // The list has to be loaded before the role is added; otherwise the page might have read the new
  // role already and the test would prove nothing.
  await expect(row(page, 'kefu')).toBeVisible()
  demo.platform.records.roles.add({ names: '夜班', powers: [], initial: 2, agent_id: 0 })
  await button(row(page, 'kefu'), '编辑').click()
  await chooseOption(page, '角色', '夜班')
  await button(page, '确认').click()
  await expect(row(page, 'kefu')).toContainText('夜班')
})

test('renaming a role does not give back what another window took from it', async ({ open, demo }) => {
  const role = demo.platform.records.roles.rows.find(({ names }) => names === '客服')!
  const page = await open('/permission/role', admin)
  await expect(row(page, '客服')).toBeVisible()
  // Takes the rights away behind the page's back, after it has read the role with them.
  role.powers = []
  await button(row(page, '客服'), '编辑').click()
  await field(page, '角色名称').fill('售后')
  await button(page, '保存').click()
  await expect(row(page, '售后')).toBeVisible()
  // Had the editor sent the rights from the list it loaded earlier, they would be back in the
  // record now.
  expect(role.powers).toEqual([])
})
