import type { ListState } from './list'

/**
 * For an `EditDrawer`. A row that has been listed for a while would undo what another window has changed since. `toForm`
 * adapts the row where the drawer edits it in another form.
 */
export const latestRow =
  <Row extends { id?: number }, Form = Row>(
    { list, failed, reread }: Pick<ListState<Row>, 'list' | 'failed'> & { reread: () => Promise<void> },
    toForm = (row: Row) => row as unknown as Form,
  ) =>
  async ({ id }: { id?: number }) => {
    await reread()
    const latest = failed.value ? undefined : list.value.find((row) => row.id === id)
    return { item: latest && toForm(latest) }
  }
