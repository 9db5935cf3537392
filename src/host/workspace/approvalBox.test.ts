/*
 * Checks that the approval box shows the whole subject in visible form, and that a subject too
 * long for it is refused.
 */
import { expect, it, vi } from 'vitest'
import { confirmInHost } from './approvalBox'

const showMessageBox = vi.hoisted(() => vi.fn(async (_window: object, _box: object) => ({ response: 0 })))
vi.mock('electron', () => ({ dialog: { showMessageBox } }))
vi.mock('../openWindows', () => ({ openWindows: { main: {} } }))

// The second text has 32 lines, above the limit of 20, so its line breaks become signs.
it.each([
  ['cd a\nls', 'cd a\nls'],
  [`ls${'\nls'.repeat(30)}\nrm x`, `ls${'⏎ls'.repeat(30)}⏎rm x`],
  [`ls${' '.repeat(2500)}; rm x`, 'ls␣×2500; rm x'],
])('shows all of %j, and Enter refuses', async (subject, detail) => {
  await confirmInHost('?', subject)
  expect(showMessageBox.mock.lastCall![1]).toMatchObject({ detail, buttons: ['允许', '拒绝'], defaultId: 1 })
})

it('refuses what is too long to be shown', () =>
  expect(confirmInHost('?', `ls ${'x'.repeat(3000)}; rm x`)).rejects.toThrow('内容过长'))
