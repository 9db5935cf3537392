import { appLink, loadAppURL, notifyNoAppURL } from '@/store/appLinks'

/** The document's page in the customer app. Empty, after a notice, while the app's address is unknown. */
export async function articleShareLink(id: number) {
  if (!(await loadAppURL())) notifyNoAppURL()
  return appLink(`pages/index/article?id=${id}`)
}
