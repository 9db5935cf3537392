import { ipcMain, type IpcMainEvent, type IpcMainInvokeEvent } from 'electron'
import { isConsolePage } from './consolePages'
import { openWindows } from './openWindows'

/** Answers requests of the console's page on one channel. What arrives is unchecked: each answer tests its own arguments. */
export function answer(channel: string, reply: (...args: unknown[]) => unknown) {
  ipcMain.handle(channel, (event, ...args) => {
    if (!isFromConsole(event)) throw new Error('此功能仅限控制台页面使用')
    return reply(...args)
  })
}

export function listen(channel: string, take: (...args: unknown[]) => void) {
  ipcMain.on(channel, (event, ...args) => {
    if (isFromConsole(event)) take(...args)
  })
}

/** Only the main window's own page is served: no frame inside it, no other page, no other window. */
function isFromConsole({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent) {
  return (
    sender === openWindows.main?.webContents &&
    senderFrame !== null &&
    senderFrame.parent === null &&
    isConsolePage(senderFrame.url)
  )
}

/** Tells the main window's page, if there is one. */
export function tell(channel: string, ...args: unknown[]) {
  const window = openWindows.main
  if (window && !window.isDestroyed()) window.webContents.send(channel, ...args)
}
