/*
 * Names the ways to search the ratings, checks a typed keyword before it is queried, and turns a
 * score out of five into a percentage, so that 4.35 reads as 87.00%.
 */
import type { KeywordKind } from '@/components/list/keyword'
import { divide, multiply, yuan } from '@/core/money'
import type { RecordProblem } from '@/core/record'

type KeywordField = 'order_number' | 'keyword' | 'merchant_title' | 'merchant_id'
export const ratingKeywordKinds: KeywordKind<KeywordField>[] = [
  { name: '订单号', keyword: 'order_number' },
  { name: '关键词', keyword: 'keyword' },
  { name: '商户名称', keyword: 'merchant_title' },
  { name: '商户ID', keyword: 'merchant_id' },
]

const longestOrderNumber = 22

export function keywordProblem({
  merchant_id,
  order_number = '',
}: Partial<Record<KeywordField, string>>): RecordProblem | undefined {
  // `parseInt` accepts text that merely begins with digits. An empty ID is skipped, since it means
  // that nobody searches by it.
  if (merchant_id && Number.isNaN(Number.parseInt(merchant_id, 10))) return { type: 'error', message: '请输入数字' }
  return order_number.length > longestOrderNumber ? '请输入正确的订单号' : undefined
}

/** A score out of five as a percentage. */
export const satisfaction = (score?: number | null) => `${yuan(divide(multiply(100, score), 5))}%`
