import { expect, it, vi } from 'vitest'
import { useList, type ListPaging } from './list'
import { RequestError, type ListResult } from './request'

/** A back end that answers when told. */
function slowBackEnd() {
  const answers: { query: ListPaging; give: (items: string[], total?: number) => void; refuse: () => void }[] = []
  const fetchPage = (query: ListPaging) => new Promise<ListResult<string>>((resolve, reject) => {
    answers.push({ query, give: (items, total = items.length) => resolve({ items, total }), refuse: () => reject(new RequestError('502')) })
  })
  return { answers, list: useList(fetchPage, {}, { remembered: false }) }
}

it('shows the newest question\'s answer, whichever comes last', async () => {
  const { answers, list } = slowBackEnd()
  const both = [list.load(), list.search()]
  answers[1]!.give(['new'])
  answers[0]!.give(['old'])
  await Promise.all(both)
  expect(list.list.value).toEqual(['new'])
  await vi.waitFor(() => expect(list.listLoading.value).toBe(false))
})

it('steps back from a page that no longer exists', async () => {
  const { answers, list } = slowBackEnd()
  list.listQuery.page = 9
  const loading = list.load()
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
  for (let news = 0; news < 20; news++) void list.refresh()
  expect(answers).toHaveLength(1)
  answers[0]!.give(['before'])
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  expect(list.list.value).toEqual(['before'])
  answers[1]!.refuse()
  await vi.waitFor(() => expect(list.listLoading.value).toBe(false))
  expect([answers.length, list.list.value]).toEqual([2, ['before']])
})

it('lets no older answer undo a change made here', async () => {
  const { answers, list } = slowBackEnd()
  const reading = list.refresh()
  list.list.value = ['accepted']
  const again = list.reload()
  answers[0]!.give(['waiting'])
  await reading
  expect([list.list.value, list.listLoading.value]).toEqual([['accepted'], false])
  answers[1]!.give(['accepted', 'newer'])
  await again
  expect(list.list.value).toEqual(['accepted', 'newer'])
})
