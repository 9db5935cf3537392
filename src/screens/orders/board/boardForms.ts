/*
 * Holds the fixed tables behind the order board: its tabs, its status words and the colours of the
 * delivery methods. `useBoard` looks a tab up by name, lays it over `noTab` and copies the result
 * into the list query, so a tab is nothing but a set of filters with a title. `orderStatus` turns
 * an order's codes into words and the next step; its first matching entry wins, so narrow entries
 * must stand before general ones with the same status. Words in braces there, like those in the
 * tab titles, are filled in per shop.
 */
import type { OrderFilter, OrderSurvey } from '@/api/OrderApi'
import { DeliveryMethod, DeliveryStatus, OrderStatus, OrderType } from '@/api/codes/order'
import type { CardStatusView } from '../cards/cardStatus'
import { stateReader, type orderWords } from '../shared/status'
import type { CodeTable } from '@/core/codeTable'

/** Operators work the orders of many shops, a shop its own. */
export type BoardForm = 'platform' | 'merchant'

/**
 * The filters that belong to a tab. `openTab` in `useBoard` lists these fields by hand, so a new
 * one has to be added there and in `noTab` as well. Keyword and period are not among them and come
 * from the search choice instead.
 */
export type TabFields = Pick<
  OrderFilter,
  'status' | 'delivery_method' | 'delivery_status' | 'order_type' | 'is_scheduled' | 'sort'
>
export interface BoardTab extends TabFields {
  /**
   * The key by which `openTab` finds the tab. `useBoard` starts on 'new' and resets an outdated
   * search when that one is clicked, so renaming it means changing both places.
   */
  name: string
  /**
   * A function, because shops may have their own words for serving, delivering and picking up.
   */
  title: (words: ReturnType<typeof orderWords>) => string
  /** What the survey of orders calls the orders of this tab. */
  counted?: keyof OrderSurvey
}

/** Whatever is being worked on stands in the order in which it is due; new orders come first. */
const sort = 'scheduled_time'
/**
 * Kept apart from the other tabs because `useBoard` puts it in front of them only when
 * `showPendingPayment` is set.
 */
export const pendingPayment: BoardTab = { name: 'pay', title: () => '待支付', status: [OrderStatus.toPay] }
/**
 * Tabs may overlap: a scheduled order in preparation matches both 'prepare' and 'scheduled', so
 * the tabs don't divide the orders among them.
 */
export const tabNameOptions: BoardTab[] = [
  { name: 'new', title: () => '待接单', status: [OrderStatus.toAccept], counted: 'wait_accept' },
  {
    name: 'prepare',
    title: ({ dining }) => `待${dining}`,
    status: [OrderStatus.preparing],
    sort,
    counted: 'wait_meal_out',
  },
  {
    name: 'wait',
    // An order whose delivery failed waits here too, although its card reads 配送取消.
    title: ({ delivery }) => `待${delivery}`,
    status: [OrderStatus.inDelivery],
    delivery_status: [
      DeliveryStatus.none,
      DeliveryStatus.toAccept,
      DeliveryStatus.failed,
      DeliveryStatus.toAcceptByCarrier,
    ],
    sort,
  },
  {
    name: 'way',
    // The order status is the same as in the 'wait' tab. Only the delivery codes part the two, and
    // they have none in common.
    title: ({ delivery }) => `${delivery}中`,
    status: [OrderStatus.inDelivery],
    delivery_status: [DeliveryStatus.toCollect, DeliveryStatus.atShop, DeliveryStatus.onTheWay],
    sort,
  },
  {
    name: 'pick',
    // The method is needed here: with the same order status, an order that was brought to the
    // customer reads 已送达 and has nothing left to pick up.
    title: ({ pick }) => `待${pick}`,
    status: [OrderStatus.delivered],
    delivery_method: [DeliveryMethod.pickup],
    delivery_status: [DeliveryStatus.none, DeliveryStatus.toAccept],
    sort,
  },
  {
    name: 'scheduled',
    // Cuts across three order statuses, so an order leaves this tab once it is past delivery.
    title: () => '预订单',
    status: [OrderStatus.toAccept, OrderStatus.preparing, OrderStatus.inDelivery],
    is_scheduled: 1,
    sort,
  },
  { name: 'all', title: () => '全部' },
]
/**
 * Gives every tab filter its empty value. Going from 'scheduled' to 'all' turns `is_scheduled`
 * from 1 to null, `sort` to null and `status` to undefined, so nothing of the former tab narrows
 * the list.
 */
export const noTab: TabFields = {
  status: undefined,
  delivery_method: undefined,
  delivery_status: undefined,
  order_type: null,
  is_scheduled: null,
  sort: null,
}

/** The board's words and the next step. What else may be done is told by `offersOf`. */
export const orderStatus = stateReader<CardStatusView>({ status: '', option: '', param: '' }, [
  [{ status: OrderStatus.toPay }, { status: '待支付' }],
  [{ status: OrderStatus.toAccept }, { status: '待接单', option: '确认接单', param: OrderStatus.preparing }],
  [{ status: OrderStatus.preparing }, { status: '待{dining}', option: '{dining}', param: OrderStatus.inDelivery }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.none, DeliveryStatus.toAccept] },
    { status: '待{delivery}' },
  ],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.toCollect, DeliveryStatus.atShop] },
    { status: '待{deliverer}{pick}' },
  ],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.onTheWay }, { status: '{delivery}中' }],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.failed, DeliveryStatus.cancelled] },
    { status: '配送取消' },
  ],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.toAcceptByCarrier }, { status: '第三方配送待接单' }],
  [{ status: OrderStatus.inDelivery, delivery: DeliveryStatus.arrived, method: DeliveryMethod.pickup }, {}],
  [
    { status: OrderStatus.inDelivery, delivery: [DeliveryStatus.arrived, DeliveryStatus.completed] },
    { status: '已送达' },
  ],
  [{ status: OrderStatus.delivered, types: OrderType.combo }, { status: '待使用' }],
  [{ status: OrderStatus.delivered, method: DeliveryMethod.pickup }, { status: '待{pick}' }],
  [{ status: OrderStatus.delivered }, { status: '已送达' }],
  [{ status: [OrderStatus.completed, OrderStatus.closed] }, { status: '已完成' }],
  [{ status: OrderStatus.cancelledByCustomer }, { status: '用户已取消' }],
  [{ status: OrderStatus.cancelledByShop, delivery: DeliveryStatus.neverSent }, { status: '超时未发单取消' }],
  [{ status: OrderStatus.cancelledByShop }, { status: '商家已取消' }],
  [{ status: OrderStatus.paymentTimedOut }, { status: '支付超时取消' }],
  [{ status: OrderStatus.completedUnsent }, { status: '未发单已完成' }],
])

/** Shops tell from afar, by colour, who delivers. */
export const deliveryMethods: CodeTable = {
  [DeliveryMethod.platform]: { title: '平台配送', color: '#40c9c5' },
  [DeliveryMethod.shop]: { title: '店内配送', color: '#5ab1ef' },
  [DeliveryMethod.pickup]: { title: '到店自取', color: '#024580' },
  [DeliveryMethod.aggregated]: { title: '聚合配送', color: '#aa7f00' },
}
