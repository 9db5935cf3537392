import { dialog, shell, type BrowserWindow } from 'electron'
import { isConsolePage, isOpenedBySystem } from './consolePages'

/**
 * Keeps a window on the console's pages: "new windows" load in the window itself, all other addresses open outside.
 * A frame's windows would count as the page's own, so its sandbox allows it none: see WebFrame.
 */
export function keepToConsole({ webContents }: BrowserWindow) {
  webContents.setWindowOpenHandler(({ url }) => {
    if (isConsolePage(url)) void webContents.executeJavaScript(`location.href = ${JSON.stringify(url)}`)
    else openOutside(url)
    return { action: 'deny' }
  })
  webContents.on('will-navigate', leave)
  webContents.on('will-redirect', leave)
  webContents.on('will-frame-navigate', keepToWeb)
  webContents.on('will-redirect', keepToWeb)
}

/** A page with unsaved text wants its user asked before it goes. A browser does that by itself; here the window would just refuse to close. */
export function askBeforeLeaving(window: BrowserWindow) {
  window.webContents.on('will-prevent-unload', (event) => {
    const choice = dialog.showMessageBoxSync(window, {
      type: 'question',
      title: '提示',
      message: '有内容尚未保存，确定要离开吗？',
      buttons: ['离开', '留下'],
      defaultId: 1,
      cancelId: 1,
    })
    if (choice === 0) event.preventDefault()
  })
}

function leave(event: { url: string; isMainFrame: boolean; preventDefault(): void }) {
  if (!event.isMainFrame || isConsolePage(event.url)) return
  event.preventDefault()
  openOutside(event.url)
}

/** Pages of others may not make the system call, mail or start a program. */
function keepToWeb(event: { url: string; isMainFrame: boolean; preventDefault(): void }) {
  if (!event.isMainFrame && !/^(https?|about|blob|data):/i.test(event.url)) event.preventDefault()
}

function openOutside(address: string) {
  if (isOpenedBySystem(address)) shell.openExternal(address).catch((error) => console.warn('Not opened:', error))
}
