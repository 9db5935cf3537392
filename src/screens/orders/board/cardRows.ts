import type { Order } from '@/api/OrderApi'
import { PresentKind } from '@/api/codes/marketing'
import { OrderType } from '@/api/codes/order'
import { add, decimal, subtract, yuan, type Amount } from '@/core/money'

/** A line of a card's bill. */
export interface CardRow {
  title: string
  value: string
  note?: string
  strong?: boolean
}

const isAtTable = ({ types }: Pick<Order, 'types'>) => types === OrderType.inStore
const isSome = (amount: Amount) => !decimal(amount).eq(0)

/** Above the goods, also while they are folded away. */
export function goodsTitle(order: Order): string {
  const { goods, goods_num, scene_id, scene_info } = order
  if (scene_id) return scene_info?.title || '场景信息'
  if (!goods.length) return ''
  // Bags and later orders are numbered, in either direction.
  const bags = goods[0]!.group_id
    ? `${Math.max(...goods.map(({ group_id = 0 }) => group_id))}${isAtTable(order) ? '次加购' : '个袋子'}, `
    : ''
  return `${bags}${goods_num} 件商品`
}

/** How many eat; nobody chose a number below 0. */
export const dinersAtTable = (count: number) => (count > 0 ? `${count}人` : '未选择人数')
function tableware(order: Order): CardRow[] {
  const { tableware_num } = order
  if (!tableware_num) return []
  const none = isAtTable(order) ? '未选择人数' : '无需餐具'
  return [{ title: isAtTable(order) ? '用餐人数' : '餐具数量', value: tableware_num > -1 ? `x${tableware_num}` : none }]
}

const fee = (title: string, amount: Amount, note?: string): CardRow[] =>
  isSome(amount) ? [{ title, value: `￥${yuan(amount)}`, note }] : []

/** What is paid besides the goods. */
export function otherRows(order: Order): CardRow[] {
  const { scene_id, scene_info, goods_price, scene_fee, box_price, delivery_price, package_price } = order
  const service = scene_id
    ? [
        ...fee(
          scene_info?.goodsLabel || '商品费用',
          goods_price,
          scene_info?.goodsTip || '骑手垫付，完成配送后与骑手线下结算',
        ),
        ...fee(scene_info?.sceneLabel || '服务费', scene_fee),
      ]
    : []
  return [
    ...service,
    ...tableware(order),
    ...fee('餐盒费', box_price),
    ...fee('配送费', delivery_price),
    ...fee('包装费', package_price),
  ]
}

const reduction = (title: string, amount: Amount): CardRow[] =>
  decimal(amount).gt(0) ? [{ title, value: `- ￥${yuan(amount)}` }] : []

/** What the customer saved, whoever bears it: with goods and fees it adds up to what was paid. */
export function discountRows(order: Order): CardRow[] {
  const { item, delivery_price, delivery_pay_price, new_user_price, full_send_value } = order
  // The settlement knows only the shop's share of it.
  const fullReduction = isSome(order.full_reduction_price) ? order.full_reduction_price : item?.full_reduction_activity
  const delivery = subtract(delivery_price, delivery_pay_price ?? delivery_price)
  // Special prices show in the lines of goods.
  const explained = add(fullReduction, new_user_price, delivery, order.goods_activity_price)
  return [
    ...reduction('满减', fullReduction),
    ...reduction('门店新客活动', new_user_price),
    ...reduction('配送费减免', delivery),
    ...reduction('其他优惠', subtract(order.discounted_price, explained)),
    ...reduction('优惠余额抵扣', item?.discount_balance),
    ...(full_send_value?.full_type === PresentKind.described
      ? [{ title: '订单满赠', value: full_send_value.desc ?? '', strong: true }]
      : []),
  ]
}

/** Without what a discount balance paid. */
export const paidByCustomer = ({ pay_price, item }: Order) => yuan(subtract(pay_price, item?.discount_balance))
