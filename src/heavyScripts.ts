import { environment } from '@/core/environment'
import { store } from '@/store'

const longestWait = 3000
const waitWithoutIdle = 1000

/** Its failure is no matter: who needs the script loads it again, and tells of it. */
function whenIdle(load: () => Promise<unknown>) {
  const run = () => void load().catch(() => {})
  if ('requestIdleCallback' in window) requestIdleCallback(run, { timeout: longestWait })
  else setTimeout(run, waitWithoutIdle)
}

/** Fetches the rich-text editor and the map before somebody opens a screen with them. Shops seldom do; their screens load them on their own. */
export async function loadHeavyScripts() {
  const isShop = store.state.app.source === 'MERCHANT'
  if (!isShop) {
    document.head.append(Object.assign(document.createElement('link'), { rel: 'prefetch', as: 'script', href: environment.editorScript }))
    whenIdle(async () => (await import('@/components/editor/tinymce')).loadEditor())
  }
  // The map's keys are those of the start; a configuration that arrives later counts from the next one.
  const { amap_key: key, amap_code: code } = store.state.config.sysConfig.sys ?? {}
  const { setMapKeys, loadAMap } = await import('@/components/map/amap')
  setMapKeys({ key, code })
  if (!isShop) whenIdle(loadAMap)
}
