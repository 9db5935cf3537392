import { expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { useRead } from './read'
import { RequestError } from './request'

it("reads nothing without an id, and never shows another id's answer", async () => {
  const id = ref(0)
  const answers: ((answer: string) => void)[] = []
  const { data, loading } = useRead(() => new Promise<string>((resolve) => answers.push(resolve)), {
    of: () => id.value,
  })
  expect(answers).toHaveLength(0)

  for (id.value of [1, 2]) await nextTick()
  answers[1]!('second')
  answers[0]!('first')
  await vi.waitFor(() => expect(loading.value).toBe(false))
  expect(data.value).toBe('second')

  id.value = 3
  await nextTick()
  expect([data.value, loading.value]).toEqual([undefined, true])
})

it.each([
  ['a refusal', () => Promise.reject(new RequestError('502'))],
  ['an answer without data', () => Promise.resolve(null)],
])('%s is a failure that keeps the earlier answer', async (_name, trouble) => {
  const fetchData = vi.fn<() => Promise<number | null>>().mockResolvedValue(0)
  const { data, failed, loading, load } = useRead(fetchData)
  await vi.waitFor(() => expect(data.value).toBe(0))

  fetchData.mockImplementationOnce(trouble)
  await load()
  expect([data.value, failed.value, loading.value]).toEqual([0, true, false])
  await load()
  expect(failed.value).toBe(false)
})
