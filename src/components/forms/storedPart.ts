import { computed, inject, provide, shallowRef, toRaw, watch, type InjectionKey } from 'vue'
import type { RecordState } from '@/core/record'
import { deepClone } from '@/core/tools'

type Form = Pick<RecordState<object>, 'record' | 'stored'>
const formKey: InjectionKey<Form> = Symbol('record form')

/** Lets the fields of a record's form see what is stored. */
export const provideStored = (form: Form) => provide(formKey, form)

/** What stands in `stored` where `part` stands in `shown`. Rows with an id may have moved. */
function findCounterpart(part: object, shown: object, stored: object): object | undefined {
  if (toRaw(shown) === part) return stored
  for (const [place, inner] of Object.entries(shown)) {
    if (!(inner instanceof Object)) continue
    const before =
      inner.id && Array.isArray(stored) ? stored.find(({ id }) => id === inner.id) : Reflect.get(stored, place)
    const found = findCounterpart(part, inner, before ?? {})
    if (found) return found
  }
}

/**
 * For a control that edits a record, or an inner one, in place: that part as it is stored. The form may have typed input
 * from the start, which it kept from an ended session or over a new read. Outside a record's form: as it was first shown.
 */
export function useStoredPart(part: () => object) {
  const form = inject(formKey, undefined)
  const firstShown = shallowRef<object>({})
  watch(part, (shown) => (firstShown.value = deepClone(shown)), { immediate: true })
  return computed(() => {
    const stored = form && (JSON.parse(form.stored.value) as object)
    return (stored && findCounterpart(toRaw(part()), toRaw(form.record.value), stored)) ?? firstShown.value
  })
}

/** Whether the record's method was chosen in this edit: it then needs its figures. A stored one may lack them. */
export function useChosenHere<Part extends object>(part: () => Part, method: keyof Part) {
  const stored = useStoredPart(part)
  return computed(() => part()[method] !== Reflect.get(stored.value, method))
}

const isEmpty = (value: unknown) => (value ?? '') === ''

/**
 * Chooses another method of charging. Each has figures of its own in the record, and one that wasn't in use may be stored
 * with zeros. Nobody chose these as a price, so they are shown empty until one is typed, and put back with the old method.
 */
export function useMethodChoice<Part extends object>(
  part: () => Part,
  method: keyof Part,
  figuresOf: (method: number) => readonly string[] | undefined,
) {
  const stored = useStoredPart(part)
  return (chosen: unknown) => {
    const shown = part()
    for (const figure of figuresOf(Number(shown[method])) ?? [])
      if (isEmpty(Reflect.get(shown, figure))) Reflect.set(shown, figure, Reflect.get(stored.value, figure))
    Reflect.set(shown, method, chosen)
    if (chosen === Reflect.get(stored.value, method)) return
    for (const figure of figuresOf(Number(chosen)) ?? [])
      if (Number(Reflect.get(shown, figure)) === 0) Reflect.set(shown, figure, null)
  }
}
