/*
 * Builds the shared state behind a cashier screen by creating its parts in the order in which they
 * depend on each other, earlier ones being handed to later ones. Panels and dialogs below the
 * providing component reach the same object through useCashier. News of the order flows back
 * through followOrder, which hands it to the discounts, the checkout and the table move.
 */
import { inject, provide, type InjectionKey } from 'vue'
import { useCart } from './cart/useCart'
import { useHolding } from './cart/useHolding'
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
import { useFaceToFace } from './pay/useFaceToFace'
import { usePayment } from './pay/usePayment'
import type { Step } from './served'
import { useSession } from './session'

function createCashier() {
  const session = useSession()
  const customer = useCustomer()
  // Passing followOrder before the parts it uses exist works because a function declaration is
  // hoisted. It may run only after they are created: a synchronous call from inside useOrder would
  // touch discounts before its const is set and throw.
  const order = useOrder(session, customer, followOrder)
  const cart = useCart(session, customer, order)
  const holding = useHolding(session, customer, order, cart)
  const goods = useGoods(session, customer, order, cart)
  const payment = usePayment(session, order)
  const faceToFace = useFaceToFace(session, order, payment)
  const discounts = useDiscounts(session, order, payment, faceToFace)
  const checkout = useCheckout(session, customer, order, cart, goods, payment, faceToFace, discounts)
  const combos = useCombos(session, order, checkout)
  const tableMove = useTableMove(session, order, holding)

  /** What follows from the order whenever it was read, whoever has asked for it. */
  function followOrder(before: Step): Promise<unknown> {
    // Discounts go first and are not waited for. The other two start together; the promise ends
    // when both have, or rejects with the first failure.
    discounts.followOrder()
    return Promise.all([checkout.followOrder(before), tableMove.followOrder()])
  }

  return {
    ...session,
    customer,
    order,
    cart,
    holding,
    goods,
    payment,
    faceToFace,
    discounts,
    checkout,
    tableMove,
    placing: usePlacing(session, customer, order, cart, payment, discounts, checkout),
    member: useMember(session, order, payment, discounts),
    recharge: useRecharge(session, order, payment),
    vouchers: useVouchers(session, order, discounts, combos),
    combos,
  }
}
export type CashierState = ReturnType<typeof createCashier>

const cashierKey: InjectionKey<CashierState> = Symbol('cashier')

/**
 * Call it synchronously in a component's setup: provide, and the route and unmount hook in
 * useSession, need the current instance. A component can't inject what it provides itself, so it
 * uses the returned object.
 */
export function provideCashier() {
  const cashier = createCashier()
  provide(cashierKey, cashier)
  return cashier
}

/** The cashier around a panel or a dialog. */
export const useCashier = () => inject(cashierKey)!
