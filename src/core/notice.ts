import { ElNotification } from 'element-plus/es/components/notification/index.mjs'
import 'element-plus/es/components/notification/style/css.mjs'

const notifyAs =
  (type: 'success' | 'warning' | 'info' | 'error', usualTitle: string) =>
  (message: string, title = usualTitle) => {
    ElNotification({ type, title, message, duration: 3000 })
  }

export const notifySuccess = notifyAs('success', '成功')
export const notifyWarning = notifyAs('warning', '温馨提示')
export const notifyInfo = notifyAs('info', '提醒')
export const notifyError = notifyAs('error', '错误')

/** A notice that leads somewhere. `html` must have been cleaned; without it the text is shown as text. */
export function notifyMessage({
  type,
  title,
  text,
  html,
  open,
}: {
  type: 'info' | 'warning'
  title: string
  text: string
  html?: string
  open: () => void
}) {
  const notice = ElNotification({
    type,
    title,
    message: html ?? text,
    dangerouslyUseHTMLString: html !== undefined,
    duration: 5000,
    customClass: 'notice-that-leads',
    onClick() {
      notice.close()
      open()
    },
  })
}
