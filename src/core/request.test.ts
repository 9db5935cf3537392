import { expect, it, vi } from 'vitest'
import { notifyError } from './notice'
import { request, RequestError, required } from './request'

const send = vi.hoisted(() => vi.fn())
vi.mock('axios', () => ({ default: { create: () => ({ request: send }) } }))
vi.mock('./environment', () => ({ apiHost: () => '' }))
vi.mock('./notice')

it.each([
  ['no data', undefined, undefined],
  ['null', null, undefined],
  ['null fields', { items: null, total: 0 }, { total: 0 }],
  ['nulls in a record, which may be sent back', { item: { sort: null } }, { item: { sort: null } }],
  ['a plain list', [1, null], [1, null]],
])('reads an answer with %s', async (_, data, expected) => {
  send.mockResolvedValue({ data: { code: 20000, data } })
  expect(await request({ url: 'any' })).toStrictEqual(expected)
})

it('reports missing data that is required, and takes 0 for data', () => {
  expect(required(0)).toBe(0)
  expect(() => required(undefined)).toThrow(RequestError)
  expect(notifyError).toHaveBeenCalledOnce()
})
