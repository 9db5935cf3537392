import type { CashierPayment, DiningTable } from '@/api/StoreApi'
import { number, Table, yuan } from '../../kit'
import type { Records } from '../../platform'
import { type OrderRow } from '../orders/orderRecords'

export type TableRow = Omit<DiningTable, 'area_type' | 'type' | 'order' | 'order_num'>
declare module '../../platform' {
  interface Records {
    /** What a customer owes for one placing of an order; `paid` in Unix seconds. */
    cashierPayments: Table<{ id: number; pay_number: string; order_id: number; amount: number; paid: number }>
  }
}

export const idle = { table_status: 1, order_status: 0, people_num: 0, order_id: 0, member_id: 0 }
export const clear = (table: TableRow) => Object.assign(table, idle)

export const paymentsOf = (records: Records, order: OrderRow) =>
  records.cashierPayments.rows.filter((one) => one.order_id === order.id)
/** What is left to pay, what was paid, and the whole. */
export function owing(records: Records, order: OrderRow): CashierPayment {
  const payments = paymentsOf(records, order)
  const paid = yuan(payments.reduce((sum, one) => sum + (one.paid ? one.amount : 0), 0))
  const open = payments.filter((one) => !one.paid)
  const amount = payments.length
    ? yuan(open.reduce((sum, one) => sum + one.amount, 0))
    : order.transaction_id
      ? 0
      : number(order.pay_price)
  return {
    pay_number: open.at(-1)?.pay_number ?? payments.at(-1)?.pay_number ?? `P${order.order_number}`,
    order_number: order.order_number,
    amount,
    have_paid: payments.length ? paid : yuan(number(order.pay_price) - amount),
    count_price: yuan(number(amount) + paid),
    time: order.order_time,
  }
}

export const bill = (records: Records, order: OrderRow, amount: number) => {
  const { id } = records.cashierPayments.add({ pay_number: '', order_id: order.id, amount: yuan(amount), paid: 0 })
  records.cashierPayments.get(id).pay_number = `P${order.order_number}${String(id).padStart(4, '0')}`
  return id
}

/** Tables remember the order that stands on them. */
export function seat(records: Records, order: OrderRow, tableId: number) {
  const table = records.diningTables.find(tableId)
  if (!table) return
  Object.assign(table, { table_status: 3, order_status: 1, order_id: order.id })
  const { id, title } = table
  order.table = {
    id,
    title,
    area_type: records.tableAreas.find(table.area_type_id),
    type: records.tableTypes.find(table.type_id),
  }
}
