import type { MergeRules } from '@/core/merge'

/** For a form with a bank account: bank and card number are saved together, never one of each edit. */
export const bankDetails: MergeRules = { tied: [['bank_code', 'bank_account']] }
