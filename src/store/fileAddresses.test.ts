/*
 * Checks how stored keys become addresses, with the real store and a request that answers from a
 * queue. Each test pushes its answer before it calls `loadFileAddresses`, which uses it up.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { loadFileAddresses } from './fileAddresses'
import { store } from './index'

vi.mock('@/core/notice')
/**
 * Vitest lifts `vi.mock` above the imports, so the queue is hoisted too.
 */
const answers = vi.hoisted(() => [] as unknown[])
vi.mock('@/core/request', async (original) => ({
  ...(await original<object>()),
  request: async () => answers.shift(),
}))
// Settings left by an earlier test would count as known, and the queued answer would never be
// asked for.
beforeEach(() => {
  store.state.config.sysConfig = {}
})

it('waits for the storage settings, and makes an address of every key', async () => {
  answers.push({ storage: { id: 1, url: 'https://files' } })
  const addressOf = await loadFileAddresses()
  expect(
    ['agreement/合同', 'a.apk', 'https://cdn/a.apk', '/static/a.png', '', undefined].map((key) => addressOf(key)),
  ).toEqual(['https://files/agreement/合同', 'https://files/a.apk', 'https://cdn/a.apk', '/static/a.png', '', ''])
  // A width alone also serves as the height.
  expect(addressOf('a.png', 80)).toBe('https://files/a.png?imageView2/2/w/80/h/80/q/100')
})

it.each([[{}], [{ storage: { id: 1, url: '' } }], [undefined]])(
  'refuses only a stored file without them: %j',
  async (answer) => {
    answers.push(answer)
    const addressOf = await loadFileAddresses()
    expect([addressOf('https://cdn/a.apk', 80), addressOf(undefined)]).toEqual(['https://cdn/a.apk', ''])
    expect(() => addressOf('a.png')).toThrow('未获取到')
  },
)
