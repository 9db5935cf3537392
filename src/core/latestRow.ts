import type { ListState } from './list'

/** For an `EditDrawer`. A row that has been listed for a while would undo what another window has changed since. */
export const latestRow =
  <Row extends { id?: number }>({ list, failed, load }: Pick<ListState<Row>, 'list' | 'failed' | 'load'>) =>
  async ({ id }: { id?: number }) => {
    await load()
    return { item: failed.value ? undefined : list.value.find((row) => row.id === id) }
  }
