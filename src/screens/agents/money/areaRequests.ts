import type { AgentRecharge, AgentWithdrawal } from '@/api/AgentApi'
import { codeTitle } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { decimal, round, subtract } from '@/core/money'
import { parseTime } from '@/core/time'
import {
  payoutColumn,
  rechargeStatuses,
  requestTitle,
  withdrawMethods,
  withdrawStatuses,
} from '@/screens/finance/shared/withdrawals'

/** A request's `balance` may come with either sign. */
export const amountOf = ({ balance }: AgentRecharge | AgentWithdrawal) => round(decimal(balance).abs().toNumber())

export const withdrawalAmounts = (row: AgentWithdrawal) => ({
  money: amountOf(row),
  fee: row.fee,
  arrive_money: round(subtract(amountOf(row), row.fee)),
})

export const withdrawalTitle = (row: AgentWithdrawal) =>
  requestTitle({ title: row.area?.title || row.names, money: amountOf(row) })

export const withdrawalColumns: Column<AgentWithdrawal>[] = [
  ['提现编号', 'order_number'],
  ['区域ID', (row) => row.area?.id],
  ['区域名称', (row) => row.area?.title],
  ['姓名', 'names'],
  ['手机号', (row) => row.area?.mobile],
  ['申请时间', (row) => parseTime(row.created_at)],
  ['提现金额', (row) => amountToCell(row.money)],
  ['手续费', (row) => amountToCell(row.fee)],
  ['实际到账', (row) => withdrawalAmounts(row).arrive_money],
  ['提现方式', (row) => codeTitle(withdrawMethods, row.source)],
  ['提现状态', (row) => codeTitle(withdrawStatuses, row.status)],
  payoutColumn,
]

export const rechargeColumns: Column<AgentRecharge>[] = [
  ['充值编号', 'order_number'],
  ['区域ID', (row) => row.area?.id],
  ['区域名称', (row) => row.area?.title],
  ['充值时间', (row) => parseTime(row.created_at)],
  ['充值金额', (row) => amountToCell(row.balance)],
  ['充值方式', (row) => codeTitle(withdrawMethods, row.source)],
  ['充值状态', (row) => codeTitle(rechargeStatuses, row.status)],
  ['备注', 'remark'],
]
