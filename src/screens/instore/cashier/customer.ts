import { reactive, shallowReactive } from 'vue'
import { newKey, type CartLine } from './cart/cartLines'
import { blankReceiverForm, type ReceiverForm } from './order/receiver'

/** What the customer at the counter wants and no order holds yet. It is held, dropped, moved and taken back as a whole. */
export interface Customer {
  /** Names the held order that mirrors it. */
  await_id: number | string
  /** The newest first. */
  lines: CartLine[]
  remark: string
  receiver: ReceiverForm
}

export const customerOf = (given: Partial<Customer> = {}): Customer => ({
  await_id: newKey(),
  lines: [],
  remark: '',
  ...given,
  receiver: reactive(given.receiver ?? blankReceiverForm()),
})

/** On the way to the cashier of another table. */
let moving: Customer | undefined

export function useCustomer() {
  const customer = shallowReactive(moving ?? customerOf())
  moving = undefined
  return customer
}

/** The next cashier that opens serves this customer. */
export function takeAlong(customer: Customer) {
  moving = { ...customer }
}
