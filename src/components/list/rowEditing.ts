import { reactive, watch } from 'vue'
import { useAction } from '@/core/action'
import type { ListState } from '@/core/list'
import { isSame } from '@/core/merge'
import { notifySuccess } from '@/core/notice'
import type { PermissionCode } from '@/core/permissionCodes'
import { deletedNotice, notifyProblem, type RecordProblem } from '@/core/record'
import { RequestError } from '@/core/request'
import { elPermission } from '@/store/access'
import { permitted } from '../actions/permitted'
import { useHeldInput } from '../forms/heldInput'

/** What `EditableCell` and `RowEditButtons` need. */
export interface RowEditing<Row, Fields> {
  isOpen: (row: Row) => boolean
  open: (row: Row) => void
  /** The row's fields with what was typed, to be bound to its inputs. */
  draft: (row: Row) => Fields
  /** Drops what was typed and closes the row. */
  cancel: (row: Row) => void
  /** Saves what was typed. The row stays open if that is refused. */
  save: (row: Row) => Promise<unknown>
  maySave: () => boolean
}

interface RowEditingOptions<Row, Fields> {
  /** The fields that are edited, as the row has them. */
  fields: (row: Row) => Fields
  /** Stores what was changed, over the rest of the row as it is stored now. An emptied field is there and undefined. */
  save: (row: Row, changes: Partial<Fields>) => Promise<unknown>
  /** Runs before `save`. A returned problem is shown in a notice, and nothing is sent. */
  check?: (row: Row, changes: Partial<Fields>) => RecordProblem | undefined
  /** One of these permission codes is needed to save. */
  needs?: PermissionCode[]
  done?: string
  /** What tells rows apart where they have no `id`. */
  keyOf?: (row: Row) => unknown
  /** The `useList` that shows the rows: what was typed into one goes when it was deleted elsewhere. */
  list?: Pick<ListState<Row>, 'list' | 'pageTurns'> & { latest: (row: Row) => Promise<unknown> }
}

/**
 * Editing in the rows of a table, for `EditableCell` and `RowEditButtons`. What was typed stays apart from the rows:
 * these may be read again at any time, and a save sends only the changes of its own row.
 */
export function useRowEditing<Row extends object, Fields extends object>({
  fields,
  save: store,
  check,
  needs = [],
  done = '修改成功',
  keyOf = (row) => Reflect.get(row, 'id'),
  list,
}: RowEditingOptions<Row, Fields>): RowEditing<Row, Fields> {
  /** By row; one with an entry is open. */
  const typed = reactive(new Map()) as Map<unknown, Partial<Fields>>
  const changesOf = (row: Row) => (typed.get(keyOf(row)) ?? {}) as Partial<Fields>

  function draft(row: Row): Fields {
    const [stored, changes] = [fields(row), changesOf(row)]
    return new Proxy(stored, {
      get: (_, field) => Reflect.get(field in changes ? changes : stored, field),
      set: (_, field, value) =>
        isSame(value, Reflect.get(stored, field))
          ? Reflect.deleteProperty(changes, field)
          : Reflect.set(changes, field, value),
    })
  }

  const isOpen = (row: Row) => typed.has(keyOf(row))
  function cancel(row: Row) {
    typed.delete(keyOf(row))
  }

  /** A row that has only left the page or the filter keeps what was typed. */
  async function dropIfDeleted(row: Row) {
    try {
      await list!.latest(row)
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      if (error.message === deletedNotice) cancel(row)
    }
  }
  let pageTurns = list?.pageTurns.value
  if (list)
    watch(list.list, (rows, before) => {
      const isSamePage = pageTurns === list.pageTurns.value
      pageTurns = list.pageTurns.value
      const listed = new Set(rows.map(keyOf))
      if (isSamePage) for (const row of before) if (isOpen(row) && !listed.has(keyOf(row))) void dropIfDeleted(row)
    })

  async function saveChanges(row: Row) {
    if (needs.length && !permitted(needs)) return
    const sent = { ...changesOf(row) }
    const problem = check?.(row, sent)
    if (problem) return notifyProblem(problem)
    if (Object.keys(sent).length) {
      await store(row, sent)
      notifySuccess(done)
    }
    // What was typed during the save is still to be saved.
    const changes = changesOf(row)
    for (const field of Object.keys(sent) as (keyof Fields)[])
      if (isSame(changes[field], sent[field])) delete changes[field]
    if (!Object.keys(changes).length) cancel(row)
  }

  // An emptied field is undefined, which JSON would leave out.
  const current = () => JSON.stringify([...typed], (_, value: unknown) => value ?? null)
  useHeldInput({
    isReady: () => true,
    isChanged: () => [...typed.values()].some((changes) => Object.keys(changes).length > 0),
    stored: () => '[]',
    current,
    show({ edited }) {
      for (const [key, changes] of JSON.parse(edited) as [unknown, Partial<Fields>][]) typed.set(key, changes)
    },
  })

  return {
    draft,
    cancel,
    open: (row: Row) => void (typed.has(keyOf(row)) || typed.set(keyOf(row), {})),
    isOpen,
    maySave: () => !needs.length || elPermission(needs),
    save: useAction(saveChanges, undefined, (row) => row).act,
  }
}
