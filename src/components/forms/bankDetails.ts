import type { MergeRules } from '@/core/merge'

/** For a form with a bank account: a card number typed here must not join a bank that another window has chosen. */
export const bankDetails: MergeRules = { tied: [['bank_code', 'bank_account']] }
