import { computed, onActivated, onDeactivated, onScopeDispose, ref } from 'vue'

/** False while the surrounding kept-alive screen is inactive, so that its overlays don't cover another screen. */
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

/** Whether the user can see the screen: it may be behind its tab, and the window behind another one. */
export function useVisibleScreen() {
  const isShown = useShownScreen()
  const isPageShown = ref(!document.hidden)
  const follow = () => (isPageShown.value = !document.hidden)
  document.addEventListener('visibilitychange', follow)
  onScopeDispose(() => document.removeEventListener('visibilitychange', follow))
  return computed(() => isShown.value && isPageShown.value)
}

/** True from an overlay's first opening on. A screen holds many that are never opened, and needn't build them. */
export const useOpenedOnce = (isOpen: () => boolean) => computed<boolean>((wasOpened) => wasOpened || isOpen())
