import { onActivated, onDeactivated, ref } from 'vue'

/** Off while the screen around a piece waits behind another one: what it opened over the page must not cover that. */
export function useShownScreen() {
  const isShown = ref(true)
  onActivated(() => {
    isShown.value = true
  })
  onDeactivated(() => {
    isShown.value = false
  })
  return isShown
}
