/*
 * Supplies the made-up order that stands in for a real one when templates are previewed or tested.
 * One constant holds all values, and `sampleOrderFor` lays a scene's order type and delivery
 * method over it. The amounts agree with each other and should be changed together: goods 10 +
 * 8.54 = 18.54, with box 1, packaging 1 and delivery 5 that makes 25.54, and less the discount of
 * 5 it leaves 20.54 to pay. The copy is shallow, so goods, merchant and the other nested values
 * are shared between the orders returned and must not be modified.
 */
import type { Order } from '@/api/OrderApi'
import { ClientChannel } from '@/api/codes/channel'
import { PayType } from '@/api/codes/money'
import { DeliveryMethod, DeliveryStatus, OrderStatus, OrderType, RefundStatus } from '@/api/codes/order'
import { Flag } from '@/api/codes/flag'
import type { PrintScene } from '@/devices/printing/kinds'

/**
 * The fixed offset makes the result the same in any time zone, and the division turns milliseconds
 * into seconds. '2021-06-18T19:28:05' is 11:28:05 UTC and gives 1624015685. The time must come
 * without an offset of its own, or the parse yields NaN.
 */
const seconds = (time: string) => Date.parse(`${time}+08:00`) / 1000
const noActivity = { attach: '', is_activity: false, activity_types: 0, activity_discount: 0 }
/**
 * The merchant uses this in two shapes: as a JSON string in `work_at`, and as the array itself in
 * `work_time` and `delivery_work_at`, which therefore point to the same object.
 */
const openAllDay = [{ start: '00:00', end: '23:59' }]

/** The order on which previews are rendered. It has what cloud printers' templates read too. */
const printSampleOrder = {
  id: 1208,
  uid: 128,
  area_id: 1,
  address_id: 16,
  status: OrderStatus.inDelivery,
  types: OrderType.takeout,
  delivery_method: DeliveryMethod.platform,
  source: 1,
  channel: ClientChannel.h5,
  pay_types: PayType.balance,
  refund_status: RefundStatus.none,
  refund_reason: '点错了，想重新下单',
  delivery_status: DeliveryStatus.toAccept,
  is_scheduled: Flag.off,
  is_free_delivery: 1,
  is_takeout: 0,

  order_number: '2021061819280512080001',
  merchant_number: 1,
  type_number: 'W001',
  platform_number: 2,
  pay_number: 'A101',
  pick_up_code: '171208',
  print_num: 37,
  transaction_id: '4200001208202106180000000001',

  goods_num: 5,
  goods: [
    {
      id: 1,
      goods_id: 101,
      thumb: 'https://images.example.com/goods/101.jpg',
      title: '鲜肉小笼包',
      standard: '',
      goods_count: 4,
      price: 2.5,
      original_price: 2.5,
      purchase_price: 1.5,
      total_price: 10,
      ...noActivity,
    },
    {
      id: 2,
      goods_id: 102,
      thumb: 'https://images.example.com/goods/102.jpg',
      title: '皮蛋瘦肉粥',
      standard: '大份',
      goods_count: 1,
      price: 8.54,
      original_price: 8.54,
      purchase_price: 5,
      total_price: 8.54,
      ...noActivity,
    },
  ],

  pay_price: 20.54,
  order_price: 25.54,
  goods_price: 18.54,
  box_price: 1,
  delivery_price: 5,
  delivery_pay_price: 5,
  package_price: 1,
  full_reduction_price: 2,
  new_user_price: 1,
  new_user_platform_price: 0,
  platform_package_price: 0,
  discounted_price: 5,
  purchase_price: 11,
  attach_merchant_fee: 0,
  attach_delivery_fee: 2,
  delivery_attach_list: [{ title: '夜间加价', fee: 2 }],
  full_send_value: { full_type: 4, desc: '赠送 可乐一瓶' },

  remark: '给我带瓶水',
  table: { title: '001', type: { title: 'A' }, area_type: { title: '大桌' } },
  floor: 6,
  tableware_num: 1,

  order_time: seconds('2021-06-18T19:28:05'),
  pay_at: seconds('2021-06-18T19:28:16'),
  prepare_time: seconds('2021-06-18T19:43:00'),
  dining_out_at: seconds('2021-06-18T19:45:00'),
  scheduled_time: seconds('2021-06-18T20:10:00'),
  pick_up_time: seconds('2021-06-19T12:00:00'),

  address: '演示小区 3栋608室',
  mobile: '13800001208',
  pick_up_mobile: '13800001208',
  axn_mobile: '13800001208_1208',
  name: '王小明',
  gender: 1,
  lng: 120.1612,
  lat: 30.2798,
  distance: 1200,
  delivery_distance: 1450,
  duration: 900,
  delivery_predict: 30,
  m_lng: 120.1551,
  m_lat: 30.2741,
  deliverer_id: 0,
  deliverer_name: '',
  deliverer_mobile: '',
  deliverer_thumb: '',
  deliverer_gender: 0,

  merchant: {
    id: 1,
    title: '演示店铺',
    thumb: 'assets/ui/shop.png',
    mobile: '13900001208',
    address: '演示路128号',
    province: '浙江省',
    city: '杭州市',
    district: '西湖区',
    lng: 120.1551,
    lat: 30.2741,
    work_at: JSON.stringify(openAllDay),
    work_time: openAllDay,
    delivery_work_at: openAllDay,
    score: 4.8,
    sales: 1208,
    is_delivery: 1,
    is_pick_up: 1,
    tag: { title: '品牌', color: '#fff', background: '#fead00' },
    seller_said: '商品很齐全，方便的！',
  },
  member: {
    id: 128,
    user_name: '爱吃的小明',
    avatar: 'avatar/128.png',
    gender: 1,
    real_name: '',
    mobile: '13800001208',
  },
  item: {
    platform_red_title: '超值红包',
    platform_red_price: 1,
    merchant_red_title: '商户红包',
    merchant_red_price: 1,
    platform_agent_price: 0.5,
    delivery_rake_price: 0.5,
    box_rake_price: 0.1,
    goods_rake_price: 3.59,
    balance: 11.35,
    platform_rake_price: 4.19,
    platform_price: 4.19,
    goods_original_price: 18.54,
  },

  merchant_count_number: 1,
  platform_count_number: 0,
  is_new_user: Flag.off,
  is_new_platform: Flag.off,
  is_new_today: Flag.off,
  is_split_success: Flag.off,
  is_delivery_abnormal: 0,
  abnormal_reason: 0,
  abnormal_status: 0,
}

/**
 * Scenes that are not listed, such as order, keep the takeout type and platform delivery of the
 * sample.
 */
const typesWithoutDelivery: Partial<Record<PrintScene, number>> = {
  pickup: OrderType.pickup,
  store: OrderType.inStore,
  goods: 100,
  queue: OrderType.queue,
  fpay: OrderType.facePay,
}

/** The sample as an order of this scene. */
export function sampleOrderFor(scene: PrintScene): Order {
  // Undefined for a scene without an entry; spreading it below then adds nothing. An entry must
  // not be 0, which would be skipped in the same way.
  const types = typesWithoutDelivery[scene]
  // Just these two values change, so a pickup order still has its address, table and scheduled
  // time, and fields of other scenes find a value as well. The cast through unknown switches off
  // the comparison with Order: when that type changes, the compiler will not point out what the
  // sample lacks.
  return { ...printSampleOrder, ...(types && { types, delivery_method: DeliveryMethod.pickup }) } as unknown as Order
}
