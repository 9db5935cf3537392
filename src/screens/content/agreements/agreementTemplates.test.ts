/*
 * Checks how agreements are filled in: the padding of blanks, the escaping of values, the term of
 * the SMS authorisation and the signers.
 */
import { expect, it } from 'vitest'
import { centred, fillAgreement, hasPlaceholder, signersOf } from './agreementTemplates'

// A Chinese character takes two places: 0～5元 fills 6 of 12, leaving 3 on each side. An odd place
// goes to the right, and <b> is measured before it is escaped.
it.each([
  [12, '0～5元', '___0～5元___'],
  [20, '用户实付金额的6%', '__用户实付金额的6%__'],
  [3, '青禾', '青禾'],
  [3, undefined, '___'],
  [6, '<b>', '_&lt;b&gt;__'],
])('a blank of %i holds %s', (width, value, html) => expect(centred(width, value).replaceAll('&nbsp;', '_')).toBe(html))

it.each(['split', 'sms', '5g'])('values from the address stay text in %s', (template) => {
  const data = Object.fromEntries(['fp', 'mno', 'sp', 'splitMno', 'accountRatio', 'sign'].map((key) => [key, '<img>']))
  expect(fillAgreement(template, data).content).not.toContain('<img')
})

it('the SMS authorisation runs five years and has one placeholder', () => {
  // Months count from 0, so this is 29 February 2028; 2033 has no such day, and the date moves to
  // 1 March.
  const { title, content } = fillAgreement('sms', {}, new Date(2028, 1, 29))
  expect(title).toBe('签名授权书')
  expect(content).toContain('2033年03月01日')
  expect([content, content.replace('被授权方', '某公司')].map((text) => hasPlaceholder('sms', text))).toEqual([
    true,
    false,
  ])
})

it('a private second party signs as a person, after the first', () => {
  expect(signersOf({})).toEqual([])
  expect(signersOf({ fp: '甲公司', fpName: '张三', fpMobile: '1', sp: '商户_李四', spMobile: '2' })).toEqual([
    { orgSigner: { orgName: '甲公司', transactor: { name: '张三', psnAccount: { accountMobile: '1' } } } },
    { psnSigner: { name: '李四', psnAccount: { accountMobile: '2' } } },
  ])
})
