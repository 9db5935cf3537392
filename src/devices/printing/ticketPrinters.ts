import type { Order } from '@/api/OrderApi'
import { store } from '@/store'
import type { LocalPrinter } from '@/store/merchant'
import { isAppShell } from '../appShell'
import { isAutomatic } from './automation'
import { kindOf, sceneOf } from './kinds'

/** Printers that were set up long ago have no key yet. */
export const keyOf = ({ key, id, title, printer, action_type = [] }: LocalPrinter) =>
  key ?? [id, title, printer, ...action_type].join()

/** The Android application has a printer of its own, and prints in place of all others. */
const appPrinter = { key: 'app', id: '', title: '本机', type: 'local' }
const enabledPrinters = () => store.state.merchant.printerList.filter(({ status }) => status)
function printersHere(): LocalPrinter[] {
  if (!isAutomatic()) return []
  return isAppShell() ? [appPrinter] : enabledPrinters()
}

const prints = (printer: LocalPrinter, { types, goods }: Order) =>
  (!printer.action_type?.length || printer.action_type.includes(sceneOf(types))) &&
  (kindOf(printer) !== 'label' || !!goods?.some(({ goods_count }) => goods_count > 0))

/** If they were for its shop. */
export const wouldPrint = (order: Order) => enabledPrinters().some((printer) => prints(printer, order))

/** The printers that print by themselves what comes, by their keys. */
export const ticketPrinters = {
  find: (key: string) => printersHere().find((printer) => keyOf(printer) === key),
  isOn: (key: string) => !!ticketPrinters.find(key),
  of: (order: Order) =>
    printersHere()
      .filter((printer) => prints(printer, order))
      .map(keyOf),
  async reach(key: string) {
    const printer = ticketPrinters.find(key)!
    if (!isAppShell()) await (await import('./PrintEngine')).reachPrinter(printer)
  },
  async print(order: Order, key: string) {
    const channel = [ticketPrinters.find(key)!]
    await (await import('./PrintEngine')).printOrderTicket({ order, handle: false, channel })
  },
}
