// The attribute form is described as data: AttributeControl draws these descriptions.

export type Fields = Record<string, unknown>
export type Option = [value: number | string, label: string]

export const isRecord = (value: unknown): value is Fields =>
  !!value && typeof value === 'object' && !Array.isArray(value)

interface NumberControl {
  kind: 'number'
  placeholder?: string
  min?: number
  precision?: number
  step?: number
  stepper?: boolean
  prefix?: string
  unit?: string
  /** An emptied box writes null, which is sent, in place of nothing, which is left out. */
  nullable?: boolean
}
interface RowsControl {
  kind: 'rows'
  fields: Field[]
  blank: () => Fields
  addText: string
  removeText?: string
  keepsFirst?: boolean
  boxed?: boolean
}

/** Edits one value. */
export type Control = { label?: string; tip?: string } & (
  | { kind: 'text'; placeholder?: string; rows?: number; maxLength?: number }
  | { kind: 'entries' | 'time' | 'dates' | 'moment'; placeholder?: string }
  | { kind: 'date'; placeholder: string; /** The field that holds the earliest day. */ notBefore?: string }
  | { kind: 'switch'; texts: [on: string, off: string]; codes?: [on: number, off: number] }
  | { kind: 'check' | 'fixed'; text: string }
  | { kind: 'radios' | 'checks' | 'select'; options: Option[]; placeholder?: string }
  | { kind: 'file'; /** Stores the file's web address in place of its key. */ asAddress?: boolean }
  | { kind: 'pictures' }
  | { kind: 'record'; fields: Field[] }
  | { kind: 'firstOf'; entry: Control }
  | NumberControl
  | RowsControl
)

interface FieldRules {
  shown?: (record: Fields) => unknown
  disabled?: (record: Fields) => boolean
  /** What else changes in the record when a person changed this field. */
  follow?: (record: Fields) => Fields
}
/** A control for one field of a record. */
export type Field = Control & FieldRules & { field: string }

type Extras = FieldRules & { label?: string }
type NumberExtras = Extras & Omit<NumberControl, 'kind'>

/** Options numbered from 1. */
export const numbered = (...labels: string[]): Option[] => labels.map((label, index) => [index + 1, label])
export const labelOf = (options: Option[], value: unknown) => options.find(([code]) => code === value)?.[1] ?? ''

export function text(field: string, placeholder: string, more?: Extras & { maxLength?: number; rows?: number }): Field {
  return { kind: 'text', field, placeholder, ...more }
}
export function area(field: string, placeholder: string, more?: Extras & { maxLength?: number; rows?: number }): Field {
  return text(field, placeholder, { rows: 2, ...more })
}
export function number(field: string, more: NumberExtras): Field {
  return { kind: 'number', field, ...more }
}
export function stepper(field: string, label: string, min: number, more?: NumberExtras): Field {
  return number(field, { label, min, precision: 0, stepper: true, ...more })
}
export function toggle(field: string, texts: [string, string], more?: Extras): Field {
  return { kind: 'switch', field, texts, ...more }
}
export function check(field: string, text: string, more?: Extras): Field {
  return { kind: 'check', field, text, ...more }
}
export function radios(field: string, options: Option[], more?: Extras): Field {
  return { kind: 'radios', field, options, ...more }
}
export function checks(field: string, options: Option[], more?: Extras): Field {
  return { kind: 'checks', field, options, ...more }
}
export function select(field: string, placeholder: string, options: Option[], more?: Extras): Field {
  return { kind: 'select', field, placeholder, options, ...more }
}
export function picker(kind: 'time' | 'dates' | 'moment', field: string, placeholder: string, more?: Extras): Field {
  return { kind, field, placeholder, ...more }
}
export function rows(field: string, more: Extras & Omit<RowsControl, 'kind'>): Field {
  return { kind: 'rows', field, ...more }
}
export function inner(field: string, fields: Field[], more?: Extras): Field {
  return { kind: 'record', field, fields, ...more }
}

/** Shows these fields only while the condition holds. Hidden fields keep their values. */
export function when(condition: (record: Fields) => unknown, ...fields: Field[]): Field[] {
  return fields.map((one) => ({ ...one, shown: (record) => condition(record) && (!one.shown || one.shown(record)) }))
}
