/*
 * Holds the form shapes and starting values for table groups and tables, and checks the range of
 * numbers for a batch.
 */
import type { DiningTable, DiningTableBatch, TableType } from '@/api/StoreApi'
import { orderModeOf } from './storeCodes'

export type GroupForm = Partial<TableType> & { id: number }
/** With `isBatch`, `title` is the prefix of the numbers from `min` to `max`. */
export type TableForm = Partial<DiningTable & DiningTableBatch> & { id: number; isBatch?: boolean }

export const blankGroup = (): GroupForm => ({ id: 0, title: '', status: 1, desc: '' })
export const blankTable = (): TableForm => ({
  id: 0,
  title: '',
  status: 1,
  desc: '',
  image: '',
  order_mode: orderModeOf(),
})

/**
 * Zero counts as missing, like an empty field. Equal ends pass, so 5 to 5 is one table, while 5 to
 * 3 is refused.
 */
export function validateMinMax({ min, max }: Pick<TableForm, 'min' | 'max'>) {
  if (!min || !max) return '请输入桌号范围'
  return max < min ? '请输入正确的桌号范围' : undefined
}
