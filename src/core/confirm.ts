import { ElMessageBox } from 'element-plus/es/components/message-box/index.mjs'
import 'element-plus/es/components/message-box/style/css.mjs'
import { admitClick, isTyping } from './clickGuard'

/**
 * Asks in a box in the middle of the page, and resolves with the button that was pressed, or "close" for neither. The
 * question is shown as text.
 */
export async function choiceBox(
  question: string,
  { title = '提示', confirm = '确定', cancel = '不用了', closeOnHashChange = true } = {},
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
    confirmButtonText: confirm,
    cancelButtonText: cancel,
    closeOnClickModal: false,
    distinguishCancelAndClose: true,
    closeOnHashChange,
    autofocus: !isTyping(),
    beforeClose(_answer, _box, close) {
      if (admitClick()) close()
    },
  }).then(
    () => 'confirm' as const,
    (answer: 'cancel' | 'close') => answer,
  )
  return Promise.race([answer, left]).finally(() => box.abort())
}

/** Resolves with whether the person agreed. */
export const confirmBox = async (...question: Parameters<typeof choiceBox>) =>
  (await choiceBox(...question)) === 'confirm'
