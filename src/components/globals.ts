import type { App, Directive } from 'vue'
import { numberFormatter, privacy, timeAgo, toThousandFilter, uppercaseFirst } from '@/core/filters'
import { optionsComputed } from '@/core/options'
import { urlParsing } from '@/core/pageLink'
import { environment } from '@/core/environment'
import { isStorageKey, storedFileUrl, type Watermark } from '@/core/storedFile'
import { formatTime, parseTime } from '@/core/time'
import { store } from '@/store'
import { checkMod, checkModApp, checkPermission, checkSource, elMod, elModApp, elPermission, elSource } from '@/store/access'
import { vWaves } from './waves'

let loadingStorage: Promise<unknown> | undefined

/** The address of a stored file, as a picture of this size unless told otherwise. Empty until the system configuration is there; the screen then draws again. */
export function fullUrl(key: string | null | undefined, isImage = true, width = 800, height = 800, quality = 100, watermarks: readonly Watermark[] = []): string {
  if (!key) return ''
  if (!isStorageKey(key)) return key
  const { storage } = store.state.config.sysConfig
  if (!storage) {
    loadingStorage ??= store.dispatch('config/getSysConfig').catch(() => {}).finally(() => { loadingStorage = undefined })
    return ''
  }
  return storedFileUrl(key, storage, isImage ? { width, height, quality } : undefined, watermarks, environment.ossDomain)
}

/** In every template by these names; code imports them. */
const templateFunctions = {
  fullUrl, optionsComputed, urlParsing,
  parseTime, formatTime, timeAgo, numberFormatter, toThousandFilter, uppercaseFirst, privacy,
  elPermission, elMod, elModApp, elSource,
}

/**
 * Removes an element that the user may not see, once, when it is drawn. A comment keeps its place: Vue finds the
 * neighbours of an element by it.
 */
const only = (test: (wanted: string[]) => boolean): Directive<HTMLElement, string[]> => ({
  mounted(element, { value }) {
    if (!test(value)) element.replaceWith(document.createComment(''))
  },
})

export function installGlobals(app: App) {
  Object.assign(app.config.globalProperties, templateFunctions)
  app.directive('permission', only(checkPermission))
  app.directive('source', only(checkSource))
  app.directive('mod', only(checkMod))
  app.directive('app', only(checkModApp))
  app.directive('waves', vWaves)
}

type TemplateFunctions = typeof templateFunctions
declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- only an interface can be merged
  interface ComponentCustomProperties extends TemplateFunctions {}
  interface GlobalDirectives {
    vPermission: Directive<HTMLElement, string[]>
    vSource: Directive<HTMLElement, string[]>
    vMod: Directive<HTMLElement, string[]>
    vApp: Directive<HTMLElement, string[]>
    vWaves: typeof vWaves
  }
}
