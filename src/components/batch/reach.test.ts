import { expect, it, vi } from 'vitest'
import { useRecord } from '@/core/record'
import { RequestError } from '@/core/request'
import { useReach } from './reach'

vi.mock('@/core/notice')

it('a reach belongs to one save: a refusal keeps it, the next save goes without it', async () => {
  const write = vi.fn(async (_body: object) => {})
  const { chosen, sent, usedUpBy } = useReach((): { select?: number } => ({ select: undefined }))
  const read = async () => ({ item: { fee: 1, select: 1 } })
  const config = usedUpBy(useRecord(read, (form) => write({ ...form, ...sent() })))
  await config.load()

  chosen.value.select = 3
  write.mockRejectedValueOnce(new RequestError('稍后再试'))
  for (const _ of 'abc') await config.save()
  expect(write.mock.calls.map(([body]) => Reflect.get(body, 'select'))).toEqual([3, 3, undefined])
  expect(config.changed.value).toBe(false)
})
