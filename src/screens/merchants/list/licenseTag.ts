import type { Merchant } from '@/api/MerchantApi'
import type { TagType } from '@/core/codeTable'
import { endOfDay } from '@/core/dateRange'
import { parseTime } from '@/core/time'

/** The state of a shop's business licence. `now` is in Unix seconds. */
export function getBusinessLicenseTag(
  { license_no, license_time }: Pick<Merchant, 'license_no' | 'license_time'>,
  now = Date.now() / 1000,
): { type: TagType; text: string } {
  if (!license_time)
    return license_no ? { type: 'warning', text: '未设置证件过期时间' } : { type: 'danger', text: '未采集证件' }

  const date = parseTime(license_time, '{y}-{m}-{d}')
  // It is valid through its last day, whatever time was stored with it.
  if (endOfDay(0, new Date(license_time * 1000)) / 1000 < now) return { type: 'danger', text: `证件过期 ${date}` }
  return license_no ? { type: 'success', text: `过期时间 ${date}` } : { type: 'warning', text: `证件待完善 ${date}` }
}
