import type { Router } from 'vue-router'

/** Whether a screen answers at this address: it may not be built, or not be permitted. */
export const isReachable = (router: Router, path: string) => {
  const last = router.resolve(path).matched.at(-1)
  return !!last && !last.path.startsWith('/:path')
}
