import { addOrderPrintNum, type Order } from '@/api/OrderApi'
import { store } from '@/store'
import { cashBoxCommands } from '../cashBoxCommands'
import { traceCashBox } from '../serial/devices'
import { bytesToHex } from '../serial/protocol'
import { PrintFailure } from './failure'
import { serviceForPrinting } from './printService'

const usualPort = 'COM2'
const missing = '未安装驱动，无法打开钱箱'

/** Ways through the serial devices; each says whether it sent its commands. */
const serialWays = [
  { run: 'triggerCashBox', result: '钱箱串口触发结果', failure: '串口开箱失败' },
  { run: 'triggerCashBoxByDisplay', result: '客显开箱触发结果', failure: '客显开箱失败' },
] as const

async function openBySerialPort(): Promise<boolean> {
  let sent = false
  for (const { run, result, failure } of serialWays) {
    const trigger = store.$serial?.[run]
    if (!trigger) continue
    try {
      const done = await trigger()
      traceCashBox(result, { done })
      sent ||= done
    } catch (error) {
      console.warn(`[钱箱] ${failure}，继续尝试其他方式`, error)
    }
  }
  return sent
}

/** For boxes that hang on a printer, or on a port of the print service's computer. */
async function openByPrintService(): Promise<boolean> {
  const { cashBoxPortInfo, cashBoxDriverPort } = store.state.merchant
  traceCashBox('准备获取LODOP驱动')
  const service = await serviceForPrinting()
  traceCashBox('LODOP驱动获取结果', { found: Boolean(service) })
  if (!service) {
    console.warn('[钱箱][调试] LODOP不可用', missing)
    return false
  }
  const saved = cashBoxPortInfo?.path ?? ''
  const port = /^COM\d+$/i.test(saved) ? saved : cashBoxDriverPort || usualPort
  traceCashBox('LODOP发送钱箱指令开始', { port, saved, usual: cashBoxDriverPort })
  for (const { name, bytes } of cashBoxCommands) {
    traceCashBox('LODOP发送钱箱指令', { port, name, hex: bytesToHex(bytes) })
    service.WRITE_PORT_DATA(port, String.fromCharCode(...bytes))
  }
  return true
}

/** Opens the cash box by every way at hand, one after the other; one that sent its commands is enough. */
export async function openCashBox({ order }: { order?: Pick<Order, 'id'> } = {}): Promise<true> {
  const { cashBoxPortInfo, cashBoxDriverPort, displayPortInfo } = store.state.merchant
  traceCashBox('打开钱箱流程开始', {
    order: order?.id,
    cashBoxPortInfo,
    cashBoxDriverPort,
    displayPortInfo,
    serial: Boolean(store.$serial),
  })
  const bySerialPort = await openBySerialPort()
  const byPrintService = openByPrintService().catch((error: unknown) => {
    console.warn('[钱箱][调试] LODOP不可用', error)
    return false
  })
  // A service that is missing is looked for half a minute long, and the next customer wants his change too.
  if (!bySerialPort && !(await byPrintService)) {
    console.warn('[钱箱][调试] 打开钱箱流程结束：没有指令发送成功', missing)
    throw new PrintFailure(missing)
  }
  traceCashBox('打开钱箱流程结束：指令已发送')
  if (order) addOrderPrintNum({ id: order.id, remark: '打开钱箱' }).catch(() => {})
  return true
}
