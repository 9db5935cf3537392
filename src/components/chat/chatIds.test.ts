/*
 * Checks how conversation ids are built, compared and read, and which party the signed-in person
 * is in them. The helpers from `ownParty` read a mocked store, so each test sets source, shop and
 * last assistant conversation before it calls them. That state is shared and isn't reset between
 * tests.
 */
import { expect, test, vi } from 'vitest'
import { formatImUserId, isAIConversationId, isSameConversation, parseImUserId, singleChatId } from './chatIds'
import {
  createAIConversationId,
  currentAIConversationId,
  getOwnerUserId,
  memberChatId,
  merchantMemberChatId,
  partyBeyondShop,
} from './ownParty'

/**
 * `vi.mock` is moved above the imports, so the state its factory uses must be hoisted as well.
 */
const state = vi.hoisted(() => ({
  app: { source: '' },
  admin: { id: 9 },
  agent: { areaId: 4 },
  merchant: { merchantId: 0 },
  im: { AIConversationId: '', AIConversationPlace: 0 },
}))
vi.mock('@/store', () => ({ store: { state } }))

test('missing parts of a party are zeros', () => {
  expect([formatImUserId(3, 12), formatImUserId()]).toEqual(['3:12:0', '0:0:0'])
  expect(parseImUserId('3:12')).toEqual({ source: 3, pid: 12, id: 0 })
  expect(parseImUserId('word')).toEqual({ source: 0, pid: 0, id: 0 })
})

// 3 sorts before 5, so the pair is swapped; two members of kind 4 stay as given, although 9 is
// above 1.
test('the lower kind stands first, and equal kinds keep their order', () => {
  expect(singleChatId('5:0:1', '3:2:7')).toBe('si_3:2:7_5:0:1')
  expect(singleChatId('4:0:9', '4:0:1')).toBe('si_4:0:9_4:0:1')
})

// A bare pair equals its `si_` form and so does the `n_` prefix, but a group id doesn't equal its
// bare number.
test.each([
  ['si_1:0:0_4:0:9', '1:0:0_4:0:9', true],
  ['n_x', 'si_x', true],
  ['sg_2024', '2024', false],
])('%s and %s are one conversation: %s', (a, b, same) => expect(isSameConversation(a, b)).toBe(same))

// The assistant is `0:0:` followed by digits, on either side. `now` is no number, so that id isn't
// one of its conversations.
test.each([
  ['si_0:0:17_1:0:1', true],
  ['si_1:0:1_0:0:17', true],
  ['si_0:0:now_1:0:1', false],
  [undefined, false],
])('%s is with the assistant: %s', (id, isAI) => expect(isAIConversationId(id)).toBe(isAI))

// After source and shop come the own id towards the assistant, the one in a group of area 6, and
// the chat with member 5. An agent's group id takes the area from the group (6), not the agent's
// own 4.
test.each([
  ['SYS', 0, '1:0:9', '1:0:0', 'si_1:0:0_4:0:5'],
  ['AGENT', 0, '2:4:9', '2:6:0', 'si_2:4:9_4:0:5'],
  ['MERCHANT', 12, '2:12:9', '3:12:0', 'si_3:12:9_4:0:5'],
])('the own side of %s', (source, merchantId, withAssistant, inGroup, withMember) => {
  state.app.source = source
  state.merchant.merchantId = merchantId
  expect(createAIConversationId()).toMatch(new RegExp(`^si_0:0:\\d{10}_${withAssistant}$`))
  expect(getOwnerUserId({ conversation_id: 'sg_20' }, { area_id: 6 })).toBe(inGroup)
  // Outside a group there is no owner id, so the result is empty.
  expect(getOwnerUserId({ conversation_id: withMember })).toBe('')
  expect((merchantId ? merchantMemberChatId : memberChatId)(5)).toBe(withMember)
})

// A party is expected only inside a shop, for a chat between the person's own side and a member:
// an agent of area 4 answers as `2:4:9`, but not as `2:6:9`.
test.each([
  ['SYS', 12, 'si_1:0:0_4:0:5', '1:0:0'],
  ['SYS', 12, 'si_3:12:7_4:0:5', ''],
  ['SYS', 12, 'si_1:0:0_3:12:0', ''],
  ['SYS', 12, 'si_0:0:17_1:0:9', ''],
  ['SYS', 0, 'si_1:0:0_4:0:5', ''],
  ['AGENT', 12, 'si_2:4:9_4:0:5', '2:4:9'],
  ['AGENT', 12, 'si_2:6:9_4:0:5', ''],
  ['MERCHANT', 12, 'si_1:0:0_3:7:0', ''],
])('%s in shop %i answers %s as %j', (source, merchantId, id, party) => {
  state.app.source = source
  state.merchant.merchantId = merchantId
  expect(partyBeyondShop(id)).toBe(party)
})

// For a merchant the place of last use decides, not the shop within the id: `2:7:9` goes on in
// shop 12 if last used there, but not if last used in 7.
test.each([
  ['SYS', 0, 'si_0:0:17_1:0:9', 0, true],
  ['SYS', 12, 'si_0:0:17_1:0:9', 0, true],
  ['SYS', 0, 'si_0:0:17_1:0:8', 0, false],
  ['SYS', 0, 'si_0:0:17_4:0:9', 0, false],
  ['SYS', 0, '', 0, false],
  ['AGENT', 0, 'si_0:0:17_2:4:9', 4, true],
  ['AGENT', 12, 'si_0:0:17_2:3:9', 4, true],
  ['MERCHANT', 0, 'si_0:0:17_2:0:9', 0, true],
  ['MERCHANT', 0, 'si_0:0:17_2:12:9', 12, true],
  ['MERCHANT', 12, 'si_0:0:17_2:0:9', 0, false],
  ['MERCHANT', 12, 'si_0:0:17_2:7:9', 7, false],
  ['MERCHANT', 12, 'si_0:0:17_2:7:9', 12, true],
])(
  'for %s in shop %s, the last conversation with the assistant (%s, used in %s) goes on: %s',
  (source, merchantId, last, lastPlace, goesOn) => {
    state.app.source = source
    state.merchant.merchantId = merchantId
    state.im = { AIConversationId: last, AIConversationPlace: lastPlace }
    // Where it doesn't go on, only a different id is required. For an empty last id this means
    // that a new one is made.
    expect(currentAIConversationId() === last).toBe(goesOn)
  },
)

test('back in a shop, the conversation with the assistant that was used there last goes on', () => {
  state.app.source = 'MERCHANT'
  const inShop = (merchantId: number) => {
    state.merchant.merchantId = merchantId
    // The right side is evaluated first, so the lookup still sees the previous conversation and
    // place before both are replaced.
    state.im = { AIConversationId: currentAIConversationId(), AIConversationPlace: merchantId }
    return state.im.AIConversationId
  }
  const first = 'si_0:0:18_2:12:9'
  state.im = { AIConversationId: first, AIConversationPlace: 12 }
  expect([12, 7, 12].map(inShop)).toEqual([first, expect.stringMatching(/_2:7:9$/), first])
  // The assistant has led its user there.
  state.im.AIConversationPlace = 2
  // Leaving for shop 3 files the conversation under place 2, where it was last used, so shop 2
  // gets it back although its id names 12.
  expect([3, 2].map(inShop)).toEqual([expect.stringMatching(/_2:3:9$/), first])
})
