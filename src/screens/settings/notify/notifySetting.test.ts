/*
 * Checks which fields a notification channel shows, how its JSON values are opened and written
 * back, and which templates stop a save.
 */
import { expect, test, vi } from 'vitest'
import type { NotifySetting } from '@/api/records/takeoutSettings'
import { channelFields, settingBody, settingForm, settingProblem } from './notifySetting'

// Vitest lifts this call above the imports, so whichever module imports notifyError gets the
// silent one.
vi.mock('@/core/notice', () => ({ notifyError: () => {} }))

const setting = (values: string) => ({ id: 1, config_list: [{ status: 2, template_id: '', values }] }) as NotifySetting

test.each([
  [1, 1, 'repeats miniProgram'],
  [2, 1, 'miniProgram orderScenes'],
  [1, 6, 'plays condition areas'],
  [1, 7, 'webhook areas'],
  [5, 8, 'deliveryScenes areas'],
  [8, 2, ''],
  [5, 3, ''],
])('setting type %i, channel kind %i has: %s', (type, kind, fields) => {
  // The names come in the key order of the object from channelFields, so reordering it changes the
  // expected texts.
  const shown = Object.entries(channelFields(type, kind)).filter(([, has]) => has)
  expect(shown.map(([name]) => name).join(' ')).toBe(fields)
})

test('empty values are a record, and unreadable ones fail the load', () => {
  // Both texts open as an empty record, to which settingForm adds the action_type list.
  for (const empty of ['', 'null'])
    expect(settingBody(settingForm(setting(empty))).config_list[0]!.values).toBe('{"action_type":[]}')
  expect(() => settingForm(setting('{"area":'))).toThrow('无法解析')
})

test('a parameter mark in an area of a channel that is off stops the save', () => {
  // Single quotes keep the ${参数1} mark as literal text.
  expect(settingProblem(settingForm(setting('{"area":{"2":"SMS_${参数1}"}}')))).toBeDefined()
  expect(settingProblem(settingForm(setting('{"area":{"2":""}}')))).toBeUndefined()
})
