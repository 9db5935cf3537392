import { OrderStatus } from '@/api/codes/order'
import type { OrderIdentity } from '../detail/useOrderDetail'
import { finishOrder } from '../shared/orderSteps'
import { readOrderCode, useScanner } from '@/devices/scanner'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { answerOrNotice } from '@/core/request'
import { store } from '@/store'

interface Options {
  /** The order whose detail is open. */
  curOrder: () => OrderIdentity | undefined
  /** Opens the detail, or closes it. */
  show: (order?: OrderIdentity) => void
  changed: () => void
}

/** A scanned order is reported ready, where that is wanted, and opened: there it can be handed over. */
export function useBoardScan({ curOrder, show, changed }: Options) {
  /** The order that is being reported. */
  let reported: OrderIdentity | undefined

  useScanner((scanned) => {
    const { order_number: orderNumber, code: pickUpCode } = readOrderCode(scanned) ?? { order_number: null }
    if (orderNumber === null) return
    const isSame = (order: OrderIdentity | undefined) =>
      !!order && order.orderNumber === orderNumber && order.pickUpCode === pickUpCode
    if (isSame(curOrder()) || isSame(reported)) return
    show()
    if (!orderNumber && !pickUpCode) return notifyWarning('未能识别到二维码，请重试')
    void reportAndShow({ orderNumber, pickUpCode, scan: true })
  })

  async function reportAndShow(order: OrderIdentity) {
    reported = order
    if (store.state.config.scanMealOut) await report(order)
    // Another order may have been scanned during the report.
    if (reported !== order) return
    reported = undefined
    show(order)
  }
  async function report({ orderNumber, pickUpCode }: OrderIdentity) {
    const order = { status: OrderStatus.inDelivery, order_number: orderNumber, pick_up_code: pickUpCode }
    if (!(await answerOrNotice(finishOrder(order)))) return
    notifySuccess('出餐成功')
    changed()
  }
}
