/** What is wrong with the threshold of the tier at this place. Empty ones aren't compared. */
export function thresholdProblem(tiers: { fulfill?: number | null }[], place: number): string | undefined {
  const [threshold, before] = [tiers[place]?.fulfill ?? '', tiers[place - 1]?.fulfill ?? '']
  const isRising = threshold === '' || before === '' || Number(threshold) > Number(before)
  return isRising ? undefined : `第${place + 1}段的门槛金额必须大于第${place}段的值`
}
