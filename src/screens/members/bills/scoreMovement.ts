/*
 * Words a change of points for the side that looks at it, and tells which entries belong to an
 * order.
 */
import type { ScoreLog } from '@/api/MemberApi'

/** A shop sees its own points, the platform the platform's. */
export function scoreMovement(log: ScoreLog, isShop: boolean) {
  const [change, before, after] = isShop
    ? [log.merchant_score, log.before_merchant_score, log.after_merchant_score]
    : [log.score, log.before_score, log.after_score]
  // From 10 to 15 reads "+5". A positive change whose balance fell gets no plus.
  const isGain = change > 0 && after >= before
  return { change, after, isGain, text: `${isGain ? '+' : ''}${change || 0}` }
}

const orderSources = [8, 12, 13]
export const belongsToOrder = (log: ScoreLog) => orderSources.includes(log.source) && !!log.order_number
