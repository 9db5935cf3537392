import { computed, onActivated, onDeactivated, ref } from 'vue'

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

/** True from an overlay's first opening on. A screen holds many that are never opened, and needn't build them. */
export const useOpenedOnce = (isOpen: () => boolean) => computed<boolean>((wasOpened) => wasOpened || isOpen())
