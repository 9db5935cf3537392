/*
 * Checks where the details of an activity open for three kinds of viewer, and how the share of
 * used red packets is written. Each row combines an activity kind, a viewer and the shop of the
 * activity, with 0 standing for an activity without a shop. The expected opening is compared
 * whole, so an unexpected shop or window flag fails the case.
 */
import { expect, test } from 'vitest'
import { openingOf, usedShareText } from './activityRows'

const P = '/takeout/marketing/platform/'
const B = '/business/marketing/merchant/'
/**
 * An operator with a chosen shop counts as being on the shop side, as an owner does; only
 * `platform` has no shop.
 */
const viewers = {
  platform: { isOperator: true, merchantId: 0 },
  inShop: { isOperator: true, merchantId: 4 },
  owner: { isOperator: false, merchantId: 4 },
}
/**
 * `toEqual` ignores undefined properties, so leaving out `mid` matches an opening without one.
 */
const inWindow = (path: string, mid?: number) => ({ path, mid, newWindow: true })

test.each([
  [1, 'platform', 4, { path: `${P}new_user_platform/getNewUser/7` }],
  [1, 'owner', 4, inWindow(`${B}new_user/getNewUser/7`, 4)],
  [1, 'owner', 0, inWindow(`${B}new_user/getNewUser/7`, 4)],
  [2, 'platform', 4, { path: `${P}full_reduction/getFullReduction/7` }],
  [17, 'owner', 4, { path: `${B}point_card/detail/7` }],
  [18, 'inShop', 4, { path: `${B}score_exchange/detail/7` }],
  [8, 'inShop', 0, { path: `${P}sign_in/getSignIn/7` }],
  [12, 'platform', 5, inWindow(`${B}vip_order_merchant/getVipOrderMerchant/7`, 5)],
  [12, 'platform', 0, undefined],
  [13, 'platform', 5, inWindow(`${B}delivery_reduction/getDeliveryReduction/7`, 5)],
  [13, 'platform', 0, inWindow(`${P}delivery_reduction/getDeliveryReduction/7`)],
  [13, 'owner', 4, { path: `${B}delivery_reduction/getDeliveryReduction/7` }],
  [14, 'platform', 4, inWindow(`${P}full_present/getFullPresent/7`)],
  [14, 'owner', 4, { path: `${B}full_present/getFullPresent/7`, newWindow: false }],
  [16, 'platform', 0, undefined],
] as const)('kind %s opened by %s, of shop %s', (types, viewer, shop, opening) => {
  const merchant = shop ? { id: shop, title: '', thumb: '' } : undefined
  expect(openingOf({ id: 7, types, merchant }, viewers[viewer])).toEqual(opening)
})

// With no use the rounded share is 0, which is falsy, so a dash takes its place but the percent
// sign stays. Without claims the division is never reached.
test.each([
  [3, 1, '33.33%'],
  [3, 0, '-%'],
  [0, 0, '-'],
])('%s claimed and %s used: %s', (limit_num_now, use_num, text) =>
  expect(usedShareText({ limit_num_now, use_num })).toBe(text),
)
