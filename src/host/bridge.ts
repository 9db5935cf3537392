/*
 * Gives the page its two ways to the desktop host: the electronAPI object and the serial ports
 * installed in the page's own world. Requests that need an answer go through ask, and the screen
 * report is sent without one. What a port does by itself comes back on channels that carry its
 * path in their names.
 */
import { contextBridge, ipcRenderer } from 'electron'
import type { DesktopBridge, SerialChannels } from './bridgeTypes'
import { installSerialPolyfill } from './serialPolyfill'

const workspaceArgument = '--ai-workspace='
/**
 * The value is percent-encoded: "--ai-workspace=%2Fhome%2Fshop" is cut to "%2Fhome%2Fshop" and
 * decoded to "/home/shop" below. Without the argument the text stays empty.
 */
const aiWorkspace =
  process.argv.find((argument) => argument.startsWith(workspaceArgument))?.slice(workspaceArgument.length) ?? ''

contextBridge.exposeInMainWorld('electronAPI', {
  aiWorkspace: decodeURIComponent(aiWorkspace),
  updateSecondaryScreen: (report) => ipcRenderer.send('secondary-screen-update', report),
  runAIClientTool: (tool, args = {}) => ask('ai-client-tool', tool, args),
} satisfies DesktopBridge)

/**
 * Must match the channel names in listen, or unlisten leaves handlers behind.
 */
const portEvents = ['data', 'close', 'error']
const serialChannels: SerialChannels = {
  listPorts: () => ask('serial-list-ports'),
  showPicker: () => ask('serial-show-picker'),
  open: (path, options) => ask('serial-open', path, options),
  write: (path, bytes) => ask('serial-write', path, bytes),
  close: (path) => ask('serial-close', path),
  listen(path, onData, onClose, onError) {
    ipcRenderer.on(`serial-data-${path}`, (_event, bytes: number[]) => onData(bytes))
    ipcRenderer.once(`serial-close-${path}`, () => onClose())
    ipcRenderer.once(`serial-error-${path}`, (_event, message: string) => onError(message))
  },
  // Drops every listener for the path, whoever added it.
  unlisten: (path) => portEvents.forEach((event) => ipcRenderer.removeAllListeners(`serial-${event}-${path}`)),
}
// Streams can't cross from the bridge's world into the page's, so the ports are made there.
contextBridge.executeInMainWorld({ func: installSerialPolyfill, args: [serialChannels] })

/** The host's answer, or its failure with the host's own words: Electron puts the channel's name in front. */
async function ask<Answer>(channel: string, ...args: unknown[]): Promise<Answer> {
  try {
    return (await ipcRenderer.invoke(channel, ...args)) as Answer
  } catch (error) {
    // "Error invoking remote method 'serial-open': Error: 串口模块不可用" becomes "串口模块不可用", fit to show
    // to a user.
    throw new Error((error as Error).message.replace(/^Error invoking remote method '[^']*': (\w*Error: )?/, ''))
  }
}
