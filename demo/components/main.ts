/*
 * Starts a small page that shows the console's pieces with the console's own store, requests and
 * global components. The store is the shared state: theme and device are written into it first,
 * and the theme watcher copies its value to the document. Signing in is awaited before the app is
 * mounted, so pieces find an account and its settings when they first render. Each group gets a
 * route, and unknown addresses lead to the first group.
 */
import { createApp, watch } from 'vue'
import { createRouter, createWebHashHistory } from 'vue-router'
import { installGlobals } from '@/components/globals/globals'
import '@/core/theme.css'
import { reportComponentError } from '@/core/componentErrors'
import { requestHooks } from '@/core/request'
import { store } from '@/store'
import { contextHeaders } from '@/store/contextHeaders'
import { receiveMessages } from '@/store/incomingMessages'
import { socketPlugin } from '@/store/socket'
import SamplePage from './SamplePage.vue'
import { groups } from './groups'
import { signIn } from './signIn'

// Has to be set before signIn() sends the first requests.
requestHooks.contextHeaders = contextHeaders

watch(
  () => store.state.settings.theme,
  (theme) => {
    document.documentElement.dataset.theme = theme
    document.documentElement.classList.toggle('dark', theme === 'dark')
  },
  { immediate: true },
)
void store.dispatch('settings/changeSetting', {
  key: 'theme',
  value: matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light',
})

// Only the side panel's chat needs the realtime connection.
watch(
  () => store.state.settings.showScreenCompanion,
  () => {
    // The sync flush connects within the change itself, before the panel renders, and once keeps a
    // reopened panel from connecting again.
    socketPlugin(store)
    receiveMessages()
  },
  { once: true, flush: 'sync' },
)

const narrow = matchMedia('(max-width: 979px)')
const setDevice = () => void store.dispatch('app/toggleDevice', narrow.matches ? 'mobile' : 'desktop')
narrow.addEventListener('change', setDevice)
setDevice()

const router = createRouter({
  history: createWebHashHistory(),
  routes: [
    ...groups.map(({ name, component }) => ({ path: `/${name}/:piece?`, component })),
    { path: '/:any(.*)*', redirect: `/${groups[0]!.name}` },
  ],
})

await signIn()
const app = createApp(SamplePage)
app.config.errorHandler = reportComponentError
installGlobals(app)
app
  .use(router)
  .use(store as never)
  .mount('#app')
