/*
 * Follows goods through the editor's whole cycle: a source is loaded into a draft, changed, merged
 * with what was stored meanwhile, and finished into a record. The first tests cover defaults,
 * copying and the codes that are saved. The later ones hand `mergeDrafts` three drafts, always in
 * the order latest, before, edited: a change made on one side only is kept, and one that would be
 * lost must raise `hasConflict`. Sources are built anew for each draft, since the changes are made
 * in place.
 */
import { expect, test } from 'vitest'
import {
  chooseSpecMode,
  draftProblem,
  finishedRecord,
  loadedDraft,
  mergeDrafts,
  newDraft,
  newSize,
  type GoodsDraft,
  type GoodsForm,
} from './goodsRecord'
import { addAttrValue } from '../specMatrix'

const plain = { store: false, scrm: false }
const all = { store: true, scrm: true }
/**
 * Loading and finishing in one go, so an expected value may come from either step: `is_type` is
 * corrected on loading, `limit` and `price` on finishing.
 */
const saved = (form: GoodsForm) => finishedRecord(loadedDraft({ form }, plain), 'own').form

test('a new goods is saved with the codes that its switches show', () => {
  const record = finishedRecord(newDraft(plain), 'own')
  expect(record).toMatchObject({
    form: { is_up: 2, single_limit: 2, is_week: 2, limit: 2, is_takeout: 1, is_store: 1, level_type: 0, week_list: [] },
    attr_list: [{ title: null, values: [{ title: '' }] }],
    sku_list: [],
  })
  expect(record).not.toHaveProperty('is_auth')
  // The store's switches are only normalised while that module is on, so `pay_by_weight` isn't
  // even set to off here.
  expect(record.form).not.toHaveProperty('pay_by_weight')
  expect(newDraft(all).form).toMatchObject({ pay_by_weight: 2, distribute_rake: { fpay_rake: {} } })
})

test.each<[GoodsForm, object]>([
  [{ limit: 0 }, { limit: 1 }],
  [{ limit: 3 }, { limit: 1 }],
  [{ limit: 2 }, { limit: 2 }],
  [{ price: '12.5' }, { price: 12.5 }],
  [{}, { price: null, purchase_price: 0 }],
  [{ is_type: 2 }, { is_type: 1 }],
  [
    { sales: 7, ks_id: 'KS1' },
    { sales: 7, ks_id: 'KS1' },
  ],
])('%o is saved as %o', (form, expected) => {
  // A `limit` other than 2 ends as 1, a missing price parses to NaN and becomes null, and
  // `is_type` 2 falls back to 1 because no specifications came with it.
  expect(saved(form)).toMatchObject(expected)
})

test('a draft is a deep copy, and its periods are those of its own record', () => {
  const form = { is_all_day: 2, work_at: [{ s: '08:00', e: '10:00' }], images: ['a.png'] }
  const draft = loadedDraft({ form }, plain)
  draft.workAtList[0]!.e = '11:00'
  draft.form.images!.pop()
  expect(form).toEqual({ is_all_day: 2, work_at: [{ s: '08:00', e: '10:00' }], images: ['a.png'] })
  expect(finishedRecord(draft, 'own').form.work_at).toEqual([{ s: '08:00', e: '11:00' }])
  expect(loadedDraft({ form: {} }, plain).workAtList).toEqual([{ s: '', e: '' }])
})

test.each([
  ['an imported dish', { form: {} }, { is_takeout: 1, is_store: 1 }],
  ['a stored one that came from an import', { item: { is_store: 0 } }, { is_takeout: 1, is_store: 1 }],
  ['one that was taken off', { item: { is_takeout: 2, is_store: 1 } }, { is_takeout: 2, is_store: 1 }],
])('%s is sold where nobody has taken it off', (_name, source, expected) => {
  // The default has to be filled in before the switches are normalised, which would turn a missing
  // value or a 0 into 2, that is, off.
  expect(loadedDraft(source, all).form).toMatchObject(expected)
})

test.each<[GoodsForm, string | undefined]>([
  [{ pay_by_weight: 1, weight: 0 }, '称重商品请填写重量信息'],
  [{ pay_by_weight: 2, item: { status: 1 } }, undefined],
])('%o: %s', (form, message) => {
  // With one price only the weight is looked at, so the second case passes although its request
  // has no price.
  expect(draftProblem(loadedDraft({ form }, all), 'request')?.message).toBe(message)
})

test.each([
  ['reviewer', 1],
  ['request', undefined],
] as const)('only the platform authorises supply prices: %s', (mode, isAuth) => {
  expect(finishedRecord(newDraft(plain), mode).is_auth).toBe(isAuth)
})

test('discounts are told apart by their level', () => {
  const rows = (...discounts: number[]) =>
    discounts.map((discount, index) => {
      const level_id = index + 1
      return { level_id, goods_id: 1, discount, level: { id: level_id, title: `${level_id}级`, level: level_id } }
    })
  // Another window changed the first level and added a third, while the second is changed here.
  const goods = (...discounts: number[]) => ({ ...loadedDraft({ form: { id: 1 } }, plain), levels: rows(...discounts) })
  // Level 1 was changed only elsewhere (9 to 5), level 2 only here (8 to 6), and level 3 exists
  // only in the latest (7), so no row is contested.
  const { merged, hasConflict } = mergeDrafts(goods(5, 8, 7), goods(9, 8), goods(9, 6))
  expect([merged.levels, hasConflict]).toEqual([rows(5, 6, 7), false])
})

test('parameters are told apart by their title', () => {
  const goods = (...titles: string[]) => {
    const byList = titles.map((title) => ({ title, value: '有' }))
    return { ...loadedDraft({ form: { id: 1 } }, plain), byList }
  }
  const { merged, hasConflict } = mergeDrafts(goods('产地'), goods(), goods('口味'))
  expect([merged.byList.map(({ title }) => title), hasConflict]).toEqual([['口味', '产地'], false])
})

test('what was typed into a new goods is kept whole, whatever is read beside it', () => {
  const [blank, typed] = [newDraft(plain), newDraft(plain)]
  typed.form.title = '面'
  // Without a `form.id` nothing is merged field by field: the edited draft wins if it differs from
  // the one before, otherwise the latest is taken.
  for (const [latest, before, edited] of [
    [newDraft(plain), blank, typed],
    [typed, blank, blank],
  ] as const)
    expect(mergeDrafts(latest, before, edited)).toEqual({ merged: typed, hasConflict: false })
})

test.each([1, 2])('a price asked for after a review never joins the reviewed request: is_type %d', (is_type) => {
  const stored = (status: number, fields = {}) => {
    const item = { status, price: 8, purchase_price: 6 }
    const attr_list = [{ id: 5, title: '规格', values: [{ id: 6, title: '大', sort: null }] }]
    const sku_list = [{ ids: [6], price: 7, inventory: 9, item }] as never
    return loadedDraft({ item: { id: 1, is_type, item, ...fields }, attr_list, sku_list }, plain)
  }
  // With sizes the request lies in the row of the table, with one price in the form itself.
  const requestOf = ({ form, tableData }: GoodsDraft) => (is_type === 2 ? tableData[0]! : form).item!
  const edited = stored(1)
  const reviewed = stored(2, { price: 8 })
  edited.form.title = '新名'
  // Only the title was changed here, so the review from elsewhere comes in without a conflict.
  expect(mergeDrafts(reviewed, stored(1), edited)).toMatchObject({ hasConflict: false, merged: { form: { price: 8 } } })
  requestOf(edited).price = 9
  const { merged, hasConflict } = mergeDrafts(reviewed, stored(1), edited)
  // The 9 was typed against status 1, which has become 2 meanwhile. Status and price are tied, so
  // the stored pair stays whole instead of giving an already reviewed request a new price.
  expect([hasConflict, requestOf(merged)]).toEqual([true, { status: 2, price: 8, purchase_price: 6 }])
  expect(merged.form.title).toBe('新名')
})

test('a price is changed while the stock of the same combination falls, and a value is added', () => {
  const stored = (inventory: number) =>
    loadedDraft(
      {
        item: { id: 1, is_type: 2 },
        attr_list: [{ id: 5, title: '规格', values: [6, 7].map((id) => ({ id, title: `${id}`, sort: null })) }],
        sku_list: [6, 7].map((id) => ({ ids: [id], price: id, inventory })) as never,
      },
      plain,
    )
  const edited = stored(9)
  edited.tableData[0]!.price = 8
  addAttrValue(edited, 0, {})
  const { merged, hasConflict } = mergeDrafts(stored(4), stored(9), edited)
  const rows = merged.tableData.map(({ price, inventory }) => [price, inventory])
  // Row 6 takes its price from here (8) and its stock from the latest (4); row 7 takes only the
  // new stock. The added value has a row on one side alone and keeps its zeros.
  expect([rows, hasConflict]).toEqual([
    [
      [8, 4],
      [7, 4],
      [0, 0],
    ],
    false,
  ])

  // Another window has added a value too.
  const latest = stored(9)
  addAttrValue(latest, 0, {})
  const joined = mergeDrafts(latest, stored(9), edited)
  // With a single specification the two added values never combine, so each has its own row: 2
  // stored and 2 new. With a second specification some combinations could lack a row, which counts
  // as a conflict.
  expect([joined.hasConflict, joined.merged.tableData.length]).toEqual([false, 4])
})

test('sizes stay when the goods was saved with one price in between, and begin with its unlimited stock', () => {
  const source = (is_type: number, sku_list: object[]) =>
    loadedDraft(
      {
        item: { id: 1, is_type, limit: 2 },
        attr_list: [{ id: 5, title: '份量', values: [6, 7].map((id) => ({ id, title: `${id}`, sort: null })) }],
        sku_list: sku_list as never,
      },
      plain,
    )
  const edited = source(2, [
    { ids: [6], price: 6, inventory: 1 },
    { ids: [7], price: 7, inventory: 1 },
  ])
  chooseSpecMode(edited, 1)
  const savedOnce = structuredClone(edited)
  chooseSpecMode(edited, 2)
  // Neither the latest nor the saved draft has sizes in use, so the table at hand is put into all
  // three and only the form is really merged.
  const { merged, hasConflict } = mergeDrafts(source(1, []), savedOnce, edited)
  expect([hasConflict, merged.form.is_type, merged.tableData.map(({ price }) => price)]).toEqual([false, 2, [6, 7]])

  // Another window has given it one price while a size's was being changed here.
  const stored = [{ ids: [6], price: 6 }]
  const changed = source(2, stored)
  changed.tableData[0]!.price = 8
  // The merged goods would have one price, leaving no place for the 8 typed here.
  expect(mergeDrafts(source(1, []), source(2, stored), changed).hasConflict).toBe(true)

  const reopened = source(1, [])
  // The start values are read before the mode changes, while the stock is still the form's own:
  // both blank rows get its 2. `newSize` then finds all rows unlimited and passes the 2 on to the
  // third.
  chooseSpecMode(reopened, 2)
  addAttrValue(reopened, 0, newSize(reopened))
  expect(reopened.tableData.map(({ limit }) => limit)).toEqual([2, 2, 2])
})
