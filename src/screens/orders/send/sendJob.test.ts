/*
 * Tests the ticking of teams and the wording of their prices.
 */
import { expect, it } from 'vitest'
import { platformDelivery, quoteText, tickTeam } from './sendJob'

it('lets the platform and the teams exclude each other', () => {
  // Ticks one after another from an empty choice: 3, 5, 3 goes through [3] and [3, 5] to [5].
  const ticks = (...ids: number[]) => ids.reduce<number[]>(tickTeam, [])
  expect([
    ticks(3, 5, 3),
    ticks(3, 5, platformDelivery),
    ticks(platformDelivery, 5),
    ticks(platformDelivery, platformDelivery),
  ]).toEqual([[5], [platformDelivery], [5], []])
})

// The extra fee comes first, and amounts of zero are left out.
it.each([
  [{ price: 5, other_fee: 2 }, '￥2+5'],
  [{ price: '5.50', other_fee: 0 }, '￥5.5'],
  [{ price: 0, other_fee: '0.3' }, '￥0.3'],
  [{ price: 0, other_fee: 0 }, '-'],
  [{ price: 5, other_fee: 2, is_not_work: 1 }, '-'],
])('words the price %j as %s', (quote, text) => expect(quoteText(quote)).toBe(text))
