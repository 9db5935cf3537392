import { isSameRichText } from './richText'

/**
 * Lays what was changed here over what is stored now, so that a save takes nothing back that was saved elsewhere since.
 * Rows with an `id` are told apart by it, wherever they stand; rows without one only by their place. Of a list of plain
 * values, such as ticked boxes, only those added or taken out here change.
 */
export interface MergeRules {
  /** By a list's field: what tells its rows apart where they have no id, such as a tier's threshold. */
  rowKeys?: Readonly<Record<string, readonly string[]>>
  /**
   * Fields that mean something only together, such as an offer's kind and its value: 7 may be seven tenths of the price or
   * seven yuan. They are taken from one side, or not joined. Where they differ in one field alone, that is a list which
   * both sides have changed, and joined as any other.
   */
  tied?: readonly (readonly string[])[]
  /** The same for inner records of one name, where the record around them has fields of these names too. */
  tiedIn?: Readonly<Record<string, readonly (readonly string[])[]>>
}

export interface Merged<Value> {
  /** At a conflict it holds what is stored. */
  merged: Value
  /** Something was changed here and elsewhere in a way that can't be joined: show `merged` and send nothing. */
  hasConflict: boolean
}

/** `latest` with the changes that lead from `before` to `edited`. */
export type Merger<Value> = (latest: Value, before: Value, edited: Value) => Merged<Value>

export const conflictNotice = '其他窗口刚修改了同一内容，现已显示最新数据，请核对后再保存'

/** What was changed on both sides is as it is here. */
export function mergeChanges<Value>(
  latest: Value,
  before: Value,
  edited: Value,
  rules: MergeRules = {},
): Merged<Value> {
  const merge = { rules, hasConflict: false }
  const merged = mergeValue(merge, '', latest, before, edited) as Value
  return { merged, hasConflict: merge.hasConflict }
}

interface Merge {
  rules: MergeRules
  hasConflict: boolean
}
type Fields = Record<string, unknown>

export const isNumeric = (value: unknown) =>
  typeof value === 'number' || (typeof value === 'string' && !!value.trim() && !Number.isNaN(Number(value)))

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Date)

/**
 * Compares as JSON would, whatever the order of the fields. An amount may be stored as text ("5.00"), and what is missing
 * as null. A `guid` doesn't count: editors of lists give their rows a new one as they appear.
 */
export function isSame(one: unknown, other: unknown): boolean {
  if (one === other || (one ?? null) === (other ?? null)) return true
  if (typeof one !== typeof other && isNumeric(one) && isNumeric(other)) return Number(one) === Number(other)
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((value, at) => isSame(value ?? null, other[at] ?? null))
  if (isRecord(one) && isRecord(other))
    return Object.keys({ ...one, ...other }).every((field) => field === 'guid' || isSame(one[field], other[field]))
  return JSON.stringify(one) === JSON.stringify(other)
}

/** Whether `now` is what was sent: the back end gives new rows their ids, and may add fields. */
export function isSavedAs(sent: unknown, now: unknown): boolean {
  if (Array.isArray(sent) && Array.isArray(now))
    return sent.length === now.length && sent.every((value, at) => isSavedAs(value, now[at]))
  if (!isRecord(sent) || !isRecord(now)) return isSame(sent, now) || isSameRichText(sent, now)
  const isEqual = ([field, value]: [string, unknown]) =>
    field === 'guid' || (field === 'id' && !value) || isSavedAs(value, now[field])
  return Object.entries(sent).every(isEqual)
}

/** Whether the rows that were new in the lists that were sent are stored, though other rows may have changed since. */
export function hasNewRows(sent: unknown, before: unknown, now: unknown): boolean {
  if (isRecord(sent) && isRecord(now))
    return Object.keys(sent).some((field) => hasNewRows(sent[field], isRecord(before) && before[field], now[field]))
  if (![sent, now].every((list) => Array.isArray(list) && list.every(isRecord))) return false
  const added = addedRows(now as Fields[], (Array.isArray(before) ? before : []) as Fields[])
  return (sent as Fields[]).some((row) => !row.id && added.some((one) => isSavedAs(row, one)))
}

function mergeValue(merge: Merge, field: string, latest: unknown, before: unknown, edited: unknown): unknown {
  if (isSame(edited, before) || isSame(edited, latest)) return latest
  if (isSame(latest, before)) return edited
  if (isRecord(latest) && isRecord(edited))
    return mergeFields(merge, field, latest, isRecord(before) ? before : {}, edited)
  if (!Array.isArray(latest) || !Array.isArray(edited)) return edited
  const rowsBefore: unknown[] = Array.isArray(before) ? before : []
  if ([...latest, ...rowsBefore, ...edited].every(isRecord))
    return mergeRows(merge, field, latest as Fields[], rowsBefore as Fields[], edited as Fields[])
  return [latest, rowsBefore, edited].every(isSet) && !isPositional(latest, rowsBefore, edited)
    ? mergeSet(latest, rowsBefore, edited)
    : edited
}

const isSet = (list: unknown[]) => new Set(list).size === list.length && !list.some((value) => value instanceof Object)
/** A range or a place on the map: each number, date or time means something by where it stands. */
const isPositional = (...lists: unknown[][]) => lists.every((list) => list.length === 2 && list.every(isMeasure))
const isMeasure = (value: unknown) => typeof value === 'number' || /^\d[\d:./ -]*$/.test(String(value))

function mergeFields(merge: Merge, name: string, latest: Fields, before: Fields, edited: Fields) {
  const merged = { ...latest }
  for (const field of new Set([...Object.keys(before), ...Object.keys(edited)])) {
    if (isSame(edited[field], before[field])) continue
    if (field in edited) merged[field] = mergeValue(merge, field, latest[field], before[field], edited[field])
    else delete merged[field]
  }
  const { tied = [], tiedIn } = merge.rules
  const ties = [...tied, ...(tiedIn?.[name] ?? [])]
  const isMixed = (fields: readonly string[]) => {
    const isFrom = (side: Fields) => fields.every((field) => isSame(merged[field], side[field]))
    const isOneKind = fields.filter((field) => !isSame(latest[field], edited[field])).length < 2
    return !isOneKind && !isFrom(latest) && !isFrom(edited)
  }
  // A field that is put back may stand in another tie too, which is mixed only then.
  for (let mixed = ties.find(isMixed); mixed; mixed = ties.find(isMixed)) {
    merge.hasConflict = true
    for (const field of mixed) merged[field] = latest[field]
  }
  return merged
}

function mergeSet(latest: unknown[], before: unknown[], edited: unknown[]) {
  return joinOrders(latest, before, edited).filter((value) =>
    before.includes(value) ? latest.includes(value) && edited.includes(value) : true,
  )
}

function mergeRows(merge: Merge, field: string, latest: Fields[], given: Fields[], typed: Fields[]): Fields[] {
  const [before, edited] = withNewIds(latest, given, typed)
  const keyOf = (row: Fields) => {
    if (row.id) return String(row.id)
    const names = merge.rules.rowKeys?.[field]
    return names && JSON.stringify(names.map((name) => row[name]))
  }
  const [latestRows, rowsBefore] = [rowsByKey(latest, keyOf), rowsByKey(before, keyOf)]
  if (!latestRows || !rowsBefore) return mergeRowsInPlace(merge, latest, before, edited)

  const editedRows = new Map<unknown, Fields>()
  // New rows have no key yet, or that of a row which was copied: each counts for itself.
  for (const row of edited) {
    const key = keyOf(row)
    editedRows.set(key === undefined || editedRows.has(key) ? Symbol() : key, row)
  }

  const merged = new Map<unknown, Fields>()
  for (const key of joinOrders([...latestRows.keys()], [...rowsBefore.keys()], [...editedRows.keys()])) {
    const [now, was, row] = [latestRows.get(key), rowsBefore.get(key), editedRows.get(key)]
    if (row && now) merged.set(key, mergeFields(merge, field, now, was ?? {}, row))
    else if (row && !was) merged.set(key, row)
    else if (now && !was) merged.set(key, now)
    // Deleted elsewhere and changed here, or a threshold replaced here whose terms were changed elsewhere.
    else if (row ? !isSame(row, was) : now && !now.id && !isSame(now, was)) return conflict(merge, latest)
  }
  return [...merged.values()]
}

/** Gives rows that were saved as new ones the ids under which they are stored. */
function withNewIds(latest: Fields[], before: Fields[], edited: Fields[]): [before: Fields[], edited: Fields[]] {
  const added = addedRows(latest, before)
  const [given, typed] = [[...before], [...edited]]
  for (const [at, row] of before.entries()) {
    const saved = row.id ? undefined : added.find((now) => isSavedAs(row, now))
    if (!saved) continue
    added.splice(added.indexOf(saved), 1)
    const { id } = saved
    given[at] = { ...row, id }
    // One that was typed on in is found by its place.
    const same = typed.findIndex((one) => !one.id && isSame(one, row))
    const place = same < 0 && typed[at] && !typed[at].id ? at : same
    if (place >= 0) typed[place] = { ...typed[place], id }
  }
  return [given, typed]
}

/** The stored rows with ids that were not there before. */
function addedRows(latest: readonly Fields[], before: readonly Fields[]) {
  const known = new Set(before.map(({ id }) => id))
  return latest.filter(({ id }) => id && !known.has(id))
}

/** Nothing when not every row has a key of its own. */
function rowsByKey(rows: Fields[], keyOf: (row: Fields) => string | undefined) {
  const byKey = new Map<unknown, Fields>(rows.map((row) => [keyOf(row), row]))
  return byKey.size === rows.length && !byKey.has(undefined) ? byKey : undefined
}

/** The stored order, unless rows were moved here. A row that only the other side has stands behind its neighbour. */
function joinOrders(latest: unknown[], before: unknown[], edited: unknown[]) {
  const isMoved = !isSame(
    before.filter((key) => edited.includes(key)),
    edited.filter((key) => before.includes(key)),
  )
  const [order, others] = isMoved ? [[...edited], latest] : [[...latest], edited]
  others.forEach((key, at) => {
    if (!order.includes(key)) order.splice(at ? order.indexOf(others[at - 1]) + 1 : 0, 0, key)
  })
  // Rows deleted on both sides are asked for too, and have nothing to give.
  return [...order, ...before.filter((key) => !order.includes(key))]
}

/** Without keys a row is the same one only as long as no row was added or removed, and one side left it alone. */
function mergeRowsInPlace(merge: Merge, latest: Fields[], before: Fields[], edited: Fields[]) {
  const isInPlace = latest.length === before.length && edited.length === before.length
  const isOneSided = (row: Fields, at: number) => isSame(row, before[at]) || isSame(latest[at], before[at])
  if (!isInPlace || !edited.every(isOneSided)) return conflict(merge, latest)
  return edited.map((row, at) => (isSame(row, before[at]) ? latest[at]! : row))
}

function conflict(merge: Merge, latest: Fields[]) {
  merge.hasConflict = true
  return latest
}
