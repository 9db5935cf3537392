/*
 * Checks how the account form handles a robot webhook key and the three password fields. The key
 * tests go to the core helpers; the password tests go through passwordError, which gives the
 * message to show or an empty string, and sentProfile, which decides what leaves the form.
 */
import { describe, expect, it } from 'vitest'
import { isRobotKey, robotKey } from '@/core/robotKey'
import { passwordError, sentProfile, type AccountForm } from './accountForm'

const key = '6c2f9a1e-7b0d-4c55-9e21-0f3a8d1b7c64'

it('a pasted robot address leaves its key', () => {
  expect(robotKey(`https://qyapi.weixin.qq.com/cgi-bin/webhook/send?key=${key}`)).toBe(key)
  expect(robotKey(key)).toBe(key)
})

// The third key differs only in the digit that opens its third group, 7 for 4, and the fourth has
// one character too many.
it.each([
  [key, true],
  [key.toUpperCase(), true],
  ['6c2f9a1e-7b0d-7c55-9e21-0f3a8d1b7c64', false],
  [`${key}0`, false],
  ['https://a.cn/hook', false],
  ['', false],
])('%s is a robot key: %s', (text, is) => {
  expect(isRobotKey(text)).toBe(is)
})

describe('passwords', () => {
  const passwords = (old_password: string, password: string, confirm: string) => ({ old_password, password, confirm })
  // The mismatch is tested before the missing old password, and an old one typed alone is no
  // error, since nothing would change.
  it.each([
    ['none', passwords('', '', ''), ''],
    ['the old one alone', passwords('abcdef', '', ''), ''],
    ['two that differ', passwords('abcdef', 'new-one', 'new-0ne'), '两次密码输入不一致'],
    ['no confirmation', passwords('abcdef', 'new-one', ''), '两次密码输入不一致'],
    ['no old one', passwords('', 'new-one', 'new-one'), '请输入旧密码'],
    ['all three', passwords('abcdef', 'new-one', 'new-one'), ''],
  ])('%s', (_what, given, error) => {
    expect(passwordError(given)).toBe(error)
  })

  it('travel only with a new one', () => {
    const form: AccountForm = {
      name: '林晓峰',
      role: 'clerk',
      avatar: '',
      mobile: '13800000003',
      ali_account: '',
      wx_work_id: '',
      webhook: '',
      ...passwords('abcdef', '', ''),
    }
    // Looks at the keys, since a property left undefined would still be listed.
    expect(Object.keys(sentProfile(form))).not.toContain('old_password')
    expect(sentProfile({ ...form, password: 'new-one', confirm: 'new-one' })).toMatchObject(
      passwords('abcdef', 'new-one', 'new-one'),
    )
  })
})
