import { watch } from 'vue'
import { sleep } from '@/core/tools'
import { store } from '@/store'

/** In milliseconds. */
const loadRetryDelay = 5000

/** Retries the download: without it no order is heard. */
async function load() {
  for (;;) {
    const loaded = await import('./handleOrders').catch(() => undefined)
    if (loaded) return loaded.handleOrders()
    await sleep(loadRetryDelay)
  }
}

let loading: Promise<void> | undefined
/** From the sign-in on. The login page does without all of it. */
export function handleIncomingOrders() {
  watch(
    () => store.state.admin.token,
    (token) => {
      if (token) loading ??= load()
    },
    { immediate: true },
  )
}
