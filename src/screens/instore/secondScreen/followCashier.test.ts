// @vitest-environment happy-dom
import { createApp } from 'vue'
import { expect, it } from 'vitest'
import { persistedKey } from '@/core/persistedKey'
import { store } from '@/store'
import { followCashier } from './followCashier'

it('the customer sees what the cashier in front shows, though an order behind it changes', () => {
  const { merchant } = store.state
  merchant.merchantId = 1
  const screen = createApp({ setup: followCashier, render: () => null })
  screen.mount(document.createElement('div'))
  // Browsers send storage events to other windows only, so the test dispatches its own. The old
  // value holds no shops, so each save counts as a change and reaches the check of shownAt.
  const save = (pendingOrder: object) =>
    window.dispatchEvent(
      new StorageEvent('storage', {
        key: persistedKey,
        newValue: JSON.stringify({ shops: { 1: { pendingOrder } } }),
        oldValue: '{}',
      }),
    )
  save({ payPrice: 8, shownAt: 2000 })
  // 1000 is less than the 2000 already taken, so this one is dropped and 8 stays.
  save({ payPrice: 5, shownAt: 1000 })
  expect(merchant.pendingOrder.payPrice).toBe(8)
  // It may be behind other work: the customer still pays.
  save({ payPrice: 0, shownAt: 2000 })
  // An equal shownAt is not behind, which lets an update without a new stamp through.
  expect(merchant.pendingOrder.payPrice).toBe(0)
  save({ payPrice: 5, shownAt: 3000 })
  expect(merchant.pendingOrder.payPrice).toBe(5)
  screen.unmount()
})
