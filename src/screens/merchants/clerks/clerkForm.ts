/*
 * Starting values and checks for the form of a clerk. Both checks return the message to show, or
 * undefined when the input may stand.
 */
import type { Clerk } from '@/api/MerchantApi'

/** An empty password keeps the stored one. */
export type ClerkForm = Partial<Clerk> & { password?: string; confirm?: string }

const shortestPassword = 6

/**
 * A function, so that each form gets its own notify_channel list.
 */
export const blankClerk = (): ClerkForm => ({
  real_name: '',
  avatar: '',
  names: '',
  password: '',
  confirm: '',
  mobile: '',
  status: 1,
  member_id: 0,
  notify_channel: [],
  sync_scrm: 2,
})

/** What belongs to one person. */
export const noAccounts: ClerkForm = {
  mobile: '',
  wx_work_id: undefined,
  ali_account: undefined,
  bank_code: undefined,
  bank_account: undefined,
}

/**
 * "12345" is refused and "123456" passes; an empty password passes too.
 */
export const passwordError = ({ password }: ClerkForm) =>
  password && password.length < shortestPassword ? '密码不能少于6位' : undefined

/**
 * A missing field counts as empty, so two untouched fields agree.
 */
export const confirmationError = ({ password = '', confirm = '' }: ClerkForm) =>
  password === confirm ? undefined : '两次密码不相同'
