import type { DomainEntry } from '@/api/ConfigApi'
import type { ServerAsset } from '@/api/SystemCliApi'
import type { TagType } from '@/core/codeTable'
import { environment } from '@/core/environment'
import { multiply, round } from '@/core/money'
import { parseTime } from '@/core/time'

const mostImages = 80
export const hasTooManyImages = ({ docker }: ServerAsset) => (docker?.Images ?? 0) > mostImages

export const memoryText = (bytes = 0) => `${(bytes / 1000 / 1024 / 1024).toFixed(2)}GB`
export const megabytes = (bytes: number | undefined) => (bytes ? (bytes / 1024 / 1024).toFixed(2) : '-')
export const wholePercent = (part = 0, whole = 0) => (whole ? multiply(round(part / whole), 100) : 0)

export const isOnAlipayCloud = (asset: ServerAsset | undefined) => asset?.docker?.ServerVersion === '支付宝云'

/** The `ip` of such a server holds two words that name its place in that service's console. */
export function alipayCloudPage({ ip }: ServerAsset, imageId?: string): string | undefined {
  const place = ip.split(' ')
  if (place.length !== 2) return undefined
  const path = ['console', ...place, 'service', ...(imageId ? [imageId] : [])]
  return `${environment.alipayCloudConsole}/${path.map(encodeURIComponent).join('/')}`
}

const day = 86400
const shortestTrustedTerm = 188 * day
const expiryWarning = 15 * day

export function certificateTag(
  { notBefore = 0, notAfter, notInfo }: DomainEntry,
  now = Math.floor(Date.now() / 1000),
): { type: TagType; text: string } {
  if (!notAfter || now === notAfter) return { type: 'danger', text: notInfo || '-' }
  const dated = (type: TagType, words: string) => ({ type, text: `${words} ${parseTime(notAfter, '{y}-{m}-{d}')}` })
  if (now > notAfter) return dated('danger', '已过期')
  if (notAfter - notBefore < shortestTrustedTerm) return dated('warning', '部分机器不受信任')
  return now + expiryWarning > notAfter ? dated('warning', '即将过期') : dated('success', '截止时间')
}
