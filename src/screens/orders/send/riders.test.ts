/*
 * Tests how riders are selected, worded, kept in place and counted, using made-up riders that are
 * online, idle and have a position unless a case says otherwise.
 */
import { describe, expect, it } from 'vitest'
import type { DispatchRider } from '@/api/DeliveryApi'
import { chooseRiders, delivererStatus, keepPlaces, nowhere, spareCapacity } from './riders'

const rider = (id: number, more: Partial<DispatchRider> = {}): DispatchRider => ({
  id,
  name: '',
  real_name: `骑手${id}`,
  avatar: '',
  mobile: '',
  gender: 1,
  lat: 26.44,
  lng: 106.67,
  status: 1,
  dispatch_number: 0,
  ready_number: 0,
  processing_number: 0,
  success_number: 0,
  price: 0,
  ...more,
})
/**
 * He carries 2 orders, yet his task number is expected to be 0, because orders aren't counted
 * without a position.
 */
const lost = rider(9, { ...nowhere, status: 0, processing_number: 2 })
const ids = (rows: { id: number }[]) => rows.map(({ id }) => id)

describe('who is listed and who is drawn', () => {
  const found = [
    rider(1),
    rider(2, { status: 0 }),
    rider(3, { lat: 0, lng: 0 }),
    rider(4, { ...nowhere }),
    rider(5, { status: 0 }),
  ]
  it.each([
    { showOfflineDeliverer: true, listed: [1, 2, 4, 5, 9], mapped: [1, 2, 5] },
    { showOfflineDeliverer: false, focused: 5, listed: [1, 4, 5], mapped: [1, 5] },
  ])('$listed of all, offline ones $showOfflineDeliverer', ({ listed, mapped, ...choice }) => {
    // Rider 4 comes in both lists and must show once. Rider 3 drops out for his zero coordinates,
    // and rider 5 stays in the second case only because he is focused.
    const chosen = chooseRiders(found, choice.showOfflineDeliverer ? [rider(4, nowhere), lost] : [], choice)
    expect(ids(chosen.listed)).toEqual(listed)
    expect(ids(chosen.mapped)).toEqual(mapped)
  })

  it.each([
    [rider(1, { processing_number: 2, ready_number: 1 }), 3, '在线'],
    [rider(1), 0, '空闲'],
    [rider(1, { status: 0 }), 0, '离线'],
    [lost, 0, '无定位'],
  ])('tells a rider with his orders', (one, tasks, text) => {
    const [shown] = chooseRiders([one], [], { showOfflineDeliverer: true }).listed
    expect(shown!.task_number).toBe(tasks)
    expect(delivererStatus(shown!).text).toBe(text)
  })
})

// 3 and 1 keep their order, 2 is gone from the new answer, and the newcomer 5 goes to the end.
it('a list that is read again keeps its places', () => {
  expect(ids(keepPlaces([rider(3), rider(1), rider(2)], [rider(1), rider(5), rider(3)]))).toEqual([3, 1, 5])
})

it('counts spare capacity of those who ride', () => {
  const { mapped } = chooseRiders(
    [
      rider(1),
      rider(2, { processing_number: 3, ready_number: 4 }),
      rider(3, { processing_number: 12 }),
      rider(4, { status: 0 }),
    ],
    [],
    { showOfflineDeliverer: true },
  )
  // Rider 2 has 24 - (2 * 3 + 4) = 14 left, rider 3 has 24 - 2 * 12 = 0, and the offline rider 4
  // isn't counted.
  expect(spareCapacity(mapped).map(({ count }) => count)).toEqual([24, 14, 0])
})
