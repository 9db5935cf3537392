import { onScopeDispose, readonly, ref } from 'vue'

const step = 5000

/** The time of now in milliseconds, for what is told of it while it is shown, such as "剩余5分钟". */
export function useNow() {
  const now = ref(Date.now())
  const clock = setInterval(() => {
    now.value = Date.now()
  }, step)
  onScopeDispose(() => clearInterval(clock))
  return readonly(now)
}
