import { sendSmsCode } from '@/api/AdminApi'
import type { SystemConfig } from '@/api/ConfigApi'
import { sendMerchantSmsCode } from '@/api/MerchantApi'
import type { OtherAccount } from '@/core/request'
import type { Source } from '@/core/routeTypes'

type Setting = keyof SystemConfig['sys']

export interface LoginPage {
  heading: string
  sendCode: (query: { mobile: string }, as: OtherAccount) => Promise<unknown>
  /** Blanks around account and password are dropped as somebody types. */
  trims: boolean
  logoFit: 'cover' | 'contain'
  poster: { setting: Setting; usual: string }
  /** A film plays behind the form; without one the poster stands beside it. */
  film?: { setting: Setting; usual: string }
  /** The address may bring the mobile number. */
  takesMobile?: boolean
}

/** What the three login pages have of their own. */
export const loginPages: Record<Source, LoginPage> = {
  SYS: {
    heading: '登录',
    sendCode: sendSmsCode,
    trims: true,
    logoFit: 'cover',
    poster: { setting: 'sys_login_poster', usual: '/login-poster.webp' },
    film: { setting: 'sys_login_video', usual: 'assets/ui/login.mp4' },
  },
  AGENT: {
    heading: '登录',
    sendCode: sendSmsCode,
    trims: false,
    logoFit: 'contain',
    poster: { setting: 'sys_agent_poster', usual: 'assets/ui/merchant.png' },
  },
  MERCHANT: {
    heading: '商户登录',
    sendCode: sendMerchantSmsCode,
    trims: false,
    logoFit: 'contain',
    poster: { setting: 'sys_merchant_poster', usual: 'assets/ui/merchant.png' },
    takesMobile: true,
  },
}

const rules = {
  account: [[(text: string) => text.length > 0, '请输入用户名']],
  password: [[(text: string) => text.length >= 6, '密码不得少于6位']],
  mobile: [
    [(text: string) => text.length > 0, '请输入手机号'],
    [(text: string) => text.length === 11, '请输入正确的手机号'],
  ],
  code: [
    [(text: string) => text.length > 0, '请输入验证码'],
    [(text: string) => text.length === 6, '请输入正确的验证码'],
  ],
} as const

export type FieldName = keyof typeof rules

/** What is wrong with a field, or nothing. */
export const validateField = (field: FieldName, text: string): string =>
  rules[field].find(([holds]) => !holds(text))?.[1] ?? ''
