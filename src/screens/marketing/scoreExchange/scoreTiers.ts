/** The first tier whose threshold doesn't rise above its neighbour's. Empty thresholds aren't compared. */
export function thresholdProblem(tiers: { fulfill?: number | null }[]): string | undefined {
  const isFilled = (place: number) => (tiers[place]?.fulfill ?? '') !== ''
  const place = tiers.findIndex(
    ({ fulfill }, at) => isFilled(at) && isFilled(at - 1) && Number(fulfill) <= Number(tiers[at - 1]!.fulfill),
  )
  return place < 0 ? undefined : `第${place + 1}段的门槛金额必须大于第${place}段的值`
}
