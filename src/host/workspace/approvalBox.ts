import { dialog } from 'electron'
import { visibleText } from '../../core/visibleText'
import { openWindows } from '../openWindows'

const allow = 0
const deny = 1
/** A system box doesn't scroll, so anything longer could hide its end below the screen. */
const maxLength = 3000
const maxLines = 20

function visible(text: string): string {
  const shown = visibleText(text)
  return shown.split('\n').length > maxLines ? shown.replaceAll('\n', '⏎') : shown
}

/**
 * Asks the user in a box of the host, and throws unless they agree. The page's `approved` is not enough: any script in
 * the page can send it.
 */
export async function confirmInHost(question: string, subject: string): Promise<void> {
  const detail = visible(subject)
  if (detail.length > maxLength) throw new Error('内容过长，无法完整显示给用户确认')
  const window = openWindows.main
  const answer =
    window &&
    (await dialog.showMessageBox(window, {
      type: 'warning',
      title: '安全确认',
      message: question,
      detail,
      buttons: ['允许', '拒绝'],
      defaultId: deny,
      cancelId: deny,
      noLink: true,
    }))
  if (answer?.response !== allow) throw new Error('用户拒绝了此操作')
}
