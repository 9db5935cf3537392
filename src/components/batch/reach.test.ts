// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { useRecord } from '@/core/record'
import { RequestError } from '@/core/request'
import { batchBody } from './batchSettings'
import { noReach, reachBody, reachProblem, reachQuestion, useReach, type ReachScopes } from './reach'

// Replaces the module's functions with mocks, so the saves below can run without showing real
// notices.
vi.mock('@/core/notice')

it('a reach belongs to one save: a refusal keeps it, the next save goes without it', async () => {
  const write = vi.fn(async (_body: object) => {})
  const { chosen, sent, usedUpBy } = useReach((): { select?: number } => ({ select: undefined }))
  const read = async () => ({ item: { fee: 1, select: 1 } })
  const config = usedUpBy(useRecord(read, (form) => write({ ...form, ...sent() })))
  await config.load()

  chosen.value.select = 3
  // Rejects one call only, so the first save fails and the later ones go through.
  write.mockRejectedValueOnce(new RequestError('稍后再试'))
  // Three rounds: the first is refused and keeps 3, the second succeeds with 3 and uses it up, the
  // third goes out with undefined. The stored `select` of 1 never shows, because `sent()` is
  // spread over the form.
  for (const _ of 'abc') await config.save()
  expect(write.mock.calls.map(([body]) => Reflect.get(body, 'select'))).toEqual([3, 3, undefined])
  expect(config.changed.value).toBe(false)
})

it('a ticked setting that was never filled in travels as empty', () => {
  // `withdraw_max` is ticked but absent from the form. The match below fails for a missing key, so
  // the null must really be in the body.
  const sent = batchBody({ keys: ['withdraw_max', 'withdraw_min'], withdraw_min: 5 } as object)
  expect(sent).toMatchObject({ withdraw_max: null, withdraw_min: 5 })
})

it('picks travel with their own scope only, and an empty one is refused without a question', () => {
  const scopes: ReachScopes = {
    1: { title: '全部商户', overwrites: '全部商户' },
    2: { title: '指定商户', picks: 'merchant_ids' },
    3: { title: '指定区域', picks: 'area_ids', overwrites: '所选区域的商户' },
  }
  // The picked merchant stays in the choice for all four scopes, though only scope 2 may send it.
  const reach = { ...noReach(), merchant_ids: [7] }
  const told = [undefined, 1, 2, 3].map((select) => {
    const chosen = { ...reach, select }
    return [reachBody(scopes, chosen).merchant_ids, reachProblem(scopes, chosen), !!reachQuestion(scopes, chosen)]
  })
  expect(told).toEqual([
    [undefined, undefined, false],
    [undefined, undefined, true],
    [[7], undefined, false],
    [undefined, { type: 'info', message: '请选择区域' }, false],
  ])
})
