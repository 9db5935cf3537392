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
  /** Whether Enter picks an option that the person sees marked. */
  isPointing?: () => boolean
  choose: (value: Value) => void
  close: () => void
}

/**
 * Element Plus drops what was typed but not picked, and the choice before goes on to be saved. In a form, a text that names
 * an option chooses it when the field is left, and Enter takes the only one found. Any other text holds up the save.
 */
export function useTypedChoice<Value>(
  props: { modelValue?: unknown; remote?: boolean },
  { control, list, typed, offered, isPointing, choose, close }: Searched<Value>,
) {
  // A filter's search changes nothing by itself.
  if (!inject(formContextKey, undefined)) return

  /** After a pick, a select for several keeps the word that found it. */
  let isUsed = true
  const text = () => (isUsed ? '' : typed().trim())

  function findNamed() {
    const named = offered().filter(({ title, name }) => text() === title || text() === name)
    return named.length === 1 ? named[0] : undefined
  }
  /** Only for whoever sees what he takes: the one bank found for a common word may be another town's. */
  function findOnlyMatch() {
    const found = offered().filter(({ title }) => title.toLowerCase().includes(text().toLowerCase()))
    // A remote search may not have answered yet.
    return found.length === 1 && !props.remote ? found[0] : undefined
  }
  function settle(option = findNamed()) {
    if (!text()) return
    if (option) choose(option.value)
    else control().dataset.unfinished = `“${text()}”没有选中，请从列表中选择`
    close()
  }
  function leave({ relatedTarget }: FocusEvent) {
    const next = relatedTarget as Node | null
    if (control().contains(next)) return
    if (list()?.contains(next)) next!.addEventListener('blur', leave as EventListener, { once: true })
    else settle()
  }
  function onKey(event: KeyboardEvent) {
    if (isComposing(event)) return
    // The cascader drops the text before it loses the focus.
    if (event.key === 'Tab') return settle()
    if (event.key !== 'Enter' || !text() || isPointing?.()) return
    event.preventDefault()
    event.stopPropagation()
    const option = findNamed() ?? findOnlyMatch()
    if (option) settle(option)
  }
  const accept = () => delete control().dataset.unfinished
  onMounted(() => {
    const listen = (type: string, act: (event: never) => void) =>
      control().addEventListener(type, act as EventListener, true)
    listen('input', () => (isUsed = false))
    listen('focus', accept)
    listen('blur', leave)
    listen('keydown', onKey)
  })

  function forget() {
    isUsed = true
    accept()
  }
  watch(() => JSON.stringify(props.modelValue), forget)
  onOtherRecord(forget)
}
