import { CounterDiscount } from '@/api/codes/money'
import { notifyWarning, untilClosed } from '@/core/notice'
import { readScannedValue } from '@/devices/scanner'
import type { Dialogs } from './session'
import type { CashierState } from './useCashier'

export const readRedPacketId = (code: string) => Number(readScannedValue(code, 'red[_—-]log[_—-]id')) || undefined
export const isVoucherCode = (code: string) => /^\d{12}$|douyin/i.test(code)
/** Payment codes, member codes and links are longer. */
const isBarcode = (code: string) => /^[\w-]{1,15}$/.test(code)

/** What a scanned code is taken for depends on what is open; the first rule that holds wins. */
export function scanMeaning(open: Partial<Dialogs>, discountTypes: readonly number[], code = '') {
  const isOn = (kind: number) => discountTypes.includes(kind)
  // The choice between the ways of signing in offers the scan, too. A member code taken for a payment would pay the bill.
  if (open.showScanMemberCodeDialog || open.showMemberLoginMethodDialog) return 'member'
  if (open.showPayOrderDialog) {
    // A set meal's code that was typed in the pay dialog has opened it there: the bill lies below.
    if (open.showMealComboDialog) return 'combo'
    if (open.showScanBalancePayDialog) return 'balance'
    // Coupons are taken without another press, as their panels say. No payment code looks like one.
    if (isOn(CounterDiscount.redPacket) && (open.showScanRedDialog || readRedPacketId(code))) return 'redPacket'
    const isVoucher = open.showScanCouponDialog || open.showScanDouYinCouponDialog || isVoucherCode(code)
    if (isOn(CounterDiscount.voucher) && isVoucher) return 'voucher'
    if (isOn(CounterDiscount.douyin) && isVoucher) return 'douyin'
    return 'payment'
  }
  // Opened over a recharge that still waits for its own customer.
  if (open.showFPayDialog) return 'faceToFace'
  if (open.showMemberRecharge) return 'recharge'
  return open.showMealComboDialog ? 'combo' : 'barcode'
}

type Meaning = ReturnType<typeof scanMeaning>
const collecting: Meaning[] = ['payment', 'faceToFace', 'recharge']

/** Readings of a code that follow each other so soon (ms) are one: it still lies under the scanner. */
const sameReading = 1000
/**
 * The code that was last taken for anything but goods, and until when another reading of it belongs to the first. It outlives
 * the cashier of one table: the next guest pays with his own code.
 */
let last = { code: '', until: 0 }

/** Hands each scanned code to the part of the cashier that it is meant for. */
export function createScanTaker(cashier: CashierState) {
  const { dialogs, busy, order, goods, discounts, checkout, member, recharge, vouchers, combos } = cashier
  const takers: Record<Exclude<Meaning, 'barcode'>, (code: string) => Promise<unknown>> = {
    member: member.signInByCode,
    balance: checkout.collectByMemberCode,
    redPacket: member.scanRedPacket,
    voucher: (code) => vouchers.scan(code, 'own'),
    douyin: (code) => vouchers.scan(code, 'douyin'),
    payment: checkout.collectByCode,
    recharge: recharge.collectByCode,
    faceToFace: checkout.collectAmountByCode,
    combo: combos.getMealComboInfo,
  }

  return async function take(code: string) {
    const meaning = scanMeaning(dialogs, discounts.discountTypes.value, code)
    const isGoods = meaning === 'barcode' && isBarcode(code)
    const readAt = performance.now()
    if (!isGoods && code === last.code && readAt < last.until) {
      last.until = Math.max(last.until, readAt + sameReading)
      return
    }
    const isPaying = order.served.step === 'paying'
    if (!isPaying && meaning === 'payment' && isVoucherCode(code))
      return notifyWarning('用券请在整单结算时先点“代金券”')
    // The next customer's first goods. Amid quick scans nobody looks up, and they would leave unpaid.
    if (isPaying && isGoods) return notifyWarning('正在收款，刚扫的商品没有计入，请重新扫描', undefined, untilClosed)
    // On whichever bill they came, it could be the wrong one.
    if (isPaying || (collecting.includes(meaning) && isBarcode(code))) return notifyWarning('正在收款，请稍后再扫')
    // Goods that are scanned while others are being ordered stay in the cart.
    if (busy.value && !isGoods) return notifyWarning('上一步还没有完成，请稍后再扫一次')
    if (meaning === 'barcode') return goods.addByBarcode(code)
    const own = (last = { code, until: Infinity })
    await takers[meaning](code)
    // After a slow answer, the impatient second reading is on its way.
    own.until = performance.now() + sameReading
  }
}
