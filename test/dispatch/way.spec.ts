/*
 * Opens the detail of an order under way and reads from its map the rider's name, the distance and
 * minutes left, and the mileage.
 */
import { expect, test } from '../fixtures'

test('an order on its way shows its rider with what is left to ride, and the next place to be', async ({
  demo,
  open,
  page,
}) => {
  const { orders, deliverers } = demo.platform.records
  const order = orders.rows.find(
    ({ status, delivery_status, deliverer_id }) =>
      status === 4 && delivery_status === 4 && deliverers.find(deliverer_id)?.cid,
  )!
  await open(`/takeout/order/detail?order_id=${order.id}`, { as: 'admin' })
  const map = page.locator('.map-delivery')
  await expect(map.getByText(/^距用户[\d.]+k?m 需\d+分钟$|^已到达用户附近$/)).toBeVisible()
  await expect(map).toContainText(deliverers.get(order.deliverer_id).names)
  // One digit from 1 to 9 is enough, so 0.00 fails.
  await expect(map.getByText('配送订单里程')).toContainText(/[1-9]/)
})
