import type { Router } from 'vue-router'

/** Fetches the screen that somebody is about to open: it is there by the time of the click. */
export function fetchScreen(router: Router, path: string) {
  for (const { components } of router.resolve(path).matched) {
    const load = components?.default
    if (typeof load === 'function') void (load as () => Promise<unknown>)().catch(() => {})
  }
}
