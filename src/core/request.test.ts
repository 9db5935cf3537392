import { expect, it, vi } from 'vitest'
import { notifyError } from './notice'
import { LostAnswer, quietIf, request, RequestError, required } from './request'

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
  send.mockResolvedValue({ headers: {}, data: { code: 20000, data } })
  expect(await request({ url: 'any' })).toStrictEqual(expected)
})

it('reports missing data that is required, and takes 0 for data', () => {
  expect(required(0)).toBe(0)
  expect(() => required(undefined)).toThrow(RequestError)
  expect(notifyError).toHaveBeenCalledOnce()
})

const gatewayTimeout = { response: { status: 504, data: '<html>' } }
const ways: Record<string, { method?: string; acts: boolean }> = {
  'GET that acts': { acts: true },
  'POST that asks': { method: 'POST', acts: false },
}
it.each([
  ['GET', { code: 'ERR_NETWORK' }, '网络连接失败，请稍后重试', false],
  ['POST', { code: 'ERR_NETWORK' }, '网络连接失败，未收到结果，请核对后再试', true],
  ['PUT', gatewayTimeout, '服务器响应异常（504），未收到结果，请核对后再试', true],
  ['GET that acts', { code: 'ERR_NETWORK' }, '网络连接失败，未收到结果，请核对后再试', true],
  ['POST that asks', { code: 'ERR_NETWORK' }, '网络连接失败，请稍后重试', false],
  ['POST', { response: { status: 500, data: { msg: '余额不足' } } }, '余额不足', false],
])('a %s that fails with %j', async (kind, failure, message, isLost) => {
  send.mockRejectedValue(failure)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const way = ways[kind] ?? { method: kind }
  const error = await request({ url: 'any', ...way }).catch((thrown: unknown) => thrown)
  expect(error).toMatchObject({ message })
  expect(error instanceof LostAnswer).toBe(isLost)
  expect(notifyError).toHaveBeenLastCalledWith(message)
})

it('takes the page of a proxy for a lost answer, but only after a change', async () => {
  send.mockResolvedValue({ headers: {}, data: '<html>' })
  await expect(request({ url: 'any', method: 'POST' })).rejects.toBeInstanceOf(LostAnswer)
  await expect(request({ url: 'any' })).rejects.not.toBeInstanceOf(LostAnswer)
})

it('tells no failure of a read that is told already, and each of the others', async () => {
  send.mockRejectedValue(gatewayTimeout)
  const toldBy = async (read: () => Promise<unknown>) => {
    vi.mocked(notifyError).mockClear()
    await expect(read()).rejects.toThrow(RequestError)
    return vi.mocked(notifyError).mock.calls.length
  }
  const read = () => request({ url: 'any' })
  expect(await toldBy(() => quietIf(true, read))).toBe(0)
  expect(await toldBy(() => quietIf(false, read))).toBe(1)
  expect(await toldBy(() => quietIf(true, () => quietIf(false, read)))).toBe(0)
  expect(await toldBy(read)).toBe(1)
})
