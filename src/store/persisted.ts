import { toRaw } from 'vue'
import type { Store } from 'vuex'
import { persistedKey } from '@/core/persistedKey'
import type { RootState } from './state'

type Fields = Record<string, unknown>
type Saved = Record<string, Fields>

/** What survives a restart, by module. */
export const savedFields: { [M in keyof RootState]?: (keyof RootState[M])[] } = {
  admin: ['token'],
  app: ['sidebar', 'size', 'mod', 'modList', 'appList', 'source'],
  config: ['sysConfig', 'domainInfo', 'notice', 'scanPickup', 'scanMealOut', 'storeSpeedPay', 'storeDisplayTypes'],
  settings: ['theme', 'themeDef', 'panelWidths', 'showScreenCompanion'],
  merchant: [
    'lodopStatus',
    'lodopBaseURL',
    'cashBoxDriverPort',
    'merchantId',
    'merchantInfo',
    'merchantStoreConfig',
    'automaticCloud',
    'automaticOrder',
    'printerTmpl',
    'printerList',
    'crawlerAiFine',
    'crawlerPlatform',
    'crawlerZip',
    'payOrderClearTable',
    'orderType',
    'autoOrderGoodsStatus',
    'queueMode',
    'awaitOrderList',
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

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Reads the entry as it stands; a missing, broken or forbidden one is an empty one. */
export function readSaved(): Saved {
  try {
    const saved: unknown = JSON.parse(localStorage.getItem(persistedKey) ?? '')
    return isRecord(saved) ? (saved as Saved) : {}
  } catch {
    return {}
  }
}

/** The token that the windows share: another one may have signed in anew. */
export const savedToken = () => String(readSaved().admin?.token ?? '')

/** Lays saved values over defaults: records field by field, lists whole. A value of another kind than its default would break the console, so the default stays. */
export function mergeSaved(defaults: Fields, saved: Fields): Fields {
  const merged = { ...defaults }
  for (const [key, value] of Object.entries(saved)) {
    const usual = defaults[key]
    if (isRecord(usual) && isRecord(value)) merged[key] = mergeSaved(usual, value)
    else if (fits(usual, value)) merged[key] = value
  }
  return merged
}
/** Amounts and positions are numbers or their texts; what is empty takes anything. */
const kindOf = (value: unknown) =>
  Array.isArray(value) ? 'list' : typeof value === 'string' ? 'number' : value === null ? 'nothing' : typeof value
const fits = (usual: unknown, value: unknown) =>
  [undefined, null, ''].includes(usual as undefined) || kindOf(usual) === kindOf(value)

/**
 * Brings the saved part of the state back and keeps it saved. Mutations replace the fields they change, so a field has
 * changed when it is another value than before. Windows share the entry: each writes only what it changed itself.
 */
export function persistedState(store: Store<RootState>, { readOnly = false } = {}) {
  const saved = readSaved()
  if (saved.settings) delete saved.settings.screenCompanionOptions
  store.replaceState(mergeSaved(store.state as unknown as Fields, saved) as unknown as RootState)
  if (readOnly) return

  const fields = Object.entries(savedFields).flatMap(([module, names]) =>
    (names as string[]).map((name) => ({ module, name })),
  )
  const current = ({ module, name }: (typeof fields)[number]) => toRaw((store.state as unknown as Saved)[module]![name])
  const known = new Map(fields.map((field) => [field, current(field)]))
  const unsaved = new Set<(typeof fields)[number]>()
  let planned: ReturnType<typeof setTimeout> | undefined

  function write() {
    clearTimeout(planned)
    planned = undefined
    const changed = fields.filter((field) => known.get(field) !== current(field))
    if (!changed.length) return
    for (const field of changed) {
      known.set(field, current(field))
      unsaved.add(field)
    }
    const entry = readSaved()
    for (const field of unsaved) entry[field.module] = { ...entry[field.module], [field.name]: current(field) }
    try {
      localStorage.setItem(persistedKey, JSON.stringify(entry))
      unsaved.clear()
    } catch (error) {
      // Full or forbidden storage: the console works on, and the next change tries again with what is missing.
      console.warn('saved state', error)
    }
  }

  store.subscribe(() => {
    planned ??= setTimeout(write)
  })
  // Signing out reloads the page at once, and the emptied token must not come back.
  window.addEventListener('pagehide', write)
}
