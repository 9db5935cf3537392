import { getCurrentInstance, hasInjectionContext, inject, reactive, ref, shallowRef, toRaw } from 'vue'
import { matchedRouteKey, onBeforeRouteLeave } from 'vue-router'
import { RequestError, type ListResult } from './request'

export interface ListPaging { page: number; limit: number }

/** Where a tab keeps the page that its list was left on. main.ts hands it in. */
export const listMemory = {
  recall: (): Partial<ListPaging> | undefined => undefined,
  remember: (_paging: ListPaging): void => {},
}

interface ListOptions {
  /** Coming back to the tab shows the page that was left. Lists inside a picker or a dialog begin anew. */
  remembered?: boolean
  /** How long the mask stays after an answer, in milliseconds. */
  maskAfter?: number
}

const shortestMask = { screen: 200, picker: 50 }

/** One page of records at a time: the state behind every list screen and picker. */
export function useList<Row, Filters extends object = object>(
  fetchPage: (query: ListPaging & Filters) => Promise<ListResult<Row>>,
  filters = {} as Filters,
  { remembered = true, maskAfter = shortestMask[remembered ? 'screen' : 'picker'] }: ListOptions = {},
) {
  const listQuery = reactive({ page: 1, limit: 10, ...filters }) as ListPaging & Filters
  const list = shallowRef<Row[]>([])
  const total = ref(0)
  const listLoading = ref(false)
  let newest = 0
  let isReading = false
  let isOutdated = false

  if (remembered && getCurrentInstance() && hasInjectionContext() && inject(matchedRouteKey, undefined)?.value) {
    Object.assign(listQuery, listMemory.recall())
    onBeforeRouteLeave((to) => {
      if (!to.path.startsWith('/redirect')) listMemory.remember({ page: listQuery.page, limit: listQuery.limit })
    })
  }

  async function read(masked: boolean): Promise<void> {
    const mine = ++newest
    isReading = true
    if (masked) listLoading.value = true
    try {
      const answer = await fetchPage({ ...toRaw(listQuery) } as ListPaging & Filters) ?? {}
      if (mine !== newest) return
      const rows = answer.items ?? []
      const lastPage = Math.ceil((answer.total ?? 0) / listQuery.limit)
      if (!rows.length && lastPage > 0 && listQuery.page > lastPage) {
        listQuery.page = lastPage
        return await read(masked)
      }
      list.value = rows
      total.value = answer.total ?? 0
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    } finally {
      if (mine === newest) finish(mine)
    }
  }
  function finish(mine: number) {
    isReading = false
    setTimeout(() => { if (mine === newest) listLoading.value = false }, maskAfter)
    if (isOutdated) void refresh()
  }

  const load = () => read(true)

  /** Reads the page again under no mask, after a change made here: an older answer can't undo it on the screen. */
  const reload = () => read(false)

  /** Reads the page again after news from elsewhere: one reading at a time, however much happens meanwhile. */
  async function refresh(): Promise<void> {
    isOutdated = isReading
    if (!isReading) await reload()
  }

  function search() {
    listQuery.page = 1
    return load()
  }

  return { listQuery, list, total, listLoading, load, reload, refresh, search }
}
