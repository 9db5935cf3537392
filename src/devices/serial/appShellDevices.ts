/*
 * Drives the scale, customer display and cash box by exchanging messages with the Android
 * application around the page. Outgoing bytes are sent as base64 together with the port they are
 * meant for, which comes from the store or, where nothing is saved, from the defaults. Incoming
 * scale text passes through one receiver into a collector, which puts the weight in grams into the
 * store. Creating the devices installs that receiver, follows the price of the pending order and
 * starts all three without waiting for them.
 */
import { watch } from 'vue'
import { store } from '@/store'
import type { SerialDevices } from '@/store/serial'
import { postToAppShell, type AppShellMessage } from '../appShell'
import { cashBoxCommands } from '../cashBoxCommands'
import { appShellPortDefaults, savedPort, traceCashBox, type DeviceKind } from './devices'
import { buildDisplayPriceFrame, bytesToBase64, bytesToHex, collectScaleText, displayOpensCashBox } from './protocol'

declare global {
  interface Window {
    __ZOZADIZE_APP_MESSAGE__?: (value: unknown) => void
  }
}

const payPrice = () => store.state.merchant.pendingOrder.payPrice

/** What is saved of a device's port, and the machine's usual port for the rest. */
function appShellPortInfo(kind: DeviceKind) {
  // An empty path or a baud rate of 0 counts as not saved, too. A display saved with just a path,
  // for example, keeps that path and gets 2400 baud.
  const saved = savedPort[kind].get() ?? {}
  const usual = appShellPortDefaults[kind]
  return {
    path: saved.path || usual.path,
    title: saved.title || usual.title,
    baudRate: saved.baudRate || usual.baudRate,
    appWebview: true,
  } as const
}

/**
 * Saves the completed port, so after the first start the defaults count as bound and reopenAll
 * picks them up.
 */
const bind = (kind: DeviceKind) => savedPort[kind].set(appShellPortInfo(kind))

function write(device: 'display' | 'cashBox', bytes: readonly number[]) {
  const { path, baudRate } = appShellPortInfo(device)
  return postToAppShell({ type: 'serialWrite', device, path, baudRate, data: bytesToBase64(bytes) })
}

/**
 * Checks the type alone; the other fields are still unverified, which is why the data is turned
 * into a string before use.
 */
const hasType = (value: unknown): value is AppShellMessage =>
  typeof value === 'object' && value !== null && 'type' in value && Boolean(value.type)

/** The devices of the Android application's own machine: the application owns the ports. */
export function createSerialDevices(): SerialDevices {
  const showWeight = (grams: number) => store.commit('merchant/SET_SCALE_VALUE', grams)
  let collect = (_text: string) => {}
  /** From now on only what the scale says anew counts: the last customer's weight is none of the next one's. */
  function forgetWeight(isRead: boolean) {
    // A collector may report after it was replaced. Comparing it with the current one keeps such a
    // late weight from overwriting the 0 set below.
    const mine = collectScaleText((grams) => collect === mine && showWeight(grams))
    collect = isRead ? mine : () => {}
    showWeight(0)
  }

  function handleAppShellMessage(value: unknown) {
    // The application's message may come bare or inside the data of another object. Null, plain
    // text and objects without a type end at the check below.
    const message = hasType(value) ? value : (value as { data?: unknown } | undefined | null)?.data
    if (!hasType(message)) return
    const { type, device, data } = message
    if (type === 'serialError') {
      console.warn(`[${device || '串口'}]`, message.message)
      // Drops half-received text and the shown weight, but goes on listening.
      if (device === 'scale') forgetWeight(true)
    } else if (type === 'serialData' && device === 'scale') collect(String(data ?? ''))
  }

  function installAppShellReceiver() {
    // Every start of the scale comes through here again. A second listener would feed each piece
    // of text to the collector twice.
    if (window.__ZOZADIZE_APP_MESSAGE__) return
    window.__ZOZADIZE_APP_MESSAGE__ = handleAppShellMessage
    window.addEventListener('message', ({ source, data }) => {
      // Whatever a page embeds may post messages too; only the application around this page knows the scale.
      if (!source || source === window || source === window.parent) handleAppShellMessage(data)
    })
  }

  async function initScale() {
    installAppShellReceiver()
    // The receiver and an empty collector have to be in place before reading starts, or the first
    // text would be lost.
    forgetWeight(true)
    const { path, baudRate } = appShellPortInfo('scale')
    await bind('scale')
    await postToAppShell({ type: 'serialStartRead', device: 'scale', path, baudRate }).catch((reason: unknown) =>
      console.warn('[电子秤] App串口读取失败', reason),
    )
  }
  // Kept so that a restarted display shows the last amount again, even 0; the order's price is
  // used when there is none.
  let latestAmount: number | string | undefined
  async function initDisplay() {
    await bind('display')
    await sendToDisplay(latestAmount ?? payPrice())
  }
  async function initCashBox() {
    traceCashBox('App初始化钱箱串口', appShellPortInfo('cashBox'))
    await bind('cashBox')
  }
  async function sendToDisplay(amount?: number | string) {
    latestAmount = amount
    // A failed write is logged and not thrown, so a missing display doesn't hold up a sale. The
    // amount is already remembered and goes out at the next start.
    await write('display', buildDisplayPriceFrame(amount)).catch((reason: unknown) =>
      console.warn('[客显屏] App串口发送失败', reason),
    )
  }

  async function triggerCashBox() {
    await bind('cashBox')
    const { path, baudRate } = appShellPortInfo('cashBox')
    traceCashBox('App钱箱串口开箱开始', { path, baudRate })
    // The commands go out one after the other. If one fails, the rest are skipped and the caller
    // gets the error, unlike with the display's price.
    for (const { bytes } of cashBoxCommands) {
      traceCashBox('App发送钱箱指令', { path, baudRate, bytes: bytesToHex(bytes) })
      await write('cashBox', bytes)
    }
    traceCashBox('App钱箱串口开箱指令发送完成')
    return true
  }
  async function triggerCashBoxByDisplay() {
    traceCashBox('App尝试通过客显开箱', bytesToHex(displayOpensCashBox))
    await write('display', displayOpensCashBox)
    return true
  }

  async function closeScale() {
    // Comes before the stop message, so text that still arrives in the meantime is dropped and the
    // weight is 0 at once.
    forgetWeight(false)
    await postToAppShell({ type: 'serialStopRead', device: 'scale' }).catch(() => {
      /* Then it isn't read either. */
    })
    await savedPort.scale.forget()
  }
  const closeDisplay = () => savedPort.display.forget()
  const closeCashBox = () => savedPort.cashBox.forget()

  installAppShellReceiver()
  // Runs at each change of the price and not once per batch, so the display gets every step.
  watch(payPrice, (amount) => void sendToDisplay(amount), { flush: 'sync' })
  void initScale()
  void initDisplay()
  void initCashBox()

  const nothing = () => {
    /* The application itself notices what is plugged in. */
  }
  return {
    initScale,
    initDisplay,
    initCashBox,
    // A device that was closed has no saved port and stays closed.
    async reopenAll() {
      if (savedPort.display.get()) await initDisplay()
      if (savedPort.cashBox.get()) await initCashBox()
      if (savedPort.scale.get()) await initScale()
    },
    reSelectScale: initScale,
    reSelectDisplay: initDisplay,
    reSelectCashBox: initCashBox,
    sendToDisplay,
    triggerCashBox,
    triggerCashBoxByDisplay,
    closeScale,
    closeDisplay,
    closeCashBox,
    async closeAll() {
      await Promise.all([closeScale(), closeDisplay(), closeCashBox()])
    },
    removeScaleListeners: nothing,
    removeDisplayListeners: nothing,
    removeCashBoxListeners: nothing,
  }
}
