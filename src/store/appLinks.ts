import { copyToClipboard } from '@/core/browser'
import { apiHost, environment } from '@/core/environment'
import { notifyError } from '@/core/notice'
import { linkRoute, polyRoute, type PageLink } from '@/core/pageLink'
import { ifPossible } from '@/core/request'
import { store } from './index'

/** The customer app's base address: the platform's, else the setting, else empty. Reactive; see `loadAppURL`. */
export const appURL = () => (store.state.config.domainInfo?.appURL || environment.appURL).replace(/\/+$/, '')

/** The back end's public base address. Reactive, like `appURL`. */
export const apiURL = () => (store.state.config.domainInfo?.apiURL || apiHost()).replace(/\/+$/, '')

/** Loads the domain information unless it is cached. Call it once before showing links; it never rejects. */
export async function loadAppURL(): Promise<string> {
  // The setting may still serve.
  await ifPossible(store.dispatch('config/getDomainInfo'))
  return appURL()
}

export const notifyNoAppURL = () => notifyError('未获取到用户端地址', '失败')

const appFolders = { customer: '', merchant: '/merchant', rider: '/delivery' }

/** The address of a client app's page, such as "pages/index/mine?id=1". Empty while the base address is unknown. */
export function appLink(route: string, app: keyof typeof appFolders = 'customer'): string {
  if (route.startsWith('http')) return route
  return appURL() && `${appURL()}${appFolders[app]}/#/${route.replace(/^\//, '')}`
}

export const copyAppLink = (route: string) => (appLink(route) ? copyToClipboard(appLink(route)) : notifyNoAppURL())

const localHosts = ['localhost', '127.0.0.1', '[::1]']

/** The web address of a console page, to hand out. The desktop application has no web host of its own; empty if none is known. */
export function consoleLink(path: string): string {
  const { protocol, hostname, origin } = location
  if (/^https?:$/.test(protocol))
    return (localHosts.includes(hostname) ? origin : origin.replace(/^http:/, 'https:')) + path
  if (environment.webURL) return environment.webURL + path
  const host = store.state.config.domainInfo?.data?.admin?.domain
  return host ? `https://${host}${path}` : ''
}

/** The address of a stored link; empty if it opens no page. A `shared` code for all apps goes through `polyRoute`. */
export function linkUrl(link: PageLink, shared = false): string {
  const route = linkRoute(link)
  const isWrapped = shared && link.type === 'poly' && !route.startsWith('http')
  return route && appLink(isWrapped ? polyRoute(route) : route)
}
