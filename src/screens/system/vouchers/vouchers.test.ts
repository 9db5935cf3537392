/*
 * Checks how an option changes the price and the order request, and when a typed order number
 * replaces the prepared one.
 */
import { expect, it } from 'vitest'
import { firstOption, orderNumberOf, orderRequest, priceOf } from './vouchers'

const group = (id: number, ...values: [number, number][]) => ({
  id,
  title: '',
  values: values.map(([value, price]) => ({ id: value, title: '', price })),
})
/**
 * The informing group comes first, so that `firstOption` has to pass over option 7 to reach 8.
 */
const detail = { info: { id: 1, price: 0.1 }, attach_list: [group(100000, [7, 50]), group(5, [8, 0.2], [9, 3])] }

it('adds the price of the one chosen option, unless its group only informs', () => {
  expect(firstOption(detail)).toBe(8)
  // Plain addition of 0.1 and 0.2 would not give exactly 0.3. Option 7 leaves the price at 0.1.
  expect([8, 9, 7].map((option) => priceOf(detail, option))).toEqual([0.3, 3.1, 0.1])
})

it.each([
  [0, '0'],
  [99998, '99998'],
  [99999, ''],
])('orders the option %i as %j', (option, sent) => expect(orderRequest(1, 2, option, '').attach_list).toEqual([sent]))

it('links only what can be an order number', () =>
  expect([21, 22].map((length) => orderNumberOf('1'.repeat(length), 'prepared'))).toEqual(['prepared', '1'.repeat(22)]))
