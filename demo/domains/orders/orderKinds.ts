/*
 * Seeds a shop with sample orders that need more than plain dishes: service forms, set meals, a
 * shared delivery, a table, pick-up codes and an order from another channel. Merchants, goods,
 * addresses and members are read from the records, so they have to be there first. The inner place
 * function fills in the defaults and hands them to addOrder; the statements after a call then
 * change the returned row in place. Times run from 78 minutes ago down to 71, so later calls give
 * newer orders.
 */
import type { Order, OrderGoodsLine, SceneFormField } from '@/api/OrderApi'
import { ComboUseStatus } from '@/api/codes/combo'
import { Flag } from '@/api/codes/flag'
import { SaleStatus } from '@/api/codes/goods'
import { GoodsActivityKind, levelPriceKinds, PresentKind } from '@/api/codes/marketing'
import { PayType, PromotionFeeStatus } from '@/api/codes/money'
import {
  aggregatedShop,
  ComboType,
  DeliveryMethod,
  DeliveryStatus,
  OrderGoodsStatus,
  OrderStatus,
  OrderType,
} from '@/api/codes/order'
import { now, number } from '../../kit'
import type { Records } from '../../platform'
import { lineOf, sharesOf } from './orderMoney'
import type { OrderRow } from './orderRecords'
import { addDelivery, addOrder, writeLog } from './orderStates'

const shop = 2
const hour = 3600
/**
 * Each prop is the key under which its answer stands in scene_form, and each option value is what
 * gets stored there. Renaming one here needs the same change in the answers below.
 */
const errand: SceneFormField[] = [
  { key: 'form-input', prop: 'what', label: '需要帮忙的事', tipMsg: '尽量写清楚' },
  { key: 'form-calendar', prop: 'day', label: '上门日期', type: 'date' },
  {
    key: 'form-radio',
    prop: 'size',
    label: '物品大小',
    options: [
      { value: 1, label: '手提袋' },
      { value: 2, label: '行李箱', thumb: 'demo/dish-02.webp' },
    ],
  },
  {
    key: 'form-checkbox',
    prop: 'extras',
    label: '附加服务',
    options: [
      { value: 'up', label: '送货上楼' },
      { value: 'call', label: '提前电话' },
      { value: 'box', label: '代为打包' },
    ],
  },
  { key: 'form-upload', prop: 'photos', label: '物品照片' },
]

/** Orders that are more than a list of dishes, one of each kind, all at one shop. */
export function seedOrderKinds(records: Records) {
  const merchant = records.merchants.get(shop)
  // At least four dishes must be on sale: the tuple cast further down hides a shorter list from
  // the type checker, and reading second.price would then throw.
  const menu = records.goods.rows
    .filter((goods) => goods.merchant_id === shop && goods.is_up === SaleStatus.onSale)
    .slice(0, 4)
  // The customer is whoever owns the first address in the shop's area. Without one, the first
  // order placed throws on home.uid.
  const home = records.addresses.rows.find((one) => one.area_id === merchant.area_id)!
  // A function, so that orders don't share line objects. Ids run from 1 to 4 and the counts are 1,
  // 3, 1, 1; the three portions let one be refunded while the line stays partly paid.
  const lines = () => menu.map((goods, index) => lineOf(index + 1, goods, index === 1 ? 3 : 1))

  // What is given stands last in the order and so replaces a default, as with pay_at: 0 below.
  function place(
    types: number,
    delivery_method: number,
    status: number,
    minutes: number,
    given: Partial<OrderRow> = {},
    goods: OrderGoodsLine[] = lines(),
  ) {
    // In seconds: 78 minutes ago is now() - 4680, and the payment follows 20 seconds later.
    const at = now() - minutes * 60
    const { id: uid, mobile } = records.members.get(home.uid)
    const order = addOrder(records, {
      merchant_id: shop,
      uid,
      lines: goods,
      types,
      delivery_method,
      delivery: types === OrderType.takeout ? 5 : 0,
      order_time: at,
      pay_at: at + 20,
      pay_types: PayType.wechat,
      status,
      scheduled_time: types === OrderType.takeout ? now() + hour : 0,
      is_scheduled: Flag.off,
      pay_method: 0,
      transaction_id: `42000${at}${types}`,
      name: home.name,
      mobile: home.mobile,
      address: types === OrderType.takeout ? `${home.city}${home.district}${home.poi_address} ${home.address}` : '',
      lng: home.longitude,
      lat: home.latitude,
      pick_up_mobile: types === OrderType.pickup ? mobile : '',
      pick_up_time: types === OrderType.pickup ? now() + hour : 0,
      ...given,
    })
    // Tests the finished order, not the default, so one placed with pay_at: 0 gets no payment
    // entry.
    if (order.pay_at) writeLog(records, order, '支付成功', { created_at: at + 20 })
    return order
  }

  // A form in place of goods: what was paid is the service. Another one's answers were cut off on their way.
  const service = (scene_form: string) => {
    const order = place(OrderType.takeout, DeliveryMethod.platform, OrderStatus.preparing, 78, {
      scene_id: 7,
      scene_info: { title: '同城跑腿', cover: 'demo/dish-05.webp', component: errand, sceneLabel: '跑腿费' },
      scene_form,
    })
    // The new values are worked out before they are assigned, so scene_fee still gets the old
    // goods_price: 60 becomes a fee of 60 and a goods price of 0.
    Object.assign(order, { scene_fee: order.goods_price, goods_price: 0, goods: [], goods_num: 0 })
  }
  service(
    JSON.stringify({
      what: '从东门驿站取一个包裹送到前台',
      day: now() + 24 * hour,
      size: 2,
      extras: ['up', 'call'],
      photos: ['demo/dish-09.webp', 'demo/dish-12.webp'],
    }),
  )
  // Not valid JSON, so JSON.parse throws on it. Closing the string would lose the sample of
  // answers that can't be read.
  service('{"what":"买一束花')

  const meal = place(OrderType.combo, 0, OrderStatus.delivered, 77)
  // The index keeps the codes of one order apart: order 12 gets 81204471, 81214471 and 81224471.
  // The used one was redeemed 15 minutes ago, after the order was placed.
  const meals = [ComboUseStatus.unused, ComboUseStatus.used, ComboUseStatus.unused].map((status, index) => ({
    id: index + 1,
    title: '双人下午茶套餐',
    thumb: menu[0]!.thumb,
    price: 39,
    code: `8${meal.id}${index}4471`,
    status,
    used_at: status === ComboUseStatus.used ? now() - 900 : 0,
  }))
  // With goods emptied, goods_num has to be kept equal to the number of meals by hand.
  Object.assign(meal, {
    set_meal: {
      set_meal_title: '双人下午茶套餐',
      set_meal_thumb: menu[0]!.thumb,
      end_at: now() + 720 * hour,
      pay_price: meal.pay_price,
    },
    set_meal_list: meals,
    goods: [],
    goods_num: 3,
  })

  // Colleagues share one order, a bag each; a gift, a weighed dish, special prices and a voucher among it.
  const [first, second, third, fourth] = lines() as [OrderGoodsLine, OrderGoodsLine, OrderGoodsLine, OrderGoodsLine]
  // The fourth dish appears three times, so its copies need ids of their own: payments name their
  // lines by id. The copies have a total_price of 0 and add nothing to the goods' sum.
  const shared = place(
    OrderType.takeout,
    DeliveryMethod.platform,
    OrderStatus.inDelivery,
    76,
    {
      delivery_status: DeliveryStatus.toAccept,
      remark: '每个袋子写上名字',
      full_send_value: { full_type: PresentKind.platformCredit, balance: 5, platform_subsidy: 2, agent_subsidy: 1 },
      distribute_status: PromotionFeeStatus.frozen,
    },
    [
      {
        ...first,
        group_id: 1,
        pocket: '小林的袋子',
        pocket_avatar: 'demo/avatar-03.webp',
        activity_types: GoodsActivityKind.specialPrice,
        original_price: number(first.price) + 4,
      },
      { ...second, refund_num: 1, refund_price: second.price, status: OrderGoodsStatus.partlyRefunded },
      {
        ...third,
        group_id: 2,
        pocket: '阿宁的袋子',
        pocket_avatar: 'demo/avatar-08.webp',
        pay_by_weight: Flag.on,
        weight: 350,
        activity_types: levelPriceKinds[0],
        level: '黄金会员',
      },
      fourth,
      { ...fourth, id: 5, price: 0, total_price: 0, is_full: Flag.on },
      {
        ...fourth,
        id: 6,
        title: '10元代金券',
        price: 0,
        total_price: 0,
        types: ComboType.voucher,
        goods_count: 2,
        refund_num: 0,
      },
    ],
  )
  // Has to equal the refund_price on the second line and be set before sharesOf, which takes it
  // off pay_price: 90 paid and 12 refunded leave 78 to share.
  shared.counter = { refunded: number(second.price) }
  // sharesOf only returns the new shares; without this assignment the order would keep those from
  // before the refund.
  Object.assign(shared, sharesOf(shared))
  // Two riders carry it: what doesn't fit one bag goes with the other.
  for (const distance of [2600, 2700]) addDelivery(records, shared, { distance })

  const table = { id: 1, title: 'A03', area_type: { title: '大厅' }, type: { title: '四人桌' } }
  const atTable = place(
    OrderType.inStore,
    DeliveryMethod.pickup,
    OrderStatus.preparing,
    75,
    {
      table,
      tableware_num: 3,
      is_auto_orders: Flag.on,
      full_send_value: { full_type: PresentKind.redPacket, red: { red_activity: { fixed_money: 5 } } },
    },
    [
      { ...first, group_id: 1, pocket: '首次点单' },
      second,
      { ...third, group_id: 2, pocket: '第2次加购', status: OrderGoodsStatus.toPay },
    ],
  )
  // Equals the total of the line still to be paid. paymentsOf takes it off pay_price, so of 80
  // with 15 owed, 65 counts as paid.
  atTable.behind_pay_price = third.total_price

  const codes = place(OrderType.pickup, DeliveryMethod.pickup, OrderStatus.delivered, 74)
  // The lists are joined by commas without spaces, because orderOf splits pick_up_code at the
  // comma: either code finds this order.
  Object.assign(codes, {
    type_number: '#B11,#B12',
    pick_up_code: '260811,260812',
    pick_up_info: '1号柜 3格,2号柜 1格',
    item: { ...codes.item, is_purchase: 4 } satisfies Order['item'],
  })
  place(OrderType.facePay, 0, OrderStatus.delivered, 73, {}, [first])
  // The business statistics have no such kind: paid, it would be missing in their sums.
  place(OrderType.cps, 0, OrderStatus.paymentTimedOut, 72, { pay_at: 0 }, [first])

  const pulled = place(OrderType.takeout, DeliveryMethod.aggregated, OrderStatus.preparing, 71, {
    shop_type: aggregatedShop,
    channel: 118,
    channel_desc: '抖店',
  })
  // Done after placing, as it builds on the number the order was given. A search by number
  // compares the whole string, prefix included.
  pulled.order_number = `Q77${pulled.order_number}`
}
