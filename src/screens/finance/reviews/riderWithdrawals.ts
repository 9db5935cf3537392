/*
 * Holds the rules for reviewing riders' withdrawals and the columns of their export. The balances
 * of the rider's areas decide whether approval asks with a warning, and the states from the shared
 * withdrawals module decide whether a request may be rejected. The columns read the rider through
 * ofRider, which covers a deleted account, and leave channel and account to payee.ts.
 */
import type { DelivererWithdrawal } from '@/api/DeliveryApi'
import { WithdrawMethod } from '@/api/codes/money'
import { codeTitle } from '@/core/codeTable'
import type { Cell } from '@/core/excel'
import { amountToCell, type Column } from '@/core/export'
import { decimal, type Amount } from '@/core/money'
import { parseTime } from '@/core/time'
import { payeeAccount, payeeMethod } from './payee'
import { awaitsReceipt, hasFailedPayout, isPending, payoutColumn, withdrawStatuses } from '../shared/withdrawals'

type Rider = NonNullable<DelivererWithdrawal['deliverer']>

export const deletedRider = '已删除配送员'

/**
 * Strictly below zero: a balance of exactly 0 still covers.
 */
export const isOverdrawn = (area: { balance: Amount }) => decimal(area.balance).lt(0)
/** The rider's areas pay for the withdrawal. If one is overdrawn, the request is reviewed alone and with a warning. */
export const isCovered = (row: DelivererWithdrawal) => !row.deliverer?.area_list?.some(isOverdrawn)

/**
 * The warning is put before the same question. A request without a rider or areas counts as
 * covered and gets the plain question.
 */
export const approvalQuestion = (row: DelivererWithdrawal) =>
  `${isCovered(row) ? '' : '配送员所属区域余额小于0，当前操作存在风险，'}确定要通过吗？`

export const mayReject = (row: DelivererWithdrawal) => isPending(row) || hasFailedPayout(row) || awaitsReceipt(row)

/** A failed payout whose tag still reads "审核通过". WeChat's tag tells the failure itself. */
export const needsAttention = (row: DelivererWithdrawal) => hasFailedPayout(row) && row.source !== WithdrawMethod.wechat

/**
 * Lets the column functions take the rider for granted; when there is none, each such cell reads
 * 已删除配送员.
 */
const ofRider = (cell: (rider: Rider) => Cell) => (row: DelivererWithdrawal) =>
  row.deliverer ? cell(row.deliverer) : deletedRider
/**
 * Two areas A and B become [A][B]; a missing or empty list becomes empty text.
 */
const bracketed = (list?: { title: string }[] | null) => (list ?? []).map(({ title }) => `[${title}]`).join('')

const platformColumns: Column<DelivererWithdrawal>[] = [
  ['身份证号', ofRider((rider) => rider.id_card)],
  ['所属区域', ofRider((rider) => bracketed(rider.area_list))],
  ['所属团队', ofRider((rider) => bracketed(rider.team_list))],
]

/**
 * The channel and account columns bypass ofRider, since the payee functions accept a missing
 * rider: the channel then shows without a bank name and the account is empty.
 */
export const exportColumns = (isPlatform: boolean): Column<DelivererWithdrawal>[] => [
  ['提现编号', 'order_number'],
  ['配送员ID', ofRider((rider) => rider.id)],
  ['姓名', ofRider((rider) => rider.names)],
  ['手机号', ofRider((rider) => rider.mobile)],
  ...(isPlatform ? platformColumns : []),
  ['申请时间', (row) => parseTime(row.created_at)],
  ['提现金额', (row) => amountToCell(row.money)],
  ['手续费', (row) => amountToCell(row.fee)],
  ['实际到账', (row) => amountToCell(row.arrive_money)],
  ['提现方式', (row) => payeeMethod(row.source, row.deliverer)],
  ['提现账户', (row) => payeeAccount(row.source, row.deliverer)],
  ['提现状态', (row) => codeTitle(withdrawStatuses, row.status)],
  payoutColumn,
]
