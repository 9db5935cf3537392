/*
 * Prepares the tables of visited pages, entry pages, visit depth, stay and scenes. `pageTables`
 * ranks single pages, while `visitTables` turns maps of counts into labelled rows through
 * `countRows`. `secondsEach` gives the average stays.
 */
import type { PageStat, RetainedStat } from '@/api/ModApi'
import { add, divide, round, type Amount } from '@/core/money'
import { miniProgramScenes } from './miniProgramScenes'

const listedPages = 30
/** Values from here on are no scenes of a mini-program. */
const sceneLimit = 10_000
/**
 * What follows the lower bound in a label: 5 becomes '5-9' and 10 becomes '10+', while a key
 * without an entry, such as 3, stands alone.
 */
const pageBuckets: Partial<Record<string, string>> = { 5: '-9', 10: '+' }
const secondBuckets: Partial<Record<string, string>> = {
  0: '-4',
  5: '-9',
  10: '-19',
  20: '-29',
  30: '-39',
  50: '-99',
  100: '+',
}

/** Whole seconds for each of so many; none counts as one. */
export const secondsEach = (seconds: Amount, count: Amount) => round(divide(seconds, add(count) || 1), 0)

/** The most visited pages, in the answer's order, and those on which most visits began. */
export function pageTables(pages: readonly PageStat[]) {
  const rows = pages.map((page) => ({
    ...page,
    stay_duration_times: secondsEach(page.stay_duration, page.times),
    stay_duration_uv: secondsEach(page.stay_duration, page.launch_times),
  }))
  // `filter` makes a new array, so sorting the entry pages leaves `rows` in order. The cut comes
  // after the sort, or busy entry pages further down would be lost.
  return {
    visited: rows.filter(({ times }) => times > 0).slice(0, listedPages),
    entries: rows
      .filter(({ launch_times }) => launch_times > 0)
      .sort((a, b) => b.launch_times - a.launch_times)
      .slice(0, listedPages),
  }
}

export interface CountRow {
  key: number
  label: string
  count: number
}

/**
 * Missing counts give no rows, and keys that don't begin with a number are dropped. Scenes are
 * later sorted by count, where equal counts keep this order by key.
 */
function countRows(counts: RetainedStat['scene'], labelOf: (key: number) => string): CountRow[] {
  return Object.entries(counts ?? {})
    .map(([text, count]) => ({ key: parseInt(text), label: labelOf(parseInt(text)), count: add(count) }))
    .filter(({ key }) => !Number.isNaN(key))
    .sort((a, b) => a.key - b.key)
}

export const visitTables = ({ scene, page_stick, stay_stick }: RetainedStat) => ({
  pages: countRows(page_stick, (key) => `${key}${pageBuckets[key] ?? ''}页`),
  seconds: countRows(stay_stick, (key) => `${key}${secondBuckets[key] ?? ''}秒`),
  scenes: countRows(scene, (key) => miniProgramScenes[key] ?? '-')
    .filter(({ key }) => key < sceneLimit)
    .sort((a, b) => b.count - a.count),
})
