import { shell, type BrowserWindow } from 'electron'
import { isConsolePage, isOpenedBySystem } from './consolePages'

/** Keeps a window on the console's pages: "new windows" load in the window itself, all other addresses open outside. */
export function keepToConsole({ webContents }: BrowserWindow) {
  webContents.setWindowOpenHandler(({ url }) => {
    if (isConsolePage(url)) void webContents.executeJavaScript(`location.href = ${JSON.stringify(url)}`)
    else openOutside(url)
    return { action: 'deny' }
  })
  webContents.on('will-navigate', leave)
  webContents.on('will-redirect', leave)
}

function leave(event: { url: string; isMainFrame: boolean; preventDefault(): void }) {
  if (!event.isMainFrame || isConsolePage(event.url)) return
  event.preventDefault()
  openOutside(event.url)
}

function openOutside(address: string) {
  if (isOpenedBySystem(address)) shell.openExternal(address).catch((error) => console.warn('Not opened:', error))
}
