import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { fetchCloudPrinterList, type CloudPrinter } from '@/api/MerchantApi'
import { createBtocOrder, fetchAddOrder, fetchOrderPayPrice, type CashierPayment } from '@/api/StoreApi'
import { rowsIn } from '@/core/list'
import { add } from '@/core/money'
import { notifySuccess } from '@/core/notice'
import { useRead } from '@/core/read'
import { refuseAnswer } from '@/core/request'
import { isCloudBox } from '@/screens/merchants/shared/cloudBox'
import { store } from '@/store'
import type { OrderState } from '../order/useOrder'
import { unlessRefused, type Session } from '../session'

const shopWallet = 10

export interface Charge {
  pay_number: string
  amount: number
  order_number?: string
}

/** What is being paid: the whole order, one batch of its goods, or an amount typed face to face. */
export function usePayment({ dialogs, publish }: Session, order: OrderState) {
  const amounts = reactive({ payPrice: 0, paidPrice: 0, totalPrice: 0 })
  /** The order changed, and its new amount is not known: nothing may be charged. */
  const isStale = ref(false)
  const isPayGoods = ref(false)
  /** Goods that were just added have no id to ask by: the answer to adding them holds. */
  let batch: { id?: number; answer: CashierPayment } | undefined
  let payment: Partial<CashierPayment> = {}

  const actual_pay = ref('')
  const balancePayTypes = ref(shopWallet)
  /** `order` is the face-to-face order of this amount, once it was confirmed. */
  const fPayForm = reactive<{ amount: string; order?: CashierPayment }>({ amount: '' })
  const isFaceToFace = computed(() => dialogs.showFPayDialog && !!fPayForm.order)

  /** The customer sees and scans every change of the amount. */
  function takeAmounts(answer: Partial<CashierPayment>) {
    payment = { ...payment, ...answer }
    amounts.payPrice = add(answer.amount)
    amounts.paidPrice = add(answer.have_paid)
    amounts.totalPrice = add(answer.count_price)
    order.numbers.currentPayNumber = payment.pay_number ?? ''
    isStale.value = false
    publish({ payment, ...amounts })
  }

  function takePayment(answer: Partial<CashierPayment>) {
    payment = {}
    takeAmounts(answer)
  }

  function startBatch(answer: CashierPayment, payId?: number) {
    isPayGoods.value = true
    batch = { id: payId, answer }
    takePayment({ ...answer, count_price: answer.amount })
  }

  let latestRequest = 0
  /** Reads the amount of the batch or of the whole order; resolves with whether it is known now. */
  async function getOrderPayPrice(): Promise<boolean> {
    const current = order.orderInfo.value
    if (!current) return false
    const request = ++latestRequest
    const paying = isPayGoods.value ? batch : undefined
    const answer = paying?.id
      ? await unlessRefused(fetchAddOrder({ id: paying.id }))
      : (paying?.answer ?? (await unlessRefused(fetchOrderPayPrice({ id: current.id }))))
    if (request !== latestRequest) return false
    isStale.value = !answer
    if (!answer) return false
    if (paying) startBatch(answer, paying.id)
    else takePayment(answer)
    return true
  }
  order.onLoaded(() => dialogs.showPayOrderDialog && !isFaceToFace.value && getOrderPayPrice())

  /** Requests about the order's member carry its pay number, which an order that was only opened lacks. */
  async function orderNumbers() {
    if (!order.numbers.currentPayNumber) await getOrderPayPrice()
    const [pay_number, order_number] = [order.numbers.currentPayNumber, order.orderInfo.value?.order_number]
    if (!pay_number || !order_number) throw refuseAnswer('没有读到支付单号')
    return { pay_number, order_number }
  }

  const charge = () => ({
    pay_number: (isFaceToFace.value ? payment.pay_number : order.numbers.currentPayNumber) ?? '',
    amount: amounts.payPrice,
    order_number: (isFaceToFace.value ? fPayForm.order : order.orderInfo.value)?.order_number ?? '',
  })

  watch(
    () => dialogs.showPayOrderDialog,
    (isChecking) => {
      publish({ isChecking })
      actual_pay.value = ''
      // The emptied cart has put 0 on the display since the amount was stored.
      if (isChecking) void store.$serial?.sendToDisplay(amounts.payPrice)
    },
  )

  const cloudBoxList = useRead(
    async () =>
      rowsIn(await fetchCloudPrinterList({ page: 1, limit: 50, status: 1 })).filter(({ brand }) => isCloudBox(brand)),
    { of: () => dialogs.showPayOrderDialog || dialogs.showFPayDialog || dialogs.showMemberRecharge },
  )
  /** Without a box, the counter's scanner reads the code. */
  const curBox = shallowRef<CloudPrinter>()
  const btcLoading = ref(false)
  /** The charge that a box waits for; a push ends it. */
  const boxPayForm = shallowRef<Charge>()

  async function chargeByBox(wanted: Charge) {
    btcLoading.value = true
    boxPayForm.value = wanted
    try {
      await createBtocOrder({ ...wanted, device: curBox.value?.print_data?.sn })
      notifySuccess('发起成功，请展示付款码')
    } finally {
      btcLoading.value = false
    }
  }

  return {
    amounts,
    isStale,
    isPayGoods,
    actual_pay,
    balancePayTypes,
    fPayForm,
    isFaceToFace,
    cloudBoxList,
    curBox,
    btcLoading,
    boxPayForm,
    takeAmounts,
    takePayment,
    startBatch,
    getOrderPayPrice,
    orderNumbers,
    charge,
    chargeByBox,
    /** Gives a function that puts back what the pads hold now. */
    rememberTyped() {
      const [received, { amount, order: confirmed }] = [actual_pay.value, fPayForm]
      return () => {
        actual_pay.value = received
        Object.assign(fPayForm, { amount, order: confirmed })
      }
    },
  }
}
export type PaymentState = ReturnType<typeof usePayment>
