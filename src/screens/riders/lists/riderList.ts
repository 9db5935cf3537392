import { shallowRef } from 'vue'
import type { Deliverer, DelivererFilter } from '@/api/DeliveryApi'
import { actOnAll, isActingOn } from '@/core/action'
import { useList } from '@/core/list'
import { notifySuccess } from '@/core/notice'
import type { ListResult, Reply } from '@/core/request'

/** A rider in an owner's list. */
export type BoundRider = Deliverer & { bind_status: number }

type Filters = Omit<DelivererFilter, 'page' | 'limit'>

interface RiderListOptions {
  filters?: Filters
  /** Deletes the accounts, or unbinds them from the list's owner. */
  remove: (ids: number[]) => Promise<unknown>
  sorting?: { newestFirst?: string[]; lastingSorts?: string[] }
}

/** What the lists of riders share: filters from the address, ticks and removal. */
export function useRiderList(
  fetchRiders: (query: DelivererFilter) => Reply<ListResult<Deliverer>>,
  { filters, remove, sorting }: RiderListOptions,
) {
  const riders = useList<Deliverer, Filters>(
    // The back end knows 0 as "any" for the status, but not for the work state.
    (query) => fetchRiders({ ...query, is_rest: query.is_rest || undefined }),
    { keyword: '', status: undefined, is_rest: undefined, gender: undefined, ...filters },
    { fromAddress: true, ...sorting },
  )
  const ticked = shallowRef<Deliverer[]>([])

  async function changeTicked(send: (ids: number[]) => Promise<unknown>, done = '操作成功') {
    const rows = ticked.value.filter((row) => !isActingOn(row))
    if (!rows.length) return
    await actOnAll(rows, () => send(rows.map(({ id }) => id)))
    void riders.load()
    notifySuccess(done)
  }

  return {
    riders,
    ticked,
    changeTicked,
    removeTicked: () => changeTicked(remove),

    async removeRow(rider: Deliverer) {
      await remove([rider.id])
      riders.takeOut(rider)
      notifySuccess('删除成功')
    },
  }
}
