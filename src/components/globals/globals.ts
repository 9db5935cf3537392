import { reactive, type App, type Directive } from 'vue'
import { scrollIntoViewById } from '@/core/browser'
import { lowPerformanceDevice } from '@/core/device'
import { numberFormatter, privacy, timeAgo, toThousandFilter, uppercaseFirst } from '@/core/filters'
import { optionsComputed } from '@/core/options'
import { urlParsing } from '@/core/pageLink'
import { environment } from '@/core/environment'
import type { PermissionCode } from '@/core/permissionCodes'
import type { Source } from '@/core/routeTypes'
import { isStorageKey, storedFileUrl, type Watermark } from '@/core/storedFile'
import { formatTime, parseTime } from '@/core/time'
import { store } from '@/store'
import {
  checkMod,
  checkModApp,
  checkPermission,
  checkSource,
  elMod,
  elModApp,
  elPermission,
  elSource,
} from '@/store/access'
import { deviceMobile, sysConfig } from '@/store/globalState'
import { initSounds, playSound, stopSound } from '@/store/sounds'
import { vWaves } from './waves'

/** `fullUrl` runs for every picture in every row, so its request for the configuration is throttled (ms). */
const storageRetryDelay = 30_000
let isStorageRequested = false
function loadStorageConfig() {
  if (isStorageRequested) return
  isStorageRequested = true
  store
    .dispatch('config/getSysConfig')
    .catch(() => {})
    .finally(() =>
      setTimeout(() => {
        isStorageRequested = false
      }, storageRetryDelay),
    )
}

/** The URL of a stored file, resized if it is a picture. Empty until the system configuration has loaded. */
export function fullUrl(
  key: string | null | undefined,
  isImage = true,
  width = 800,
  height = 800,
  quality = 100,
  watermarks: readonly Watermark[] = [],
): string {
  if (!key) return ''
  if (!isStorageKey(key)) return key
  const { storage } = sysConfig.value
  if (!storage) {
    loadStorageConfig()
    return ''
  }
  return storedFileUrl(
    key,
    storage,
    isImage ? { width, height, quality } : undefined,
    watermarks,
    environment.ossDomain,
  )
}

/** Opens the side panel on the help document of this source, if there is one. */
export function screenCompanionHandle(documents: Partial<Record<Source, string>>): void {
  const router = documents[store.state.app.source]
  if (router) void store.dispatch('settings/changeSetting', { key: 'screenCompanionOptions', value: { router } })
}

export const initAudio = () => initSounds(sysConfig.value)
export { playSound as startAudio, stopSound as stopAudio }

/** Available in every template; scripts import them. */
const templateFunctions = {
  fullUrl,
  optionsComputed,
  urlParsing,
  scrollIntoViewById,
  screenCompanionHandle,
  initAudio,
  startAudio: playSound,
  stopAudio: stopSound,
  parseTime,
  formatTime,
  timeAgo,
  numberFormatter,
  toThousandFilter,
  uppercaseFirst,
  privacy,
  elPermission,
  elMod,
  elModApp,
  elSource,
}
const templateState = reactive({ deviceMobile, sysConfig, lowPerformanceDevice })

const placeholders = new WeakMap<HTMLElement, Comment>()
const neighbours = ['parentNode', 'nextSibling'] as const

/**
 * Leaves a comment node as placeholder. Vue patches through `parentNode` and `nextSibling`, so these are redirected to
 * it.
 */
function detach(element: HTMLElement) {
  const place = placeholders.get(element) ?? document.createComment('')
  placeholders.set(element, place)
  element.replaceWith(place)
  for (const neighbour of neighbours)
    Object.defineProperty(element, neighbour, { get: () => place[neighbour], configurable: true })
}
function reattach(element: HTMLElement) {
  for (const neighbour of neighbours) Reflect.deleteProperty(element, neighbour)
  placeholders.get(element)?.replaceWith(element)
}

/** Removes the element if the test fails on mount. It is put back briefly while Vue updates or unmounts it. */
const accessDirective = <Code extends string>(test: (wanted: Code[]) => boolean): Directive<HTMLElement, Code[]> => ({
  mounted(element, { value }) {
    if (!test(value)) detach(element)
  },
  beforeUpdate: reattach,
  updated(element) {
    if (placeholders.has(element)) detach(element)
  },
  beforeUnmount: reattach,
})

export function installGlobals(app: App) {
  Object.assign(app.config.globalProperties, templateFunctions)
  for (const name of Object.keys(templateState))
    Object.defineProperty(app.config.globalProperties, name, { get: () => Reflect.get(templateState, name) })
  app.directive('permission', accessDirective(checkPermission))
  app.directive('source', accessDirective(checkSource))
  app.directive('mod', accessDirective(checkMod))
  app.directive('app', accessDirective(checkModApp))
  app.directive('waves', vWaves)
}

type TemplateGlobals = typeof templateFunctions & Readonly<typeof templateState>
declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- only an interface can be merged
  interface ComponentCustomProperties extends TemplateGlobals {}
  interface GlobalDirectives {
    vPermission: Directive<HTMLElement, PermissionCode[]>
    vSource: Directive<HTMLElement, string[]>
    vMod: Directive<HTMLElement, string[]>
    vApp: Directive<HTMLElement, string[]>
    vWaves: typeof vWaves
  }
}
