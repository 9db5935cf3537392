import { readFileSync } from 'node:fs'
import type { Server } from 'socket.io'
import type { Counter, DeviceId } from './counter'

interface AppMessage {
  type: string
  device?: DeviceId
  path?: string
  baudRate?: number
  data?: string
  order?: unknown
}

/** Carries the bytes between the counter's devices and whoever has opened their ports: pages, terminals, the Android application. */
export function attachDevices(io: Server, counter: Counter) {
  /** Which page has opened a port: no other one can. */
  const holders = new Map<DeviceId, string>()
  const lines = io.of('devices').on('connection', (socket) => {
    const open = new Map<DeviceId, { baudRate: number; silence: () => void }>()
    const close = (id: DeviceId) => {
      open.get(id)?.silence()
      open.delete(id)
      if (holders.get(id) === socket.id) holders.delete(id)
    }
    const listen = (id: DeviceId, baudRate: number, hear: (bytes: Buffer) => void) => {
      close(id)
      open.set(id, { baudRate, silence: counter.listen(id, baudRate, hear) })
    }

    socket.emit('state', counter.state)
    socket.on('ports', (answer: (devices: Counter['devices']) => void) => answer(counter.devices))
    socket.on('open', (id: DeviceId, baudRate: number, answer?: (isOpen: boolean) => void) => {
      // The desktop application's terminals ask for no answer, and share the devices with the pages.
      const isFree = !answer || (holders.get(id) ?? socket.id) === socket.id
      answer?.(isFree)
      if (!isFree) return
      listen(id, baudRate, (bytes) => socket.emit('data', id, bytes))
      if (answer) holders.set(id, socket.id)
    })
    socket.on('close', close)
    socket.on('write', (id: DeviceId, bytes: Buffer, done: () => void) => {
      counter.hear(id, open.get(id)?.baudRate ?? 0, bytes)
      done()
    })

    // The hands at the counter.
    socket.on('weigh', (grams: number) => counter.weigh(grams))
    socket.on('plug', (id: DeviceId, plugged: boolean) => counter.plug(id, plugged))
    socket.on('shut', () => counter.shut())

    socket.on('app', ({ type, device, path, baudRate = 0, data = '', order }: AppMessage) => {
      const hardware = counter.devices.find((one) => one.path === path)
      if (type === 'ticketPrint') counter.print(order)
      else if (type === 'serialStopRead' && device) close(device)
      else if (!hardware) socket.emit('app', { type: 'serialError', device, message: `无法打开串口 ${path ?? ''}` })
      else if (type === 'serialStartRead')
        listen(hardware.id, baudRate, (bytes) =>
          socket.emit('app', { type: 'serialData', device, data: bytes.toString('latin1') }),
        )
      else if (type === 'serialWrite') counter.hear(hardware.id, baudRate, Buffer.from(data, 'base64'))
    })
    socket.on('disconnect', () => [...open.keys()].forEach(close))
  })
  counter.on('change', () => {
    for (const { id, plugged } of counter.devices) if (!plugged) holders.delete(id)
    lines.emit('state', counter.state)
  })
  counter.on('fault', (id, message) => lines.emit('fault', id, message))
}

const script = () => readFileSync(new URL('page.js', import.meta.url), 'utf8')
/** The console's page with the counter's devices joined to it, before its own scripts run. */
export const withDevices = (html: string) => html.replace('<head>', () => `<head><script>${script()}</script>`)
