import { expect, it } from 'vitest'
import { store } from '@/store'
import { keyOf } from '../printing/ticketPrinters'
import { keepKeys } from './localPrinters'

it('printers from before there were keys go on owing their tickets, each its own', () => {
  const printer = { id: 0, title: '后厨', type: 'local', printer: 'ticket', status: true }
  const { merchant } = store.state
  Object.assign(merchant, { printerList: [printer, { ...printer }, { ...printer, title: '前台' }] })
  const before = merchant.printerList.map(keyOf)
  keepKeys()
  const after = merchant.printerList.map(({ key }) => key)
  expect([after[0], after[2]]).toEqual([before[0], before[2]])
  expect(new Set(after).size).toBe(3)
})
