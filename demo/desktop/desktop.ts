import { EventEmitter } from 'node:events'
import http from 'node:http'
import https from 'node:https'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import type { HostPortInfo } from '../../src/host/bridgeTypes'
import { launchChromium, type ChromiumOptions } from './chromium'
import { interceptRequests, registerSchemes } from './network'
import { openPanel, type Box, type MenuItem } from './panel'
import { runProgram } from './program'
import { StandInWindow, type Surroundings, type WebContents, type WindowOptions } from './window'

export interface DesktopOptions extends ChromiumOptions {
  /** The folder that holds the built host and the console's build. */
  application: string
  /** Serial ports to list besides the machine's own, such as pseudo-terminals. */
  ports?: HostPortInfo[]
  platform?: NodeJS.Platform
  /** Given, the program counts as installed with these resources, and looks for updates. */
  resources?: string
  env?: NodeJS.ProcessEnv
  /** Where names lead that belong to machines nearby; all others count as public. */
  names?: Record<string, string>
  /** Another instance already holds the single-instance lock. */
  isSecondInstance?: boolean
  /** Takes what the program writes to its console. */
  log?: (text: string) => void
}

const publicAddress = '203.0.113.1'

type Answer = (event: object, ...args: unknown[]) => unknown
type Decide = (contents: WebContents, permission: string, answer: (granted: boolean) => void, details: object) => void

/** Runs the desktop host without its real shell: the same program, with Chromium's windows and a page for menus and boxes. */
export async function startDesktop(options: DesktopOptions) {
  const { context, session, first, openPage, displays } = await launchChromium(options)
  const panel = await openPanel(first)
  const windows: StandInWindow[] = []
  const frames = new Map<string, WebContents>()
  const network = await interceptRequests(session, (frameId) => frames.get(frameId))
  const handlers = new Map<string, Answer>()
  const opened: string[] = []
  let decide: Decide = (_contents, _permission, answer) => answer(true)

  const surroundings: Surroundings = {
    openPage,
    async received(event, { channel, args }) {
      const handler = handlers.get(channel)
      if (!handler) throw new Error(`No handler registered for '${channel}'`)
      return handler(event, ...args)
    },
    async grant(contents, page) {
      const asked = ['notifications', 'geolocation', 'clipboard-read']
      const granted = await Promise.all(
        asked.map(
          (name) =>
            new Promise<boolean>((resolve) =>
              decide(contents, name, resolve, { requestingUrl: contents.getURL(), isMainFrame: true }),
            ),
        ),
      )
      await context.grantPermissions(
        asked.filter((_name, index) => granted[index]),
        { origin: new URL(page.url()).origin },
      )
    },
  }

  class BrowserWindow extends StandInWindow {
    static getAllWindows = () => windows
    constructor(settings: WindowOptions) {
      super(settings, {
        ...surroundings,
        openPage: async () => {
          const one = await openPage()
          frames.set(one.frameId, this.webContents)
          return one
        },
      })
      windows.push(this)
      this.on('closed', () => {
        windows.splice(windows.indexOf(this), 1)
        if (!windows.length) app.emit('window-all-closed')
      })
    }
  }

  const app = Object.assign(new EventEmitter(), {
    isPackaged: Boolean(options.resources),
    whenReady: async () => {},
    requestSingleInstanceLock: () => !options.isSecondInstance,
    getVersion: () => '1.0.0',
    getName: () => 'lumaro-console',
    getAppPath: () => options.application,
    getPath: () => options.resources ?? options.application,
    quit: () => {
      app.emit('quit', {}, 0)
      void context.close()
    },
  })

  const electron = {
    app,
    BrowserWindow,
    autoUpdater: new EventEmitter(),
    dialog: { showMessageBox: async (...given: unknown[]) => ({ response: await panel.ask(given.at(-1) as Box) }) },
    ipcMain: {
      handle: (channel: string, answer: Answer) => handlers.set(channel, answer),
      on: (channel: string, take: Answer) => handlers.set(channel, take),
    },
    Menu: { buildFromTemplate: (items: MenuItem[]) => items, setApplicationMenu: panel.showMenus },
    net: { request: (asked: https.RequestOptions) => (asked.protocol === 'https:' ? https : http).request(asked) },
    protocol: {
      registerSchemesAsPrivileged: registerSchemes,
      handle: (scheme: string, answer: (request: Request) => Promise<Response>) => network.schemes.set(scheme, answer),
    },
    screen: { getAllDisplays: () => displays },
    session: {
      fromPartition: () => ({}),
      defaultSession: {
        setPermissionCheckHandler() {},
        resolveHost: async (name: string) => ({ endpoints: [{ address: options.names?.[name] ?? publicAddress }] }),
        setPermissionRequestHandler(handler: Decide) {
          decide = handler
        },
        webRequest: Object.fromEntries(
          (['onBeforeSendHeaders', 'onHeadersReceived', 'onErrorOccurred'] as const).map((name) => [
            name,
            (listener: never) => {
              network.listeners[name] = listener
            },
          ]),
        ),
      },
    },
    shell: {
      openExternal: async (address: string) => {
        opened.push(address)
        panel.noteOpened(address)
      },
    },
  }

  const process = Object.create(globalThis.process, {
    platform: { value: options.platform ?? globalThis.process.platform },
    env: { value: { ...globalThis.process.env, ...options.env } },
    resourcesPath: { value: options.resources ?? options.application },
  }) as NodeJS.Process
  const host = join(options.application, 'host')
  const modules = { electron, './nativeSerial.cjs': serialWith(options.ports ?? [], join(host, 'nativeSerial.cjs')) }
  runProgram(join(host, 'main.cjs'), modules, { process, console: options.log ? consoleTo(options.log) : console })

  return {
    app,
    context,
    windows,
    opened,
    /** Menus and boxes. */
    panel: first,
    /** Sends to the host what a page could send; the sender is given, so that a wrong one can be tried. */
    ask: (event: object, channel: string, ...args: unknown[]) => surroundings.received(event, { channel, args }),
    /** The page of a window, in the order of their opening. */
    page: async (index = 0): Promise<Page> => windows[index]!.webContents.ready,
    close: () => context.close(),
  }
}

export type Desktop = Awaited<ReturnType<typeof startDesktop>>

const consoleTo = (log: (text: string) => void) =>
  Object.fromEntries(
    ['debug', 'log', 'info', 'warn', 'error'].map((kind) => [kind, (...said: unknown[]) => log(said.join(' '))]),
  )

interface SerialModule {
  SerialPort: { new (...given: never[]): object; list(): Promise<{ path: string }[]> }
}

/** The host's own serial module, with more ports in its list: pseudo-terminals are real, but no system lists them. */
function serialWith(ports: HostPortInfo[], file: string): SerialModule {
  const { SerialPort } = runProgram(file) as SerialModule
  return {
    SerialPort: class extends SerialPort {
      static async list() {
        return [...(await SerialPort.list()), ...ports]
      }
    },
  }
}
