import { watch } from 'vue'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import type { SerialDevices } from '@/store/serial'
import { cashBoxCommands } from '../cashBoxCommands'
import { savedPort, scaleReconnectLimit, traceCashBox } from './devices'
import { createPortDevice, isOverrun } from './portDevice'
import { buildDisplayPriceFrame, bytesToHex, collectScaleText, displayOpensCashBox, displayStart } from './protocol'

const pulseTime = 200

type Reader = ReadableStreamDefaultReader<Uint8Array>
type Writer = WritableStreamDefaultWriter<Uint8Array>
const send = (writer: Writer, bytes: readonly number[]) => writer.write(Uint8Array.from(bytes))
const payPrice = () => store.state.merchant.pendingOrder.payPrice

/** The devices on serial ports of the page, in a browser and in the desktop application. */
export function createSerialDevices(): SerialDevices {
  let reconnects = 0
  const showWeight = (grams: number) => store.commit('merchant/SET_SCALE_VALUE', grams)

  const scale = createPortDevice<Reader>({
    kind: 'scale',
    direction: 'readable',
    grip: (port) => port.readable!.getReader(),
    greet: async () => {
      reconnects = 0
    },
    run: readScale,
    finish(reader) {
      // Or the next customer would pay for what the last one had weighed.
      showWeight(0)
      return reader.cancel().catch(() => {
        /* The scale has gone. */
      })
    },
    recover: (error) => (isOverrun(error) ? reconnect() : undefined),
  })

  async function readScale(reader: Reader): Promise<void> {
    const decoder = new TextDecoder('gb2312')
    // The last words of a scale are read with a delay, when it may be closed already.
    const collect = collectScaleText((grams) => scale.held === reader && showWeight(grams))
    showWeight(0)
    try {
      for (;;) {
        const { value, done } = await reader.read()
        if (done) break
        collect(decoder.decode(value, { stream: true }))
      }
    } catch (error) {
      if (scale.held !== reader) return
      console.warn('[电子秤] 读取失败', error)
      if (isOverrun(error)) return reconnect()
    }
    // Whatever ended the reading: plugged in or asked for again, the scale is read anew.
    if (scale.held === reader) await scale.release()
  }

  async function reconnect(): Promise<void> {
    if (reconnects >= scaleReconnectLimit) {
      console.warn('[电子秤] 重连次数超限，放弃')
      reconnects = 0
      return scale.close()
    }
    console.warn(`[电子秤] 重连中... (${++reconnects}/${scaleReconnectLimit})`)
    await scale.close()
    await scale.init()
  }

  const display = createPortDevice<Writer>({
    kind: 'display',
    direction: 'writable',
    grip: (port) => port.writable!.getWriter(),
    async greet(writer) {
      await send(writer, displayStart)
      await writeAmount(latestAmount ?? payPrice())
      console.log('[客显屏] 已连接')
    },
  })

  let latestAmount: number | string | undefined
  async function sendToDisplay(amount?: number | string) {
    latestAmount = amount
    if (display.held) await writeAmount(amount)
    else await display.regain()
  }
  async function writeAmount(amount?: number | string) {
    try {
      if (display.held) await send(display.held, buildDisplayPriceFrame(amount))
    } catch (error) {
      console.warn('[客显屏] 发送失败', error)
    }
  }

  const cashBox = createPortDevice<Writer>({
    kind: 'cashBox',
    direction: 'writable',
    grip: (port) => port.writable!.getWriter(),
    greet: async () => console.log('[钱箱] 已连接'),
  })

  /** Some boxes open on the port's control lines, others on one of the commands. */
  async function triggerCashBox() {
    // The window that takes the money opens the box, also when another one used it last.
    if (!cashBox.held && savedPort.cashBox.get()) await cashBox.init()
    const { port, held } = cashBox
    if (!port || !held) {
      console.warn('[钱箱] 未连接')
      return false
    }
    try {
      traceCashBox('Web Serial钱箱开箱开始', { ...port.getInfo(), setSignals: Boolean(port.setSignals) })
      if (port.setSignals) {
        traceCashBox('Web Serial发送DTR/RTS脉冲', pulseTime)
        await port.setSignals({ dataTerminalReady: true, requestToSend: true })
        await sleep(pulseTime)
        await port.setSignals({ dataTerminalReady: false, requestToSend: false })
      }
      for (const { bytes } of cashBoxCommands) {
        traceCashBox('Web Serial发送钱箱指令', bytesToHex(bytes))
        await send(held, bytes)
      }
      traceCashBox('Web Serial钱箱开箱指令发送完成')
      return true
    } catch (error) {
      console.warn('[钱箱] 开箱指令发送失败', error)
      return false
    }
  }

  async function triggerCashBoxByDisplay() {
    if (!display.held) await display.regain()
    if (!display.held) {
      console.warn('[钱箱] 客显屏未连接')
      return false
    }
    try {
      traceCashBox('Web Serial尝试通过客显开箱', bytesToHex(displayOpensCashBox))
      await send(display.held, displayOpensCashBox)
      return true
    } catch (error) {
      console.warn('[钱箱] 客显屏开箱指令发送失败', error)
      return false
    }
  }

  watch(payPrice, (amount) => void sendToDisplay(amount), { flush: 'sync' })

  const devices = [scale, display, cashBox]
  return {
    initScale: scale.init,
    initDisplay: display.init,
    initCashBox: cashBox.init,
    async reopenAll() {
      // The scale comes last: its opening ends only when it is no longer read.
      for (const { reopen } of [display, cashBox, scale]) await reopen()
    },
    reSelectScale: scale.reSelect,
    reSelectDisplay: display.reSelect,
    reSelectCashBox: cashBox.reSelect,
    sendToDisplay,
    triggerCashBox,
    triggerCashBoxByDisplay,
    closeScale: scale.close,
    closeDisplay: display.close,
    closeCashBox: cashBox.close,
    async closeAll() {
      for (const { removeListeners } of devices) removeListeners()
      await Promise.all(devices.map(({ close }) => close()))
    },
    removeScaleListeners: scale.removeListeners,
    removeDisplayListeners: display.removeListeners,
    removeCashBoxListeners: cashBox.removeListeners,
  }
}
