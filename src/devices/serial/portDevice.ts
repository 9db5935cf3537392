import { desktopNotify } from '@/core/browser'
import { notifyWarning } from '@/core/notice'
import { sleep } from '@/core/tools'
import { systemIcon } from '@/store/globalState'
import { deviceNames, savedPort, serialPortOptions, traceCashBox, type DeviceKind } from './devices'

/** How long (ms) a device that returns is left to the window that used it last. */
const headStart = 500
/** How long (ms) another window takes to close a port. */
const handOverTime = 300
/** Tells them which device is needed here: only one window can hold its port. */
const otherWindows = 'BroadcastChannel' in globalThis ? new BroadcastChannel('serial-devices') : undefined
const giveUp: Partial<Record<DeviceKind, () => void>> = {}
otherWindows?.addEventListener('message', ({ data }: MessageEvent<DeviceKind>) => giveUp[data]?.())

type PortInfo = { usbVendorId?: number; usbProductId?: number; hostPath?: string }

/** A serial port as pages know it: the browser's own, or the desktop host's. */
export interface PagePort {
  readonly readable: ReadableStream<Uint8Array> | null
  readonly writable: WritableStream<Uint8Array> | null
  getInfo(): PortInfo
  open(options: object): Promise<void>
  close(): Promise<void>
  setSignals?(signals: { dataTerminalReady: boolean; requestToSend: boolean }): Promise<void>
}
interface PageSerial {
  requestPort(): Promise<PagePort>
  getPorts(): Promise<PagePort[]>
  addEventListener(type: string, handler: (event: Event) => void): void
  removeEventListener(type: string, handler: (event: Event) => void): void
}
const pageSerial = () => (navigator as { serial?: PageSerial }).serial

/** What holds a port's stream. */
interface Grip {
  releaseLock(): void
}

interface DeviceRules<Held extends Grip> {
  kind: DeviceKind
  direction: 'readable' | 'writable'
  grip(port: PagePort): Held
  /** The first words to the open port. If they fail, a port that was just chosen is the wrong one and is forgotten. */
  greet(held: Held): Promise<void>
  /** What goes on with the port from then on. */
  run?(held: Held): Promise<void>
  /** Before the stream is given back. */
  finish?(held: Held): Promise<void>
  /** Another way out than forgetting a port that fails. */
  recover?(error: unknown): Promise<void> | undefined
}

/** Why a port is opened. Only what was chosen or is needed now is taken from another window. */
type Reason = 'chosen' | 'needed' | 'atHand'

/** Which device has which port, so that two adapters of one make are told apart while they are in use. */
const owners = new Map<PagePort, DeviceKind>()
let lastAsked: DeviceKind | undefined

/** A USB adapter may get another path when it is plugged in again; a port without USB ids has only its path. */
function sameInfo(port: PortInfo, saved: PortInfo) {
  if (port.usbVendorId !== saved.usbVendorId || port.usbProductId !== saved.usbProductId) return false
  return saved.usbVendorId !== undefined || !saved.hostPath || port.hostPath === saved.hostPath
}
const isFree = (port: PagePort, kind: DeviceKind) => (owners.get(port) ?? kind) === kind

/** The way of one device through its port: asked for, opened, held, closed, plugged in again. */
export function createPortDevice<Held extends Grip>({
  kind,
  direction,
  grip,
  greet,
  run,
  finish,
  recover,
}: DeviceRules<Held>) {
  const warn = (what: string, ...reason: unknown[]) => console.warn(`${deviceNames[kind]} ${what}`, ...reason)
  const trace = kind === 'cashBox' ? traceCashBox : undefined
  const saved = savedPort[kind]
  const refused = kind === 'scale' ? '请求失败' : '请求串口失败'
  let port: PagePort | undefined
  let held: Held | undefined
  let wasUsedHere = false
  /** Given to another window, which may have been closed since. */
  let isLent = false
  /** Marks the opening that is under way. */
  let opening: object | undefined
  let listening: Record<'connect' | 'disconnect', (event: Event) => void> | undefined

  const disown = (one: PagePort) => {
    if (owners.get(one) === kind) owners.delete(one)
  }

  /** Reopens the saved port; without one the user chooses. A saved port that isn't plugged in stays saved. */
  async function init(reason: Reason = 'needed') {
    const serial = pageSerial()
    const info = saved.get()
    if (!serial) {
      // Without a bound port, somebody has just asked to choose one.
      if (!info) notifyWarning('当前环境无法连接串口设备，请用 Chrome 或 Edge 浏览器通过 https 打开')
      return
    }
    listen(serial)
    if (!info) return ask(serial)
    try {
      trace?.('尝试自动连接已保存的钱箱串口', info)
      const granted = await serial.getPorts()
      trace?.(
        '已授权串口列表',
        granted.map((one) => one.getInfo()),
      )
      const fitting = granted.filter((one) => sameInfo(one.getInfo(), info))
      const found =
        fitting.find((one) => one === port) ??
        fitting.find((one) => info.hostPath && one.getInfo().hostPath === info.hostPath) ??
        fitting.find((one) => isFree(one, kind)) ??
        fitting[0]
      if (found) await open(found, reason)
    } catch (error) {
      warn('自动连接失败', error)
      await (recover?.(error) ?? saved.forget())
    }
  }

  async function ask(serial: PageSerial) {
    lastAsked = kind
    try {
      const chosen = await serial.requestPort()
      trace?.('用户选择钱箱串口', chosen.getInfo())
      await saved.set(chosen.getInfo())
      await open(chosen, 'chosen')
    } catch (error) {
      warn(refused, error)
    }
  }

  /** A bound port that can't be opened stays bound: it may be away again already, or another window may hold it. */
  async function open(wanted: PagePort, reason: Reason) {
    if (wanted === port && wanted[direction]) return
    if (opening) return warn('正在打开，忽略重复请求')
    const mine = (opening = {})
    try {
      const released = release()
      wasUsedHere = isLent = false
      if (isFree(wanted, kind)) owners.set(wanted, kind)
      await released
      if (!wanted[direction] && !(await openPort(wanted)) && (reason === 'atHand' || !(await takeOver(wanted)))) {
        if (reason === 'chosen') await saved.forget()
        return
      }
      // Closed while it opened.
      if (opening !== mine) return void wanted.close().catch(() => {})
      if (!wanted[direction]) return warn(direction === 'readable' ? '不可读' : '不可写')
      if (wanted[direction].locked) return warn('流已锁定')
      port = wanted
      try {
        held = grip(port)
        await greet(held)
        wasUsedHere = true
      } catch (error) {
        warn('初始化失败', error)
        await release()
        if (reason === 'chosen') await saved.forget()
      }
    } finally {
      if (opening === mine) opening = undefined
      if (port !== wanted) disown(wanted)
    }
    if (port === wanted && held) await run?.(held)
  }

  async function openPort(wanted: PagePort): Promise<boolean> {
    try {
      trace?.('Web Serial打开钱箱串口', { ...wanted.getInfo(), ...serialPortOptions[kind] })
      await wanted.open(serialPortOptions[kind])
    } catch (error) {
      if (/already open/i.test(String(error))) return true
      if (recover && isOverrun(error)) throw error
      warn('打开失败', error)
      return false
    }
    return true
  }

  async function takeOver(wanted: PagePort): Promise<boolean> {
    otherWindows?.postMessage(kind)
    await sleep(handOverTime)
    return openPort(wanted)
  }
  giveUp[kind] = () => {
    isLent ||= !!held
    wasUsedHere = false
    void close()
  }

  async function release() {
    const [lastPort, lastHeld] = [port, held]
    port = held = undefined
    if (!lastPort) return
    disown(lastPort)
    try {
      if (lastHeld) {
        await finish?.(lastHeld)
        lastHeld.releaseLock()
      }
      await lastPort.close()
    } catch (error) {
      warn('关闭失败', error)
    }
  }

  async function close() {
    opening = undefined
    await release()
  }

  function listen(serial: PageSerial) {
    removeListeners()
    const tell = (title: string, body: string) => void desktopNotify(title, { body, icon: systemIcon(), tag: 'device' })
    listening = {
      async connect({ target }) {
        console.log(`${deviceNames[kind]} 连接`)
        tell('您的本地设备链接成功~', '您的本地设备链接成功，设置好就可以用咯~')
        const plugged = target as unknown as PagePort
        if (!wasUsedHere) await sleep(headStart)
        if (isMine(plugged)) open(plugged, 'atHand').catch((error: unknown) => warn('打开失败', error))
      },
      disconnect() {
        console.log(`${deviceNames[kind]} 断开`)
        tell('您的本地设备已断开~', '您的本地设备已断开，请检查连接线~')
      },
    }
    for (const [event, handler] of Object.entries(listening)) serial.addEventListener(event, handler)
  }

  /** A port that was plugged in belongs to the device it was bound to; an unknown one to the device that asked last. */
  function isMine(plugged: PagePort): boolean {
    if (port?.[direction] || !isFree(plugged, kind)) return false
    const info = saved.get()
    if (info) return sameInfo(plugged.getInfo(), info)
    return (
      lastAsked === kind &&
      !Object.values(savedPort).some((other) => other.get() && sameInfo(plugged.getInfo(), other.get()!))
    )
  }

  function removeListeners() {
    for (const [event, handler] of Object.entries(listening ?? {})) pageSerial()?.removeEventListener(event, handler)
    listening = undefined
  }

  return {
    init: () => init(),
    /** For the page of devices, which asks for no port. */
    reopen: async () => saved.get() && init('atHand'),
    close,
    removeListeners,
    release,
    get port() {
      return port
    },
    get held() {
      return held
    },
    /** Takes back what another window has used since, unless that one is in front. Resolves with whether it tried. */
    async regain() {
      if (!isLent || document.hidden || !saved.get()) return false
      await init()
      return true
    },
    async reSelect() {
      await close()
      await saved.forget()
      await init()
    },
  }
}

export const isOverrun = (error: unknown) => /Buffer overrun/i.test(String(error))
