/*
 * Checks how links to the customer app and to the console are built from the domain information,
 * the setting and the browser's address. The store and `environment` are shared by the tests, so
 * those that read them set both first.
 */
import { expect, it, vi } from 'vitest'
import { environment } from '@/core/environment'
import { polyRoute } from '@/core/pageLink'
import { RequestError } from '@/core/request'
import { appLink, consoleLink, loadAppURL } from './appLinks'
import { store } from './index'

// An empty or absent platform address gives way to the setting, and with neither the link is
// empty.
it.each([
  ['https://m.platform.test/', 'https://m.setting.test', 'https://m.platform.test/#/pages/index/mine'],
  ['', 'https://m.setting.test', 'https://m.setting.test/#/pages/index/mine'],
  [undefined, '', ''],
])('the platform says %j, the setting %j', (appURL, setting, link) => {
  store.state.config.domainInfo = { appURL }
  environment.appURL = setting
  expect([appLink('pages/index/mine'), appLink('/pages/index/mine')]).toEqual([link, link])
})

// Only local hosts keep http; elsewhere the scheme becomes https and a port such as 8080 stays.
it.each([
  ['http://console.test:8080', 'https://console.test:8080/#/agentLogin'],
  ['https://console.test', 'https://console.test/#/agentLogin'],
  ['http://localhost:9000', 'http://localhost:9000/#/agentLogin'],
])('on %s a link to the console is %s', (address, link) => {
  vi.stubGlobal('location', new URL(address))
  expect(consoleLink('/#/agentLogin')).toBe(link)
  vi.unstubAllGlobals()
})

it('falls back to the setting when the domain information is refused', async () => {
  store.state.config.domainInfo = {}
  environment.appURL = 'https://m.test'
  // Rejects just the next dispatch, the one `loadAppURL` makes for the domain information.
  vi.spyOn(store, 'dispatch').mockRejectedValueOnce(new RequestError('refused'))
  expect(await loadAppURL()).toBe('https://m.test')
  expect(appLink('pages/auth/settleIn', 'merchant')).toBe('https://m.test/merchant/#/pages/auth/settleIn')
  expect(appLink(polyRoute('/a', 12))).toBe('https://m.test/#/pages/index/redirect?mode=poly&referer=m12&path=L2E')
})
