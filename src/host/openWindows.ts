import type { BrowserWindow } from 'electron'
import { consoleAddress } from './consolePages'

/** The console's window and the customer display, each while it is open. */
export const openWindows: { main?: BrowserWindow; secondary?: BrowserWindow } = {}

export function loadTo(window: BrowserWindow | undefined, route: string) {
  window?.loadURL(consoleAddress(route)).catch((error) => console.warn('Page not loaded:', error))
}

/** Goes to a route without reloading; the console's router takes it from there. */
export function navigateTo(window: BrowserWindow | undefined, route: string) {
  window?.webContents
    .executeJavaScript(`location.hash = ${JSON.stringify(route)}`)
    .catch((error) => console.warn('Not gone there:', error))
}
