import { computed, ref, shallowRef } from 'vue'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { store } from '@/store'
import type { AwaitOrder } from '@/store/merchant'
import type { OrderState } from '../order/useOrder'
import type { Session } from '../session'
import { cartTotal, countByGoods, newKey, type CartLine } from './cartLines'

const heldOrders = () => store.state.merchant.awaitOrderList
const storeHeld = (orders: AwaitOrder[]) => void store.dispatch('merchant/setAwaitOrderList', orders)
export const deleteOrder = (id: AwaitOrder['await_id']) =>
  storeHeld(heldOrders().filter(({ await_id }) => await_id !== id))

/** The cart. A held order always mirrors it, so it survives leaving the screen and a restart. */
export function useCart({ merchantId, dialogs, isOpen, publish }: Session, order: OrderState) {
  const newGoodsList = shallowRef<CartLine[]>([])
  const awaitId = ref<AwaitOrder['await_id']>(newKey())
  const curPrice = computed(() => cartTotal(newGoodsList.value))
  const newGoodsCountMap = computed(() => countByGoods(newGoodsList.value, ({ id }) => id))

  function handleSetAwaitOrderList() {
    const entry: AwaitOrder = {
      await_id: awaitId.value,
      table_id: order.tableId.value,
      order_id: order.orderInfo.value?.id ?? 0,
      goods_list: newGoodsList.value,
      created_at: Math.floor(Date.now() / 1000),
      total_price: curPrice.value,
    }
    const held = heldOrders()
    const place = held.findIndex(({ await_id }) => await_id === entry.await_id)
    storeHeld(place < 0 ? [entry, ...held] : held.map((other, index) => (index === place ? entry : other)))
  }

  function setLines(lines: CartLine[]) {
    // An answer that comes after a change of shop must not write into that shop's held orders.
    if (store.state.merchant.merchantId !== merchantId) return
    newGoodsList.value = lines
    if (lines.length) handleSetAwaitOrderList()
    else deleteOrder(awaitId.value)
    publish({ newGoodsList: lines })
    if (isOpen()) void store.$serial?.sendToDisplay(curPrice.value)
  }

  const remove = (line: CartLine) => setLines(newGoodsList.value.filter(({ cart_key }) => cart_key !== line.cart_key))

  function handleGoodsNumChange(line: CartLine, goods_count: number | undefined) {
    if (!goods_count) return remove(line)
    setLines(newGoodsList.value.map((one) => (one.cart_key === line.cart_key ? { ...one, goods_count } : one)))
  }

  function handleClearUnOrderGoodsList() {
    setLines([])
    notifySuccess('清空成功')
  }

  function addToAwait() {
    if (!newGoodsList.value.length) return notifyWarning('当前未选择商品')
    handleSetAwaitOrderList()
    notifySuccess('挂单成功')
    // The id changes first, or the emptied cart would take its held order along.
    awaitId.value = newKey()
    setLines([])
  }

  /** What was in the cart stays held. */
  function takeBack({ await_id, goods_list }: AwaitOrder) {
    awaitId.value = await_id
    setLines(((goods_list ?? []) as CartLine[]).map((line) => ({ ...line, cart_key: line.cart_key || newKey() })))
    dialogs.showAwaitOrderList = false
  }

  return {
    newGoodsList,
    newGoodsCountMap,
    awaitId,
    curPrice,
    setLines,
    handleGoodsNumChange,
    handleClearUnOrderGoodsList,
    addToAwait,
    takeBack,
  }
}
export type CartState = ReturnType<typeof useCart>
