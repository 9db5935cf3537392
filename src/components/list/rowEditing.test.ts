// @vitest-environment happy-dom
import { createApp, h } from 'vue'
import { expect, it } from 'vitest'
import { RequestError } from '@/core/request'
import { provideFormHolder } from '../overlays/unsavedInput'
import { useRowEditing, type RowEditing } from './rowEditing'

interface Row {
  id: number
  sort?: number
  share: number
}

/** A table of two rows whose back end answers when told. */
function table() {
  // One entry for each call of `save`, in order. The promise stays pending until the test calls
  // `answer` or `refuse`, which leaves room to type during a save.
  const saves: { sent: [id: number, changes: object]; answer: () => void; refuse: () => void }[] = []
  const save = ({ id }: Row, changes: object) =>
    new Promise<void>((resolve, reject) =>
      saves.push({ sent: [id, changes], answer: resolve, refuse: () => reject(new RequestError('502')) }),
    )
  let editing!: RowEditing<Row, Omit<Row, 'id'>>
  let hasUnsavedInput!: () => boolean
  const Table = {
    setup: () => void (editing = useRowEditing({ fields: ({ sort, share }) => ({ sort, share }), save, done: '' })),
    render: () => null,
  }
  // The table has to be a child of the component that calls `provideFormHolder`, so that its typed
  // input is counted by that holder's `isChanged`. Mounting runs both setups at once, which is why
  // `editing` and `hasUnsavedInput` are set before `table` returns.
  const Drawer = { setup: () => void (hasUnsavedInput = provideFormHolder().isChanged), render: () => h(Table) }
  createApp(Drawer).mount(document.createElement('div'))
  return { saves, editing, hasUnsavedInput }
}

it('keeps what was typed through a reload, and sends only that, of one row', async () => {
  const { saves, editing, hasUnsavedInput } = table()
  const [row, neighbour]: Row[] = [
    { id: 1, sort: 1, share: 60 },
    { id: 2, sort: 1, share: 60 },
  ]
  editing.open(row!)
  // An open row has an entry without fields, which doesn't count as input.
  expect(hasUnsavedInput()).toBe(false)
  editing.draft(row!).sort = 3
  editing.open(neighbour!)
  editing.draft(neighbour!).share = 50

  // The same id in a new object, as after a reload. The typed sort 3 lies over it, while the
  // untouched share follows the new 35.
  const readAgain = { id: 1, sort: 1, share: 35 }
  expect({ ...editing.draft(readAgain) }).toEqual({ sort: 3, share: 35 })
  const saving = editing.save(readAgain)
  // The request is already recorded when `save` returns its promise, so it can be answered without
  // waiting first.
  saves[0]!.answer()
  await saving
  // Neither the share that changed from 60 to 35 by the reload nor the neighbour's typed 50 may be
  // sent along.
  expect(saves.map(({ sent }) => sent)).toEqual([[1, { sort: 3 }]])
  expect([editing.isOpen(row!), editing.isOpen(neighbour!)]).toEqual([false, true])
  expect(hasUnsavedInput()).toBe(true)
  editing.cancel(neighbour!)
  expect(hasUnsavedInput()).toBe(false)
})

it('stays open after a refusal, and with what was typed during the save', async () => {
  const { saves, editing } = table()
  const row: Row = { id: 1, sort: 1, share: 60 }
  editing.open(row)
  // Emptying keeps the key `sort` with the value undefined. Without the key there would be no
  // change to send, and `saves[0]` would not exist.
  editing.draft(row).sort = undefined
  const refused = editing.save(row)
  saves[0]!.refuse()
  // The promise resolves even for a refusal, so callers learn of it from the row that stays open.
  await refused
  expect([editing.isOpen(row), { ...editing.draft(row) }]).toEqual([true, { sort: undefined, share: 60 }])

  const saving = editing.save(row)
  // What was sent is a copy made before this line. After the answer only `sort` is dropped from
  // the changes, and the new share keeps the row open.
  editing.draft(row).share = 35
  saves[1]!.answer()
  await saving
  expect(editing.isOpen(row)).toBe(true)
  const last = editing.save(row)
  saves[2]!.answer()
  await last
  // The refusal took nothing away, so the second save repeats the first. The third has only the
  // share typed meanwhile.
  expect(saves.map(({ sent }) => sent[1])).toEqual([{ sort: undefined }, { sort: undefined }, { share: 35 }])
  expect(editing.isOpen(row)).toBe(false)
})

it('sends nothing that was typed and taken back', async () => {
  const { saves, editing } = table()
  const row: Row = { id: 1, sort: 1, share: 60 }
  editing.open(row)
  editing.draft(row).sort = 3
  // Setting the stored value again deletes the field from the changes. None are left, so `save`
  // closes the row without a request, and nothing has to be answered here.
  editing.draft(row).sort = 1
  await editing.save(row)
  expect([saves, editing.isOpen(row)]).toEqual([[], false])
})
