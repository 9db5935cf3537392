import { computed, watch } from 'vue'
import { useRoute } from 'vue-router'
import { isSame } from '@/core/merge'
import type { RouteRecord } from '@/core/routeTypes'
import { store } from '@/store'
import { isSwitchingWorkplace } from '@/store/ownWindow'
import type { MenuEntry } from './menu'

/**
 * A menu that stays on the way into another shop or area, whose rights and modules arrive one by one; and as long as it
 * reads the same, or each change of address would draw it again.
 */
export const settledMenu = (entries: () => MenuEntry[]) =>
  computed<MenuEntry[]>((shown) => {
    if (shown && isSwitchingWorkplace.value) return shown
    const present = entries()
    return shown && isSame(shown, present) ? shown : present
  })

/** Keeps the store's `modRoutes` (first menu column) and `activeRoute` (its open entry) in step with the address. */
export function useModuleMenus() {
  const route = useRoute()

  function update() {
    const top = route.matched[0]
    if (!top) return
    const { mod, app } = top.meta
    // A shop's console spans two modules: its in-store pages belong to "store".
    const isSibling = ({ meta }: RouteRecord) => meta?.app === app && (app === 'business' || meta?.mod === mod)
    const siblings = store.state.permission.routes.filter(isSibling)
    const active = siblings.find(({ path }) => path === top.path)
    void store.dispatch('permission/generateModRoutes', siblings)
    if (active) void store.dispatch('permission/generateActiveRoute', active)
  }

  update()
  // "post": the watcher must not run for a navigation that unmounts this frame.
  watch(
    [
      () => route.matched[0],
      () => store.state.permission.routes,
      () => store.state.app.modList,
      () => store.state.app.appList,
    ],
    update,
    { flush: 'post' },
  )
}
