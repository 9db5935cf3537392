// @vitest-environment happy-dom
import type { RouteLocationNormalizedLoaded } from 'vue-router'
import { beforeEach, expect, it, vi } from 'vitest'
import { notifyInfo } from '@/core/notice'
import { holdInputOfSession, takeInputOfSession } from './endedSession'

/**
 * Hoisted because vi.mock is moved above the module's other statements and its factory reads this.
 * The tests change admin.id to play another account and nothing resets it, so a test that changes
 * it must end with 1 again.
 */
const state = vi.hoisted(() => ({ app: { source: 'SYS' }, admin: { id: 1 }, merchant: {}, agent: {} }))
vi.mock('@/store', () => ({ store: { state } }))
vi.mock('@/core/notice')

const at = (path: string) => ({ path, query: {} }) as unknown as RouteLocationNormalizedLoaded
function taken(path: string) {
  const hold = vi.fn()
  takeInputOfSession(at(path), { hold } as never)
  return hold.mock.calls.flat()
}
beforeEach(() => sessionStorage.clear())

it('input waits for its screen, however often the session ends meanwhile', () => {
  holdInputOfSession([[at('/a'), { form: 1 }]])
  state.admin.id = 0
  // An empty list returns before anything is written, so the input of account 1 survives this call
  // under id 0.
  holdInputOfSession([])
  state.admin.id = 1
  holdInputOfSession([[at('/b'), { form: 2 }]])
  expect([taken('/a'), taken('/b'), taken('/a')]).toEqual([['form', 1], ['form', 2], []])
})

it('another account gets none of it', () => {
  holdInputOfSession([[at('/a'), { form: 1 }]])
  state.admin.id = 2
  // The visit of account 2 empties the storage, which is why account 1 finds nothing afterwards
  // either.
  expect(taken('/a')).toEqual([])
  state.admin.id = 1
  expect(taken('/a')).toEqual([])
})

it('says so where the input shows only once its drawer is opened again', () => {
  // The only name held here contains PageDrawer, which selects the message about reopening.
  holdInputOfSession([[at('/a'), { 'GoodsList/PageDrawer/RecordForm/1': 1 }]])
  taken('/a')
  expect(notifyInfo).toHaveBeenLastCalledWith(expect.stringContaining('重新打开'))
})
