import { digestPasswords } from '@/core/password'
import { request, type ItemResult, type ListResult, type Money, type OtherAccount, type Paging } from '@/core/request'

/** With `code`, the code of an SMS, `account` is the mobile number. */
export interface LoginCredentials {
  account: string
  password?: string
  code?: string
}

export interface AdminInfo {
  id: number
  /** Permission codes; "admin" passes every test. */
  roles: string[]
  names: string
  avatar: string
  mobile: string
  /** Role key, such as "superClerk" or "mClerk". */
  role: string
  ali_account: string
  /** One of `BankCode`; empty when none. */
  bank_code: number | string
  bank_account: string
  /** Enterprise WeChat id, empty when none. */
  wx_work_id?: string
  /** Key of the notification robot, empty when none. */
  webhook?: string
  /** What an agent can withdraw. */
  balance?: Money
}

/** What an account changes of itself; a new `password` needs the old one. */
export type ProfileForm = Partial<Omit<AdminInfo, 'id' | 'roles' | 'names' | 'balance'>> & {
  name: string
  password?: string
  old_password?: string
  confirm?: string
}

export interface Admin {
  id: number
  names: string
  avatar: string
  mobile: string
  /** The title of the role `rid`. */
  role: string
  rid: number
  /** The service areas of an agent's account. */
  area_ids: number[]
  /** 1: came with the installation and stays. */
  initial: number
}
export type AdminForm = Partial<Admin> & { password?: string; confirm?: string }

export interface OperateLog {
  id: number
  /** Stands in for an empty `id`. */
  ids?: string
  created_at: number
  /** 1 shop, 2 system, 6 agent. */
  operator_type: number
  /** 1 system, 2 shops, 4 members. */
  operate_type: number
  /** 1 ordinary, 2 warning, 3 urgent. */
  level: number
  ip: string
  remark: string
  member?: { id: number; user_name: string; real_name: string; avatar: string; mobile: string }
  admin?: { id: number; names: string; avatar: string; mobile: string }
  clerk?: { id: number; names: string; nick_name: string; avatar: string; mobile: string }
}
export interface OperateLogQuery extends Paging {
  operator_type?: number
  start_at?: number
  end_at?: number
  merchant_title?: string
  merchant_id?: string
  clerk_id?: string
  ip?: string
  keyword?: string
}

export const login = (credentials: LoginCredentials, as?: OtherAccount) =>
  request<{ token: string }>({
    url: 'admin/login',
    method: 'POST',
    // Whoever got no answer simply signs in again.
    acts: false,
    data: digestPasswords(credentials),
    as,
  })
/** A fresh `token` replaces the one in use. */
export const fetchAdminInfo = (as?: OtherAccount) =>
  request<{ info?: AdminInfo; token?: string }>({ url: 'admin/info', as })
/** Whether the sign-in still holds. */
export const checkAdminInfo = () => request<{ token?: string }>({ url: 'admin/info', quiet: true })
export const logout = () => request({ url: 'admin/logout', acts: true })
/** Without a number the back end chooses who receives the code. */
export const sendSmsCode = (query?: { mobile: string }, as?: OtherAccount) =>
  request({ url: 'admin/sms', params: query, as, acts: true })
export const updateAdminInfo = (profile: ProfileForm) =>
  request({ url: 'admin/info', method: 'PUT', data: digestPasswords(profile, 'old_password', 'confirm') })

export const fetchAdminList = (query: Paging) => request<ListResult<Admin>>({ url: 'admin/adminList', params: query })
export const createAdmin = (admin: AdminForm) =>
  request<ItemResult<Admin>>({ url: 'admin/admin', method: 'POST', data: digestPasswords(admin, 'confirm') })
export const updateAdmin = (admin: AdminForm) =>
  request({ url: 'admin/admin', method: 'PUT', data: digestPasswords(admin, 'confirm') })
export const removeAdmin = (id: number) => request({ url: 'admin/admin', method: 'DELETE', params: { id } })

export const fetchOperateLogFilter = (query: OperateLogQuery) =>
  request<ListResult<OperateLog>>({ url: 'admin/operateLogFilter', params: query })
export const fetchSystemLogsList = () => request<{ file: string; label: string }[]>({ url: 'system/logsList' })
/** Every line is the JSON text of one record. */
export const fetchSystemLogs = (query: { file: string }) =>
  request<{ logs?: string[] }>({ url: 'system/logs', params: query, large: true })
