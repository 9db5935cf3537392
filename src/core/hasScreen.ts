import type { RouteLocationRaw, Router } from 'vue-router'

/** Whether a screen answers there: it may not be built, or not be permitted. What no other route knows has no name. */
export const hasScreen = (router: Router, to: RouteLocationRaw | undefined) =>
  !!to && !!router.resolve(to).matched.at(-1)?.name
