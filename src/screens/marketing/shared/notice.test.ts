/*
 * Follows sent notices through `draftOf` into a new draft, then checks what `draftProblem` refuses
 * and what `noticeBody` sends. The addresses that `linkAddress` picks are tested apart from that.
 */
import { expect, it } from 'vitest'
import type { CustomNotification } from '@/api/AdvertiseApi'
import { draftOf, draftProblem, linkAddress, newDraft, noticeBody } from './notice'

// Where `source` is left out, the blank draft's users apply. The last case has no receivers
// either: the template is checked first, so its problem is the one reported.
it.each<[CustomNotification, unknown]>([
  [{ select_type: 1, ids: [] }, '请选择区域'],
  [{ select_type: 2, source: 4 }, '请选择用户'],
  [{ select_type: 2, source: 3 }, '请选择商户'],
  [{ select_type: 2, source: 5 }, '请选择配送员'],
  [{ select_type: 7, source: 3 }, '请选择商户分类'],
  [
    { select_type: 2, message: { template_id: 'a${参数1}' } },
    { type: 'error', message: '模版参数设置有误，请检查后重试' },
  ],
])('refuses %j', (sent, problem) => {
  expect(draftProblem(draftOf(sent))).toEqual(problem)
})

// The last two cases differ only in the sender: an area notice without `ids` becomes 8, everybody,
// for the platform, but stays 1 for others.
it.each<[CustomNotification, boolean, CustomNotification]>([
  [{ select_type: 2, source: 3, ids: [4, 5] }, true, { select_type: 2, ids: [4, 5] }],
  [{ select_type: 7, source: 3, merchant_type_id: 2 }, true, { merchant_type_id: 2, ids: [] }],
  [{ select_type: 1, ids: [3] }, true, { select_type: 1, area_id: 3, ids: [] }],
  [{ select_type: 1, area_id: 3 }, true, { select_type: 8 }],
  [{ select_type: 1, area_id: 3 }, false, { select_type: 1, area_id: 3 }],
])('a copy of %j, sent by the platform (%s), goes out as %j', (sent, isPlatform, body) => {
  // Matches only the listed fields, since the body also carries the blank draft's defaults.
  expect(noticeBody(draftOf(sent), isPlatform)).toMatchObject(body)
})

it('a copy gives no red packets again', () => {
  const body = noticeBody(draftOf({ select_type: 8, red_id: 3, red_type: 11, is_notify: 2 }), true)
  expect([body.red_id, body.red_type, body.is_notify]).toEqual([undefined, undefined, undefined])
})

it("editing a copy leaves the history's row alone, and its receivers stay with their client", () => {
  const sent = { select_type: 2, source: 3, ids: [4], message: { title: '旧' } }
  const draft = draftOf(sent)
  draft.notice.message.title = '新'
  // Receiver 4 was filed under client 3, so client 5 has nobody chosen.
  draft.notice.source = 5
  expect(sent.message.title).toBe('旧')
  expect(draftProblem(draft)).toBe('请选择配送员')
})

it.each([
  [1, false, 'https://shop.test/a'],
  [1, true, 'pages/a'],
  [3, false, 'pages/a'],
  [2, false, 'typed'],
])('channel %i, mini-program %s, leads to %s', (notify_type, to_mp, address) => {
  // Channel 1 follows `to_mp`, 3 takes the page regardless, and 2 keeps the typed text.
  const notice = { ...newDraft().notice, notify_type, message: { to_mp, url: 'typed' } }
  expect(linkAddress(notice, { link: 'pages/a', url: 'https://shop.test/a' })).toBe(address)
})
