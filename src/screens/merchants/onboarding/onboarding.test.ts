/*
 * Checks the rules around split contracts and settlements without calling the back end: the shape
 * of a merchant number, how an answer becomes a record, why a split application is refused, which
 * contracts are looked up and which periods may be queried. `party` builds records through the
 * real `suixingRecord`, so the refusal cases also depend on how that function merges its parts.
 */
import { expect, it } from 'vitest'
import { startOfDay } from '@/core/dateRange'
import { periodProblem, settlePeriod } from './settlements'
import { blankSplit, contractQuery, splitRefusal } from './splitRules'
import { isSuixingNumber, suixingRecord } from './suixingRecord'

/**
 * Number, legal person and company all derive from `name`, so two parties with different names
 * share no identity mark until a case overrides one through `more`.
 */
const party = (name: string, more: object = {}) =>
  suixingRecord(name, {
    info: { spInfo: [{ mno: name }], identityName: `${name}法人`, regName: `${name}公司`, ...more },
  })

it('a Suixing number has 15 characters and begins with 399', () => {
  const texts = ['399000000000001', '39900000000001', '3990000000000001', '398000000000001', undefined]
  expect(texts.map(isSuixingNumber)).toEqual([true, false, false, false, false])
})

it('takes the contacts from Alipay where WeChat has no merchant, and has none without authentication data', () => {
  const data = {
    authCode: '01',
    legalPersonName: '甲',
    legalPersonLicNo: '1',
    settlementAccName: '乙',
    settlementAccLicNo: '2',
  }
  // Code 500 stands for a channel without a merchant, so both names must come from `ali`. `m`
  // overrides `info`, hence the new name.
  const record = suixingRecord('399', {
    auth: { wx: { code: 500 }, ali: { code: 200, data } },
    info: { merName: '旧' },
    m: { merName: '新' },
  })
  expect(record).toMatchObject({
    merName: '新',
    wx: { authCode: '99', authStatus: '无商户号' },
    contact: [
      { key: 0, name: '甲' },
      { key: 1, name: '乙' },
    ],
  })
  expect(suixingRecord('399', {}).contact).toEqual([])
})

// The first case also lacks a receiver, which shows that the ratio is tested first. In the
// same-subject case the empty `regName` makes `cprRegNmCn` count, and that equals the payer's
// company.
it.each([
  ['a ratio of 30', { split_ratio: 30, sp_mno: '' }, party('乙'), /^分账比例过低/],
  ['no receiver', { sp_mno: '' }, undefined, /信息任意相同$/],
  ['an unread receiver', {}, undefined, /^未获取到/],
  ['a receiver of whom nothing is known', {}, suixingRecord('乙', {}), /^未获取到/],
  ['the same subject', {}, party('乙', { regName: '', cprRegNmCn: '甲公司' }), /信息任意相同$/],
  ['the payer as settling person', {}, party('乙', { actNm: '甲法人' }), /信息任意相同$/],
  ['two pictures', { agreement_pic: ['1', '2'] }, party('乙'), /^分账情况说明/],
  ['a ratio of 31 with three pictures', {}, party('乙'), /^filed$/],
])('a split application with %s', (_name, fields, receiver, warning) => {
  const split = { ...blankSplit(1, '甲'), split_ratio: 31, sp_mno: '乙', agreement_pic: ['1', '2', '3'], ...fields }
  expect(splitRefusal(split, party('甲'), receiver)?.warning ?? 'filed').toMatch(warning)
})

it('finds the contracts of a person without a business by mobile number', () => {
  expect(contractQuery(party('甲', { regName: '商户_甲', mblNo: '138' }))).toEqual({ keyword: '138', keywordType: 1 })
  expect(contractQuery(party('甲'))).toEqual({ keyword: '甲公司' })
})

const midnight = startOfDay() / 1000
const day = 86400
// The ranges of the last two cases span only ten days, so the limit on age alone decides them. One
// second past either limit is refused.
it.each([
  [30 * day, 0, undefined],
  [30 * day + 1, 0, '时间跨度不可超过30天'],
  [180 * day, 170 * day, undefined],
  [180 * day + 1, 170 * day, '不可查询180天以前的结算记录'],
])('settlements from %i to %i seconds ago: %s', (from, to, problem) => {
  expect(periodProblem({ start: midnight - from, end: midnight - to })).toBe(problem)
})
it('settlements are those of the last 30 days unless a range is chosen', () => {
  expect(settlePeriod(null)).toEqual({ start: midnight - 30 * day, end: midnight - day })
})
