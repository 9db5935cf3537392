/*
 * Gives the titles of the stock kinds, as a table and by code.
 */
import { StockKind } from '@/api/codes/marketing'
import type { CodeTable } from '@/core/codeTable'

export const stockKinds: CodeTable = {
  [StockKind.daily]: { title: '每日库存' },
  [StockKind.total]: { title: '总库存' },
}
/**
 * A missing kind reads as total stock.
 */
export const stockTitle = (kind?: number) => (kind === StockKind.daily ? '每日库存' : '总库存')
