import { decimalText } from '@/core/decimalText'
import { decimal, round, type Amount } from '@/core/money'

const largestAmount = 99999999.99
const cappedAmount = 99999999

/** What a typed withdrawal amount means. An empty field counts as 0; other text that is no number, as nothing. */
export function parseWithdrawal(typed: string): { amount: number | undefined; isMalformed: boolean } {
  const text = decimalText(typed)
  const isMalformed = Number.isNaN(parseFloat(text))
  const value = Number(text)
  if (Number.isNaN(value)) return { amount: undefined, isMalformed }
  return { amount: value > largestAmount ? cappedAmount : round(Math.max(0, value)), isMalformed }
}

export const exceeds = (amount: Amount, balance: Amount) => decimal(amount).gt(decimal(balance))

export function withdrawalProblem(
  { balance: amount, source }: { balance?: number; source?: number },
  available: Amount,
) {
  if (!source) return '请选择提现方式'
  if (!amount) return '请输入提现金额'
  return exceeds(amount, available) ? '超出可提现金额' : undefined
}
