/*
 * Holds the export columns of merchants' withdrawals and top-ups, and the rule for when a
 * withdrawal may be rejected. Both exports share the shop and fee columns; they differ in the
 * field with the payment channel, which is source for a withdrawal and pay_types for a top-up.
 * Cells about a merchant or clerk who is gone say so instead of staying blank.
 */
import type { MerchantRecharge, MerchantWithdrawal } from '@/api/MerchantApi'
import { WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { codeTitle } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'
import { payeeAccount, payeeMethod } from './payee'
import {
  awaitsReceipt,
  isPending,
  payoutColumn,
  payoutOf,
  rechargeStatuses,
  withdrawStatuses,
} from '../shared/withdrawals'

export type MerchantRequest = MerchantWithdrawal | MerchantRecharge

/**
 * One of the three conditions is enough. A failed payout counts only until the request itself has
 * the status failed.
 */
export const mayReject = (row: MerchantWithdrawal) =>
  isPending(row) ||
  (payoutOf(row) === WithdrawPayoutStatus.failed && row.status !== WithdrawStatus.failed) ||
  awaitsReceipt(row)

const deletedClerk = '店员已删除'
/**
 * An id without its clerk means a deleted one. A request that never had a clerk_id is not lost,
 * and its name cell stays empty.
 */
const hasLostClerk = (row: MerchantRequest) => !row.clerk && !!row.clerk_id
const ofShop = (field: 'id' | 'title' | 'mobile') => (row: MerchantRequest) =>
  row.merchant ? row.merchant[field] : '商户已删除'
/**
 * Only the bank channel needs the clerk, whose bank is part of the text. The other channels keep
 * their plain name even when the clerk is gone.
 */
const methodOf = (row: MerchantRequest, method: number) =>
  method === WithdrawMethod.bank && hasLostClerk(row) ? deletedClerk : payeeMethod(method, row.clerk)

const shopColumns: Column<MerchantRequest>[] = [
  ['商户ID', ofShop('id')],
  ['商户名称', ofShop('title')],
  ['姓名', (row) => (hasLostClerk(row) ? deletedClerk : row.clerk?.real_name)],
  ['手机号', ofShop('mobile')],
]
/**
 * Kept apart from the shop columns because the top-up export can go without them.
 */
const feeColumns: Column<MerchantRequest>[] = [
  ['手续费', (row) => amountToCell(row.fee)],
  ['实际到账', (row) => amountToCell(row.arrive_money)],
]

export const withdrawalColumns = [
  ['提现编号', 'order_number'],
  ...shopColumns,
  ['申请时间', (row) => parseTime(row.created_at)],
  ['提现金额', (row) => amountToCell(row.money)],
  ...feeColumns,
  ['提现方式', (row) => methodOf(row, row.source)],
  ['提现账户', (row) => payeeAccount(row.source, row.clerk)],
  ['提现状态', (row) => codeTitle(withdrawStatuses, row.status)],
  payoutColumn,
] as Column<MerchantWithdrawal>[]

export const rechargeColumns = ({ withFees }: { withFees: boolean }) =>
  [
    ['充值编号', 'order_number'],
    ['交易号', 'transation_id'],
    ...shopColumns,
    ['充值时间', (row) => parseTime(row.created_at)],
    ['充值金额', (row) => amountToCell(row.money)],
    ...(withFees ? feeColumns : []),
    ['充值方式', (row) => methodOf(row, row.pay_types)],
    ['充值账户', (row) => payeeAccount(row.pay_types, row.clerk)],
    ['充值状态', (row) => codeTitle(rechargeStatuses, row.status)],
  ] as Column<MerchantRecharge>[]
