// @vitest-environment happy-dom
import fc from 'fast-check'
import { expect, it, vi } from 'vitest'
import { createApp, h, KeepAlive, nextTick, ref } from 'vue'
import { announceConnectedAgain } from './connection'
import { useList, type ListPaging } from './list'
import { LostAnswer, RequestError, type ListResult } from './request'
import { showPresentState } from './refusals'

// Vitest lifts this call above the imports, so the modules loaded there already get the mocked
// notice.
vi.mock('./notice')

/** A list under the hands of a person, while others change its records and the back end answers in any order. */
interface Row {
  id: number
  kind: number
  /**
   * A number, so that expectTruth can tell an older name from a newer one by size.
   */
  name: number
}
interface Query extends ListPaging {
  /**
   * 0 asks for all kinds; the stored rows have kind 1 or 2.
   */
  kind: number
}
type Step =
  | { do: 'choose a filter'; kind: number }
  | { do: 'search' | 'come back to the tab' | 'reconnect' | 'export' }
  | { do: 'turn the page'; page: number }
  | { do: 'change the page size'; limit: number }
  | { do: 'delete' | 'rename' | 'rename elsewhere' | 'delete elsewhere' | 'act on a row that is gone'; at: number }
  | { do: 'answer' | 'refuse'; request: number }

/**
 * A name given twice comes up twice as often: of four draws at the last entry below, about three
 * answer and one refuses. The type parameter keeps the names literal, so that the records fit
 * Step.
 */
const is = <Name extends string>(...names: Name[]) => fc.constantFrom(...names)
const step: fc.Arbitrary<Step> = fc.oneof(
  { weight: 2, arbitrary: fc.record({ do: is('choose a filter'), kind: fc.nat(2) }) },
  { weight: 4, arbitrary: fc.record({ do: is('search', 'come back to the tab', 'reconnect', 'export') }) },
  { weight: 2, arbitrary: fc.record({ do: is('turn the page'), page: fc.integer({ min: 1, max: 4 }) }) },
  { weight: 1, arbitrary: fc.record({ do: is('change the page size'), limit: fc.constantFrom(2, 5) }) },
  {
    weight: 5,
    arbitrary: fc.record({
      do: is('delete', 'delete', 'rename', 'rename elsewhere', 'delete elsewhere', 'act on a row that is gone'),
      at: fc.nat(6),
    }),
  },
  { weight: 6, arbitrary: fc.record({ do: is('answer', 'answer', 'answer', 'refuse'), request: fc.nat(3) }) },
)

const maskAfter = 200
/**
 * setImmediate stays real while setTimeout is faked, so this lets pending promise callbacks run
 * without moving the mask's clock.
 */
const settled = () => new Promise((resolve) => setImmediate(resolve))

async function play(steps: Step[]) {
  let stored: Row[] = Array.from({ length: 7 }, (_, at) => ({ id: at + 1, kind: 1 + (at % 2), name: 0 }))
  // With 7 rows, kind 1 has the ids 1, 3, 5 and 7, so its page 2 at limit 2 holds 5 and 7. A page
  // past the end is empty but still tells the total.
  const found = ({ kind, page, limit }: Query) => {
    const rows = stored.filter((row) => !kind || row.kind === kind)
    return { items: rows.slice((page - 1) * limit, page * limit), total: rows.length }
  }

  const requests: { query: Query; give?: () => void; refuse: () => void; isAnswered?: boolean; isRefused?: boolean }[] =
    []
  const fetchPage = (query: Query) =>
    new Promise<ListResult<Row>>((resolve, reject) => {
      // The answer is fixed when the request goes out, not when it is given. A rename or deletion
      // in between therefore makes it stale, which is what the list has to cope with.
      const answer = structuredClone(found(query))
      const request: (typeof requests)[number] = {
        query: { ...query },
        give() {
          request.isAnswered = true
          resolve(answer)
        },
        refuse() {
          // A refusal counts as answered too, or the request would stay among the open ones and
          // the closing loop would never end.
          request.isAnswered = request.isRefused = true
          reject(new RequestError('502'))
        },
      }
      requests.push(request)
    })

  let list!: ReturnType<typeof useList<Row, { limit: number; kind: number }>>
  const List = {
    setup() {
      list = useList(fetchPage, { limit: 2, kind: 0 }, { remembered: false, rereads: true, maskAfter })
      void list.load()
      return () => null
    },
  }
  const isShown = ref(true)
  // KeepAlive only deactivates List while the other element is shown, so setup runs once and
  // `list` stays the same object throughout a story.
  const app = createApp(() => h(KeepAlive, () => (isShown.value ? h(List) : h('i'))))
  app.mount(document.createElement('div'))

  /** The kind that was searched last. */
  let asked = 0
  /** The request from which on an answer ends the waiting of whoever asked. */
  let awaited = 0
  const renamed = new Map<number, number>()
  const gone = new Set<number>()
  // With an empty list the index is NaN and the row undefined; take then leaves such a step out.
  const rowAt = (at: number) => list.list.value[at % list.list.value.length]
  // With awaited at 2, an answer to request 1 changes nothing, but one to request 2 or 3 ends the
  // wait.
  const isAwaited = () => !requests.slice(awaited).some((request) => request.isAnswered)

  async function take(step: Step) {
    const row = 'at' in step ? rowAt(step.at) : undefined
    const before = requests.length
    // Choosing alone doesn't ask: `asked` keeps the old kind until a search or an export, even
    // when a page is turned in between.
    if (step.do === 'choose a filter') list.listQuery.kind = step.kind
    else if (step.do === 'search' || step.do === 'export') {
      if (step.do === 'search') void list.search()
      else list.exportQuery()
      if (requests.length > before) awaited = before
      asked = list.listQuery.kind
    } else if (step.do === 'turn the page' || step.do === 'change the page size') {
      Object.assign(list.listQuery, 'page' in step ? { page: step.page } : { limit: step.limit })
      void list.turnPage()
      awaited = before
    } else if (step.do === 'come back to the tab') {
      isShown.value = false
      // Without this tick Vue would see no change between the two values, and the list would never
      // be left.
      await nextTick()
      // On the other screen each record got a new name.
      stored = stored.map((one) => ({ ...one, name: one.name + 1 }))
      isShown.value = true
      await nextTick()
    } else if (step.do === 'reconnect') announceConnectedAgain()
    else if (step.do === 'answer' || step.do === 'refuse') {
      const open = requests.filter((request) => !request.isAnswered)
      // Counts among the open requests only, so answers come in any order: 3 with two open picks
      // the second. With none open nothing happens.
      const request = open[step.request % open.length]
      if (step.do === 'answer') request?.give!()
      else request?.refuse()
    } else if (!row) return
    else if (step.do === 'rename' || step.do === 'rename elsewhere') {
      const name = row.name + 1
      stored = stored.map((one) => (one.id === row.id ? { ...one, name } : one))
      if (step.do === 'rename elsewhere') void list.refresh()
      else {
        list.change(row, { name })
        renamed.set(row.id, name)
      }
    } else {
      stored = stored.filter(({ id }) => id !== row.id)
      if (step.do === 'delete') {
        // Only deletions made here are noted. A row deleted elsewhere may stay in view until the
        // list has read again.
        gone.add(row.id)
        list.takeOut(row)
      } else if (step.do === 'delete elsewhere') void list.refresh()
      else showPresentState(new LostAnswer(''))
    }
  }

  function expectTruth() {
    const shown = list.list.value
    for (const { id, name } of shown) {
      expect(gone, 'a row deleted here stays away').not.toContain(id)
      // At least, not exactly, because coming back to the tab raises all names further.
      expect(name, 'a name given here stays').toBeGreaterThanOrEqual(renamed.get(id) ?? 0)
    }
    if (isAwaited()) expect(list.listLoading.value, 'whoever asked sees the mask until the answer').toBe(true)
  }

  for (const one of steps) {
    await take(one)
    await settled()
    expectTruth()
  }

  // Searches anew each time, so requests sent in response to an answer are answered as well.
  for (let open; (open = requests.find((request) => !request.isAnswered));) {
    open.give!()
    await settled()
    expectTruth()
  }
  vi.advanceTimersByTime(maskAfter)
  const { kind: _, ...paging } = list.listQuery
  // Takes the paging as the list now has it, but the kind last asked for: a filter chosen
  // afterwards must not show in the rows.
  const page = found({ ...paging, kind: asked })
  expect(list.listLoading.value, 'the mask ends').toBe(false)
  expect(list.failed.value, 'only a refusal of the last request shows as one').toBe(!!requests.at(-1)!.isRefused)
  if (!list.failed.value) {
    // A page isn't filled up after a deletion.
    expect(list.list.value).toEqual(page.items.slice(0, list.list.value.length))
    // An empty page past the end would pass the comparison above, so this demands that the list
    // has moved to a page with rows.
    if (page.total) expect(list.list.value).not.toEqual([])
    expect(list.filtered.value).toBe(asked > 0)
  }
  app.unmount()
}

it('shows what is stored, for the question that was asked last, whatever comes in between', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // The fixed seed plays the same 2000 stories on each run, so a failure can be repeated.
  await fc.assert(fc.asyncProperty(fc.array(step, { maxLength: 14 }), play), { numRuns: 2000, seed: 65 })
  vi.useRealTimers()
})
