/*
 * Pins down which identity an address query leads to, comparing the whole object so that an extra
 * field fails too.
 */
import { expect, it } from 'vitest'
import { orderFromQuery } from './orderFromQuery'

// 920240501 counts as a platform number, one digit before 2024; Q77120240501 starts with a letter
// and so gets shopType 2.
it.each([
  [{ order_id: '12', order_number: '2024' }, { orderId: 12 }],
  [{ order_number: '20240501120000000001' }, { orderNumber: '20240501120000000001', hubOrderNumber: '' }],
  [{ order_number: '920240501' }, { orderNumber: '920240501', hubOrderNumber: '' }],
  [{ order_number: 'Q77120240501' }, { orderNumber: 'Q77120240501', hubOrderNumber: '', shopType: 2 }],
  [{ hub_order_number: 'Q1' }, { orderNumber: '', hubOrderNumber: 'Q1' }],
  [{ pick_up_code: '123456' }, { pickUpCode: '123456' }],
  [{ noGoBack: 'true' }, undefined],
])('%j', (query, identity) => expect(orderFromQuery(query)).toEqual(identity))
