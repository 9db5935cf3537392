/*
 * Puts a serial object on the page's navigator whose calls go to the host through the given
 * channels. Requesting or listing ports leads to one cached object for each path. Opening it opens
 * the port at the host, then registers callbacks for data, close and error, and wraps both
 * directions in web streams. A close by the page and a close or error reported by the host end in
 * the same routine, which resets the port for another opening.
 */
import type { HostPortInfo, SerialChannels, SerialLineOptions } from './bridgeTypes'

/**
 * Gives the page a serial interface whose ports are the host's: Chromium lists neither RS-232 ports nor USB adapters here.
 * The bridge hands this function's text to the page's own world, so it uses nothing from outside itself.
 */
export function installSerialPolyfill(channels: SerialChannels) {
  const portMap = new Map<string, ReturnType<typeof makePort>>()

  function makePort(info: HostPortInfo) {
    const { path } = info
    // Bytes that arrive while there is no stream wait here, in order, until the next stream
    // starts.
    const received: Uint8Array<ArrayBuffer>[] = []
    let isOpen = false
    let input: ReadableStream<Uint8Array> | null = null
    let output: WritableStream<Uint8Array> | null = null
    let controller: ReadableStreamDefaultController<Uint8Array> | undefined

    // A stream that the page has cancelled throws on enqueue or close. The host's callback must
    // not fail because of that.
    const attempt = (act: () => void) => {
      try {
        act()
      } catch (error) {
        console.warn(`串口 ${path}`, error)
      }
    }
    const take = (numbers: number[]) => {
      const chunk = Uint8Array.from(numbers)
      if (controller) attempt(() => controller!.enqueue(chunk))
      else received.push(chunk)
    }
    // The state is reset before the stream ends, so whoever sees the reading end finds a port that
    // can be opened again.
    const end = (finish: (running: ReadableStreamDefaultController<Uint8Array>) => void) => {
      const running = controller
      isOpen = false
      input = output = null
      controller = undefined
      channels.unlisten(path)
      if (running) attempt(() => finish(running))
    }
    const closed = () => end((running) => running.close())
    const failed = (message: string) => end((running) => running.error(new Error(message)))
    const closeAtHost = () => channels.close(path).catch(() => {})

    return {
      get readable() {
        return input
      },
      get writable() {
        return output
      },
      // A missing or empty id spreads nothing, so its key is absent rather than NaN.
      getInfo: () => ({
        hostPath: path,
        ...(info.vendorId && { usbVendorId: Number.parseInt(info.vendorId, 16) }),
        ...(info.productId && { usbProductId: Number.parseInt(info.productId, 16) }),
      }),
      async open(options: SerialLineOptions = {}) {
        if (isOpen) throw new DOMException('Port is already open', 'InvalidStateError')
        const { baudRate, dataBits, stopBits, parity } = options
        await channels.open(path, {
          baudRate: baudRate || 9600,
          dataBits: dataBits || 8,
          stopBits: stopBits || 1,
          parity: parity || 'none',
        })
        isOpen = true
        channels.listen(path, take, closed, failed)
        input = new ReadableStream({
          // This runs inside the constructor, so the waiting bytes are queued before later ones
          // can be. The splice also empties the list, and nothing is delivered twice.
          start(started) {
            controller = started
            for (const chunk of received.splice(0)) started.enqueue(chunk)
          },
          cancel: closeAtHost,
        })
        output = new WritableStream({ write: (chunk) => channels.write(path, Array.from(chunk)) })
      },
      async close() {
        if (!isOpen) return
        await closeAtHost()
        // The host may have reported the close during the wait, which already ended the port.
        if (isOpen) closed()
      },
    }
  }

  function portOf(info: HostPortInfo) {
    // The first info seen for a path stays with its port; later ones only find it.
    const port = portMap.get(info.path) ?? makePort(info)
    portMap.set(info.path, port)
    return port
  }

  // The host reports no plugging in or out: the listeners are kept and never called.
  const listeners = new Map([
    ['connect', new Set()],
    ['disconnect', new Set()],
  ])
  const serialPolyfill = {
    async requestPort() {
      const chosen = await channels.showPicker()
      if (!chosen) throw new DOMException('No port selected', 'NotFoundError')
      return portOf(chosen)
    },
    getPorts: async () => (await channels.listPorts()).map(portOf),
    addEventListener: (type: string, handler: unknown) => void listeners.get(type)?.add(handler),
    removeEventListener: (type: string, handler: unknown) => void listeners.get(type)?.delete(handler),
  }
  Object.defineProperty(navigator, 'serial', { value: serialPolyfill, configurable: true })
}
