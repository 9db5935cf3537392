/*
 * Checks what an order line costs: a total that the line names wins, a counted line is otherwise
 * worked out, and a weighed one stays undefined.
 */
import { expect, it } from 'vitest'
import type { OrderGoodsLine } from '@/api/OrderApi'
import { lineTotal } from './orderedQuantity'

/**
 * Two pieces at 12.00 make 24; with add-ons of 3.00 each, (12 + 3) × 2 = 30.
 */
const counted = { price: '12.00', goods_count: 2, pay_by_weight: 2 }
/**
 * The value 1 in `pay_by_weight` marks a weighed line, 2 a counted one.
 */
const weighed = { price: 68, goods_count: 1, pay_by_weight: 1, weight: 250 }
it.each<[string, Partial<OrderGoodsLine>, number | undefined]>([
  ['its price for each', counted, 24],
  ['its add-ons for each', { ...counted, attach_price: '3.00' }, 30],
  ['the total that it names, add-ons included', { ...counted, attach_price: 3, total_price: 28 }, 28],
  ['a special price', { ...counted, price: 9.9, original_price: 12 }, 19.8],
  ['nothing as a gift', { ...counted, price: 0 }, 0],
  ['its price for each portion of so many grams', { ...counted, weight: 250 }, 24],
  ['its price for each on an older record', { price: 4.5, num: 3 }, 13.5],
  ['its total when it was weighed', { ...weighed, total_price: 34 }, 34],
  ['an unknown amount when it was weighed and names no total', { ...weighed, attach_price: 1 }, undefined],
])('a line costs %s', (_, line, total) => expect(lineTotal(line as OrderGoodsLine)).toBe(total))
