import type { LinkCode } from '@/api/records/merchantSettings'
import { LinkKind } from '@/api/codes/promotion'
import type { CodeTable } from '@/core/codeTable'
import { parseTime } from '@/core/time'

export const linkCodeTypes: CodeTable = {
  [LinkKind.short]: { title: '短链接' },
  [LinkKind.follow]: { title: '关注二维码' },
  [LinkKind.miniProgram]: { title: '小程序码' },
  [LinkKind.aggregated]: { title: '聚合码' },
  [LinkKind.acquisition]: { title: '爆客码' },
}
export const linkCodeOrder = [
  LinkKind.short,
  LinkKind.follow,
  LinkKind.miniProgram,
  LinkKind.aggregated,
  LinkKind.acquisition,
]

export const linkTitle = (link: LinkCode) => link.title || '未命名链接'
export const expiryText = ({ expiration_time: at = 0 }: LinkCode) => (at > 0 ? parseTime(at) : '永久')

/** The extra values count as the record's own, but never as its id. */
export const withExtras = (link: LinkCode): LinkCode => ({ ...link, ...link.msg, id: link.id })

/** The list has a short link's key in `path` and its target in `code`; the form has them the other way round. */
export const exchangeTarget = (link: LinkCode): LinkCode =>
  link.types === LinkKind.short ? { ...link, path: link.code ?? '', code: link.path } : link

export const unlimitedDays = 99999
export const maxExpirationTime = (types: number) => (types === LinkKind.follow ? 30 : unlimitedDays)

/** A stored expiry as the form's days: 0 for never, nothing once it has passed. */
export function remainingDays(expiresAt = 0, now = Date.now()): number | undefined {
  if (!(expiresAt > 0)) return 0
  const days = Math.ceil((expiresAt - now / 1000) / 86400)
  return days > 0 ? days : undefined
}

export function validateMinMax({ min, max }: { min?: number; max?: number }): string {
  if (!min || !max) return '请输入起始号码和结束号码'
  return max < min ? '结束号码不能小于起始号码' : ''
}

/** The shop that a target leads to; 0 for none. */
export function merchantIdIn(path = ''): number {
  const value = /merchant_id=([^&]+)/i.exec(path)?.[1] ?? ''
  return parseInt(new URLSearchParams(`id=${value}`).get('id')!) || 0
}
