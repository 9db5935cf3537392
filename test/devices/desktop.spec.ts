/*
 * Runs the built desktop application with two displays and takes one sale from the scale to the
 * payment. `joinCounter` links the simulated counter to ports that the application opens as real
 * ones, so weights, display text and drawer pulses travel over them. The session is written into
 * local storage, the devices are bound, and only then does the sale begin.
 */
import { joinCounter } from '../../demo/devices/terminals'
import { startDemo } from '../../demo/server'
import { buildApplication } from '../../scripts/application.mjs'
import { persistedKey } from '../../src/core/persistedKey'
import { expect, test } from '../desktop/fixtures'
import { counterOf } from '../instore/counter'
import { signIn } from '../signIn'

test("in the desktop application the devices' bytes pass through real lines", async ({ start }) => {
  const application = await buildApplication('release/devices', { apiHost: 'http://localhost:9000' })
  const demo = await startDemo()
  const { counter } = demo
  const lines = await joinCounter(demo.origin)
  // The application is built for localhost:9000, while the demo listens on a port known only now.
  // The resolver rule leads the one to the other without a new build.
  const { desktop, page } = await start({
    application,
    displays: 2,
    ports: lines.ports,
    flags: [`--host-resolver-rules=MAP localhost:9000 127.0.0.1:${new URL(demo.origin).port}`],
  })
  const { token, source } = await signIn(demo, 'merchant')
  // The function runs in the page and sees nothing of the test, so key and text are handed over as
  // arguments.
  await page.evaluate(
    ([key, text]) => localStorage.setItem(key!, text!),
    [
      persistedKey,
      JSON.stringify({
        admin: { token },
        app: { source },
        merchant: { merchantId: 1 },
        shops: { 1: { pendingOrder: { payPrice: 12.5 } } },
      }),
    ],
  )
  // The added `?` makes this a different address, so the page really loads and reads the saved
  // state; a changed hash alone would not reload it.
  await page.goto(`${page.url().split('#')[0]}?#/business/index`)

  await page.getByRole('button', { name: '本地设备' }).click()
  for (const [title, port] of [
    ['钱箱', '钱箱 RJ11'],
    ['客显屏', '客显屏 VFD-220'],
    ['电子秤', '电子秤 ACS-30'],
  ] as const) {
    await page.getByRole('group', { name: title }).getByRole('button', { name: '选择串口' }).click()
    // The choice of ports appears in the application's own panel, not in the page as it does in a
    // browser.
    await desktop.panel.getByRole('dialog', { name: '选择串口设备' }).getByRole('button', { name: port }).click()
    await expect(page.getByRole('group', { name: title })).toContainText('已绑定')
  }
  await expect.poll(() => counter.shown).toBe('12.50')
  counter.weigh(1250)
  const ask = (what: string) =>
    page.evaluate(`document.querySelector('#app').__vue_app__.config.globalProperties.$store.${what}`)
  await expect.poll(() => ask('state.merchant.scaleValue')).toBe(1250)
  expect(await ask('$serial.triggerCashBox()')).toBe(true)
  await expect.poll(() => counter.openings).toBe(1)

  // The cashier weighs with that scale, and the customer follows on the display and on the second screen.
  await page.getByRole('dialog').getByRole('button', { name: /关闭/ }).click()
  await page.evaluate(() => (location.hash = '/business/store/cashier/order/0'))
  const { touch, dialog, press, due, pay, notice } = counterOf(page, demo)
  await touch('秘制卤牛肉')
  // The price comes from the 1250 still lying on the scale; nobody types a weight.
  await expect(dialog('秘制卤牛肉').getByRole('status')).toContainText('170.00')
  await press('加入购物车', dialog('秘制卤牛肉'))
  await expect.poll(() => counter.shown).toBe('170.00')
  await press('下单')
  await expect(due).toContainText('170.00')
  const customer = await desktop.page(1)
  await expect(customer.getByRole('region', { name: '支付信息' })).toContainText(/应付\s*￥170.00/)
  await press('现金收款', pay)
  await notice('已确认付款')
  // Once paid, the customer's screen must go back to its empty state instead of keeping the old
  // sum.
  await expect(customer.getByText('当前还未点单哦~')).toBeVisible()

  lines.close()
  await demo.close()
})
