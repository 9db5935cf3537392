import { CounterDiscount } from '@/api/codes/money'
import { notifyWarning } from '@/core/notice'
import { readScannedValue } from '@/devices/scanner'
import type { Dialogs } from './session'
import type { CashierState } from './useCashier'

export const readRedPacketId = (code: string) => Number(readScannedValue(code, 'red[_—-]log[_—-]id')) || undefined
export const isVoucherCode = (code: string) => /^\d{12}$|douyin/i.test(code)
/** Payment codes and links are longer. */
const isShort = (code: string) => /^[\w-]{1,15}$/.test(code)

/** What a scanned code is taken for depends on what is open; the first rule that holds wins. */
export function scanMeaning(open: Partial<Dialogs>, discountTypes: readonly number[], code = '', isPaying = false) {
  const isOn = (kind: number) => discountTypes.includes(kind)
  // Whoever pays has shown what he has: these are the next guest's goods.
  if (isPaying && isShort(code)) return 'barcode'
  // The choice between the ways of signing in offers the scan, too. A member code taken for a payment would pay the bill.
  if (open.showScanMemberCodeDialog || open.showMemberLoginMethodDialog) return 'member'
  if (open.showPayOrderDialog) {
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

/** Hands each scanned code to the part of the cashier that it is meant for. */
export function createScanTaker(cashier: CashierState) {
  const { dialogs, busy, order, goods, discounts, checkout, member, recharge, vouchers, combos } = cashier
  const takers: Record<ReturnType<typeof scanMeaning>, (code: string) => unknown> = {
    member: member.signInByCode,
    balance: checkout.payByMemberCode,
    redPacket: member.scanRedPacket,
    voucher: (code) => vouchers.scan(code, 'own'),
    douyin: (code) => vouchers.scan(code, 'douyin'),
    payment: checkout.chargeByCode,
    recharge: recharge.chargeByCode,
    faceToFace: checkout.chargeFaceToFace,
    combo: combos.getMealComboInfo,
    barcode: goods.addByBarcode,
  }
  /** What was scanned for the action that runs now. */
  let underWay = ''

  return async function take(code: string) {
    const isPaying = order.served.step === 'paying'
    const meaning = scanMeaning(dialogs, discounts.discountTypes.value, code, isPaying)
    if (meaning === 'barcode') return void (await takers.barcode(code))
    if (busy.value) {
      // The scanner has beeped. Only the second reading of the same code needs no answer.
      if (code !== underWay) notifyWarning(isPaying ? '正在收款，请稍候' : '上一步还没有完成，请稍后再扫一次')
      return
    }
    underWay = code
    await takers[meaning](code)
    underWay = ''
  }
}
