/*
 * Imitates a desktop framework's window and its contents on top of a Playwright page and a
 * DevTools session. StandInWindow asks its surroundings for a page and builds a WebContents, which
 * hooks up events and injects the preload bridge before ready resolves. Messages from the page
 * then pass through take to the surroundings, and answers return through tell. Navigations ask
 * mayGo, which emits an event that a listener may prevent.
 */
import { randomUUID } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import type { CDPSession, Page } from '@playwright/test'
import { placeWindow } from './chromium'
import { toChromium, toHost, type Navigating } from './network'

const worlds = readFileSync(new URL('./worlds.js', import.meta.url), 'utf8')
const bridgeWorld = 'desktop bridge'
/** What pages do to windows that are no windows of theirs: they get none back. */
const withoutWindows =
  '{ const open = window.open; window.open = function (...args) { open.apply(this, args); return null } }'

export interface WindowOptions {
  title?: string
  width?: number
  height?: number
  x?: number
  y?: number
  show?: boolean
  fullscreen?: boolean
  webPreferences?: { preload?: string; additionalArguments?: string[] }
}
export interface Opened {
  page: Page
  devtools: CDPSession
  frameId: string
}
/**
 * A question number marks a message that waits for an answer. Numbers start at 1, so take can test
 * for one by truth.
 */
type Message = { question?: number; channel: string; args: unknown[] }

/** What the windows need of the rest of the stand-in. */
export interface Surroundings {
  openPage(): Promise<Opened>
  /** Answers a page's question or takes its message. */
  received(event: object, message: Message): Promise<unknown>
  grant(contents: WebContents, page: Page): Promise<void>
}

/**
 * The flag is read right after the event is emitted, so a listener must prevent at once; doing it
 * after an await has no effect.
 */
class NavigationEvent {
  defaultPrevented = false
  readonly isMainFrame = true
  constructor(readonly url: string) {}
  preventDefault() {
    this.defaultPrevented = true
  }
}

export class WebContents extends EventEmitter implements Navigating {
  page?: Page
  /**
   * Resolves only when prepare has finished, so whoever awaits it finds the hooks and the bridge
   * in place.
   */
  readonly ready: Promise<Page>
  readonly mainFrame: { url: string; parent: null }
  private devtools!: CDPSession
  /**
   * Set by each new context named bridgeWorld. Only binding calls from this context are heard, and
   * tell evaluates in it; 0 until the first one appears.
   */
  private bridgeContext = 0
  private windowOpen: (details: { url: string }) => unknown = () => {}
  /**
   * The address, without its fragment, that loadURL is on its way to; mayGo lets it pass without
   * an event.
   */
  private loading?: string

  constructor(
    opened: Promise<Opened>,
    private readonly options: WindowOptions,
    private readonly surroundings: Surroundings,
  ) {
    super()
    // The getter below has mainFrame as its own this, so it needs this arrow to reach the
    // contents. As a getter it follows the page's current address.
    const url = () => this.getURL()
    this.mainFrame = {
      get url() {
        return url()
      },
      parent: null,
    }
    this.ready = opened.then((one) => this.prepare(one))
    // Keeps a failed opening from becoming an unhandled rejection; those who await ready still get
    // the failure.
    this.ready.catch(() => {
      /* Closed before it opened. */
    })
  }

  private async prepare({ page, devtools }: Opened) {
    this.page = page
    this.devtools = devtools
    devtools.on('Page.windowOpen', ({ url }) => this.windowOpen({ url: toHost(url) }))
    page.on('crash', () => this.emit('render-process-gone', {}, { reason: 'crashed' }))
    // Calls and mails never reach the network.
    devtools.on('Page.frameRequestedNavigation', ({ url }) => {
      // A tel: or mailto: link asks here. The listed schemes are left out, as web requests already
      // ask mayGo when they are intercepted. The result is dropped: the event itself is what the
      // application needs.
      if (!/^(https?|blob|about|data):/.test(url)) this.mayGo(url)
    })
    // Awaited before ready resolves, because such scripts run only in documents created after they
    // were added.
    await devtools.send('Page.enable')
    await devtools.send('Page.addScriptToEvaluateOnNewDocument', { source: withoutWindows })
    if (this.options.webPreferences?.preload) await this.addBridge(this.options.webPreferences.preload)
    return page
  }

  /** Runs the bridge as the desktop would: before each page, in a world of its own. */
  private async addBridge(file: string) {
    // One secret for both scripts below, so the two worlds arrive at the same event names.
    const secret = JSON.stringify(randomUUID())
    const argv = JSON.stringify(this.options.webPreferences?.additionalArguments ?? [])
    // Wraps the preload file as a function with the CommonJS names it expects. The line break
    // before the closing brace keeps a comment on the file's last line from swallowing it.
    const program = `(require, process) => { const exports = {}, module = { exports }; ${readFileSync(file, 'utf8')}\n}`
    // Added scripts run in frames too; this check leaves the bridge to the main frame.
    const inMainFrame = (source: string) => `if (window === top) { ${worlds}\n${source} }`
    this.devtools.on('Runtime.executionContextCreated', ({ context }) => {
      if (context.name === bridgeWorld) this.bridgeContext = context.id
    })
    this.devtools.on('Runtime.bindingCalled', ({ payload, executionContextId }) => {
      if (executionContextId === this.bridgeContext) void this.take(JSON.parse(payload) as Message)
    })
    // The handlers above come first, since enabling also reports contexts that already exist.
    await this.devtools.send('Runtime.enable')
    await this.devtools.send('Runtime.addBinding', { name: 'toHost', executionContextName: bridgeWorld })
    // The page's side is registered before the bridge's, whose calls need a listener there that
    // answers at once.
    await this.devtools.send('Page.addScriptToEvaluateOnNewDocument', { source: inMainFrame(`preparePage(${secret})`) })
    await this.devtools.send('Page.addScriptToEvaluateOnNewDocument', {
      source: inMainFrame(`prepareBridge(${secret}, ${argv}, ${program})`),
      worldName: bridgeWorld,
    })
  }

  private async take(message: Message) {
    const event = { sender: this, senderFrame: this.mainFrame }
    // Both outcomes become plain data for tell. A rejection with Error('no') on channel save
    // arrives as "Error invoking remote method 'save': Error: no".
    const answer = await this.surroundings.received(event, message).then(
      (value) => ({ value }),
      (error) => ({ error: `Error invoking remote method '${message.channel}': ${String(error)}` }),
    )
    if (message.question) await this.tell({ answer: message.question, ...answer })
  }

  private async tell(message: object) {
    await this.devtools
      .send('Runtime.evaluate', { expression: `fromHost(${JSON.stringify(message)})`, contextId: this.bridgeContext })
      .catch(() => {
        /* The page has gone. */
      })
  }

  /**
   * Carries no answer number, which is how fromHost tells a channel message from an answer.
   */
  send(channel: string, ...args: unknown[]) {
    void this.tell({ channel, args })
  }

  mayGo(url: string, redirected = false) {
    if (this.loading === url.split('#')[0]) return true
    const event = new NavigationEvent(url)
    this.emit(redirected ? 'will-redirect' : 'will-navigate', event)
    return !event.defaultPrevented
  }

  async loadURL(url: string) {
    // A window that never opened makes this return quietly, while a failed load below rejects for
    // the caller.
    const page = await this.ready.catch(() => undefined)
    if (!page) return
    this.loading = url.split('#')[0]
    // Cleared on failure as well, or a later navigation to the same address would skip its event.
    await page.goto(toChromium(url)).finally(() => {
      this.loading = undefined
    })
    await this.surroundings.grant(this, page)
  }

  reload() {
    this.devtools.send('Page.reload').catch(() => {
      /* The page has gone. */
    })
  }
  getURL() {
    return toHost(this.page?.url() ?? '')
  }
  /**
   * Addresses of our schemes inside the code are changed to Chromium's form before it runs.
   */
  async executeJavaScript(code: string): Promise<unknown> {
    return (await this.ready).evaluate(toChromium(code))
  }
  setWindowOpenHandler(handler: (details: { url: string }) => unknown) {
    this.windowOpen = handler
  }
  openDevTools() {
    /* Chromium's own are a key away. */
  }
}

export class StandInWindow extends EventEmitter {
  readonly webContents: WebContents
  private destroyed = false

  constructor(
    readonly options: WindowOptions,
    surroundings: Surroundings,
  ) {
    super()
    const opened = surroundings.openPage()
    this.webContents = new WebContents(opened, options, surroundings)
    void opened
      .then(async ({ page, devtools }) => {
        page.on('close', () => this.end())
        // destroy may come while the page is still opening and find none to close, so it is closed
        // here on arrival.
        if (this.destroyed) return page.close()
        // Only the first document counts; a reload doesn't emit it again.
        page.once('domcontentloaded', () => this.emit('ready-to-show'))
        const { x = 0, y = 0, width = 800, height = 600, fullscreen } = options
        await placeWindow(devtools, { left: x, top: y, width, height }, fullscreen)
      })
      .catch(() => this.end())
  }

  loadURL(url: string) {
    return this.webContents.loadURL(url)
  }
  /**
   * Only tells the listeners; the Chromium window keeps its size.
   */
  maximize() {
    this.emit('maximize')
  }
  show() {
    this.emit('show')
  }
  isMinimized() {
    return false
  }
  focus() {
    void this.webContents.page?.bringToFront()
    this.emit('focus')
  }
  isDestroyed() {
    return this.destroyed
  }
  destroy() {
    void this.webContents.page?.close()
    // Ends at once without waiting for the page; its close event later finds the window already
    // destroyed.
    this.end()
  }

  private end() {
    if (this.destroyed) return
    this.destroyed = true
    this.emit('closed')
  }
}
