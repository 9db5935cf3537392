/*
 * Describes purchases of coupon packages by status, way of payment and export columns. `unpaidTag`
 * finds those for which no money was taken, and the export uses its title before it falls back on
 * the table of pay types. `isUnpaid` is shared by the tag and by `isRefundable`, so both agree on
 * what an open payment is.
 */
import type { CouponPackageLog } from '@/api/MarketingApi'
import { PackageSaleStatus } from '@/api/codes/marketing'
import { payTypes } from '@/components/codes/payTypes'
import { codeTitle, type CodeEntry, type CodeTable, type IconEntry } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'

const { paid, paying, cancelled, toConfirm, disabled, refunded } = PackageSaleStatus
export const purchaseStatuses: CodeTable = {
  [paid]: { title: '已支付', type: 'success' },
  [paying]: { title: '支付中', type: 'warning' },
  [cancelled]: { title: '已取消', type: 'danger' },
  [toConfirm]: { title: '待确认', type: 'warning' },
  [disabled]: { title: '已禁用', type: 'info' },
  [refunded]: { title: '已退款', type: 'info' },
}
export const filterStatuses = [paid, paying, cancelled, disabled, refunded]

const givenByPlatform = 5
/**
 * Spread last, so that the entry for 0 wins over one that `payTypes` may have.
 */
export const purchasePayTypes: CodeTable<IconEntry> = { ...payTypes, 0: { title: '未支付', icon: 'wxpay' } }

type Payment = Pick<CouponPackageLog, 'pay_types' | 'pay_price'>
/**
 * A price of '0.00' is not unpaid, since nothing was due.
 */
const isUnpaid = ({ pay_types, pay_price }: Payment) => !pay_types && Number(pay_price) > 0

/** The tag of a purchase for which no money was taken. */
export function unpaidTag(purchase: Payment): CodeEntry | undefined {
  // Tested before the price: a package given out by the platform keeps this tag even when its
  // price is 0.
  if (purchase.pay_types === givenByPlatform) return { title: '平台发放', type: 'primary' }
  if (!Number(purchase.pay_price)) return { title: '免费领取', type: 'success' }
  return isUnpaid(purchase) ? { title: '未支付', type: 'warning' } : undefined
}

/**
 * Free purchases pass the first test, so for them it is `pay_id` that decides.
 */
export const isRefundable = (purchase: CouponPackageLog) =>
  !isUnpaid(purchase) && purchase.status !== refunded && !!purchase.pay_id

export const exportColumns: Column<CouponPackageLog>[] = [
  ['订单编号', 'order_number'],
  ['支付单号', 'pay_number'],
  ['券包ID', ({ combo }) => combo?.id ?? '-'],
  ['券包名称', ({ combo }) => combo?.title ?? '-'],
  [
    '购买/领取时间',
    ({ pay_at, created_at }) => (pay_at ? `购买 ${parseTime(pay_at)}` : `领取 ${parseTime(created_at)}`),
  ],
  ['过期时间', ({ end_at }) => (end_at ? parseTime(end_at) : '')],
  ['用户ID', 'uid'],
  ['昵称', ({ member }) => member?.user_name ?? '-'],
  ['手机号', ({ member }) => member?.mobile ?? '-'],
  ['支付方式', (purchase) => unpaidTag(purchase)?.title ?? codeTitle(purchasePayTypes, purchase.pay_types)],
  ['支付金额(元)', ({ pay_price }) => amountToCell(pay_price)],
]
