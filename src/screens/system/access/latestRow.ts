import type { ListState } from '@/core/list'

/** For an `EditDrawer`. A row that has been listed for a while would give back rights that were taken away since. */
export const latestRow =
  <Row extends { id: number }>({ list, failed, load }: ListState<Row>) =>
  async ({ id }: { id?: number }) => {
    await load()
    return { item: failed.value ? undefined : list.value.find((row) => row.id === id) }
  }
