/*
 * Lets the first read of the dispatch rules fail, then loads them again, turns one switch and
 * compares the stored settings with what was there before.
 */
import { expect, test } from '../fixtures'

test('dispatch rules can be saved only once they were read, and keep what the screen does not know', async ({
  demo,
  open,
  page,
}) => {
  demo.platform.settings.set('config/deliveryOrder:0', {
    dispatch_order: 1,
    dispatch_time: 0,
    grab_order: 1,
    kept: 'as it was',
  })
  demo.platform.troubles.push({ path: 'config/deliveryOrder', times: 1, status: 500 })
  await open('/takeout/config/order/delivery', { as: 'admin' })
  await expect(page.getByRole('button', { name: '重新加载' })).toBeVisible()
  await expect(page.getByRole('button', { name: '保存设置' })).toBeHidden()

  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(page.getByRole('button', { name: '保存设置' })).toBeVisible()
  await expect(page.getByText('骑手是否可见配送订单')).toBeHidden()
  await page.getByRole('switch', { name: '抢单开关' }).press('Space')
  await expect(page.getByText('骑手是否可见配送订单')).toBeVisible()
  await page.getByRole('button', { name: '保存设置' }).click()
  await expect(page.getByText('保存配置成功')).toBeVisible()
  // `grab_order` goes from 1 to 2 through the switch, while `kept` comes through the save
  // unchanged. `dispatch_time` goes from 0 to 1 without being touched.
  expect(demo.platform.settings.get('config/deliveryOrder:0')).toMatchObject({
    dispatch_order: 1,
    dispatch_time: 1,
    grab_order: 2,
    kept: 'as it was',
  })
})
