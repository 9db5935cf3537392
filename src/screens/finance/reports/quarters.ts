/**
 * Works out which quarters can be filed and what time each one spans. The choice rests on
 * previousQuarter, the last one that is over on the given day, so yearOptions and quarterOptions
 * agree only when given the same day. All dates are in the local time zone.
 */
export interface Quarter {
  year: number
  /** 1 to 4. */
  quarterNum: number
}

/** Filing began with this quarter. */
const firstQuarter: Quarter = { year: 2025, quarterNum: 3 }
/**
 * The position gives the quarter's number, so the order must stay.
 */
const labels = ['第一季度 (1-3月)', '第二季度 (4-6月)', '第三季度 (7-9月)', '第四季度 (10-12月)']

export function previousQuarter(today = new Date()): Quarter {
  // Counted from 0, the current quarter's index equals the number of the one before it: May gives
  // 1. January to March give 0, which means the fourth quarter of last year.
  const quarterNum = Math.floor(today.getMonth() / 3)
  return quarterNum ? { year: today.getFullYear(), quarterNum } : { year: today.getFullYear() - 1, quarterNum: 4 }
}

/** Newest first. */
export function yearOptions(today = new Date()) {
  const { year } = previousQuarter(today)
  return Array.from({ length: Math.max(0, year - firstQuarter.year + 1) }, (_, back) => year - back)
}

export const quarterKey = ({ year, quarterNum }: Quarter) => `${year}-Q${quarterNum}`
/** Ends a report's file name. */
export const quarterSuffix = ({ year, quarterNum }: Quarter) => `${year}Q${quarterNum}`

/**
 * Without a year, no comparison holds and the list is empty.
 */
export function quarterOptions(year: number | undefined, today = new Date()) {
  const previous = previousQuarter(today)
  const isOffered = (quarterNum: number) => {
    if (year === firstQuarter.year) return quarterNum >= firstQuarter.quarterNum
    if (year === previous.year) return quarterNum <= previous.quarterNum
    return year! > firstQuarter.year && year! < previous.year
  }
  return labels
    .map((label, index) => ({ year: year!, quarterNum: index + 1, label }))
    .filter(({ quarterNum }) => isOffered(quarterNum))
    .map((quarter) => ({ ...quarter, key: quarterKey(quarter) }))
}

/** In Unix seconds, from its first instant to the first one after it. */
export function quarterRange({ year, quarterNum }: Quarter) {
  // Quarter 5 is allowed: month 12 rolls over to January of the next year.
  const startOf = (quarter: number) => new Date(year, (quarter - 1) * 3, 1).getTime() / 1000
  return { start_at: startOf(quarterNum), end_at: startOf(quarterNum + 1) }
}
