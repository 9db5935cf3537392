import { expect, it, vi } from 'vitest'
import { notifyError } from './notice'
import {
  answerOrNotice,
  ifPossible,
  LostAnswer,
  quietIf,
  request,
  RequestError,
  requestHooks,
  required,
  responseCodes,
  unlessForbidden,
} from './request'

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
  await vi.waitFor(() => expect(notifyError).toHaveBeenLastCalledWith(message))
})

it('takes the page of a proxy for a lost answer, but only after a change', async () => {
  send.mockResolvedValue({ headers: {}, data: '<html>' })
  await expect(request({ url: 'any', method: 'POST' })).rejects.toBeInstanceOf(LostAnswer)
  await expect(request({ url: 'any' })).rejects.not.toBeInstanceOf(LostAnswer)
})

const forbidden = { headers: {}, data: { code: responseCodes.forbidden, msg: '没有权限' } }
/** The second question is asked after an answer: it is treated as the first one is. */
async function askTwice() {
  await request({ url: 'first' })
  return request({ url: 'second' })
}
it.each<[string, (asking: Promise<unknown>) => Promise<unknown>, onTrouble: string, onMissingRight: string]>([
  ['a request by itself', (asking) => asking, 'told, thrown', 'told, closed, thrown'],
  ['answerOrNotice', answerOrNotice, 'told', 'told, closed'],
  ['ifPossible', ifPossible, '', ''],
  ['unlessForbidden', unlessForbidden, 'told, thrown', ''],
  ['quietIf', (asking) => quietIf(true, asking), 'thrown', 'thrown'],
  ['quietIf around another', (asking) => quietIf(true, quietIf(false, asking)), 'thrown', 'thrown'],
  ['quietIf that is off', (asking) => quietIf(false, asking), 'told, thrown', 'told, closed, thrown'],
])('what follows a failure: %s', async (_, ask, onTrouble, onMissingRight) => {
  vi.useFakeTimers()
  const closeScreen = vi.spyOn(requestHooks, 'forbidden')
  async function outcome() {
    vi.mocked(notifyError).mockClear()
    closeScreen.mockClear()
    const isThrown = await ask(askTwice()).then(
      () => false,
      (error) => error instanceof RequestError,
    )
    vi.runAllTimers()
    const marks = {
      told: vi.mocked(notifyError).mock.calls.length,
      closed: closeScreen.mock.calls.length,
      thrown: isThrown,
    }
    return Object.entries(marks)
      .flatMap(([name, isSo]) => (isSo ? name : []))
      .join(', ')
  }
  send.mockResolvedValueOnce({ headers: {}, data: { code: 20000 } }).mockRejectedValueOnce(gatewayTimeout)
  expect(await outcome()).toBe(onTrouble)
  send.mockResolvedValueOnce({ headers: {}, data: { code: 20000 } }).mockResolvedValueOnce(forbidden)
  expect(await outcome()).toBe(onMissingRight)
  vi.useRealTimers()
})
