import type { RouteLocationRaw, Router } from 'vue-router'

/** Whether the account's rights, modules and apps permit an address. All others match the catch-all route. */
export function canOpen(router: Router, to: RouteLocationRaw | undefined) {
  const last = to && router.resolve(to).matched.at(-1)
  return !!last && !last.path.startsWith('/:path')
}
