/*
 * Makes sure that a policy without cover times is exported with a dash.
 */
import { expect, it } from 'vitest'
import type { InsurancePolicy } from '@/api/OpenApi'
import { exportColumns } from './policies'

it('a refused policy is exported without times', () => {
  // Finds the column by its title, so the two must change together.
  const [, cover] = exportColumns.find(([title]) => title === '保单时间')!
  const refused = { status: 11, insuranceStartAt: 0, insuranceEndAt: 0 } as InsurancePolicy
  expect(typeof cover === 'function' && cover(refused, 0)).toBe('-')
})
