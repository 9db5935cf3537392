import type { Order } from '@/api/OrderApi'

/** What the delivery map needs of an order. */
export const wayOf = ({ merchant, member, ...order }: Order) => ({
  orderNumber: order.order_number,
  orderStatus: order.status,
  deliveryStatus: order.delivery_status,
  scheduledTime: order.scheduled_time,
  arriveAt: order.arrive_at,
  start: {
    thumb: merchant?.thumb,
    name: merchant?.title,
    mobile: merchant?.mobile,
    location: [merchant?.lng, merchant?.lat],
  },
  end: { avatar: member?.avatar, name: order.name, mobile: order.mobile, location: [order.lng, order.lat] },
  deliverer: {
    id: order.deliverer_id,
    name: order.deliverer_name,
    avatar: order.deliverer_thumb,
    mobile: order.deliverer_mobile,
  },
})
