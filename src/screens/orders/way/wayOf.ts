import type { DeliveryOrder } from '@/api/DeliveryApi'
import type { Order } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { DeliveryStatus, OrderStatus } from '@/api/codes/order'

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

/** A delivery order doesn't tell its order's state, which follows from its own: arrived, completed or cancelled. */
const orderStatusByTrip: Record<number, number> = {
  [DeliveryStatus.arrived]: OrderStatus.delivered,
  [DeliveryStatus.arrivedByCarrier]: OrderStatus.delivered,
  [DeliveryStatus.completed]: OrderStatus.completed,
  [DeliveryStatus.cancelled]: OrderStatus.cancelledByShop,
  [DeliveryStatus.neverSent]: OrderStatus.cancelledByShop,
}

/** The same of a delivery order, whose ends may be transfer stations. */
export const wayOfTrip = ({ merchant, start, end, receive, deliverer, ...trip }: DeliveryOrder) => ({
  orderNumber: trip.order_number,
  orderStatus: orderStatusByTrip[trip.status] ?? OrderStatus.inDelivery,
  deliveryStatus: trip.status,
  scheduledTime: trip.scheduled_time,
  arriveAt: trip.arrive_at,
  start: {
    thumb: merchant?.thumb,
    name: start?.title,
    mobile: start?.mobile,
    location: [start?.loc?.lng, start?.loc?.lat],
    hub: start?.is_hub === Flag.on,
  },
  end: {
    name: end?.is_hub === Flag.on ? end.title : receive?.username,
    mobile: receive?.mobile,
    location: [end?.loc?.lng, end?.loc?.lat],
    hub: end?.is_hub === Flag.on,
  },
  deliverer: {
    id: deliverer?.id,
    name: deliverer?.names ?? trip.operator_name,
    avatar: deliverer?.avatar,
    mobile: deliverer?.mobile ?? trip.operator_phone,
  },
})
