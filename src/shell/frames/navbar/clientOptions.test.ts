// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest'
import { getClientOptions } from './clientOptions'

afterEach(() => vi.unstubAllGlobals())

it('offers what the site publishes: the second list when the first is missing, addresses beside their list, this computer first', async () => {
  // Keyed by the path that fetch is asked for. The web page at the first Mac address answers with
  // status 200 but has no path line, so the search goes on to the desktop folder; the Linux list
  // is dropped for its javascript: address.
  const lists: Record<string, string> = {
    '/latest.yml': 'version: 3.6.2\npath: Lumaro-Setup.exe\n',
    '/latest-mac.yml': '<!doctype html>',
    '/desktop/latest-mac.yml': "version: '3.6.1'\nfiles:\n  - url: other.zip\npath: 'Lumaro 3.6.1.dmg'\n",
    '/latest-linux.yml': 'version: 1.0.0\npath: javascript:alert(1)\n',
  }
  // Macintosh puts mac ahead of windows, although the platform table lists windows first.
  vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)' })
  vi.stubGlobal('fetch', async ({ pathname }: URL) =>
    lists[pathname] ? new Response(lists[pathname]) : new Response('', { status: 404 }),
  )
  expect(
    (await getClientOptions()).map(({ key, version, url }) => [key, version, url.replace(location.origin, '')]),
  ).toEqual([
    ['mac', '3.6.1', '/desktop/Lumaro%203.6.1.dmg'],
    ['windows', '3.6.2', '/Lumaro-Setup.exe'],
  ])
})
