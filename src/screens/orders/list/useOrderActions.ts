import { completeOrder, pickUpOrder } from '@/api/OrderApi'
import { DeliveryStatus, OrderStatus } from '@/api/codes/order'
import { isActingOn, useAction } from '@/core/action'
import { ignoreEarlyClicks } from '@/core/clickGuard'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { RequestError } from '@/core/request'
import { printAndAccept, printedText } from '@/devices/printing'
import { printerTypes } from '@/devices/printing/PrintEngine'
import { orderMoved } from '@/store/orderNews'
import { takeStep } from '../shared/orderSteps'
import { orderRecord, type ListedOrder } from '../shared/record'
import { orderWords } from '../shared/status'
import type { OrderListState } from './useOrderList'

/** What can be done to an order from its card: one thing at a time for each, while others go on. */
export function useOrderActions({ change, changed }: Pick<OrderListState, 'change'> & { changed: () => unknown }) {
  /** The card shows the change at once, then what the back end made of it. */
  const { act } = useAction(
    async (
      order: ListedOrder,
      send: () => Promise<unknown>,
      done: string | (() => string),
      step: Partial<ListedOrder> = {},
    ) => {
      await send()
      // The next step comes up where this one was pressed. Who presses there at once means the next order.
      ignoreEarlyClicks()
      change(order, step.status ? { ...step, movedAt: performance.now() } : step)
      void changed()
      notifySuccess(typeof done === 'string' ? done : done())
    },
    undefined,
    (order) => orderRecord(order),
  )
  const isBusy = (order: ListedOrder) => isActingOn(orderRecord(order))

  async function step(order: ListedOrder, status: number) {
    const done = status === OrderStatus.toAccept ? '操作成功' : '修改成功'
    if (!(await act(order, () => takeStep(order, status), done, { status }))) return
    orderMoved(order.id, status)
  }

  const pickUp = (order: ListedOrder) =>
    act(order, () => pickUpOrder({ order_id: order.id }), `已${orderWords(order.merchant).pick}`, {
      status: OrderStatus.completed,
    })

  const arrive = (order: ListedOrder) => {
    const { order_number, transaction_id } = order
    return act(order, () => completeOrder({ order_number, transaction_id }), '修改成功', {
      status: OrderStatus.delivered,
      delivery_status: DeliveryStatus.arrived,
    })
  }

  async function print(order: ListedOrder, printerType = printerTypes.all) {
    let isAccepted = false
    const send = async () => (isAccepted = await printTicket(order, printerType))
    await act(order, send, () => printedText(isAccepted))
  }

  return { isBusy, act, step, pickUp, arrive, print }
}

async function printTicket(order: ListedOrder, printerType: number) {
  try {
    return await printAndAccept({ order, printerType })
  } catch (reason) {
    // What the back end refused has been told; the engine's own reasons have not.
    if (reason instanceof RequestError) throw reason
    notifyWarning(reason instanceof Error ? reason.message : String(reason))
    throw new RequestError('not printed', undefined, { cause: reason })
  }
}
