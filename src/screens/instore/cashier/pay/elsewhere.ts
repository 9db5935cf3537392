import { notifyWarning } from '@/core/notice'
import { LostAnswer, RequestError } from '@/core/request'
import { pickNumber } from '@/screens/orders/shared/trip'
import type { OrderState } from '../order/useOrder'
import type { Session } from '../session'
import type { PaymentState } from './usePayment'

/** Thrown where the cashier has closed the dialog before anything was sent. */
export const givenUp = new RequestError('closed')

/** Names a bill to whoever has gone on to another table. */
export function useElsewhere({ isOpen }: Session, order: OrderState, payment: PaymentState) {
  const { served } = order

  /** What was taken, and where. */
  function placeIfLeft() {
    if (isOpen()) return undefined
    if (payment.isFaceToFace.value) return '当面付'
    return order.tableInfo.value?.title ?? `柜台订单 ${served.order ? pickNumber(served.order) : ''}`
  }

  function tellFailure(error: unknown, what: string): never {
    const result = error instanceof LostAnswer ? '结果未知' : '未完成'
    if (!isOpen() && error !== givenUp)
      notifyWarning(`${what}${result}，请核对${what === '收款' ? '是否到账' : ''}`, placeIfLeft())
    throw error
  }

  return { placeIfLeft, tellFailure }
}
