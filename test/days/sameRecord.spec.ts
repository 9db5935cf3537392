/*
 * Lets two people hold the same record open in their forms and save in turn, for an activity, a
 * shop's terms and a role. Both forms are loaded before either is saved, so the second save comes
 * from a form with outdated values and must still leave the first one's change alone.
 * `changesOnly` judges each save by comparing all records of the kind with a copy in which just
 * the expected change was made. The shop's drawers stay open through their step, and the role step
 * begins by closing the platform's.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, drawer, field, row } from '../page'
import { anotherComputer, enter, followMenu, visit } from './people'

/** Whoever acts here changes this of one record, and nothing else of any record of its kind. */
async function changesOnly<Row extends { id: number }>(
  rows: () => Row[],
  id: number,
  change: (record: Row) => unknown,
  act: () => Promise<unknown>,
) {
  // A deep copy taken before acting. The records change in place, so without it the comparison
  // would hold them against themselves.
  const wanted = structuredClone(rows())
  change(wanted.find((record) => record.id === id)!)
  // `act` may resolve only once the save is through, because the comparison after it is made once
  // and doesn't wait.
  await act()
  expect(rows()).toEqual(wanted)
}

test('two people change one activity, one shop and one role in turn, and keep what the other did', async ({
  open,
  demo,
  browser,
}) => {
  const { activities, areas, merchants, merchantConfigs, roles } = demo.platform.records
  const platform = await open('/dashboard', { as: 'admin' })
  const agent = await open('/dashboard', { as: 'agent', page: await anotherComputer(browser) })
  await enter(platform, '外卖')
  await enter(agent, areas.get(1).title)
  await enter(agent, '外卖')

  const packet = activities.rows.find(({ title }) => title === '午间手气红包')!
  await test.step('a red packet of the area', async () => {
    // Waiting for the stored name makes sure that the form is filled before anybody types into it.
    // `packet.title` is read at each call, so after the renaming the row is sought as 午间红包.
    const openPacket = async (page: Page) => {
      await visit(page, '营销', '平台活动')
      await button(row(page, packet.title!), '详情').click()
      await expect(field(page, '红包名称')).toHaveValue(packet.title!)
    }
    // Gives back a function for `changesOnly` to call; the return to the list shows that the save
    // is done.
    const submit = (page: Page) => async () => {
      await button(page, '提交').click()
      await expect(page).toHaveURL(/marketing\/list/)
    }
    /** Which choice of areas stands for the stored ones is worked out anew at each read. */
    const becomes = (change: object) => (one: object) => Object.assign(one, { select: expect.any(Number) }, change)
    await openPacket(agent)
    await openPacket(platform)
    await field(agent, '红包名称').fill('午间红包')
    await changesOnly(() => activities.rows, packet.id, becomes({ title: '午间红包' }), submit(agent))
    // This form was loaded before the agent's renaming and still holds 午间手气红包. Saving the number
    // from it must not bring that name back.
    await field(platform, '发放个数').fill('777')
    await changesOnly(() => activities.rows, packet.id, becomes({ limit_num: 777 }), submit(platform))

    await openPacket(platform)
    await openPacket(agent)
    await platform.getByText('自取', { exact: true }).click()
    await changesOnly(() => activities.rows, packet.id, becomes({ scene: [1] }), submit(platform))
    // The agent's form doesn't know of the platform's change to `scene`. The result [1, 3] is that
    // change plus the agent's own choice, so the two are merged within one list.
    await agent.getByText('店内', { exact: true }).click()
    await changesOnly(() => activities.rows, packet.id, becomes({ scene: [1, 3] }), submit(agent))
  })

  const shop = merchants.get(1)
  await test.step('the terms of a shop, in two forms that stay open', async () => {
    for (const page of [platform, agent]) {
      await visit(page, '商户', '商户管理', '商户账户')
      await button(row(page, shop.title), '账户设置').click()
      await expect(drawer(page, '商户账户设置').getByLabel('最低提现金额')).toHaveValue('10.00')
    }
    // Nobody reopens a form between these turns. The third comes from a form that never saw the
    // rake of 9 and must leave it; the fourth sets the same field as the first, and there the
    // later value wins.
    const turns: [Page, string, string, object][] = [
      [agent, '最低提现金额', '20', { withdraw_min: 20 }],
      [platform, '抽成比例', '9', { rake_percent: 9 }],
      [agent, '至高抽成', '30', { rake_max: 30 }],
      [platform, '最低提现金额', '50', { withdraw_min: 50 }],
    ]
    for (const [page, name, value, change] of turns) {
      await drawer(page, '商户账户设置').getByLabel(name).first().fill(value)
      await changesOnly(
        () => merchantConfigs.rows,
        1,
        (one) => Object.assign(one, change),
        async () => {
          // Set up before the click, or a quick answer could be missed. The drawer stays open
          // after saving, so the answer to the PUT is what shows that it is done.
          const saved = page.waitForResponse((response) => response.request().method() === 'PUT')
          await button(drawer(page, '商户账户设置'), '保存').click()
          await saved
        },
      )
    }
  })

  const role = roles.rows.find(({ names }) => names === '客服')!
  await test.step('a role of the platform, with another administrator', async () => {
    const colleague = await open('/permission/role', { as: 'admin', page: await anotherComputer(browser) })
    await drawer(platform, '商户账户设置').getByRole('button', { name: /^关闭/ }).click()
    await platform.locator('#tags-view-container').getByRole('link', { name: '工作台' }).click()
    await followMenu(platform, '主菜单', '用户管理', '权限组')
    const form = (page: Page) => drawer(page, '编辑角色')
    // Clicks a power's checkbox, which sets it or clears it depending on its state. The group is
    // clicked only when the power isn't visible, since clicking an open group would fold it.
    async function tick(page: Page, group: string, power: string) {
      const node = (title: string) =>
        form(page)
          .locator('.el-tree-node__content')
          .filter({ has: page.getByText(title, { exact: true }), visible: true })
      await form(page).getByRole('tab', { name: '外卖' }).click()
      if (!(await node(power).count())) await node(group).click()
      await node(power).locator('.el-checkbox').click()
    }
    const save = (page: Page) => async () => {
      await button(form(page), '保存').click()
      await expect(form(page)).toBeHidden()
    }
    const openRole = async () => {
      for (const page of [platform, colleague]) {
        await button(row(page, role.names), '编辑').click()
        await expect(field(form(page), '角色名称')).toHaveValue(role.names)
      }
    }
    /** Powers have no order. */
    const rows = () => roles.rows.map((one) => ({ ...one, powers: new Set(one.powers) }))
    type Powers = ReturnType<typeof rows>[number]
    // What the single tick at 查看商户 changes: the power's group and two powers go in or out
    // together.
    const shopPowers = ['group-2-1', 'GetMerchantList', 'GetMerchantAccountList']
    const withoutShops = ({ powers }: Powers) => shopPowers.forEach((power) => powers.delete(power))

    await openRole()
    await tick(platform, '商户', '查看商户')
    await field(form(colleague), '角色名称').fill('售后')
    const withShops = ({ powers }: Powers) => shopPowers.forEach((power) => powers.add(power))
    await changesOnly(rows, role.id, withShops, save(platform))
    // The colleague's form was loaded without the shop powers, yet saving a new name from it must
    // keep them.
    await changesOnly(rows, role.id, (one) => Object.assign(one, { names: '售后' }), save(colleague))

    await platform.reload()
    await openRole()
    await tick(colleague, '商户', '查看商户')
    await tick(platform, '订单', '订单详情')
    await changesOnly(rows, role.id, withoutShops, save(colleague))
    // The platform's form still has the shop powers ticked that the colleague has just removed.
    // Saving it takes out the order detail and must not give those back.
    await changesOnly(rows, role.id, ({ powers }) => powers.delete('GetOrderDetail'), save(platform))
  })
})
