/*
 * Sends an order to the printers the caller names, or else to those the shop has switched on.
 * Inside the Android application the whole job goes over the bridge, unless a cloud target is
 * named. Everywhere else the targets are used in turn, by a request to the back end or through the
 * local print service, and the first one that prints or fails decides the answer. A local printer
 * first passes the checks of occasion and kind, then gets its template, and only then is a label
 * or receipt drawn.
 */
import { addOrderPrintNum, printOrder, type Order } from '@/api/OrderApi'
import { notifyWarning } from '@/core/notice'
import { RequestError } from '@/core/request'
import { deepClone, sleep } from '@/core/tools'
import { store } from '@/store'
import { deviceMobile } from '@/store/globalState'
import type { LocalPrinter } from '@/store/merchant'
import { isAppShell, postToAppShell } from '../appShell'
import { PrintFailure } from './failure'
import type { CloudPrintEntry, PrintJob } from './index'
import { kindOf, printerKinds, sceneOf, type PrinterKind, type PrintScene } from './kinds'
import { printLabels } from './labels'
import { findPrinter, findService, hasHardware, printersOf, serviceForPrinting } from './printService'
import { printReceipt } from './receipts'

export { openCashBox } from './cashBox'
export { printerKinds, printScenes, type PrinterKind, type PrintScene } from './kinds'
export { findPrinter, forgetService, loadLocalPrinters, type ServicePrinter } from './printService'
export { renderTicketTemplate } from './ticket'

type PrintTarget = LocalPrinter | CloudPrintEntry

/** Which of the shop's printers print. */
export const printerTypes = { all: 0, receipts: 1, labels: 2 }

/** Prints an order. Fails with the reason in words. */
export async function printOrderTicket({
  order: given,
  printerType = printerTypes.all,
  handle = true,
  channel = [],
  plan = 0,
  goodsList,
  printed,
}: PrintJob): Promise<void> {
  const { merchant } = store.state
  // A copy, because the chosen lines replace `goods` below and the caller's order must stay whole.
  // An empty `goodsList` means all lines.
  const order = deepClone(given)
  if (goodsList?.length) order.goods = deepClone(goodsList)

  if (isAppShell() && !channel.some(isCloud)) {
    await postToAppShell({
      type: 'ticketPrint',
      order,
      printer_type: printerType,
      handle,
      plan,
      goods_list: goodsList && deepClone(goodsList),
    }).catch((error: Error) => {
      throw new PrintFailure(error.message)
    })
  } else {
    // Named targets are used even if switched off. Without them a single cloud entry joins the
    // enabled printers, but only for a print by hand.
    const targets = channel.length
      ? channel
      : [
          ...merchant.printerList.filter(({ status }) => status),
          ...(handle && (merchant.automaticCloud || deviceMobile.value)
            ? [{ type: 'cloud', id: 0, goods_list: goodsList } as const]
            : []),
        ]
    if (!targets.length)
      throw new PrintFailure(handle ? '您正在进行手动打印，请在右上角选择打印机进行打印' : '没有启用的打印机')
    await printToPrinters(order, printerType, targets, plan, { handle, printed })
  }
}

const isCloud = (target: PrintTarget): target is CloudPrintEntry => target.type !== 'local'

/**
 * Uses one target after the other and settles with the first outcome; the others print on. What fails after that is told
 * here, because nobody waits for it any more.
 */
function printToPrinters(
  order: Order,
  printerType: number,
  targets: PrintTarget[],
  plan = 0,
  job: Pick<PrintJob, 'handle' | 'printed'> = {},
): Promise<true> {
  return new Promise((resolve, reject) => {
    async function printAll() {
      // Stays false while printers pass the order over. If the first passes, the second prints and
      // the third fails, the promise resolves at the second and the third's failure becomes a
      // warning.
      let settled = false
      for (const target of targets) {
        try {
          if (
            !(await (isCloud(target)
              ? printInCloud(order, printerType, target, plan)
              : printLocally(order, printerType, target, job)))
          )
            continue
          resolve(true)
        } catch (reason) {
          // A refused request was told by the HTTP client.
          if (settled && !(reason instanceof RequestError))
            notifyWarning(`${isCloud(target) ? '云打印机' : target.title}：${(reason as Error).message}`)
          reject(reason as Error)
        }
        settled = true
      }
      // Reached after every run, but a promise settles only once, so this counts only if all
      // targets passed the order over.
      reject(new PrintFailure('没有可打印此订单的打印机'))
    }
    void printAll()
  })
}

async function printInCloud(
  order: Order,
  printerType: number,
  { ids, goods_list }: CloudPrintEntry,
  plan: number,
): Promise<boolean> {
  await printOrder({
    order_id: order.id,
    merchant_id: order.merchant_id,
    goods_list: goods_list?.length ? goods_list.map(({ id }) => id) : undefined,
    printer_ids: ids,
    printer_type: printerType,
    plan,
  })
  return true
}

/** How long (ms) a ticket waits for its template, if the last one is at hand. */
const templateWait = 3000

/** It may have been changed since the last ticket, also on another computer. */
async function latestTemplate(kind: PrinterKind, scene: PrintScene | '') {
  // Read before the refresh, as the fallback. Without one, the ticket waits for the answer however
  // long it takes, and a refusal fails the print.
  const last = store.state.merchant.printerTmpl[kind]?.[scene]
  const latest = store.dispatch('merchant/getPrinterTmpl', { printerType: kind, dataType: scene, refresh: true })
  if (!last) return latest
  // A refusal or an empty answer falls back to the last template, too.
  return (await Promise.race([latest.catch(() => ''), sleep(templateWait)])) || last
}

const noService = '未安装驱动，无法进行驱动打印'
const printerTrouble = '打印错误 请确认打印机状态'

/** Looks for a printer that has failed, without a question to anybody. */
export async function reachPrinter(printer: LocalPrinter): Promise<void> {
  const service = await findService(true)
  if (!service) throw new PrintFailure(noService)
  let isThere = false
  try {
    // A printer without hardware to look for counts as there. An error during the search counts as
    // not there.
    isThere = !hasHardware(printer) || !!findPrinter(printersOf(service), printer)
  } catch (error) {
    console.warn('[打印]', error)
  }
  if (!isThere) throw new PrintFailure(printerTrouble)
}

/** Answers false when the printer has nothing to do with the order. */
async function printLocally(
  order: Order,
  printerType: number,
  printer: LocalPrinter,
  { handle = true, printed }: Pick<PrintJob, 'handle' | 'printed'>,
): Promise<boolean> {
  const service = await (handle ? serviceForPrinting() : findService())
  // Checked before the occasion, so a missing service is a failure even for a printer that would
  // pass the order over.
  if (!service) throw new PrintFailure(noService)
  const scene = sceneOf(order.types)
  if (printer.action_type?.length && !printer.action_type.includes(scene)) return false
  const kind = kindOf(printer)
  // `receipts` leaves out label printers and `labels` all others; `all` equals neither, so it
  // leaves out none.
  if (printerType === (kind === 'label' ? printerTypes.receipts : printerTypes.labels)) return false

  const { merchantId } = store.state.merchant
  try {
    const template = await latestTemplate(kind, scene)
    // Another shop may have been opened during the wait for the template, and this order must not
    // print on that shop's ticket.
    if (merchantId !== store.state.merchant.merchantId) throw new Error('The template is that of another shop')
    const task = `${printerKinds[kind].title} - ${order.type_number || order.merchant_number}`
    if (kind === 'label') {
      // Nothing to label, so the printer passes the order over and the print isn't counted.
      if (!printLabels(service, printer, order, template, task)) return false
    } else await printReceipt(service, printer, kind, order, template, task)
  } catch (error) {
    // The cause goes to the console only; the user reads one general text.
    console.error('[打印]', error)
    throw new PrintFailure(printerTrouble)
  }
  printed?.(printer)
  // Not waited for, and a failure is dropped: the ticket is already printed, so the count must not
  // turn it into an error.
  addOrderPrintNum({ id: order.id, remark: 'PC驱动打印' }).catch(() => {})
  return true
}
