/*
 * Builds a role with a few powers, gives it to a new user and compares what that user gets with
 * what was ticked. The administrator works in one browser context and the user in another, so both
 * stay signed in. Menus, buttons, a refused switch and closed addresses are checked in turn, and
 * approving an application on the way supplies the shop that the later checks look at.
 */
import { bodyRows } from '../finance/financePage'
import { chooseOption, expect, goTo, test } from '../fixtures'
import { turn } from '../merchants/helpers'
import { button, field, menu, notice, row } from '../page'
import { anotherComputer, followMenu, enter, signInAs, visit } from './people'

const applicant = '山城酸辣粉'

test('an administrator sees and may do just what the new role grants', async ({ open, demo, browser }) => {
  const admin = await open('/dashboard', { as: 'admin' })
  const role = admin.getByRole('dialog', { name: '新增角色' })
  // The exact text matters, since 商户 is also part of 商户管理 and 查看商户. Nodes that are in the document
  // but hidden are left out.
  const node = (title: string) =>
    role.locator('.el-tree-node__content').filter({ has: admin.getByText(title, { exact: true }), visible: true })

  await test.step('a role that reviews applications is made and given to a new user', async () => {
    await followMenu(admin, '主菜单', '用户管理', '权限组')
    await button(admin, '新增角色').click()
    await field(role, '角色名称').fill('招商')
    await role.getByRole('tab', { name: '外卖' }).click()
    // A group is clicked open before its powers are ticked, because node finds visible entries
    // only. 入驻审核 and 审核入驻 are two different powers in two groups, and the role gets both.
    for (const [group, powers] of Object.entries({ 商户: ['查看商户', '入驻审核'], 商户管理: ['审核入驻'] })) {
      await node(group).click()
      for (const power of powers) await node(power).locator('.el-checkbox').click()
    }
    await button(role, '保存').click()
    await expect(row(admin, '招商')).toBeVisible()

    await followMenu(admin, '主菜单', '用户管理', '用户组')
    await button(admin, '新增用户').click()
    await field(admin, '用户账号').fill('zhaoshang')
    await field(admin, '手机号').fill('13800000099')
    await admin.getByLabel('用户密码').fill('secret1')
    await admin.getByLabel('确认密码').fill('secret1')
    await chooseOption(admin, '角色', '招商')
    await button(admin, '确认').click()
    await expect(row(admin, 'zhaoshang')).toContainText('招商')
  })

  const user = await open('/login', { page: await anotherComputer(browser) })

  await test.step('the menus hold what was granted, and the pages that are open to everybody', async () => {
    await signInAs(user, 'zhaoshang', 'secret1')
    // The array allows exactly one card, so any further module on the workbench would fail here.
    await expect(user.locator('.entry-card').getByRole('heading')).toHaveText(['外卖'])
    await expect(menu(user, '主菜单').getByRole('link')).toHaveText(['工作台'])
    await enter(user, '外卖')
    await expect(menu(user, '模块菜单').getByRole('link')).toHaveText(['概况', '商户', 'APP'])
  })

  await test.step('an application may be approved; its shop is seen, but cannot be changed', async () => {
    await visit(user, '商户', '入驻列表')
    await expect(row(user, applicant).getByRole('button')).toHaveText(['通过', '驳回'])
    await button(row(user, applicant), '通过').click()
    await expect(row(user, applicant)).toBeHidden()

    await visit(user, '商户', '商户管理', '商户列表')
    await user.getByPlaceholder('请输入商户名').fill(applicant)
    await button(user, '查找').click()
    await expect(bodyRows(user)).toHaveText([new RegExp(applicant)])
    // The same applicant had two buttons in the list of applications. As a shop it has none,
    // because the role grants seeing shops but not changing them.
    await expect(row(user, applicant).getByRole('button')).toHaveCount(0)
    await expect(button(user, '添加商户')).toHaveCount(0)
    // The switch can still be clicked, so the refusal itself is tested: a notice appears and the
    // switch ends up on.
    await turn(user, `启用${applicant}`)
    await expect(notice(user, '您没有此权限')).toBeVisible()
    await expect(user.getByRole('switch', { name: `启用${applicant}` })).toBeChecked()
    // The demo keeps the requests it has seen. None for banning or updating a shop may be among
    // them, so the click was stopped in the browser before anything was sent.
    expect(demo.platform.seen.filter(({ path }) => /banMerchant|updateMerchant/.test(path))).toEqual([])
  })

  await test.step('other pages stay closed, also by their address', async () => {
    // goTo gives back where the browser ended up, which must be /401 or /404. The address is
    // passed as the message to tell which page was open.
    for (const address of ['/takeout/order/list', '/takeout/finance/review/merchantWithdraw', '/permission/role'])
      expect(await goTo(user, address), address).toMatch(/^\/40[14]$/)
  })
})
