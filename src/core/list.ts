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
}

const shortestMask = { screen: 200, picker: 50 }

/** One page of records at a time: the state behind every list screen and picker. */
export function useList<Row, Filters extends object = object>(
  fetchPage: (query: ListPaging & Filters) => Promise<ListResult<Row>>,
  filters = {} as Filters,
  { remembered = true }: ListOptions = {},
) {
  const listQuery = reactive({ page: 1, limit: 10, ...filters }) as ListPaging & Filters
  const list = shallowRef<Row[]>([])
  const total = ref(0)
  const listLoading = ref(false)
  let newest = 0

  if (remembered && getCurrentInstance() && hasInjectionContext() && inject(matchedRouteKey, undefined)?.value) {
    Object.assign(listQuery, listMemory.recall())
    onBeforeRouteLeave((to) => {
      if (!to.path.startsWith('/redirect')) listMemory.remember({ page: listQuery.page, limit: listQuery.limit })
    })
  }

  async function load(): Promise<void> {
    const mine = ++newest
    listLoading.value = true
    try {
      const answer = await fetchPage({ ...toRaw(listQuery) } as ListPaging & Filters) ?? {}
      if (mine !== newest) return
      const rows = answer.items ?? []
      const lastPage = Math.ceil((answer.total ?? 0) / listQuery.limit)
      if (!rows.length && lastPage > 0 && listQuery.page > lastPage) {
        listQuery.page = lastPage
        return await load()
      }
      list.value = rows
      total.value = answer.total ?? 0
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    } finally {
      if (mine === newest) setTimeout(() => { if (mine === newest) listLoading.value = false }, shortestMask[remembered ? 'screen' : 'picker'])
    }
  }

  function search() {
    listQuery.page = 1
    return load()
  }

  return { listQuery, list, total, listLoading, load, search }
}
