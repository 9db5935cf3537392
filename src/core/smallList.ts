import { shallowRef } from 'vue'
import { useList, type ListAnswer } from './list'
import { notifySuccess } from './notice'
import type { Reply } from './request'

interface SmallListRequests<Row> {
  /** Answers with all rows at once. */
  fetch: () => Reply<ListAnswer<Row>>
  create: (row: Row) => Reply<{ id?: number }>
  update: (row: Row) => Promise<unknown>
  remove: (row: { id: number }) => Promise<unknown>
}

/** A list without pages that is read once and then changed in place. Bind `edited` and `save` to an EditDrawer. */
export function useSmallList<Row extends { id: number }>(
  requests: SmallListRequests<Row>,
  { removed = '删除成功' } = {},
) {
  const rows = useList(() => requests.fetch())
  const edited = shallowRef<Row>()

  async function save(row: Row) {
    if (row.id) {
      await requests.update(row)
      return rows.change(row, row)
    }
    const id = (await requests.create(row))?.id
    if (id) rows.append({ ...row, id })
    else void rows.reload()
  }

  async function remove(row: Row) {
    await requests.remove({ id: row.id })
    rows.takeOut(row)
    notifySuccess(removed)
  }

  void rows.load()
  return { rows, edited, save, remove }
}
