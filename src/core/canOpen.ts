import { shallowRef } from 'vue'
import type { RouteLocationRaw, Router } from 'vue-router'

/** Counts the changes of the permitted routes, which the router itself doesn't tell. */
export const routeChanges = shallowRef(0)

/** Whether the account's rights, modules and apps permit an address, now. All others match the catch-all route. */
export function canOpen(router: Router, to: RouteLocationRaw | undefined) {
  void routeChanges.value
  const last = to && router.resolve(to).matched.at(-1)
  return !!last && !last.path.startsWith('/:path')
}
