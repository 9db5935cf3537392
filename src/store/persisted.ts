import { toRaw } from 'vue'
import type { Store } from 'vuex'
import { persistedKey } from '@/core/persistedKey'
import type { RootState } from './state'

type Fields = Record<string, unknown>
type Saved = Record<string, Fields>

/** What survives a restart, by module. */
const savedFields: { [M in keyof RootState]?: (keyof RootState[M])[] } = {
  admin: ['token'],
  app: ['sidebar', 'size', 'mod', 'modList', 'appList', 'source'],
  config: ['sysConfig', 'domainInfo', 'notice', 'scanPickup', 'scanMealOut', 'storeSpeedPay', 'storeDisplayTypes'],
  settings: ['theme', 'themeDef', 'panelWidths', 'showScreenCompanion'],
  merchant: [
    'lodopStatus',
    'lodopBaseURL',
    'cashBoxDriverPort',
    'merchantId',
    'automaticCloud',
    'automaticOrder',
    'printerList',
    'crawlerAiFine',
    'crawlerPlatform',
    'crawlerZip',
    'payOrderClearTable',
    'orderType',
    'autoOrderGoodsStatus',
    'queueMode',
    'activityPresets',
    'pendingOrder',
    'scalePortInfo',
    'displayPortInfo',
    'cashBoxPortInfo',
  ],
  agent: ['areaId', 'areaInfo'],
  dispatch: [
    'showMap',
    'autoSetFitView',
    'showDeliverer',
    'showOrderPanel',
    'showOrderReceive',
    'showOrderLine',
    'showOfflineDeliverer',
    'showPathPlanning',
    'showHeatmapDeliverer',
    'couldRefuse',
    'viewMode',
    'defaultAddress',
  ],
  im: ['AIConversationId', 'AIModel', 'AIReasoningEffort', 'aiModelList', 'aiModelListLoadedAt'],
}

/** Fields of `merchant` that are saved under `shops[merchantId]`, because windows may show different shops. */
const shopFields = ['merchantInfo', 'merchantStoreConfig', 'printerTmpl', 'awaitOrderList']
/** Fields of `merchant` that every window takes over at once: the one that prints may not be the one that changed them. */
const sharedSwitches = ['automaticOrder', 'automaticCloud', 'printerList']
/** An operator visits hundreds of shops, whose ticket templates would fill the storage. */
const cachedShopLimit = 10

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const asRecord = (value: unknown): Fields => (isRecord(value) ? value : {})

/** The text of a saved entry as a record; empty when it is missing or broken. */
export function parseSaved(text: string | null): Saved {
  try {
    return asRecord(JSON.parse(text ?? '')) as Saved
  } catch {
    return {}
  }
}

/** Reads the saved entry; empty also when the storage is inaccessible. */
export function readSaved(): Saved {
  try {
    return parseSaved(localStorage.getItem(persistedKey))
  } catch {
    return {}
  }
}

/** The token that the windows share: another one may have signed in anew. */
export const savedToken = () => String(readSaved().admin?.token ?? '')

/** Merges saved values into defaults: records field by field, lists whole. A value of the wrong type is ignored. */
export function mergeSaved(defaults: Fields, saved: Fields): Fields {
  const merged = { ...defaults }
  for (const [key, value] of Object.entries(saved)) {
    const fallback = defaults[key]
    if (isRecord(fallback) && isRecord(value)) merged[key] = mergeSaved(fallback, value)
    else if (fits(fallback, value)) merged[key] = value
  }
  return merged
}
/** Strings and numbers count as one kind: amounts and positions come as either. An empty default accepts any value. */
const kindOf = (value: unknown) =>
  Array.isArray(value) ? 'list' : typeof value === 'string' ? 'number' : value === null ? 'nothing' : typeof value
const fits = (fallback: unknown, value: unknown) =>
  [undefined, null, ''].includes(fallback as undefined) || kindOf(fallback) === kindOf(value)

const visitedShops = new Set<number>()

/**
 * The saved held orders of a shop, on this window's first visit to it: after a reload the window may start with another
 * window's shop and only then come to its own. On later visits the list is empty, since leaving a shop clears it.
 */
export function restoreHeldOrders(shopId: number): unknown[] {
  if (visitedShops.has(shopId)) return []
  visitedShops.add(shopId)
  const { awaitOrderList } = asRecord(readSaved().shops?.[shopId])
  return Array.isArray(awaitOrderList) ? awaitOrderList : []
}

/** Drops the cached data of the shops that were saved longest ago. Held orders are never dropped. */
function pruneShops(shops: Fields): Fields {
  const newestFirst = Object.entries(shops)
    .map(([id, shop]) => [id, asRecord(shop)] as const)
    .sort(([, a], [, b]) => Number(b.savedAt ?? 0) - Number(a.savedAt ?? 0))
  return Object.fromEntries(
    newestFirst.flatMap(([id, shop], place) => {
      if (place < cachedShopLimit) return [[id, shop]]
      const { awaitOrderList } = shop
      return Array.isArray(awaitOrderList) && awaitOrderList.length ? [[id, { awaitOrderList }]] : []
    }),
  )
}

function restore(store: Store<RootState>) {
  const { shops, ...saved } = readSaved()
  if (isRecord(saved.settings)) delete saved.settings.screenCompanionOptions
  const merchant = asRecord(saved.merchant)
  const shopId = Number(merchant.merchantId) || 0
  const shop = asRecord(shops?.[shopId])
  for (const name of shopFields) {
    if (name in shop) merchant[name] = shop[name]
    else delete merchant[name]
  }
  visitedShops.add(shopId)
  store.replaceState(mergeSaved(store.state as unknown as Fields, saved) as unknown as RootState)
}

interface TrackedField {
  module: string
  name: string
  /** The JSON text last read or queued for writing. Text, because a value may be edited in place and then dispatched. */
  text?: string
}
interface Change {
  field: TrackedField
  value: unknown
  shopId: number
}

const isShopField = ({ module, name }: TrackedField) => module === 'merchant' && shopFields.includes(name)

function writeChanges(changes: Iterable<Change>) {
  const entry = readSaved()
  for (const { field, value, shopId } of changes) {
    if (isShopField(field)) {
      const shop = { ...asRecord(entry.shops?.[shopId]), [field.name]: value, savedAt: Date.now() }
      entry.shops = pruneShops({ ...asRecord(entry.shops), [shopId]: shop })
    } else entry[field.module] = { ...entry[field.module], [field.name]: value }
  }
  localStorage.setItem(persistedKey, JSON.stringify(entry))
}

/** Restores the saved part of the state and keeps it saved. Windows share the entry: each writes only its own changes. */
export function persistedState(store: Store<RootState>, { readOnly = false } = {}) {
  restore(store)
  if (readOnly) return

  const fields: TrackedField[] = [
    ...Object.entries(savedFields).flatMap(([module, names]) => names.map((name) => ({ module, name }))),
    ...shopFields.map((name) => ({ module: 'merchant', name })),
  ]
  const valueOf = ({ module, name }: TrackedField) => toRaw((store.state as unknown as Saved)[module]![name])
  const markSaved = (field: TrackedField) => (field.text = JSON.stringify(valueOf(field)))
  fields.forEach(markSaved)

  let shopId = store.state.merchant.merchantId
  const mutatedModules = new Set<string>()
  const unsaved = new Map<string, Change>()
  let timer: ReturnType<typeof setTimeout> | undefined

  function queue(field: TrackedField) {
    const key = isShopField(field) ? `${shopId}.${field.name}` : `${field.module}.${field.name}`
    if (shopId || !isShopField(field)) unsaved.set(key, { field, value: valueOf(field), shopId })
    markSaved(field)
  }

  function collectChanges() {
    for (const field of fields) {
      if (mutatedModules.has(field.module) && field.text !== JSON.stringify(valueOf(field))) queue(field)
    }
    mutatedModules.clear()
  }

  function save() {
    clearTimeout(timer)
    timer = undefined
    collectChanges()
    if (!unsaved.size) return
    try {
      writeChanges(unsaved.values())
      unsaved.clear()
    } catch (error) {
      // Storage is full or forbidden: keep working, and try again after the next mutation.
      console.warn('saved state', error)
    }
  }

  function followSwitches() {
    save()
    const saved = asRecord(readSaved().merchant)
    for (const field of fields.filter(({ module, name }) => module === 'merchant' && sharedSwitches.includes(name))) {
      const value = saved[field.name]
      const isOwnNewer = unsaved.has(`merchant.${field.name}`)
      if (isOwnNewer || !fits(valueOf(field), value) || JSON.stringify(value) === field.text) continue
      store.commit('merchant/SET_PRINTER_SETTING', { key: field.name, value })
      markSaved(field)
    }
  }

  /** Two cashiers of one shop each write the whole list, so each must know what the other has held. */
  function followHeldOrders({ oldValue, newValue }: StorageEvent) {
    const [before, now] = [oldValue, newValue].map((text) => asRecord(parseSaved(text).shops?.[shopId]).awaitOrderList)
    if (!Array.isArray(now) || JSON.stringify(now) === JSON.stringify(before)) return
    store.commit('merchant/SET_AWAIT_ORDER_LIST', asRecord(readSaved().shops?.[shopId]).awaitOrderList ?? now)
    fields.filter(({ name }) => name === 'awaitOrderList').forEach(markSaved)
  }

  store.subscribe(({ type }) => {
    mutatedModules.add(type.split('/')[0]!)
    if (type === 'merchant/SET_MERCHANT_ID') {
      // What was changed until now belongs to the previous shop.
      collectChanges()
      shopId = store.state.merchant.merchantId
    } else if (type === 'merchant/RESET_SHOP_DATA') fields.filter(isShopField).forEach(markSaved)
    // Written even if it was empty here: another window may have saved a conversation of the previous account.
    else if (type === 'im/CLEAR_CHATS') fields.filter(({ name }) => name === 'AIConversationId').forEach(queue)
    timer ??= setTimeout(save)
  })
  window.addEventListener('storage', (event) => {
    if (event.key !== persistedKey) return
    followSwitches()
    followHeldOrders(event)
  })
  // Signing out reloads the page at once, and the emptied token must not come back.
  window.addEventListener('pagehide', save)
}
