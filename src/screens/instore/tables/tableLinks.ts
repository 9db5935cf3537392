/*
 * Turns a table into a link to its menu, in the form that the chosen kind of link needs.
 */
import type { DiningTable } from '@/api/StoreApi'
import { environment } from '@/core/environment'
import { polyRoute } from '@/core/pageLink'
import { base64Url } from '@/core/storedFile'

export type LinkKind = '' | 'base64' | 'alin' | 'alis' | 'wxn'

/** The shop replaces it by hand after copying. */
const unknownAppId = '[小程序APPID]'

/** A way to a table's menu. */
export function linkReduce(
  { id, msg }: Pick<DiningTable, 'id' | 'msg'>,
  kind: LinkKind,
  merchantId: number,
  appURL: string,
) {
  const shop = `merchant_id=${merchantId}&private=true&share=true`
  // No leading slash here: the same text goes through polyRoute for the web link and into the
  // base64 path of the mini programs.
  const menu = `pages/merchant/goodsList?${shop}&mode=-4&table_id=${id}`
  const link = `${appURL}/#/${polyRoute(menu, merchantId)}`
  const schemeQuery = encodeURIComponent(`mode=poly&path=${base64Url(menu)}`)
  // The link is encoded here as one parameter, and `alin` encodes the finished scheme again as a
  // parameter of its page. Each layer is undone by a different reader, so neither may be left out.
  const nfcScheme = `alipay://nfc/app?id=10000007&actionType=route&codeContent=${encodeURIComponent(link)}`
  // All five are built on each call and one is picked. A table without an app id still gets its
  // link, with the placeholder in it.
  return {
    '': link,
    base64: `${appURL}/#/pages/activity/poster?${shop}&code=${base64Url(link)}`,
    alin: `${environment.alipayLinkPage}?s=dc&scheme=${encodeURIComponent(nfcScheme)}`,
    alis: `alipays://platformapi/startapp?appId=${msg?.ali_appid || unknownAppId}&page=/pages/index/index?q=${schemeQuery}`,
    wxn: `weixin://dl/business/?appid=${msg?.appid || unknownAppId}&path=pages/index/index&query=q=${schemeQuery}`,
  }[kind]
}
