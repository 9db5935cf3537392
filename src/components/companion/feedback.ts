import { createAppFeedback } from '@/api/SystemCliApi'
import { notifySuccess } from '@/core/notice'
import { store } from '@/store'

/** Tells the developers about the page that a platform operator looks at, and on which installation. */
export async function feedbackStore(title = '', fullPath: string): Promise<void> {
  let content = `页面 ${title} ${fullPath}`
  const { data } = store.state.config.domainInfo
  if (data) {
    for (const [name, site] of [
      ['zur', data.admin],
      ['移动端', data.h5],
      ['API', data.api],
    ] as const) {
      content += `\n\n${name}${site?.CDN ? `(${site.CDN})` : ''} ${site?.domain ?? ''}`
    }
  }
  await createAppFeedback({ content })
  notifySuccess('请在群内继续补充说明 方便问题排查')
}
