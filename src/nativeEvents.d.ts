import 'vue'

/**
 * The native events that any component passes on to its root element; tsconfig.json lists the native attributes.
 * Never add `onInput` or `onChange` here, or `value` there: a component bound with them instead of `v-model` would
 * compile and do nothing.
 */
type NativeEvent =
  | 'onClick'
  | 'onDblclick'
  | 'onFocus'
  | 'onFocusout'
  | 'onKeydown'
  | 'onKeyup'
  | 'onPointerdown'
  | 'onPointerenter'
  | 'onSubmit'
/** Fits any handler, so a component's own event of the same name keeps its own payload. */
type Listener = (...payload: never[]) => unknown

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- only an interface can be merged
  interface ComponentCustomProps extends Partial<Record<NativeEvent, Listener>> {}
}
