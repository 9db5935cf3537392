// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { RequestError } from '@/core/request'
import { useBatch, type BatchChoice } from './batch'
import { createReach, shopReach } from './reach'

vi.mock('@/core/notice')
// The cases below count calls exactly, so those of the case before must be gone.
beforeEach(() => vi.clearAllMocks())

/**
 * The keys are the values of `select`, and `picks` names the field that holds the chosen ids.
 * Choices 2 and 4 are refused without any; choice 3 may go without, as `everybody` says what that
 * means.
 */
const reach = createReach({
  1: { title: '全部商户', whom: '全部商户' },
  2: { title: '指定商户', picks: 'merchant_ids', whom: (shops) => `所选${shops}个商户`, byName: true },
  3: { title: '指定区域', picks: 'area_ids', whom: '所选区域', everybody: '生效于所有区域' },
  4: { title: '指定标签', picks: 'tag_id', whom: '该标签的商户' },
})
interface Terms extends BatchChoice {
  takeout?: number
  inStore?: number
  cap?: number
}

/**
 * Loads a batch against a made-up back end. Each read copies `stored`, so typing into the record
 * leaves it alone, while a test that changes `stored` plays another window. `write` doesn't touch
 * it either: after a save the old figures come back.
 */
async function open(whole = false, options: Parameters<typeof useBatch<Terms>>[2] = {}) {
  // What an earlier batch chose comes back from the back end.
  const stored: Terms = { takeout: 8, inStore: 1, keys: ['takeout'], is_default: 1, select: 1, merchant_ids: [9] }
  const write = vi.fn(async (_body: Terms) => {})
  const batch = useBatch<Terms>(async () => ({ item: { ...stored } }), write, { reach, whole, ...options })
  await batch.load()
  return { ...batch, write, stored }
}

it('each save begins with the stored settings, nothing ticked and nobody chosen', async () => {
  const { record, save, write } = await open()
  // Area 7 is left over from another choice. With `select` 2 only the shops may travel.
  Object.assign(record.value, { takeout: 1, keys: ['takeout', 'cap'], select: 2, merchant_ids: [1], area_ids: [7] })
  write.mockRejectedValueOnce(new RequestError('稍后再试'))
  // The refused save keeps what was typed, so the second sends the same body again. The third gets
  // no further than the form, which leaves two calls.
  expect([await save(), await save(), await save()]).toEqual([false, true, false])
  const body = { takeout: 1, inStore: 1, cap: null, keys: ['takeout', 'cap'], is_default: 2, select: 2 }
  // A ticked setting that was never filled in travels as empty.
  expect(write.mock.calls).toEqual([[{ ...body, merchant_ids: [1] }], [{ ...body, merchant_ids: [1] }]])
  // The stored settings are read again after `save` has answered; 8 in place of the typed 1 shows
  // that they have come.
  await vi.waitFor(() => expect(record.value.takeout).toBe(8))
  expect(record.value).toMatchObject({ keys: [], is_default: 2, merchant_ids: [], area_ids: [] })
  expect(record.value.select).toBeUndefined()
})

it('a whole batch waits for what another window changed, but not for its stamp', async () => {
  const { record, save, write, stored } = await open(true)
  Object.assign(record.value, { inStore: 3, select: 1 })
  // Only the stamp differs from what was loaded, so this save goes through.
  Object.assign(stored, { updated_at: 2 })
  expect(await save()).toBe(true)
  await vi.waitFor(() => expect(record.value.inStore).toBe(1))
  Object.assign(record.value, { inStore: 3, select: 1 })
  stored.takeout = 9
  // The save finds 9 where 8 was loaded, writes nothing and shows the 9. Once it has been seen,
  // the next save passes, with the choice of shops still in place, as it would be refused without
  // one.
  expect([await save(), record.value.takeout, write.mock.calls.length]).toEqual([false, 9, 1])
  expect(await save()).toBe(true)
})

it.each<[BatchChoice, boolean, string | undefined, string?]>([
  [{ select: 1 }, false, '请勾选要同步的设置'],
  [{ keys: ['takeout'] }, false, '请选择同步范围'],
  [{}, true, '请选择同步范围'],
  [{ select: 2 }, true, '请选择商户'],
  [{ select: 2, is_default: 1 }, true, '请选择商户'],
  [{ select: 4 }, true, '请选择商户标签'],
  [{ select: 3 }, true, undefined, '保存配置成功'],
  [{ is_default: 1 }, true, undefined, '保存配置成功，仅新商户使用'],
  [{ select: 1, is_default: 1 }, true, undefined, '保存配置成功'],
])('%j in a whole batch (%s) is refused with "%s"', async (choice, whole, problem, done) => {
  const { record, save, write } = await open(whole)
  Object.assign(record.value, choice)
  // A refusal must come before anything is written. `is_default` 1 can do without a scope, but a
  // scope that was chosen still needs its shops.
  expect([await save(), write.mock.calls.length]).toEqual(problem ? [false, 0] : [true, 1])
  if (problem) expect(notifyWarning).toHaveBeenCalledExactlyOnceWith(problem)
  else expect(notifySuccess).toHaveBeenCalledExactlyOnceWith(done)
})

it('settings for new shops alone name nobody, as a missing scope may mean everybody', () => {
  // A shop that was picked before the scope was cleared stays in its picker.
  for (const merchant_ids of [[], [5]])
    expect(shopReach.body({ ...shopReach.nobody(), merchant_ids })).toEqual({ select: 4, merchant_ids: [] })
})

it.each([
  [true, 1],
  [false, 2],
])('where the stored settings stay the default (%s), a save begins with %i', async (keepsDefault, is_default) => {
  // The stored value is 1, so 2 shows that it was reset on loading.
  const { record } = await open(true, { keepsDefault })
  expect(record.value).toMatchObject({ is_default })
})

it('asks where others have terms of their own, once it is known whom it reaches', () => {
  // Choice 4 has no tag yet, so there is nobody to ask about. Choice 3 with an empty list already
  // reaches every area.
  const asked = [{}, { select: 1 }, { select: 2, merchant_ids: [1] }, { select: 3, area_ids: [] }, { select: 4 }]
  expect(asked.map((choice) => reach.question(choice))).toEqual([
    undefined,
    '全部商户单独设置过的内容将被覆盖，确认提交吗？',
    undefined,
    '生效于所有区域，确认提交吗？',
    undefined,
  ])
})

it('tells each figure that a batch also writes, unless all whom it reaches have it already', async () => {
  const figures = ({ takeout, inStore, cap }: Partial<Terms>) => ({
    外卖: [`${takeout}%`, `封顶${cap ?? '不限'}`],
    店内: [`${inStore}%`],
  })
  // Shop 1 has just what is stored, 2 differs in takeout and 3 in its cap. Shop 4 is missing, so
  // reading its terms fails.
  const shops: Record<number, Partial<Terms>> = {
    1: { takeout: 8, inStore: 1 },
    2: { takeout: 2, inStore: 1 },
    3: { takeout: 8, inStore: 1, cap: 5 },
  }
  const { record, question } = await open(true, {
    terms: figures,
    async termsOf(id) {
      if (!shops[id]) throw new RequestError('没有权限')
      return [figures(shops[id])]
    },
  })
  // A figure typed just now is no surprise to the user, so the cap stays out of the questions
  // below, though no shop here has 9.
  record.value.cap = 9
  const told = (whom: string, ...lines: string[]) =>
    [`${whom}单独设置过的内容将被覆盖。本次没有修改的设置也将变为：`, ...lines, '确认提交吗？'].join('\n')
  const ask = (...merchant_ids: number[]) => question({ ...record.value, select: 2, merchant_ids })
  // Shop 1 has 8 and 1 already. With shop 2, at 2%, the untouched 8% becomes news. For shop 4, and
  // for all shops at once, nothing shows that they have the figures, so both are told.
  expect(await ask(1)).toBeUndefined()
  // It is about the very figures that were typed for this shop before.
  expect(await ask(1, 2)).toBe(told('所选2个商户', '外卖：8%'))
  expect(await ask(4)).toBe(told('所选1个商户', '外卖：8%', '店内：1%'))
  expect(await question({ ...record.value, select: 1 })).toBe(told('全部商户', '外卖：8%', '店内：1%'))
  // Now takeout is the typed figure and the cap is as stored. Shop 3 would lose its cap of 5, so
  // that is told; its change from 8% to 1% is not.
  record.value = { ...record.value, cap: undefined, takeout: 1 }
  expect(await ask(3)).toBe(told('所选1个商户', '外卖：封顶不限'))
})
