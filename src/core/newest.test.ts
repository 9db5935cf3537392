import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { useNewest } from './newest'

it('only the newest question counts, none that was dropped, and none after its component has gone', () => {
  const scope = effectScope()
  const reads = scope.run(useNewest)!
  const first = reads.begin()
  const besideFirst = reads.current()
  expect([first(), besideFirst()]).toEqual([true, true])

  const second = reads.begin()
  expect([first(), besideFirst(), second()]).toEqual([false, false, true])
  reads.drop()
  expect(second()).toBe(false)

  const last = reads.begin()
  scope.stop()
  expect([last(), reads.begin()()]).toEqual([false, false])
})
