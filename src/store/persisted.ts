import { toRaw } from 'vue'
import type { Store } from 'vuex'
import { idInQuery } from '@/core/idInQuery'
import { persistedKey } from '@/core/persistedKey'
import { isSource } from '@/core/routeTypes'
import { keepInWindow, readJson } from '@/core/storedJson'
import { heldOrdersOf, isHeldAt, takeOverHeldOrders } from './heldOrders'
import { isCustomerDisplay } from './ownWindow'
import type { RootState } from './state'

type Fields = Record<string, unknown>
type Saved = Record<string, Fields>
type FieldNames = { [M in keyof RootState]?: (keyof RootState[M])[] }

/**
 * Who is signed in and where this window works. Each window keeps its own; the shared entry has those of the latest
 * sign-in, with which a new window begins. Always written and read together: a mixture would be nobody's.
 */
const windowFields: FieldNames = {
  admin: ['token', 'id'],
  app: ['source', 'mod', 'modList', 'appList'],
  merchant: ['merchantId'],
  agent: ['areaId', 'areaInfo'],
  im: ['AIConversationId', 'AIConversationPlace'],
}

/** What belongs to the computer and survives a restart, by module. */
const savedFields: FieldNames = {
  app: ['sidebar', 'size'],
  config: ['sysConfig', 'domainInfo', 'notice', 'scanPickup', 'scanMealOut', 'storeSpeedPay', 'storeDisplayTypes'],
  settings: ['theme', 'themeDef', 'panelWidths', 'showScreenCompanion'],
  merchant: [
    'lodopStatus',
    'lodopBaseURL',
    'cashBoxDriverPort',
    'automaticCloud',
    'automaticOrder',
    'automaticShops',
    'manualShops',
    'printerList',
    'crawlerAiFine',
    'crawlerPlatform',
    'crawlerZip',
    'payOrderClearTable',
    'orderType',
    'autoOrderGoodsStatus',
    'queueMode',
    'activityPresets',
    'scalePortInfo',
    'displayPortInfo',
    'cashBoxPortInfo',
  ],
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
  im: ['AIModel', 'AIReasoningEffort', 'aiModelList', 'aiModelListLoadedAt'],
}

/** Fields of `merchant` that are saved under `shops[merchantId]`, because windows may show different shops. */
const shopFields = ['merchantInfo', 'merchantStoreConfig', 'printerTmpl', 'pendingOrder']
/**
 * Fields of `merchant` that every window takes over at once: orders may be printed by another window than the one in which
 * the printers were set up, and keeping a preset writes all presets.
 */
const sharedSwitches = [
  'automaticOrder',
  'automaticShops',
  'manualShops',
  'automaticCloud',
  'printerList',
  'lodopBaseURL',
  'activityPresets',
]
/** An operator visits hundreds of shops, whose ticket templates would fill the storage. */
const cachedShopLimit = 10

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const asRecord = (value: unknown): Fields => (isRecord(value) ? value : {})

/** The text of a saved entry as a record; empty when it is missing or broken. */
export const parseSaved = (text: string | null) => readJson<Saved>(() => text, {})

/** Reads the saved entry; empty also when the storage is inaccessible. */
export const readSaved = () => readJson<Saved>(() => localStorage.getItem(persistedKey), {})

/** A window whose sign-in has ended goes on with a new one of its account; a customer's display with the next shift's. */
const goesOnWith = (entry: Saved, { admin, app }: Saved) =>
  entry.app?.source === app?.source && (isCustomerDisplay || (!!admin?.id && entry.admin?.id === admin.id))

/** Whether another window has signed in anew for this one too. */
export function isRenewedElsewhere({ admin, app }: RootState): boolean {
  const entry = readSaved()
  const own = { admin: { id: admin.id }, app: { source: app.source } }
  return !!entry.admin?.token && entry.admin.token !== admin.token && goesOnWith(entry, own)
}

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

/** Drops the cached data of the shops that were saved longest ago, but no held orders that are still to be taken over. */
function pruneShops(shops: Fields): Fields {
  const newestFirst = Object.entries(shops)
    .map(([id, shop]) => [id, asRecord(shop)] as const)
    .sort(([, a], [, b]) => Number(b.savedAt ?? 0) - Number(a.savedAt ?? 0))
  return Object.fromEntries(
    newestFirst.filter(([, shop], place) => place < cachedShopLimit || 'awaitOrderList' in shop),
  )
}

/** Earlier versions kept a shop's held orders in a list here. Tells whether there was one. */
function takeHeldOrdersOut(entry: Saved): boolean {
  const lists = Object.entries(asRecord(entry.shops)).flatMap(([id, shop]) => {
    const { awaitOrderList, ...rest } = asRecord(shop)
    return Array.isArray(awaitOrderList) && takeOverHeldOrders(Number(id), awaitOrderList) ? [[id, rest] as const] : []
  })
  if (lists.length) entry.shops = { ...entry.shops, ...Object.fromEntries(lists) }
  return lists.length > 0
}

/** The window's own part of the saved state, if somebody has signed in here. */
function readWindow(entry: Saved): Saved | undefined {
  const own = readJson<Saved>(() => sessionStorage.getItem(persistedKey), {})
  if (!own.admin) return undefined
  return own.admin.token || !goesOnWith(entry, own) ? own : { ...own, admin: asRecord(entry.admin) }
}
/** Where nobody has signed in yet, a reloaded window begins with the latest sign-in. */
const writeWindow = (own: Saved) => keepInWindow(persistedKey, own.admin?.token || own.admin?.id ? own : undefined)

/** `saved` with the fields of a window exchanged for those of `own`. */
function withWindow(saved: Saved, own: Saved): Saved {
  const result = { ...saved }
  for (const [module, names] of Object.entries(windowFields)) {
    const others = Object.entries(asRecord(saved[module])).filter(([name]) => !(names as string[]).includes(name))
    result[module] = { ...Object.fromEntries(others), ...asRecord(own[module]) }
  }
  return result
}

/** A link says itself which shop or area it leads to. Modules and apps are read for that one. */
function followAddress(saved: Saved) {
  const [path = '', query] = location.hash.slice(1).split('?')
  const given = (key: string) => idInQuery(new URLSearchParams(query).get(key))
  // Elsewhere both may be mere filters.
  const isInShop = path.startsWith('/business')
  const merchantId = (isInShop && given('mid')) || saved.merchant?.merchantId
  const areaId = ((isInShop || saved.app?.source === 'AGENT') && given('area')) || saved.agent?.areaId
  if (merchantId === saved.merchant?.merchantId && areaId === saved.agent?.areaId) return
  saved.merchant = { ...saved.merchant, merchantId }
  saved.agent = { areaId }
  saved.app = { ...saved.app, modList: [], appList: [] }
}

function takeOverOldHeldOrders() {
  const entry = readSaved()
  if (!takeHeldOrdersOut(entry)) return
  try {
    localStorage.setItem(persistedKey, JSON.stringify(entry))
  } catch (error) {
    console.warn('saved state', error)
  }
}

function restore(store: Store<RootState>) {
  const entry = readSaved()
  const own = readWindow(entry)
  const { shops, ...saved } = own ? withWindow(entry, own) : entry
  followAddress(saved)
  if (isRecord(saved.settings)) delete saved.settings.screenCompanionOptions
  if (isRecord(saved.app) && !isSource(saved.app.source)) delete saved.app.source
  const merchant = asRecord(saved.merchant)
  const shop = asRecord(shops?.[Number(merchant.merchantId) || 0])
  for (const name of shopFields) {
    if (name in shop) merchant[name] = shop[name]
    else delete merchant[name]
  }
  merchant.awaitOrderList = heldOrdersOf(Number(merchant.merchantId) || 0)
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

/** This window's changes of the shared entry. They stay here while the storage is full or forbidden. */
const unsaved = new Map<string, Change>()

const isShopField = ({ module, name }: TrackedField) => module === 'merchant' && shopFields.includes(name)

function layChanges(entry: Saved, changes: Iterable<Change>) {
  for (const { field, value, shopId } of changes) {
    if (isShopField(field)) {
      const shop = { ...asRecord(entry.shops?.[shopId]), [field.name]: value, savedAt: Date.now() }
      entry.shops = pruneShops({ ...asRecord(entry.shops), [shopId]: shop })
    } else entry[field.module] = { ...entry[field.module], [field.name]: value }
  }
}

/**
 * Restores the saved part of the state and keeps it saved. Windows share the entry: each writes only its own changes, and
 * with `readOnly` none.
 */
export function persistedState(store: Store<RootState>, { readOnly = false } = {}) {
  if (!readOnly) takeOverOldHeldOrders()
  restore(store)

  const state = store.state as unknown as Saved
  const sharedFields = [
    ...Object.entries(savedFields).flatMap(([module, names]) => names.map((name) => ({ module, name }))),
    ...shopFields.map((name) => ({ module: 'merchant', name })),
  ]
  const fields: TrackedField[] = readOnly ? [] : sharedFields
  const valueOf = ({ module, name }: TrackedField) => toRaw(state[module]![name])
  const markSaved = (field: TrackedField) => (field.text = JSON.stringify(valueOf(field)))
  fields.forEach(markSaved)

  const ownPart = (): Saved =>
    Object.fromEntries(
      Object.entries(windowFields).map(([module, names]) => [
        module,
        Object.fromEntries(names.map((name) => [name, valueOf({ module, name })])),
      ]),
    )
  let ownText = JSON.stringify(ownPart())
  let isOwnUnsaved = false
  let signedInAs = store.state.admin.token
  writeWindow(ownPart())

  let shopId = store.state.merchant.merchantId
  const mutatedModules = new Set<string>()
  const keyOf = (field: TrackedField) => `${isShopField(field) ? shopId : field.module}.${field.name}`
  let timer: ReturnType<typeof setTimeout> | undefined

  function queue(field: TrackedField) {
    if (shopId || !isShopField(field)) unsaved.set(keyOf(field), { field, value: valueOf(field), shopId })
    markSaved(field)
  }

  function collectChanges() {
    for (const field of fields) {
      if (mutatedModules.has(field.module) && field.text !== JSON.stringify(valueOf(field))) queue(field)
    }
    if (Object.keys(windowFields).some((module) => mutatedModules.has(module))) {
      const text = JSON.stringify(ownPart())
      isOwnUnsaved ||= text !== ownText
      ownText = text
    }
    mutatedModules.clear()
  }

  /** A sign-in counts for new windows too. Later changes do only while nobody has signed in elsewhere. */
  function layOwnPart(entry: Saved): Saved {
    const { token } = store.state.admin
    const isNewSignIn = !!token && token !== signedInAs
    return isNewSignIn || (entry.admin?.token || '') === signedInAs ? withWindow(entry, ownPart()) : entry
  }

  function save() {
    clearTimeout(timer)
    timer = undefined
    collectChanges()
    if (isOwnUnsaved) writeWindow(ownPart())
    if (readOnly || (!unsaved.size && !isOwnUnsaved)) return
    try {
      const before = readSaved()
      // A window that is still open may go on with an earlier version.
      const hadHeldOrders = takeHeldOrdersOut(before)
      const entry = isOwnUnsaved ? layOwnPart(before) : before
      layChanges(entry, unsaved.values())
      if (unsaved.size || hadHeldOrders || entry !== before) localStorage.setItem(persistedKey, JSON.stringify(entry))
      unsaved.clear()
      isOwnUnsaved = false
      signedInAs = store.state.admin.token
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
      const isOwnNewer = unsaved.has(keyOf(field))
      if (isOwnNewer || !fits(valueOf(field), value) || JSON.stringify(value) === field.text) continue
      store.commit('merchant/SET_PRINTER_SETTING', { key: field.name, value })
      markSaved(field)
    }
  }

  /** The back end may exchange an account's token, or end the old one when somebody signs in anew. */
  function followSignIn() {
    if (store.state.admin.token && isRenewedElsewhere(store.state))
      store.commit('admin/SET_TOKEN', readSaved().admin!.token)
  }

  store.subscribe(({ type }) => {
    mutatedModules.add(type.split('/')[0]!)
    if (type === 'merchant/SET_MERCHANT_ID') {
      // What was changed until now belongs to the previous shop, and is read again at the next visit.
      save()
      shopId = store.state.merchant.merchantId
    } else if (type === 'merchant/RESET_SHOP_DATA') fields.filter(isShopField).forEach(markSaved)
    timer ??= setTimeout(save)
  })
  // Signing out reloads the page at once, and the emptied token must not come back.
  window.addEventListener('pagehide', save)
  if (readOnly) return

  window.addEventListener('storage', (event) => {
    // Two cashiers of one shop each see what the other holds.
    if (isHeldAt(shopId, event.key)) store.commit('merchant/SET_AWAIT_ORDER_LIST', heldOrdersOf(shopId))
    if (event.key !== persistedKey) return
    followSwitches()
    followSignIn()
  })
  /** A link that opens a new window goes on there in this account, shop and area, whatever other windows have chosen. */
  function handOver({ type, button, ctrlKey, metaKey, shiftKey, target }: MouseEvent) {
    const link = target instanceof Element && target.closest('a')
    const opensWindow = type === 'contextmenu' || button === 1 || ctrlKey || metaKey || shiftKey
    if (!link || !(opensWindow || link.target) || !store.state.admin.token) return
    save()
    try {
      localStorage.setItem(persistedKey, JSON.stringify(withWindow(readSaved(), ownPart())))
    } catch (error) {
      console.warn('saved state', error)
    }
  }
  // A click may come from the keyboard.
  for (const event of ['mousedown', 'contextmenu', 'click'] as const) window.addEventListener(event, handOver, true)
}
