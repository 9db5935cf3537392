import { computed, onBeforeUnmount, reactive } from 'vue'
import { useRoute } from 'vue-router'
import { actOnAll, isActingOn, useAction } from '@/core/action'
import { store } from '@/store'
import type { PendingOrder } from '@/store/merchant'

const closedDialogs = () => ({
  showGoodsDialog: false,
  showAwaitOrderList: false,
  showReceiverAddressDialog: false,
  showChangeTableDialog: false,
  showRefundGoodsDialog: false,
  showRefundedGoodsListDialog: false,
  showNotPaymentGoodsListDialog: false,
  showRemarkDialog: false,
  showPrintDialog: false,
  showPayOrderDialog: false,
  showFPayDialog: false,
  showOrderDiscountLogDialog: false,
  showScanBalancePayDialog: false,
  showMemberLoginMethodDialog: false,
  showScanMemberCodeDialog: false,
  showScanRedDialog: false,
  showMemberRecharge: false,
  showScanCouponDialog: false,
  showScanDouYinCouponDialog: false,
  showMealComboDialog: false,
  showMealComboSelector: false,
  showComboOrderList: false,
})
export type Dialogs = ReturnType<typeof closedDialogs>
/** What they show, or ask for, is the open order's. */
const ofOrder = [
  'showRefundGoodsDialog',
  'showRefundedGoodsListDialog',
  'showNotPaymentGoodsListDialog',
  'showPrintDialog',
  'showMemberLoginMethodDialog',
  'showScanMemberCodeDialog',
] as const

/** What runs for a table, whoever has opened it. */
export const runsFor = (tableId: number) => `table:${tableId}`

/** What all parts of one opened cashier share. */
export function useSession() {
  const dialogs = reactive(closedDialogs())
  let isOpen = true

  // A customer must not see the order and the balance of the one before.
  function clearCustomerDisplays() {
    void store.dispatch('merchant/setPendingOrder', undefined)
    void store.$serial?.sendToDisplay(0)
  }
  clearCustomerDisplays()
  onBeforeUnmount(() => {
    isOpen = false
    clearCustomerDisplays()
  })

  const tableId = Number(useRoute().params.tableId)
  /** Whoever leaves a table and comes back finds what still runs for it. The counter is free for the next guest. */
  const till = tableId ? runsFor(tableId) : {}
  const { act } = useAction(
    (run: () => unknown) => run(),
    undefined,
    () => till,
  )

  return {
    merchantId: store.state.merchant.merchantId,
    dialogs,
    closeOrderDialogs() {
      for (const name of ofOrder) dialogs[name] = false
    },
    /** An order, a payment or a verification is under way. */
    busy: computed(() => isActingOn(till)),
    /** False once the screen was left: answers may still arrive then. */
    isOpen: () => isOpen,
    /** Whatever changes the order or moves money runs alone, whether a click, a key or a scan started it. */
    guarded:
      <Args extends unknown[]>(run: (...args: Args) => unknown) =>
      (...args: Args) =>
        act(() => run(...args)),
    /** What follows from news by itself. Until it ends, no action starts; one may be just ending. */
    lockedDuring: <Result>(run: () => Promise<Result>) => actOnAll([till], run),
    /** Shows a change to the customer. */
    publish(change: Partial<Record<keyof PendingOrder, unknown>> = {}) {
      const shown = document.hidden ? change : { ...change, shownAt: Date.now() }
      if (isOpen) void store.dispatch('merchant/setPendingOrder', shown as Partial<PendingOrder>)
    },
  }
}
export type Session = ReturnType<typeof useSession>
