/*
 * Builds the page routes by which a customer pays at a shop or orders from it.
 */
import type { CashierPayment } from '@/api/StoreApi'
import { polyRoute } from '@/core/pageLink'

/** The payment in progress; without one, the shop's page for paying this amount. */
export function payRoute(merchantId: number, payment: Partial<CashierPayment>, payPrice: number) {
  const { order_number = '', pay_number, amount = '', time = '' } = payment
  // Only pay_number decides. With it payPrice is ignored; without it an order_number in the
  // payment is dropped, and the page gets just the shop and the amount.
  const query = pay_number
    ? `mode=fpay&order_number=${order_number}&pay_number=${pay_number}&amount=${amount}&time=${time}`
    : `merchant_id=${merchantId}&amount=${payPrice}`
  return polyRoute(`/pages/scene/fpay?${query}`, merchantId)
}

export const orderingRoute = (merchantId: number) =>
  polyRoute(`/pages/merchant/goodsList?merchant_id=${merchantId}&share=true&mode=-4`, merchantId)
