/*
 * Checks the tag for a business licence against a fixed present, noon on 15 June 2026.
 */
import { expect, test } from 'vitest'
import { getBusinessLicenseTag } from './licenseTag'

/**
 * Month 5 is June, as months count from 0.
 */
const noon = (year: number) => new Date(year, 5, 15, 12).getTime() / 1000

// The third licence ends at midnight, twelve hours before the present, yet still counts as valid
// that day.
test.each([
  ['A1', noon(2025), 'danger', '证件过期 2025-06-15'],
  ['', noon(2025), 'danger', '证件过期 2025-06-15'],
  ['A1', noon(2026) - 12 * 3600, 'success', '过期时间 2026-06-15'],
  ['A1', noon(2030), 'success', '过期时间 2030-06-15'],
  ['A1', 0, 'warning', '未设置证件过期时间'],
  ['', noon(2030), 'warning', '证件待完善 2030-06-15'],
  [undefined, undefined, 'danger', '未采集证件'],
])('licence "%s" until %s', (license_no, license_time, type, text) => {
  expect(getBusinessLicenseTag({ license_no, license_time }, noon(2026))).toEqual({ type, text })
})
