// Gives the console's page the counter's devices: as serial ports made of real streams, or through an Android application around the page.
;(() => {
  // The desktop application brings its own ports.
  if (window.electronAPI) return
  joinScanner()

  let line
  const connect = () =>
    (line ??= new Promise((resolve, reject) => {
      const script = Object.assign(document.createElement('script'), { src: '/ws/socket.io.min.js', onerror: reject })
      script.onload = () => resolve(window.io('/devices', { path: '/ws', transports: ['websocket'] }))
      document.head.append(script)
    }))

  const shell = / Html5Plus\//
  if (location.pathname === '/demo/app' || shell.test(navigator.userAgent)) return joinApp()
  joinPorts()

  /** A hand scanner types into the window that was in front last. */
  function joinScanner() {
    const scanner = new BroadcastChannel('scanner')
    let isInFront = false
    const comeToFront = () => {
      isInFront = true
      scanner.postMessage({ isTaken: true })
    }
    const type = (key) =>
      document.body.dispatchEvent(
        new KeyboardEvent('keydown', { key, keyCode: key === 'Enter' ? 13 : 0, bubbles: true, cancelable: true }),
      )
    scanner.onmessage = ({ data: { isTaken, code } }) => {
      if (isTaken) isInFront = false
      if (!code || !isInFront) return
      // Whoever reads the code keeps its Enter from doing anything else.
      const isRead = ![...code, 'Enter'].map(type).at(-1)
      scanner.postMessage({ isRead, page: document.title })
    }
    addEventListener('focus', comeToFront)
    if (document.hasFocus()) comeToFront()
  }

  function joinApp() {
    if (!shell.test(navigator.userAgent))
      Object.defineProperty(navigator, 'userAgent', {
        value: `${navigator.userAgent} (Linux; Android 13) uni-app Html5Plus/1.0`,
      })
    const take = async (message) => (await connect()).emit('app', message)
    window.plus = {
      webview: {
        currentWebview: () => ({ id: 'console', parent: () => null }),
        getWebviewById: () => ({}),
        postMessageToUniNView: ({ args: { data } }) => void (data.name === 'postMessage' && take(data.arg)),
      },
    }
    document.addEventListener('DOMContentLoaded', () => document.dispatchEvent(new Event('plusready')))
    void connect().then((socket) => socket.on('app', (message) => window.__ZOZADIZE_APP_MESSAGE__?.(message)))
  }

  function joinPorts() {
    const ports = new Map()
    const serial = new EventTarget()

    class SerialPort {
      constructor(device) {
        Object.assign(this, { device, isOpen: false, lost: false, input: undefined, output: undefined })
      }
      getInfo() {
        const { usbVendorId, usbProductId } = this.device
        return { usbVendorId, usbProductId }
      }
      get readable() {
        if (!this.isOpen || this.lost) return null
        return (this.input ??= new ReadableStream({
          start: (controller) => {
            this.controller = controller
          },
          cancel: () => {
            this.input = undefined
          },
        }))
      }
      get writable() {
        if (!this.isOpen || this.lost) return null
        return (this.output ??= new WritableStream({
          start: (controller) => {
            this.outgoing = controller
          },
          write: async (chunk) => {
            const socket = await connect()
            await new Promise((resolve) => {
              socket.emit('write', this.device.id, chunk, resolve)
            })
          },
        }))
      }
      async open({ baudRate }) {
        if (this.isOpen) throw new DOMException('The port is already open.', 'InvalidStateError')
        if (!this.device.plugged) throw new DOMException('Failed to open serial port.', 'NetworkError')
        const socket = await connect()
        const isFree = await new Promise((resolve) => {
          socket.emit('open', this.device.id, baudRate, resolve)
        })
        if (!isFree) throw new DOMException('Failed to open serial port.', 'NetworkError')
        this.isOpen = true
        this.lost = false
      }
      async setSignals() {
        if (!this.isOpen) throw new DOMException('The port is closed.', 'InvalidStateError')
      }
      async close() {
        if (!this.isOpen) throw new DOMException('The port is already closed.', 'InvalidStateError')
        if (this.input?.locked || this.output?.locked) throw new TypeError('Cannot cancel a locked stream')
        this.isOpen = false
        this.input = this.output = undefined
        ;(await connect()).emit('close', this.device.id)
      }
      /** After an error that the port survives, its next streams are new ones. */
      fail(message, name) {
        const error = new DOMException(message, name)
        if (this.input) this.controller.error(error)
        this.input = undefined
        if (!this.lost) return
        if (this.output) this.outgoing.error(error)
        this.output = undefined
      }
    }

    const tell = (type, port) => {
      const event = new Event(type)
      Object.defineProperty(event, 'target', { value: port })
      serial.dispatchEvent(event)
    }
    let known
    const find = () =>
      (known ??= connect().then(
        (socket) =>
          new Promise((resolve) => {
            socket.on('data', (id, bytes) => {
              const port = ports.get(id)
              if (port.readable) port.controller.enqueue(new Uint8Array(bytes))
            })
            socket.on('fault', (id, message) => ports.get(id).fail(message, 'BufferOverrunError'))
            socket.on('state', ({ plugged }) => {
              for (const port of ports.values()) {
                const { device } = port
                if (device.plugged === plugged[device.id]) continue
                device.plugged = plugged[device.id]
                if (!device.plugged) {
                  port.lost = true
                  port.fail('The device has been lost.', 'NetworkError')
                }
                tell(device.plugged ? 'connect' : 'disconnect', port)
              }
            })
            socket.emit('ports', (devices) => {
              for (const device of devices) ports.set(device.id, new SerialPort(device))
              resolve()
            })
          }),
      ))
    const plugged = async () => {
      await find()
      return [...ports.values()].filter(({ device }) => device.plugged)
    }

    /** The browser's own chooser, as a box in the page. */
    async function requestPort() {
      if (!navigator.userActivation.isActive)
        throw new DOMException('Must be handling a user gesture to show a permission request.', 'SecurityError')
      const offered = await plugged()
      const box = document.createElement('dialog')
      box.ariaLabel = '选择串口设备'
      box.style.cssText =
        'margin: 8px auto; padding: 16px; border: 0; border-radius: 8px; box-shadow: 0 8px 40px #0006; font: 13px/1.6 system-ui, sans-serif'
      const form = Object.assign(document.createElement('form'), { method: 'dialog' })
      form.style.cssText = 'display: grid; gap: 8px; min-width: 280px'
      form.append(
        `${location.host} 想要连接到串行端口`,
        ...[...offered.map(({ device }) => [device.title, device.id]), ['取消', '']].map(([textContent, value]) =>
          Object.assign(document.createElement('button'), { textContent, value }),
        ),
      )
      box.append(form)
      document.body.append(box)
      box.showModal()
      await new Promise((resolve) => {
        box.onclose = resolve
      })
      box.remove()
      const chosen = ports.get(box.returnValue)
      if (!chosen) throw new DOMException('No port selected by the user.', 'NotFoundError')
      return chosen
    }

    Object.defineProperty(navigator, 'serial', {
      value: Object.assign(serial, { getPorts: plugged, requestPort }),
      configurable: true,
    })
  }
})()
