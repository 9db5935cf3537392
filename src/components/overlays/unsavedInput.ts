import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'

const drawerForms: InjectionKey<Set<() => boolean>> = Symbol('drawer forms')

/** For a drawer: returns a test of whether any form inside it has unsaved input. */
export function provideUnsavedInput() {
  const forms = new Set<() => boolean>()
  provide(drawerForms, forms)
  return () => [...forms].some((isChanged) => isChanged())
}

/** For a form: the drawer around it, if any, asks before closing while `isChanged` holds. */
export function useUnsavedInput(isChanged: () => boolean) {
  const forms = inject(drawerForms, undefined)
  forms?.add(isChanged)
  onScopeDispose(() => forms?.delete(isChanged))
}
