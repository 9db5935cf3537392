import type { RouteLocationRaw, Router } from 'vue-router'

/** Whether an address leads to a screen that exists and is permitted. The catch-all route has no name. */
export const hasScreen = (router: Router, to: RouteLocationRaw | undefined) =>
  !!to && !!router.resolve(to).matched.at(-1)?.name
