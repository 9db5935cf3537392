import { expect, it } from 'vitest'
import { certificateTag } from './certificate'

const day = 86400
const now = Date.UTC(2026, 4, 1, 12) / 1000
const entry = (start: number, end: number) => ({
  domain: 'a.cn',
  CDN: '',
  notBefore: now + start * day,
  notAfter: now + end * day,
})

it.each([
  ['a year, with months to go', entry(-100, 265), 'success', '截止时间 2027-01-21'],
  ['a year, in its last 15 days', entry(-351, 14), 'warning', '即将过期 2026-05-15'],
  ['90 days, new', entry(-1, 89), 'warning', '部分机器不受信任 2026-07-29'],
  ['90 days, in its last days', entry(-88, 2), 'warning', '部分机器不受信任 2026-05-03'],
  ['over', entry(-400, -1), 'danger', '已过期 2026-04-30'],
  ['none', { domain: 'a.cn', CDN: '', notInfo: '未找到证书' }, 'danger', '未找到证书'],
])('a certificate for %s', (_what, domain, type, text) => {
  expect(certificateTag(domain, now)).toEqual({ type, text })
})
