import { CounterDiscount } from '@/api/codes/money'
import { readScannedValue, useScanner } from '@/devices/scanner'
import type { Dialogs } from './session'
import type { CashierState } from './useCashier'

export const readRedPacketId = (code: string) => Number(readScannedValue(code, 'red[_—-]log[_—-]id')) || undefined
export const isVoucherCode = (code: string) => /^\d{12}$|douyin/i.test(code)

/** What a scanned code is taken for depends on what is open; the first rule that holds wins. */
export function scanMeaning(open: Partial<Dialogs>, discountTypes: readonly number[], code = '') {
  const isOn = (kind: number) => discountTypes.includes(kind)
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
export function useScans(cashier: CashierState) {
  const { dialogs, goods, discounts, checkout, member, recharge, vouchers, combos } = cashier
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

  useScanner((code) => void takers[scanMeaning(dialogs, discounts.discountTypes.value, code)](code))
}
