import { expect, it } from 'vitest'
import { effectScope, ref } from 'vue'
import { closeLater, useNewest } from './newest'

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

it('a late answer closes the drawer that asked for it, but not its next opening', () => {
  const opened = ref<{ id: number } | undefined>({ id: 1 })
  const same = opened.value
  const close = closeLater(opened)
  expect([close(), opened.value]).toEqual([true, undefined])

  opened.value = same
  const closeFirst = closeLater(opened)
  opened.value = undefined
  const closeWhileClosed = closeLater(opened)
  expect(closeWhileClosed()).toBe(true)
  opened.value = same
  expect([closeFirst(), opened.value]).toEqual([false, same])

  const isOpen = ref(true)
  closeLater(isOpen)()
  expect(isOpen.value).toBe(false)
})
