/*
 * Checks whose side each signed-in party sees, including the empty answer for its own chats and
 * for a group.
 */
import { expect, it } from 'vitest'
import { getMinSource } from './viewingSide'

it.each([
  ['SYS', 'si_3:7:0_4:0:9', '3:7:0'],
  ['SYS', 'si_1:0:0_3:7:0', ''],
  ['AGENT', 'si_1:0:0_2:1:0', '1:0:0'],
  ['MERCHANT', 'si_2:1:0_3:8:0', ''],
  ['SYS', 'si_4:0:9_5:0:2', '5:0:2'],
  ['SYS', 'sg_2026010112000000000001', ''],
])('%s sees %s from the side %j', (source, id, side) => {
  expect(getMinSource(id, source)).toBe(side)
})
