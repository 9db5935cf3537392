/*
 * Lets the console's page list, open, write and close the machine's serial ports. Each request
 * comes in on a channel, and what a port receives or suffers is told back on channels named after
 * its path. A port is written to and closed by its path alone, so it must be opened first.
 */
import { dialog } from 'electron'
import type { SerialPort } from 'serialport'
import type { HostPortInfo, SerialLineOptions } from './bridgeTypes'
import { answer, tell } from './channels'
import { openWindows } from './openWindows'

/** A machine that can't load the native module behaves as one without ports. */
const native = import('./nativeSerial').then(
  (module) => module.SerialPort,
  () => undefined,
)

/**
 * Holds a port from its successful opening until it closes; writing and closing find it here.
 */
const openPorts = new Map<string, SerialPort>()
const opening = new Map<string, Promise<void>>()

export function answerSerialChannels() {
  answer('serial-list-ports', listPorts)
  answer('serial-show-picker', showPicker)
  answer('serial-open', (path, options) => openPort(String(path), (options ?? {}) as SerialLineOptions))
  answer('serial-write', (path, bytes) => writePort(String(path), bytes))
  answer('serial-close', (path) => closePort(String(path)))
}

async function listPorts(): Promise<HostPortInfo[]> {
  return (await (await native)?.list()) ?? []
}

async function showPicker(): Promise<HostPortInfo | undefined> {
  // A failed listing counts as no ports, and the page gets undefined as if the user had cancelled.
  const ports = await listPorts().catch(() => [])
  if (!ports.length || !openWindows.main) return undefined
  const { response } = await dialog.showMessageBox(openWindows.main, {
    type: 'question',
    title: '选择串口设备',
    message: '请选择要连接的串口设备',
    buttons: [...ports.map(portLabel), '取消'],
    cancelId: ports.length,
    noLink: true,
  })
  // The buttons stand in the order of the ports. With two ports, 取消 is button 2, and ports[2] is
  // undefined.
  return ports[response]
}

function portLabel({ path, friendlyName, manufacturer }: HostPortInfo) {
  const description = friendlyName || manufacturer
  // "/dev/ttyUSB0" is shown as "ttyUSB0", followed by the description if there is one.
  return path.split(/[\\/]/).at(-1)! + (description ? `  （${description}）` : '')
}

/** Opens a port once; further wishes for it share the first. */
function openPort(path: string, options: SerialLineOptions): Promise<void> {
  // A second call during the opening gets the same promise, and its own options are not used.
  const started = opening.get(path)
  if (started) return started
  // The entry goes after a failure too, so the port can be tried again. It is never removed before
  // it is set, as finally runs its callback later.
  const opened = openListedPort(path, options).finally(() => opening.delete(path))
  opening.set(path, opened)
  return opened
}

async function openListedPort(path: string, { baudRate, dataBits, stopBits, parity }: SerialLineOptions) {
  const Port = await native
  if (!Port) throw new Error('串口模块不可用')
  // A port that is open already keeps the line settings it was opened with.
  if (openPorts.has(path)) return
  // Opening writes to the device, so it must be a port and no other file.
  if (!(await Port.list()).some((port) => port.path === path)) throw new Error(`没有串口 ${path}`)
  // Options come unchecked from the page: a missing or unreadable baud rate gives NaN, and so
  // 9600. With autoOpen off, a failure reaches the callback of open below.
  const port = new Port({
    path,
    autoOpen: false,
    baudRate: Number(baudRate) || 9600,
    dataBits: (Number(dataBits) || 8) as 8,
    stopBits: (Number(stopBits) || 1) as 1,
    parity: String(parity || 'none') as 'none',
  })
  await new Promise<void>((resolve, reject) => port.open((error) => (error ? reject(error) : resolve())))
  openPorts.set(path, port)
  // The bytes travel as a plain array of numbers, the form in which the bridge hands them on.
  port.on('data', (bytes: Buffer) => tell(`serial-data-${path}`, [...bytes]))
  port.on('error', (error: Error) => tell(`serial-error-${path}`, error.message))
  // Also comes when the device is pulled out; the path must leave the map, or a later opening
  // would return at once without a port.
  port.on('close', () => {
    openPorts.delete(path)
    tell(`serial-close-${path}`)
  })
}

async function writePort(path: string, bytes: unknown) {
  const port = openPorts.get(path)
  if (!port) throw new Error(`串口 ${path} 未打开`)
  if (!isBytes(bytes)) throw new Error('写入串口的数据必须是 0 到 255 的整数')
  await new Promise<void>((resolve, reject) =>
    port.write(Buffer.from(bytes), (error) => (error ? reject(error) : resolve())),
  )
}

/**
 * Buffer.from would quietly wrap larger numbers, so that 256 would reach the device as 0.
 */
const isBytes = (value: unknown): value is number[] =>
  Array.isArray(value) && value.every((byte) => Number.isInteger(byte) && byte >= 0 && byte <= 255)

/**
 * Closing a port that isn't open succeeds and tells nothing.
 */
async function closePort(path: string) {
  const port = openPorts.get(path)
  if (!port) return
  await new Promise<void>((resolve) => port.close(() => resolve()))
  openPorts.delete(path)
  tell(`serial-close-${path}`)
}
