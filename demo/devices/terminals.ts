import { spawn } from 'node:child_process'
import { io } from 'socket.io-client'
import type { HostPortInfo } from '../../src/host/bridgeTypes'
import type { Counter, DeviceId } from './counter'

/** A pseudo-terminal: the desktop host opens its path as a serial port, the caller holds the other end as the device. */
export async function openTerminal(hear: (bytes: Buffer) => void = () => {}) {
  const holder = spawn('script', ['-qfec', 'stty raw -echo; tty; exec sleep infinity', '/dev/null'])
  const path = await new Promise<string>((resolve, reject) => {
    holder.once('error', reject)
    holder.stdout.once('data', (text: Buffer) => resolve(text.toString().trim()))
  })
  const received: number[] = []
  holder.stdout.on('data', (bytes: Buffer) => {
    received.push(...bytes)
    hear(bytes)
  })
  // What nobody fetches is lost, as on a real line.
  const send = (...bytes: number[]) => {
    if (!holder.stdin.writableLength) holder.stdin.write(Buffer.from(bytes))
  }
  return { path, received, send, close: () => holder.kill() }
}

const hexadecimal = (id: number) => id.toString(16).padStart(4, '0')

/** The counter's devices of a demo platform on serial ports of this machine. */
export async function joinCounter(origin: string) {
  const socket = io(`${origin}/devices`, { path: '/ws' })
  const devices = await new Promise<Counter['devices']>((resolve, reject) => {
    socket.once('connect_error', reject)
    socket.emit('ports', resolve)
  })
  const terminals = new Map<DeviceId, Awaited<ReturnType<typeof openTerminal>>>()
  for (const { id } of devices)
    terminals.set(id, await openTerminal((bytes) => socket.emit('write', id, bytes, () => {})))
  socket.on('data', (id: DeviceId, bytes: Buffer) => terminals.get(id)!.send(...bytes))
  for (const { id, baudRate } of devices) socket.emit('open', id, baudRate)

  const ports = devices.map(({ id, title, usbVendorId, usbProductId }): HostPortInfo => ({
    path: terminals.get(id)!.path,
    friendlyName: title,
    vendorId: hexadecimal(usbVendorId),
    productId: hexadecimal(usbProductId),
  }))
  return {
    ports,
    close() {
      socket.close()
      for (const { close } of terminals.values()) close()
    },
  }
}
