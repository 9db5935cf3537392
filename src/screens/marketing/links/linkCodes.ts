import type { LinkCode } from '@/api/records/merchantSettings'
import type { CodeTable } from '@/core/codeTable'
import { parseTime } from '@/core/time'

export const linkKind = { short: 50, follow: 33, miniProgram: 32, aggregated: 34, acquisition: 40 }
export const linkCodeTypes: CodeTable = {
  50: { title: '短链接' },
  33: { title: '关注二维码' },
  32: { title: '小程序码' },
  34: { title: '聚合码' },
  40: { title: '爆客码' },
}
export const linkCodeOrder = [50, 33, 32, 34, 40]

export const linkTitle = (link: LinkCode) => link.title || '未命名链接'
export const expiryText = ({ expiration_time: at = 0 }: LinkCode) => (at > 0 ? parseTime(at) : '永久')

/** The extra values count as the record's own, but never as its id. */
export const withExtras = (link: LinkCode): LinkCode => ({ ...link, ...link.msg, id: link.id })

/** The list has a short link's key in `path` and its target in `code`; the form has them the other way round. */
export const exchangeTarget = (link: LinkCode): LinkCode =>
  link.types === linkKind.short ? { ...link, path: link.code ?? '', code: link.path } : link

export const unlimitedDays = 99999
export const maxExpirationTime = (types: number) => (types === linkKind.follow ? 30 : unlimitedDays)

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
