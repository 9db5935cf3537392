import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { fetchCloudPrinterList, type CloudPrinter } from '@/api/MerchantApi'
import { createBtocOrder, fetchAddOrder, fetchOrderPayPrice, type CashierPayment } from '@/api/StoreApi'
import { rowsIn } from '@/core/list'
import { add, yuan } from '@/core/money'
import { notifySuccess } from '@/core/notice'
import { useRead } from '@/core/read'
import { refuseAnswer } from '@/core/request'
import { useScanFreeTyping } from '@/devices/scanner'
import { isCloudBox } from '@/screens/merchants/shared/cloudBox'
import { store } from '@/store'
import type { OrderState } from '../order/useOrder'
import { unlessRefused, type Session } from '../session'

const shopWallet = 10
/** A press that comes so soon (ms) after the amount changed was meant for the old one. */
const timeToSee = 1000

export interface Charge {
  pay_number: string
  amount: number
  order_number?: string
}

/** What is being paid: the whole order, one batch of its goods, or an amount typed face to face. */
export function usePayment({ dialogs, busy, publish }: Session, order: OrderState) {
  const amounts = reactive({ payPrice: 0, paidPrice: 0, totalPrice: 0 })
  /** The order changed, and its new amount is not known: nothing may be charged. */
  const isStale = ref(false)
  const isPayGoods = ref(false)
  /** Goods that were just added get their id with the next read of the order. Until then the answer to adding them holds. */
  let batch: { id?: number; answer: CashierPayment; earlier: number[] } | undefined
  const batchIds = () => (order.orderInfo.value?.goods ?? []).flatMap(({ pay_id }) => pay_id || [])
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

  const takeBatch = (answer: CashierPayment) => takePayment({ ...answer, count_price: answer.amount })
  function startBatch(answer: CashierPayment, payId?: number) {
    isPayGoods.value = true
    batch = { id: payId, answer, earlier: batchIds() }
    takeBatch(answer)
  }
  const isBatchPaid = () =>
    isPayGoods.value &&
    !!batch?.id &&
    order.lines.value.pockets.some(({ pay_id, unpaid }) => pay_id === batch?.id && !unpaid.length)
  order.onLoaded(() => {
    const added = new Set(batchIds().filter((id) => !batch?.earlier.includes(id)))
    if (batch && !batch.id && added.size === 1) [batch.id] = added
    // Its guest has paid by phone: what is still owed is the rest of the order.
    if (!dialogs.showPayOrderDialog && isBatchPaid()) isPayGoods.value = false
  })
  // Or the next guests would be asked for it.
  watch(
    () => order.orderInfo.value?.id,
    () => (isPayGoods.value = false),
    { flush: 'sync' },
  )

  let latestRequest = 0
  let latestRead: Promise<boolean> | undefined
  /** Reads the amount of the batch or of the whole order; resolves with whether it is known now. */
  const getOrderPayPrice = () => (latestRead = readPayPrice())
  async function readPayPrice(): Promise<boolean> {
    const current = order.orderInfo.value
    if (!current) return false
    const request = ++latestRequest
    const paying = isPayGoods.value ? batch : undefined
    const answer = paying?.id
      ? await unlessRefused(fetchAddOrder({ id: paying.id }))
      : (paying?.answer ?? (await unlessRefused(fetchOrderPayPrice({ id: current.id }))))
    if (request !== latestRequest) return latestRead!
    // An amount face to face was entered meanwhile.
    if (isFaceToFace.value) return false
    isStale.value = !answer
    if (!answer) return false
    if (paying) takeBatch(answer)
    else takePayment(answer)
    return true
  }
  /** The amount that the cashier saw before somebody else changed the order. */
  const formerPrice = ref<number>()
  let changedAt = -Infinity
  function noteChange(seen: number) {
    if (amounts.payPrice === seen) return
    formerPrice.value = seen
    changedAt = performance.now()
  }
  /** Taking the money changes no amount: one that changes meanwhile was changed by somebody else. */
  let isCharging = false
  watch(busy, (isBusy) => (isCharging &&= isBusy), { flush: 'sync' })
  order.onLoaded(async () => {
    if (!dialogs.showPayOrderDialog || isFaceToFace.value) return
    const [seen, isOwnChange] = [amounts.payPrice, busy.value && !isCharging]
    if ((await getOrderPayPrice()) && !isOwnChange) noteChange(seen)
  })

  const charge = () => ({
    pay_number: (isFaceToFace.value ? payment.pay_number : order.numbers.currentPayNumber) ?? '',
    amount: amounts.payPrice,
    order_number: (isFaceToFace.value ? fPayForm.order : order.orderInfo.value)?.order_number ?? '',
  })

  /** Guests order by phone at any time: what is charged is the present amount, and only if the cashier has seen it. */
  async function seenCharge() {
    isCharging = true
    const seen = amounts.payPrice
    const isKnown = isFaceToFace.value ? !isStale.value : (await getOrderPayPrice()) && !order.failed.value
    if (!isKnown || !charge().pay_number) throw refuseAnswer('应收金额没有读取成功')
    noteChange(seen)
    if (performance.now() - changedAt < timeToSee)
      throw refuseAnswer(`应收金额已变为￥${yuan(amounts.payPrice)}，请核对后再收款`)
    return charge()
  }

  /** Requests about the order's member carry its pay number, which an order that was only opened lacks. */
  async function orderNumbers() {
    if (!order.numbers.currentPayNumber) await getOrderPayPrice()
    const [pay_number, order_number] = [order.numbers.currentPayNumber, order.orderInfo.value?.order_number]
    if (!pay_number || !order_number) throw refuseAnswer('没有读到支付单号')
    return { pay_number, order_number }
  }

  watch(
    () => dialogs.showPayOrderDialog,
    (isChecking) => {
      publish({ isChecking })
      actual_pay.value = ''
      formerPrice.value = undefined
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

  useScanFreeTyping(() => {
    const [received, { amount, order: confirmed }] = [actual_pay.value, fPayForm]
    return () => {
      actual_pay.value = received
      Object.assign(fPayForm, { amount, order: confirmed })
    }
  })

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
    /** The batch that is being paid, while it is one of several. */
    isBatchPaid,
    formerPrice,
    charge,
    seenCharge,
    chargeByBox,
  }
}
export type PaymentState = ReturnType<typeof usePayment>
