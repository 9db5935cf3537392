import { computed, shallowRef } from 'vue'
import { createFpayOrder } from '@/api/StoreApi'
import { add } from '@/core/money'
import { notifyWarning } from '@/core/notice'
import { refuseAnswer } from '@/core/request'
import { useScanFreeTyping } from '@/devices/scanner'
import type { OrderState } from '../order/useOrder'
import type { Session } from '../session'
import { largestAmount } from './amounts'
import type { PaymentState } from './usePayment'

const faceToFaceOrder = 4

const askedByShop = new Map<number, Set<string>>()
/**
 * The amounts that a shop's guests were asked for in this window, by order number. They may pay by phone when the cashier has gone
 * on to the next guest, or to another table.
 */
function askedAt(merchantId: number) {
  const asked = askedByShop.get(merchantId) ?? new Set()
  askedByShop.set(merchantId, asked)
  return asked
}

/** An amount without goods. Typing makes another one: the next guest may owe as much. */
interface FaceToFaceAmount {
  /** As it stands on the pad. */
  text: string
  /** Of the order that was made of it when it was confirmed. */
  order_number?: string
}

/** What somebody pays without goods, while the guest who is served keeps his cart and his order. */
export function useFaceToFace({ merchantId, dialogs }: Session, { served }: OrderState, payment: PaymentState) {
  const amount = shallowRef<FaceToFaceAmount>({ text: '' })
  const typed = computed({
    get: () => amount.value.text,
    set(text) {
      if (text !== amount.value.text) amount.value = { text }
    },
  })
  useScanFreeTyping(() => {
    const before = amount.value
    return () => {
      // Meanwhile it may have been paid.
      if (dialogs.showFPayDialog) amount.value = before
    }
  })

  const asked = askedAt(merchantId)
  /** Whether the bill is that of the amount on the pad. */
  const isBilled = () => served.bill.of === 'amount' && served.bill.order_number === amount.value.order_number

  /** Resolves with whether the amount on the pad has its bill. */
  async function bill(): Promise<boolean> {
    if (isBilled()) return true
    const own = amount.value
    const fpay_amount = add(own.text)
    if (fpay_amount <= 0 || fpay_amount > largestAmount) {
      notifyWarning(fpay_amount > 0 ? '金额错误' : '请输入消费金额')
      return false
    }
    const answer = await createFpayOrder({
      fpay_amount,
      merchant_id: merchantId,
      types: faceToFaceOrder,
      goods_ids: [],
      quantity_list: [],
      sku_list: [],
      attach_list: [],
      remark: '',
    })
    if (!answer?.order_number) throw refuseAnswer('未获取到支付单号')
    // It was closed, or something else was typed.
    if (!dialogs.showFPayDialog || amount.value !== own) return false
    const { order_number, amount: due, count_price = due } = answer
    own.order_number = order_number
    asked.add(order_number)
    payment.setBill({ of: 'amount', order_number, due: { ...answer, count_price } })
    return true
  }

  return { typed, asked, isBilled, bill }
}
export type FaceToFaceState = ReturnType<typeof useFaceToFace>
