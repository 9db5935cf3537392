/** In milliseconds. Clocks that differ by less agree: an answer takes its time, too. */
const tolerance = 60_000

/** How far (ms) the server's clock is ahead of this computer's, which may be wrong. */
let lead = 0

/** From the `Date` header of an answer. Another origin may keep it to itself. */
export function readServerTime(date: string | undefined) {
  const difference = Date.parse(date ?? '') - Date.now()
  if (!Number.isNaN(difference)) lead = Math.abs(difference) > tolerance ? difference : 0
}

/** A time (ms) by this computer's clock, as the server has it. */
export const toServerTime = (time: number) => time + lead
/** A time (ms) of the server, as this computer has it. */
export const fromServerTime = (time: number) => time - lead
