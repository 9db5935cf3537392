/*
 * Covers small readers that cards and details share: the number typed in a search, distances, the
 * legs of a trip and the answers to a shop's own form fields.
 */
import { expect, it } from 'vitest'
import { sceneRows } from '../shared/sceneAnswers'
import { dailyNumber, distanceText, legTitle } from '../shared/trip'

// A leading sign or letter goes, and so does the zero in "W056", while a full order number comes
// through whole.
it.each([
  ['#237', '237'],
  ['W056', '56'],
  ['56', '56'],
  ['2026010312000056', '2026010312000056'],
])('%s on a card is the daily number %s', (typed, asked) => expect(dailyNumber(typed)).toBe(asked))

// A missing distance reads like zero. A box outranks the hub as the goal of a first leg, and a
// trip without any of the fields has no title.
it('tells distances and legs', () => {
  expect([850, 1234, 0, undefined].map(distanceText)).toEqual(['850m', '1.2km', '0m', '0m'])
  const hub = { id: 1, title: '东站' }
  expect(
    [
      {},
      { loc_type: 1 },
      { loc_type: 1, hub },
      { loc_type: 3 },
      { hub, hub_types: 1 },
      { hub, hub_types: 1, box: hub },
      { hub, hub_types: 2 },
      { hub },
    ].map(legTitle),
  ).toEqual(['', '商户-用户', '中转站-用户', '固定点', '商户-中转站', '商户-取货柜', '中转站-中转站', '中转站-用户'])
})

// Fields without a `prop` or with an empty answer give no row. The answer '1' finds the option
// with value 1, and 9, which has no option, becomes its own label.
it('shows each answer in the way of its field', () => {
  const options = [
    { value: 1, label: '红色', thumb: 'a.png' },
    { value: 2, label: '蓝色' },
  ]
  expect(
    sceneRows(
      [
        { key: 'form-input', prop: 'name', label: '姓名', tipMsg: '必填' },
        { key: 'form-input', prop: 'empty' },
        { key: 'form-input' },
        { key: 'form-upload', prop: 'files' },
        { key: 'form-upload', prop: 'one', label: '文件' },
        { key: 'form-time', prop: 'at', label: '日期', format: 'yyyy/mm/dd' },
        { key: 'form-radio', prop: 'colour', options },
        { key: 'form-checkbox', prop: 'colours', options },
      ],
      {
        name: '王',
        empty: '',
        files: ['a.png'],
        one: 'b.png',
        at: new Date(2024, 4, 6).getTime() / 1000,
        colour: '1',
        colours: [2, 9],
      },
    ),
  ).toEqual([
    { prop: 'name', label: '姓名', tip: '必填', text: '王' },
    { prop: 'files', label: '-', tip: '', files: ['a.png'] },
    { prop: 'one', label: '文件', tip: '', text: 'b.png' },
    { prop: 'at', label: '日期', tip: '', text: '2024/05/06' },
    { prop: 'colour', label: '-', tip: '', choices: [options[0]] },
    { prop: 'colours', label: '-', tip: '', choices: [options[1], { label: '9' }] },
  ])
})
