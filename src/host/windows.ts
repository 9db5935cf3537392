import { homedir } from 'node:os'
import { join } from 'node:path'
import { BrowserWindow, Menu, screen } from 'electron'
import type { SecondaryScreenReport } from './bridgeTypes'
import { createMenu } from './menu'
import { askBeforeLeaving, keepToConsole } from './navigation'
import { loadTo, openWindows } from './openWindows'
import { applicationName, development } from './settings'

/** Keeps a page that crashes while loading from being reloaded in a tight loop. */
const crashReloadDelay = 1000

/** A crashed page would stay blank, and no order would ring or print. */
function reloadAfterCrash(window: BrowserWindow) {
  window.webContents.on('render-process-gone', (_event, { reason }) => {
    console.warn('Page crashed:', reason)
    setTimeout(() => {
      if (!window.isDestroyed()) window.webContents.reload()
    }, crashReloadDelay)
  })
}

export function showMainWindow() {
  const window = openWindows.main
  if (!window) return createWindow()
  if (window.isMinimized()) window.restore()
  window.focus()
}

export function createWindow() {
  const window = new BrowserWindow({
    title: applicationName,
    width: 1280,
    height: 800,
    minWidth: 1024,
    minHeight: 600,
    show: false,
    webPreferences: {
      preload: join(__dirname, 'bridge.cjs'),
      contextIsolation: true,
      sandbox: true,
      // Encoded, because a home folder's name may hold anything.
      additionalArguments: [`--ai-workspace=${encodeURIComponent(join(homedir(), 'rarezu'))}`],
    },
  })
  openWindows.main = window
  Menu.setApplicationMenu(createMenu())
  keepToConsole(window)
  reloadAfterCrash(window)
  askBeforeLeaving(window)
  window.once('ready-to-show', () => {
    window.maximize()
    window.show()
  })
  window.on('closed', () => {
    openWindows.main = undefined
    // Nobody could steer or close the customer display without the console.
    openWindows.secondary?.destroy()
  })
  if (development) window.webContents.openDevTools()
  loadTo(window, '/')
}

/** The full-screen window for the customers. It has no bridge: it only shows what the cashier saved. */
function createSecondaryWindow(route: string) {
  const display = screen.getAllDisplays()[1]
  if (!display) return
  const window = new BrowserWindow({
    title: '副屏客显',
    x: display.bounds.x,
    y: display.bounds.y,
    fullscreen: true,
    show: false,
    webPreferences: { contextIsolation: true, sandbox: true },
  })
  openWindows.secondary = window
  keepToConsole(window)
  reloadAfterCrash(window)
  window.on('page-title-updated', (event) => event.preventDefault())
  window.once('ready-to-show', () => window.show())
  window.on('closed', () => {
    if (openWindows.secondary === window) openWindows.secondary = undefined
  })
  loadTo(window, route)
}

const sources = ['SYS', 'AGENT', 'MERCHANT']

/** Follows the console's choice of shop. A report that says nothing usable changes nothing. */
export function updateSecondaryScreen(report: unknown) {
  const { merchantId, source } = (report ?? {}) as SecondaryScreenReport
  const closes = !merchantId
  const opens = Number.isSafeInteger(merchantId) && merchantId! > 0 && sources.includes(source!)
  if (screen.getAllDisplays().length < 2 || !(closes || opens)) return
  openWindows.secondary?.destroy()
  if (opens) createSecondaryWindow(`/business/store/secondaryScreen?type=1&mid=${merchantId}&source=${source}`)
}
