/*
 * Pins down the addresses, poster queries, expiry days and shop ids that the link helpers produce.
 * The store is filled while the module loads, because `linkReduce` reads the API address, the app
 * address and the area from it on every call. Each case passes only the fields that matter to
 * `link`, which supplies the rest.
 */
import { expect, test } from 'vitest'
import type { LinkCode } from '@/api/records/merchantSettings'
import { base64Url } from '@/core/storedFile'
import { store } from '@/store'
import { linkReduce } from './linkAddresses'
import { merchantIdIn, remainingDays, withExtras } from './linkCodes'

/**
 * Cases that name no `types` get 34, whose default address is the `mode=urllink` redirect.
 */
const link = (fields: Partial<LinkCode>): LinkCode => ({ id: 12, title: '', types: 34, path: '', ...fields })
const redirect = 'https://app.test/#/pages/index/redirect'
store.state.config.domainInfo = { apiURL: 'https://api.test', appURL: 'https://app.test' }
store.state.agent.areaId = 5

test.each([
  [{ types: 50, path: 'abc' }, undefined, 'https://api.test/api/t/abc'],
  [{ types: 34 }, undefined, `${redirect}?mode=urllink&referer=5&scene=12`],
  [{ types: 40 }, undefined, `${redirect}?mode=bk&scene=12`],
  [{ types: 33, code: 'https://wx.test/q/1' }, undefined, 'https://wx.test/q/1'],
  [
    { types: 50, path: 'abc' },
    'wxn',
    'weixin://dl/business/?appid=[小程序APPID]&path=pages/index/index&query=q=%2Fapi%2Ft%2Fabc',
  ],
  [
    { msg: { ali_appid: '2021' } },
    'alis',
    'alipays://platformapi/startapp?appId=2021&page=/pages/index/index?q=mode%3Durllink%26scene%3D12',
  ],
  [{ types: 32, code: 'https://wx.test/1.png' }, 'alin', ''],
] as const)('the address of %o as %s', (fields, variant, address) => {
  expect(linkReduce(link(fields), variant)).toBe(address)
})

// Each `searchParams.get` undoes one layer of encoding, so the plain address appears only after
// the second.
test('the NFC link carries the address encoded twice', () => {
  const scheme = new URL(linkReduce(link({}), 'alin')).searchParams.get('scheme')!
  expect(new URL(scheme).searchParams.get('codeContent')).toBe(linkReduce(link({})))
})

// `goods_id=3?x` loses its tail because only the text between the first two question marks is
// kept; `merchant_id=8` has no question mark and so names no target.
test.each([
  [{ path: 'pages/merchant/goodsList?merchant_id=8&mode=1' }, 'types=3&merchant_id=8&mode=1'],
  [{ types: 50, path: 'abc', code: 'pages/goods?goods_id=3?x' }, 'types=5&goods_id=3'],
  [{ path: 'merchant_id=8' }, 'types=1'],
])('the poster of %o', (fields, query) => {
  const code = base64Url(linkReduce(link(fields)))
  expect(linkReduce(link(fields), 'base64')).toBe(`https://app.test/#/pages/activity/poster?${query}&code=${code}`)
})

test('extra values never replace the id', () => {
  const msg = { id: 99, appid: 'wx1' }
  expect(withExtras(link({ msg }))).toMatchObject({ id: 12, appid: 'wx1' })
})

// The clock stands at second 1000. An expiry 86401 seconds later rounds up to 2 days, while 999
// has passed.
test.each([
  [0, 0],
  [1000 + 86400 + 1, 2],
  [999, undefined],
])('an expiry at %i leaves %s days', (at, days) => {
  expect(remainingDays(at, 1_000_000)).toBe(days)
})

// `+%38` decodes to a space and 8, and `parseInt` skips the space. A malformed escape does not
// throw in `URLSearchParams`; it ends as 0.
test.each([
  ['pages/a?Merchant_ID=+%38&mode=1', 8],
  ['pages/a?merchant_id=%E0%A4%A', 0],
  ['pages/a', 0],
])('%s leads to shop %i', (path, id) => {
  expect(merchantIdIn(path)).toBe(id)
})
