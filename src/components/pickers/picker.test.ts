import { nextTick, ref, shallowRef } from 'vue'
import { expect, it } from 'vitest'
import { useRecordLookup } from './picker'

it('the card of a picked record follows an id that was changed elsewhere, but not one that was taken back', async () => {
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
  )
  await expect.poll(() => shown.value?.id).toBe(1)
  id.value = 2
  await expect.poll(() => shown.value?.id).toBe(2)
  id.value = 0
  await nextTick()
  expect(shown.value?.id).toBe(2)
  // Picked here, it is there already.
  shown.value = { id: 3 }
  id.value = 3
  await nextTick()
  expect(asked).toEqual([1, 2])
})
