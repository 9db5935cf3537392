import { WithdrawMethod } from '@/api/codes/money'
import type { Fact } from '@/components/cells/HoverCard.vue'
import { BankCode } from '@/components/codes/bankCodes'
import { codeTitle } from '@/core/codeTable'
import { withdrawMethods } from '../shared/withdrawals'

/** Where a rider or clerk is paid. */
export interface Payee {
  mobile?: string
  h5_wx_openid?: string
  ali_account?: string
  bank_code?: number
  bank_account?: string
}

const bankName = ({ bank_code }: Payee) => BankCode.find(({ value }) => value === bank_code)?.label ?? '-'

export const payeeFacts = (payee: Payee): Fact[] => [
  ['微信OPENID', payee.h5_wx_openid || '未绑定'],
  ['支付宝账号', payee.ali_account || '未绑定'],
  ['银行账号', payee.bank_account ? `${bankName(payee)} - ${payee.bank_account}` : '未绑定'],
]

/** For exports: the channel, with the bank's name for a card. */
export function payeeMethod(source: number, payee: Payee | null | undefined) {
  const method = codeTitle(withdrawMethods, source)
  return payee && source === WithdrawMethod.bank ? `${method} ${bankName(payee)}` : method
}

/** For exports: the account that the channel pays into. */
export function payeeAccount(source: number, payee: Payee | null | undefined) {
  const accounts: Record<number, string | undefined> = {
    [WithdrawMethod.alipay]: payee?.ali_account,
    [WithdrawMethod.wechat]: payee?.mobile,
    [WithdrawMethod.bank]: payee?.bank_account,
  }
  return accounts[source] ?? ''
}
