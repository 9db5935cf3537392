/*
 * Checks the pure rules behind the shop settings: which account settings are refused and with
 * which message, how they are read and sent, what a shop takes over from a brand store, how an
 * Alipay application is merged, and that the table of industries is whole. No case calls the back
 * end.
 */
import { describe, expect, it } from 'vitest'
import type { Merchant, MerchantAccountConfig } from '@/api/MerchantApi'
import type { CpsMerchant } from '@/api/OpenApi'
import { blankConfig, configProblem, configToForm, configToSend } from './accountConfig'
import { alipayApplication } from './alipayShop'
import { coveredMerchant, distanceText } from './brandStores'
import { IndustryCategory } from './industryCategories'

/**
 * Valid as it stands, so each case shows the effect of its own fields. The spread is shallow: a
 * case that gives `pick_up_rake: {}` thereby removes the method.
 */
const config = (fields: object = {}): MerchantAccountConfig => ({
  ...blankConfig(),
  delivery_work_at: [{ s: '09:00', e: '21:00' }],
  pick_up_rake: { rake_method: 1 },
  ...fields,
})
/**
 * A ladder step without a price. A price of 0, as in the second case below, counts as filled in.
 */
const gap = [{ price: '', percent: 5 }]

describe('shop settings', () => {
  // The order of the checks matters here. A takeout gap is reported before the missing pick-up
  // method, that method before a gap in `fpay_rake`, and a gap in `store_rake` before the missing
  // zones.
  it.each<[object, string | undefined]>([
    [{ rake_type: 2, rake_balance: gap, pick_up_rake: {} }, '抽成不能为空'],
    [{ rake_type: 2, rake_balance: [{ price: 0, percent: 0 }] }, undefined],
    [{ pick_up_rake: {}, fpay_rake: { rake_method: 2, rake_balance: gap } }, '请选择自取订单抽成方式'],
    [{ pick_up_rake: {}, cps_mch_id: 12 }, undefined],
    [{ store_rake: { rake_method: 2, rake_balance: gap }, deliver_type: 3 }, '抽成不能为空'],
    [{ deliver_type: 3 }, '请设置区域'],
  ])('%j is refused with %s', (fields, message) => {
    expect(configProblem(config(fields))?.problem).toEqual(message && { type: 'error', message })
  })

  it('counts a stored 0 as missing, and keeps a brand store separate', () => {
    const zeros = { withdraw_min: 0, rake_type: 0, is_purchase: 0, is_separate: 0, delivery_work_at: [] }
    expect(configToForm(config(zeros), false)).toMatchObject({
      withdraw_min: 1,
      rake_type: 1,
      is_purchase: 1,
      is_separate: 2,
      delivery_work_at: [{ s: '', e: '', week_list: [] }],
    })
    // `blankConfig` has the flag off, so the 1 can only come from the brand store's id.
    expect(configToForm(config({ cps_mch_id: 12 }), false).is_separate).toBe(1)
  })

  it('sends the edited shop, no empty store id, and no pick-up commission for a brand store', () => {
    expect(configToSend(config({ cps_mch_id: 0 }), 7)).not.toHaveProperty('cps_mch_id')
    expect(configToSend(config({ cps_mch_id: 12, pick_up_rake: {} }), 7)).toMatchObject({
      id: 7,
      cps_mch_id: 12,
      pick_up_rake: { rake_method: 1, rake_fix: 0 },
    })
  })
})

describe('brand stores', () => {
  const own = [{ s: '08:00', e: '20:00' }]
  // Only the first period is taken over. The text 'null' parses, but filtering it throws, and '[]'
  // holds no period; in both cases the shop keeps its own hours.
  it.each([
    ['[{"s":"07:00","e":"11:00"},{"s":"12:00","e":"23:00"}]', [{ s: '07:00', e: '11:00' }]],
    ['', own],
    ['[]', own],
    ['null', own],
  ])('the hours %j cover a shop with %j', (work_at, expected) => {
    const shop = { title: '老街', work_at: own, first_type: { id: 4 } } as Merchant
    const store = { title: '品牌店', work_at, address: '钟楼街' } as CpsMerchant
    // The shop keeps its title and takes the store's address. Its type id is read from
    // `first_type`, as `first_type_id` isn't set.
    expect(coveredMerchant(shop, store)).toMatchObject({
      title: '老街',
      address: '钟楼街',
      first_type_id: 4,
      work_at: expected,
    })
  })
  it('shows distances in kilometres', () => expect([1234, undefined].map(distanceText)).toEqual(['1.2 km', '0.0 km']))
})

it('an Alipay application keeps what the shop does not know', () => {
  const stored = { values: { merchant_shortname: '旧名', contact_info: { mobile_phone: '1' } } }
  // The shop gives no mobile, so the stored phone stays, and its numeric position arrives as text.
  expect(alipayApplication(stored, { title: '', lat: 23.5, lng: 100 }).values).toEqual({
    ...stored.values,
    business_license_info: { latitude: '23.5', longitude: '100' },
  })
})

it('there are 14 industries with 219 different categories', () => {
  const codes = IndustryCategory.flatMap(({ children }) => children!.map(({ code }) => code))
  // The set drops duplicates, so the equal counts prove that no code occurs twice, even across
  // industries.
  expect([IndustryCategory.length, codes.length, new Set(codes).size]).toEqual([14, 219, 219])
  expect([codes[0], IndustryCategory[6]!.label]).toEqual(['B0199', '物流运输'])
})
