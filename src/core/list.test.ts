// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { announceConnectedAgain } from './connection'
import { startOfDay } from './dateRange'
import { useList, useLocalList, type ListPaging } from './list'
import { listMemory } from './listMemory'
import { asLeft } from './queryFilters'
import { RequestError, type ListResult } from './request'

vi.mock('./notice')

/** A back end that answers when told. */
function slowBackEnd() {
  const answers: { query: ListPaging; give: (items: string[], total?: number) => void; refuse: () => void }[] = []
  const fetchPage = (query: ListPaging) =>
    new Promise<ListResult<string>>((resolve, reject) => {
      // Kept in the order of sending, so `answers[0]` belongs to the first request, whichever is
      // settled first.
      answers.push({
        query,
        give: (items, total = items.length) => resolve({ items, total }),
        refuse: () => reject(new RequestError('502')),
      })
    })
  // Not remembered, the list needs neither a route nor a component around it, and its mask goes 50
  // ms after an answer.
  return { answers, list: useList(fetchPage, {}, { remembered: false }) }
}

it("shows the newest question's answer, whichever comes last", async () => {
  const { answers, list } = slowBackEnd()
  const both = [list.load(), list.search()]
  answers[1]!.give(['new'])
  // By now `search` has put its own request into `asked`, so this answer is dropped before it
  // touches the rows.
  answers[0]!.give(['old'])
  await Promise.all(both)
  expect(list.list.value).toEqual(['new'])
  // The mask is taken off by a timer that only the newest request starts, so it is still there
  // when both promises have resolved.
  await vi.waitFor(() => expect(list.listLoading.value).toBe(false))
})

it('steps back from a page that no longer exists', async () => {
  const { answers, list } = slowBackEnd()
  list.listQuery.page = 9
  const loading = list.load()
  // No rows, but a total of 21: with 10 rows a page the last page is ceil(21 / 10) = 3. The read
  // asks for it by itself, and `loading` resolves only after that second answer.
  answers[0]!.give([], 21)
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  expect(answers[1]!.query.page).toBe(3)
  answers[1]!.give(['last'], 21)
  await loading
  expect(list.list.value).toEqual(['last'])
})

it('reads once more after news, however many there were, and not for ever', async () => {
  const { answers, list } = slowBackEnd()
  void list.load()
  // Each call finds the first request under way and just marks it 'outdated'. `finish` then turns
  // all twenty into a single read.
  for (let news = 0; news < 20; news++) void list.refresh()
  expect(answers).toHaveLength(1)
  answers[0]!.give(['before'])
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  expect(list.list.value).toEqual(['before'])
  // What was asked for is shown at once, though more news is still being read.
  await vi.waitFor(() => expect(list.listLoading.value).toBe(false))
  // Nothing came in during the second request, so it isn't 'outdated' and its end starts no third
  // one. A failure leaves the rows as they were.
  answers[1]!.refuse()
  await vi.waitFor(() => expect(list.failed.value).toBe(true))
  expect([answers.length, list.list.value]).toEqual([2, ['before']])
})

it('keeps ticked rows that others push off the page, and drops those that are gone', async () => {
  let stored = Array.from({ length: 30 }, (_, at) => ({ id: 100 - at }))
  const fetchPage = vi.fn(async ({ page, limit }: ListPaging) => ({
    items: stored.slice((page - 1) * limit, page * limit),
    total: stored.length,
  }))
  const list = useList(fetchPage, { limit: 3 }, { remembered: false })
  await list.load()
  const ids = () => list.list.value.map(({ id }) => id)
  const [, second, third] = list.list.value
  let ticked = [second!, third!]
  // The list calls this function on each read, so assigning `ticked` anew below is enough to
  // change what is ticked.
  list.keepTicked(() => ticked)

  stored = [{ id: 102 }, { id: 101 }, ...stored]
  await list.refresh()
  // The page itself now holds 102, 101 and 100. Nothing that stood from 99 on is among them, so 99
  // and 98 count as pushed off, are looked up in a longer page of 100 rows and are put after the
  // others.
  expect(ids()).toEqual([102, 101, 100, 99, 98])
  stored = stored.filter(({ id }) => id !== 99)
  await list.reload()
  // 99 is looked for in the longer page too, but is no longer stored, so only 98 is kept.
  expect(ids()).toEqual([102, 101, 100, 98])

  ticked = []
  fetchPage.mockClear()
  await list.refresh()
  expect(ids()).toEqual([102, 101, 100])
  ticked = [list.list.value[1]!]
  stored = stored.filter(({ id }) => id !== 101)
  await list.reload()
  expect(ids()).toEqual([102, 100, 98])
  // One request for each of the two reads. Row 100 stood behind 101 and is still on the page, so
  // 101 can't have been pushed off: it is gone, and no longer page is asked for.
  expect(fetchPage).toHaveBeenCalledTimes(2)
})

it('lets no older answer undo a change made here', async () => {
  const { answers, list } = slowBackEnd()
  const reading = list.refresh()
  list.list.value = ['accepted']
  // This request takes the place of the first one, which was sent before the change and whose
  // answer would bring 'waiting' back.
  const again = list.reload()
  answers[0]!.give(['waiting'])
  await reading
  expect([list.list.value, list.listLoading.value]).toEqual([['accepted'], false])
  answers[1]!.give(['accepted', 'newer'])
  await again
  expect(list.list.value).toEqual(['accepted', 'newer'])
})

it('after a step, rows show their new state at once, but change places only when the pointer rests', async () => {
  vi.useFakeTimers()
  let stored = [{ id: 1 }, { id: 2 }, { id: 3 }] as { id: number; status?: number }[]
  const list = useList(async () => ({ items: stored, total: stored.length }), {}, { remembered: false, maskAfter: 0 })
  await list.load()
  // Lets the timer of 0 ms take the mask off. Under the mask `reloadAfterStep` reads as 'asked',
  // and the rows would move at once.
  await vi.advanceTimersByTimeAsync(0)
  stored = [{ id: 4 }, { id: 2, status: 1 }, { id: 1 }]
  // A mouse that has just moved isn't at rest, so the new order has to wait.
  window.dispatchEvent(new PointerEvent('pointermove', { pointerType: 'mouse' }))
  await list.reloadAfterStep()
  // The promise resolves as soon as the states are shown. Row 2 has its new status, row 3 stays
  // though it is no longer stored, and row 4 isn't there yet.
  expect(list.list.value).toEqual([{ id: 1 }, { id: 2, status: 1 }, { id: 3 }])
  await vi.advanceTimersByTimeAsync(600)
  expect(list.list.value).toEqual(stored)

  // So also when the step is taken while news wait for the pointer.
  stored = [{ id: 5 }, ...stored]
  window.dispatchEvent(new PointerEvent('pointermove', { pointerType: 'mouse' }))
  void list.refresh()
  await vi.advanceTimersByTimeAsync(0)
  // The news request still waits for the pointer and so counts as under way. `change` therefore
  // starts a step's read that replaces it, and row 5 must wait for the pointer again.
  list.change({ id: 4 }, { status: 1 })
  await vi.advanceTimersByTimeAsync(0)
  expect(list.list.value.map(({ id }) => id)).toEqual([4, 2, 1])
  await vi.advanceTimersByTimeAsync(600)
  expect(list.list.value).toEqual(stored)
  vi.useRealTimers()
})

describe('rows changed here', () => {
  interface Row {
    id: number
    status: number
  }
  const rows = (...ids: number[]): Row[] => ids.map((id) => ({ id, status: 1 }))

  // `pages` holds the rows of page 1, page 2 and so on. `asked` collects the page of each request,
  // which shows whether a change made here led to a read.
  function table(total: number | string, ...pages: Row[][]) {
    const asked: number[] = []
    const fetchPage = async ({ page }: ListPaging) => {
      asked.push(page)
      // Rows come as `list` instead of `items`, and the total may be text, which `useList` turns
      // into a number.
      return { list: pages[page - 1] ?? [], total: total as number }
    }
    return { asked, ...useList(fetchPage, {}, { remembered: false }) }
  }

  it('are known by their id, also after they were read anew', async () => {
    const { list, load, change, takeOut } = table(2, rows(1, 2))
    await load()
    const [first] = list.value
    await load()
    change(first!, { status: 2 })
    expect(list.value).toEqual([
      { id: 1, status: 2 },
      { id: 2, status: 1 },
    ])
    // `change` has put a new object in the place of `first`, so only the id still connects the
    // two.
    takeOut(first!)
    expect(list.value).toEqual(rows(2))
  })

  it('an emptied page is read again, an emptied list is not', async () => {
    const long = table(11, rows(1), rows(11))
    long.listQuery.page = 2
    await long.load()
    // The page is empty, but 11 + 0 - 1 = 10 rows are left on others, so page 2 is asked for again
    // at once. This is checked before the answer arrives.
    long.takeOut(...long.list.value)
    expect(long.asked).toEqual([2, 2])

    const short = table(1, rows(1))
    await short.load()
    // Here 1 + 0 - 1 = 0 rows are left, so there is nothing to read and the total is corrected in
    // place.
    short.takeOut(...short.list.value)
    expect([short.asked, short.list.value, short.total.value]).toEqual([[1], [], 0])
    short.append({ id: 3, status: 1 })
    expect(short.total.value).toBe(1)
  })

  // One of two shown rows is taken out, with 10 to a page. From 13 to 12 there are still two
  // pages, so the total is just lowered. From 11 to 10 the second page would vanish from the page
  // bar while its rows aren't shown here, so the total stays 11 until the new read has answered.
  it.each([
    ['of one page', 2, [1], 1],
    ['of as many pages as before', 13, [1], 12],
    ['that comes as text', '13', [1], 12],
    ['whose second page has moved up, by a read', 11, [1, 1], 11],
  ])('a row taken out corrects the total %s', async (_title, total, asked, left) => {
    const one = table(total, rows(1, 2))
    await one.load()
    one.takeOut(one.list.value[0]!)
    expect([one.asked, one.total.value]).toEqual([asked, left])
  })
})

describe('a row as it is stored now', () => {
  const filters = { status: 1 as number | undefined }
  function longList() {
    const stored = Array.from({ length: 250 }, (_, at) => ({ id: at + 1, status: 1, price: 5 }))
    const asked: unknown[] = []
    const fetchPage = async (query: ListPaging & typeof filters & { keyword?: string }) => {
      asked.push(query)
      // Every keyword finds nothing, so a read that took up the text typed since would miss the
      // row.
      const found = stored.filter(({ status }) => !query.keyword && (!query.status || status === query.status))
      const first = (query.page - 1) * query.limit
      // Copies, so that a later change to `stored` shows only in what is read after it.
      return { items: found.slice(first, first + query.limit).map((row) => ({ ...row })), total: found.length }
    }
    let keyword = ''
    const list = useList(fetchPage, filters, { remembered: false, extraQuery: () => ({ keyword }) })
    return { ...list, stored, asked, type: (text: string) => (keyword = text) }
  }

  it('is read with what the page was asked with, whatever has been typed since', async () => {
    const { load, latest, list, stored, asked, type } = longList()
    await load()
    type('typed')
    stored[0]!.price = 6
    expect(await latest(list.value[0]!)).toEqual({ id: 1, status: 1, price: 6 })
    // The load and one repetition of its question: the row is still on the page, so no search
    // through the other pages follows.
    expect(asked).toHaveLength(2)
  })

  it('is found after it has left the filter or the page, and reported only when it is gone', async () => {
    const { load, latest, stored, asked } = longList()
    await load()
    stored[239]!.status = 2
    expect(await latest({ id: 240 })).toEqual({ id: 240, status: 2, price: 5 })
    // The first two requests are the load and the repeated page, which doesn't hold row 240. The
    // search then goes without filters through pages of 100 and finds it on the third.
    expect(asked.slice(2)).toEqual([1, 2, 3].map((page) => ({ page, limit: 100 })))
    stored.splice(239, 1)
    // With 249 rows left the search ends when 100 + 100 + 49 are seen, and the row counts as
    // deleted.
    await expect(latest({ id: 240 })).rejects.toThrow('该记录已被删除')
  })

  it('is read by its id where that can be done', async () => {
    const fetchPage = vi.fn(async () => ({ items: [] as { id: number; price?: number }[] }))
    const readRow = async ({ id }: { id: number }) => ({ item: { id, price: 6 } })
    // With `readRow` no page is looked through. The empty answer of `fetchPage` would make
    // `latest` reject if it were used.
    const { latest } = useList(fetchPage, {}, { remembered: false, readRow })
    expect(await latest({ id: 3 })).toEqual({ id: 3, price: 6 })
    expect(fetchPage).not.toHaveBeenCalled()
  })
})

it('asks with what is chosen besides its filters, and follows an export that asks for something else', async () => {
  let keyword = 'a'
  const fetchPage = vi.fn(async (_query: ListPaging & { keyword: string }) => ({ items: [] }))
  const extraQuery = () => ({ keyword })
  const filters = { status: undefined as string | undefined }
  const { load, search, sort, listQuery, exportQuery } = useList(fetchPage, filters, {
    remembered: false,
    extraQuery,
    validate: () => (keyword === '?' ? '无效' : undefined),
  })
  await load()
  keyword = 'b'
  await search()
  await sort({ prop: 'id', order: 'ascending' })
  // Neither the page nor an emptied filter makes another question, so the export below starts no
  // search and page 3 stays.
  Object.assign(listQuery, { page: 3, status: '' })
  expect(exportQuery()).toMatchObject({ keyword: 'b' })
  expect(listQuery.page).toBe(3)
  keyword = 'c'
  expect(exportQuery()).toMatchObject({ keyword: 'c' })
  // Another keyword is another question: the list searches for it from page 1, which is the fourth
  // request.
  expect(listQuery.page).toBe(1)
  keyword = '?'
  // The export is refused before its question is compared or sent, so '?' never reaches
  // `fetchPage`.
  expect(exportQuery).toThrow()
  expect(fetchPage.mock.calls.map(([asked]) => asked.keyword)).toEqual(['a', 'b', 'b', 'c'])
})

it('a read that nobody asked for keeps the last question, whose period moves on at midnight', async () => {
  vi.useFakeTimers()
  const today = () => Math.floor(startOfDay() / 1000)
  let keyword = 'sought'
  // No rows with a total of 25 means three pages, so page 2 exists and the list doesn't step back
  // from it.
  const fetchPage = vi.fn(async (_query: ListPaging & { keyword: string; start_at: number }) => ({
    items: [],
    total: 25,
  }))
  const extraQuery = () => ({ keyword, start_at: today() })
  const list = useList(fetchPage, {}, { remembered: false, extraQuery })
  const asked = () => fetchPage.mock.calls.map(([one]) => [one.keyword, one.page, one.start_at]).splice(-1)[0]
  await list.load()
  keyword = 'half'
  // Text typed but not searched for stays out: the refresh repeats 'sought'.
  await list.refresh()
  expect(asked()).toEqual(['sought', 1, today()])

  // A question that was refused is the last one, too.
  fetchPage.mockRejectedValueOnce(new RequestError('502'))
  await list.search()
  list.listQuery.page = 2
  await list.turnPage()
  keyword = 'half typed'
  // The clock goes on by 0, 1 and then 2 days. After one day `start_at` has grown by 86400
  // seconds, just as far as midnight has moved, so `timesMovedOn` takes its new value. The keyword
  // differs too, but not by that amount, so 'half' stays.
  for (const days of [0, 1, 2]) {
    vi.setSystemTime(Date.now() + days * 86_400_000)
    await list.refresh()
    expect(asked()).toEqual(['half', 2, today()])
  }
  vi.useRealTimers()
})

it('a search that is refused leaves the page bar on the page that is shown', async () => {
  const fetchPage = vi.fn(async (_query: ListPaging) => ({ items: ['a'], total: 30 }))
  let problem = ''
  const { load, search, listQuery } = useList(
    fetchPage,
    {},
    { remembered: false, validate: () => problem || undefined },
  )
  listQuery.page = 3
  await load()
  problem = '请输入数字'
  // `search` has already set page 1 when `validate` refuses, so the page of the last question is
  // put back into `listQuery`.
  await search()
  expect([fetchPage.mock.calls.length, listQuery.page]).toEqual([1, 3])
})

it('pages, sizes and sorts what was searched: filters changed since wait for the next search', async () => {
  let day = 1
  const fetchPage = vi.fn(async (_query: object) => ({ items: [], total: 90 }))
  const options = {
    remembered: false,
    extraQuery: () => ({ day }),
    // Day 3 would stop a search. Reads that repeat the last question don't run this check, so they
    // still go out.
    validate: () => (day > 2 ? '请输入数字' : undefined),
  }
  const list = useList(fetchPage, { status: 1 }, options)
  await list.load()
  day = 3
  list.listQuery.status = 2
  Object.assign(list.listQuery, { page: 2, limit: 20 })
  // Page 2 and size 20 come from `listQuery`, while status 1 and day 1 come from the last
  // question.
  await list.turnPage()
  await list.sort({ prop: 'money', order: 'ascending' })
  await list.load()
  day = 2
  // Only now status 2 and day 2 are sent. The sort lives in `listQuery` as `sort_money` and
  // outlasts the search.
  await list.search()
  expect(fetchPage.mock.calls.map(([sent]) => sent)).toEqual([
    { page: 1, limit: 10, status: 1, day: 1 },
    { page: 2, limit: 20, status: 1, day: 1 },
    { page: 1, limit: 20, status: 1, day: 1, sort_money: 2 },
    { page: 1, limit: 20, status: 1, day: 1, sort_money: 2 },
    { page: 1, limit: 20, status: 2, day: 2, sort_money: 2 },
  ])
})

it('follows a link, also the same one again, but not a return to its tab', async () => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:any', component: {} }] })
  await router.push('/list?status=1&shop=7&safeToken=secret')
  const fetchPage = vi.fn(async (_query: object) => ({ items: [] }))
  const setup = () => {
    const { listQuery, load } = useList(fetchPage, { status: 0 }, { fromAddress: true })
    void load()
    // Set after the first question has been sent, to show that following a link goes back to page
    // 1 unless the address names another.
    listQuery.page = 3
    return () => h('div')
  }
  createApp({ setup }).use(router).mount(document.createElement('div'))

  async function go(address: string, state?: object) {
    // A router with its history in memory doesn't write the browser's `history.state`, so it is
    // set by hand before each step: as a left tab has it, or empty.
    history.replaceState(state, '')
    await router.push(address)
    await nextTick()
  }
  await go('/other?status=9')
  await go('/list?shop=7&status=1', asLeft('/list?shop=7&status=1'))
  await go('/other')
  for (const address of ['/list?shop=7&status=1', '/list?status=2&page=4', '/list', '/other', '/list'])
    await go(address)
  // Expected are the first load and three links. The other screen's address, the return marked by
  // `asLeft` and the last '/list', which brings nothing new after '/other', ask for nothing. A
  // filter that the new address lacks falls back: `shop` disappears and `status` becomes 0.
  expect(fetchPage.mock.calls.map(([sent]) => sent)).toEqual([
    { page: 1, limit: 10, status: 1, shop: '7' },
    { page: 1, limit: 10, status: 1, shop: '7' },
    { page: 4, limit: 10, status: 2 },
    { page: 1, limit: 10, status: 0 },
  ])
})

// The new list starts with its initial filters and compares them with the question it was left
// with. An emptied keyword counts as not set, so page 3 still fits. With status 2 or a sort, page
// 3 held other rows, so page 1 is read. The size of 20 is kept in each case.
it.each([
  { left: 'as it began', change: () => {}, page: 3 },
  { left: 'with an emptied keyword', change: (list: Logs) => (list.listQuery.keyword = ''), page: 3 },
  { left: 'with another filter', change: (list: Logs) => (list.listQuery.status = 2), page: 1 },
  { left: 'in another order', change: (list: Logs) => list.sort({ prop: 'money', order: 'ascending' }), page: 1 },
])('created anew, a list left $left begins at page $page in its page size', async ({ change, page }) => {
  const memory = vi.spyOn(listMemory, 'remember')
  // Gives back what was last remembered, and undefined when the list is created for the first
  // time.
  vi.spyOn(listMemory, 'recall').mockImplementation(() => memory.mock.lastCall?.[0])
  const fetchPage = vi.fn(async (_query: object) => ({ items: [], total: 0 }))
  let list: Logs
  const setup = () => {
    list = useList(fetchPage, { status: 1, keyword: undefined as string | undefined })
    void list.load()
    return () => h('div')
  }
  const routes = [
    { path: '/list', component: { setup } },
    { path: '/other', component: { render: () => h('div') } },
  ]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/list')
  // `rememberPage` needs a matched route to notice that it is left, so the list is created inside
  // a RouterView.
  createApp(RouterView).use(router).mount(document.createElement('div'))
  await change(list!)
  await list!.search()
  Object.assign(list!.listQuery, { page: 3, limit: 20 })
  await list!.turnPage()
  await router.push('/other')
  await router.push('/list')
  await vi.waitFor(() => expect(fetchPage).toHaveBeenLastCalledWith({ page, limit: 20, status: 1, keyword: undefined }))
  vi.restoreAllMocks()
})
type Logs = ReturnType<typeof useList<never, { status: number; keyword?: string }>>

/**
 * Remembered lists reread by default; another list that stands on a page has to ask for it.
 */
const onPages = [{}, { remembered: false, rereads: true }]
it.each(onPages)('is read again after a dropped connection, calmly under the pointer: %o', async (options) => {
  vi.useFakeTimers()
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const fetchPage = vi.fn<() => Promise<ListResult<string>>>().mockResolvedValue({ items: ['old'], total: 1 })
  let list: ReturnType<typeof useList<string>>
  const setup = () => {
    list = useList(fetchPage, {}, options)
    return () => h('div')
  }
  const app = createApp({ setup }).use(router)
  app.mount(document.createElement('div'))
  // A list that was never read has no question to repeat, and the connection's return would lead
  // to no request.
  await list!.load()
  // The first round brings a new row. In the second the read fails, so that row stays and `failed`
  // is set.
  for (const [answer, shown] of [
    [async () => ({ items: ['new'], total: 1 }), ['new', false]],
    [() => Promise.reject(new RequestError('502')), ['new', true]],
  ] as const) {
    const before = [list!.list.value[0], list!.failed.value]
    fetchPage.mockImplementationOnce(answer)
    window.dispatchEvent(new PointerEvent('pointermove', { pointerType: 'mouse' }))
    announceConnectedAgain()
    await vi.advanceTimersByTimeAsync(300)
    // The answer is there, but the mouse moved 300 ms ago. A failure waits as well, because its
    // warning would shift the rows.
    expect([list!.list.value[0], list!.failed.value]).toEqual(before)
    await vi.advanceTimersByTimeAsync(300)
    expect([list!.list.value[0], list!.failed.value]).toEqual(shown)
  }
  app.unmount()
  vi.useRealTimers()
})

it('pages rows at hand, and steps back when the last page empties', async () => {
  const rows = ref([1, 2, 3])
  const { listQuery, list, total } = useLocalList(() => rows.value, { limit: 2 })
  listQuery.page = 2
  expect([list.value, total.value]).toEqual([[3], 3])
  rows.value.pop()
  // `list` is computed, but the page is corrected by a watcher that runs after the change: two
  // rows of size 2 make one page, so page 2 becomes 1.
  await nextTick()
  expect([listQuery.page, list.value]).toEqual([1, [1, 2]])
})
