import type { LinkCode } from '@/api/records/merchantSettings'
import { LinkKind } from '@/api/codes/promotion'
import { fullUrl } from '@/components/globals/globals'
import { environment } from '@/core/environment'
import { base64Url } from '@/core/storedFile'
import { store } from '@/store'
import { apiURL, appLink } from '@/store/appLinks'

export type LinkVariant = 'base64' | 'wxn' | 'alis' | 'alin'

const redirectModes = { [LinkKind.aggregated]: 'urllink', [LinkKind.acquisition]: 'bk' }
const appIdPlaceholder = '[小程序APPID]'

function defaultAddress({ types, id, path, code }: LinkCode): string {
  if (types === LinkKind.short) return `${apiURL()}/api/t/${path}`
  const mode = redirectModes[types]
  if (!mode) return fullUrl(code, true, 200, 200)
  const areaId = store.state.agent.areaId
  const referer = types === LinkKind.aggregated && areaId ? `&referer=${areaId}` : ''
  return appLink(`pages/index/redirect?mode=${mode}${referer}&scene=${id}`)
}

/** What a mini-program is started with; empty for the kinds that are pictures. */
function sceneOf({ types, id, path }: LinkCode): string {
  if (types === LinkKind.short) return `/api/t/${path}`
  return redirectModes[types] ? `mode=${redirectModes[types]}&scene=${id}` : ''
}

/** The poster shows the shop (3) or the goods (5) that the target names, else the platform (1). */
function posterQuery({ path, code }: LinkCode): string {
  const target = [path, code].find((text) => text?.includes('?') && /merchant_id=|goods_id=/.test(text))
  return target ? `types=${target.includes('merchant_id=') ? 3 : 5}&${target.split('?')[1]}` : 'types=1'
}

/** The address of a record as the list reads it, or one of its variants. Empty where there is none. */
export function linkReduce(link: LinkCode, variant?: LinkVariant): string {
  const address = defaultAddress(link)
  if (!variant) return address
  if (variant === 'base64') return appLink(`pages/activity/poster?${posterQuery(link)}&code=${base64Url(address)}`)

  const scene = encodeURIComponent(sceneOf(link))
  if (!scene) return ''
  if (variant === 'wxn')
    return `weixin://dl/business/?appid=${link.msg?.appid || appIdPlaceholder}&path=pages/index/index&query=q=${scene}`
  if (variant === 'alis')
    return `alipays://platformapi/startapp?appId=${link.msg?.ali_appid || appIdPlaceholder}&page=/pages/index/index?q=${scene}`
  const scheme = `alipay://nfc/app?id=10000007&actionType=route&codeContent=${encodeURIComponent(address)}`
  return address && `${environment.alipayLinkPage}?s=dc&scheme=${encodeURIComponent(scheme)}`
}
