import { expect, test } from '../fixtures'
import { button } from '../page'
import { counterOf } from './counter'

test('whoever tries the demo orders as a customer, and brings a member with his codes to the till', async ({
  open,
  demo,
  context,
}) => {
  const people = await context.newPage()
  await people.goto(`${demo.origin}/demo/people`)
  const ordering = people.getByRole('region', { name: '顾客点单' })
  const atCounter = people.getByRole('region', { name: '会员到店' })

  await ordering.getByRole('spinbutton', { name: '葱油拌面' }).fill('2')
  await button(ordering, '下单并付款').click()
  await expect(ordering.getByRole('status')).toContainText('已下单')
  const { order_number } = demo.platform.records.orders.rows.at(-1)!
  const order = people.getByRole('listitem').filter({ hasText: order_number })
  await expect(order).toContainText('葱油拌面×2')
  await expect(order).toContainText('等商家接单')

  const scan = (code: string) => atCounter.getByRole('button', { name: `扫码：${code}` }).click()
  await scan('会员码')
  await expect(atCounter.getByRole('status')).toContainText('没有打开的控制台窗口')

  const page = await open('/business/store/cashier/order/0?mid=1', {
    as: 'merchant',
    saved: { merchant: { lodopBaseURL: 'localhost:9' } },
  })
  const till = counterOf(page, demo)
  await till.add('冰镇酸梅汤', '酱香鸭脖')
  await till.press('下单')
  await till.press('会员卡券', till.pay)
  await till.press('扫红包码', till.pay)
  await scan('会员升级红包')
  await till.press('使用', till.pay)
  await expect(till.due).toContainText('9.80')
  await scan('会员码')
  await till.notice('已确认付款')
  expect(till.lastOrder()).toMatchObject({ pay_price: 9.8, pay_types: 10 })
})
