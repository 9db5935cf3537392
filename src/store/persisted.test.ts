import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { persistedKey } from '@/core/persistedKey'
import type { AwaitOrder } from './merchant'

vi.mock('@/core/request', () => ({ request: () => new Promise(() => {}) }))

const listen = vi.spyOn(window, 'addEventListener')
beforeEach(() => localStorage.clear())
afterEach(() => {
  for (const [event, listener] of listen.mock.calls) window.removeEventListener(event, listener)
})

/** A new or reloaded window: a store of its own over the shared storage. */
async function openWindow(shop?: number) {
  await written()
  vi.resetModules()
  const { store } = await import('./index')
  const { persistedState } = await import('./persisted')
  persistedState(store as never)
  if (shop !== undefined && shop !== store.state.merchant.merchantId)
    await store.dispatch('merchant/setMerchantId', shop)
  return store
}
const written = () => new Promise((resolve) => setTimeout(resolve, 5))
const saved = () => JSON.parse(localStorage.getItem(persistedKey)!) as Record<string, Record<string, unknown>>
const held = (id: number) => [{ await_id: id }] as AwaitOrder[]
const templates = (text: string) => ({ key: 'printerTmpl' as const, value: { ticket: { order: text } } })

it('two windows on two shops each get their own data back after a reload', async () => {
  const first = await openWindow(1)
  const second = await openWindow(2)
  await second.dispatch('merchant/setAwaitOrderList', held(2))
  await second.dispatch('merchant/setPrinterSetting', templates('two'))
  await written()
  await first.dispatch('merchant/setAwaitOrderList', held(1))
  await first.dispatch('merchant/setPrinterSetting', templates('one'))
  await first.dispatch('merchant/setPrinterSetting', { key: 'merchantStoreConfig', value: { id: 1 } as never })

  const { merchant } = (await openWindow(2)).state
  expect(merchant).toMatchObject({ awaitOrderList: held(2), printerTmpl: { ticket: { order: 'two' } } })
  expect(merchant.merchantStoreConfig).toEqual({})
  expect((await openWindow(1)).state.merchant.awaitOrderList).toEqual(held(1))
})

it('leaving a shop empties the held orders in that window only', async () => {
  await (await openWindow(1)).dispatch('merchant/setAwaitOrderList', held(1))
  const dashboard = await openWindow(0)
  expect(dashboard.state.merchant.awaitOrderList).toEqual([])
  await dashboard.dispatch('merchant/setMerchantId', 1)
  expect(dashboard.state.merchant.awaitOrderList).toEqual([])
  expect((await openWindow(1)).state.merchant.awaitOrderList).toEqual(held(1))
})

it('saves a change made just before leaving under its own shop, and keeps held orders however many shops follow', async () => {
  const store = await openWindow(1)
  void store.dispatch('merchant/setAwaitOrderList', held(1))
  for (let shop = 2; shop <= 14; shop++) {
    void store.dispatch('merchant/setMerchantId', shop)
    void store.dispatch('merchant/setPrinterSetting', templates('text'))
    await written()
  }
  expect(Object.keys(saved().shops!).join()).toBe('1,5,6,7,8,9,10,11,12,13,14')
  expect(saved().shops![1]).toEqual({ awaitOrderList: held(1) })
})

it('saves what was edited in place and then dispatched', async () => {
  const store = await openWindow()
  const { crawlerZip } = store.state.merchant
  crawlerZip.q = 60
  await store.dispatch('merchant/setCrawlerZip', crawlerZip)
  expect((await openWindow()).state.merchant.crawlerZip.q).toBe(60)
})

it('follows the printing switches of another window, but not its shop', async () => {
  const printer = { id: 0, title: '前台', type: 'local', status: true }
  const merchant = { merchantId: 1, automaticOrder: true, printerList: [printer] }
  localStorage.setItem(persistedKey, JSON.stringify({ merchant }))
  const onDuty = await openWindow()
  const other = await openWindow(2)
  const printerList = [{ ...printer, status: false }]
  await other.dispatch('merchant/setPrinterSetting', { key: 'automaticOrder', value: false })
  await other.dispatch('merchant/setPrinterSetting', { key: 'printerList', value: printerList })
  await written()
  window.dispatchEvent(new StorageEvent('storage', { key: persistedKey }))
  expect(onDuty.state.merchant).toMatchObject({ merchantId: 1, automaticOrder: false, printerList })
})

it('signing in drops an AI conversation that another window saved', async () => {
  const login = await openWindow()
  await (await openWindow()).dispatch('im/setAIConversationId', 'previous')
  await written()
  await login.dispatch('admin/login', 'next')
  expect((await openWindow()).state.im.AIConversationId).toBe('')
})
