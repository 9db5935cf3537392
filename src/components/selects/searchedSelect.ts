import type { Component, ComponentOptions, Ref, SetupContext } from 'vue'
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
    if (!props.filterable || props.allowCreate) return select

    useTypedChoice(props, {
      control: () => select.selectRef.value,
      list: () => select.popperRef.value,
      typed: () => select.states.inputValue,
      offered: () => offered(select),
      isPointing: () => isPointing(select),
      choose(value) {
        const chosen: unknown[] = [props.modelValue ?? []].flat()
        if (chosen.includes(value)) return
        const now = props.multiple ? [...chosen, value] : value
        context.emit('update:modelValue', now)
        context.emit('change', now)
      },
      close: () => (select.expanded.value = false),
    })
    return select
  },
})
