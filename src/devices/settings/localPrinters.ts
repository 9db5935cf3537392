import { deepClone } from '@/core/tools'
import { store } from '@/store'
import type { LocalPrinter } from '@/store/merchant'

/** It has no place in the print service's list until hardware is chosen. */
const newPrinter = () =>
  ({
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
  for (const printer of printers) printer.action_type ??= []
  void store.dispatch('merchant/setPrinterSetting', { key: 'printerList', value: printers })
}

export const addPrinter = () =>
  change((printers) => {
    printers.push(newPrinter())
  })
export const removePrinter = (place: number) =>
  change((printers) => {
    printers.splice(place, 1)
  })
export const changePrinter = (place: number, fields: Partial<LocalPrinter>) =>
  change((printers) => {
    Object.assign(printers[place]!, fields)
  })
