import { EventEmitter } from 'node:events'

export type DeviceId = 'scale' | 'display' | 'cashBox'

/** One piece of hardware and the serial port that it hangs on: of a USB adapter in a browser, of the machine in the Android application. */
interface Device {
  id: DeviceId
  title: string
  usbVendorId: number
  usbProductId: number
  path: string
  baudRate: number
  plugged: boolean
}

const wordOf = (...bytes: number[]) => String.fromCharCode(...bytes)
const escape = 0x1b
const displayClear = wordOf(escape, 0x40)
const displayAmount = wordOf(escape, 0x51, 0x41)
const openByDisplay = wordOf(0x02, 0x4d)
const openByBox = wordOf(escape, 0x70, 0x00)
/** On a serial line, words that follow each other closely arrive as one. */
const betweenWords = new RegExp(`(?=[${wordOf(escape, 0x02)}])`)
const sayEvery = 200

/** The devices on a shop's counter. They understand what real ones of their kind do, and nothing else. */
export class Counter extends EventEmitter<{ change: []; said: [DeviceId, Buffer]; fault: [DeviceId, string] }> {
  readonly devices: Device[] = [
    {
      id: 'scale',
      title: '电子秤 ACS-30',
      usbVendorId: 0x1a86,
      usbProductId: 0x7523,
      path: '/dev/ttyS2',
      baudRate: 9600,
      plugged: true,
    },
    {
      id: 'display',
      title: '客显屏 VFD-220',
      usbVendorId: 0x067b,
      usbProductId: 0x2303,
      path: '/dev/ttyS3',
      baudRate: 2400,
      plugged: true,
    },
    {
      id: 'cashBox',
      title: '钱箱 RJ11',
      usbVendorId: 0x0403,
      usbProductId: 0x6001,
      path: '/dev/ttyS1',
      baudRate: 9600,
      plugged: true,
    },
  ]
  grams = 0
  shown = ''
  isOpen = false
  /** How often the cash box has opened. */
  openings = 0
  /** Orders whose tickets the Android application printed. */
  readonly tickets: unknown[] = []

  get state() {
    const { grams, shown, isOpen, openings, tickets, devices } = this
    return {
      grams,
      shown,
      isOpen,
      openings,
      tickets,
      plugged: Object.fromEntries(devices.map(({ id, plugged }) => [id, plugged])),
    }
  }
  device(id: DeviceId) {
    return this.devices.find((one) => one.id === id)!
  }

  weigh(grams: number) {
    this.grams = grams
    this.emit('change')
  }
  plug(id: DeviceId, plugged: boolean) {
    this.device(id).plugged = plugged
    this.emit('change')
  }
  shut() {
    this.isOpen = false
    this.emit('change')
  }
  print(order: unknown) {
    this.tickets.push(order)
    this.emit('change')
  }

  /** A scale says its weight over and over while somebody listens. */
  listen(id: DeviceId, baudRate: number, hear: (bytes: Buffer) => void): () => void {
    const device = this.device(id)
    if (id !== 'scale') return () => {}
    const say = () => {
      if (!device.plugged) return
      const line = `ST,GS,${this.grams < 0 ? '-' : '+'}${(Math.abs(this.grams) / 1000).toFixed(3).padStart(7)}kg\r\n`
      hear(Buffer.from(baudRate === device.baudRate ? line : line.replace(/./g, '\xff'), 'latin1'))
    }
    const timer = setInterval(say, sayEvery)
    say()
    return () => clearInterval(timer)
  }

  /** At another speed than its own a device hears only noise. */
  hear(id: DeviceId, baudRate: number, bytes: ArrayLike<number>) {
    const device = this.device(id)
    if (!device.plugged || baudRate !== device.baudRate) return
    for (const word of wordOf(...Array.from(bytes)).split(betweenWords)) this.obey(id, word)
    this.emit('change')
  }
  private obey(id: DeviceId, word: string) {
    if (id === 'display') {
      if (word === displayClear) this.shown = ''
      else if (word.startsWith(displayAmount)) this.shown = word.slice(displayAmount.length).replace(/\r$/, '')
    }
    if (id === 'display' ? word === openByDisplay : id === 'cashBox' && word.startsWith(openByBox)) {
      if (!this.isOpen) this.openings++
      this.isOpen = true
    }
  }
}
