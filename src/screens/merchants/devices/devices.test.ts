/*
 * Checks the catalogue lookups, the form rules by model code and the reading of a device's
 * message. The codes in the tables are picked from both sides of the limits at 100, 200 and 300
 * and from the sets of exceptions. An unlisted code, 77, stands for a model that nobody knows.
 */
import { expect, it } from 'vitest'
import { modelFields, modelHelp, modelTitle, printsLabels } from './deviceModels'
import { deviceReport, liveAddress } from './deviceState'

// Covers a model directly under its vendor, one two groups deep, and one beside that inner group.
it.each([
  [1, '飞鹅云/小票58mm'],
  [300, '智能控制/视频设备/萤石云'],
  [203, '智能控制/空开断路器'],
  [77, '未知'],
])('model %i is told as %s', (code, title) => expect(modelTitle(code)).toBe(title))

it("a model has its vendor's help, others have none", () => {
  // Models 1 and 8 share a vendor and so the same help. The group of 300 has none, nor has the one
  // above it.
  expect([modelHelp(8), modelHelp(25)?.at(-1), modelHelp(300), modelHelp(77)]).toEqual([
    modelHelp(1),
    { link: 'V1后台' },
    undefined,
    undefined,
  ])
})

// 99, 100 and 101 show that copies end below 100 and that a version belongs to 100 alone; 200 is
// the first without scenes.
it.each([
  // code, key, required, account, copies, version, scenes
  [1, '设备密钥', true, true, true, false, true],
  [2, undefined, undefined, true, true, false, true],
  [5, '设备密钥', false, false, true, false, true],
  [24, '设备型号', false, false, true, false, true],
  [97, '设备校验码', true, false, true, false, true],
  [99, '设备密钥', true, true, true, false, true],
  [100, '设备密钥', false, false, false, true, true],
  [101, '设备密钥', true, true, false, false, true],
  [110, undefined, undefined, false, false, false, true],
  [200, '设备密钥', true, true, false, false, false],
  [303, '通道号', false, false, false, false, false],
])('the form of model %i', (code, key, required, account, copies, version, scenes) => {
  // A model without a key has no key object, so both its title and its required flag are
  // undefined.
  const fields = modelFields(code)
  expect([
    fields.key?.title,
    fields.key?.required,
    fields.account,
    fields.copies,
    fields.version,
    fields.scenes,
  ]).toEqual([key, required, account, copies, version, scenes])
})

// The last two, 1 and 99, print receipts and must not count.
it('label printers are few', () =>
  expect([8, 18, 24, 25, 31, 1, 99].map(printsLabels)).toEqual([true, true, true, true, true, false, false]))

it('a cloud box reports values; what is too short or no record leaves them empty', () => {
  // Long enough to be parsed, and without three of the reported fields.
  const message = JSON.stringify({ imei: '860123456789012', imsi: '460', batt: 3900, volume: '5(1-9)' })
  const values = (text: string) => {
    const report = deviceReport({ brand: 108, message: text })
    return 'lines' in report ? report.lines.map(({ value }) => value) : report.text
  }
  // The three gaps are iccid, verno and ProdDate. Only the battery gets a unit.
  expect(values(message)).toEqual(['860123456789012', '460', '', '', '', '3900（mv）', '5(1-9)'])
  // The first text is valid JSON but has just 12 characters; the second is long enough but can't
  // be parsed.
  for (const text of ['{"imei":"1"}', 'not a record but longer than 32 characters'])
    expect(values(text)).toEqual(['', '', '', '', '', '', ''])
  // An empty message gives a dash even for a cloud box, and brand 1 shows its text untouched.
  expect([values(''), deviceReport({ brand: 1, message: '缺纸' })]).toEqual(['-', { text: '缺纸' }])
})

// Two rows fail by their scheme, one because model 1 is no camera, and one for want of a message.
it.each([
  [300, 'https://live.example/1.mp4', true],
  [303, 'http://live.example/1', true],
  [300, 'rtmp://live.example/1', false],
  [301, 'javascript:alert(1)', false],
  [1, 'https://live.example/1', false],
  [302, undefined, false],
])('device %i with %s can be watched: %s', (brand, message, can) => expect(!!liveAddress({ brand, message })).toBe(can))
