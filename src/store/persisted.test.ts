// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { persistedKey } from '@/core/persistedKey'
import type { AwaitOrder } from './merchant'

// Requests never settle, so no answer changes the state in the middle of a test.
vi.mock('@/core/request', () => ({ request: () => new Promise(() => {}) }))

/**
 * The stores of these tests share one `window` object. The spy still registers their listeners and
 * records them for removal after each test; otherwise stores of earlier tests would go on reacting
 * to storage events.
 */
const listen = vi.spyOn(window, 'addEventListener')
beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})
afterEach(() => {
  for (const [event, listener] of listen.mock.calls) window.removeEventListener(event, listener)
})

/** A new or reloaded window: a store of its own over the shared storage. */
async function openWindow(shop?: number) {
  // Lets the previous window's saves land before the new one reads the storage. After
  // `resetModules` both imports load afresh, so this store has no state in common with those
  // opened before.
  await written()
  vi.resetModules()
  const { store } = await import('./index')
  const { persistedState } = await import('./persisted')
  persistedState(store as never)
  if (shop !== undefined && shop !== store.state.merchant.merchantId)
    await store.dispatch('merchant/setMerchantId', shop)
  return store
}
/**
 * Saving may lag behind a dispatch; whatever is read after this wait relies on the save having run
 * within 5 ms.
 */
const written = () => new Promise((resolve) => setTimeout(resolve, 5))
const saved = () => JSON.parse(localStorage.getItem(persistedKey)!) as Record<string, Record<string, unknown>>
/**
 * The id doubles as the creation time, so a higher id is a newer order: `held(2)` belongs before
 * `held(1)` in a list.
 */
const held = (id: number) => [{ await_id: id, created_at: id }] as AwaitOrder[]
const templates = (text: string) => ({ key: 'printerTmpl' as const, value: { ticket: { order: text } } })

it('two windows on two shops each get their own data back after a reload', async () => {
  const first = await openWindow(1)
  const second = await openWindow(2)
  await second.dispatch('merchant/setAwaitOrderList', held(2))
  await second.dispatch('merchant/setPrinterSetting', templates('two'))
  await written()
  // The first window saves last, without having been told of the second's changes. Its save must
  // leave the data of shop 2 intact, and its `merchantStoreConfig` must not turn up there.
  await first.dispatch('merchant/setAwaitOrderList', held(1))
  await first.dispatch('merchant/setPrinterSetting', templates('one'))
  await first.dispatch('merchant/setPrinterSetting', { key: 'merchantStoreConfig', value: { id: 1 } as never })

  const { merchant } = (await openWindow(2)).state
  expect(merchant).toMatchObject({ awaitOrderList: held(2), printerTmpl: { ticket: { order: 'two' } } })
  expect(merchant.merchantStoreConfig).toEqual({})
  expect((await openWindow(1)).state.merchant.awaitOrderList).toEqual(held(1))
})

it('held orders stay with their shop, and are there at every return', async () => {
  const store = await openWindow(1)
  for (const id of [1, 2]) {
    // The first pass holds [1]; the second puts 2 before what came back, which gives [2, 1].
    await store.dispatch('merchant/setAwaitOrderList', [...held(id), ...store.state.merchant.awaitOrderList])
    await store.dispatch('merchant/setMerchantId', 0)
    expect(store.state.merchant.awaitOrderList).toEqual([])
    await store.dispatch('merchant/setMerchantId', 1)
  }
  expect(store.state.merchant.awaitOrderList).toEqual([...held(2), ...held(1)])
})

it('held orders outlast a visit to another shop also where nothing can be stored', async () => {
  const store = await openWindow(1)
  vi.spyOn(console, 'warn').mockReturnValue()
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  // While `setItem` fails, this order exists in memory alone and has to survive the switch to shop
  // 2 and back there.
  await store.dispatch('merchant/setAwaitOrderList', held(1))
  for (const shop of [2, 1]) await store.dispatch('merchant/setMerchantId', shop)
  expect(store.state.merchant.awaitOrderList).toEqual(held(1))
  full.mockRestore()
  // Once storing works again, the next change must also store order 1, whose own save had failed.
  await store.dispatch('merchant/setAwaitOrderList', [...held(2), ...held(1)])
  expect((await openWindow(1)).state.merchant.awaitOrderList).toEqual([...held(2), ...held(1)])
})

it('what two cashiers of a shop hold, take back and change at the same moment stays so', async () => {
  // The event names a single held order by its shop and `await_id`, not a whole list. Both stores
  // listen on the same `window`, so one event reaches both.
  const key = (id: number) => `${persistedKey}-Held-1-${id}`
  const tell = (id: number) => window.dispatchEvent(new StorageEvent('storage', { key: key(id) }))
  const first = await openWindow(1)
  const second = await openWindow(1)
  const idsIn = ({ state }: typeof first) => state.merchant.awaitOrderList.map(({ await_id }) => await_id)
  void first.dispatch('merchant/setAwaitOrderList', held(1))
  void second.dispatch('merchant/setAwaitOrderList', held(2))
  tell(1)
  expect([first, second].map(idsIn)).toEqual([
    [2, 1],
    [2, 1],
  ])
  void first.dispatch('merchant/setAwaitOrderList', held(2))
  // The second window's list still contains order 1, which the first has just taken back. Only
  // order 3 is new in it, so both must end with [3, 2] and not bring 1 back.
  void second.dispatch('merchant/setAwaitOrderList', [...held(3), ...held(2), ...held(1)])
  tell(3)
  expect([first, second].map(idsIn)).toEqual([
    [3, 2],
    [3, 2],
  ])
  // What one has ordered, the other changes before it hears of that.
  void first.dispatch('merchant/setAwaitOrderList', held(3))
  const changed = held(2).map((order) => ({ ...order, order_id: 5 }))
  // Removal wins over the change: order 2 with its new `order_id` must not reappear in either
  // window.
  void second.dispatch('merchant/setAwaitOrderList', [...held(3), ...changed])
  tell(2)
  expect([first, second].map(idsIn)).toEqual([[3], [3]])
})

it('orders that were held before the update are taken over, whatever shop they lie in', async () => {
  // Here the held orders lie inside the shop entries, and 14 shops are more than the ten whose
  // entries are kept. The orders must therefore move out before an entry is dropped, even those of
  // shop 1, which has the lowest `savedAt`.
  const shops = Object.fromEntries(
    Array.from({ length: 14 }, (_, index) => [index + 1, { awaitOrderList: held(index + 1), savedAt: index }]),
  )
  localStorage.setItem(persistedKey, JSON.stringify({ shops }))
  const store = await openWindow(1)
  expect(store.state.merchant.awaitOrderList).toEqual(held(1))
  await store.dispatch('merchant/setAwaitOrderList', [])
  expect(JSON.stringify(saved())).not.toContain('await_id')
  for (let shop = 2; shop <= 14; shop++) {
    await store.dispatch('merchant/setMerchantId', shop)
    expect(store.state.merchant.awaitOrderList).toEqual(held(shop))
  }
  expect((await openWindow(1)).state.merchant.awaitOrderList).toEqual([])
})

it('each window keeps its account, shop and area, and a new one begins with the latest sign-in', async () => {
  // There is one `sessionStorage` for the whole test, so its content is swapped to play several
  // windows: clearing it makes a new window, putting a snapshot back makes a reload.
  // `localStorage` stays shared throughout.
  const own = () => sessionStorage.getItem(persistedKey)!
  /** Goes back to a window by its own storage, and reloads it. */
  const reload = (storage: string) => {
    sessionStorage.setItem(persistedKey, storage)
    return openWindow()
  }
  const identity = ({ state }: Awaited<ReturnType<typeof openWindow>>) =>
    [state.admin.token, state.app.source, state.merchant.merchantId, state.agent.areaId].join()

  const operator = await openWindow()
  await operator.dispatch('admin/login', 'operator')
  await operator.dispatch('merchant/setMerchantId', 5)
  await written()
  const operatorStorage = own()

  sessionStorage.clear()
  const agent = await openWindow()
  expect(identity(agent)).toBe('operator,SYS,5,0')
  void agent.dispatch('app/changeSource', 'AGENT')
  void agent.dispatch('admin/login', 'agent')
  void agent.dispatch('agent/setAreaId', 2)
  await written()
  const agentStorage = own()
  // This later change must not count as a sign-in: the last window below still begins as the
  // agent. The operator's snapshot was taken before it and so still gives shop 5.
  await operator.dispatch('merchant/setMerchantId', 6)

  expect(identity(await reload(operatorStorage))).toBe('operator,SYS,5,0')
  expect(identity(await reload(agentStorage))).toBe('agent,AGENT,0,2')
  sessionStorage.clear()
  expect(identity(await openWindow())).toBe('agent,AGENT,0,2')
})

it('a window whose sign-in has ended goes on with a new one of its account, never with somebody else', async () => {
  async function signIn(id: number, token: string, area: number) {
    const store = await openWindow()
    await store.dispatch('admin/login', token)
    store.state.admin.id = id
    await store.dispatch('agent/setAreaId', area)
    await written()
    return store
  }
  const first = await signIn(5, 'old', 1)
  await first.dispatch('admin/resetToken')
  await written()
  const ended = sessionStorage.getItem(persistedKey)!

  // The ended window belongs to account 5 with area 1. A sign-in by account 6 must not lend it a
  // token, while one by account 5 hands it 'renewed'. Both times it keeps area 1, although the
  // newer sign-in has area 2.
  for (const [id, token, goesOnAs] of [
    [6, 'of somebody else', ''],
    [5, 'renewed', 'renewed'],
  ] as const) {
    sessionStorage.clear()
    await signIn(id, token, 2)
    sessionStorage.setItem(persistedKey, ended)
    const { admin, agent } = (await openWindow()).state
    expect([admin.token, agent.areaId]).toEqual([goesOnAs, 1])
  }
})

it('a token that one window exchanges serves all windows of that account, and no others', async () => {
  const windows: Awaited<ReturnType<typeof openWindow>>[] = []
  for (const [id, token] of [
    [6, 'of somebody else'],
    [5, 'old'],
    [5, 'old'],
  ] as const) {
    sessionStorage.clear()
    const store = await openWindow()
    await store.dispatch('admin/login', token)
    store.state.admin.id = id
    await written()
    windows.push(store)
  }
  void windows[2]!.dispatch('admin/changeRoles', { roles: [], token: 'exchanged' })
  await written()
  // The event reaches all three windows, but only the two with id 5 may take the new token.
  window.dispatchEvent(new StorageEvent('storage', { key: persistedKey }))
  expect(windows.map(({ state }) => state.admin.token)).toEqual(['of somebody else', 'exchanged', 'exchanged'])
})

it('saves a change made just before leaving under its own shop, and keeps held orders however many shops follow', async () => {
  const store = await openWindow(1)
  void store.dispatch('merchant/setAwaitOrderList', held(1))
  for (let shop = 2; shop <= 14; shop++) {
    // On the first pass the shop changes with no wait after the order was held, so that order must
    // still be filed under shop 1.
    void store.dispatch('merchant/setMerchantId', shop)
    void store.dispatch('merchant/setPrinterSetting', templates('text'))
    await written()
  }
  // Of the 14 shops the ten saved last keep an entry. Shop 1 has lost its own, yet its held order
  // is found below. `Object.keys` lists integer keys in ascending order, whatever order they were
  // saved in.
  expect(Object.keys(saved().shops!).join()).toBe('5,6,7,8,9,10,11,12,13,14')
  expect((await openWindow(1)).state.merchant.awaitOrderList).toEqual(held(1))
})

it('saves what was edited in place and then dispatched', async () => {
  const store = await openWindow()
  const { crawlerZip } = store.state.merchant
  // The dispatched object is the very one in the state, so comparing old and new by reference
  // would find no change.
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
  await other.dispatch('merchant/setPrinterSetting', { key: 'lodopBaseURL', value: '10.0.0.5' })
  await written()
  // The window on duty got shop 1 from the seeded storage. It takes over the printing settings,
  // yet stays at shop 1 although the other window moved to shop 2.
  window.dispatchEvent(new StorageEvent('storage', { key: persistedKey }))
  expect(onDuty.state.merchant).toMatchObject({
    merchantId: 1,
    automaticOrder: false,
    printerList,
    lodopBaseURL: '10.0.0.5',
  })
})

it("keeps both windows' presets", async () => {
  // Both windows open with no presets. The event after the first save shows the second window one
  // preset, to which it adds its own; without that it would save a list of one.
  const windows = [await openWindow(), await openWindow()]
  for (const store of windows) {
    const { combo } = store.state.merchant.activityPresets
    const presets = [...combo, { presetsTitle: `预设${combo.length}` }]
    await store.dispatch('merchant/setActivityPresets', { objectName: 'combo', presets })
    await written()
    window.dispatchEvent(new StorageEvent('storage', { key: persistedKey }))
  }
  expect((await openWindow()).state.merchant.activityPresets.combo).toHaveLength(2)
})

it('signing in drops an AI conversation that another window saved', async () => {
  const login = await openWindow()
  await (await openWindow()).dispatch('im/setAIConversationId', 'previous')
  await written()
  // This window was opened before the conversation was saved and doesn't hold it itself, so
  // signing in has to clear what is stored as well.
  await login.dispatch('admin/login', 'next')
  expect((await openWindow()).state.im.AIConversationId).toBe('')
})
