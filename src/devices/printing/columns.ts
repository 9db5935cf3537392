const isNarrow = (unit: number) => (unit >= 1 && unit <= 126) || (unit >= 65376 && unit <= 65439)

/** A receipt is counted in columns: letters, digits and half-width forms take one, Chinese characters and all others two. */
export function columnsOf(text: string): number {
  let columns = 0
  for (let index = 0; index < text.length; index++) columns += isNarrow(text.charCodeAt(index)) ? 1 : 2
  return columns
}

/** None for a negative count. */
export const blanks = (count: number) => ' '.repeat(Math.max(0, count))
