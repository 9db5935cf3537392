/*
 * Puts an application's own network hooks in front of Chromium's traffic over the DevTools
 * protocol. Each paused request reaches handle, which reports a failure, offers the answer's
 * headers to a listener, asks the page about a navigation, or answers from a scheme handler. The
 * caller fills the schemes and listeners that interceptRequests returns, and handle looks them up
 * anew for each request. Request addresses change form on the way: toHost gives listeners and
 * pages the host's form, and toChromium turns headers back.
 */
import type { CDPSession } from '@playwright/test'

/** A request that Chromium holds until we decide, before it leaves and again when its answer begins. */
interface Paused {
  requestId: string
  networkId?: string
  /**
   * Present only when a redirect caused this request; handle uses it just as a flag for mayGo.
   */
  redirectedRequestId?: string
  frameId: string
  resourceType: string
  request: { url: string; urlFragment?: string; method: string; headers: Headers }
  responseStatusCode?: number
  responseErrorReason?: string
  responseHeaders?: { name: string; value: string }[]
}
type Headers = Record<string, string>
interface Details {
  id: number
  url: string
  method: string
  initiatorOrigin?: string
  requestHeaders: Headers
  responseHeaders?: Record<string, string[]>
}
interface Changes {
  responseHeaders?: Record<string, string | string[]>
  statusLine?: string
}
/**
 * The answer must be called for the two header events, because the request stays paused until
 * then.
 */
type Listener = (details: Details, answer: (changes: Changes) => void) => void

/** A page that may be asked before its main frame goes anywhere. */
export interface Navigating {
  getURL(): string
  mayGo(url: string, redirected: boolean): boolean
}

// Chromium knows no schemes of ours, so their pages live under https addresses that nobody else can have.
const ownSchemes = new Set<string>()
/**
 * Must run before toChromium meets an address of the scheme, since an unknown scheme passes
 * through unchanged. The set is shared by the whole module, not kept for each session.
 */
export const registerSchemes = (schemes: { scheme: string }[]) =>
  schemes.forEach(({ scheme }) => ownSchemes.add(scheme))
export const toChromium = (text: string) =>
  text.replace(/([a-z]+):\/\/([a-z]+)/g, (whole, scheme: string, host: string) =>
    ownSchemes.has(scheme) ? `https://${host}.${scheme}.invalid` : whole,
  )
export const toHost = (text: string) => text.replace(/https:\/\/([a-z]+)\.([a-z]+)\.invalid/g, '$2://$1')

/** Every request of every page passes here, as it would pass through the host's own network. */
export async function interceptRequests(session: CDPSession, pageOf: (frameId: string) => Navigating | undefined) {
  const schemes = new Map<string, (request: Request) => Promise<Response>>()
  const listeners: Partial<Record<'onBeforeSendHeaders' | 'onHeadersReceived' | 'onErrorOccurred', Listener>> = {}
  const numbers = new Map<string, number>()

  /** Who asked first: after a redirect to another host, the request itself no longer says. */
  const initiatorOf = ({ request, frameId }: Paused) => {
    const { Origin: origin } = request.headers
    return origin === 'null' && pageOf(frameId)
      ? /^\w+:\/\/[^/]+/.exec(pageOf(frameId)!.getURL())?.[0]
      : origin && toHost(origin)
  }
  const detailsOf = (paused: Paused): Details => {
    const { requestId, networkId, request, responseHeaders } = paused
    // The network id is the same before sending and when the answer begins, so a listener sees one
    // number for both pauses.
    const key = networkId ?? requestId
    if (!numbers.has(key)) numbers.set(key, numbers.size + 1)
    const received: Record<string, string[]> = {}
    // A repeated header arrives as separate entries; two Set-Cookie entries become one name with
    // both values in order.
    for (const { name, value } of responseHeaders ?? []) (received[name] ??= []).push(value)
    const requestHeaders = Object.fromEntries(
      Object.entries(request.headers).map(([name, value]) => [name, toHost(value)]),
    )
    return {
      id: numbers.get(key)!,
      url: toHost(request.url),
      method: request.method,
      initiatorOrigin: initiatorOf(paused),
      requestHeaders,
      responseHeaders: received,
    }
  }
  const heard = (name: keyof typeof listeners, details: Details) =>
    new Promise<Changes>((resolve) => {
      if (listeners[name]) listeners[name](details, resolve)
      else resolve({})
    })

  /** Tells a window that a page opened itself from a frame inside a page. */
  const isWindow = (frameId: string) =>
    session.send('Target.getTargetInfo', { targetId: frameId }).then(
      ({ targetInfo }) => targetInfo.type === 'page',
      () => false,
    )

  async function handle(paused: Paused): Promise<unknown> {
    const { requestId, request, resourceType, frameId } = paused
    const fail = () => session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    // Only a pause at the answer carries an error reason or a status code. These two checks sort
    // the stages, so everything below them deals with requests that have not left yet.
    if (paused.responseErrorReason) {
      listeners.onErrorOccurred?.(detailsOf(paused), () => {})
      return session.send('Fetch.continueRequest', { requestId })
    }
    if (paused.responseStatusCode) {
      const { responseHeaders, statusLine } = await heard('onHeadersReceived', detailsOf(paused))
      // Without new headers the answer goes on as it came, even if a status line was given.
      if (!responseHeaders) return session.send('Fetch.continueRequest', { requestId })
      // The code is the second word of the status line: "HTTP/1.1 204 No Content" gives 204.
      return session.send('Fetch.continueResponse', {
        requestId,
        responseCode: statusLine ? Number(statusLine.split(' ')[1]) : paused.responseStatusCode,
        responseHeaders: listed(responseHeaders),
      })
    }
    if (resourceType === 'Document') {
      const page = pageOf(frameId)
      // A known page decides for itself. An unknown frame that is a window was opened by a page,
      // so its document is stopped; any other unknown frame loads freely.
      if (
        page
          ? !page.mayGo(toHost(request.url) + (request.urlFragment ?? ''), Boolean(paused.redirectedRequestId))
          : await isWindow(frameId)
      )
        return fail()
    }
    // The address goes back to the host's form first, as Chromium's form would name https for
    // every scheme of ours.
    const scheme = schemes.get(new URL(toHost(request.url)).protocol.slice(0, -1))
    if (!scheme) {
      await heard('onBeforeSendHeaders', detailsOf(paused))
      return session.send('Fetch.continueRequest', { requestId })
    }
    // Only these three fields exist, so a scheme handler can't read a request body.
    const answer = await scheme({
      url: toHost(request.url),
      method: request.method,
      headers: new Headers(request.headers),
    } as Request)
    const body = Buffer.from(await answer.arrayBuffer()).toString('base64')
    return session.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: answer.status,
      responseHeaders: listed(Object.fromEntries(answer.headers)),
      body,
    })
  }

  session.on('Fetch.requestPaused', (paused) => {
    handle(paused).catch(() => {
      /* The page has gone. */
    })
  })
  // Enabled after the listener is attached, since a request paused with nobody listening would
  // wait on.
  await session.send('Fetch.enable', { patterns: [{ requestStage: 'Request' }, { requestStage: 'Response' }] })
  return { schemes, listeners }
}

/**
 * A list of values becomes one entry for each, and addresses inside the values return to
 * Chromium's form.
 */
const listed = (headers: Record<string, string | string[]>) =>
  Object.entries(headers).flatMap(([name, values]) =>
    [values].flat().map((value) => ({ name, value: toChromium(value) })),
  )
