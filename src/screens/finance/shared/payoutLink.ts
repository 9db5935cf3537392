import { WithdrawPayoutStatus } from '@/api/codes/money'
import { appLink } from '@/store/appLinks'
import { payoutOf, type WithdrawState } from './withdrawals'

const detailPages = {
  rider: ['pages/auth/withdrawDetail', 'rider'],
  merchant: ['pages/auth/withdrawDetail', 'merchant'],
  promoter: ['pages/auth/scrm/withdrawDetail', 'customer'],
} as const

/** The payee's own page of a payout that is under way; empty otherwise. The screen calls `loadAppURL` once. */
export function payoutLink(row: WithdrawState & { order_number: string }, payee: keyof typeof detailPages) {
  if (payoutOf(row) !== WithdrawPayoutStatus.running) return ''
  const [page, app] = detailPages[payee]
  return appLink(`${page}?order_number=${encodeURIComponent(row.order_number)}`, app)
}
