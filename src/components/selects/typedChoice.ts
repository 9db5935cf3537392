import { inject, onMounted, watch } from 'vue'
import { formContextKey } from 'element-plus/es/components/form/index.mjs'
import { isComposing } from '@/core/inputMethod'
import { onOtherRecord } from '../forms/otherRecord'

export interface Offered<Value> {
  /** As the search's results show it. */
  title: string
  /** Its own name, where the title also holds those above it. */
  name?: string
  value: Value
}

/** A select or cascader that is searched by typing. */
export interface Searched<Value> {
  control: () => HTMLElement
  /** Hangs elsewhere in the page. */
  list: () => Element | undefined
  /** The text in the search; empty while the choice stands there. */
  typed: () => string
  offered: () => Offered<Value>[]
  choose: (value: Value) => void
  /** Another text than those offered can be chosen. */
  create?: (text: string) => void
  /** Whether Enter picks an option that the person sees marked. */
  isPointing?: () => boolean
  /** Both close the list. The choice stands in the field again, or what was typed stays there. */
  dropText: () => void
  keepText: () => void
}

/**
 * Element Plus drops what was typed but not picked, and the choice before goes on to be saved. Here a text that names an
 * option, or fits only one, chooses it when the field is left. In a form any other stays in the field and holds up the save.
 */
export function useTypedChoice<Value>(
  props: { modelValue?: unknown; remote?: boolean },
  { control, list, typed, offered, choose, create, isPointing, dropText, keepText }: Searched<Value>,
) {
  const form = inject(formContextKey, undefined)
  // A search of its own, such as that for screens: its choice acts.
  if (props.remote && !form) return

  /** After a pick, a select for several keeps the word that found it. */
  let isUsed = true

  function take(text: string) {
    const all = offered()
    const named = all.filter(({ title, name }) => text === title || text === name)
    const isFound = ({ title }: Offered<Value>) => title.toLowerCase().includes(text.toLowerCase())
    const [fitting, ...others] = named.length || create ? named : all.filter(isFound)
    if (fitting && !others.length) choose(fitting.value)
    else if (create) create(text)
    else return false
    dropText()
    return true
  }
  function settle() {
    delete control().dataset.unfinished
    const text = typed().trim()
    if (!text || isUsed || take(text) || !form) return
    keepText()
    control().dataset.unfinished = '请从列表中选择'
  }
  function leave({ relatedTarget }: FocusEvent) {
    const next = relatedTarget as Node | null
    if (control().contains(next)) return
    if (list()?.contains(next)) next!.addEventListener('blur', leave as EventListener, { once: true })
    else settle()
  }
  function onKey(event: KeyboardEvent) {
    if (isComposing(event)) return
    // The cascader closes before it loses the focus.
    if (event.key === 'Tab') return settle()
    const text = typed().trim()
    if (event.key !== 'Enter' || !text || isUsed || isPointing?.()) return
    event.preventDefault()
    event.stopPropagation()
    take(text)
  }
  onMounted(() => {
    const listen = (type: string, act: (event: never) => void) =>
      control().addEventListener(type, act as EventListener, true)
    listen('input', () => (isUsed = false))
    listen('focus', () => delete control().dataset.unfinished)
    listen('blur', leave)
    listen('keydown', onKey)
  })

  function forget() {
    isUsed = true
    if (!control().dataset.unfinished) return
    delete control().dataset.unfinished
    dropText()
  }
  watch(() => JSON.stringify(props.modelValue), forget)
  onOtherRecord(forget)
}
