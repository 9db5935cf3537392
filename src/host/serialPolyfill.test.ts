// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import type { HostPortInfo, SerialChannels } from './bridgeTypes'
import { installSerialPolyfill } from './serialPolyfill'

type Port = {
  readable: ReadableStream<Uint8Array> | null
  writable: WritableStream<Uint8Array> | null
  getInfo(): object
  open(options?: object): Promise<void>
  close(): Promise<void>
}
type Serial = {
  requestPort(): Promise<Port>
  getPorts(): Promise<Port[]>
  addEventListener(type: string, handler: () => void): void
}

const usb: HostPortInfo = { path: 'COM3', vendorId: '1A86', productId: '7523' }
/**
 * The callbacks that the polyfill registered for the open port. Through them a test plays the
 * device; undefined means that nobody listens.
 */
let host: { data(bytes: number[]): void; close(): void; error(message: string): void } | undefined
let channels: SerialChannels
let serial: Serial

beforeEach(() => {
  channels = {
    listPorts: async () => [usb, { path: 'COM1' }],
    showPicker: vi.fn(async () => usb),
    open: vi.fn(async () => {}),
    write: vi.fn(async () => {}),
    close: vi.fn(async () => {}),
    listen: (_path, data, close, error) => {
      host = { data, close, error }
    },
    unlisten: () => {
      host = undefined
    },
  }
  // Installing again gives each test an empty port map, so no port or open state carries over from
  // the test before.
  installSerialPolyfill(channels)
  serial = (navigator as unknown as { serial: Serial }).serial
})

it('a path is one port, however it was found', async () => {
  const port = await serial.requestPort()
  const [first, second] = await serial.getPorts()
  expect(await serial.requestPort()).toBe(port)
  expect(first).toBe(port)
  // The ids are read as hexadecimal, so '1A86' becomes 0x1a86. COM1 reports no ids, and its info
  // holds the path alone.
  expect([port.getInfo(), second!.getInfo()]).toEqual([
    { hostPath: usb.path, usbVendorId: 0x1a86, usbProductId: 0x7523 },
    { hostPath: 'COM1' },
  ])
  vi.mocked(channels.showPicker).mockResolvedValue(undefined)
  await expect(serial.requestPort()).rejects.toMatchObject({ name: 'NotFoundError', message: 'No port selected' })
  // Plain objects inherit a member called "constructor". The lookup must find no listeners under
  // that name and must not throw.
  serial.addEventListener('constructor', () => {})
})

it('an open port streams both ways until it is closed', async () => {
  const port = await serial.requestPort()
  // Zero and the empty string count as not given, so 9600 and 'none' take their place. The
  // bufferSize never reaches the host.
  await port.open({ baudRate: 0, parity: '', bufferSize: 5 })
  expect(channels.open).toHaveBeenCalledWith('COM3', { baudRate: 9600, dataBits: 8, stopBits: 1, parity: 'none' })
  await expect(port.open()).rejects.toMatchObject({ name: 'InvalidStateError', message: 'Port is already open' })
  expect(channels.open).toHaveBeenCalledTimes(1)

  const reader = port.readable!.getReader()
  host!.data([1, 255])
  expect((await reader.read()).value).toEqual(Uint8Array.of(1, 255))
  const writer = port.writable!.getWriter()
  await writer.write(Uint8Array.of(27, 0))
  expect(channels.write).toHaveBeenCalledWith('COM3', [27, 0])

  await port.close()
  expect(await reader.read()).toEqual({ done: true, value: undefined })
  expect([port.readable, port.writable, host]).toEqual([null, null, undefined])
  // Closing the port drops its output stream but doesn't close it. A writer taken earlier
  // therefore still reaches the host, whose refusal comes back to the caller.
  vi.mocked(channels.write).mockRejectedValue(new Error('串口 COM3 未打开'))
  await expect(writer.write(Uint8Array.of(1))).rejects.toThrow('串口 COM3 未打开')
  // The port is closed by now, so this call returns at once and the host still counts one close.
  await port.close()
  expect(channels.close).toHaveBeenCalledTimes(1)
})

it('an error of the device ends the reading with its message; the port opens again', async () => {
  const port = await serial.requestPort()
  await port.open()
  // The read must be waiting before the error comes, to show that a pending read is rejected too.
  const reading = port.readable!.getReader().read()
  host!.error('device lost')
  await expect(reading).rejects.toThrow('device lost')
  await port.open()
  host!.data([7])
  expect((await port.readable!.getReader().read()).value).toEqual(Uint8Array.of(7))
})

it("a port that the host can't open stays closed", async () => {
  const port = await serial.requestPort()
  // Only the first opening fails. The state changes after the host has agreed, so no stream exists
  // here.
  vi.mocked(channels.open).mockRejectedValueOnce(new Error('busy'))
  await expect(port.open()).rejects.toThrow('busy')
  expect(port.readable).toBeNull()
})
