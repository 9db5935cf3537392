import type { CodeTable } from '@/core/codeTable'
import type { RecordProblem } from '@/core/record'

// What banners and navigation entries have in common.

interface PageEntry {
  id: number
  sort: number | string | null
  status: number
}

export const entryStates: CodeTable = { 1: { title: '正常', type: 'success' }, 0: { title: '禁用', type: 'danger' } }

function wholeNumber(value: unknown): number | null {
  const number = Number.parseInt(String(value), 10)
  return Number.isNaN(number) ? null : number
}

export const entryBody = <Entry extends PageEntry>(entry: Entry): Entry => ({
  ...entry,
  sort: wholeNumber(entry.sort) ?? 0,
  status: wholeNumber(entry.status) ?? 0,
})

/** Only a new entry is refused the sort number of a listed one. */
export function checkLevelExist(entry: PageEntry, listed: readonly PageEntry[]): RecordProblem | undefined {
  const sort = wholeNumber(entry.sort)
  const isTaken = !entry.id && sort !== null && listed.some((other) => wholeNumber(other.sort) === sort)
  return isTaken ? { type: 'error', message: '该排序已存在' } : undefined
}
