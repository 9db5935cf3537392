import { HeldPacketStatus } from '@/api/codes/marketing'
import { BanStatus, MerchantStatus, OpenStatus } from '@/api/codes/merchant'
import { DeliveryStatus, OrderStatus, OrderType, RefundStatus } from '@/api/codes/order'
import { fullReductionsOf } from '../customer/town'
import { atSpecialPrices } from '../domains/marketing/bargainPrices'
import { menuOf, type GoodsOffer, type StoredGoods } from '../domains/goods/goods'
import type { OrderRow } from '../domains/orders/orderRecords'
import { now, number } from '../kit'
import type { Records } from '../platform'

/** Where in the console an order goes on. */
function nextStep({ status, refund_status, types, delivery_status, deliverer_id }: OrderRow) {
  if (refund_status === RefundStatus.approved || status >= OrderStatus.cancelledByCustomer) return '已取消或退款'
  if (status >= OrderStatus.completed) return '已完成'
  if (status === OrderStatus.toAccept) return '等商家接单：商户 › 这家店 › 订单 › 订单处理'
  if (status === OrderStatus.preparing) return '商家备餐中：订单处理 › 待出餐 › 出餐'
  if (types !== OrderType.takeout) return '餐好了，等顾客来取：订单处理'
  if (status === OrderStatus.delivered) return '已送达。费用和分账：平台 › 外卖 › 订单 › 订单列表 › 查看详细'
  if (!deliverer_id) return '等平台派骑手：平台 › 外卖 › 订单 › 调度中心 › 选择 › 指派'
  return delivery_status === DeliveryStatus.onTheWay ? '骑手正在送' : '骑手已接单，正去取餐'
}

const showOrder = (records: Records, order: OrderRow) => ({
  order_number: order.order_number,
  shop: records.merchants.find(order.merchant_id)?.title,
  goods: order.goods.map(({ title, goods_count }) => `${title}×${goods_count}`).join('，'),
  price: number(order.order_price),
  paid: number(order.pay_price),
  next: nextStep(order),
  rider: order.status === OrderStatus.inDelivery && records.deliverers.find(order.deliverer_id)?.names,
})

/** Members who have money or a red packet to use in the shop, with what their app shows to its till. */
function membersOf(records: Records, shop: number) {
  const packets = records.redPacketLogs.rows.filter(
    ({ red_id, merchant_id, status, end_at }) =>
      status === HeldPacketStatus.unused &&
      (!merchant_id || merchant_id === shop) &&
      (!end_at || end_at > now()) &&
      records.activities.find(red_id)?.scene?.includes(OrderType.inStore),
  )
  return records.memberships.rows
    .filter(({ merchant_id, user_id }) => merchant_id === shop && records.members.find(user_id)?.code)
    .map(({ user_id, balance }) => ({ id: user_id, balance, held: packets.filter(({ uid }) => uid === user_id) }))
    .filter(({ balance, held }) => balance > 0 || held.length)
    .map(({ id, balance, held }) => {
      const { code, user_name } = records.members.get(id)
      const packetCodes = held.map((one) => ({ title: `${one.title} ￥${one.money}`, code: `red_log_id=${one.id}` }))
      return { id, name: user_name, balance, codes: [{ title: '会员码', code }, ...packetCodes] }
    })
}

/** What the people around a shop see: its menu, how their orders stand, and the codes for its till. */
export function newsFor(records: Records, query: URLSearchParams) {
  const shop = number(query.get('shop')) || 1
  const merchant = records.merchants.get(shop)
  const types = number(query.get('types')) || OrderType.takeout
  return {
    shops: records.merchants.rows
      .filter(({ status, ban_status }) => status === MerchantStatus.normal && ban_status === BanStatus.onShelf)
      .map(({ id, title, open_status }) => ({
        id,
        title: open_status === OpenStatus.closed ? `${title}（暂停营业）` : title,
      })),
    areas: records.areas.rows.map(({ id, title }) => ({ id, title })),
    menu: menuOf(records, shop)
      .map(atSpecialPrices(records, types))
      .map((goods) => {
        const { price, original_price, portions }: Pick<StoredGoods, 'price'> & GoodsOffer =
          goods.sku_list?.[0] ?? goods
        return { title: goods.title, price: number(price), usual: number(original_price), portions }
      }),
    reductions: fullReductionsOf(records, merchant, types),
    orders: query
      .getAll('order')
      .flatMap((wanted) => records.orders.rows.find(({ order_number }) => order_number === wanted) ?? [])
      .map((order) => showOrder(records, order)),
    members: membersOf(records, shop),
  }
}
