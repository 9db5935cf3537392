import { computed, ref, shallowRef, watch } from 'vue'
import { fetchCloudPrinterList, type CloudPrinter } from '@/api/MerchantApi'
import { fetchOrder } from '@/api/OrderApi'
import { createBtocOrder, fetchAddOrder, fetchOrderPayPrice, type CashierPayment } from '@/api/StoreApi'
import { rowsIn } from '@/core/list'
import { add, isMissing, yuan } from '@/core/money'
import { notifySuccess } from '@/core/notice'
import { useRead } from '@/core/read'
import { answerOrNotice, refuseAnswer, refuseOutdated, unlessForbidden } from '@/core/request'
import { useScanFreeTyping } from '@/devices/scanner'
import { isCloudBox } from '@/screens/merchants/shared/cloudBox'
import { store } from '@/store'
import type { OrderState } from '../order/useOrder'
import type { Bill } from '../served'
import type { Session } from '../session'

const shopWallet = 10
/** A press that comes so soon (ms) after the amount changed was meant for the old one. */
const timeToSee = 1000

/** What a request to collect a bill names. */
interface BillFields {
  pay_number: string
  amount: number
  order_number: string
}

/** The bill that is meant, and what is left to pay of it. */
export function usePayment({ dialogs, busy, publish }: Session, order: OrderState) {
  const { served } = order
  const isFaceToFace = computed(() => served.bill.of === 'amount')
  const isPocket = computed(() => served.bill.of === 'pocket')
  const payPrice = () => served.bill.due && add(served.bill.due.amount)
  const amounts = computed(() => {
    const { amount, have_paid, count_price } = served.bill.due ?? {}
    return { payPrice: add(amount), paidPrice: add(have_paid), totalPrice: add(count_price) }
  })

  /** Whose money it is. What is typed, chosen or scanned for one guest doesn't hold for the next. */
  const payer = computed(() => (served.bill.of === 'amount' ? served.bill.order_number : order.servedId.value))

  const actual_pay = ref('')
  const balancePayTypes = ref(shopWallet)
  watch(
    // Guests at one table may pay pocket by pocket.
    () => `${payer.value} ${served.bill.of === 'pocket' ? served.bill.payId : ''}`,
    () => (balancePayTypes.value = shopWallet),
  )

  /** The customer sees and scans every change of the amount. An answer that names none isn't ￥0. */
  function setBill({ due: told, ...bill }: Bill) {
    const due = isMissing(told?.amount) ? undefined : told
    served.bill = { ...bill, due }
    if (due) publish({ payment: due, ...amounts.value })
  }
  /** The cashier has changed the amount. Not everything is told again. */
  function setDue(answer: Partial<CashierPayment> | undefined) {
    setBill({ ...served.bill, due: { ...served.bill.due, amount: undefined, ...answer } as CashierPayment })
    known.amount = change.value = undefined
  }
  const setPocket = (due: CashierPayment, payId?: number) =>
    setBill({ of: 'pocket', payId, due: { ...due, count_price: due.amount } })
  const payIds = () => (served.order?.goods ?? []).flatMap(({ pay_id }) => pay_id || [])
  /** Goods that were just added to a pocket order with these payments. */
  function setAddedPocket(due: CashierPayment, earlier: number[]) {
    const added = new Set(payIds().filter((id) => !earlier.includes(id)))
    setPocket(due, added.size === 1 ? [...added][0] : undefined)
  }
  /** Why nothing is owed for the pocket any more. */
  function pocketEnd(): 'paid' | 'returned' | undefined {
    const { bill } = served
    if (bill.of !== 'pocket' || !bill.payId) return undefined
    const isOwn = ({ pay_id }: { pay_id?: number }) => pay_id === bill.payId
    const { pockets, notPaymentGoodsList } = order.lines.value
    const pocket = pockets.find(isOwn)
    if (pocket?.unpaid.length || notPaymentGoodsList.some(isOwn)) return undefined
    return pocket ? 'paid' : 'returned'
  }

  /** What the cashier takes off himself, and coupons, leave them as they are. */
  const owedGoods = () =>
    JSON.stringify(order.lines.value.notPaymentGoodsList.map(({ id, goods_count }) => [id, goods_count]))
  const present = () => ({
    of: served.bill.of,
    amount: payPrice(),
    goods: served.bill.of === 'order' ? owedGoods() : '',
  })
  /** The bill as the cashier knows it. An amount that he has just changed himself is unknown until it is read. */
  let known = present()
  function allowOwnChange() {
    // Taking the money changes no amount.
    if (busy.value && served.step !== 'paying') known.amount = undefined
  }
  /** Somebody else has changed it. */
  const change = shallowRef<{ from?: number; to: number; at: number }>()
  /** Tells the cashier what he doesn't know yet. Where he has changed the amount, other goods show that somebody else has, too. */
  function tellChange() {
    allowOwnChange()
    const [before, now] = [known, present()]
    known = now
    const isNews = before.amount === undefined ? before.goods !== now.goods : before.amount !== now.amount
    const { payPrice: to } = amounts.value
    if (isNews && before.of === now.of) change.value = { from: before.amount, to, at: performance.now() }
    // He has gone on since.
    else if (change.value?.to !== to) change.value = undefined
  }
  /** These unpaid goods were on the screen when he asked for the bill. */
  function compareWithShown(goods: string) {
    known.goods = goods
    tellChange()
  }

  /** An amount without goods is an order, too, that is known by its number. */
  async function billedOrderId() {
    const { order: current, bill } = served
    return bill.of === 'amount' ? (await fetchOrder({ order_number: bill.order_number }))?.item?.id : current?.id
  }

  async function fetchDue(payId: number | undefined) {
    const id = payId ?? (await billedOrderId())
    const due = id ? await (payId ? fetchAddOrder : fetchOrderPayPrice)({ id }) : undefined
    if (!due || isMissing(due.amount)) throw refuseAnswer('应收金额加载失败')
    return due
  }

  /** What is being asked now. Earlier questions end with its answer. */
  let reading: Promise<boolean> | undefined
  /** Reads what is left to pay of the order or pocket. Resolves with whether it is known now. */
  function getOrderPayPrice(): Promise<boolean> {
    const own: Promise<boolean> = readPayPrice(() => reading === own).finally(() => {
      if (reading === own) reading = undefined
    })
    return (reading = own)
  }
  /** What is just being read may be older than the news. */
  const followNews = () => void (reading && getOrderPayPrice())
  async function readPayPrice(isNewest: () => boolean) {
    const { bill } = served
    // Nobody else changes an amount without goods.
    if (bill.of === 'amount' ? bill.due : !served.order) return !!bill.due
    allowOwnChange()
    const payId = bill.of === 'pocket' ? bill.payId : undefined
    // The answer to adding goods holds until their number is known.
    const due = bill.of === 'pocket' && !payId ? bill.due : await answerOrNotice(fetchDue(payId))
    // Meanwhile the news were followed, another bill was chosen, or its amount was changed here.
    if (!isNewest()) return reading ?? !!served.bill.due
    if (served.bill !== bill) return !!served.bill.due
    if (due && bill.of === 'pocket') setPocket(due, payId)
    else setBill({ ...bill, due })
    if (due) tellChange()
    return !!due
  }

  const orderNumber = () => (served.bill.of === 'amount' ? served.bill : served.order)?.order_number ?? ''
  /** For what goes by the payment's own number. Not every answer names it, and cash for the whole order does without. */
  function billFields(): BillFields {
    const pay_number = served.bill.due?.pay_number
    if (!pay_number) throw refuseAnswer('未获取到支付单号')
    return { pay_number, amount: amounts.value.payPrice, order_number: orderNumber() }
  }

  /** Guests order by phone at any time: what is collected is the present amount, and only if the cashier has seen it. */
  async function seenAmount() {
    const [shown, pressedAt] = [payPrice(), performance.now()]
    // There are news of the order, or it had a discount, or it couldn't be read then. Its goods tell who has changed the amount.
    if (!isFaceToFace.value && !order.isRead.value) await order.load()
    const isRead = await getOrderPayPrice()
    const isKnown = isRead && (isFaceToFace.value || !order.failed.value)
    if (!isKnown) throw refuseAnswer('应收金额加载失败')
    if (payPrice() !== shown || (change.value && pressedAt - change.value.at < timeToSee))
      throw refuseOutdated(`应收金额已变为￥${yuan(amounts.value.payPrice)}，请核对后再收款`)
    return amounts.value.payPrice
  }

  /** Requests about the order's member carry its pay number, which an order that was only opened lacks. */
  async function orderNumbers() {
    if (!served.bill.due) await getOrderPayPrice()
    const { pay_number, order_number } = billFields()
    if (!order_number) throw refuseAnswer('未获取到订单号')
    return { pay_number, order_number }
  }

  watch(
    () => dialogs.showPayOrderDialog,
    (isChecking) => {
      publish({ isChecking })
      actual_pay.value = ''
      change.value = undefined
      known = present()
      // The emptied cart has put 0 on the display since the amount was stored.
      if (isChecking) void store.$serial?.sendToDisplay(amounts.value.payPrice)
    },
    { flush: 'sync' },
  )

  const cloudBoxList = useRead(
    async () =>
      rowsIn(await unlessForbidden(fetchCloudPrinterList({ page: 1, limit: 50, status: 1 }))).filter(({ brand }) =>
        isCloudBox(brand),
      ),
    { of: () => dialogs.showPayOrderDialog || dialogs.showFPayDialog || dialogs.showMemberRecharge },
  )
  /** Without a box, the counter's scanner reads the code. */
  const curBox = shallowRef<CloudPrinter>()
  const btcLoading = ref(false)

  /** A push ends it. */
  async function sendToBox(wanted: Omit<BillFields, 'order_number'>) {
    btcLoading.value = true
    try {
      await createBtocOrder({ ...wanted, device: curBox.value?.print_data?.sn })
      notifySuccess('发起成功，请展示付款码')
    } finally {
      btcLoading.value = false
    }
  }

  useScanFreeTyping(() => {
    const received = actual_pay.value
    return () => {
      actual_pay.value = received
    }
  })

  return {
    payer,
    amounts,
    isFaceToFace,
    isPocket,
    isKnown: computed(() => !!served.bill.due),
    actual_pay,
    balancePayTypes,
    billedOrderId,
    cloudBoxList,
    curBox,
    btcLoading,
    setBill,
    setDue,
    setPocket,
    setAddedPocket,
    payIds,
    pocketEnd,
    getOrderPayPrice,
    followNews,
    orderNumbers,
    owedGoods,
    change,
    compareWithShown,
    orderNumber,
    billFields,
    seenAmount,
    sendToBox,
  }
}
export type PaymentState = ReturnType<typeof usePayment>
