import type { Session } from 'electron'
import { isInternalHost, isPrivateAddress } from '../core/surroundings'
import { consoleOrigin, isConsolePage, isOpenedBySystem } from './consolePages'
import { apiOrigin } from './settings'

/** Devices, notices, sound and the like are for the console's own pages; pages of others shown inside them get nothing. */
export function grantPermissions(session: Session) {
  session.setPermissionCheckHandler((_contents, _permission, origin) => isConsolePage(origin))
  session.setPermissionRequestHandler((_contents, permission, answer, details) => {
    const opens =
      permission !== 'openExternal' ||
      (details.isMainFrame && 'externalURL' in details && isOpenedBySystem(details.externalURL))
    answer(isConsolePage(details.requestingUrl) && opens)
  })
}

interface Asking {
  origin: string
  headers: string
}

/**
 * Lets the console's own pages read what public hosts answer to strangers (stored files, pictures and menus for imports),
 * as if each host had agreed. What a host answers to somebody signed in is read only from the platform's API.
 * Pages of others, and hosts around this machine, keep the rules of the web.
 */
export function permitReading(session: Session) {
  const { webRequest } = session
  const asking = new Map<number, Asking>()
  webRequest.onBeforeSendHeaders(({ id, initiatorOrigin, requestHeaders }, send) => {
    // After a redirect to another host the page asks as "null".
    if (initiatorOrigin === consoleOrigin)
      asking.set(id, {
        origin: requestHeaders.Origin ?? consoleOrigin,
        headers: requestHeaders['Access-Control-Request-Headers'] ?? '',
      })
    send({})
  })
  webRequest.onErrorOccurred(({ id }) => {
    asking.delete(id)
  })
  webRequest.onHeadersReceived(({ id, url, method, responseHeaders = {} }, answer) => {
    const page = asking.get(id)
    asking.delete(id)
    const { protocol, host, hostname } = new URL(url)
    const isApi = `${protocol}//${host}` === apiOrigin
    const permit = () =>
      answer({
        responseHeaders: readableBy(page!, responseHeaders, isApi),
        // Hosts that know nothing of such questions refuse them.
        ...(method === 'OPTIONS' && { statusLine: 'HTTP/1.1 200 OK' }),
      })
    if (!page) answer({})
    else if (isApi) permit()
    else void isNearby(session, hostname).then((nearby) => (nearby ? answer({}) : permit()))
  })
}

/** Proxies on this machine answer every name with an address of this network, and lead to the real one themselves. */
const proxyAddress = /^198\.1[89]\./

/** A public name, too, may lead to this machine or one around it. */
async function isNearby(session: Session, hostname: string): Promise<boolean> {
  if (isInternalHost(hostname)) return true
  // What isn't resolved here, a proxy resolves elsewhere.
  const { endpoints } = await session.resolveHost(hostname).catch(() => ({ endpoints: [] }))
  return endpoints.some(({ address }) => isPrivateAddress(address) && !proxyAddress.test(address))
}

function readableBy(
  { origin, headers }: Asking,
  received: Record<string, string[]>,
  withCredentials: boolean,
): Record<string, string[]> {
  const kept = Object.entries(received).filter(([name]) => !name.toLowerCase().startsWith('access-control-'))
  return {
    ...Object.fromEntries(kept),
    'Access-Control-Allow-Origin': [origin],
    ...(withCredentials && { 'Access-Control-Allow-Credentials': ['true'] }),
    'Access-Control-Allow-Methods': ['GET, HEAD, POST, PUT, PATCH, DELETE'],
    'Access-Control-Allow-Headers': [headers],
    'Access-Control-Expose-Headers': [kept.map(([name]) => name).join(', ')],
  }
}
