import { ElNotification, type NotificationParams } from 'element-plus/es/components/notification/index.mjs'
import 'element-plus/es/components/notification/style/css.mjs'
import type { VNode } from 'vue'

/**
 * Notices stand at the lower left, where no screen has its main buttons: those are in bars at the top, at the right, and
 * in a save bar or footer at the bottom, above which this distance (px) keeps them.
 */
const barOffset = 72

/** For this time (ms) a new notice ignores the pointer, which may have been on its way to what lies beneath. */
const pointerDelay = 1000

interface Notice {
  type: 'success' | 'warning' | 'info' | 'error'
  title: string
  /** Given the times it was repeated, or else the title counts them. */
  message: string | ((times: number) => string)
  isHtml?: boolean
  /** 0 stays until somebody closes it. */
  duration: number
  /** `left` had the focus until the click took it. */
  onClick?: (left: Element | null) => void
  /** In place of the message, where it holds more than text. */
  content?: VNode
  onClose?: () => void
}

/** The notices on screen by their content; `repeat` takes a repetition of one. */
const openNotices = new Map<string, { notice: Notice; repeat: (repeated: Notice) => void; close: () => void }>()
const keyOf = ({ type, title, message }: Notice) => JSON.stringify([type, title, message])
let noticesShown = 0

/**
 * The library closes notices on Escape, which people press for a dialog, and has no option against it: it must not hear the
 * keyboard for what this opens.
 */
function withoutKeyboard<Opened>(open: () => Opened): Opened {
  document.addEventListener = () => {}
  try {
    return open()
  } finally {
    // The document's own method shows again.
    delete (document as Partial<Document>).addEventListener
  }
}

/** An identical notice that is still open gets a count and a fresh timer instead of a twin. */
function show(notice: Notice) {
  const { type, title, message, isHtml, duration, content } = notice
  const key = keyOf(notice)
  const twin = openNotices.get(key)
  if (twin) return void twin.repeat(notice)

  const ownClass = `notice-${++noticesShown}`
  let { onClick } = notice
  let count = 1
  let timer: ReturnType<typeof setTimeout>
  let left: Element | null = null
  const options: NotificationParams = {
    type,
    title,
    message: content ?? (typeof message === 'string' ? message : message(count)),
    dangerouslyUseHTMLString: isHtml,
    // The library's own timer can't be restarted.
    duration: 0,
    position: 'bottom-left',
    offset: barOffset,
    customClass: onClick ? `${ownClass} notice-that-leads` : ownClass,
    onClick() {
      if (!onClick) return
      close()
      onClick(left)
    },
    onClose() {
      clearTimeout(timer)
      openNotices.delete(key)
      notice.onClose?.()
    },
  }
  const { close } = duration ? ElNotification(options) : withoutKeyboard(() => ElNotification(options))
  const element = document.querySelector(`.${ownClass}`)
  element?.addEventListener('mousedown', () => (left = document.activeElement))
  let isPointedAt = false
  setTimeout(() => {
    if (type === 'success') element?.addEventListener('pointermove', close)
    else {
      // Such a notice stays while it is pointed at, but not because it slid under a resting pointer.
      element?.addEventListener('pointermove', () => (isPointedAt = true))
      element?.addEventListener('pointerleave', () => (isPointedAt = false))
    }
  }, pointerDelay)
  function restartTimer() {
    clearTimeout(timer)
    if (duration) timer = setTimeout(() => (isPointedAt ? restartTimer() : close()), duration)
  }
  restartTimer()
  function repeat(repeated: Notice) {
    onClick = repeated.onClick
    count++
    if (typeof message === 'string')
      element?.querySelector('.el-notification__title')?.setAttribute('data-count', String(count))
    else element?.querySelector('.el-notification__content')?.replaceChildren(message(count))
    restartTimer()
  }
  openNotices.set(key, { notice, repeat, close })
  return close
}

/** As a notice's duration. */
export const untilClosed = 0

const notifyAs =
  (type: Notice['type'], usualTitle: string) =>
  (message: string, title = usualTitle, duration = 3000) =>
    void show({ type, title, message, duration })

export const notifySuccess = notifyAs('success', '成功')
export const notifyWarning = notifyAs('warning', '温馨提示')
export const notifyInfo = notifyAs('info', '提醒')
export const notifyError = notifyAs('error', '错误')

/** A warning that stays while its reason lasts: call the result when it ends. */
export const notifyLasting = (message: string, more?: Pick<Notice, 'content' | 'onClose'>) =>
  show({ type: 'warning', title: '温馨提示', message, duration: 0, ...more })

/** More would cover the menu. */
const mostMessages = 3
const furtherMessages = (times: number) => `还有 ${times} 条`

/**
 * A notice that leads somewhere. `html` must have been cleaned; without it the text is shown as text. One that `lasts` stays
 * while its reason does: call the result when that ends.
 */
export function notifyMessage({
  type,
  title,
  text,
  html,
  open,
  lasts = false,
}: {
  type: 'info' | 'warning'
  title: string
  text: string
  html?: string
  open: NonNullable<Notice['onClick']>
  lasts?: boolean
}) {
  const duration = lasts ? 0 : 5000
  const notice = { type, title, message: html ?? text, isHtml: html !== undefined, duration, onClick: open }
  const shown = [...openNotices.values()].filter(({ notice: { onClick } }) => onClick)
  const hasRoom = lasts || shown.length < mostMessages || openNotices.has(keyOf(notice))
  return show(hasRoom ? notice : { type: 'info', title: '新消息', message: furtherMessages, duration, onClick: open })
}

/** Private chats are told by them. */
export function closeMessages() {
  for (const { notice, close } of openNotices.values()) if (notice.onClick) close()
}
