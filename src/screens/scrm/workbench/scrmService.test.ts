/*
 * Pins the helpers of the SCRM workbench with plain objects, without a component or a request.
 * Most cases sit on a border: absent against zero, an expiry equal to the current time, a chat
 * list that is only partly read.
 */
import { expect, it } from 'vitest'
import { areaBalances, chosenChatIds, hasBusinessGroup, isServiceActive, withDefaults } from './scrmService'

it('a shop without a record gets names after its own, and a stored name stays', () => {
  const shop = { scope: 'merchant', title: '面馆' } as const
  expect(withDefaults(undefined, shop)).toMatchObject({
    title: '面馆业务群',
    types: 2,
    values: { room_base_name: '面馆粉丝福利群', auto_create_room: 1 },
  })
  // Stored values replace the default ones as a whole, so auto_create_room isn't added here.
  expect(withDefaults({ values: { room_base_name: '老客群' } }, shop).values).toEqual({ room_base_name: '老客群' })
})

// The comparison is strict: an expiry of 100 at time 100 is already over.
it.each([
  [0, 'platform', true],
  [0, 'area', false],
  [undefined, 'platform', false],
  [100, 'merchant', false],
  [101, 'merchant', true],
] as const)('expiry %s for the %s', (expiry, scope, active) =>
  expect(isServiceActive(expiry, { scope }, 100)).toBe(active),
)

it.each([
  [{ chat_people: 3 }, true],
  [{ chat_people: ['Li'] }, true],
  [{ chat_people: 0 }, false],
  [{ chat_people: [] }, false],
  [{ chat_id: 'a' }, true],
  [{}, undefined],
])('a business group with %j: %s', (chat, exists) => expect(hasBusinessGroup({ values: {}, ...chat })).toBe(exists))

it('chats on unread pages stay chosen until the list has ended', () => {
  const loaded = [{ id: 'a' }, { id: 'b' }]
  expect(chosenChatIds(['z', 'b', 'a'], loaded, false)).toEqual(['a', 'b', 'z'])
  // Once the list has ended, 'z' was on no page, so it is dropped.
  expect(chosenChatIds(['z', 'b', 'a'], loaded, true)).toEqual(['a', 'b'])
})

it('an area pays only from its takeout, agent and SCRM balances', () => {
  // mod and mod_list pair up by index: 店内 gets module 3, which doesn't pay, and SCRM gets 5.
  const mod_list = ['店内', 'SCRM'].map((title, id) => ({ id, title, balance: 1 }))
  expect(areaBalances({ mod: [3, 5], mod_list })).toEqual([{ title: 'SCRM', mod: 5, balance: 1 }])
})
