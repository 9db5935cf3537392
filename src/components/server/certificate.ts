import type { DomainEntry } from '@/api/ConfigApi'
import { parseTime } from '@/core/time'

const day = 86400
/** Some devices don't trust certificates that are issued for a shorter time. */
const trustedSpan = 188 * day
const warnAhead = 15 * day

/** How a domain's certificate stands, in words and in the colour of a tag. */
export function certificateTag(
  { notBefore = 0, notAfter, notInfo = '' }: DomainEntry,
  now = Date.now() / 1000,
): { type: 'success' | 'warning' | 'danger'; text: string } {
  if (!notAfter || now === notAfter) return { type: 'danger', text: notInfo }
  const date = parseTime(notAfter, '{y}-{m}-{d}')
  if (now > notAfter) return { type: 'danger', text: `已过期 ${date}` }
  if (notAfter - notBefore < trustedSpan) return { type: 'warning', text: `部分机器不受信任 ${date}` }
  if (now + warnAhead > notAfter) return { type: 'warning', text: `即将过期 ${date}` }
  return { type: 'success', text: `截止时间 ${date}` }
}
