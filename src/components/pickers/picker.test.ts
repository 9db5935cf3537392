/*
 * Runs the lookup of a picked record against a changing id and logs each read in `asked`, so that
 * both the shown record and the number of reads can be checked.
 */
import { nextTick, ref, shallowRef } from 'vue'
import { expect, it } from 'vitest'
import { useRecordLookup } from './picker'

it.each([
  ['goes with it', {}, undefined],
  ['stays on a button', { keepsTakenBack: true }, 2],
])('the card of a picked record follows an id that was changed elsewhere; taken back, it %s', async (_, how, left) => {
  const id = ref(1)
  const shown = shallowRef<{ id: number }>()
  const asked: number[] = []
  useRecordLookup(
    shown,
    () => id.value,
    async (query) => {
      asked.push(query.id)
      return { item: query }
    },
    how,
  )
  await expect.poll(() => shown.value?.id).toBe(1)
  id.value = 2
  await expect.poll(() => shown.value?.id).toBe(2)
  // An id below 1 is never read, so only the watcher decides whether record 2 stays.
  id.value = 0
  await nextTick()
  expect(shown.value?.id).toBe(left)
  // Picked here, it is there already.
  shown.value = { id: 3 }
  // The shown record already has id 3, so the watcher keeps it and no third read is logged.
  id.value = 3
  await nextTick()
  expect(asked).toEqual([1, 2])
})
