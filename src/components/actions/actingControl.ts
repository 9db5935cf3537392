import { computed, inject, provide, type InjectionKey } from 'vue'
import { isActingOn, useAction, type ActedOn } from '@/core/action'

const nearestRecord: InjectionKey<() => ActedOn> = Symbol('record acted on')

/** The buttons and switches inside this component act on this record. In a template, use RecordScope. */
export const provideRecord = (record: () => ActedOn) => provide(nearestRecord, record)

/** The action of a button or switch, on the record that it was given or that is around it. */
export function useActingControl<Args extends unknown[]>(given: () => ActedOn, run: (...args: Args) => unknown) {
  const recordAround = inject(nearestRecord, undefined)
  const record = () => given() ?? recordAround?.()
  const { busy, act } = useAction<Args>(run, undefined, record)
  /** Another control acts on the same record. */
  const isBlocked = computed(() => !busy.value && isActingOn(record()))
  return { record, busy, isBlocked, act }
}

/** What lists call their rows by, the likeliest first. */
const nameFields = ['type_number', 'title', 'real_name', 'names', 'name', 'nick_name', 'set_meal_title']
/** Some lists show a member's user name, others the real one. */
function ownName(record: unknown): string {
  const fields = Object(record) as Record<string, unknown>
  const name = nameFields.map((field) => fields[field]).find((value) => value && typeof value === 'string')
  return [...new Set([fields.user_name, name])].filter(Boolean).join(' ')
}
/** By this people tell a row from its neighbours: its own name, else that of whom or what it is about. */
export function nameOf(record: unknown): string {
  const { member, user_info, goods, deliverer, merchant } = Object(record)
  return [record, member, user_info, goods, deliverer, merchant].map(ownName).find(Boolean) ?? ''
}

export interface ActingButtonProps {
  type?: 'default' | 'primary' | 'success' | 'warning' | 'info' | 'danger'
  size?: 'small' | 'default' | 'large'
  plain?: boolean
  link?: boolean
  text?: boolean
  round?: boolean
  circle?: boolean
  disabled?: boolean
  /** Shows it busy for a reason of the screen's. */
  busy?: boolean
  /** What it acts on. Not needed in an ActionColumn or a RecordScope. */
  record?: ActedOn
}

/** The same for a button, with the properties of its `el-button`. */
export function useActingButton<Args extends unknown[]>(props: ActingButtonProps, run: (...args: Args) => unknown) {
  const { record, busy, isBlocked, act } = useActingControl(() => props.record, run)
  const buttonProps = computed(() => {
    const { type, size, plain, link, text, round, circle } = props
    // `false` would overrule a disabled form around the button.
    const disabled = props.disabled || isBlocked.value || undefined
    return { type, size, plain, link, text, round, circle, disabled, loading: props.busy || busy.value }
  })
  return { record, buttonProps, act }
}
