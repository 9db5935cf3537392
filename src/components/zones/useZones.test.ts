// @vitest-environment happy-dom
import { createApp, h, nextTick, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { fakeMap } from './fakeMap'
import { useZones, type ZoneProps, type Zones } from './useZones'
import type { DeliveryZone } from './zone'

vi.mock('@/core/notice')

const corners = [1, 2, 3].map((place) => ({ lng: place, lat: place * place }))
const zone = (id: number, title: string) => ({ id, title, area: corners }) as DeliveryZone

it('takes over what the host has stored, but never over unsaved changes', async () => {
  vi.useFakeTimers()
  const props = reactive<ZoneProps>({ data: [zone(0, 'new'), zone(0, 'too much')] })
  const saved: DeliveryZone[][] = []
  let zones!: Zones
  createApp({
    setup: () => {
      zones = useZones(props, { handOut: (given) => saved.push(given) })
      return () => h('i')
    },
  }).mount(document.createElement('div'))
  void zones.start(fakeMap().open, { getCurrentPosition() {} } as never)
  await vi.advanceTimersByTimeAsync(1000)

  zones.remove(zones.rows.value[1]!)
  expect(zones.unsaved.value).toBe(true)
  props.data = [zone(8, 'from elsewhere')]
  await nextTick()
  zones.save()
  expect(zones.unsaved.value).toBe(false)
  expect(saved.at(-1)).toMatchObject([{ id: 0, title: 'new' }])

  props.data = saved.at(-1)
  await nextTick()
  props.data = [zone(7, 'new')]
  await nextTick()
  zones.save()
  expect(saved.at(-1)).toMatchObject([{ id: 7, title: 'new' }])

  zones.rows.value[0]!.zone.title = 'renamed'
  zones.changed.value = true
  props.data = [zone(7, 'new'), zone(8, 'from elsewhere')]
  await nextTick()
  zones.save()
  expect(saved.at(-1)).toMatchObject([
    { id: 7, title: 'renamed' },
    { id: 8, title: 'from elsewhere' },
  ])
  expect(zones.rows.value).toHaveLength(2)

  // Its fees may be open in a form.
  const stays = zones.rows.value[1]
  props.data = [zone(8, 'renamed elsewhere'), zone(9, 'added elsewhere')]
  await nextTick()
  expect(zones.rows.value.map((row) => row.zone.title)).toEqual(['renamed elsewhere', 'added elsewhere'])
  expect(zones.rows.value[0]).toBe(stays)
  vi.useRealTimers()
})
