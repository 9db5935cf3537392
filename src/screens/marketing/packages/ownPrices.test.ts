/*
 * Follows two own prices through storing, reopening and a change of the usual price.
 */
import { expect, test } from 'vitest'
import { emptyWhereUsual, filledWithUsual } from './ownPrices'

const fields: ('new_user_price' | 'vip_price')[] = ['new_user_price', 'vip_price']

test('a price that was left empty follows the usual one, also after it was stored', () => {
  const stored = filledWithUsual({ pay_price: 15, new_user_price: null, vip_price: 0 }, fields)
  expect(stored).toEqual({ pay_price: 15, new_user_price: 15, vip_price: 0 })
  // The stored 15 must count as equal to '15.00' to reopen as null; the 0 is a price of its own
  // and stays.
  const reduced = { ...emptyWhereUsual({ ...stored, pay_price: '15.00' }, fields), pay_price: 9 }
  expect(filledWithUsual(reduced, fields)).toEqual({ pay_price: 9, new_user_price: 9, vip_price: 0 })
})
