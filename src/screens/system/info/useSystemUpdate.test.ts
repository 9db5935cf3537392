// @vitest-environment happy-dom
import { createApp, h } from 'vue'
import { expect, it, vi } from 'vitest'
import { changeAppVersion, checkAppVersion } from '@/api/SystemCliApi'
import { store } from '@/store'
import { freshServices } from './services'
import { useSystemUpdate, type SystemUpdate } from './useSystemUpdate'

vi.mock('@/api/SystemCliApi')
vi.mock('@/core/notice')

it('an update begins when its services are known, so that each replaced one is noticed, and stays in reach', async () => {
  vi.useFakeTimers()
  const nodes = (id: string) => freshServices().map(({ key }) => ({ name: key, nodes: [{ id }] }))
  // The call that starts the update is the switch for the mocks: from then on the services run on
  // `new` nodes, and the first offer is no longer made.
  const isStarted = () => vi.mocked(changeAppVersion).mock.calls.length > 0
  vi.spyOn(store, 'dispatch').mockResolvedValue([])
  vi.mocked(checkAppVersion).mockImplementation(async () => ({ list: [{ update: !isStarted() }] }) as never)
  let answers = 0
  // The realtime connection is down when the screen opens, and comes back later.
  const ask = async () => (++answers > 3 ? { code: 20000, data: nodes(isStarted() ? 'new' : 'old') } : { code: 0 })
  store.$ws = { ask } as never
  let update!: SystemUpdate
  const setup = () => {
    update = useSystemUpdate({ hasAccount: () => true, lacksServers: () => false })
    return () => h('i')
  }
  createApp({ setup }).mount(document.createElement('div'))
  // Both must be set, or `changeVersion` ends with a notice and starts nothing.
  Object.assign(update, { agreement: true, changeLog: true })
  // Three questions go unanswered; the fourth brings the `old` nodes, and only then is the update
  // started.
  await update.changeVersion()
  // Another tab was looked at meanwhile: the button still leads back to the status.
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(10)
  // The offer has been read again and is gone, so it is the running phase that keeps `update`
  // true.
  expect([update.phase, update.update]).toEqual(['running', true])
  // The first poll comes after 3 seconds, finds every service replaced, and its progress is
  // written half a second later.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(changeAppVersion).toHaveBeenCalledOnce()
  expect([update.phase, update.progress, update.update]).toEqual(['done', 100, false])

  // The installed main module decides which offer counts: `main` is picked although `module` is
  // listed first.
  vi.mocked(store.dispatch).mockResolvedValue([{ keys: 'main', version: '2' }])
  const offers = [
    { keys: 'module', update: false, version: '1' },
    { keys: 'main', update: true, version: '3' },
  ]
  vi.mocked(checkAppVersion).mockResolvedValue({ list: offers } as never)
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(10)
  expect([update.update, update.nVersion, update.changeLog]).toEqual([true, '3', false])
  // The finished update has reset the log's flag, while the agreement still holds.
  update.changeLog = true
  void update.changeVersion()
  await vi.advanceTimersByTimeAsync(4000)
  // The second update noted the `new` nodes as its old ones. Measured against the first snapshot,
  // this poll would already give 100.
  expect([update.phase, update.progress]).toEqual(['running', 8])
  vi.useRealTimers()
})
