import { createOrder, type CashierOrder } from '@/api/StoreApi'
import { OrderType } from '@/api/codes/order'
import { notifySuccess } from '@/core/notice'
import { createRepeatGuard } from '@/core/repeatGuard'
import { refuseAnswer, RequestError } from '@/core/request'
import type { OrderState } from '../order/useOrder'
import type { ComboUse } from './combos'

/** The `types` of a set-meal lookup or request. */
export const lookupKind = { usual: 0, douyin: 1 }

const { sendOnce } = createRepeatGuard('验券')

type Coupons = Omit<Partial<CashierOrder>, 'set_meal_list'> & { set_meal_list?: ComboUse[] }

/**
 * What names the coupons, also when they were looked up again: the uses that are left may have changed by then. A set meal
 * that is sold here is named by who buys it: others want the same one.
 */
const keysOf = ({ set_meal_number, set_meal_id, set_meal_list = [] }: Coupons, buyer: string) =>
  [
    set_meal_number,
    set_meal_id && `${set_meal_id} ${buyer}`,
    ...set_meal_list.map((use) => use.set_meal_number),
  ].filter((key) => !!key) as string[]

/** Writes coupons or a set meal into the order, or begins an order with them. */
export async function verify(order: OrderState, coupons: Coupons) {
  if (!(await order.isStillSeated())) throw new RequestError('nobody to serve')
  if (!order.isRead.value) throw refuseAnswer('订单尚未加载，请稍后再试')
  const { merchant_id, table_id } = order.whereabouts()
  // A times card would lose another use.
  const keys = keysOf(coupons, order.servedGuest())
  const answer = await sendOnce(keys, () =>
    createOrder({
      merchant_id,
      type: OrderType.inStore,
      types: lookupKind.usual,
      order_id: order.joined.value?.id,
      table_id: table_id || undefined,
      remark: order.remarkToSend(),
      ...coupons,
    }),
  )
  order.serveOrder(answer)
  // The table too, which may have had no order.
  await order.load()
  notifySuccess('验券成功')
}
