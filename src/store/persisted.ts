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
    'lodopStatus', 'lodopBaseURL', 'cashBoxDriverPort', 'merchantId', 'merchantInfo', 'merchantStoreConfig', 'automaticCloud', 'automaticOrder', 'printerTmpl', 'printerList',
    'crawlerAiFine', 'crawlerPlatform', 'crawlerZip', 'payOrderClearTable', 'orderType', 'autoOrderGoodsStatus', 'queueMode', 'awaitOrderList', 'activityPresets',
    'pendingOrder', 'scalePortInfo', 'displayPortInfo', 'cashBoxPortInfo',
  ],
  agent: ['areaId', 'areaInfo'],
  dispatch: [
    'showMap', 'autoSetFitView', 'showDeliverer', 'showOrderPanel', 'showOrderReceive', 'showOrderLine', 'showOfflineDeliverer', 'showPathPlanning', 'showHeatmapDeliverer',
    'couldRefuse', 'viewMode', 'defaultAddress',
  ],
  im: ['AIConversationId', 'AIModel', 'AIReasoningEffort', 'aiModelList', 'aiModelListLoadedAt'],
}

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Reads the entry as it stands; a missing, broken or forbidden one is an empty one. */
export function readSaved(): Saved {
  try {
    const saved: unknown = JSON.parse(localStorage.getItem(persistedKey) ?? '')
    return isRecord(saved) ? (saved as Saved) : {}
  } catch {
    return {}
  }
}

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
const fits = (usual: unknown, value: unknown) =>
  usual === undefined || usual === null || usual === '' || (Array.isArray(usual) === Array.isArray(value) && isRecord(usual) === isRecord(value) && typeof usual === typeof value)

/**
 * Brings the saved part of the state back and keeps it saved. Mutations replace the fields they change, so a field has
 * changed when it is another value than before. Windows share the entry: each writes only what it changed itself.
 */
export function persistedState(store: Store<RootState>, { readOnly = false } = {}) {
  const saved = readSaved()
  if (saved.settings) delete saved.settings.screenCompanionOptions
  store.replaceState(mergeSaved(store.state as unknown as Fields, saved) as unknown as RootState)
  if (readOnly) return

  const fields = Object.entries(savedFields).flatMap(([module, names]) => (names as string[]).map((name) => ({ module, name })))
  const current = ({ module, name }: (typeof fields)[number]) => toRaw((store.state as unknown as Saved)[module]![name])
  const known = new Map(fields.map((field) => [field, current(field)]))
  let planned: ReturnType<typeof setTimeout> | undefined

  function write() {
    clearTimeout(planned)
    planned = undefined
    const changed = fields.filter((field) => known.get(field) !== current(field))
    if (!changed.length) return
    const entry = readSaved()
    for (const field of changed) {
      known.set(field, current(field))
      entry[field.module] = { ...entry[field.module], [field.name]: current(field) }
    }
    try {
      localStorage.setItem(persistedKey, JSON.stringify(entry))
    } catch (error) {
      // Full or forbidden storage: the console works on, only nothing survives a restart.
      console.warn('saved state', error)
    }
  }

  store.subscribe(() => {
    planned ??= setTimeout(write)
  })
  // Signing out reloads the page at once, and the emptied token must not come back.
  window.addEventListener('pagehide', write)
}
