// @vitest-environment happy-dom
import { createApp, h, nextTick, reactive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { fakeMap } from './fakeMap'
import { useZones, type ZoneProps, type Zones } from './useZones'
import type { DeliveryZone } from './zone'

vi.mock('@/core/notice')

const corners = [1, 2, 3].map((place) => ({ lng: place, lat: place * place }))
const zone = (id: number, title: string) => ({ id, title, area: corners }) as DeliveryZone

/** An editor of these zones whose map is there, and what it has handed out. */
async function edit(data: DeliveryZone[]) {
  const props = reactive<ZoneProps>({ data })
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
  return { props, saved, zones }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('takes over what the host has stored, but never over unsaved changes', async () => {
  const { props, saved, zones } = await edit([zone(0, 'new'), zone(0, 'too much')])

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
})

it('hands out what is stored when a new zone was given up: the form around it has no changes then', async () => {
  const stored = [zone(7, 'near')]
  const { saved, zones } = await edit(stored)
  zones.add()
  zones.remove(zones.rows.value[1]!)
  zones.save()
  expect(saved).toEqual([stored])
})
