/*
 * Brings vouchers from a code into the order and back out again. A scanned or typed code is looked
 * up, and what it finds joins one of two lists shared with the discounts, by source; a typed code
 * that turns out to be a set meal is handed to the set-meal dialog instead. Verification sends one
 * voucher or the ticked Douyin ones, and they leave their list only after the request has
 * succeeded.
 */
import { fetchSetMeal, refundOrderPart, type ComboCoupon, type OrderGoodsLine } from '@/api/OrderApi'
import { ComboType } from '@/api/codes/order'
import { rowsIn } from '@/core/list'
import { notifyInfo, notifySuccess, notifyWarning } from '@/core/notice'
import { LostAnswer } from '@/core/request'
import { countVouchers } from '../order/orderedLines'
import type { OrderState } from '../order/useOrder'
import { isVoucherCode } from '../scans'
import type { DiscountState, ScannedVoucher } from '../pay/useDiscounts'
import type { Session } from '../session'
import type { ComboUse } from './combos'
import type { CombosState } from './useCombos'
import { lookupKind, verify } from './verify'

export type VoucherSource = 'own' | 'douyin'

/**
 * Strips the marks that only the screen needs, so the request carries the coupon's own fields. A
 * voucher counts as one use.
 */
const useOf = ({ checked: _, loading: __, doubtedAfter: ___, ...coupon }: ScannedVoucher): ComboUse => ({
  set_meal: coupon,
  set_meal_id: coupon.id,
  set_meal_number: coupon.set_meal_number,
  times_used: 1,
})

/** The shop's own vouchers and Douyin coupons: scanned, listed, then verified into the order. */
export function useVouchers(
  { dialogs, guarded }: Session,
  order: OrderState,
  { scanned }: DiscountState,
  combos: CombosState,
) {
  function closePrompts() {
    dialogs.showScanCouponDialog = dialogs.showScanDouYinCouponDialog = dialogs.showScanRedDialog = false
  }

  // Adds coupons to a list, or tells why not. The kind is judged by the first coupon alone, and
  // the prompts close only when something was added.
  function listCoupons(coupons: ComboCoupon[], source: VoucherSource) {
    const [first] = coupons
    if (!first) return notifyWarning('没有找到该券码')
    if (first.set_meal_type !== ComboType.voucher) {
      const kind = first.set_meal_type === ComboType.timesCard ? '次卡' : '团购券'
      return notifyWarning(`${kind}请在套餐验券时使用`)
    }
    // The coupon itself outranks the prompt it was scanned in: one with a `tt_id` lands in the
    // Douyin list even when the source was the shop's own.
    const kept = first.tt_id ? 'douyin' : source
    const list = scanned[kept]
    // Compared by number, because a second lookup brings new objects for the same coupons.
    const fresh = coupons.filter((coupon) => !list.some((one) => one.set_meal_number === coupon.set_meal_number))
    if (!fresh.length) return notifyInfo('已添加过该券码了哦~')
    // Those that were bought with the scanned one needn't be used now.
    list.push(...fresh.map((coupon) => ({ ...coupon, checked: coupon === first })))
    closePrompts()
  }

  async function scan(code: string, source: VoucherSource) {
    // A code of another form is turned down without a request.
    if (isVoucherCode(code)) return listCoupons(rowsIn(await fetchSetMeal({ set_meal_number: code })), source)
    dialogs.showScanCouponDialog = false
    notifyWarning(source === 'own' ? '请扫描正确的代金券码～' : '请扫描正确的抖音券码～')
  }

  /** A typed Douyin code may be of a set meal too, whose goods are chosen in the verification dialog. */
  async function lookUpTyped(code: string) {
    if (!code) return notifyInfo('请先扫码或输入券码')
    const coupons = rowsIn(await fetchSetMeal({ set_meal_number: code, types: lookupKind.douyin }))
    // An empty answer goes this way too, since `listCoupons` has the message for it.
    if (!coupons[0] || coupons[0].set_meal_type === ComboType.voucher) return listCoupons(coupons, 'douyin')
    combos.showCoupons(coupons, code, lookupKind.douyin)
    closePrompts()
    dialogs.showMealComboDialog = true
  }

  function remove(voucher: ScannedVoucher, source: VoucherSource) {
    scanned[source] = scanned[source].filter(({ set_meal_number }) => set_meal_number !== voucher.set_meal_number)
  }

  // Sends the vouchers in one request and marks them as loading meanwhile. Errors are thrown on,
  // so the callers' removal from the list is skipped.
  async function verifyAll(vouchers: ScannedVoucher[], set_meal_number: string) {
    // Counted before sending, as the order may hold more vouchers afterwards.
    const before = countVouchers(order.served.order)
    for (const voucher of vouchers) voucher.loading = true
    try {
      await verify(order, { set_meal_number, set_meal_list: vouchers.map(useOf) })
    } catch (error) {
      // Only a lost answer leaves a doubt. The first count is kept: if it was 2 and a later try
      // starts from 3, `doubtedAfter` remains 2.
      if (error instanceof LostAnswer) for (const voucher of vouchers) voucher.doubtedAfter ??= before
      throw error
    } finally {
      for (const voucher of vouchers) voucher.loading = false
    }
  }

  async function handleVerifyVoucher(voucher: ScannedVoucher, source: VoucherSource) {
    await verifyAll([voucher], voucher.set_meal_number)
    remove(voucher, source)
  }

  async function handleVerifyVoucherList() {
    const ticked = scanned.douyin.filter(({ checked }) => checked)
    if (!ticked.length) return notifyInfo('请勾选需要核销的代金券')
    // No single number names this request; the numbers inside the list do, as `verify` drops empty
    // keys.
    await verifyAll(ticked, '')
    // The whole list goes, the unticked vouchers included.
    scanned.douyin = []
  }

  /** A voucher is a line of the order, and goes back as any other line does. */
  async function withdraw({ id, goods_count }: OrderGoodsLine) {
    // Needs an order being served. The full count of the line is refunded, so no part of it
    // remains.
    await refundOrderPart({ id: order.served.order!.id, goods: { [id]: goods_count } })
    await order.getOrderInfo()
    notifySuccess('已撤销使用')
  }

  return {
    remove,
    scan: guarded(scan),
    lookUpTyped: guarded(lookUpTyped),
    handleVerifyVoucher: guarded(handleVerifyVoucher),
    handleVerifyVoucherList: guarded(handleVerifyVoucherList),
    withdraw: guarded(withdraw),
  }
}
