import { digestPasswords } from '@/core/password'
import { request, type ItemResult, type ListResult, type Paging } from '@/core/request'

/** With `code`, the code of an SMS, `account` is the mobile number. */
export interface LoginCredentials { account: string; password?: string; code?: string }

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
  bank_code: string
  bank_account: string
  /** Enterprise WeChat id, empty when none. */
  wx_work_id?: string
  /** Key of the notification robot, empty when none. */
  webhook?: string
  /** What an agent can withdraw. */
  balance?: number
}
