import { withQuery } from './request'
import { base64Url } from './storedFile'

/** A link to a page of the client apps, as designs, banners and menus store it: as JSON text. */
export interface PageLink {
  type?: string
  title?: string
  /** A page of the customer app, or a web address. Some kinds open no page. */
  path?: string | null
  /** The page's parameters. */
  data?: Record<string, unknown>
  /** Limits where the link is offered; without it, everywhere. */
  mode?: string[]
  app_id?: string
  gid?: string
  tel?: string
  bssid?: string
  pwd?: string
  inside?: boolean
  wx?: string
  ali?: string
  poster?: number
}

/** One line that describes a stored link. */
export function urlParsing(text: string | null | undefined): string {
  if (!text || text === '""') return '-'
  let link: PageLink
  try {
    link = (JSON.parse(text) ?? {}) as PageLink
  } catch {
    return text
  }
  const { type, title = '', path, data = {} } = link
  if (!path) return type === 'mpwx' ? title : JSON.stringify(link)
  const query = Object.keys(data ?? {}).length ? withQuery('', data).replace(/^\?/, path.includes('?') ? '&' : '?') : ''
  return `${title} ${path}${query}`
}

const encode = (value: unknown) =>
  encodeURIComponent(String(value ?? '')).replace(
    /[!'()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`,
  )

/** The page with its parameters, as the customer app's router takes it; empty when the link opens no page. */
export function linkRoute({ path, data }: PageLink): string {
  if (!path) return ''
  if (!data) return path
  const fields = Object.entries(data).flatMap(([key, value]) =>
    [value].flat().flatMap((one) => (one === undefined ? [] : `${encode(key)}=${encode(one)}`)),
  )
  if (path.includes('?')) return [path, ...fields].join('&')
  return `${path}?${fields.join('&')}`
}

/** Wraps a route in the redirect page, which opens it in whichever app scanned the code. */
export const polyRoute = (route: string, merchantId?: number) =>
  `pages/index/redirect?mode=poly${merchantId ? `&referer=m${merchantId}` : ''}&path=${base64Url(route)}`
