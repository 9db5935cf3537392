import { onScopeDispose, readonly, ref } from 'vue'

/** For lists, which are drawn anew at each step. */
export const eachMinute = 60_000

/** The time of now in milliseconds, for what is told of it while it is shown, such as "剩余5分钟". It moves in steps. */
export function useNow(step = 5000) {
  const now = ref(Date.now())
  const clock = setInterval(() => {
    now.value = Date.now()
  }, step)
  onScopeDispose(() => clearInterval(clock))
  return readonly(now)
}
