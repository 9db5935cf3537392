import { notifyLasting } from '@/core/notice'
import { router } from './router'

/** The console was built anew since this window was opened: what the window hasn't loaded yet is gone. */
let isOutdated = false

async function isReplaced() {
  const entry = document.querySelector('script[type="module"][src]')!.getAttribute('src')!
  const page = await fetch(location.pathname, { cache: 'no-store' })
  return page.ok && !(await page.text()).includes(entry)
}

/** Without a word, whatever needs the missing piece would just stay empty. */
export function tellUpdates() {
  addEventListener('vite:preloadError', async () => {
    // A connection that is down ends here, too.
    if (isOutdated || !(await isReplaced().catch(() => false))) return
    if (!isOutdated) notifyLasting('控制台已更新，请按 F5 刷新')
    isOutdated = true
  })
}

/** Shows the screen at an address anew; after an update, the whole page. */
export function refreshScreen(address: string) {
  if (!isOutdated) return void router.replace(`/redirect${address}`)
  location.replace(`#${address}`)
  location.reload()
}
