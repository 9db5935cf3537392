// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/store'
import type { SerialDevices } from '@/store/serial'
import type { PagePort } from './portDevice'
import { createSerialDevices } from './pageDevices'
import { bytesToHex } from './protocol'

/**
 * Taken from the port's own method, so that the ids in these tests keep the shape that the devices
 * compare.
 */
type Info = ReturnType<PagePort['getInfo']>
/**
 * The two pairs must differ: a port is matched to its saved device by vendor and product id, and
 * equal pairs would let the display's port pass for the scale's.
 */
const [scaleInfo, displayInfo]: Info[] = [
  { usbVendorId: 1, usbProductId: 10 },
  { usbVendorId: 2, usbProductId: 20 },
]

/** A port as browsers have it: streams that can be locked, and that are new after each opening and after an error that it survives. */
class TestPort implements PagePort {
  written: string[] = []
  signals: boolean[] = []
  openings = 0
  /**
   * While this is set, each attempt to open the port fails with it. Its text matters: "Buffer
   * overrun" sends the scale into its reconnecting, other texts count as a plain failure to open.
   */
  refusal?: Error
  private isOpen = false
  private input?: ReadableStream<Uint8Array>
  private output?: WritableStream<Uint8Array>
  private controller?: ReadableStreamDefaultController<Uint8Array>
  constructor(readonly info: Info = {}) {}

  getInfo() {
    return this.info
  }
  async open() {
    if (this.refusal) throw this.refusal
    this.isOpen = true
    this.openings++
  }
  /**
   * Made on first use and kept until the port is closed or fails, so a lock that is taken on it
   * stays visible. Null tells the devices that the port is closed.
   */
  get readable() {
    if (!this.isOpen) return null
    return (this.input ??= new ReadableStream({
      start: (controller) => {
        this.controller = controller
      },
    }))
  }
  get writable() {
    if (!this.isOpen) return null
    return (this.output ??= new WritableStream({
      write: (chunk) => {
        this.written.push(bytesToHex([...chunk]))
      },
    }))
  }
  async setSignals({ dataTerminalReady }: { dataTerminalReady: boolean }) {
    this.signals.push(dataTerminalReady)
  }
  async close() {
    // A locked stream makes closing fail, so a device has to cancel its reading and release its
    // lock before it closes the port.
    if (this.input?.locked || this.output?.locked) throw new TypeError('Cannot cancel a locked stream')
    this.isOpen = false
    this.input = this.output = undefined
  }
  /**
   * Needs a port whose readable side has been fetched since it was opened, as only that sets the
   * controller. The tests wait for the reader first.
   */
  say(text: string) {
    this.controller!.enqueue(new TextEncoder().encode(text))
  }
  fail(message: string) {
    this.controller!.error(new Error(message))
    // The reader that hangs on the broken stream gets the error, while the port stays open and
    // hands out a new, unlocked stream next time.
    this.input = undefined
  }
  /**
   * Looks at the fields and not at the getters, which would make a stream just by being asked.
   */
  get inUse() {
    return Boolean(this.input?.locked || this.output?.locked)
  }
}

const listed: TestPort[] = []
const serial = Object.assign(new EventTarget(), {
  getPorts: async () => listed,
  requestPort: vi.fn<() => Promise<TestPort>>(),
})
const plugIn = (port: TestPort) => {
  const event = new Event('connect')
  // Dispatching alone would name the whole serial object as the target, but the connect handler
  // expects the port there.
  Object.defineProperty(event, 'target', { value: port })
  serial.dispatchEvent(event)
}
const { merchant } = store.state
let devices: SerialDevices

beforeEach(() => {
  vi.stubGlobal('Notification', { permission: 'denied' })
  for (const kind of ['log', 'warn'] as const) vi.spyOn(console, kind).mockImplementation(() => {})
  // Configurable, because some tests replace it with undefined and the next test has to put it
  // back.
  Object.defineProperty(navigator, 'serial', { value: serial, configurable: true })
  devices = createSerialDevices()
})
afterEach(async () => {
  // Goes first, while the ports are still bound. It also takes the listeners off the serial
  // object, which all tests share; left there, they would answer the ports plugged in by later
  // tests.
  await devices.closeAll()
  for (const clear of ['clearScalePortInfo', 'clearDisplayPortInfo', 'clearCashBoxPortInfo'] as const)
    await store.dispatch(`merchant/${clear}`)
  store.commit('merchant/SET_SCALE_VALUE', 0)
  listed.length = 0
  serial.requestPort.mockReset()
})

async function chooseScale() {
  const port = new TestPort(scaleInfo)
  serial.requestPort.mockResolvedValueOnce(port)
  // Not awaited: opening a scale resolves only when its reading ends. A lock on the port shows
  // that the reading has begun.
  void devices.initScale()
  await vi.waitFor(() => expect(port.inUse).toBe(true))
  // From now on the browser lists the port as granted, so the scale can find it again without
  // asking.
  listed.push(port)
  return port
}

it('says that a browser has no serial devices when one is to be chosen', async () => {
  Object.defineProperty(navigator, 'serial', { value: undefined, configurable: true })
  await devices.initScale()
  expect(document.body.textContent).toContain('无法连接串口设备')
})

it('the scale is chosen once, read, closed and found again', async () => {
  const port = await chooseScale()
  expect(merchant.scalePortInfo).toEqual(scaleInfo)
  // The weight comes in two pieces within the 30 ms that count as a pause, so they are joined to
  // 1.001kg before they are read as 1001 grams.
  port.say('ST,GS,+  1.')
  port.say('001kg\r\n')
  await vi.waitFor(() => expect(merchant.scaleValue).toBe(1001))

  // Said just before the scale is closed, it is read later.
  port.say('700\r\n')
  await devices.closeScale()
  // Longer than the pause of 30 ms after which collected text is read. By then the 700 has been
  // reported and dropped, because the scale no longer holds that reader.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect([port.readable, merchant.scalePortInfo, merchant.scaleValue]).toEqual([null, scaleInfo, 0])
  void devices.initScale()
  await vi.waitFor(() => expect(port.openings).toBe(2))
  // No line end and no unit: an unfinished line counts when it is the only one, and a bare number
  // is taken as grams.
  port.say('350')
  await vi.waitFor(() => expect(merchant.scaleValue).toBe(350))
  expect(serial.requestPort).toHaveBeenCalledTimes(1)
})

it('a port that opens only after its device was closed is closed again', async () => {
  const port = new TestPort(displayInfo)
  listed.push(port)
  await store.dispatch('merchant/setDisplayPortInfo', displayInfo!)
  const open = port.open.bind(port)
  port.open = async () => {
    // Closing clears the mark of the opening under way. When the port has opened after all, the
    // device sees that the mark is no longer its own and closes the port instead of gripping it.
    await devices.closeDisplay()
    await open()
  }
  await devices.initDisplay()
  expect([port.openings, port.writable]).toEqual([1, null])
})

it('a scale that was unplugged is read again when it returns, and when it is asked for', async () => {
  const port = await chooseScale()
  port.say('0.9kg')
  await vi.waitFor(() => expect(merchant.scaleValue).toBe(900))
  port.fail('The device has been lost.')
  await vi.waitFor(() => expect(port.readable).toBeNull())
  // Losing the scale releases it, which sets the weight to 0, so that the old 900 grams aren't
  // charged to anybody.
  expect(merchant.scaleValue).toBe(0)
  plugIn(port)
  await vi.waitFor(() => expect(port.inUse).toBe(true))

  port.fail('framing error')
  await vi.waitFor(() => expect(port.readable).toBeNull())
  // No plug event this time: the error ended the reading and released the port, so asking for the
  // scale opens it again.
  void devices.initScale()
  await vi.waitFor(() => expect(port.inUse).toBe(true))
  port.say('0.5kg')
  await vi.waitFor(() => expect(merchant.scaleValue).toBe(500))
})

it('a device that was bound before the page was opened is read again each time it returns', async () => {
  const port = new TestPort(scaleInfo)
  listed.push(port)
  await store.dispatch('merchant/setScalePortInfo', scaleInfo!)
  void devices.initScale()
  // The scale is initialised once only. Its listeners outlive the loss of the port, so each return
  // adds one opening: 1, 2 and, after the loop, 3.
  for (const openings of [1, 2]) {
    await vi.waitFor(() => expect([port.openings, port.inUse]).toEqual([openings, true]))
    port.fail('The device has been lost.')
    await vi.waitFor(() => expect(port.readable).toBeNull())
    plugIn(port)
  }
  await vi.waitFor(() => expect([port.openings, port.inUse]).toEqual([3, true]))
})

it('text that came too fast opens the port anew', async () => {
  const port = await chooseScale()
  port.fail('Buffer overrun')
  await vi.waitFor(() => expect(port.openings).toBe(2))
  await vi.waitFor(() => expect(port.inUse).toBe(true))
  expect(console.warn).toHaveBeenCalledWith('[电子秤] 重连中... (1/3)')

  // Set before the stream fails, as the failure starts the reopening. The successful opening had
  // put the count back to 0, so three attempts are refused and the fourth call gives up, closing
  // the scale but keeping its binding.
  port.refusal = new Error('Buffer overrun')
  port.fail('Buffer overrun')
  await vi.waitFor(() => expect(console.warn).toHaveBeenCalledWith('[电子秤] 重连次数超限，放弃'))
  expect(merchant.scalePortInfo).toEqual(scaleInfo)
})

it('a port that is plugged in goes to its own device, an unknown one to the device that asked last', async () => {
  await store.dispatch('merchant/setDisplayPortInfo', displayInfo!)
  // Both requests fail, so nothing is bound, but the cash box is remembered as the device that
  // asked last.
  serial.requestPort.mockRejectedValue(new Error('No port selected'))
  await devices.initScale()
  await devices.initCashBox()
  const [display, unknown] = [new TestPort(displayInfo), new TestPort({ usbVendorId: 3 })]
  plugIn(display)
  plugIn(unknown)
  // The cash box hasn't used a port yet, so it waits 500 ms before it takes one. The display's
  // port was plugged in first and has been turned down by then, since its ids are saved for the
  // display.
  await vi.waitFor(() => expect(unknown.inUse).toBe(true))
  expect(display.openings).toBe(0)
  expect(await devices.triggerCashBox()).toBe(true)
  expect(unknown.written).toEqual(['1b 70 00 19 ff', '1b 70 00 32 32', '55 55 55 55 55 55 55 55', '07', '1b 07'])
  expect(unknown.signals).toEqual([true, false])

  devices.removeCashBoxListeners()
  await devices.closeCashBox()
  plugIn(unknown)
  expect(unknown.openings).toBe(1)
})

it("the display greets, follows the order's amount and opens the box that hangs on it", async () => {
  const port = new TestPort()
  listed.push(port, new TestPort())
  await store.dispatch('merchant/setDisplayPortInfo', {})
  await store.dispatch('merchant/setPendingOrder', { payPrice: 8 })
  await devices.initDisplay()
  await store.dispatch('merchant/setPendingOrder', { payPrice: 12.5 })
  await store.dispatch('merchant/setPendingOrder', { payPrice: 12.5, totalPrice: 20 })
  await store.dispatch('merchant/setPendingOrder')
  expect(await devices.triggerCashBoxByDisplay()).toBe(true)
  // Five writes for four changes of the order and one opening of the box: the greeting brings the
  // 8.00 that was set before it, and the change of the total alone sends nothing, as only the
  // amount to pay is watched.
  expect(port.written).toEqual([
    '1b 40',
    '1b 51 41 38 2e 30 30 0d',
    '1b 51 41 31 32 2e 35 30 0d',
    '1b 51 41 30 2e 30 30 0d',
    '02 4d',
  ])

  // Ports without ids look alike: the next device takes one that is free.
  await store.dispatch('merchant/setCashBoxPortInfo', {})
  await devices.initCashBox()
  expect(listed[1]!.inUse).toBe(true)
  await devices.closeDisplay()
  // The first port is free again, but a device prefers the port it already has, so the cash box
  // stays on the second.
  await devices.initCashBox()
  expect(listed.map(({ inUse }) => inUse)).toEqual([false, true])
})

it('a display that returns, or that another window has used, shows the amount here again', async () => {
  const port = new TestPort(displayInfo)
  listed.push(port)
  await store.dispatch('merchant/setDisplayPortInfo', displayInfo!)
  await devices.initDisplay()
  const amount = '1b 51 41 31 32 2e 35 30 0d'
  const otherWindow = new BroadcastChannel('serial-devices')
  const lend = async () => {
    // Naming a device on the channel makes this window close its port and remember it as lent.
    // Only a lent display is taken back when an amount is to be shown.
    otherWindow.postMessage('display')
    await vi.waitFor(() => expect(port.inUse).toBe(false))
    port.written = []
  }
  await lend()
  await devices.sendToDisplay(12.5)
  expect([port.openings, port.written.at(-1)]).toEqual([2, amount])
  await lend()
  await devices.initDisplay()
  expect([port.openings, port.written.at(-1)]).toEqual([3, amount])
  otherWindow.close()

  // Closing keeps the listeners, unlike removing them, and the last amount. The port that returns
  // is therefore opened and greeted with 12.50.
  await devices.closeDisplay()
  port.written = []
  plugIn(port)
  await vi.waitFor(() => expect(port.written.at(-1)).toBe(amount))
})

it("a chosen port that can't be opened is forgotten; one that is away, or that another window holds, stays bound", async () => {
  await store.dispatch('merchant/setDisplayPortInfo', displayInfo!)
  await devices.initDisplay()
  expect(merchant.displayPortInfo).toEqual(displayInfo)
  const port = new TestPort(displayInfo)
  port.refusal = new Error('Failed to open serial port.')
  listed.push(port)
  // The refusal is tried twice, with a message to the other windows and 300 ms between. The port
  // was saved and not just chosen, so the binding survives.
  await devices.initDisplay()
  expect(merchant.displayPortInfo).toEqual(displayInfo)
  serial.requestPort.mockResolvedValueOnce(port)
  await devices.reSelectDisplay()
  expect(merchant.displayPortInfo).toBeNull()
  expect(await devices.triggerCashBoxByDisplay()).toBe(false)
  expect(await devices.triggerCashBox()).toBe(false)
})

it('without serial ports nothing is asked', async () => {
  Object.defineProperty(navigator, 'serial', { value: undefined, configurable: true })
  await devices.initScale()
  await devices.reSelectDisplay()
  expect(merchant.scalePortInfo).toBeNull()
})

// Without USB ids the path must match, so COM3 finds nothing. With ids both ports fit: the saved
// path decides if it is there, otherwise the first free port is taken, hence [1, 0] for COM3.
it.each([
  ['a port without USB ids', {}, 'COM2', [0, 1]],
  ['a port without USB ids that is gone', {}, 'COM3', [0, 0]],
  ['one of two adapters of a make', displayInfo, 'COM2', [0, 1]],
  ['an adapter that has moved', displayInfo, 'COM3', [1, 0]],
])('on the desktop, reopening %s', async (_, ids, hostPath, openings) => {
  listed.push(new TestPort({ ...ids, hostPath: 'COM1' }), new TestPort({ ...ids, hostPath: 'COM2' }))
  await store.dispatch('merchant/setDisplayPortInfo', { ...ids, hostPath })
  await devices.initDisplay()
  expect(listed.map((port) => port.openings)).toEqual(openings)
})
