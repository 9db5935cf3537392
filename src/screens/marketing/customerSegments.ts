/*
 * Defines the customer segments once and derives from that table their display order, a lookup by
 * code and the rows for counted results.
 */
import type { MemberSegment } from '@/api/MemberApi'
import type { CodeEntry, CodeTable } from '@/core/codeTable'

/**
 * The number identifies a segment in the code table, the key in the counts.
 */
export interface CustomerSegment extends CodeEntry {
  value: number
  key: MemberSegment
  description: string
}

/**
 * Row order is display order. Odd codes are current customers, and code plus 1 is the lapsed
 * counterpart.
 */
const rows: [value: number, key: MemberSegment, title: string, description: string][] = [
  [1, 'high_count_high_price', '高单价老客', '近30天下单数、单价高于平均'],
  [3, 'low_count_high_price', '潜力顾客', '近30天下单数低于平均，单价高于平均'],
  [5, 'high_count_low_price', '低单价老客', '近30天下单数高于平均，单价低于平均'],
  [7, 'low_count_low_price', '低单价顾客', '近30天下单数、单价低于平均'],
  [2, 'outflow_high_count_high_price', '流失的高单价老客', '曾经下单数、单价高于平均，但近30天未下单'],
  [4, 'outflow_low_count_high_price', '流失的潜力顾客', '曾经下单数低于平均，单价高于平均，但近30天未下单'],
  [6, 'outflow_high_count_low_price', '流失的低单价老客', '曾经下单数高于平均，单价低于平均，但近30天未下单'],
  [8, 'outflow_low_count_low_price', '流失的低单价顾客', '曾经下单数、单价低于平均，但近30天未下单'],
]
const segmentList = rows.map(([value, key, title, description]): CustomerSegment => ({
  value,
  key,
  title,
  description,
}))

/**
 * Needed because an object with integer keys is iterated in ascending order, which would lose 1,
 * 3, 5, 7, 2, 4, 6, 8.
 */
export const segmentOrder = segmentList.map(({ value }) => value)
export const customerSegments: CodeTable<CustomerSegment> = Object.fromEntries(
  segmentList.map((one) => [one.value, one]),
)

/** The segments in the order of the answer's fields. Unknown fields are skipped. */
export const countedSegments = (counts: Partial<Record<MemberSegment, number>>) =>
  Object.entries(counts).flatMap(([key, count]) => {
    // Codes below 5 are the four high-price segments, lapsed ones included.
    const segment = segmentList.find((one) => one.key === key)
    return segment ? [{ ...segment, count, isValuable: segment.value < 5 }] : []
  })
