import type { Amount } from '@/core/money'

/** "33.33%". Without a part or a whole there is no share: it reads as `zero`. */
export function percentOf(part: Amount, whole: Amount, zero = '0.00%') {
  const share = (Number(part) / Number(whole)) * 100
  return Number.isFinite(share) ? `${share.toFixed(2)}%` : zero
}
