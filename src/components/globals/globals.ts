import { reactive, type App, type Directive } from 'vue'
import { scrollIntoViewById } from '@/core/browser'
import { lowPerformanceDevice } from '@/core/device'
import { numberFormatter, privacy, timeAgo, toThousandFilter, uppercaseFirst } from '@/core/filters'
import { optionsComputed } from '@/core/options'
import { urlParsing } from '@/core/pageLink'
import { environment } from '@/core/environment'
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

/** Every picture of every row asks for the configuration: one question, and the next one only after a while. */
const storageRetry = 30_000
let storageAsked = false
function askForStorage() {
  if (storageAsked) return
  storageAsked = true
  store
    .dispatch('config/getSysConfig')
    .catch(() => {})
    .finally(() =>
      setTimeout(() => {
        storageAsked = false
      }, storageRetry),
    )
}

/** The address of a stored file, as a picture of this size unless told otherwise. Empty until the system configuration is there; the screen then draws again. */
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
    askForStorage()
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

/** In every template by these names; code imports them. */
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

const places = new WeakMap<HTMLElement, Comment>()
const neighbours = ['parentNode', 'nextSibling'] as const

/** A comment keeps the place: Vue finds an element's parent and neighbours by the element itself. */
function takeOut(element: HTMLElement) {
  const place = places.get(element) ?? document.createComment('')
  places.set(element, place)
  element.replaceWith(place)
  for (const neighbour of neighbours)
    Object.defineProperty(element, neighbour, { get: () => place[neighbour], configurable: true })
}
function putBack(element: HTMLElement) {
  for (const neighbour of neighbours) Reflect.deleteProperty(element, neighbour)
  places.get(element)?.replaceWith(element)
}

/** Takes out an element that the user may not see, decided once, when it is drawn. While Vue moves or removes elements, it is back for a moment. */
const only = (test: (wanted: string[]) => boolean): Directive<HTMLElement, string[]> => ({
  mounted(element, { value }) {
    if (!test(value)) takeOut(element)
  },
  beforeUpdate: putBack,
  updated(element) {
    if (places.has(element)) takeOut(element)
  },
  beforeUnmount: putBack,
})

export function installGlobals(app: App) {
  Object.assign(app.config.globalProperties, templateFunctions)
  for (const name of Object.keys(templateState))
    Object.defineProperty(app.config.globalProperties, name, { get: () => Reflect.get(templateState, name) })
  app.directive('permission', only(checkPermission))
  app.directive('source', only(checkSource))
  app.directive('mod', only(checkMod))
  app.directive('app', only(checkModApp))
  app.directive('waves', vWaves)
}

type TemplateGlobals = typeof templateFunctions & Readonly<typeof templateState>
declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- only an interface can be merged
  interface ComponentCustomProperties extends TemplateGlobals {}
  interface GlobalDirectives {
    vPermission: Directive<HTMLElement, string[]>
    vSource: Directive<HTMLElement, string[]>
    vMod: Directive<HTMLElement, string[]>
    vApp: Directive<HTMLElement, string[]>
    vWaves: typeof vWaves
  }
}
