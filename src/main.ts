import appShellBridge from '@dcloudio/uni-webview-js/index.js?url&no-inline'
import { createApp, watch } from 'vue'
import { installGlobals } from '@/components/globals/globals'
// Other windows learn at once that this one is still open after a reload.
import '@/components/editor/openWindows'
import { setMapKeys } from '@/components/map/amap'
import { manageDialogFocus } from '@/components/overlays/dialogFocus'
import '@/core/theme.css'
import { reportComponentError } from '@/core/componentErrors'
import { listMemory } from '@/core/listMemory'
import { notifyError } from '@/core/notice'
import { requestHooks } from '@/core/request'
import { sleep } from '@/core/tools'
import { handleIncomingOrders } from '@/devices/incomingOrders'
import { serialPlugin } from '@/devices/serial/serialPlugin'
import App from '@/shell/App.vue'
import { installGuard, ownMeta } from '@/shell/guard'
import { hasUnsavedInput, holdUnsavedInput } from '@/shell/openScreens'
import { progress } from '@/shell/progress'
import { addPermittedRoutes, asyncRoutes, resetRouter, router } from '@/shell/router'
import { constantRoutes } from '@/shell/routes/constant'
import { tellUpdates } from '@/shell/update'
import { store } from '@/store'
import { contextHeaders } from '@/store/contextHeaders'
import { receiveMessages } from '@/store/incomingMessages'
import { isCustomerDisplay, isQueueWall, shownPath } from '@/store/ownWindow'
import { navigation } from '@/store/permission'
import { isRenewedElsewhere, persistedState } from '@/store/persisted'
import { settingsDefaults } from '@/store/settings'
import { onSignOutElsewhere } from '@/store/signOut'
import { socketPlugin } from '@/store/socket'
import { loadHeavyScripts } from './heavyScripts'

Object.assign(navigation, {
  constantRoutes,
  asyncRoutes,
  reset: resetRouter,
  add: addPermittedRoutes,
  hasUnsavedInput,
})

requestHooks.contextHeaders = contextHeaders
requestHooks.sessionEnded = async (token = '') => {
  // A late answer to an old token must not end a newer session.
  if (token !== store.state.admin.token) return
  const shown = router.currentRoute.value
  // The wall goes on calling numbers, and takes part in the next sign-in of its account.
  if (isQueueWall.value && shown.matched.length) return
  holdUnsavedInput()
  const isRenewed = isRenewedElsewhere(store.state)
  await store.dispatch('admin/resetToken')
  // Before the first screen is there, the guard leads to the login page; but a sign-in of another window serves here too.
  if (isRenewed || (shown.matched.length && !ownMeta(shown).white)) location.reload()
}
requestHooks.forbidden = () => {
  // An account that may not even read itself is the guard's business.
  if (store.state.admin.roles.length) void router.replace('/401')
}

listMemory.recall = () =>
  store.state.tagsView.visitedViews.find(({ path }) => path === router.currentRoute.value.path)?.cacheData?.listQuery
listMemory.remember = (listQuery) =>
  void store.dispatch('tagsView/updateVisitedView', { path: router.currentRoute.value.path, cacheData: { listQuery } })

// The window on the customer's side only follows the saved state: it prints, rings and writes nothing.
persistedState(store, { readOnly: isCustomerDisplay })
if (!isCustomerDisplay) {
  socketPlugin(store)
  receiveMessages()
  handleIncomingOrders()
  onSignOutElsewhere((token) => requestHooks.sessionEnded(token))
  serialPlugin(store)
}

// The choice of the start: a configuration that arrives later counts from the next one.
const { amap_key: key, amap_code: code } = store.state.config.sysConfig.sys ?? {}
setMapKeys({ key, code })

function addToHead(id: string, element: HTMLElement) {
  if (!document.getElementById(id)) document.head.append(Object.assign(element, { id }))
}
// Joins the page to the Android application, where that shows it.
addToHead('uni-webview-script', Object.assign(document.createElement('script'), { src: appShellBridge, async: false }))
// The installation's own colours come last.
addToHead(
  'chalk-style',
  Object.assign(document.createElement('link'), { rel: 'stylesheet', type: 'text/css', href: 'static/chalk.css' }),
)

tellUpdates()
installGuard()
router.afterEach(() => {
  shownPath.value = router.currentRoute.value.path
  progress.done()
})
router.onError((error) => {
  progress.done()
  console.error(error)
  notifyError('页面加载失败，请刷新后重试')
})

function resolveTheme() {
  const { themeDef } = store.state.settings
  return themeDef === 'dark' || themeDef === 'light'
    ? themeDef
    : matchMedia('(prefers-color-scheme: dark)').matches
      ? 'dark'
      : 'light'
}
watch(
  () => store.state.settings.theme,
  (theme) => {
    document.documentElement.dataset.theme = theme
    document.documentElement.classList.toggle('dark', theme === 'dark')
  },
  { immediate: true, flush: 'sync' },
)
void store.dispatch('settings/changeSetting', { key: 'theme', value: resolveTheme() })

const app = createApp(App)
app.config.errorHandler = reportComponentError
if ([settingsDefaults.errorLog].flat().includes('production')) {
  app.config.errorHandler = (error, vm, info) => {
    void store.dispatch('errorLog/addErrorLog', { err: error as Error, vm, info, url: location.href })
    console.error(error, info)
  }
}
installGlobals(app)
manageDialogFocus()
app
  .use(router)
  .use(store as never)
  .mount('#app')
// With the first screen behind the login page, which needs neither editor nor map.
const stopWaitingForSignIn = router.afterEach((to, _from, failure) => {
  if (failure || !store.state.admin.token || ownMeta(to).white) return
  stopWaitingForSignIn()
  void sleep(0).then(loadHeavyScripts)
})

watch(
  () => [store.state.merchant.merchantId, store.state.app.source] as const,
  ([merchantId, source]) => {
    window.electronAPI?.updateSecondaryScreen({ merchantId, source })
  },
  { immediate: true },
)

console.log(
  '%cZUZAZI MICRO SYSTEM%c Lumaro外卖',
  'padding:2px 8px;border-radius:3px;color:#fff;background:#bf4309',
  'padding:2px 8px',
)
console.warn('温馨提示：请不要调皮地在此粘贴执行任何内容，这可能会给您带来损失 ！^_^')
