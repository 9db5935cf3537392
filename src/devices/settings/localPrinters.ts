import { deepClone, randomId } from '@/core/tools'
import { store } from '@/store'
import type { LocalPrinter } from '@/store/merchant'
import { ticketHooks } from '../printing'
import { beginInOwnShop } from '../printing/automation'
import { hasHardware } from '../printing/printService'
import { keyOf } from '../printing/ticketPrinters'

/** It has no place in the print service's list until hardware is chosen. */
const newPrinter = () =>
  ({
    key: randomId(16),
    title: '',
    type: 'local',
    printer: 'ticket',
    times: 1,
    status: true,
    action_type: [],
  }) as Partial<LocalPrinter> as LocalPrinter

/** Each change is kept at once, with the whole list: printing reads it there. */
function change(alter: (printers: LocalPrinter[]) => void) {
  const printers = deepClone(store.state.merchant.printerList)
  alter(printers)
  for (const printer of printers) {
    printer.action_type ??= []
    // The tickets that it owes are kept under this key.
    const key = keyOf(printer)
    printer.key ??= printers.some((other) => other.key === key) ? randomId(16) : key
  }
  void store.dispatch('merchant/setPrinterSetting', { key: 'printerList', value: printers })
}

export function addPrinter() {
  change((printers) => {
    printers.push(newPrinter())
  })
  beginInOwnShop()
}
/** Printers that were set up before they had keys get them. */
export const keepKeys = () => {
  if (store.state.merchant.printerList.some(({ key }) => !key)) change(() => {})
}
/** By its key: another window may have removed the one before it. */
export const removePrinter = ({ key }: LocalPrinter) =>
  change((printers) => {
    const place = printers.findIndex((printer) => printer.key === key)
    if (place >= 0) printers.splice(place, 1)
  })
export const changePrinter = ({ key }: LocalPrinter, fields: Partial<LocalPrinter>) =>
  change((printers) => {
    const changed = printers.find((printer) => printer.key === key)
    if (!changed) return
    // A printer that is set up anew prints the tickets that it owed before.
    if (!hasHardware(changed) && hasHardware({ ...changed, ...fields }))
      changed.key = ticketHooks.owingPrinters().find((owing) => !printers.some((one) => keyOf(one) === owing)) ?? key
    Object.assign(changed, fields)
  })
