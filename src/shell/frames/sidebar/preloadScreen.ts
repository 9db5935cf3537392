import type { Router } from 'vue-router'

/** Preloads a screen's code when its link is hovered or focused. */
export function preloadScreen(router: Router, path: string) {
  for (const { components } of router.resolve(path).matched) {
    const load = components?.default
    if (typeof load === 'function') void (load as () => Promise<unknown>)().catch(() => {})
  }
}
