import { loadAMap } from '@/components/map/amap'
import { whenIdle } from '@/core/whenIdle'
import { store } from '@/store'

/** Its failure is no matter: who needs the script loads it again, and tells of it. */
const loadWhenIdle = (load: () => Promise<unknown>) => whenIdle(() => void load().catch(() => {}))

/** Fetches the rich-text editor and the map before somebody opens a screen with them. Shops seldom do; their screens load them on their own. */
export function loadHeavyScripts() {
  if (store.state.app.source === 'MERCHANT') return
  loadWhenIdle(async () => (await import('@/components/editor/tinymce')).loadEditor())
  loadWhenIdle(loadAMap)
}
