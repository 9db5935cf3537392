import { createAppFeedback } from '@/api/SystemCliApi'
import { notifySuccess } from '@/core/notice'
import { store } from '@/store'

/** Tells the developers about the page that a platform operator looks at, and on which installation. */
export async function feedbackStore(title = '', fullPath: string): Promise<void> {
  let content = `页面 ${title} ${fullPath}`
  const { admin, h5, api } = store.state.config.domainInfo.data ?? {}
  for (const [name, site] of [
    ['zur', admin],
    ['移动端', h5],
    ['API', api],
  ] as const) {
    if (site) content += `\n\n${name}${site.CDN ? `(${site.CDN})` : ''} ${site.domain}`
  }
  await createAppFeedback({ content })
  notifySuccess('请在群内继续补充说明 方便问题排查')
}
