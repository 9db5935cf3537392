import { withQuery } from './request'

/** A link to a page of the client apps, as designs, banners and menus store it: as JSON text. */
export interface PageLink { type?: string; title?: string; path?: string; data?: Record<string, unknown> }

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
