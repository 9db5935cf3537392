import Big from 'big.js'

/** Amounts are computed in decimals: halves are rounded away from zero, quotients keep 20 places. */
Big.DP = 20
Big.RM = Big.roundHalfUp

export type Amount = number | string | null | undefined

/** Nobody has named an amount. That isn't 0. */
export const isMissing = (amount: Amount) => amount === undefined || amount === null || amount === ''

/** Anything that is not a number counts as 0. */
export function decimal(amount: Amount): Big {
  try {
    return new Big(amount || 0)
  } catch {
    return new Big(0)
  }
}

export const add = (...amounts: Amount[]) =>
  amounts.reduce<Big>((sum, amount) => sum.plus(decimal(amount)), new Big(0)).toNumber()
export const subtract = (from: Amount, ...amounts: Amount[]) =>
  amounts.reduce<Big>((rest, amount) => rest.minus(decimal(amount)), decimal(from)).toNumber()
export const multiply = (...factors: Amount[]) =>
  factors.reduce<Big>((product, factor) => product.times(decimal(factor)), new Big(1)).toNumber()
/** Division by 0 gives 0. */
export const divide = (amount: Amount, by: Amount) =>
  decimal(by).eq(0) ? 0 : decimal(amount).div(decimal(by)).toNumber()
export const round = (amount: Amount, places = 2) => decimal(amount).round(places).toNumber()

/** Formats an amount with two decimals: "12.50". */
export const yuan = (amount: Amount) => decimal(amount).toFixed(2)
