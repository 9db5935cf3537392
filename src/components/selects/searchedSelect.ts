import { nextTick, watch, type Component, type ComponentOptions, type Ref, type SetupContext } from 'vue'
import { useTypedChoice, type Offered } from './typedChoice'

interface Props {
  modelValue?: unknown
  multiple?: boolean
  filterable?: boolean
  remote?: boolean
  allowCreate?: boolean
}
/** What both of Element Plus's selects hand to their templates. */
interface Select {
  selectRef: Ref<HTMLElement>
  popperRef: Ref<HTMLElement | undefined>
  expanded: Ref<boolean>
  states: { inputValue: string; hoveringIndex: number }
  onInput: (event: { target: { value: string } }) => void
}

/** One of Element Plus's selects, in which a typed text counts. */
export const searchedSelect = <Api>(
  control: Component,
  offered: (select: Api & Select) => Offered<unknown>[],
  isPointing: (select: Api & Select) => boolean,
) => ({
  ...(control as ComponentOptions),
  setup(props: Props, context: SetupContext) {
    const select = (control as ComponentOptions).setup!(props, context) as Api & Select
    if (!props.filterable) return select
    const { selectRef, popperRef, expanded, states, onInput } = select

    function choose(value: unknown) {
      const chosen: unknown[] = [props.modelValue ?? []].flat()
      if (chosen.includes(value)) return
      const now = props.multiple ? [...chosen, value] : value
      context.emit('update:modelValue', now)
      context.emit('change', now)
    }
    useTypedChoice(props, {
      control: () => selectRef.value,
      list: () => popperRef.value,
      typed: () => states.inputValue,
      offered: () => offered(select),
      isPointing: () => isPointing(select),
      choose,
      create: props.allowCreate ? choose : undefined,
      dropText() {
        expanded.value = false
        states.inputValue = ''
      },
      async keepText() {
        const text = states.inputValue
        expanded.value = false
        // The select empties its search when it closes.
        await nextTick()
        states.inputValue = text
      },
    })
    // A search that answers late would open the list of a field that was left.
    watch(
      expanded,
      (isOpen) => {
        if (isOpen && selectRef.value.dataset.unfinished) expanded.value = false
      },
      { flush: 'sync' },
    )
    // The select for long lists opens with all of it, whatever stands in its search.
    watch(expanded, (isOpen) => isOpen && states.inputValue && onInput({ target: { value: states.inputValue } }), {
      flush: 'post',
    })
    return select
  },
})
