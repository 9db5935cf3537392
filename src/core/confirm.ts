import { ElMessageBox } from 'element-plus/es/components/message-box/index.mjs'
import 'element-plus/es/components/message-box/style/css.mjs'
import { admitClick, isTyping } from './clickGuard'

/**
 * Asks in a box in the middle of the page, and resolves with the button that was pressed, or "close" for neither. The
 * question is shown as text. Where `confirm` loses something or may act twice (`danger`), Enter chooses `cancel`.
 */
export async function choiceBox(
  question: string,
  { title = '提示', confirm = '确定', cancel = '不用了', danger = false, closeOnHashChange = true } = {},
): Promise<'confirm' | 'cancel' | 'close'> {
  // The second half of a double click must not answer the box that the first half opened.
  admitClick()
  // Element Plus closes the box when the address changes, but leaves its promise open.
  const box = new AbortController()
  const left = new Promise<'close'>((resolve) => {
    if (closeOnHashChange) window.addEventListener('hashchange', () => resolve('close'), { signal: box.signal })
  })
  const answer = ElMessageBox.confirm(question, title, {
    type: 'warning',
    // The library's confirming button is the main one, and has the focus.
    confirmButtonText: danger ? cancel : confirm,
    cancelButtonText: danger ? confirm : cancel,
    closeOnClickModal: false,
    distinguishCancelAndClose: true,
    closeOnHashChange,
    autofocus: !isTyping(),
    beforeClose(_answer, _box, close) {
      if (admitClick()) close()
    },
  }).then(
    () => (danger ? 'cancel' : 'confirm'),
    (answer: 'cancel' | 'close') => (answer === 'cancel' && danger ? 'confirm' : answer),
  )
  return Promise.race([answer, left]).finally(() => box.abort())
}

/** Resolves with whether the person agreed. */
export const confirmBox = async (...question: Parameters<typeof choiceBox>) =>
  (await choiceBox(...question)) === 'confirm'
