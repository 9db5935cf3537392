import { dialog } from 'electron'
import { openWindows } from '../openWindows'

const allow = 0
const deny = 1
/** A system box doesn't scroll, so anything longer could hide its end below the screen. */
const maxLength = 3000
const maxLines = 20

/** More blanks than an indentation has would push what follows out of sight. */
const longGap = / {21,}/g
/** Controls, directions, fillers, blanks other than the usual one: whatever leaves no ink, or none that is known. */
const withoutInk =
  /[\p{C}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}\u2800\ufffc\u{13441}\u{13442}\u{16fe4}\u{1d159}]|(?! )\p{Zs}/gu

/** Makes everything visible, so that the box shows exactly what will run. */
function visible(text: string): string {
  const keepsLines = text.split('\n').length <= maxLines
  return text
    .replace(withoutInk, (character) => {
      if (character === '\n') return keepsLines ? character : '⏎'
      return character === '\t' ? '⇥' : `\\u{${character.codePointAt(0)!.toString(16)}}`
    })
    .replace(longGap, ({ length }) => `␣×${length}`)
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
