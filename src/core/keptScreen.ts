import { inject, onActivated, onDeactivated, type InjectionKey } from 'vue'

/** Provided by the frame to everything inside a screen. */
export const dropKeptCopyKey: InjectionKey<() => void> = Symbol('dropKeptCopy')

/**
 * For an editor that has saved: call the result, and the next visit creates the screen anew. What is shown stays
 * until the user leaves. `RecordForm` does this for a form that stands on the page.
 */
export const useDropKeptCopy = () => inject(dropKeptCopyKey, () => {})

/** Runs when the user returns to a screen that was kept behind its tab, not when it is first shown. */
export function onShownAgain(callback: () => unknown) {
  let wasHidden = false
  onDeactivated(() => {
    wasHidden = true
  })
  onActivated(() => {
    if (wasHidden) callback()
  })
}
