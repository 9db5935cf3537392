import { reactive, shallowReactive } from 'vue'
import { useRoute } from 'vue-router'
import { newKey, type CartLine } from './cart/cartLines'
import { blankReceiverForm, type ReceiverForm } from './order/receiver'

/** What the customer at the counter wants and no order holds yet. It is held, dropped, moved and taken back as a whole. */
export interface Customer {
  /** Names the held order that mirrors it. */
  await_id: number | string
  /** The held order that this cart was, in whatever window. */
  taken_from?: number | string
  /** The newest first. */
  lines: CartLine[]
  remark: string
  receiver: ReceiverForm
}

export const customerOf = (given: Partial<Customer> = {}): Customer => ({
  await_id: newKey(),
  taken_from: undefined,
  lines: [],
  remark: '',
  ...given,
  receiver: reactive(given.receiver ?? blankReceiverForm()),
})

/** On the way to the cashier of another table. */
let moving: { customer: Customer; tableId: number } | undefined

export function useCustomer() {
  const tableId = Number(useRoute().params.tableId)
  const arrived = moving?.tableId === tableId ? moving.customer : undefined
  moving = undefined
  return shallowReactive(arrived ?? customerOf())
}

/** The cashier of that table, which opens next, goes on with this customer. */
export function takeAlong(customer: Customer, tableId: number) {
  moving = { customer: { ...customer }, tableId }
}
