import { watch } from 'vue'
import { useRoute, type RouteLocationNormalizedLoaded } from 'vue-router'
import type { RouteMeta } from '@/core/routeTypes'
import { store } from '@/store'

function enterModule({ matched }: RouteLocationNormalizedLoaded) {
  const mod = matched[0]?.meta.mod ?? 'sys'
  if (mod !== store.state.app.mod) void store.dispatch('app/changeModule', mod)
}

/** Arriving on a screen makes its module the current one. */
export function useRouteModule() {
  const route = useRoute()
  enterModule(route)
  // After the drawing: a frame that this navigation has closed must not decide any more.
  watch(
    () => [route.path, store.state.app.mod],
    () => enterModule(route),
    { flush: 'post' },
  )
}

const wholeNumber = (value: unknown) => (typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : undefined)

/** Takes module, shop and area from the address and tells the menus which routes belong to them. */
export function enterRoute(route: RouteLocationNormalizedLoaded) {
  const top = route.matched[0]
  if (!top) return
  enterModule(route)
  const { mod, app } = top.meta
  const retained = store.state.permission.routes.filter(({ meta }) => meta?.mod === mod && meta?.app === app)
  const current = retained.find(({ path }) => path === top.path)
  if (current) chooseMerchantAndArea(route, app)
  void store.dispatch('permission/generateModRoutes', retained)
  if (current) void store.dispatch('permission/generateActiveRoute', current)
}

function chooseMerchantAndArea({ query }: RouteLocationNormalizedLoaded, app: RouteMeta['app']) {
  const { merchantId } = store.state.merchant
  if (!app) {
    if (merchantId) setMerchant(0)
    return
  }
  const mid = wholeNumber(query.mid)
  if (app === 'business' && mid !== undefined && mid !== merchantId) setMerchant(mid)
  // After a failed answer the next screen tries again.
  else if (app === 'business' && merchantId) store.dispatch('merchant/getMerchantInfo').catch(() => {})
  const area = wholeNumber(query.area)
  if (area !== undefined && area !== store.state.agent.areaId) void store.dispatch('agent/setAreaId', area)
}

/** Permissions differ from shop to shop, so the account is asked again. */
function setMerchant(id: number) {
  void store.dispatch('merchant/setMerchantId', id)
  store.dispatch('admin/getInfo').catch(() => {})
}
