/*
 * Checks which key a printer ends up with, since the tickets it owes are kept under that key. Both
 * tests put a printer list straight into the shared store, change it through the settings
 * functions and read the list back from the store right after.
 */
import { expect, it } from 'vitest'
import { store } from '@/store'
import type { LocalPrinter } from '@/store/merchant'
import { keyOf } from '../printing/ticketPrinters'
import { ticketHooks } from '../printing'
import { addPrinter, changePrinter, keepKeys, removePrinter } from './localPrinters'

it('printers from before there were keys go on owing their tickets, each its own', () => {
  const printer = { id: 0, title: '后厨', type: 'local', printer: 'ticket', status: true }
  const { merchant } = store.state
  Object.assign(merchant, { printerList: [printer, { ...printer }, { ...printer, title: '前台' }] })
  const before = merchant.printerList.map(keyOf)
  keepKeys()
  const after = merchant.printerList.map(({ key }) => key)
  // The middle printer is a copy of the first, so it is left out here: its key need only differ
  // from the other two.
  expect([after[0], after[2]]).toEqual([before[0], before[2]])
  expect(new Set(after).size).toBe(3)
})

it('a printer that is set up anew goes on with the tickets that it owed', () => {
  const { merchant } = store.state
  const printer = { id: 0, title: '后厨', type: 'local', printer: 'ticket', status: true }
  Object.assign(merchant, { printerList: [printer, { ...printer, title: '前台' }] })
  keepKeys()
  const [kitchen, counter] = merchant.printerList as [LocalPrinter, LocalPrinter]
  // The counter's key comes first although that printer is still listed, so the search has to pass
  // over it and give 后厨 the kitchen's. For 吧台 both are taken, and it stays with its own new key.
  ticketHooks.owingPrinters = () => [counter.key!, kitchen.key!]
  removePrinter(kitchen)
  for (const title of ['后厨', '吧台']) {
    addPrinter()
    changePrinter(merchant.printerList.at(-1)!, { id: 0, title })
  }
  const keys = merchant.printerList.map(({ key }) => key)
  expect(keys.slice(0, 2)).toEqual([counter.key, kitchen.key])
  expect(new Set(keys).size).toBe(3)
})
