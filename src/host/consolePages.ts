import { development } from './settings'

export const consoleScheme = 'lumaro'

/** Where the console's pages live: in the application itself, or on the development server. */
export const consoleOrigin = development ? 'http://localhost:9000' : `${consoleScheme}://console`

export const consoleAddress = (route: string) => `${consoleOrigin}/#${route}`

export function isConsolePage(address: string | undefined): boolean {
  const url = parsed(address)
  return url !== undefined && `${url.protocol}//${url.host}` === consoleOrigin
}

const openedBySystem = ['http:', 'https:', 'tel:', 'mailto:', 'wxwork:']

/** Web pages, calls, mails and the enterprise WeChat client. Any other scheme could start a program with an argument of the page's choice. */
export const isOpenedBySystem = (address: string | undefined) =>
  openedBySystem.includes(parsed(address)?.protocol ?? '')

const parsed = (address = '') => (URL.canParse(address) ? new URL(address) : undefined)
