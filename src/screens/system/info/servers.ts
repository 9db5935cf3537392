/*
 * Helpers that judge and describe a server: its images, its memory and load, and its page in the
 * cloud console.
 */
import type { ServerAsset } from '@/api/SystemCliApi'
import { environment } from '@/core/environment'
import { multiply, round } from '@/core/money'

const mostImages = 80
export const hasTooManyImages = ({ docker }: ServerAsset) => (docker?.Images ?? 0) > mostImages

export const memoryText = (bytes = 0) => `${(bytes / 1000 / 1024 / 1024).toFixed(2)}GB`
export const megabytes = (bytes: number | undefined) => (bytes ? (bytes / 1024 / 1024).toFixed(2) : '-')
/**
 * `round` comes before the multiplication, so the result is whole: 1 of 3 becomes 0.33, then 33.
 * Without a whole it is 0.
 */
export const wholePercent = (part = 0, whole = 0) => (whole ? multiply(round(part / whole), 100) : 0)

export const isOnAlipayCloud = (asset: ServerAsset | undefined) => asset?.docker?.ServerVersion === '支付宝云'

/** The `ip` of such a server holds two words that name its place in that service's console. */
export function alipayCloudPage({ ip }: ServerAsset, imageId?: string): string | undefined {
  const place = ip.split(' ')
  if (place.length !== 2) return undefined
  // Each part is encoded by itself, so a slash within a word can't open a further path segment.
  const path = ['console', ...place, 'service', ...(imageId ? [imageId] : [])]
  return `${environment.alipayCloudConsole}/${path.map(encodeURIComponent).join('/')}`
}
