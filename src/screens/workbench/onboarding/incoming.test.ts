/*
 * Exercises the application form's pure helpers: conversion between stored and filed values,
 * recognition of licences, the progress step, the required fields and the unmasking of numbers.
 * Nothing is mocked, as these functions work on plain objects alone.
 */
import { expect, it } from 'vitest'
import { earliestExpiry, incomingBody, incomingForm, incomingProblem, unmasked } from './incomingForm'
import { incomingStep } from './incomingStep'
import { applyRecognition } from './recognition'

// The first code is moved to a city for the picker and back again for filing. The second is
// already below its municipality, so it is shown unchanged and only filed differently. The third
// belongs to no municipality.
it.each([
  ['110000', '110100', '110000'],
  ['500200', '500200', '500000'],
  ['530900', '530900', '530900'],
])('city %s is shown as %s and filed as %s', (bank_address_code, shown, filed) => {
  const form = incomingForm({ account_info: { bank_address_code } })
  expect([form, incomingBody(form)].map((one) => one.account_info.bank_address_code)).toEqual([shown, filed])
})

it('files an open-ended term, and drops half a term', () => {
  const form = incomingForm()
  // This reading has a start but no end, so the body leaves the term out. The type contains "公司",
  // which makes the subject '2'.
  applyRecognition(form, 'business_license', { 成立日期: '2021年3月18日', 类型: '有限责任公司' })
  expect(form.organization_type).toBe('2')
  expect(incomingBody(form).business_license_info).not.toHaveProperty('business_time')
  applyRecognition(form, 'business_license', { 有效期: '长期' })
  // The term already has an end by now, so the food licence's date does not replace it.
  applyRecognition(form, 'food_business_license', { 有效期至: '2028年03月17日' })
  expect(incomingBody(form).business_license_info.business_time).toEqual(['2021-3-18', '长期'])
})

it('keeps the earliest expiry', () => {
  const early = new Date(2027, 0, 5).getTime() / 1000
  // A known value of 0 counts as none, so 2030 is taken first. Of the range, the last date counts,
  // and 2027 is earlier than 2030.
  expect(earliestExpiry(earliestExpiry(0, '2030/1/1'), '2020.01.01至2027.1.5')).toBe(early)
  expect(['2030-01-01', '长期'].map((text) => earliestExpiry(early, text))).toEqual([early, early])
})

// Both links are present in every case, so the table also shows that only the matching state
// passes one on. An unlisted state falls back to step 2.
it.each([
  ['ACCOUNT_NEED_VERIFY', 3, 'verify'],
  ['NEED_SIGN', 5, 'sign'],
  ['FROZEN', -1, undefined],
  ['UNKNOWN', 2, undefined],
])('state %s is step %i', (applyment_state, step, link) => {
  const shown = incomingStep({ status: 3, applyment_state, legal_validation_url: 'verify', sign_url: 'sign' }, {})
  expect([shown.step, shown.link]).toEqual([step, link])
})

it('files no application without its essentials', () => {
  const account_info = { account_name: '林晓峰', account_number: '6222' }
  const business_license_info = { business_license_number: '91', legal_person: '林晓峰' }
  // The fourth case passes without a licence because its subject type is exempt. The fifth has
  // both the licence and the account.
  const problems = [
    {},
    { organization_type: '2' },
    { organization_type: '2', business_license_info },
    { organization_type: '2401', account_info },
    { organization_type: '2', business_license_info, account_info },
  ].map((fields) => incomingProblem(incomingForm(fields)))
  expect(problems).toEqual([
    '请选择主体类型',
    '请填写统一社会信用代码',
    '请填写结算账户的开户名称和银行账号',
    undefined,
    undefined,
  ])
})

it('files no number as it was masked, where it was typed here', () => {
  const typed = { account_info: { account_number: '6222020200001234' }, id_card_info: { id_card_number: '110101' } }
  // The account number's visible ends match the typed one, so it is restored. "5301**" cannot
  // stand for "110101" and stays as stored.
  const stored = { account_info: { account_number: '6222****1234' }, id_card_info: { id_card_number: '5301**' } }
  expect(unmasked(stored, typed)).toEqual({ ...typed, id_card_info: stored.id_card_info })
  expect(unmasked(stored, undefined)).toEqual(stored)
})
