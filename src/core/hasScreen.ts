import type { RouteLocationRaw, Router } from 'vue-router'

/** Whether an address leads to a screen that exists and is permitted. All others match the catch-all route. */
export function hasScreen(router: Router, to: RouteLocationRaw | undefined) {
  const last = to && router.resolve(to).matched.at(-1)
  return !!last && !last.path.startsWith('/:path')
}
