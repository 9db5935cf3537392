import type { DiyRecord } from './diyPage'

// An editor is a table of fields, which FieldTable draws. These functions make its rows.

export type Option = readonly [value: unknown, title: string]
export type Range = readonly [min: number, max: number, step?: number]
type ByRecord<Value> = Value | ((record: DiyRecord) => Value)

export interface FieldOptions {
  when?: (record: DiyRecord) => unknown
  tip?: ByRecord<string>
  placeholder?: string
  /** Marks the label; nothing is checked. */
  required?: boolean
  /** What an emptied number stands for; without it, the field is left out. */
  empty?: number
  /** What is stored for a typed text. */
  parse?: (typed: string) => unknown
  /** Behind a number box, or in a slider's tooltip. */
  unit?: string
  /** For a control that doesn't show one field as it is stored. */
  read?: (record: DiyRecord) => unknown
  write?: (record: DiyRecord, value: unknown) => void
}

export interface Field extends FieldOptions {
  kind:
    | 'caption'
    | 'text'
    | 'lines'
    | 'number'
    | 'slider'
    | 'between'
    | 'switch'
    | 'choice'
    | 'toggles'
    | 'color'
    | 'image'
    | 'video'
    | 'link'
    | 'group'
    | 'slot'
  label: ByRecord<string>
  /** The field, with dots for an inner record; for a slot, its name. */
  path: string
  range?: Range
  stops?: boolean
  opaque?: boolean
  /** A switch's on and off, or what may be chosen. */
  options?: ByRecord<readonly Option[]>
  /** The most that may be on at once. */
  max?: number
  /** Controls under one label. */
  rows?: Field[]
}

export const valueFor = <Value>(given: ByRecord<Value>, record: DiyRecord) =>
  typeof given === 'function' ? (given as (record: DiyRecord) => Value)(record) : given

export function readField(record: DiyRecord, { path, read }: Field): unknown {
  return read ? read(record) : path.split('.').reduce<unknown>((inner, name) => (inner as DiyRecord)?.[name], record)
}

/** Undefined removes the field. */
export function writePath(record: DiyRecord, path: string, value: unknown) {
  const names = path.split('.')
  const last = names.pop()!
  const owner = names.reduce((inner, name) => {
    inner[name] ??= {}
    return inner[name] as DiyRecord
  }, record)
  if (value === undefined) delete owner[last]
  else owner[last] = value
}

const plain =
  (kind: Field['kind']) =>
  (label: Field['label'], path: string, more?: Partial<Field>): Field => ({ kind, label, path, ...more })

export const text = plain('text')
export const lines = plain('lines')
export const color = plain('color')
export const image = plain('image')
export const video = plain('video')
export const opaqueColor = (label: string, path: string, more?: FieldOptions) =>
  color(label, path, { ...more, opaque: true })
export const link = (label = '跳转链接', more?: FieldOptions) => plain('link')(label, 'url', more)
export const caption = (label: Field['label'], more?: FieldOptions) => plain('caption')(label, '', more)
/** The slot of this name, under the label if there is one. */
export const slot = (name: string, label = '', more?: FieldOptions) => plain('slot')(label, name, more)

export const wholeNumber = (label: string, path: string, range: Range, more?: FieldOptions) =>
  plain('number')(label, path, { range, ...more })
export const slider = (label: Field['label'], path: string, range: Range, more?: Partial<Field>) =>
  plain('slider')(label, path, { range, ...more })
export const duration = (label: string, path: string, range: Range, more?: FieldOptions) =>
  slider(label, path, range, { unit: '毫秒', stops: true, ...more })

/** A slider with two handles, stored as a list of the two numbers. */
export const between = (label: string, path: string, range: Range, unit: string, more?: Partial<Field>) =>
  plain('between')(label, path, { range, unit, ...more })

export const leadingInteger = (value: unknown) => Number.parseInt(String(value), 10) || 0
/** A slider whose number is stored with its unit, such as "20rpx". */
export const length = (label: string, path: string, range: Range, suffix = 'rpx', more?: FieldOptions) =>
  slider(label, path, range, {
    read: (record) => (record[path] === undefined ? undefined : leadingInteger(record[path])),
    write: (record, value) => writePath(record, path, `${value}${suffix}`),
    ...more,
  })

export const group = (label: string, rows: Field[], more?: FieldOptions) => plain('group')(label, '', { rows, ...more })
/** Sliders of one range under one label, by their row's title. */
export const sliders = (label: string, paths: Record<string, string>, range: Range, more?: FieldOptions) =>
  group(
    label,
    Object.entries(paths).map(([title, path]) => slider(title, path, range)),
    more,
  )
export const sidesOf = (name: string) => ({
  上: `${name}Top`,
  下: `${name}Bottom`,
  左: `${name}Left`,
  右: `${name}Right`,
})

/** A switch between two values of its own. */
export const either = (label: string, path: string, on: Option, off: Option, more?: FieldOptions) =>
  plain('switch')(label, path, { options: [on, off], ...more })
export const flag = (label: string, path: string, more?: FieldOptions) =>
  either(label, path, [true, '开启'], [false, '关闭'], more)

export const choice = (label: string, path: string, options: Field['options'], more?: FieldOptions) =>
  plain('choice')(label, path, { options, ...more })
export const toggles = (label: string, path: string, options: Field['options'], more?: Partial<Field>) =>
  plain('toggles')(label, path, { options, ...more })
/** Options whose values are texts, by value. */
export const named = (titles: Record<string, string>): Option[] => Object.entries(titles)

/** These fields show only while the condition holds, beside their own conditions. */
export const shownWhen = (condition: (record: DiyRecord) => unknown, ...fields: Field[]): Field[] =>
  fields.map((field) => ({ ...field, when: (record) => condition(record) && (field.when?.(record) ?? !field.when) }))
