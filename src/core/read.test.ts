// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { createApp, h, KeepAlive, nextTick, ref } from 'vue'
import { announceConnectedAgain } from './connection'
import { keepFresh, useRead } from './read'
import { RequestError, responseCodes } from './request'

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

it.each([
  [undefined, true],
  [{ main: true }, false],
])('a right that was taken away also takes what it showed: %j', async (options, isQuiet) => {
  const refusal = new RequestError('没有权限', responseCodes.forbidden)
  const fetchData = vi.fn<() => Promise<number>>().mockResolvedValueOnce(5).mockRejectedValue(refusal)
  const { data, failed, forbidden, load } = useRead(fetchData, options)
  await vi.waitFor(() => expect(data.value).toBe(5))
  await load()
  expect([data.value, failed.value, forbidden.value, refusal.quiet]).toEqual([undefined, true, true, isQuiet])
})

it('what is pushed is shown only when the pointer rests, and not after the question has changed', async () => {
  vi.useFakeTimers()
  const status = ref('idle')
  let count = 1
  let isDown = false
  async function fetchStatus() {
    if (isDown) throw new RequestError('502')
    return `${status.value} ${count}`
  }
  const { data, failed, loading, load, reload, refresh } = useRead(fetchStatus, { of: () => status.value })
  await vi.advanceTimersByTimeAsync(0)
  const move = () => window.dispatchEvent(new PointerEvent('pointermove', { pointerType: 'mouse' }))

  count++
  move()
  void refresh()
  await vi.advanceTimersByTimeAsync(300)
  expect(data.value).toBe('idle 1')
  await vi.advanceTimersByTimeAsync(300)
  expect(data.value).toBe('idle 2')

  count++
  move()
  void refresh()
  status.value = 'in use'
  await vi.advanceTimersByTimeAsync(1000)
  expect(data.value).toBe('in use 3')
  count++
  move()
  await reload()
  expect(data.value).toBe('in use 4')

  // What is pushed meanwhile doesn't hold up what was asked for.
  count++
  move()
  void load()
  void refresh()
  await vi.advanceTimersByTimeAsync(0)
  expect([data.value, loading.value]).toEqual(['in use 5', false])

  // In a rush, each answer is out of date before the pointer rests.
  const rush = setInterval(() => {
    count++
    move()
    void refresh()
  }, 200)
  await vi.advanceTimersByTimeAsync(10_000)
  clearInterval(rush)
  expect(Number(data.value!.split(' ').at(-1))).toBeGreaterThan(count - 35)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(data.value).toBe(`in use ${count}`)

  // The notice of a failure moves what is below it, too.
  isDown = true
  move()
  void refresh()
  await vi.advanceTimersByTimeAsync(300)
  expect(failed.value).toBe(false)
  await vi.advanceTimersByTimeAsync(300)
  expect(failed.value).toBe(true)
  vi.useRealTimers()
})

it('what changes outside is read again while it is under way, and when its tab is shown again', async () => {
  vi.useFakeTimers()
  const fetchReview = vi.fn(async () => ({ state: review }))
  let review = '审核中'
  let awaitChange = () => {}
  const Review = {
    setup() {
      const read = useRead(fetchReview)
      awaitChange = keepFresh(read, ({ state }) => state === '审核中')
      return () => h('p', `${read.data.value?.state} ${read.loading.value}`)
    },
  }
  const Other = { render: () => h('p', '别处') }
  const shown = ref(true)
  const page = document.createElement('div')
  const app = createApp({ render: () => h(KeepAlive, () => h(shown.value ? Review : Other)) })
  app.mount(page)
  const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * 60_000)

  await pass(1)
  expect(page.textContent).toBe('审核中 false')
  review = '已通过'
  await pass(1)
  expect(page.textContent).toBe('已通过 false')
  const reads = fetchReview.mock.calls.length
  await pass(1)
  expect(fetchReview).toHaveBeenCalledTimes(reads)

  shown.value = false
  review = '已下架'
  await pass(1)
  expect(fetchReview).toHaveBeenCalledTimes(reads)
  shown.value = true
  await pass(1)
  expect(page.textContent).toBe('已下架 false')

  // Something was uploaded: the answer will change once, and nobody knows when.
  awaitChange()
  await pass(1)
  review = '待提审'
  await pass(1)
  expect(page.textContent).toBe('待提审 false')
  const readsUntilThen = fetchReview.mock.calls.length
  await pass(1)
  expect(fetchReview).toHaveBeenCalledTimes(readsUntilThen)

  fetchReview.mockRejectedValueOnce(new RequestError('502'))
  document.dispatchEvent(new Event('visibilitychange'))
  await pass(1)
  expect(page.textContent).toBe('待提审 false')

  review = '审核中'
  document.dispatchEvent(new Event('visibilitychange'))
  await pass(0)
  shown.value = false
  const before = fetchReview.mock.calls.length
  await pass(1)
  expect(fetchReview).toHaveBeenCalledTimes(before)
  app.unmount()
  vi.useRealTimers()
})

it('what was read before the component that follows it came is read again too', async () => {
  vi.useFakeTimers()
  let review = '审核中'
  const read = useRead(async () => review)
  await vi.advanceTimersByTimeAsync(0)
  const Versions = {
    setup() {
      keepFresh(read, (state) => state === '审核中')
      return () => h('p', read.data.value)
    },
  }
  const page = document.createElement('div')
  const app = createApp(Versions)
  app.mount(page)
  review = '已通过'
  await vi.advanceTimersByTimeAsync(60_000)
  expect(page.textContent).toBe('已通过')
  app.unmount()
  vi.useRealTimers()
})

it('what could not be read is read again when the connection is back', async () => {
  const fetchData = vi.fn(async () => 5)
  fetchData.mockRejectedValueOnce(new RequestError('offline'))
  const Balance = {
    setup() {
      const read = useRead(fetchData)
      keepFresh(read)
      return () => h('p', `${read.data.value} ${read.failed.value}`)
    },
  }
  const page = document.createElement('div')
  const app = createApp(Balance)
  app.mount(page)
  await vi.waitFor(() => expect(page.textContent).toBe('undefined true'))
  announceConnectedAgain()
  await vi.waitFor(() => expect(page.textContent).toBe('5 false'))
  app.unmount()
})
