import { inject, onScopeDispose, provide, shallowReactive, type InjectionKey } from 'vue'
import { admitClick } from '@/core/clickGuard'

/** Something that a person can type into. */
export interface UnsavedForm {
  isChanged: () => boolean
  /** Its input is being saved: only the window's end could still lose it. */
  isSaving?: () => boolean
  /** Puts back what is stored: the drawer around the form was closed. */
  drop?: () => void
  /** The person has agreed to lose its input: no copy of it may come back. */
  discard?: () => void
  /** It is a drawer or a dialog that stands open. */
  isOverlay?: () => boolean
  /** By name, what another sign-in is to find again when this session ends. */
  collect?: () => Record<string, unknown>
}

/** A screen, a drawer or a dialog: what can go and takes the forms inside with it. */
export interface FormHolder extends Required<Omit<UnsavedForm, 'isOverlay'>> {
  add: (form: UnsavedForm) => () => void
  /** Whether a drawer or dialog inside stands open. */
  isCovered: () => boolean
  /** Keeps the input of a form that has made place for another one. It counts as unsaved. */
  hold: (name: string, input: unknown) => void
  /** Whether something is held under this name. Reactive. */
  holds: (name: string) => boolean
  /** The id of the record that each kind of form has shown last. */
  lastRecords: Map<string, unknown>
  /** Gives back what was held under this name, also by a holder further out. */
  take: (name: string) => unknown
}

const holderKey: InjectionKey<FormHolder> = Symbol('form holder')

function createHolder(around?: FormHolder, isOpen = () => true): FormHolder {
  const forms = new Set<UnsavedForm>()
  const held = shallowReactive(new Map<string, unknown>())
  return {
    add(form) {
      forms.add(form)
      return () => forms.delete(form)
    },
    isCovered: () => [...forms].some((form) => form.isOverlay?.()),
    lastRecords: new Map(),
    hold: (name, input) => void held.set(name, input),
    holds: (name) => held.has(name) || !!around?.holds(name),
    take(name) {
      if (!held.has(name)) return around?.take(name)
      const input = held.get(name)
      held.delete(name)
      return input
    },
    isChanged: () => isOpen() && (held.size > 0 || [...forms].some((form) => form.isChanged())),
    isSaving: () => isOpen() && [...forms].some((form) => form.isSaving?.()),
    drop() {
      held.clear()
      for (const form of forms) form.drop?.()
    },
    discard() {
      for (const form of forms) form.discard?.()
    },
    collect: () =>
      isOpen() ? Object.assign(Object.fromEntries(held), ...[...forms].map((form) => form.collect?.())) : {},
  }
}

/** Holds all screens, also those that are kept behind their tabs, and what stands beside them. */
export const windowInput = createHolder()

/** The screen, drawer or dialog around a form. */
export const useFormHolder = () => inject(holderKey, windowInput)

/**
 * For a form of its own: whatever would drop its input (a drawer, a tab, another address, the window) asks first.
 * Returns what holds the form.
 */
export function useUnsavedInput(form: UnsavedForm | (() => boolean)): FormHolder {
  const holder = useFormHolder()
  onScopeDispose(holder.add(typeof form === 'function' ? { isChanged: form } : form))
  return holder
}

/** For what can go and takes forms with it. While `isOpen` is false, nothing inside counts. */
export function provideFormHolder(isOpen?: () => boolean): FormHolder {
  const holder = createHolder(useFormHolder(), isOpen)
  useUnsavedInput(holder)
  provide(holderKey, holder)
  return holder
}

let question: Promise<boolean> | undefined
/**
 * Resolves with whether unsaved input may go. While the question is open, further calls share its answer. `where` names the
 * screens with the input, if they are out of sight.
 */
export function askToDropInput(where = '') {
  question ??= ask(where).finally(() => (question = undefined))
  return question
}

async function ask(where: string) {
  // Here already, since the box's code may still have to load: the second half of a double click must not answer it.
  admitClick()
  const { confirmBox } = await import('@/core/confirm')
  return confirmBox(`${where && `${where}中`}填写的内容还没有保存，确定离开吗？`, {
    confirm: '不保存，离开',
    cancel: '继续填写',
    danger: true,
    // Going back has already changed the address.
    closeOnHashChange: false,
  })
}
