/*
 * Follows the cost of one reduction through the views of those who share it. The operator creates
 * an activity that takes 6 off from 20 on and a customer orders for 23. The order's detail, the
 * agent's view of it and the shop's statistics must then show the same shares. The expected
 * amounts stand at the top and are used both to fill in the form and to check the results.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, chooseRadio, row } from '../page'
import { anotherComputer, enter, visit } from './people'

/** Two bottles at 11.50, packing 1 and delivery 4, less the reduction. */
const paid = '22'
/**
 * The three shares make up the whole reduction: 2.35 and 1.15 and 2.5 are 6. The keys are the
 * labels on the pages, so they serve to find the fields and to check the texts.
 */
const borne = { 平台补贴: '2.35', 代理补贴: '1.15', 商家承担满减活动: '2.5' }

test("a platform's promotion reaches a shop's customer, and everybody sees what it costs him", async ({
  open,
  demo,
  browser,
}) => {
  const operator = await open('/dashboard', { as: 'admin' })
  // A function, because the order does not exist yet when the test starts. It reads the newest row
  // at each call and is meaningful only after the customer has ordered; nothing may be ordered
  // afterwards.
  const order = () => demo.platform.records.orders.rows.at(-1)!

  await test.step('the platform takes 6 off in all shops', async () => {
    await enter(operator, '外卖')
    await visit(operator, '营销', '营销活动', '营销中心')
    await operator.getByRole('article', { name: '满减活动' }).getByRole('button', { name: '创建' }).click()
    await operator.getByPlaceholder('门槛金额').fill('20')
    await operator.getByPlaceholder('优惠金额').fill('6')
    // Only the platform's and the agent's shares are typed in. The shop bears what is left: 6 less
    // 3.50 is 2.5.
    for (const payer of ['平台补贴', '代理补贴'] as const)
      await operator.getByRole('textbox', { name: payer }).fill(borne[payer])
    await operator.getByRole('tab', { name: '活动限制' }).click()
    await chooseRadio(operator, '所有', '生效区域')
    await button(operator, '提交').click()
    await expect(row(operator, '满减活动').first()).toContainText('进行中')
  })

  await test.step('a customer orders', async () => {
    const people = await operator.context().newPage()
    await people.goto(`${demo.origin}/demo/people`)
    const ordering = people.getByRole('region', { name: '顾客点单' })
    await ordering.getByRole('combobox', { name: '店铺' }).selectOption('邻里鲜生超市')
    await expect(ordering).toContainText('满20减6')
    // The first two counts are set to 0 and two bottles are added after that, so that the order
    // comes to 23 for goods. With packing and delivery that makes 28, and 22 after the reduction.
    for (const [at, count] of ['0', '0'].entries()) await ordering.getByRole('spinbutton').nth(at).fill(count)
    await ordering.getByRole('spinbutton', { name: '头道鲜酱油' }).fill('2')
    await button(ordering, '下单并付款').click()
    await expect(people.getByRole('listitem').filter({ hasText: order().order_number })).toContainText(`实付 ￥${paid}`)
    await people.close()
  })

  const detail = (page: Page) => page.getByRole('region', { name: '费用与结算' })
  await test.step('the activity lists the order, which tells the shares', async () => {
    await row(operator, '满减活动').first().getByText('查看订单').click()
    // The array also checks the number: the activity may list this one order and no other.
    await expect(operator.getByRole('article', { name: /^订单 / })).toHaveText([new RegExp(order().order_number)])
    await button(operator, '查看详细').click()
    await expect(detail(operator)).toContainText(`用户实付￥${paid}`)
    for (const [who, amount] of Object.entries(borne)) await expect(detail(operator)).toContainText(`${who}￥${amount}`)
    await expect(detail(operator)).toContainText('代理收入￥1.01')
    await expect(detail(operator)).toContainText('平台收入￥0.89')
  })

  await test.step("the agent's and the shop's figures tell the same", async () => {
    // The agent opens the order by its address in a context of his own, with the area already
    // chosen in the saved settings.
    const agent = await open(`/takeout/order/detail?order_id=${order().id}`, {
      as: 'agent',
      page: await anotherComputer(browser),
      saved: { agent: { areaId: 2 } },
    })
    await expect(detail(agent)).toContainText(`代理补贴￥${borne.代理补贴}`)
    await expect(detail(agent)).toContainText('代理收入￥1.01')

    const owner = await open('/business/data/index?mid=3', { as: 'merchant', page: await anotherComputer(browser) })
    // The shop sees the two subsidies as one sum: 2.35 from the platform and 1.15 from the agent
    // are 3.50. The tooltip that explains the sum appears only on hovering.
    await owner.getByRole('table').getByText('￥3.50').first().hover()
    await expect(owner.getByRole('tooltip')).toContainText('满减补贴 ￥3.50')
  })
})
