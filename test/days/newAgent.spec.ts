/*
 * Checks that an agent's view is limited to the area drawn for him. The platform's operator
 * creates the agent with an area and binds a shop to it; then one order is placed in that shop and
 * one in a shop elsewhere. The agent signs in on a browser context of his own and must find the
 * first order, its shop and its amount, while the second order stays out of lists, figures and
 * direct addresses. The account and the area's name typed in the first step are used again in the
 * later ones.
 */
import { clickCorners } from '../agents/drawing'
import { bodyRows } from '../finance/financePage'
import { expect, goTo, test } from '../fixtures'
import { tick } from '../merchants/helpers'
import { button, notice, row } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { anotherComputer, enter, outside, showLastWeek, signInAs, visit, type Placed } from './people'

test('a new agent signs in and sees the own area alone', async ({ open, demo, browser }) => {
  const { records } = demo.platform
  const operator = await open('/dashboard', { as: 'admin' })
  const area = '大学城'
  const shop = records.merchants.rows.find(({ title }) => title === '半日闲茶饮')!

  await test.step('the platform adds the agent and draws the area', async () => {
    await enter(operator, '代理')
    await visit(operator, '代理', '代理列表')
    await button(operator, '新增代理').click()
    await button(operator, '选择用户').click()
    const users = operator.getByRole('dialog', { name: '选择用户' })
    await users.getByRole('textbox').first().fill('1')
    await operator.keyboard.press('Enter')
    // Whichever user comes first in the search for 1 will do, since the test identifies the agent
    // by the account name and the real name filled in below.
    await button(users, '选择').first().click()
    await expect(users).toBeHidden()
    await operator.getByPlaceholder('请输入用户名').fill('daxuecheng')
    await operator.getByPlaceholder('请输入真实姓名').fill('林小禾')
    await operator.getByPlaceholder('请输入密码').fill('secret1')

    await button(operator, '添加区域').click()
    // Three corners are enough for a closed area, here a triangle. The form then lists it as 区域1
    // until it gets its name.
    await clickCorners(operator, [
      [120, 160],
      [240, 160],
      [180, 280],
    ])
    await button(operator, '完成绘制').click()
    await button(operator, '编辑区域1').click()
    await operator.getByLabel('区域名称').fill(area)
    await button(operator, '完成').click()
    await button(operator, '保存设置').click()
    // The form is empty again once the agent is saved. Leaving for the list before that could cut
    // the saving short.
    await expect(operator.getByPlaceholder('请输入用户名')).toHaveValue('')
    await visit(operator, '代理', '代理列表')
    await expect(row(operator, 'daxuecheng')).toContainText(area)
  })

  await test.step('a shop moves into it', async () => {
    await operator.locator('#tags-view-container').getByRole('link', { name: '工作台' }).click()
    await enter(operator, '外卖')
    await visit(operator, '商户', '商户管理', '商户列表')
    await tick(operator, shop.title)
    await button(operator, '绑定区域').click()
    const picker = operator.getByRole('dialog')
    // The picker asks for the agent first and offers his areas after that. Both clicks happen in
    // the same dialog, hence the wait for the click guard between them.
    await button(row(picker, '林小禾'), '选择').click()
    await outwaitClickGuard(operator)
    await button(row(picker, area), '绑定').click()
    await expect(row(operator, shop.title)).toContainText(area)
  })

  // Placed only after the shop has moved, so that the order belongs to a shop of the new area. The
  // order below it is the counterpart that the agent must not see.
  const own = await outside<Placed>(demo, 'order', { merchant_id: shop.id, goods: { 原味蛋挞: 3 } })
  const foreign = await outside<Placed>(demo, 'order', { merchant_id: 1 })
  // The amount comes from the demo's record instead of being written down here. Two decimals are
  // forced to match the pages, so 12.5 becomes 12.50.
  const paid = Number(records.orders.get(own.id).pay_price).toFixed(2)
  const agent = await open('/agentLogin', { page: await anotherComputer(browser) })
  const orders = agent.getByRole('article', { name: /^订单 / })

  await test.step('the agent finds that area, its shop, its order and its money, and nothing else', async () => {
    await signInAs(agent, 'daxuecheng', 'secret1')
    await expect(agent.locator('.entry-card').getByRole('heading')).toHaveText([area])
    await enter(agent, area)
    await enter(agent, '外卖')
    await visit(agent, '商户', '商户管理', '商户列表')
    // An array makes Playwright compare the number of rows as well: a second shop in the list
    // would fail the test.
    await expect(bodyRows(agent)).toHaveText([new RegExp(shop.title)])
    await visit(agent, '订单', '订单列表')
    await expect(orders).toHaveText([new RegExp(`${own.order_number}.*￥ ${paid}`)])
    await visit(agent, '数据', '经营分析', '运营统计')
    await showLastWeek(agent)
    await expect(row(agent, '合计')).toContainText(paid)
    await expect(agent.getByRole('article', { name: '有效订单' }).locator('.count-up-value')).toHaveText('1')
    // The first entry of each line is the section, the rest is the path in the page menu. The last
    // title also serves as the message when a list turns out not to be empty.
    for (const [section, ...titles] of [
      ['配送', '骑手管理', '骑手账号'],
      ['配送', '骑手管理', '骑手账单'],
      ['财务', '提现与充值', '骑手提现'],
    ] as const) {
      await visit(agent, section, ...titles)
      await expect(agent.locator('.list-table .empty'), titles.at(-1)).toBeVisible()
    }
  })

  await test.step("another area's order stays closed, also by its address", async () => {
    // This order does exist, as it was placed above. The notice therefore shows that the agent is
    // refused it, not that the id is unknown.
    await goTo(agent, `/takeout/order/detail?order_id=${foreign.id}`)
    await expect(notice(agent, '订单不存在')).toBeVisible()
    await expect(agent.getByText(foreign.order_number)).toHaveCount(0)
  })
})
