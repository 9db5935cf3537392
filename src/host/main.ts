/*
 * Starts the desktop host. Loading the module registers the console's scheme and the channels; the
 * window comes only when this instance holds the lock and Electron is ready.
 */
import { app, BrowserWindow, protocol, session } from 'electron'
import { grantPermissions, permitReading } from './access'
import { answer, listen } from './channels'
import { consoleScheme } from './consolePages'
import { serveScreens } from './screenFiles'
import { answerSerialChannels } from './serial'
import { development } from './settings'
import { checkForUpdates } from './updates'
import { createWindow, showMainWindow, updateSecondaryScreen } from './windows'
import { runAIClientTool } from './workspace/tools'

// Electron takes this only before the app is ready, so it can't move into start.
protocol.registerSchemesAsPrivileged([
  {
    scheme: consoleScheme,
    privileges: { standard: true, secure: true, supportFetchAPI: true, stream: true, codeCache: true },
  },
])

// The name under which electron-builder installs the program; Windows shows notices only of programs that it knows.
if (process.platform === 'win32') app.setAppUserModelId('com.lumaro.console')

// The channels stand before any window does, so a page's first request finds its handler.
answerSerialChannels()
answer('ai-client-tool', runAIClientTool)
listen('secondary-screen-update', updateSecondaryScreen)

// On macOS the program stays without windows, and "activate" makes a new one.
app.on('window-all-closed', () => {
  if (process.platform !== 'darwin') app.quit()
})

function start() {
  // Both come before createWindow, so that the first page's requests already pass through them.
  grantPermissions(session.defaultSession)
  permitReading(session.defaultSession)
  if (!development) protocol.handle(consoleScheme, serveScreens)
  createWindow()
  if (!development) void checkForUpdates()
  app.on('activate', () => {
    if (!BrowserWindow.getAllWindows().length) createWindow()
  })
  // Comes to the instance that holds the lock when another one is started.
  app.on('second-instance', showMainWindow)
}

// A second instance would print every order twice.
if (app.requestSingleInstanceLock()) void app.whenReady().then(start)
else app.quit()
