// @vitest-environment node
import { expect, it, vi } from 'vitest'
import { confirmInHost } from './approvalBox'

const showMessageBox = vi.hoisted(() => vi.fn(async (_window: object, _box: object) => ({ response: 0 })))
vi.mock('electron', () => ({ dialog: { showMessageBox } }))
vi.mock('../openWindows', () => ({ openWindows: { main: {} } }))

it.each([
  ['cd a\nls', 'cd a\nls'],
  ['echo \u202eab\rc', 'echo \\u{202e}ab\\u{d}c'],
  [`ls${'\n'.repeat(30)}rm x`, `ls${'⏎'.repeat(30)}rm x`],
  [`ls${' '.repeat(2500)}; rm x`, 'ls␣×2500; rm x'],
  [`if a\n${' '.repeat(12)}b`, `if a\n${' '.repeat(12)}b`],
  ['ls\t\t; rm x', 'ls⇥⇥; rm x'],
  ['ls\u3000\u00a0\u2003x', 'ls\\u{3000}\\u{a0}\\u{2003}x'],
  ['ls\ufffc\u{1d159}x', 'ls\\u{fffc}\\u{1d159}x'],
  ['ls\u3164\u2800\ufe0f\u{e0020}\ue000\ud800x', 'ls\\u{3164}\\u{2800}\\u{fe0f}\\u{e0020}\\u{e000}\\u{d800}x'],
])('shows all of %j, and Enter refuses', async (subject, detail) => {
  await confirmInHost('?', subject)
  expect(showMessageBox.mock.lastCall![1]).toMatchObject({ detail, buttons: ['允许', '拒绝'], defaultId: 1 })
})

it('refuses what is too long to be shown', () =>
  expect(confirmInHost('?', `ls ${'x'.repeat(3000)}; rm x`)).rejects.toThrow('内容过长'))
