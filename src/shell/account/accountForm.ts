import type { AdminInfo, ProfileForm } from '@/api/AdminApi'

export type AccountForm = Required<Omit<ProfileForm, 'bank_code' | 'bank_account'>> & {
  bank_code?: number
  bank_account?: string
}

/** The stored account as the form shows it. Only shops are paid to a bank account here. */
export const accountToForm = (
  { names, role, avatar, mobile, ali_account, wx_work_id, webhook, bank_code, bank_account }: AdminInfo,
  hasBank: boolean,
): AccountForm => ({
  name: names,
  role,
  avatar,
  mobile,
  ali_account,
  wx_work_id: wx_work_id ?? '',
  webhook: webhook ?? '',
  ...(hasBank && { bank_code: Number(bank_code) || undefined, bank_account }),
  old_password: '',
  password: '',
  confirm: '',
})

/** Why the passwords can't be saved as they stand, or nothing. */
export function passwordError({
  password,
  confirm,
  old_password,
}: Pick<AccountForm, 'password' | 'confirm' | 'old_password'>): string {
  if (password !== confirm) return '两次密码输入不一致'
  return password && !old_password ? '请输入旧密码' : ''
}

/** What is sent: without a new password, no password at all. */
export function sentProfile({ old_password, password, confirm, ...profile }: AccountForm): ProfileForm {
  return password ? { ...profile, old_password, password, confirm } : profile
}
