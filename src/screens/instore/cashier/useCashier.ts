import { inject, provide, type InjectionKey } from 'vue'
import { useCart } from './cart/useCart'
import { useCombos } from './coupons/useCombos'
import { useVouchers } from './coupons/useVouchers'
import { useCustomer } from './customer'
import { useGoods } from './goods/useGoods'
import { useMember } from './member/useMember'
import { useRecharge } from './member/useRecharge'
import { useOrder } from './order/useOrder'
import { usePlacing } from './order/usePlacing'
import { useTableMove } from './order/useTableMove'
import { useCheckout } from './pay/useCheckout'
import { useDiscounts } from './pay/useDiscounts'
import { usePayment } from './pay/usePayment'
import { useSession } from './session'

function createCashier() {
  const session = useSession()
  const customer = useCustomer()
  const order = useOrder(session, customer)
  const cart = useCart(session, customer, order)
  const goods = useGoods(session, customer, order, cart)
  const payment = usePayment(session, order)
  const discounts = useDiscounts(session, order, payment)
  const checkout = useCheckout(session, order, cart, goods, payment, discounts)
  const combos = useCombos(session, order, checkout)
  return {
    ...session,
    customer,
    order,
    cart,
    goods,
    payment,
    discounts,
    checkout,
    tableMove: useTableMove(session, order, cart),
    placing: usePlacing(session, customer, order, cart, payment, discounts, checkout),
    member: useMember(session, order, payment, discounts),
    recharge: useRecharge(session, order, payment),
    vouchers: useVouchers(session, order, discounts, combos),
    combos,
  }
}
export type CashierState = ReturnType<typeof createCashier>

const cashierKey: InjectionKey<CashierState> = Symbol('cashier')

export function provideCashier() {
  const cashier = createCashier()
  provide(cashierKey, cashier)
  return cashier
}

/** The cashier around a panel or a dialog. */
export const useCashier = () => inject(cashierKey)!
