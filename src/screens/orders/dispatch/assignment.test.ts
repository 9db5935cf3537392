/*
 * Covers two pure decisions of dispatching: what to do with a chosen order that may have changed
 * meanwhile, and what a scanned code asks for.
 */
import { describe, expect, it } from 'vitest'
import { readOrderCode } from '@/devices/scanner'
import { nextStep, scannedQuery } from './assignment'

/**
 * Without a rider there is no deliverer at all, which riderOf reads as 0.
 */
const by = (status: number, rider = 0) => ({
  status,
  deliverer: rider ? { id: rider, names: '', mobile: '', avatar: '', gender: 1 } : undefined,
})

// Rider 5 is to get the order, 7 is somebody else.
describe('what happens to a chosen order', () => {
  it.each([
    ['waits still', by(1), by(1), 'assign'],
    ['is carried by another still', by(2, 7), by(2, 7), 'transfer'],
    ['failed before it was chosen', by(7), by(7), 'transfer'],
    ['is his by now', by(1), by(2, 5), 'drop'],
    ['was delivered', by(4, 7), by(5, 7), 'drop'],
    ['is being refunded', by(1), by(8), 'drop'],
    ['was brought by an outside team', by(1), by(12), 'drop'],
    ['was cancelled because nobody was sent', by(1), by(13), 'drop'],
    ['was taken by another', by(1), by(2, 7), 'ask again'],
    ['went on', by(2, 7), by(4, 7), 'ask again'],
  ] as const)('that %s', (_, chosen, now, step) => expect(nextStep(chosen, now, 5)).toBe(step))
})

// 12345 is short enough to be a code itself; the address is not, so its pick_up_code is used.
it.each([
  ['12345', { scan: true, code: '12345' }],
  ['https://a.test/?order_number=A1&pick_up_code=99', { scan: true, order_number: 'A1', code: '99' }],
  ['abc', undefined],
])('the code %s asks for %j', (code, query) => expect(scannedQuery(code, readOrderCode(code))).toEqual(query))
