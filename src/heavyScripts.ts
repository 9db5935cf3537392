import { loadAMap } from '@/components/map/amap'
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
export function loadHeavyScripts() {
  if (store.state.app.source === 'MERCHANT') return
  whenIdle(async () => (await import('@/components/editor/tinymce')).loadEditor())
  whenIdle(loadAMap)
}
