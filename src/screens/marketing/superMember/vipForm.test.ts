/*
 * Follows a pack from the picked red packet through the check to the request body, and a stored
 * record into the form. The last cases cover the locked scenes and the filters of the purchases.
 */
import { expect, it } from 'vitest'
import type { VipActivity } from '@/api/MarketingApi'
import { lockedScenes } from '../redPackets/memberPackets'
import { blankPack, loadedVip, newVip, packOf, vipBody, vipProblem } from './vipForm'
import { keywordQuery, payTypeQuery } from './vipOrders'

it("a picked pack is saved with the row's amounts as its values, and only while packs are bound", () => {
  const pack = packOf({ id: 8, title: '会员红包', vip_order: { fixed_money: 6 } }, 8)
  expect(pack).toMatchObject({ update: true, add_activity_id: 8, fixed_money: 6 })
  const form = { ...newVip(), platform_percent: 40, packs: [pack], hasPacks: true }
  // The price and the number of a fresh pack are still 0, so it is incomplete in spite of its
  // amount of 6.
  expect(vipProblem(form)).toBe('请检查加量包数据是否填写正确')
  expect(pack.add_activity).toEqual({ id: 8, title: '会员红包', values: { fixed_money: 6 } })
  // What the form holds is what is sent: after a lost answer the next save knows by it that the pack is stored.
  expect(vipBody(form, true).add_items).toEqual([pack])
  // The platform's scope overrides the 40 with 100; elsewhere it is sent as it stands.
  expect([vipBody(form, true).platform_percent, vipBody(form, false).platform_percent]).toEqual([100, 40])

  const unbound = { ...form, hasPacks: false }
  expect(vipProblem(unbound)).toBeUndefined()
  expect(vipBody(unbound, true)).not.toHaveProperty('add_items')
})

it('a pack with a red packet of its own is no upgrade, even when no member red packet is bound', () => {
  // Both ids are 0 and therefore equal, yet 0 names no packet and must not match.
  const stored = { order_activity_id: 0, add_items: [{ ...blankPack(false), add_activity_id: 0 }] } as VipActivity
  expect(loadedVip(stored).packs[0]!.update).toBe(false)
  // An empty list still means that packs are bound; null means that they aren't.
  expect(loadedVip({ ...stored, add_items: [] }).hasPacks).toBe(true)
  expect(loadedVip({ ...stored, add_items: null }).hasPacks).toBe(false)
})

// Without a packet nothing is locked. With one, each of the scenes 1 to 5 that it doesn't name is.
it.each([
  [undefined, []],
  [{ scene: [1, 3] }, [2, 4, 5]],
  [{}, [1, 2, 3, 4, 5]],
])("the platform's packet %j locks the scenes %j", (packet, locked) => {
  expect(lockedScenes(packet)).toEqual(locked)
})

it('turns the filters of the purchases into their query', () => {
  // The body also holds an undefined `pay_types`, which toEqual passes over.
  expect(payTypeQuery(999)).toEqual({ is_platform: 1 })
  expect(payTypeQuery(2)).toEqual({ is_platform: 2, pay_types: 2 })
  expect(keywordQuery({ uid: '12a' }).uid).toBe(12)
  expect(keywordQuery({ uid: 'a12' }).uid).toBeNaN()
})
