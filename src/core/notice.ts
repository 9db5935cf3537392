import { ElNotification } from 'element-plus/es/components/notification/index.mjs'
import 'element-plus/es/components/notification/style/css.mjs'

const notifyAs = (type: 'success' | 'warning' | 'info' | 'error', usualTitle: string) =>
  (message: string, title = usualTitle) => { ElNotification({ type, title, message, duration: 3000 }) }

export const notifySuccess = notifyAs('success', '成功')
export const notifyWarning = notifyAs('warning', '温馨提示')
export const notifyInfo = notifyAs('info', '提醒')
export const notifyError = notifyAs('error', '错误')
