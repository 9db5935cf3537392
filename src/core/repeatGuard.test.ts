// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { confirmBox } from './confirm'
import { createRepeatGuard } from './repeatGuard'
import { LostAnswer, RequestError } from './request'

vi.mock('./confirm', () => ({ confirmBox: vi.fn(async () => false) }))

it('asks before it repeats what got no answer, and nothing else', async () => {
  const { mayRepeat, send } = createRepeatGuard('下单')
  const fail = (error: unknown) => () => Promise.reject(error)
  await expect(send(['a', 'b'], fail(new RequestError('refused', 50000)))).rejects.toThrow()
  expect(await mayRepeat(['a'])).toBe(true)

  await expect(send(['a', 'b'], fail(new LostAnswer('offline')))).rejects.toThrow()
  expect(await mayRepeat(['c'])).toBe(true)
  expect(confirmBox).not.toHaveBeenCalled()
  expect(await mayRepeat(['b', 'c'])).toBe(false)

  // Neither the next customer's order nor a refused repetition tells what became of the first.
  await send(['c'], async () => undefined)
  await expect(send(['b'], fail(new RequestError('refused', 50000)))).rejects.toThrow()
  expect(await mayRepeat(['b'])).toBe(false)

  expect(await send(['b'], async () => 5)).toBe(5)
  expect(await mayRepeat(['b'])).toBe(true)
})

it('asks in another window too, after a reload, and when the page was left before the answer', async () => {
  void createRepeatGuard('储值').send(['a'], () => new Promise(() => {}))
  const { mayRepeat, send } = createRepeatGuard('储值')
  expect(await mayRepeat(['a'])).toBe(false)
  await send(['a'], async () => undefined)
  expect(await createRepeatGuard('储值').mayRepeat(['a'])).toBe(true)

  let lose = () => {}
  const slow = createRepeatGuard('储值').send(
    ['a'],
    () => new Promise((_, reject) => (lose = () => reject(new LostAnswer('offline')))),
  )
  await send(['a'], async () => undefined)
  lose()
  await expect(slow).rejects.toThrow()
  expect(await mayRepeat(['a'])).toBe(false)
})

it('asks about a corrected request only where the one before got no answer', async () => {
  const { mayRepeat, sendOnce } = createRepeatGuard('转入')
  const lose = () => Promise.reject(new LostAnswer('offline'))
  const attempts: string[] = []
  await sendOnce(['100'], async () => undefined, attempts)
  await expect(createRepeatGuard('转入').sendOnce(['100'], lose)).rejects.toThrow()
  await sendOnce(['50'], async () => undefined, attempts)
  // That was another window's, and still open.
  expect(await mayRepeat(['100'])).toBe(false)

  await expect(sendOnce(['60'], lose, attempts)).rejects.toThrow('offline')
  await expect(sendOnce(['70'], lose, attempts)).rejects.toThrow('not repeated')
})
