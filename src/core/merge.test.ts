/*
 * Checks a three-way merge of plain data against a table of examples. Each case gives the state
 * both sides started from, what is stored now and what was edited here, and either the expected
 * result or, by leaving it out, a conflict. One parameterised test feeds them to mergeChanges and
 * compares the merged value together with the conflict flag. The cases share no state, so their
 * order doesn't matter.
 */
import { describe, expect, it } from 'vitest'
import { mergeChanges, type MergeRules } from './merge'

interface Case {
  name: string
  /**
   * The common start, against which both sides are compared. With sort 1 here, 2 in latest and 3
   * in edited, both have changed it and 3 wins; had edited kept 1, the 2 would stay.
   */
  before: unknown
  latest: unknown
  /**
   * A row or entry that before has and this lacks counts as deleted here. Rows with id 0 are new,
   * and several of them stay separate rows.
   */
  edited: unknown
  /** Nothing for a conflict, which leaves what is stored. */
  merged?: unknown
  /**
   * Fields tied together must not be mixed from two sides: if types went from 1 to 2 there and
   * discount from 8 to 7 here, the 7 belonged to the old kind, so it is a conflict. While the kind
   * is the same on both sides, the other field merges as usual.
   */
  rules?: MergeRules
}
/**
 * Matches tiers by condition in place of an id. For 30, back 6 from here and share 35 from there
 * end up in one row. If 30 becomes 40 here while its share changes there, the old row is gone on
 * one side and changed on the other: a conflict.
 */
const tiers = { rowKeys: { tiers: ['condition'] } }
/**
 * Lists follow different rules by content. Rows with an id or key are matched by it, others by
 * their place, where a row changed differently on both sides is a conflict. Plain values merge one
 * by one: days 1, 2, 3 with 4 in place of 3 there and 5 here give 1, 2, 5, 4. A pair of numbers or
 * dates is a range and is taken whole, so 3 to 7 wins over 2 to 6. An element added there follows
 * its neighbour from latest, as c comes after b in b, c, a.
 */
const cases: Case[] = [
  {
    name: 'other fields stay, also in inner records',
    before: { title: 'a', sort: 1, fee: { base: 1, cap: 5 } },
    latest: { title: 'b', sort: 1, fee: { base: 2, cap: 5 }, new: 1 },
    edited: { title: 'a', sort: 3, fee: { base: 1, cap: null } },
    merged: { title: 'b', sort: 3, fee: { base: 2, cap: null }, new: 1 },
  },
  {
    name: 'a field changed on both sides is as it is here',
    before: { sort: 1 },
    latest: { sort: 2 },
    edited: { sort: 3 },
    merged: { sort: 3 },
  },
  {
    name: 'an entry taken out of an inner record goes',
    before: { prices: { a: 1, b: 2 } },
    latest: { prices: { a: 1, b: 3 } },
    edited: { prices: { b: 2 } },
    merged: { prices: { b: 3 } },
  },
  {
    name: 'an inner record that was missing',
    before: {},
    latest: { fee: { cap: 5 } },
    edited: { fee: { base: 1 } },
    merged: { fee: { cap: 5, base: 1 } },
  },
  {
    name: 'rows added elsewhere stay, rows deleted on either side go, all new rows are new',
    before: [{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4, sort: 1 }],
    latest: [{ id: 1 }, { id: 2 }, { id: 4, sort: 2 }, { id: 5 }],
    edited: [{ id: 1 }, { id: 3 }, { id: 4, sort: 1, title: 'x' }, { id: 0 }, { id: 0 }],
    merged: [{ id: 1 }, { id: 4, sort: 2, title: 'x' }, { id: 0 }, { id: 0 }, { id: 5 }],
  },
  {
    name: 'rows moved here keep their new order, and a new one its place',
    before: [{ id: 1 }, { id: 2 }, { id: 3 }],
    latest: [{ id: 1 }, { id: 4 }, { id: 2, sort: 2 }, { id: 3 }],
    edited: [{ id: 3 }, { id: 0 }, { id: 2 }, { id: 1 }],
    merged: [{ id: 3 }, { id: 0 }, { id: 2, sort: 2 }, { id: 1 }, { id: 4 }],
  },
  {
    name: 'a row that was new at the last save, and was typed on in, has its id now',
    before: [{ id: 1 }, { id: 0, title: 'a' }],
    latest: [{ id: 1 }, { id: 5, title: 'a', created_at: 9 }],
    edited: [{ id: 1 }, { id: 0, title: 'ab' }, { id: 0, title: 'c' }],
    merged: [{ id: 1 }, { id: 5, title: 'ab', created_at: 9 }, { id: 0, title: 'c' }],
  },
  {
    name: 'a row deleted elsewhere and changed here',
    before: [{ id: 1, sort: 1 }],
    latest: [],
    edited: [{ id: 1, sort: 2 }],
  },
  {
    name: 'tiers with equal thresholds merge',
    before: {
      tiers: [
        { condition: 30, back: 5, share: 60 },
        { condition: 60, back: 9 },
      ],
    },
    latest: {
      tiers: [
        { condition: 30, back: 5, share: 35 },
        { condition: 60, back: 9 },
      ],
    },
    edited: {
      tiers: [
        { condition: 30, back: 6, share: 60 },
        { condition: 60, back: 9 },
        { condition: 90, back: 12 },
      ],
    },
    merged: {
      tiers: [
        { condition: 30, back: 6, share: 35 },
        { condition: 60, back: 9 },
        { condition: 90, back: 12 },
      ],
    },
    rules: tiers,
  },
  {
    name: 'a threshold changed here whose terms were changed elsewhere',
    before: { tiers: [{ condition: 30, share: 60 }] },
    latest: { tiers: [{ condition: 30, share: 35 }] },
    edited: { tiers: [{ condition: 40, share: 60 }] },
    rules: tiers,
  },
  {
    name: 'rows without anything that tells them apart stay in their places',
    before: [{ price: 1 }, { price: 2 }],
    latest: [{ price: 1 }, { price: 3 }],
    edited: [{ price: 5 }, { price: 2 }],
    merged: [{ price: 5 }, { price: 3 }],
  },
  {
    name: 'such a row changed on both sides',
    before: [{ price: 1, sort: 1 }],
    latest: [{ price: 1, sort: 2 }],
    edited: [{ price: 5, sort: 1 }],
  },
  {
    name: 'such a row deleted here while another was changed',
    before: [{ price: 1 }, { price: 2 }],
    latest: [{ price: 1 }, { price: 3 }],
    edited: [{ price: 2 }],
  },
  {
    name: 'such rows changed alike on both sides, or only given a new guid',
    before: { icons: [{ icon: 'key' }], rules: [{ fee: 1, guid: 'a' }] },
    latest: { icons: [{ icon: 'address' }], rules: [{ guid: 'b', fee: 2 }] },
    edited: { icons: [{ icon: 'address' }], rules: [{ fee: 1, guid: 'c' }] },
    merged: { icons: [{ icon: 'address' }], rules: [{ guid: 'b', fee: 2 }] },
  },
  {
    name: 'values moved here keep their new order',
    before: ['a', 'b'],
    latest: ['a', 'b', 'c'],
    edited: ['b', 'a'],
    merged: ['b', 'c', 'a'],
  },
  {
    name: 'a range is one value',
    before: { period: [1, 5] },
    latest: { period: [2, 6] },
    edited: { period: [3, 7] },
    merged: { period: [3, 7] },
  },
  {
    name: 'so is one of dates or times',
    before: { term: ['2026-01-01', '2030-01-01'] },
    latest: { term: ['2026-02-01', '2030-01-01'] },
    edited: { term: ['2026-03-01', '2030-01-01'] },
    merged: { term: ['2026-03-01', '2030-01-01'] },
  },
  {
    name: 'the value of an offer stays with its kind',
    before: { types: 1, discount: 8, sort: 1 },
    latest: { types: 2, discount: 68, sort: 1 },
    edited: { types: 1, discount: 7, sort: 1 },
    rules: { tied: [['types', 'discount']] },
  },
  {
    name: 'ids of one kind that both sides have added to',
    before: { crowd: 10, ids: [1], sort: 1 },
    latest: { crowd: 10, ids: [1, 4], sort: 1 },
    edited: { crowd: 10, ids: [1, 5], sort: 2 },
    merged: { crowd: 10, ids: [1, 5, 4], sort: 2 },
    rules: { tied: [['crowd', 'ids']] },
  },
  {
    name: 'an offer that only one side changed, or whose value both changed',
    before: { types: 1, discount: 8, unit: 1, sort: 1 },
    latest: { types: 2, discount: 68, unit: 2, sort: 1 },
    edited: { types: 1, discount: 8, unit: 3, sort: 2 },
    merged: { types: 2, discount: 68, unit: 3, sort: 2 },
    rules: { tied: [['types', 'discount'], ['unit']] },
  },
  {
    name: 'values that share their kind, of which each side changed one',
    before: { provider: 1, account: 1, key: 1 },
    latest: { provider: 1, account: 1, key: 2 },
    edited: { provider: 2, account: 5, key: 1 },
    rules: {
      tied: [
        ['provider', 'account'],
        ['provider', 'key'],
      ],
    },
  },
  {
    name: 'an amount that is stored as text, or missing instead of null, is no change',
    before: { price: '5.00', cap: null },
    latest: { price: '6.00' },
    edited: { price: 5 },
    merged: { price: '6.00' },
  },
  {
    name: 'of ticked boxes only those changed here count',
    before: { keys: ['a', 'b'] },
    latest: { keys: ['b', 'c'] },
    edited: { keys: ['a', 'b', 'd'] },
    merged: { keys: ['b', 'd', 'c'] },
  },
  {
    name: 'also where as many are ticked as before',
    before: { days: [1, 2, 3] },
    latest: { days: [1, 2, 4] },
    edited: { days: [1, 2, 5] },
    merged: { days: [1, 2, 5, 4] },
  },
]

describe('mergeChanges', () => {
  // Vitest puts each case's name into the title, so a failing example can be found by it.
  it.each(cases)('$name', ({ before, latest, edited, merged, rules }) => {
    // The arguments start with latest, unlike the table. All three are unknown in Case, so the
    // compiler wouldn't notice a swap. Since a missing merged means a conflict and falls back to
    // latest, an expected result in the table can be neither null nor undefined.
    expect(mergeChanges(latest, before, edited, rules)).toEqual({
      merged: merged ?? latest,
      hasConflict: merged === undefined,
    })
  })
})
