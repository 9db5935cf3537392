import { h, shallowRef, watch } from 'vue'
import { ElButton } from 'element-plus/es/components/button/index.mjs'
import type { Order } from '@/api/OrderApi'
import { OrderType } from '@/api/codes/order'
import { notifyLasting } from '@/core/notice'
import { store } from '@/store'
import { beginAutomatic, endAutomatic, isUndecided } from '../printing/automation'
import { wouldPrint } from '../printing/ticketPrinters'

/** New orders of the shown shop that got no ticket, though there are printers: they were set up in another shop. */
const missed = shallowRef<Order[]>([])

export function missTicket(order: Order) {
  if (order.types !== OrderType.queue && isUndecided() && wouldPrint(order)) missed.value = [...missed.value, order]
}

const reason = '新订单没有打印，本机的打印机还没有用于本店。'
/** The shown shop, until its people have decided. */
const undecidedShop = () => isUndecided() && store.state.merchant.merchantId
/** Asks them. Whoever closes the notice declines. */
function offer(take: () => void) {
  const shop = undecidedShop()
  const button = h(ElButton, { type: 'primary', link: true, onClick: take }, () => '也用于本店')
  const onClose = () => undecidedShop() === shop && endAutomatic()
  return notifyLasting(reason, { content: h('p', [reason, button]), onClose })
}

export function offerPrinting(printToo: (order: Order) => void) {
  function take() {
    const orders = missed.value
    beginAutomatic()
    orders.forEach(printToo)
  }
  // The offer is over once somebody has decided, here or in another window, or another shop is shown.
  watch(undecidedShop, () => (missed.value = []))
  watch(
    () => missed.value.length > 0,
    (isOffered, _, onCleanup) => isOffered && onCleanup(offer(take) ?? (() => {})),
  )
}
