import type { DiningTable } from '@/api/StoreApi'
import { TableOrderStatus, TableState } from '@/api/codes/merchant'

/** A table with "结算后清台" ticked, after a payment. */
export interface PaidTable {
  /** As just read. */
  table?: DiningTable
  isShared: boolean
  /** The order that was paid. */
  orderId?: number
  /** Cash was taken at another till, whose clerk decides. */
  isCashElsewhere?: boolean
  /** What speaks for others who sit there. */
  reasonToStay?: string
  /** Something else came into the cart since the payment. */
  ordersMore?: boolean
}

/**
 * - kept: the guests stay, or somebody else does. The clerk reads why, unless he knows it.
 * - to clear: nothing holds it.
 * - cleared: with the payment. Others may sit there by now.
 */
export type PaidTableState = { is: 'kept'; because?: string } | { is: 'to clear' | 'cleared' }

export function paidTableState(paid: PaidTable): PaidTableState {
  const { table, isShared, orderId, isCashElsewhere, reasonToStay, ordersMore } = paid
  // A shared table needn't name any of its orders.
  const isSeated = isShared ? table?.table_status === TableState.inUse : !!table?.order_id && table.order_id === orderId
  if (isSeated && isCashElsewhere) return { is: 'kept' }
  // It may have been one guest's part, or they have ordered more since.
  const isOwing = isSeated && !isShared && table?.order_status === TableOrderStatus.ordered
  const because = isOwing ? '该桌台还有未支付的商品' : reasonToStay
  if (because) return { is: 'kept', because }
  if (isSeated && ordersMore) return { is: 'kept' }
  return { is: isSeated ? 'to clear' : 'cleared' }
}
