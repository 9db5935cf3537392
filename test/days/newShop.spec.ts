/*
 * Takes a shop from its application to its first payout, with the platform's operator and the
 * shop's owner in separate browser contexts and the applicant, customer and rider acting through
 * outside. The amounts are fixed at the top, and the receipt, the settlement, the statistics, the
 * ledger and the withdrawal must all agree with them. Order matters throughout: goods, reduction
 * and printer have to be ready and the owner's page connected before the order is placed, and the
 * order has to be settled before there is money to withdraw.
 */
import type { Page } from '@playwright/test'
import { chooseOption } from '../fixtures'
import { button, confirm, row } from '../page'
import { expect, test } from '../printing/fixtures'
import { anotherComputer, enter, outside, showLastWeek, signInAs, visit, type Placed } from './people'

/**
 * Sent as the application just as it stands. The mobile number is also the account with which the
 * owner signs in later.
 */
const shop = { title: '巷口面馆', owner: '顾小满', mobile: '13900001234', area_id: 1 }
/** Two bowls at 18, boxes 2 and packing 1. */
const turnover = '39.00'
/** With 4 for the delivery, less the reduction of 5. */
const paid = '38.00'
/** The turnover less the reduction and a commission of 8% on goods and boxes. */
const income = '30.96'
/** 0.6% of what was paid. */
const paymentFee = '0.23'
/**
 * The income less the payment fee. In full: 39.00 less 5 is 34.00; 8% of 38 (goods 36 and boxes 2)
 * is 3.04, which leaves 30.96; 0.6% of 38.00 is 0.228, rounded to 0.23; so 30.73 remains.
 */
const earned = '30.73'

const figure = (page: Page, name: string) => page.getByRole('article', { name, exact: true })

test('a new shop sells its first order and withdraws what it earned', async ({ open, demo, browser, service }) => {
  // The answer's id is the shop's id from here on; the order is placed with it.
  const { id: merchant_id } = await outside<{ id: number }>(demo, 'application', shop)
  const operator = await open('/dashboard', { as: 'admin', saved: { dispatch: { showMap: false } } })

  await test.step('the platform approves the application', async () => {
    await enter(operator, '外卖')
    await visit(operator, '商户', '入驻列表')
    await expect(row(operator, shop.title)).toContainText(shop.mobile)
    await button(row(operator, shop.title), '通过').click()
    await expect(row(operator, shop.title)).toBeHidden()
  })

  const saved = {
    merchant: { lodopBaseURL: new URL(service.origin).host, automaticOrder: true, automaticCloud: false },
  }
  const owner = await open('/merchant', { page: await anotherComputer(browser), saved })
  // The listener is set up before the owner signs in, so the message cannot be missed. It is
  // awaited only at the end of the next step, and a timeout of 0 keeps it from giving up while
  // goods and printer are being set up.
  const connected = owner.waitForEvent('console', { predicate: (line) => line.text() === '[ws] connect', timeout: 0 })

  await test.step('the owner imports goods, starts a full reduction and adds a printer', async () => {
    await signInAs(owner, shop.mobile, 'lumaro')
    await visit(owner, '商品', '商品助手', '表格导入')
    await owner.locator('input[type=file]').setInputFiles('public/static/goods.xlsx')
    await button(owner, '确定导入').click()
    await expect(owner.getByText('导入完成')).toBeVisible()
    await visit(owner, '商品', '商品管理', '全部商品')
    // The price of 18 comes from the imported table, and the amounts at the top of the file are
    // built on it.
    await expect(row(owner, '番茄牛腩面')).toContainText('18')

    await visit(owner, '营销', '营销活动', '营销中心')
    await owner.getByRole('article', { name: '满减活动' }).getByRole('button', { name: '创建' }).click()
    // Two bowls come to 36 and so pass this threshold of 30. One bowl would not, and the amounts
    // would be different.
    await owner.getByPlaceholder('门槛金额').fill('30')
    await owner.getByPlaceholder('优惠金额').fill('5')
    await button(owner, '提交').click()
    await expect(owner.getByPlaceholder('门槛金额')).toBeHidden()

    await button(owner, '本地设备').click()
    const devices = owner.getByRole('dialog', { name: '本地设备' })
    await button(devices, '添加打印机').click()
    await chooseOption(devices, '选择硬件', '前台小票机')
    await button(devices, '关闭此对话框').click()
    await expect(devices).toBeHidden()
    await visit(owner, '订单', '订单处理')
    // The order may come only once this page is connected, because the next step expects it to be
    // printed without a click by the owner.
    await connected
  })

  const { id, order_number } = await outside<Placed>(demo, 'order', { merchant_id, goods: { 番茄牛腩面: 2 } })

  await test.step('the order prints, is accepted by that, and is cooked', async () => {
    // Nobody accepts the order by hand. The status is polled in the demo's records until printing
    // has moved it on.
    await expect.poll(() => demo.platform.records.orders.get(id).status).toBe(3)
    // Exactly one job: a receipt printed twice would fail here. It is the job opened as number 1
    // below.
    expect(service.jobs).toHaveLength(1)
    const paper = await owner.context().newPage()
    await paper.goto(`${service.origin}/jobs/1`)
    for (const text of [shop.title, '番茄牛腩面', '优惠 -5.00', `实付 ￥${paid}`, order_number])
      await expect(paper.locator('section')).toContainText(text)
    await paper.close()

    await owner.getByRole('tab', { name: '待出餐' }).click()
    const card = owner.getByRole('article', { name: order_number })
    await button(card, '出餐').click()
    await expect(card).toBeHidden()
  })

  await test.step('the platform sends a rider, who delivers it', async () => {
    await visit(operator, '订单', '订单列表')
    await operator.getByRole('link', { name: '调度中心' }).click()
    // The shop has a single order, so its title is enough to find the row.
    const waiting = operator.getByRole('region', { name: '配送订单' }).getByRole('row', { name: shop.title })
    await expect(waiting).toContainText(order_number)
    await button(waiting, '选择').click()
    const riders = operator.getByRole('region', { name: '配送员', exact: true }).getByRole('article')
    await button(riders.filter({ hasText: '空闲' }).first(), '指派').click()
    await confirm(operator)
    await expect(waiting).toBeHidden()
    // The rider's part happens outside the operator's page. It has to come after the assignment
    // and before the next step, which looks for the delivery in the order's log.
    await outside(demo, 'delivery', { order_number })
    // The dispatch centre was opened from the order list in the same tab, so going back leads to
    // the list where the next step starts.
    await operator.goBack()
  })

  await test.step('the platform completes and settles it', async () => {
    await button(operator.getByRole('article', { name: order_number }), '查看详细').click()
    const detail = operator.getByRole('dialog', { name: '订单详细' })
    await expect(detail.getByRole('region', { name: '订单日志' })).toContainText('订单已送达')
    await detail.locator('.order-head').getByRole('button', { name: '确认收货' }).click()
    await confirm(operator)
    const money = detail.getByRole('region', { name: '费用与结算' })
    await money.getByRole('button', { name: '完结分账' }).click()
    await confirm(operator)
    await expect(money).toContainText('完结时间')
    // Number turns 38.00 into 38, since this figure is compared without its decimals.
    await expect(money).toContainText(`用户实付￥${Number(paid)}`)
    await expect(money).toContainText(`商户收入￥${income}`)
    await detail.getByRole('button', { name: /^关闭/ }).first().click()
    await expect(detail).toBeHidden()
  })

  await test.step('statistics and ledger tell the same amounts', async () => {
    await visit(owner, '数据', '经营统计')
    await showLastWeek(owner)
    // Playwright looks for these texts in this order and allows other cells in between: 30.96,
    // then 39.00, then 38.00.
    await expect(row(owner, '合计').getByRole('cell')).toContainText([income, turnover, paid])
    await visit(owner, '财务', '财务统计')
    await showLastWeek(owner)
    await expect(row(owner, `含手续费 ￥${paymentFee}`)).toContainText(`￥${earned}`)
    await visit(owner, '财务', '账户明细')
    await expect(row(owner, order_number)).toContainText(`+${earned}`)
  })

  await test.step('the owner withdraws it all, and the platform approves', async () => {
    await visit(owner, '财务', '我的钱包')
    await expect(figure(owner, '余额')).toContainText(`￥${earned}`)
    await button(owner, '提现').click()
    await owner.getByPlaceholder('请输入提现金额').fill(earned)
    await owner.getByRole('dialog').getByText('银行卡', { exact: true }).click()
    // The whole 30.73 is asked for, and 1.00 less reaches the bank card.
    await expect(owner.getByText('实际到账 ￥29.73')).toBeVisible()
    await button(owner, '确认提现').click()
    // The balance is gone as soon as the withdrawal is requested, before the platform has approved
    // it.
    await expect(figure(owner, '余额').getByText(/^￥/)).toHaveText('￥0.00')

    await visit(operator, '财务', '提现与充值', '商户提现')
    const request = row(operator, shop.title)
    await expect(request).toContainText(`提现金额 ￥${earned}`)
    await expect(request).toContainText(shop.owner)
    await button(request, '通过').click()
    await confirm(operator)
    await expect(request).toContainText('审核通过')

    await visit(owner, '财务', '提现记录')
    await expect(row(owner, `￥${earned}`)).toContainText('审核通过')
    await visit(owner, '财务', '账户明细')
    // The ledger takes off the full 30.73, not the 29.73 paid out, which matches the amount that
    // the order added.
    await expect(row(owner, '商户提现')).toContainText(`-${earned}`)
  })
})
