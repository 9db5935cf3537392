/*
 * Checks the rules around text message accounts, templates and signatures, mostly at their limits,
 * and what is taken over from a recognised document.
 */
import { expect, it } from 'vitest'
import { isRecognizable, isUsable, recognizedFields, settingsProblem, signProblem, templateText } from './kovra'

it('writes variables as the platform does', () =>
  expect(templateText('{%@6%}{%变量1%}{%变量2%}{%@6%}')).toBe('${code}${参数1}${参数2}{%@6%}'))

it.each([
  [6, '码${code}', true],
  [6, '', true],
  [6, '${code}${参数1}', false],
  [6, 'SMS_1', false],
  [1, 'SMS_1', true],
])('provider %i with the template %j may be saved: %s', (id, code_template, may) =>
  expect(!settingsProblem({ id, code_template })).toBe(may),
)

it.each([
  [16, 32, true],
  [15, 32, false],
  [16, 33, false],
])('an id of %i and a key of %i characters can be used: %s', (id, key, can) =>
  expect(isUsable({ kovra_sms_id: 'i'.repeat(id), kovra_sms_key: 'k'.repeat(key) })).toBe(can),
)

it('asks for the papers of a signature in order', () => {
  const form = {}
  // Keeps the order in which `signProblem` asks. Label 2 makes it a brand; otherwise the two
  // screenshot steps would be skipped.
  const given = {
    label: 2,
    creditCodeUrl: 'a',
    screenshot: 'a',
    fiveg: 'a',
    contract: 'a',
    idCardFront: 'a',
    idCardBack: 'a',
    phone: '1',
  }
  const asked = Object.entries(given).map(([field, value]) => {
    // The problem is read before the field is filled in, so it belongs to the field still missing.
    // The pattern keeps the earliest of its words, as some messages contain several.
    const problem = signProblem(form)
    Object.assign(form, { [field]: value })
    return /来源|营业执照|截图|授权书|身份证|手机号/.exec(problem!)![0]
  })
  // 截图 and 身份证 appear twice because one message covers two fields and remains until both are
  // given.
  expect(asked).toEqual(['来源', '营业执照', '截图', '截图', '授权书', '身份证', '身份证', '手机号'])
  expect(signProblem(form)).toBeUndefined()
})

it('takes only what was recognised', () => {
  const read = { 单位名称: '青禾', 法人: '' }
  expect(recognizedFields({ remark: '公司全称' }, read, true)).toEqual({ company: '青禾', content: '青禾' })
  expect(recognizedFields({}, read, true)).toEqual({ company: '青禾' })
  expect(['a.jpeg', 'a b.png', 'a.webp'].map(isRecognizable)).toEqual([true, false, false])
})
