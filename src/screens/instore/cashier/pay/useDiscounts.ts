import { computed, reactive, ref, watch } from 'vue'
import type { ComboCoupon } from '@/api/OrderApi'
import {
  fetchOrderPayPrice,
  updateOrderPayPrice as sendPayPrice,
  type CashierPayment,
  type ScannedRedPacket,
} from '@/api/StoreApi'
import { CounterDiscount } from '@/api/codes/money'
import { isSame } from '@/core/merge'
import { add, multiply, subtract, type Amount } from '@/core/money'
import { notifyWarning } from '@/core/notice'
import { answerOrNotice, LostAnswer, refuseAnswer } from '@/core/request'
import { refunded } from '@/screens/orders/shared/offers'
import { redLogsOf } from '../member/redPackets'
import { countVouchers } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'
import type { Session } from '../session'
import { expectedPrice, isOwnDiscount, largestAmount } from './amounts'
import type { FaceToFaceState } from './useFaceToFace'
import type { PaymentState } from './usePayment'

export interface ScannedVoucher extends ComboCoupon {
  checked?: boolean
  loading?: boolean
  /** It may have been used, but the answer was lost. The order had so many vouchers before. */
  doubtedAfter?: number
}
interface OwnDiscount {
  kind?: number
  value?: number
  /** What was due with it. */
  due?: number
  /** What a round-off was added to, and what stays without it. */
  earlier?: OwnDiscount
}
interface ScannedCoupons {
  own: ScannedVoucher[]
  douyin: ScannedVoucher[]
  redPacket: ScannedRedPacket | undefined
}

const rates = { lowest: 0.01, highest: 10 }

/** The discount tiles of the pay dialog, and the cashier's own reduction, rate or round-off. */
export function useDiscounts(
  { dialogs, guarded }: Session,
  order: OrderState,
  payment: PaymentState,
  faceToFace: FaceToFaceState,
) {
  const discountTypes = ref<number[]>([])
  const discount = ref<number>()
  const roundOffTypes = ref(0)
  const isOn = (kind: number) => discountTypes.value.includes(kind)
  /** The cashier's own discount as it stands in the dialog. */
  function typed(): OwnDiscount {
    const kind = discountTypes.value.find(isOwnDiscount)
    return { kind, value: (kind === CounterDiscount.roundOff ? roundOffTypes.value : discount.value) || undefined }
  }
  /** Coupons of the order's guest that were scanned, and take nothing off until they are used. */
  const scanned = reactive<ScannedCoupons>({ own: [], douyin: [], redPacket: undefined })

  /** A reset puts another object in its place: an answer that comes later confirms nothing any more. */
  let confirmed: OwnDiscount = {}

  function clearTyped() {
    discountTypes.value = discountTypes.value.filter((kind) => !isOwnDiscount(kind))
    discount.value = undefined
    roundOffTypes.value = 0
  }
  function dropOwnDiscount() {
    clearTyped()
    confirmed = {}
  }
  function showConfirmed() {
    clearTyped()
    const { kind, value = 0 } = confirmed
    if (kind === undefined) return
    discountTypes.value.push(kind)
    if (kind === CounterDiscount.roundOff) roundOffTypes.value = value
    else discount.value = value
  }

  function showAppliedCoupons() {
    if (payment.isFaceToFace.value) return
    const { oldVoucherList, oldDouYinVoucherList } = order.lines.value
    const applied = [
      [CounterDiscount.redPacket, redLogsOf(order.served.order)],
      [CounterDiscount.voucher, oldVoucherList],
      [CounterDiscount.douyin, oldDouYinVoucherList],
    ] as const
    for (const [kind, coupons] of applied) if (coupons.length && !isOn(kind)) discountTypes.value.push(kind)
  }
  /** What the order holds by now is shown, and no longer to be used. */
  function followOrder() {
    showAppliedCoupons()
    const { order: current } = order.served
    if (redLogsOf(current).some(({ id }) => id === scanned.redPacket?.id)) scanned.redPacket = undefined
    for (const source of ['own', 'douyin'] as const) {
      scanned[source] = scanned[source].filter(({ doubtedAfter = Infinity }) => countVouchers(current) <= doubtedAfter)
      for (const voucher of scanned[source]) voucher.doubtedAfter = undefined
    }
  }

  watch(
    payment.payer,
    () => {
      dropOwnDiscount()
      Object.assign(scanned, { own: [], douyin: [], redPacket: undefined })
      discountTypes.value = []
      showAppliedCoupons()
    },
    { flush: 'sync' },
  )

  // Another amount is no longer round.
  watch([payment.isPocket, payment.isKnown, () => payment.amounts.value.payPrice], ([isPocket, isKnown, due]) => {
    if (isPocket || !isKnown || confirmed.kind !== CounterDiscount.roundOff || confirmed.due === due) return
    confirmed = confirmed.earlier ?? {}
    if (isOn(CounterDiscount.roundOff)) showConfirmed()
  })

  function handleSelectDiscountType(kind: number, hasOwnVouchers: boolean) {
    if (isOn(kind)) {
      // Nobody would see any more what it takes off.
      if (kind === confirmed.kind) return resetDiscount()
      if (isOwnDiscount(kind)) return showConfirmed()
      if (kind === CounterDiscount.voucher && hasOwnVouchers) return
      discountTypes.value = discountTypes.value.filter((other) => other !== kind)
      // Out of sight, they would hold up the payment.
      if (kind === CounterDiscount.redPacket) scanned.redPacket = undefined
      if (kind === CounterDiscount.douyin) scanned.douyin = []
      return
    }
    dialogs.showScanRedDialog = dialogs.showScanCouponDialog = dialogs.showScanDouYinCouponDialog = false
    if (kind === confirmed.kind) return showConfirmed()
    if (isOwnDiscount(kind)) clearTyped()
    discountTypes.value.push(kind)
    if (kind === CounterDiscount.voucher && !hasOwnVouchers) dialogs.showScanCouponDialog = true
  }

  const usedCoupons = computed(() => {
    const { oldVoucherList, oldDouYinVoucherList } = order.lines.value
    return add(
      ...redLogsOf(order.served.order).map(({ money }) => money),
      ...[...oldVoucherList, ...oldDouYinVoucherList].map((line) => multiply(line.original_price, line.goods_count)),
    )
  })
  const shouldPayPrice = computed(() => {
    if (payment.isPocket.value) return payment.amounts.value.totalPrice
    const current = order.served.order
    const expected = (price: Amount) => expectedPrice(price, discountTypes.value, discount.value)
    if (payment.isFaceToFace.value) return Math.max(0, expected(faceToFace.typed.value))
    const price = expected(subtract(current?.order_price, current?.refund_part_price))
    const kept = subtract(payment.amounts.value.paidPrice, current && refunded(current))
    return Math.max(0, subtract(price, usedCoupons.value, kept))
  })

  /** Puts this one in the place of the present one. Without a kind, nothing is taken off. */
  async function send({ kind, value, earlier }: OwnDiscount) {
    const [types, price] = [kind ?? CounterDiscount.reduction, value ?? 0]
    const { bill } = order.served
    const isAmount = bill.of === 'amount'
    const id = await payment.billedOrderId()
    if (!id) throw refuseAnswer('未获取到订单')
    const balance = isAmount && types !== CounterDiscount.roundOff ? add(faceToFace.typed.value) : undefined
    const discounted = confirmed
    /** If the payment was closed during the request, the amounts are those of the order behind it again. */
    function setDue(due: CashierPayment | undefined) {
      const { bill: present, order: presentOrder } = order.served
      const isStillOpen = isAmount
        ? present.of === 'amount' && present.order_number === bill.order_number
        : presentOrder?.id === id
      if (isStillOpen) payment.setDue(due)
    }
    const answer = await sendPayPrice({ id, types, price, balance }).catch(async (error: unknown) => {
      // It may have been made. An order is read after every refusal, an amount isn't.
      if (isAmount && error instanceof LostAnswer) setDue(await answerOrNotice(fetchOrderPayPrice({ id })))
      throw error
    })
    setDue(answer)
    Object.assign(discounted, { kind, value, earlier, due: payment.amounts.value.payPrice })
    // Its guest may have ordered more by phone.
    if (!isAmount) void order.getOrderInfo()
  }

  function updateOrderPayPrice() {
    const { kind, value } = typed()
    if (kind === undefined) return
    if (kind === CounterDiscount.roundOff) {
      const earlier = confirmed.kind === kind ? confirmed.earlier : { ...confirmed }
      return value ? send({ kind, value, earlier }) : notifyWarning('请选择抹零方式')
    }
    if (kind === CounterDiscount.rate && (!value || value > rates.highest || value < rates.lowest))
      return notifyWarning('请输入正确的折扣')
    if (!value) return notifyWarning('请输入立减金额')
    // A payment code that was scanned into the field.
    if (value > largestAmount) return notifyWarning('金额错误')
    return send({ kind, value })
  }

  function unconfirmed() {
    if (payment.isPocket.value) return undefined
    const { kind, value } = typed()
    // Another kind that was only looked at takes nothing off.
    if (kind === confirmed.kind ? value !== confirmed.value : value) return '优惠还没有确认'
    if (payment.isFaceToFace.value) return undefined
    const isWaiting = scanned.redPacket || [...scanned.own, ...scanned.douyin].some(({ checked }) => checked)
    return isWaiting ? '扫到的券还没有使用，请先使用或移除' : undefined
  }

  const resetDiscount = guarded(async () => {
    const before = typed()
    await send(confirmed.earlier ?? {})
    // Another one may have been typed since.
    if (isSame(typed(), before)) showConfirmed()
  })

  return {
    discountTypes,
    discount,
    roundOffTypes,
    usedCoupons,
    shouldPayPrice,
    isOn,
    handleSelectDiscountType,
    scanned,
    /** What the dialog shows, and the customer may have been told, but the amount doesn't have. */
    unconfirmed,
    followOrder,
    updateOrderPayPrice: guarded(updateOrderPayPrice),
    resetDiscount,
  }
}
export type DiscountState = ReturnType<typeof useDiscounts>
